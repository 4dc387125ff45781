/*
 * Shows one guild activity as a row with stars, awards, state and a button, and leads the player
 * there when he presses it. SetActivity has to come first, since it stores the template row from
 * which the mode is derived. Show then checks the required level, turns the activity's state or
 * today's count into a Status, and fills the controls and BFinish from it. Enter chooses by the
 * same mode and asks for live state again where it matters, because the row may have been drawn
 * some time ago.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.GuildActivityState;

namespace Orrin.Client.Features.Guild;

/// <summary>An activity of the guild, with its hours, its awards and a button that leads there.</summary>
[Layout("SubGuildActivityPanel/activityParent/GuildActivityItem")]
public sealed class GuildActivityItem : SubPanelLogic
{
    /// <summary>
    /// Ids of daily activity records, which are a different numbering from GuildActivityMode.
    /// Lessons need two of them, as giving and taking are counted apart.
    /// </summary>
    private const int TaskActivityId = 16;
    private const int HuntActivityId = 34;
    private const int TeachActivityId = 35;
    private const int LearnActivityId = 36;

    /// <summary>
    /// An empty row stands here until SetActivity, so that Mode can be read without a null check.
    /// </summary>
    private GuildLocalActivityTpl _data = new();

    /// <summary>Whether the activity is listed after the others.</summary>
    public bool BFinish { get; private set; }

    /// <summary>
    /// A plain cast: the template's Type must keep the numbers of the enum. The same number is also
    /// part of the text keys for name and help.
    /// </summary>
    private GuildActivityMode Mode => (GuildActivityMode)_data.Type;

    /// <summary>
    /// Assumes that the player's role exists; the row can't be shown or used without one.
    /// </summary>
    private static CRoleObject Role => ObjectManager.mRole!;

    private static GuildLife Guild => Role.Get<GuildLife>();

    public void SetActivity(GuildLocalActivityTpl row)
    {
        _data = row;
        BindText("textActivityName", $"GuildActivity_Name{row.Type}");
        // Switches the five star children on or off, so a reused row also loses old stars. With
        // Star 3, children 0 to 2 are active and 3 and 4 are not.
        for (int star = 1; star <= 5; star++)
            Need("tranStar").GetChild(star - 1).Active = row.Star >= star;
        BindButton(Node.GetComponent<Button>()!,
            () => GuildPanel.OpenPage<SubGuildHelpPanel>(page => page.Explain(TextManager.GetUIString($"Guild_Activity_{row.Type}") ?? "")),
            ButtonAniType.none);
        // Enter reads Mode when pressed, so it follows the row that was set last.
        BindButton(Need<Button>("btnEnterActivity"), Enter);
    }

    /// <summary>
    /// Hides the inherited Show instead of overriding it, so a call through a variable of the base
    /// type doesn't run this one. Calling it again on an open row refreshes the state.
    /// </summary>
    public new void Show()
    {
        // The cells are added only on opening. A refresh would otherwise add them again, as only
        // OnHide gives them back.
        if (!IsOpened)
            AwardCells.Show(Need("itemParent"), _data.awardList.SelectMany(static award => AwardManager.ConvertToList(award)));
        Open();
        Node.Active = true;
        // Two different questions are asked of GuildLife: GetActivityState takes the required
        // level into account, GetGuildActivityState tells how the activity is going. A row that
        // fails the first names the level and hides its button, but it doesn't count as finished.
        var status = Guild.GetActivityState(Mode, _data.OpenLv) is NonMeet or UnKnow
            ? new Status(UtilTools.FormatWith(TextManager.GetUIString("GuildInfoPanel_ActivityOpenLevel"), _data.OpenLv),
                "GuildActivity_NotOpenActivityBtn", IsVisible: false)
            : StatusOf(Mode);
        // Up to date only after Show, so rows have to be shown before they are sorted by it.
        BFinish = status.IsFinished;
        Need<Text>("textCurActivityState").Content = TextManager.GetUIString(status.State) ?? "";
        BindText("textEnterActivity", status.Label);
        Need("btnEnterActivity").Active = status.IsVisible;
        Need<Button>("btnEnterActivity").Usable = status.IsUsable;
        Need<Text>("textActivityTimes").Content = GuildLife.GetActivityList(Mode);
        // Marks the row only while something is going on: Break or Boss in Open, Dinner in
        // DancesOpen. A dinner that is about to begin gets no mark.
        Need("redPointGo").Active = (Mode, Guild.GetGuildActivityState(Mode)) is
            (GuildActivityMode.Break or GuildActivityMode.Boss, GuildActivitysState.Open)
                or (GuildActivityMode.Dinner, GuildActivitysState.DancesOpen);
    }

    /// <summary>
    /// Pairs with the filling in Show, which runs again at the next opening.
    /// </summary>
    protected override void OnHide() => AwardCells.Recycle(Need("itemParent"));

    /// <param name="State">A text or its key.</param>
    private sealed record Status(string State, string Label, bool IsUsable = true, bool IsFinished = false, bool IsVisible = true)
    {
        public static Status Closed(string state = "GuildActivity_NotOpenActivity") =>
            new(state, "GuildActivity_NotOpenActivityBtn", IsUsable: false, IsFinished: true);
    }

    /// <summary>Whether the player can hunt once more today.</summary>
    internal static bool MayHunt => TodaysRecord(HuntActivityId) is { } row && row.times < row.maxTimes;

    /// <summary>
    /// Used by Show once the required level is met. Task, Hunt, Kidnapper, Teach and GuildBoss show
    /// counts, the others how the activity is going, and a mode without a case gets no button.
    /// Break offers to open the activity if its last run has ended and GetActivityState says Open.
    /// Plunder and Occupy keep a working button even when closed, since Enter then leads to the war
    /// map.
    /// </summary>
    private Status StatusOf(GuildActivityMode mode)
    {
        var state = Guild.GetGuildActivityState(mode);
        return mode switch
        {
            GuildActivityMode.Task => CountedStatus(TaskActivityId, "GuildActivity_EnterAcitivity"),
            GuildActivityMode.Hunt => CountedStatus(HuntActivityId, "CallHelp_Go"),
            GuildActivityMode.GVG => new(Role.Get<GuildWar.GuildMatch>().IsOn ? "GuildActivity_BossIng" : "GuildActivity_NotOpenActivity",
                "GuildInfoPanel_MemberSee"),
            GuildActivityMode.Break => state switch
            {
                GuildActivitysState.Open => new("GuildActivity_BossIng", "GuildActivity_EnterAcitivity"),
                GuildActivitysState.End when Guild.GetActivityState(mode, _data.OpenLv) == GuildActivityState.Open =>
                    new("GuildActivity_ClickOpenActivity", "GuildActivity_OpenActivity"),
                _ => Status.Closed(),
            },
            GuildActivityMode.Boss => new(state switch
            {
                GuildActivitysState.Open => "GuildActivity_BossIng",
                GuildActivitysState.End => "GuildActivity_EndActivity",
                _ => "GuildActivity_NotOpenActivity",
            }, "GuildInfoPanel_MemberSee"),
            GuildActivityMode.Dinner => state switch
            {
                GuildActivitysState.DancesWillBegin => new("GuildActivity_WillOpenActivity", "GuildActivity_EnterAcitivity"),
                GuildActivitysState.DancesNoOpen =>
                    new("GuildActivity_NotOpenActivity", "GuildActivity_NotOpenActivityBtn", IsUsable: false),
                GuildActivitysState.DancesOpen => new("GuildActivity_BossIng", "GuildActivity_EnterAcitivity"),
                GuildActivitysState.DancesEnd =>
                    new("GuildActivity_EndActivity", "GuildActivity_EndActivity", IsUsable: false, IsFinished: true),
                _ => Status.Closed(),
            },
            GuildActivityMode.Teach => LessonStatus(),
            GuildActivityMode.Plunder or GuildActivityMode.Occupy => Guild.GetGuildActivityState(mode) == GuildActivitysState.Open
                ? new("GuildActivity_BossIng", "GuildActivity_EnterAcitivity")
                : new("GuildActivity_NotOpenActivity", "GuildInfoPanel_MemberSee", IsFinished: state == GuildActivitysState.End),
            GuildActivityMode.Kidnapper =>
                GameConfigManager.GetIntVal("MaxKidnapperTimes") - Role.IntOf(ObjPropDefine.UsedKidnapNum, 0) is >= 0 and var left
                    ? new($"{left}", "CallHelp_Go") : new("MATaskState2", "CallHelp_Go", IsUsable: false, IsFinished: true),
            GuildActivityMode.GuildBoss =>
                new($"{Role.IntOf(ObjPropDefine.GuildBossTimes, 0)}/{GameConfigManager.GetIntVal("GuildBossMaxTimes")}",
                    "GuildActivity_EnterAcitivity"),
            _ => new("", "", IsVisible: false),
        };
    }

    /// <summary>
    /// Joins the found flag and the filled value into one result, null if there is no record, so
    /// that callers can test and read it in a single pattern.
    /// </summary>
    private static DailyActivityRecordItem? TodaysRecord(int activity)
    {
        DailyActivityRecordItem row = default;
        return Role.Get<DailyActivities>().activityRecordData.GetActivityItemByID(activity, ref row) ? row : null;
    }

    /// <summary>
    /// Shows the times used, not those left: 2 of 5 gives "2/5" with a working button. At 5 of 5,
    /// or without a record, the row counts as finished and its button is disabled.
    /// </summary>
    private static Status CountedStatus(int activity, string label) => TodaysRecord(activity) is { } row && row.times < row.maxTimes
        ? new($"{row.times}/{row.maxTimes}", label) : new("MATaskState2", label, IsUsable: false, IsFinished: true);

    /// <summary>The number of lessons that the player can still give and take today.</summary>
    private static Status LessonStatus()
    {
        // Shows what is left, unlike CountedStatus: 1 lesson of 3 done gives "2/3" behind the
        // label. Without a record the line is empty.
        static string Left(int activity, string textKey) =>
            TodaysRecord(activity) is { } row ? $"{TextManager.GetUIString(textKey)}{row.maxTimes - row.times}/{row.maxTimes}" : "";
        // Trim removes the line break that remains if one half is empty. If both are, nothing is
        // left, and the row counts as finished although its button still works.
        string left = $"{Left(TeachActivityId, "GT43")}\n{Left(LearnActivityId, "GT44")}".Trim();
        return left.Length > 0
            ? new(left, "GuildActivity_OperateAcitivty")
            : new("MATaskState2", "GuildActivity_OperateAcitivty", IsFinished: true);
    }

    private void Enter()
    {
        switch (Mode)
        {
            case GuildActivityMode.Task:
                CloseWindow(Guild.GoToTask);
                break;
            case GuildActivityMode.Kidnapper:
                CloseWindow(Guild.GoToKidnapper);
                break;
            case GuildActivityMode.Break:
                // The walk is handed to GoToHall as a callback and not called right after it,
                // because the target lies in the hall.
                CloseWindow(() => Guild.GoToHall(static _ => GuildLife.WalkTo("GuildThiefPosition")));
                break;
            case GuildActivityMode.Boss:
                CloseWindow(() => Guild.GoToHall(static guild => guild.WalkToBeast()));
                break;
            case GuildActivityMode.Dinner:
                // Asks for the state at the press, as the dinner may have begun or ended since the
                // row was drawn.
                OnclickDanceFunc(Guild.GetGuildActivityState(GuildActivityMode.Dinner));
                break;
            case GuildActivityMode.Teach:
                // Opens without CloseWindow, so the guild window isn't hidden here. The cases that
                // send the player somewhere do hide it first.
                UIManager.CreatePanel<GuildTeachPanel>();
                break;
            // The guarded cases for Occupy and Plunder have to stand before the shared one without
            // a guard. Outside its hours, either mode falls through to that one and shows the war
            // map.
            case GuildActivityMode.Occupy when Role.Get<GuildWar.GuildWars>().IsOccupyTime():
                Role.Get<GuildWar.GuildWars>().RequestEnterOccupy();
                break;
            case GuildActivityMode.Plunder when Role.Get<GuildWar.GuildWars>().IsPlunderTime():
                Role.Get<GuildWar.GuildWars>().RequestEnterPlunder();
                break;
            case GuildActivityMode.Occupy or GuildActivityMode.Plunder:
                GuildPanel.Show(GuildPanel.SubUIType.WarMap);
                break;
            case GuildActivityMode.Hunt:
                UIManager.CreatePanel<NightCitySelectItemPanel>();
                break;
            case GuildActivityMode.GVG:
                GuildWar.GuildFightPanel.Show();
                break;
            case GuildActivityMode.GuildBoss:
                UIManager.CreatePanel<GuildBossPanel>();
                break;
        }
    }

    /// <summary>
    /// Hides the guild window first, so that it doesn't cover the place or the windows that the
    /// action leads to.
    /// </summary>
    private static void CloseWindow(Action action)
    {
        UIManager.HidePanel(UIManager.GetPanelScript<GuildPanel>());
        action();
    }

    private static void OnclickDanceFunc(GuildActivitysState state)
    {
        switch (state)
        {
            // Nothing to do: StatusOf disables the button in this state.
            case GuildActivitysState.DancesNoOpen:
                break;
            case GuildActivitysState.DancesOpen:
                CloseWindow(() => Guild.GoToHall(static life => life.FindRoadWine()));
                break;
            case GuildActivitysState.DancesWillBegin:
                // The guild window closes only in the callback of the box, so it stays open while
                // the question is asked.
                SystemPrompt.ShowMsgBox(
                    TextManager.GetUIString("UI_Tips"), TextManager.GetString("GuildDrinkPanel_StartDrink"), PromptType.Style.CANCEL_OK,
                    static _ => CloseWindow(() => Guild.OnClickEnterStationBtn()));
                break;
            // Takes DancesEnd and the states that aren't dinner states. StatusOf disables the
            // button for these, so a press gets here mainly when the dinner has ended since the
            // row was drawn.
            default:
                GuildLife.ShowNotice("GuildActivity_EndActivity");
                break;
        }
    }
}
