using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>
/// The tower, with a guardian on each floor. There are awards for winning a floor for the first time, for the highest floor each day, and
/// for the first players of the server.
/// </summary>
internal sealed class Towers : IFeature
{
    // In the record of the awards for the server's first players.
    private const int StateColumn = 1;

    private enum PassAward
    {
        NotEarned = 0,
        Available = 1,
        Taken = 2,
    }

    /// <summary>By their index in a floor's list of awards. Clients call them TowerRewardTypes.</summary>
    private enum Award
    {
        First = 1,
        Daily = 2,
        Server = 3,
    }

    private sealed class Fame
    {
        public Dictionary<string, List<long>> First { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            player.Set(ObjPropDefine.DailyTowerRwd, "");
            foreach (TplServerPass row in player.World.Tables.Get<ServerPassData>().GetAll())
                player.Record(TowerPassRecord).Put(row.TowerFloor, (int)PassAward.NotEarned);
        });

        // Travellers used to take all places among the server's first players. Awards that a player missed for that are unlocked now.
        features.OnEntering(UnlockPassAwards);
        features.OnNewDay(static player =>
        {
            if (Floors(player).Find(player.Get(ObjPropDefine.PropHighestFloor, 0)) is { } floor)
                player.Set(ObjPropDefine.DailyTowerRwd, AwardOf(floor, Award.Daily));
        });
        features.Rankings.Add("world_tower_rank_list",
            static role => Math.Max(role.Get(ObjPropDefine.PropHighestFloor, 0), TravellerFloor(role)));

        On(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_START_CHALLENGE, static (player, request) => Climb(player, request.Int()));
        On(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_LEAVE, static (player, _) =>
        {
            if (player.Scene?.Run is TowerRun)
                player.ReturnFromRun();
        });
        On(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_REQUEST_PASS_DATA, static (player, _) => SendPassed(player));
        On(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_RECEIVE_PASS_REWARD, static (player, request) => GivePassAward(player, request.Int()));
        On(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_RECEIVE_DAILY_REWARD, static (player, _) =>
        {
            string award = player.Get(ObjPropDefine.DailyTowerRwd, "");
            if (award.Length == 0)
                return;
            player.Set(ObjPropDefine.DailyTowerRwd, "");
            Give(player, award);
            Send(player, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_DAILY_REWARD_RECEIVED, award, 1f);
        });

        void On(C2S_Tower_SubMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_WORLD_TOWER, message, handler);
    }

    public static void Send(Player player, S2C_Tower_SubMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_WORLD_TOWER, [message, .. values]);

    /// <summary>Records a floor that was won. Returns the award, which is only given the first time, or "".</summary>
    public static string Pass(Player player, TplPolishTower floor)
    {
        const int Done = 3;
        DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_TOWER);
        if (floor.ID <= player.Get(ObjPropDefine.PropHighestFloor, 0))
            return "";
        player.Set(ObjPropDefine.PropHighestFloor, floor.ID);
        player.Record(TowerRecord).Put(floor.ID, 1, Done, player.World.UnixTime, player.World.UnixTime, 1);
        UnlockPassAwards(player);
        string award = AwardOf(floor, Award.First);
        Give(player, award);
        return award;
    }

    private static int LevelFor(GameWorld world) => DailyProgress.RequiredLevel(world, ActivityKind.DAILY_ACTIVITY_TYPE_TOWER);

    private static PolishTowerData Floors(Player player) => player.World.Tables.Get<PolishTowerData>();

    private static string AwardOf(TplPolishTower floor, Award kind) => floor.Award.Split(',')[(int)kind];

    /// <summary>The player can choose any floor up to the next new one.</summary>
    private static void Climb(Player player, int number)
    {
        if (!Refusals.HasLevel(player, LevelFor(player.World)) || number > player.Get(ObjPropDefine.PropHighestFloor, 0) + 1
            || Floors(player).Find(number) is not { } floor)
            return;
        if (player.Scene?.Run is TowerRun current)
        {
            if (current.IsFighting)
                return;

            // After a defeat, the player may still be dead.
            if (player.IsDead)
                player.Revive();
            current.StartFloor(floor);
            return;
        }

        if (Transfers.MayLeave(player) && player.World.OpenCopy(player.World.Constant("TowerScene")) is { } scene)
        {
            var run = new TowerRun(player, scene);
            run.StartFloor(floor);
            run.Enter(player);
        }
    }

    /// <summary>Unlocks the awards for floors that the player was among the first to pass.</summary>
    private static void UnlockPassAwards(Player player)
    {
        // The player's double, whom others fight in the ring, doesn't count.
        if (player.World.Role(player.Uid) != player)
            return;
        Record passed = player.Record(TowerPassRecord);
        foreach (TplServerPass row in player.World.Tables.Get<ServerPassData>().GetAll()
            .Where(row => row.TowerFloor <= player.Get(ObjPropDefine.PropHighestFloor, 0)
                && passed.ValueOf(row.TowerFloor, StateColumn, 0) == (int)PassAward.NotEarned
                && PassedCount(player.World, row) < row.LimitPeople))
        {
            string key = row.TowerFloor.ToString(CultureInfo.InvariantCulture);
            Dictionary<string, List<long>> uidsByFloor = player.World.Notes<Fame>().First;
            if (!uidsByFloor.TryGetValue(key, out List<long>? uids))
                uidsByFloor.Add(key, uids = []);
            uids.Add(player.Uid);
            passed.Put(row.TowerFloor, (int)PassAward.Available);
        }
    }

    /// <summary>The highest floor of a traveller, by level; 0 for players.</summary>
    private static int TravellerFloor(Player role) => role.Traveller is null ? 0 : Math.Max(0, (role.Level - LevelFor(role.World)) / 3);

    /// <summary>How many places of a floor's award are taken. Travellers take half of them at most.</summary>
    private static int PassedCount(GameWorld world, TplServerPass row) =>
        Math.Min(row.LimitPeople / 2, world.Roles.Count(role => TravellerFloor(role) >= row.TowerFloor))
        + (world.Notes<Fame>().First.GetValueOrDefault(row.TowerFloor.ToString(CultureInfo.InvariantCulture))?.Count ?? 0);

    private static void SendPassed(Player player)
    {
        object[] floors = [.. player.World.Tables.Get<ServerPassData>().GetAll()
            .SelectMany(row => (object[])[row.TowerFloor, PassedCount(player.World, row), 0])];
        Send(player, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_SP_DATA, [floors.Length / 3, .. floors]);
    }

    private static void GivePassAward(Player player, int number)
    {
        Record passed = player.Record(TowerPassRecord);
        if (passed.ValueOf(number, StateColumn, 0) != (int)PassAward.Available || Floors(player).Find(number) is not { } floor)
            return;
        passed.Put(number, (int)PassAward.Taken);
        string award = AwardOf(floor, Award.Server);
        Give(player, award);
        Send(player, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_SP_REWARD_RECEIVED, award);
    }

    private static void Give(Player player, string award)
    {
        if (player.World.Tables.Get<TowerAwardData>().Find(award) is not { } row)
            return;
        Awards.Give(player, string.Join(',', ((string[])[row.Capitals, row.Items]).Where(static part => part.Length > 0)), "letter_award");
        Experience.Gain(player, long.TryParse(row.Exp, CultureInfo.InvariantCulture, out long exp) ? exp : 0);
    }
}
