/*
 * Runs the main window from entering a dungeon until leaving it. Enter prepares the view, attaches
 * the listeners and asks for the monster count; SecretScenes then reports progress to ShowProgress
 * and the end of the run to OnSecretSceneScoreInfo. That method plays the role's animation and
 * opens the result window through a named timer. Exit stops the timer and removes the windows and
 * drop lines that the run has left behind.
 */
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The main window in a dungeon: the remaining time and waves, and in daily dungeons what the run has brought.</summary>
public sealed class DungeonBlock() : ModeBlock(MainMode.Dungeon, MainMode.DailyZone)
{
    private const string ResultTimer = "SecretCloneOverResult";

    /// <summary>The role's animation for victory or defeat plays first.</summary>
    private const double SecondsUntilResult = 5;

    /// <summary>
    /// The text line of each item that has dropped, by the name under which ShowDrop displays it.
    /// The lines are copies owned by this block, and ClearDropItems destroys them.
    /// </summary>
    private readonly Dictionary<string, Text> _dropItemDic = [];

    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        Hide(Need("LeftCenterPanel"));
        HideRightButtons();
        HideNotices();
        Show(Need("SecretPanel"));
        Node.GetComponent<WayOut>()!.Begin(this, leave: SecretScenes.OnLogicRequestSecretShowResult,
            question: mode == MainMode.DailyZone ? "DailyZone_Out" : "SecretClone_Out");
        var scenes = role.Get<SecretScenes>();
        if (mode == MainMode.DailyZone)
        {
            ListDrops(scenes);
            HangUpManager.SetHangUp();
        }
        ShowProgress(scenes);
        scenes.ProgressChanged.Add(this, ShowProgress);
        scenes.Ended.Add(this, OnSecretSceneScoreInfo);
        // Sent after both listeners are attached, so that news following the request finds them in
        // place.
        SecretScenes.OnLogicRequestMonsterCount();
    }

    protected override void Exit()
    {
        // Without this, leaving within the delay would still open the result window afterwards.
        TimerManager.Destroy(ResultTimer);
        UIManager.HidePanel<SecretCloneOverPanel>();
        UIManager.HidePanel<SecretCountDownPanel>();
        ClearDropItems();
    }

    private void ShowProgress(SecretScenes scenes)
    {
        // Null means that no remaining time is known, and the way out then keeps the state set in
        // Enter.
        if (scenes.SecondsLeft is { } seconds)
            Node.GetComponent<WayOut>()!.Begin(this, seconds);
        ShowWaves(scenes);
    }

    /// <summary>Shows the number of waves left, and the time left for the present one.</summary>
    internal void ShowWaves(SecretScenes scenes)
    {
        // The daily dungeons without a time limit for each wave don't show their waves.
        bool hasWaves = GameSceneManager.GetSceneMode() is not (SceneMode.AwardSecret or SceneMode.MoneySecret
            or SceneMode.Swordsman or SceneMode.Meridian);
        Need("SurplusTimes").Active = hasWaves && scenes.WavesLeft > 0;
        BindTextFormat(Need<Text>("SurplusTimes/Text"), "SecretPanel_SurplusTimes", scenes.WavesLeft);
        Need("TimeDown").Active = hasWaves && scenes.WaveSecondsLeft >= 1;
        // The countdown hides its own node at the end, as no further progress message has to come
        // then.
        if (Need("TimeDown").Active)
            CountDown.Start(Need<Text>("TimeDown/Text"), scenes.WaveSecondsLeft, FormatWaveTime, () => Need("TimeDown").Active = false);
    }

    private static string FormatWaveTime(int seconds) =>
        UtilTools.FormatWith(TextManager.GetUIString("SecretPanel_CurMonsterTimeDown"), seconds);

    private void ListDrops(SecretScenes scenes)
    {
        ClearDropItems();
        // Lists what has dropped before the block was entered; the listener below adds what comes
        // later.
        foreach (var (item, drop) in scenes.secretDailyDropRecordData.GetAllData())
            ShowDrop(item, drop.count);
        scenes.secretDailyDropRecordData.Changed.Add(this, change =>
        {
            // A removed record leaves its line standing, so the list keeps showing what the run
            // has brought.
            if (change.Mode != RecordMode.REMOVE)
                ShowDrop(change.Key, change.Item.count);
        });
    }

    /// <summary>
    /// Writes the count over the old one instead of adding to it, so the caller must pass the
    /// item's total.
    /// </summary>
    private void ShowDrop(string item, int count)
    {
        // Renamed before the lookup, so that the dictionary key and the key of the displayed name
        // are the same.
        if (item == "COPPER")
            item = "CapitalCopper";
        if (!_dropItemDic.TryGetValue(item, out var line))
            _dropItemDic.Add(item, line = Need("SecretPanel/Top/BaseItem").Copy(Need("DropItem")).GetComponent<Text>()!);
        BindTextFormat(line, "SecretDailyGetItem", TextManager.GetNameString(item), count);
        line.Node.Active = true;
    }

    private void ClearDropItems()
    {
        foreach (Text line in _dropItemDic.Values)
            line.Node.Destroy();
        _dropItemDic.Clear();
    }

    /// <summary>
    /// The list goes unchanged to IsVictory now and to ShowResult later; both read it by the
    /// current scene mode.
    /// </summary>
    private void OnSecretSceneScoreInfo(ValueList result)
    {
        HangUpManager.CloseHangup();
        PlayerMainPanel.Get<ResultView>()?.SetMainCameraPosition();
        Need("SecretPanel").Active = false;
        Role?.DoAction(SecretCloneOverPanel.IsVictory(result) ? ActionName.AC_WIN : ActionName.AC_Defeat, 1);
        // The timer has a fixed name so that Exit can cancel it.
        TimerManager.AddDelayTimer(ResultTimer, SecondsUntilResult, _ =>
        {
            UIManager.HidePanel<SecretCountDownPanel>();
            UIManager.CreatePanel<SecretCloneOverPanel>(window => window.ShowResult(result));
        });
    }
}
