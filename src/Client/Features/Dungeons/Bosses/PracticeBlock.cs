/*
 * Lists the practice bosses in the main window and counts down to each one's respawn. WorldBosses
 * raises PracticeChanged when the server sends their states, and EnterPracticeBoss then rebuilds
 * the whole list, hides the panel at the left and starts the way out. OnLeave undoes this by
 * destroying the entries, hiding the container and showing the panel again. The copied entries
 * belong to this block and are tracked in _practiceBosses.
 */
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The practice bosses at the left, with the time until each respawns. A click makes the role walk to the boss.</summary>
public sealed class PracticeBlock : MainBlock
{
    private const int EveningRespawnState = 1;
    private const int EveningSecondOfDay = 20 * 60 * 60, SecondsPerDay = 24 * 60 * 60;

    private readonly List<Node> _practiceBosses = [];

    protected internal override void OnReady(CRoleObject role) => role.Get<WorldBosses>().PracticeChanged.Add(this, EnterPracticeBoss);

    protected internal override void OnLeave()
    {
        Clear();
        Need("practiceBossContainer").Active = false;
        // Takes back the Hide in EnterPracticeBoss, so both must pass the same owner.
        Need("LeftCenterPanelTweenNode").Unhide(this);
    }

    private void Clear()
    {
        _practiceBosses.ForEach(static node => node.Destroy());
        _practiceBosses.Clear();
    }

    /// <summary>
    /// Runs again with each new set of states, so the old entries go first; otherwise the bosses
    /// would be listed twice.
    /// </summary>
    private void EnterPracticeBoss(WorldBosses bosses)
    {
        Clear();
        Need("LeftCenterPanelTweenNode").Hide(this);
        Need("practiceBossContainer").Active = true;
        Node.GetComponent<WayOut>()!.Begin(this, leave: static () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PRACTICE_SCENE,
            CS_PracticeSecret.CS_PRACTICE_SCENE_EXIT), question: "SecretPanel_Out");
        foreach (var boss in bosses.PracticeBosses)
        {
            // A boss without a row in the template data is left out.
            if (TemplateManager.GetTemplateData<BossClientData>()?.Find(boss.Id) is { } row)
                Add(row, boss.State);
        }
    }

    private void Add(BossClient row, long state)
    {
        Node entry = Need("PracticeBossPrefab").Copy(Need("practiceBossContainer"));
        _practiceBosses.Add(entry);
        entry.Active = true;
        entry.FindBelow("bossIcon")!.GetComponent<UISprite>()!.spriteName = row.IconPath;
        entry.FindBelow("name")!.GetComponent<Text>()!.Content = TextManager.GetNameString(row.ID) ?? "";
        var time = entry.FindBelow("Time")!.GetComponent<Text>()!;
        time.Content = TextManager.GetString("PracticeBossRefreshed") ?? "";
        // State 1 is a marker and not one second, so it is replaced by the time until 20:00. Other
        // states already are seconds, and 0 leaves the text for a respawned boss.
        long seconds = state == EveningRespawnState ? GetSecondsUntilEvening() : state;
        if (seconds > 0)
            CountDown.Start(time, seconds, UtilTools.TimeFormatWithoutHour,
                () => time.Content = TextManager.GetString("PracticeBossRefreshed") ?? "");
        BindButton(entry.GetComponent<Button>(), () => Walks.PathFinding(row.bossPos, fights: true, stopDistance: 4));
    }

    /// <summary>
    /// Adding a day before the remainder keeps the result from 0 to 86,399. At 19:00 it is (72,000
    /// - 68,400 + 86,400) % 86,400 = 3,600; at 21:00 it is 82,800, which is 20:00 tomorrow; at
    /// 20:00 exactly it is 0.
    /// </summary>
    private static long GetSecondsUntilEvening() =>
        (EveningSecondOfDay - (long)UtilTools.GetLocalDataTime().TimeOfDay.TotalSeconds + SecondsPerDay) % SecondsPerDay;
}
