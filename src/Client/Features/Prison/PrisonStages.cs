/*
 * Opens the prison windows on sample data, with SampleServer playing the server. Each stage enters
 * the sample rivals first, adds its records or answers next, and opens the window last, so that
 * the data is ready when the window asks for it. The two prisoner stages share SamplePrisoner and
 * differ only in the nation.
 */
using Orrin.Client.Features.Rivals;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Quests;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Prison;

public sealed class JailPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRivals.Enter();
        UIManager.CreatePanel<JailPanel>();
    }
}

public sealed class JailPunishPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRivals.Enter();
        // The values are type, name, seconds and time, so the rows show 4 and 3 minutes. The last
        // value is the key and has to differ between rows. The tags in the second name show
        // whether it is escaped.
        SampleServer.AddRow(DataViewRecordNameDefine.JailPunishRec, 0, "", 240, 1L);
        SampleServer.AddRow(DataViewRecordNameDefine.JailPunishRec, 1, "<b>Odo</b> Marsh", 180, 2L);
        UIManager.CreatePanel<JailPunishPanel>();
    }
}

public sealed class GamblePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRivals.Enter();
        SampleServer.AddRow(DataViewRecordNameDefine.MoneyDataRecordId, "CapitalTradeSilver", 7, 800L);
        // Skip passes over the 0 that BeginGamble sends ahead of the guess. The answer repeats the
        // guess, draws 0 or 1 as the result, and offers 60,000 milliseconds, which is one minute.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_JAIL, JailC2SMsg.JAIL_C2S_BEGIN_GAMBLE, static message =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_JAIL, JailS2CMsg.JAIL_S2C_GAMBLE_RESULT,
                message.Skip().Int(), Random.Shared.Next(2), 60_000));
        UIManager.CreatePanel<GamblePanel>();
    }
}

public sealed class TreatPanelStage : PanelStage
{
    protected override void Open() => SamplePrisoner.Show(nation: 1);
}

/// <summary>A prisoner of the other nation.</summary>
public sealed class MockedPrisonerStage : PanelStage
{
    protected override void Open() => SamplePrisoner.Show(nation: 2);
}

internal static class SamplePrisoner
{
    public static void Show(int nation)
    {
        SampleRivals.Enter();
        long now = UtilTools.tick;
        // The leading 3 is the number of prisoners, each with seven values in the order in which
        // Jail reads them. They are unsorted on purpose of the order by rank: the second has
        // position 3 and comes first, then the first with 4 kills, then the third.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_PRISONER, PrisonerC2SMsg.PRISONER_ARENA_REQUEST_LIST,
            _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_PRISONER, PrisonerS2CMsg.PRISONER_REV_PRISONER_LIST,
                3, WideStr.Make("Ivy Sorrel"), 2, 2, 31, 0, 4, now + 1500, WideStr.Make("Sera Wren"), 1, 2, 30, 3, 0, now + 900,
                WideStr.Make("<b>Odo</b> Marsh"), 3, 1, 28, 0, 0, now + 4000));
        var prisoner = SampleServer.AddNpc(ObjPropDefine.ScriptBattleNpc, "nation_prisoner", default,
            (ObjPropDefine.PropName, "Ivy Sorrel"), (ObjPropDefine.PropNation, nation), (ObjPropDefine.PropResource, "22"));
        UIManager.CreatePanel<TreatPanel>(
            window => window.Show(new CheckPos { NPCstrID = prisoner.mstrIdent, callFunction = static _ => { } }));
    }
}
