/*
 * Sets up samples of the border battle and its windows by sending messages in the server's place.
 * BorderBattleStage opens the battle first, then reports towers, phase and enemies; the stages
 * derived from it run that Open and add a page, a window or a message. Phase is read during that
 * Open, so an override changes what is reported. BorderRankPanelStage opens its panel without the
 * battle and answers the request for the ranking.
 */
using Orrin.Client.App;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Objects.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>The middle of a border battle: two towers are down, three enemies are known, and the rams wait.</summary>
public class BorderBattleStage() : BattleStage(3004, MainMode.BorderBattle, CallbackDefine.SERVER_CUSTOMMSG_BORDER)
{
    protected virtual BorderType Phase => BorderType.FRO_ACTIVATE_BEGIN;

    protected override void Open()
    {
        Config.SaveBorderBattle(true);
        base.Open();
        int[] health = [0, 62, 100, 35, 100, 0];
        // Each row is nation, type, health and maximum, as BorderBattle reads them, with longs for
        // the last two. Index 3 gives nation 1 + 3 / 3 = 2, type 3 % 3 = 0 and health 35. The
        // zeros are type 0 of nation 1 and type 2 of nation 2.
        Say(ENetServerFrontierMsg.S2C_FRONTIER_CENTER_TOWER_HP,
            [health.Length,
                .. health.Index().SelectMany(static tower => (object[])[1 + tower.Index / 3, tower.Index % 3, (long)tower.Item, 100L])]);
        Say(ENetServerFrontierMsg.S2C_FRONTIER_TOWER_ACTIVITY_STATE, Phase, 425);
        ObjectManager.mRole!.Get<BattleUnits>().OnEnemyUnitsCallBack([new(10, 0, 40), new(-60, 0, 30), new(4, 0, -20)]);
        PlayerMainPanel.Get<BorderBattlePanel>()!.OnVehicleGather(1, true);
    }
}

/// <summary>The countdown before the battle, and the two pages at the left.</summary>
public sealed class BorderGatheringStage : BorderBattleStage
{
    protected override BorderType Phase => BorderType.FRO_ACTIVATE_BEFORE;

    protected override void Open()
    {
        base.Open();
        Panel.leftTabFunc[(int)PlayerMainPanel.EnumLeftFunc.Border]();
    }
}

/// <summary>The battle on the large map.</summary>
public sealed class BorderBattleMapStage : BorderBattleStage
{
    protected override void Open()
    {
        base.Open();
        UIManager.CreatePanel<MapPanel>();
    }
}

/// <summary>The help that every battle has.</summary>
public sealed class BattleHelpStage : BorderBattleStage
{
    protected override void Open()
    {
        base.Open();
        PlayerMainPanel.Get<BattleBoard>()!.ShowHelp();
    }
}

public sealed class CampBattleOverPanelStage : BorderBattleStage
{
    protected override void Open()
    {
        base.Open();
        (string Name, int Nation, int Points)[] best = [("Sera Wren", 1, 31), ("Wei Lan", 1, 24), ("Quill", 2, 12), ("Odo Marsh", 2, 3)];
        // After the winner and two award texts come the role's own rank 2 with 24 points, and then
        // the number of rows, 4, which has to match best. The role's own row replaces the second
        // one.
        Say(ENetServerFrontierMsg.S2C_FRONTIER_TOWER_RESULT,
            [1, "CapitalBattleSoul:60,CapitalCopper:1500", "CapitalBattleSoul:48", 2, 24, 4,
                .. best.SelectMany(static fighter => (object[])[WideStr.Make(fighter.Name), fighter.Nation, fighter.Points])]);
        // Runs 260 / 60, about 4.3 seconds, of the world's time before loading is finished.
        for (int frame = 0; frame < 260; frame++)
            World.Current.Step(1 / 60.0);
        FinishLoading();
    }
}

public sealed class BorderRankPanelStage : PanelStage
{
    protected override void Open()
    {
        Role.Stages.SampleRole.Enter();
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_RANKING, static asked =>
        {
            int purpose = asked.Skip().Int();
            string list = asked.Text();
            (string Name, int Nation, int Honour)[] best = [("Sera Wren", 1, 310), ("Quill", 2, 240), ("Wei Lan", 1, 95)];
            // Purpose 2 gets only the last row. The rows are numbered after this cut, so it goes
            // out as number 1.
            if (purpose == 2)
                best = best[^1..];
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_RANKING,
                [0, purpose, list, 1, 0, best.Length, 9, .. best.Index().SelectMany(static entry => (object[])[0, entry.Index + 1,
                    WideStr.Make(entry.Item.Name), 1, 1, entry.Item.Nation, entry.Item.Honour, 0, 0])]);
        });
        UIManager.CreatePanel<BorderRankPanel>();
    }
}
