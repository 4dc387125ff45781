using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.GuildActivityState;

namespace Orrin.Client.Features.Guild;

/// <summary>Something that the guild does together: when, what for, and the way there.</summary>
[Layout("SubGuildActivityPanel/activityParent/GuildActivityItem")]
public sealed class GuildActivityItem : SubPanelLogic
{
    private const int TaskActivity = 16;
    private const int HuntActivity = 34;
    private const int TeachActivity = 35;
    private const int LearnActivity = 36;

    private GuildLocalActivityTpl _data = new();

    /// <summary>There is nothing more to do about it for now.</summary>
    public bool BFinish { get; private set; }

    private GuildActivityMode Mode => (GuildActivityMode)_data.Type;

    private static CRoleObject Role => ObjectManager.mRole!;

    private static GuildLife Guild => Role.Get<GuildLife>();

    /// <summary>Which activity it is, for good.</summary>
    public void Describe(GuildLocalActivityTpl row)
    {
        _data = row;
        BindText("textActivityName", $"GuildActivity_Name{row.Type}");
        for (int star = 1; star <= 5; star++)
            Need("tranStar").GetChild(star - 1).Active = row.Star >= star;
        BindButton(Node.GetComponent<Button>()!,
            () => GuildPanel.OpenPage<SubGuildHelpPanel>(page => page.Explain(TextManager.GetUIString($"Guild_Activity_{row.Type}") ?? "")),
            ButtonAniType.none);
        BindButton(Need<Button>("btnEnterActivity"), Enter);
    }

    /// <summary>Shows how it stands now.</summary>
    public new void Show()
    {
        if (!IsOpened)
            AwardCells.Show(Need("itemParent"), _data.awardList.SelectMany(static award => AwardManager.ConvertToList(award)));
        Open();
        Node.Active = true;
        var look = Guild.GetActivityState(Mode, _data.OpenLv) is NonMeet or UnKnow
            ? new Look(UtilTools.FormatWith(TextManager.GetUIString("GuildInfoPanel_ActivityOpenLevel"), _data.OpenLv),
                "GuildActivity_NotOpenActivityBtn", IsThere: false)
            : LookOf(Mode);
        BFinish = look.IsFinished;
        Need<Text>("textCurActivityState").Content = TextManager.GetUIString(look.State) ?? "";
        BindText("textEnterActivity", look.Label);
        Need("btnEnterActivity").Active = look.IsThere;
        Need<Button>("btnEnterActivity").Usable = look.IsUsable;
        Need<Text>("textActivityTimes").Content = GuildLife.GetActivityList(Mode);
        Need("redPointGo").Active = (Mode, Guild.GetGuildActivityState(Mode)) is
            (GuildActivityMode.Break or GuildActivityMode.Boss, GuildActivitysState.Open)
                or (GuildActivityMode.Dinner, GuildActivitysState.DancesOpen);
    }

    protected override void OnHide() => AwardCells.TakeBack(Need("itemParent"));

    /// <param name="State">A text or its key.</param>
    private sealed record Look(string State, string Label, bool IsUsable = true, bool IsFinished = false, bool IsThere = true)
    {
        public static Look Closed(string state = "GuildActivity_NotOpenActivity") =>
            new(state, "GuildActivity_NotOpenActivityBtn", IsUsable: false, IsFinished: true);
    }

    /// <summary>Whether the day has another hunt.</summary>
    internal static bool MayHunt => Today(HuntActivity) is { } row && row.times < row.maxTimes;

    private Look LookOf(GuildActivityMode mode)
    {
        var live = Guild.GetGuildActivityState(mode);
        return mode switch
        {
            GuildActivityMode.Task => Counted(TaskActivity, "GuildActivity_EnterAcitivity"),
            GuildActivityMode.Hunt => Counted(HuntActivity, "CallHelp_Go"),
            GuildActivityMode.GVG => new(Role.Get<GuildWar.GuildMatch>().IsOn ? "GuildActivity_BossIng" : "GuildActivity_NotOpenActivity",
                "GuildInfoPanel_MemberSee"),
            GuildActivityMode.Break => live switch
            {
                GuildActivitysState.Open => new("GuildActivity_BossIng", "GuildActivity_EnterAcitivity"),
                GuildActivitysState.End when Guild.GetActivityState(mode, _data.OpenLv) == GuildActivityState.Open =>
                    new("GuildActivity_ClickOpenActivity", "GuildActivity_OpenActivity"),
                _ => Look.Closed(),
            },
            GuildActivityMode.Boss => new(live switch
            {
                GuildActivitysState.Open => "GuildActivity_BossIng",
                GuildActivitysState.End => "GuildActivity_EndActivity",
                _ => "GuildActivity_NotOpenActivity",
            }, "GuildInfoPanel_MemberSee"),
            GuildActivityMode.Dinner => live switch
            {
                GuildActivitysState.DancesWillBegin => new("GuildActivity_WillOpenActivity", "GuildActivity_EnterAcitivity"),
                GuildActivitysState.DancesNoOpen =>
                    new("GuildActivity_NotOpenActivity", "GuildActivity_NotOpenActivityBtn", IsUsable: false),
                GuildActivitysState.DancesOpen => new("GuildActivity_BossIng", "GuildActivity_EnterAcitivity"),
                GuildActivitysState.DancesEnd =>
                    new("GuildActivity_EndActivity", "GuildActivity_EndActivity", IsUsable: false, IsFinished: true),
                _ => Look.Closed(),
            },
            GuildActivityMode.Teach => Lessons(),
            GuildActivityMode.Plunder or GuildActivityMode.Occupy => Guild.GetGuildActivityState(mode) == GuildActivitysState.Open
                ? new("GuildActivity_BossIng", "GuildActivity_EnterAcitivity")
                : new("GuildActivity_NotOpenActivity", "GuildInfoPanel_MemberSee", IsFinished: live == GuildActivitysState.End),
            GuildActivityMode.Kidnapper =>
                GameConfigManager.GetIntVal("MaxKidnapperTimes") - Role.IntOf(ObjPropDefine.UsedKidnapNum, 0) is >= 0 and var left
                    ? new($"{left}", "CallHelp_Go") : new("MATaskState2", "CallHelp_Go", IsUsable: false, IsFinished: true),
            GuildActivityMode.GuildBoss =>
                new($"{Role.IntOf(ObjPropDefine.GuildBossTimes, 0)}/{GameConfigManager.GetIntVal("GuildBossMaxTimes")}",
                    "GuildActivity_EnterAcitivity"),
            _ => new("", "", IsThere: false),
        };
    }

    private static DailyActivityRecordItem? Today(int activity)
    {
        DailyActivityRecordItem row = default;
        return Role.Get<DailyActivities>().activityRecordData.GetActivityItemByID(activity, ref row) ? row : null;
    }

    private static Look Counted(int activity, string label) => Today(activity) is { } row && row.times < row.maxTimes
        ? new($"{row.times}/{row.maxTimes}", label) : new("MATaskState2", label, IsUsable: false, IsFinished: true);

    /// <summary>How many lessons are left to give and to get.</summary>
    private static Look Lessons()
    {
        static string Left(int activity, string words) =>
            Today(activity) is { } row ? $"{TextManager.GetUIString(words)}{row.maxTimes - row.times}/{row.maxTimes}" : "";
        string left = $"{Left(TeachActivity, "GT43")}\n{Left(LearnActivity, "GT44")}".Trim();
        return left.Length > 0
            ? new(left, "GuildActivity_OperateAcitivty")
            : new("MATaskState2", "GuildActivity_OperateAcitivty", IsFinished: true);
    }

    private void Enter()
    {
        switch (Mode)
        {
            case GuildActivityMode.Task:
                Leave(Guild.GoToTask);
                break;
            case GuildActivityMode.Kidnapper:
                Leave(Guild.GoToKidnapper);
                break;
            case GuildActivityMode.Break:
                Leave(() => Guild.GoToHall(static _ => GuildLife.WalkTo("GuildThiefPosition")));
                break;
            case GuildActivityMode.Boss:
                Leave(() => Guild.GoToHall(static guild => guild.WalkToBeast()));
                break;
            case GuildActivityMode.Dinner:
                OnclickDanceFunc(Guild.GetGuildActivityState(GuildActivityMode.Dinner));
                break;
            case GuildActivityMode.Teach:
                UIManager.CreatePanel<GuildTeachPanel>();
                break;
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

    /// <summary>The window makes way for the world.</summary>
    private static void Leave(Action go)
    {
        UIManager.HidePanel(UIManager.GetPanelScript<GuildPanel>());
        go();
    }

    private static void OnclickDanceFunc(GuildActivitysState state)
    {
        switch (state)
        {
            case GuildActivitysState.DancesNoOpen:
                break;
            case GuildActivitysState.DancesOpen:
                Leave(() => Guild.GoToHall(static life => life.FindRoadWine()));
                break;
            case GuildActivitysState.DancesWillBegin:
                SystemPrompt.ShowMsgBox(
                    TextManager.GetUIString("UI_Tips"), TextManager.GetString("GuildDrinkPanel_StartDrink"), PromptType.Style.CANCEL_OK,
                    static _ => Leave(() => Guild.OnClickEnterStationBtn()));
                break;
            default:
                GuildLife.Tell("GuildActivity_EndActivity");
                break;
        }
    }
}
