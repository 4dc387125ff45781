/*
 * Sets up sample scenes that open the activity windows without a real server. Each stage enters a
 * sample role, fills its properties and records, registers canned answers with SampleServer and
 * only then opens a window or sends the requests that need those answers. WeekStage and
 * FirstWeekStage fix this order for their subclasses, which supply the answers or the page. The
 * values in a message are positional, so their order and the counts before lists must stay in step
 * with what the client reads.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>The prize wheel with two prizes already won. The next spin is free and wins the sixth prize.</summary>
public sealed class RoulettePageStage : PanelStage
{
    protected override void Open()
    {
        var role = SampleRole.Enter();
        SampleServer.Set(role, ObjPropDefine.RouletteLevel, 1);
        SampleServer.Set(role, ObjPropDefine.RouletteNum, 1);
        SampleServer.Set(role, ObjPropDefine.RouletteDayMax, 2);
        // Ten minutes before the current server time, so the value stays equally old whenever the
        // stage is opened.
        SampleServer.Set(role, ObjPropDefine.RouletteLastTime, UtilTools.tick - 600);
        // The first number is the length of the list: 2 prizes, namely 3 and 10.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_ROULETTE, EmMsgRouletteCS.EM_MSG_CS_ROULETTE_DISABLE_QUERY, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_ROULETTE, EmMsgRouletteSC.EM_MSG_SC_ROULETTE_DISABLE_LIST, 2, 3, 10));
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_ROULETTE, EmMsgRouletteCS.EM_MSG_CS_ROULETTE_PICK, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_ROULETTE, EmMsgRouletteSC.EM_MSG_SC_ROULETTE_PICK, 0, 6));
        WelfarePanel.Show(WelfarePanel.ActivityTab.Welfare, (int)DynamicActType.Roulette);
    }
}

/// <summary>
/// The level is handed directly to the window, so this stage needs neither properties nor answers.
/// </summary>
public sealed class RouletteLevelUpPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<RouletteLevelUpPanel>(static window => window.ShowLevel(2));
    }
}

/// <summary>The treasure chests, the left one with a free draw.</summary>
public sealed class SnatchPageStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        SampleServer.AddRow(DataViewRecordNameDefine.SnatchTreasureRecord, 1, 3, 0, 0L);
        SampleServer.AddRow(DataViewRecordNameDefine.SnatchTreasureRecord, 2, 9, 0, 0L);
        // Registered for the header alone, without a sub-message, unlike the wheel's answers. The
        // award is a comma-separated list of name and count, which gives two awards here.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SNATCH_TREASURE, static _ => SampleServer.Send(
            CallbackDefine.SERVER_CUSTOMMSG_SNATCH_TREASURE, SnatchTreasureS2CMsg.SNATCH_TREASURE_AWARD, "CapitalSmelt:5,Item2010001:3"));
        WelfarePanel.Show(WelfarePanel.ActivityTab.Welfare, (int)DynamicActType.Snatch);
    }
}

/// <summary>The prizes of ten wishes.</summary>
public sealed class LuckyRewardPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        // The score and ten items make eleven awards, one item for each wish. The callback is
        // empty, so nothing happens when the window calls it.
        LuckyRewardPanel.ShowWish(AwardManager.ConvertToList(
            "CapitalWishScore:100,Item1010001:10,Item2010001:8,Item9190005:1,Item3110002:6,Item2120007:2,Item2040002:2,Item1010003:4,Item2020002:4,Item8860002:1,Item2020005:5", bSort: false),
            static _ => { }, 20, 1);
    }
}

/// <summary>A limited-time event in its window.</summary>
public abstract class WeekStage(DynamicActType kind, string title) : PanelStage
{
    /// <summary>
    /// The order is fixed here and sealed: the list answer and the subclass's answers must be
    /// registered before the list is requested, and the window is opened on this event only after
    /// loading has finished.
    /// </summary>
    protected sealed override void Open()
    {
        var role = SampleRole.Enter();
        // The list starts with the number of events, here 1, followed by five values for each:
        // number, title, two zeros and the group it belongs to.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, CustomToServer.CS_DYNAMIC_ACT_LIST, _ => SampleServer.Send(
            CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY, ServerToCustom.SC_DYNAMIC_ACT_LIST, 1, (int)kind, new WideStr(title), 0, 0,
            (int)BelongType.BELONG_TYPE_LimitActivity));
        Answer(role);
        Welfare.OnLogicRequestWelfareList(BelongType.BELONG_TYPE_ALL);
        FinishLoading();
        WelfarePanel.Show(WelfarePanel.ActivityTab.LimitTime, (int)kind);
    }

    /// <summary>
    /// Registers the answers for the event's own page. It runs before any request is sent, so it
    /// should only prepare data and not expect a window or a loaded list.
    /// </summary>
    protected abstract void Answer(CRoleObject role);
}

public sealed class WishPageStage() : WeekStage(DynamicActType.DYNAMIC_ACT_TYPE_WISH, "Event_Wish")
{
    /// <summary>
    /// The answer for the reward list states the number of prizes as a literal 12, which has to
    /// change together with this array.
    /// </summary>
    private static readonly string[] s_prizes =
    [
        "Item1010001:10", "Item2010001:8", "Item9190005:1", "Item3110002:6", "Item2120007:2", "Item2040002:2", "Item1010003:4",
        "Item2020002:4", "Item8860002:1", "Item3110001:12", "Item1010002:8", "Item2020005:5",
    ];

    protected override void Answer(CRoleObject role)
    {
        const int Message = CallbackDefine.SERVER_CUSTOMMSG_ACT_WISH;
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_ACT_WISH, WishC2SMsg.WP_C2S_QUERY_INFO,
            static _ => SampleServer.Send(Message, WishS2CMsg.WP_S2C_WISH_INFO, 1, 130));
        // Each prize becomes three values, flattened into the message: its text, a mark and its
        // position from 1. The index in the condition counts from 0, so the third and ninth prizes
        // get the mark 2. The first prize yields "Item1010001:10", 0, 1, and the whole message has
        // 3 + 12 * 3 = 39 values.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_ACT_WISH, WishC2SMsg.WP_C2S_QUERY_REWARD_ITEM_LIST, static _ => SampleServer.Send(
            Message, [WishS2CMsg.WP_S2C_REWARD_ITEM_LIST, 20, 12,
                .. s_prizes.Index().SelectMany(static prize => (object[])[prize.Item, prize.Index is 2 or 8 ? 2 : 0, prize.Index + 1])]));
        // The prize won is the fifth entry of s_prizes, so the result matches something that the
        // page lists.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_ACT_WISH, WishC2SMsg.WP_C2S_BUY_WISH,
            static _ => SampleServer.Send(Message, WishS2CMsg.WP_S2C_WISH_RESULT, 0, "Item2120007:2", 10));
    }
}

/// <summary>The princess's blessing, on sale for another twelve minutes.</summary>
public class PrincessPageStage(bool isOver) : WeekStage(DynamicActType.DYNAMIC_ACT_TYPE_PRINCESS_BLESS, "Event_Princess")
{
    /// <summary>
    /// Gives the stage a constructor without arguments for the running sale; PrincessAwardStage
    /// passes true for the finished one.
    /// </summary>
    public PrincessPageStage() : this(false) { }

    protected override void Answer(CRoleObject role)
    {
        const int Message = CallbackDefine.SERVER_CUSTOMMSG_ACT_PRINCESS_BLESS;
        // The state is 1 during the sale and 2 after the draw. The 720 seconds are the twelve
        // minutes and are sent in both cases.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_ACT_PRINCESS_BLESS, PrincessBlessCustomC2S.PBS_C2S_QUERY_CONFIG,
            _ => SampleServer.Send(
                Message, PrincessBlessCustomS2C.PBS_S2C_CONFIG_INFO, isOver ? 2 : 1, 720, 0, 0, 9,
                "Item9190005:1", "CapitalCopper:400,Item2010001:2,Item1010001:2", 10));
        // Both the list "1,1" and the final state depend on isOver, so they have to agree with the
        // state sent in the configuration above.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_ACT_PRINCESS_BLESS, PrincessBlessCustomC2S.PBS_C2S_QUERY_BLESS,
            _ => SampleServer.Send(
                Message, PrincessBlessCustomS2C.PBS_S2C_BLESS_INFO, 5, 15, isOver ? "1,1" : "", "", isOver ? 2 : 1));
        // The 3 is the number of texts that follow.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_ACT_PRINCESS_BLESS, PrincessBlessCustomC2S.PBS_C2S_QUERY_BIG_REWARD_LIST,
            static _ => SampleServer.Send(
                Message, PrincessBlessCustomS2C.PBS_S2C_BIG_REWARD_LIST, 3, "Wei Lan ×2", "Quill", "Old Reed"));
    }
}

/// <summary>The princess's blessing after the draw, with the awards collected.</summary>
public sealed class PrincessAwardStage() : PrincessPageStage(true);

/// <summary>An event with a shop.</summary>
public sealed class LimitListPageStage() : WeekStage(DynamicActType.DYNAMIC_ACT_TYPE_RIDE_STEP_LV_UP, "Event_Riders")
{
    protected override void Answer(CRoleObject role)
    {
        // The event and its shop are two separate events in the list, each with its own number.
        // The info and the steps are sent for the first, the goods for the second.
        const int RidersEvent = 10, ShopEvent = 13, Message = CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY;
        // The second value is the step's number and matches the steps 1 and 2 in the answer for
        // the sub-info below. The differing third values show the two steps in different states.
        SampleServer.AddRow(DataViewRecordNameDefine.DynamicActivityRecordName, RidersEvent, 1, 3, 0L);
        SampleServer.AddRow(DataViewRecordNameDefine.DynamicActivityRecordName, RidersEvent, 2, 1, 0L);
        // WeekStage has already registered an answer for this request, with one event. This one is
        // registered after it and lists two, again with five values each.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, CustomToServer.CS_DYNAMIC_ACT_LIST,
            static _ => SampleServer.Send(
                Message, ServerToCustom.SC_DYNAMIC_ACT_LIST, 2, RidersEvent, new WideStr("Event_Riders"), 0, 0, 1, ShopEvent,
                new WideStr("Event_Riders"), 0, 0, 1));
        // The year of the end is taken from the clock and lies one ahead, so the event doesn't run
        // out as time passes.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, CustomToServer.CS_DYNAMIC_ACT_INFO,
            static _ => SampleServer.Send(
                Message, ServerToCustom.SC_DYNAMIC_ACT_INFO, RidersEvent, 0, 1, 0, 1,
                new WideStr("Event_Riders"), new WideStr("Event_Riders_Text"), 2026, 1, 1, 0, 0, DateTime.Now.Year + 1, 1, 3, 23, 59,
                new WideStr("Event_Riders_Progress,1")));
        // After the event and the count 2 come seven values for each step: number, title, goal, 0,
        // awards and two zeros. The goals are 1 and 3.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, CustomToServer.CS_DYNAMIC_ACT_SUB_INFO,
            static _ => SampleServer.Send(
                Message, ServerToCustom.SC_DYNAMIC_ACT_SUB_INFO, RidersEvent, 2, 1, new WideStr("Event_Riders_1"), 1, 0, "Item3110002:10",
                0, 0, 2, new WideStr("Event_Riders_3"), 3, 0, "Item3110003:10,CapitalBindGold:30", 0, 0));
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, CustomToServer.CS_DYNAMIC_ACT_GET_SHOP_INFO,
            static _ => SampleServer.Send(
                Message, ServerToCustom.SC_DYNAMIC_ACT_REV_SHOP_INFO, ShopEvent, 1, 1, "Item3110001:10", 10, 11, 10, 0.5f,
                new WideStr("Event_Riders_Hay"), 2));
    }
}

/// <summary>An operator event with a ranking.</summary>
public sealed class OpActivityPageStage : PanelStage
{
    /// <summary>
    /// The number is repeated in the record names "event_1002..." and in the list's answer, so all
    /// of them have to change together.
    /// </summary>
    private const int Event = 1002;
    private const int Message = CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY_EX;

    protected override void Open()
    {
        SampleRole.Enter();
        SampleServer.AddRow("event_1002_ongoing", Event, 1, 1500, "");
        // Task 2 has two conditions, and the text holds the progress of each by its index. The
        // total is their sum: 2000 + 4 = 2004. Against the detail below, that is 2000 of 3000
        // power and 4 of 5 fights, so the task is unfinished.
        SampleServer.AddRow("event_1002_ongoing", Event, 2, 2004, """{"0":2000,"1":4}""");
        SampleServer.AddRow("event_1002_completed", Event, 1, 0);
        Answer(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_LIST, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_LIST, 1, Event,
            new WideStr("The Mightiest"), 2, 0, "event_1002");
        Answer(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_INFO, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_INFO,
            0, Event, new WideStr("The Mightiest"), new WideStr("The first three of the land get a letter."), "",
            2, 1, 0, 1798000000L, 1798500000L);
        // After the count of 2 tasks, each has its number, a text, its awards and the number of
        // its conditions, then a name and a target for each condition. Task 1 has one condition,
        // whose 1500 equals the progress in its row; task 2 has two.
        Answer(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_DETAIL, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_DETAIL,
            0, Event, 2, 1, "", "Item2010001:15", 1, "Power", 1500, 2, "", "Item2010001:30,CapitalBindGold:30", 2,
            "Power", 3000, "Fights in the arena", 5);
        // Rank 4 is just behind the three places that the event's text mentions.
        Answer(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_GET_MYSELF_RANK,
            S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_GET_MYSELF_RANK, Event, 4);
        // The request goes out only now, as the answers above must already be registered.
        OpActivities.OnLogicQueryOpActivity();
        FinishLoading();
        WelfarePanel.Show(WelfarePanel.ActivityTab.LimitTime, OpActivityPage.First);
    }

    /// <summary>
    /// Puts the sub-message in front and spreads the values behind it, so that the message is one
    /// flat list and not a number with a nested array.
    /// </summary>
    private static void Answer(C2S_OperateActivity request, S2C_OperateActivity subMessage, params object[] values) =>
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY_EX, request,
            _ => SampleServer.Send(Message, [subMessage, .. values]));
}

/// <summary>The third day of a role.</summary>
public abstract class FirstWeekStage(SevenDayAwardPanel.SubPanelType page) : PanelStage
{
    private const int Login = (int)DynamicActType.DYNAMIC_ACT_TYPE_LOGIN_DAY_TOTAL;
    private const int Message = CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY;

    /// <summary>
    /// One entry for each of the seven days. The loop over the records and the count in the message
    /// both use its length, so adding a day here is enough for them.
    /// </summary>
    private static readonly string[] s_awards =
        ["Item1010001:10,CapitalCopper:1000", "Item9020001:1,CapitalBindGold:20", "Item2010001:20,Item9020001:1", "Item2020004:5",
            "Item2040001:5", "Item8860001:1", "Item9190005:2,Item9020002:1"];

    protected sealed override void Open()
    {
        var role = SampleRole.Enter();
        // Midnight two days ago, in seconds since the Unix epoch. If today is the 10th, the role
        // started on the 8th, and the 10th is its third day.
        role.OnLineDay = (long)(UtilTools.GetLocalDataTime().Date.AddDays(-2) - DateTime.UnixEpoch).TotalSeconds;
        SampleServer.Set(role, ObjPropDefine.SevenDayObjStarNum, 6);
        SampleServer.Set(role, ObjPropDefine.SevenDayGiftAward, 1);
        SampleServer.Set(role, ObjPropDefine.SevenDayObjStarAward, 0);
        // Goals of the first two days, and those of type 11 on any day, have their full condition
        // as progress; others have 1. The last value is 2 on day 1, 1 on day 2 or for type 11, and
        // otherwise 0. Day 1 is tested first, so a goal of type 11 there gets 2. A goal of type 5
        // on day 4 gets progress 1 and 0.
        foreach (var goal in TemplateManager.GetTemplateData<SevenDayData>()!.GetAll())
            SampleServer.AddRow(DataViewRecordNameDefine.SevenDayRecord, goal.IndexDay, goal.Type,
                goal.IndexDay < 3 || goal.Type == 11 ? goal.Condition : 1, goal.IndexDay == 1 ? 2
                    : goal.IndexDay == 2 || goal.Type == 11 ? 1
                    : 0);
        // Days 1 and 2 get the state 2, the current day 3 gets 3 and days 4 to 7 get 1, in line
        // with OnLineDay above.
        for (int day = 1; day <= s_awards.Length; day++)
            SampleServer.AddRow(DataViewRecordNameDefine.DynamicActivityRecordName, Login, day, day < 3 ? 2 : day == 3 ? 3 : 1, 0L);
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, CustomToServer.CS_DYNAMIC_ACT_LIST, static _ =>
            SampleServer.Send(Message, ServerToCustom.SC_DYNAMIC_ACT_LIST, 1, Login, new WideStr("Event_Week1"), 0, 0, 0));
        // The request for the info is answered directly with the sub-info message. Each day
        // contributes seven values, in the layout that LimitListPageStage uses for its steps; day
        // 3 gives 3, an empty title, 3, 0, its awards, 0, 0.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, CustomToServer.CS_DYNAMIC_ACT_INFO,
            static _ => SampleServer.Send(
                Message, [ServerToCustom.SC_DYNAMIC_ACT_SUB_INFO, Login, s_awards.Length, .. s_awards.Index()
                    .SelectMany(static award => (object[])[award.Index + 1, new WideStr(""), award.Index + 1, 0, award.Item, 0, 0])]));
        Welfare.OnLogicRequestWelfareList(BelongType.BELONG_TYPE_ALL);
        FinishLoading();
        // The frame receives the tab and, within it, the page that the subclass has chosen.
        FramePanel.Open(nameof(WelfarePanel), (int)WelfarePanel.ActivityTab.SevenDay, (int)page);
    }
}

/// <summary>
/// This stage and the two below share all their data and differ only in the page that is open at
/// the start.
/// </summary>
public sealed class CycleAwardPanelStage() : FirstWeekStage(SevenDayAwardPanel.SubPanelType.CycleAward);

public sealed class SevenDayPanelStage() : FirstWeekStage(SevenDayAwardPanel.SubPanelType.SevenDay);

public sealed class SevenDayItemPanelStage() : FirstWeekStage(SevenDayAwardPanel.SubPanelType.SevenDayGift);
