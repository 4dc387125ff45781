/*
 * Stages the welfare tab for a level activity without a real server: it seeds award records,
 * scripts the activity's three replies, then shows the panel on that activity's page. The
 * activity's number, Level, ties the records, the replies and the page together. Everything the
 * panel will ask for is set up before the first request.
 */
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>An event whose awards are received, ready or not yet earned.</summary>
public sealed class WelfareListPageStage : PanelStage
{
    private const int Level = (int)DynamicActType.DYNAMIC_ACT_TYPE_PLAYER_LEVEL;

    protected override void Open()
    {
        SampleRole.Enter();
        // Award 1 gets 2, award 2 gets 3, and awards 3 and 4 get 1, so that one list shows three
        // different states.
        foreach (int award in (int[])[1, 2, 3, 4])
            SampleServer.AddRow(DataViewRecordNameDefine.DynamicActivityRecordName, Level, award,
                award switch { 1 => 2, 2 => 3, _ => 1 }, 0L);
        Answer(CustomToServer.CS_DYNAMIC_ACT_LIST, ServerToCustom.SC_DYNAMIC_ACT_LIST, 1, Level, new WideStr("Event_Level"), 0, 0, 3);
        Answer(CustomToServer.CS_DYNAMIC_ACT_INFO, ServerToCustom.SC_DYNAMIC_ACT_INFO,
            Level, 0, 3, 0, 1, new WideStr("Event_Level"), new WideStr("Event_Level_Text"), 2030, 1, 1, 0, 0, 2030, 12, 31, 23, 59,
            new WideStr("Event_Level_Progress,12"));
        // After the activity and the count 4, each award takes seven values. Only the last one
        // ends in 100 and 37 instead of zeros.
        Answer(CustomToServer.CS_DYNAMIC_ACT_SUB_INFO, ServerToCustom.SC_DYNAMIC_ACT_SUB_INFO, Level, 4,
            1, new WideStr("Event_Level_5"), 5, 0, "CapitalCopper:500,Item1010001:5", 0, 0, 2, new WideStr("Event_Level_10"), 10, 0,
            "CapitalBindGold:30,Item2010001:10", 0, 0, 3, new WideStr("Event_Level_20"), 20, 0, "CapitalBindGold:60", 0, 0, 4,
            new WideStr("Event_Level_30"), 30, 0, "CapitalBindGold:120", 100, 37);
        Welfare.OnLogicRequestWelfareList(BelongType.BELONG_TYPE_ALL);
        FinishLoading();
        WelfarePanel.Show(WelfarePanel.ActivityTab.Welfare, Level);
    }

    /// <summary>
    /// Puts the sub-message in front of the values, in one flat array, as the client reads them in
    /// that order. What the request contains is ignored.
    /// </summary>
    private static void Answer(CustomToServer request, ServerToCustom subMessage, params object[] values) => SampleServer.Answer(
        CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, request,
        _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY, [subMessage, .. values]));
}
