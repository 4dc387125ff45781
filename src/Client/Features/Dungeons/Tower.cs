/*
 * Keeps the role's state in the tower and turns the server's tower messages into changes and
 * windows. OnEnter registers TowerInfoCallBack, which picks a case by the first value of the
 * message. A countdown message sets Floor and the end time and raises FloorStarted, which
 * TowerBlock listens to; the end of a fight sets Floor back to 0 and shows the result after a
 * delay. Requests go out through SendRequest, and awards are looked up by id through TowerAward.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The tower that is climbed floor by floor.</summary>
public sealed class Tower : RoleFeature
{
    /// <summary>
    /// EndFight starts the timer under this key and OnLeave destroys it by the same key, so the two
    /// must agree.
    /// </summary>
    private const string ResultTimer = "TowerOverKey";
    private const float SecondsUntilResult = 2;
    private const int TowerCutscene = 100117;
    private const string ExperienceItem = "Exp";

    public readonly TowerRecordData towerRecordData = new();
    public readonly TowerPassRecordData towerPassRecordData = new();

    /// <summary>Raised when the server has sent the floor to fight for and the remaining time.</summary>
    public readonly Listeners<Tower> FloorStarted = new();

    /// <summary>Raised when <see cref="TowerPass"/> has new numbers.</summary>
    public readonly Listeners<Tower> PassedFloorsChanged = new();

    /// <summary>
    /// A moment on the clock's RealTime, in seconds, and not a duration.
    /// </summary>
    private double _endTime;

    /// <summary>The floor that the role fights for, or 0 between fights.</summary>
    public int Floor { get; private set; }

    /// <summary>
    /// Worked out anew at each call, and negative once the end has passed.
    /// </summary>
    public double SecondsLeft => _endTime - World.Current.Clock.RealTime;

    /// <summary>By floor, how many players have earned the award that only the first ones get.</summary>
    public Dictionary<int, int> TowerPass { get; } = [];

    public int HighestFloor => Role.IntOf(ObjPropDefine.PropHighestFloor, 0);

    public int TowerResetNum => Role.IntOf(ObjPropDefine.PropTowerResetNum, 0);

    public int TowerSweepNum => Role.IntOf(ObjPropDefine.PropTowerSweepNum, 0);

    public override void OnEnter()
    {
        Mirror(towerRecordData);
        Mirror(towerPassRecordData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_WORLD_TOWER, TowerInfoCallBack);
    }

    /// <summary>
    /// Otherwise a result that is still waiting could open its window after the role has left.
    /// </summary>
    public override void OnLeave() => TimerManager.Destroy(ResultTimer);

    private void TowerInfoCallBack(MessageValues message)
    {
        // Reading the sub-message moves the reader on, so the cases start at the value after it.
        switch ((S2C_Tower_SubMsg)message.Int())
        {
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_SP_DATA:
                ReadPassedFloors(message);
                break;
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_FAILUER:
                EndFight(message, isWon: false);
                break;
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_SUCCESS:
                EndFight(message, isWon: true);
                break;
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_SWEEP_AWARD_EFFECT:
                // Read into locals first, because the values must be taken in this order and the
                // window's callback uses them later. An open tower window moves on to the floor
                // after the sweep: sweeping 3 to 7 shows floor 8.
                var (first, last, ratio) = (message.Int(), message.Int(), message.Float());
                if (UIManager.HasPanel<PolishTowerPanel>())
                    UIManager.GetPanelScript<PolishTowerPanel>()!.ShowBaseInfo(last + 1);
                UIManager.CreatePanel<TowerSweepPanel>(window => window.ShowSweepAward(first, last, ratio));
                break;
            // The floor comes first, then the time in milliseconds, cut to whole seconds: 95,500
            // gives 95. Both are set before FloorStarted is raised, since its listeners read them
            // from this object.
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_COUNTDOWN:
                (Floor, _endTime) = (message.Int(), World.Current.Clock.RealTime + (message.Int() / 1000));
                FloorStarted.Raise(this);
                break;
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_READY_COUNTDOWN:
                UIManager.HidePanel<PolishTowerOverPanel>();
                // Added before the cutscene starts, so that its end can't be missed.
                SequenceControl.onCGCompleteCallbacks.AppendCalls(StartFight);
                SequenceControl.StarCG(CGMode.LocalCG, TowerCutscene);
                break;
            // An id without a template gives null, and then no window opens. Experience counts
            // once here, whereas the daily award below takes its factor from the message, after
            // the id.
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_SP_REWARD_RECEIVED:
                if (TowerAward(message.Text(), experience: 1) is { } reached)
                    TaskAwardPanel.Show(reached, TaskAwardPanel.AwardType.activity);
                break;
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_DAILY_REWARD_RECEIVED:
                if (TowerAward(message.Text(), experience: message.Float()) is { } daily)
                    TaskAwardPanel.Show(daily, TaskAwardPanel.AwardType.Tower);
                break;
        }
    }

    public static void SendRequest(C2S_Tower_SubMsg message, params ReadOnlySpan<int> values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_WORLD_TOWER, [message, .. values.ToArray().Cast<object>()]);

    /// <summary>
    /// The type is the position in the comma-separated ids: with "A,B", 1 gives B. A position past
    /// the end gives an empty id instead of an exception.
    /// </summary>
    public static List<PackDataViewBaseItem> GetAwards(TplPolishTower floor, TowerRewardTypes type) =>
        GetAwards(floor.Award.Split(',').ElementAtOrDefault((int)type) ?? "");

    /// <param name="id">The id of one of the tower's awards. Any other id gives an empty list.</param>
    public static List<PackDataViewBaseItem> GetAwards(string id) => ObjectManager.mRole?.Get<Tower>().TowerAward(id, experience: 1) ?? [];

    private void ReadPassedFloors(MessageValues message)
    {
        // The third number is read only to reach the next entry.
        var floors = message.List(() => (Floor: message.Int(), Value: message.Int(), Unused: message.Int()));
        // The message replaces the old numbers, so a floor that it leaves out disappears. If a
        // floor comes twice, the later value stays.
        TowerPass.Clear();
        foreach (var (floor, value, _) in floors)
            TowerPass[floor] = value;
        PassedFloorsChanged.Raise(this);
    }

    private void EndFight(MessageValues message, bool isWon)
    {
        // TowerBlock ignores floor 0, so it starts no new countdown between fights.
        Floor = 0;
        // The window reads the result two seconds later, so it gets its own copy and a new reader
        // that starts after the sub-message.
        var result = new MessageValues(message.All.Clone(), start: 1);
        HangUpManager.CloseHangup();
        PlayerMainPanel.Get<ResultView>()?.SetMainCameraPosition();
        Role.DoAction(isWon ? ActionName.AC_WIN : ActionName.AC_Defeat, 1);
        TimerManager.AddDelayTimer(ResultTimer, SecondsUntilResult, _ =>
        {
            // Checked when the timer fires, since the role may have left the tower in the
            // meantime.
            if (GameSceneManager.bInTowerScene())
                UIManager.CreatePanel<PolishTowerOverPanel>(window => window.ShowBaseInfo(result, isWon));
        });
    }

    /// <summary>
    /// Runs when the cutscene is complete. Only a single argument of true stops it; no arguments or
    /// a false let the fight begin.
    /// </summary>
    private static void StartFight(params object?[] args)
    {
        // The role has left during the cutscene.
        if (args is [true])
            return;
        PlayerMainPanel.Get<ResultView>()?.End();
        HangUpManager.SetHangUp();
    }

    /// <summary>
    /// Returns null for an unknown id, which lets the message cases tell it from an award without
    /// items; GetAwards turns it into an empty list. The factor is set only on the experience item.
    /// </summary>
    private List<PackDataViewBaseItem>? TowerAward(string id, float experience)
    {
        if (TemplateManager.GetTemplateData<TowerAwardData>()?.GetTemplate(id) is not { } row)
            return null;
        var items = AwardManager.ConvertToList(Role.Get<Gains>().GetReward(row));
        foreach (var item in items.Where(item => item.itemInfo?.strID == ExperienceItem))
            item.ratio = experience;
        return items;
    }
}
