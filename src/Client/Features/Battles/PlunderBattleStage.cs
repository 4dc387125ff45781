/*
 * Plays a plunder battle from fixed messages, so that its windows can be shown with known data.
 * Open sends the running state first, then the guilds, buildings, goods, personal score and an
 * order, while Prepare makes the role a member of one of the two guilds. The result stage runs the
 * same Open, adds the statistics and then creates the result window.
 */
using Orrin.Client.App;
using Orrin.Client.MainView;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>The gate's tower has fallen, and the master of the attacking guild wants the granary.</summary>
public class PlunderBattleStage() : BattleStage(701, MainMode.PlunderBattle, CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC)
{
    protected override void Open()
    {
        Config.SavePlunderBattle(true);
        base.Open();
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE, S2C_Bat_Sub_Msg.S2C_BAT_SUB_MSG_STATE, 1, 0,
            BattleState.BATTLE_STATE_START, 382_000);
        Say(S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_DATA, 2, 1, WideStr.Make("Nine Lanterns"), 1, WideStr.Make("Nine"), 225, 2,
            WideStr.Make("River Guard"), 3, WideStr.Make("River"), 170);
        // Building 5 is sent with health 0, so the panel lists only the other four. Building 2 has
        // 8 left, which is low enough for the red text.
        Say(S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_BUILDING, 5,
            1, Flag(5, 0), 0, 500, "", 0, 1, Flag(4, 62), 0, 2000, "", 0, 1, Flag(3, 100), 0, 2000, "", 0, 1, Flag(2, 8), 0, 1000, "1",
            1, 0, Flag(1, 0), 0, 5000, "1", 2);
        Say(S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_RESOURCE_DATA, 1, 1, WideStr.Make("Nine Lanterns"), 0, 500, "1", 0);
        Say(S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_PERSONAL_DATA, 45, 3);
        Say(S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_ORDER, 4, 1);
    }

    /// <summary>
    /// Position 0 and a guild name equal to one sent in Open are what the panel needs to show its
    /// command buttons.
    /// </summary>
    protected override void Prepare(CRoleObject role) => (role.mCamp, role.miGuildPosition, role.mstrGuildName) = (1, 0, "Nine Lanterns");

    /// <summary>
    /// Packs four bytes into one number, with the building on top and the health at the bottom:
    /// Flag(4, 62) is 0x0402023E. A health above 255 would spill into the byte next to it.
    /// </summary>
    private static int Flag(int building, int health) => (building << 24) | (2 << 16) | (2 << 8) | health;
}

/// <summary>The result, for the winners.</summary>
public sealed class PlunderBattleOverStage : PlunderBattleStage
{
    protected override void Open()
    {
        base.Open();
        Say(S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT_RES, 0, 10_500, "1", 3);
        Say(S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT_RANKING, 2, 1, WideStr.Make("Sera Wren"), WideStr.Make("Nine Lanterns"),
            185, 2, WideStr.Make("Wei Lan"), WideStr.Make("River Guard"), 90);
        var battle = ObjectManager.mRole!.Get<PlunderBattle>();
        UIManager.CreatePanel<CampBattleOverPanel>(window => window.Show(battle, new(CampBattleResult.BATTLE_RESULT_NONE,
            battle.AwardsOf("plunder_score_2"), battle.AwardsOf("plunder_win"), "PlunderBattle_FinishReason1")));
    }
}
