using System.Globalization;
using System.Numerics;
using Orrin.Client.Features.Achievements;
using Orrin.Client.Features.Shop;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Ui;

public sealed partial class SystemText
{
    /// <summary>The longest recording of a player's voice, in seconds.</summary>
    public const int VoiceSeconds = 15;

    private const double AchievementSeconds = 2;
    private const string GainFormat = "<color=#fffff3>{0}</color>";
    private const string LossFormat = "<color=#DC2C10FF>{0}</color>";

    /// <summary>
    /// Where changes of the player's power show: above the chat in the world, and beside the title of an open window. Windows with the
    /// money bar have their title lower.
    /// </summary>
    private static readonly Vector2 s_positionInWorld = new(0, -250);
    private static readonly Vector2 s_positionBesideTitle = new(-262, 272);
    private static readonly Vector2 s_positionBesideLowTitle = new(-296, 238);

    private const int MaxAttributeChanges = 10;
    private const int KeptAttributeChanges = 2;

    private bool _isCountingPower;

    /// <summary>How the power has changed since the count began.</summary>
    private (int From, int To)? _nextPower;

    /// <summary>Changes of attributes, in the order in which they show.</summary>
    private readonly List<Node> _fightNumList = [];
    private Tween? _achievementEnd;

    public static bool IsCountingPower => Window is { _isCountingPower: true };

    /// <summary>
    /// Shows how the player's power changes from one value to another. Changes that come meanwhile are counted together afterwards: each
    /// step of strengthening is one. Does nothing during fights, since the power changes whenever a partner dies or returns.
    /// </summary>
    public static void ShowBattleAbility(int fromNum, int toNum)
    {
        if (fromNum == toNum || UIManager.IsPlayerFighting || Window is not { } window)
            return;
        window._nextPower = (window._nextPower?.From ?? fromNum, toNum);
        if (!window._isCountingPower)
            window.CountBattlePower();
    }

    /// <summary>Called when a basic attribute changes. Shows nothing.</summary>
    public static void ShowBattleProp(string propName, long toValue) { }

    /// <summary>Shows or hides how long the player can still record.</summary>
    public static void ShowVoiceTip(bool b) => Window?.ShowVoiceTips(b);

    /// <summary>Lets a text rise from a place in another window.</summary>
    public static void ShowFlowString(string content, Area startPos, float offsetY)
    {
        if (!UIManager.HasPanel(nameof(SystemText)))
            UIManager.CreatePanel<SystemText>();
        UIManager.CallPanelFunc<SystemText>((_, _) =>
        {
            const string pool = PoolManagerUtils.PoolKey.Prefab_SystemTextFlow;
            if (startPos == null || Take(pool, startPos.Node) is not { } text)
                return;
            text.GetComponentBelow<Text>()!.Content = content;
            text.LocalPosition = text.LocalPosition with { Y = offsetY };
            Rise(pool, text);
        });
    }

    /// <summary>Shows an achievement as soon as the player isn't busy. A click on it opens the list of achievements.</summary>
    public void OpenAchievementTip(int idAchieveRecord)
    {
        if (TemplateManager.GetTemplateData<AchieveListData>()?.GetTemplate(idAchieveRecord) is not { } achievement)
            return;
        Interruptions.Request request = null!;
        request = Interruptions.Ask(Speech.Moment, () => Window?.ShowAchievement(achievement, request), () => Window?.HideAchievement());
    }

    /// <summary>
    /// Shows the change of an attribute, after those that are waiting. If too many are waiting, most of them are dropped.
    /// </summary>
    public void AddPropChanged(string propName, long toValue)
    {
        const string pool = PoolManagerUtils.PoolKey.Prefab_SystemTextProp;
        if (_fightNumList.Count >= MaxAttributeChanges)
        {
            foreach (var waiting in _fightNumList.Skip(KeptAttributeChanges))
                PoolManagerUtils.PushPrefab(pool, waiting);
            _fightNumList.RemoveRange(KeptAttributeChanges, _fightNumList.Count - KeptAttributeChanges);
        }

        if (Take(pool, Need("propTipLocation")) is not { } line)
            return;
        Func<string?, string> colour = toValue < 1 ? LabelTool.BattleRed : LabelTool.BattleGreen;
        line.FindChild("PropName")!.GetComponent<Text>()!.Content = colour(TextManager.GetString(propName));
        line.FindChild("Text")!.GetComponent<Text>()!.Content = colour(toValue.ToString("+0;-0", CultureInfo.InvariantCulture));
        line.Active = false;
        _fightNumList.Add(line);
        if (_fightNumList.Count == 1)
            StartRoutine(ShowPropChanges());
    }

    private IEnumerator<Wait?> ShowPropChanges()
    {
        yield return Pause(1);
        while (_fightNumList.Count > 0)
        {
            _fightNumList[0].Active = true;
            Rise(PoolManagerUtils.PoolKey.Prefab_SystemTextProp, _fightNumList[0]);
            yield return Pause(0.5);
            _fightNumList.RemoveAt(0);
        }
    }

    private void HideAchievement()
    {
        _achievementEnd?.Stop();
        Need("AchievementPrefab").Active = false;
    }

    /// <param name="request">Keeps other messages waiting until the achievement has been shown.</param>
    private void ShowAchievement(AchieveList achievement, Interruptions.Request request)
    {
        var popup = Need("AchievementPrefab");
        popup.Active = true;
        BindText(Need<Text>("AchievementPrefab/Name"), achievement.nameText);
        BindText(Need<Text>("AchievementPrefab/Target"), achievement.contentText);
        BindUI(Need<UISprite>("AchievementPrefab/IconLevel"),
            TemplateManager.GetTemplateData<AchieveIconConfigData>()?.Find(achievement.level)?.icon ?? "");
        BindButton(Need<Button>("AchievementPrefab/Btn"), () =>
        {
            End();
            AchievementPanel.OpenGroup(achievement.achivementType);
        });
        _achievementEnd?.Stop();
        _achievementEnd = Tween.Wait(AchievementSeconds, popup).InRealTime().OnEnd(End);

        void End()
        {
            HideAchievement();
            request.End();
        }
    }

    private void CountBattlePower()
    {
        var band = Need("FightBg");
        if (_nextPower is not var (from, to) || from == to)
        {
            (_nextPower, _isCountingPower, band.Active) = (null, false, false);
            return;
        }

        (_nextPower, _isCountingPower, band.Active) = (null, true, true);
        var change = Need<Text>("FightBg/Add");
        var number = Need<Text>("FightBg/Fight");
        UpdatePosition();
        change.Node.Active = true;
        change.Content = UtilTools.FormatWith(to > from ? GainFormat : LossFormat, Math.Abs((long)to - from));
        Need("FightBg/Add/Up").Active = to > from;
        Need("FightBg/Add/Down").Active = to < from;

        Tween.Stop(change.Node);
        change.Node.LocalPosition = change.Node.LocalPosition with { Y = 0 };
        change.Node.TweenLocalY(to > from ? 20 : -20, 0.8).WithEase(Ease.ExpoIn).InRealTime().OnEnd(() => change.Node.Active = false);
        Tween.Value(from, to, 1, (long value) =>
        {
            number.Content = $"{value}";
            UpdatePosition();
        }, number).WithEase(Ease.CubicIn).InRealTime().OnEnd(CountBattlePower);

        // Windows can open and close while this is shown, so its position is updated.
        void UpdatePosition() => band.Area!.AnchoredPosition =
            IsWorldInSight ? s_positionInWorld : UIManager.HasPanel<MoneyTitlePanel>() ? s_positionBesideLowTitle : s_positionBesideTitle;
    }

    private void ShowVoiceTips(bool isShown)
    {
        Need("VoiceTip").Active = isShown;
        var slider = Need<Slider>("VoiceTip/Slider");
        Tween.Stop(slider);
        if (!isShown)
            return;
        slider.Value = 0;
        var time = Need<Text>("VoiceTip/Time");
        slider.TweenValue(1, VoiceSeconds - 1).WithEase(Ease.Linear).InRealTime()
            .OnStep(() => time.Content = $"{VoiceSeconds - (int)(slider.Value * (VoiceSeconds - 1))}")
            .OnEnd(() => ShowVoiceTips(false));
    }
}
