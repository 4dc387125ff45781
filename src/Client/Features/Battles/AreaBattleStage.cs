/*
 * Builds a sample area battle by sending the messages a server would send, so the panel fills
 * through its normal path. The base Open runs first, then the state, the sides, the beasts, the
 * positions and the role's own results follow. The two derived stages call this Open before adding
 * a window or a ranking on top, so they rely on the battle being filled already.
 */
using Orrin.Client.App;
using Orrin.Client.MainView;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// The middle of a battle for an area, as the master of a guild sees it: one beast is there, two are dead, and the role has beaten three
/// enemies in quick succession.
/// </summary>
public class AreaBattleStage() : BattleStage(702, MainMode.AreaBattle, CallbackDefine.SERVER_CUSTOMMSG_POWER_LOGIC)
{
    protected override void Open()
    {
        Config.SaveAreaBattle(true);
        base.Open();
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_POWER, S2C_Power_SubMsg.S2C_POWER_SUMMSG_STATE, 1, 0,
            BattleState.BATTLE_STATE_START, 382_000);
        // The leading 2 matches the two groups of four values that follow; a further side needs a
        // higher count as well as its values.
        Say(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_CAMP_DATA, 2, 1, -1, WideStr.Make("Herons"),
            425, 2, -1, WideStr.Make("Tigers"), 310);
        Say(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_CAMP_PEOPLE_NUM, 11, 10);
        // Here too the count comes first: 3, then four values for each beast, starting with its
        // id.
        Say(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_BOSS_DATA, 3, "area_beast_ring", 1, 0, 0, "area_beast_mere",
            0, 1, 62, "area_beast_pagoda", 0, 2, 15);
        // Each position packs two numbers into one: (100 << 16) | 200 holds 100 in the upper half
        // and 200 in the lower. The lower number must not be negative, or its sign bits would
        // overwrite the upper half.
        Say(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_LOCATION_DATA, 1, WideStr.Make("Quill"), 1, (100 << 16) | 200, 1,
            WideStr.Make("Rook"), 2, (-300 << 16) | 100);
        Say(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_KILL_DATA, 7, 3, 9);
        Say(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_PERSONAL_POWER_VALUE, 135);
    }

    /// <summary>
    /// Guild position 0 is what AreaBattlePanel tests before it shows the orders, so another value
    /// would hide them.
    /// </summary>
    protected override void Prepare(CRoleObject role) => (role.mCamp, role.miGuildPosition) = (1, 0);
}

public sealed class AreaBossPanelStage : AreaBattleStage
{
    protected override void Open()
    {
        base.Open();
        UIManager.CreatePanel<AreaBossPanel>(static window => window.ShowBossRewardPanel("area_beast_ring"));
        FinishLoading();
        // The id must equal the one the window was opened with, because the window ignores ranks
        // for other beasts.
        Say(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_BOSS_DAMAGE_RANK, "area_beast_ring", 4);
    }
}

/// <summary>The ranking, which the player opens during the battle.</summary>
public sealed class BattleRankStage : AreaBattleStage
{
    protected override void Open()
    {
        base.Open();
        // The answer is registered before the click below, so that the request the click causes
        // finds a reply.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_POWER_LOGIC, _ =>
            Say(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_KILL_RANK, 2, 1, WideStr.Make("Sera Wren"), WideStr.Make("Nine Lanterns"),
                9, 2, WideStr.Make("Wei Lan"), WideStr.Make("Herons"), 7));
        Panel.Node.FindChild("BattleRankBtn")!.GetComponent<Button>()!.Clicked.Raise(Panel.Node);
    }
}
