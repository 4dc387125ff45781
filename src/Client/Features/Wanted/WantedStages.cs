/*
 * Prepares sample data and opens the bounty panels with it. SampleBounties.Enter builds on
 * SampleRivals, registers an answer for each of the three list requests and adds one tracked
 * record. The stages call it before they create their panel, because WantedPanel requests its list
 * as soon as a page opens. The stages for publishing and for calls for help add their own data
 * between these two steps.
 */
using Orrin.Client.Features.Rivals;
using Orrin.Client.Objects.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Wanted;

internal static class SampleBounties
{
    public static void Enter()
    {
        SampleRivals.Enter();
        long now = UtilTools.GetTotleSeconds();
        // The leading 3 is the number of bounties, and each then takes eight values, from its id
        // to the second name. A value too many or too few shifts all that follow. Times are
        // relative to now, so the sample looks the same whenever it runs.
        Answer(WantedC2SMsg.OFFER_REWARD_CS_REQUEST_LIST, OfferRewardS2CMsg.OFFER_REWARD_SC_OR_LIST,
            3, "1", WideStr.Make("Rook"), 40, now - 3000, 3, 1, 1, WideStr.Make("Anwen"), "2", WideStr.Make("<b>Odo</b> Marsh"), 25,
            now - 82_900, 3, 1, 1, WideStr.Make("Hale"),
            "3", WideStr.Make("Sera Wren"), 120, now - 90_000, 1, 1, 2, WideStr.Make("Ivy Sorrel"));
        Answer(WantedC2SMsg.OFFER_REWARD_CS_REQUEST_OFFER_INFO, OfferRewardS2CMsg.OFFER_REWARD_SC_OFFER_INFO,
            3, "4", WideStr.Make("Rook"), 2, 60, now - 600, 1, 3, 1, "5", WideStr.Make("Hale"), 0, 25, now - 90_000, 3, 3, 1, "6",
            WideStr.Make("Quill"), 1, 20, now - 9000, 2, 2, 1);
        Answer(WantedC2SMsg.OFFER_REWARD_CS_REQUEST_SEIZE_INFO, OfferRewardS2CMsg.OFFER_REWARD_SC_SEIZE_INFO,
            1, "1", WideStr.Make("Anwen"), WideStr.Make("Rook"), 40, now - 1800, 3, 1, 2, 2, 28, 2, 1);
        // The id is that of the board's first bounty, so WantedPanel shows this one as already
        // taken.
        SampleServer.AddRow(DataViewRecordNameDefine.WantedTrackRecordId, "1");
    }

    /// <summary>
    /// Sends nothing by itself: the values go out, after the answer's message id, when the request
    /// comes in.
    /// </summary>
    private static void Answer(WantedC2SMsg request, OfferRewardS2CMsg answer, params object[] values) =>
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, request,
            _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_OFFER_REWARD, [answer, .. values]));
}

public sealed class WantedPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBounties.Enter();
        UIManager.CreatePanel<WantedPanel>();
    }
}

public sealed class OwnBountiesStage : PanelStage
{
    protected override void Open()
    {
        SampleBounties.Enter();
        UIManager.CreatePanel<WantedPanel>(static window => window.SelectList(WantedPanel.SubPanel.MyWanted));
    }
}

public sealed class HuntsStage : PanelStage
{
    protected override void Open()
    {
        SampleBounties.Enter();
        UIManager.CreatePanel<WantedPanel>(static window => window.SelectList(WantedPanel.SubPanel.MyReward));
    }
}

public sealed class WantedPublishPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBounties.Enter();
        SampleServer.AddRow(DataViewRecordNameDefine.MoneyDataRecordId, "Gold", 1, 4200L);
        for (int foe = 1; foe <= 9; foe++)
            SampleServer.AddRow(DataViewRecordNameDefine.EnemyRecordID, $"{100 + foe}", WideStr.Make($"Bandit {foe}"), 20 + foe, 1, 1, 1,
                3000 + foe, WideStr.Make(""), 0, 1, 1, 0L, 0);
        // Names an enemy further down the list, so the stage shows the preselection and the jump
        // to a row, not just the first enemy.
        UIManager.CreatePanel<WantedPublishPanel>(true, "Bandit 8");
    }
}

public sealed class WantedHelpListPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBounties.Enter();
        // The calls must arrive before the panel is created, since it hides itself when there are
        // none. The markup in the second name shows whether the row escapes it.
        foreach (string name in (string[])["Sera Wren", "<b>Odo</b> Marsh"])
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_CALLHELP, name, 1, 1, 30, 11,
                (int)CallTypeDefine.CALL_TYPE_ITEM, (long)name.Length);
        UIManager.CreatePanel<WantedHelpListPanel>();
    }
}
