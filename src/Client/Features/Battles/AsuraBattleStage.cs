/*
 * Stages the asura battle with sample data. Prepare supplies a record row, Open plays server
 * messages after the base stage has opened, and the second stage continues from there to the
 * buffs.
 */
using Orrin.Client.App;
using Orrin.Client.MainView;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>Both nations have collected some supplies, and the beast is wounded.</summary>
public class AsuraBattleStage() : BattleStage(703, MainMode.AsuraBattle, CallbackDefine.SERVER_CUSTOMMSG_ASURA_BATTLE)
{
    protected override void Open()
    {
        Config.SaveAsuraBattle(true);
        base.Open();
        Say(SCAsuraBattle.SC_ASURA_BATTLE_FIGHT_INFO, 4, 1, 84, 1, 62, 10f, -20f, 2, 71, 0, 38, 4f, 18f);
        Say(SCAsuraBattle.SC_ASURA_BATTLE_FIGHT_BOSS_DATA, 21_400, 18_950, 55);
        Say(SCAsuraBattle.SC_ASURA_BATTLE_BUY_BUFF_TIP);
    }

    /// <summary>
    /// The row follows the columns of AsuraFightRecordItem: a score of 24, 3 kills, 1 death and 2
    /// assists.
    /// </summary>
    protected override void Prepare(CRoleObject role) => SampleServer.AddRow(DataViewRecordNameDefine.AsuraFightRec, 24, 3, 1, 2);
}

/// <summary>The buffs for sale.</summary>
public sealed class AsuraBuffsStage : AsuraBattleStage
{
    protected override void Open()
    {
        base.Open();
        // Raises the button's own click, so the handler bound to it runs as for a tap.
        Panel.Node.FindChild("AsuraBuff")!.GetComponent<Button>()!.Clicked.Raise(Panel.Node);
    }
}
