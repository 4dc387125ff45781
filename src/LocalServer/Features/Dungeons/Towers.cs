using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>
/// The tower: a guardian on each floor, an award for the first time, one each day for the highest floor, and one for
/// the first of the server.
/// </summary>
internal sealed class Towers : IFeature
{
    // Columns of the awards for the first.
    private const int State = 1;

    private enum PassAward
    {
        NotEarned = 0,
        Waits = 1,
        Taken = 2,
    }

    /// <summary>By their places in a floor's row. Clients call them TowerRewardTypes.</summary>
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

        // He may have been there before there was a place for him.
        features.OnArriving(NoteFirst);
        features.OnNewDay(static player =>
        {
            if (Floors(player).Find(player.Get(ObjPropDefine.PropHighestFloor, 0)) is { } floor)
                player.Set(ObjPropDefine.DailyTowerRwd, AwardOf(floor, Award.Daily));
        });
        features.Ranks.Declare("world_tower_rank_list",
            static role => Math.Max(role.Get(ObjPropDefine.PropHighestFloor, 0), ClimbedOf(role)));

        On(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_START_CHALLENGE, static (player, request) => Climb(player, request.Int()));
        On(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_LEAVE, static (player, _) =>
        {
            if (player.Scene?.Run is TowerRun)
                player.GoBack();
        });
        On(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_REQUEST_PASS_DATA, static (player, _) => TellPassed(player));
        On(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_RECEIVE_PASS_REWARD, static (player, request) => GivePassAward(player, request.Int()));
        On(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_RECEIVE_DAILY_REWARD, static (player, _) =>
        {
            string award = player.Get(ObjPropDefine.DailyTowerRwd, "");
            if (award.Length == 0)
                return;
            player.Set(ObjPropDefine.DailyTowerRwd, "");
            Give(player, award);
            Tell(player, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_DAILY_REWARD_RECEIVED, award, 1f);
        });

        void On(C2S_Tower_SubMsg about, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_WORLD_TOWER, about, answer);
    }

    public static void Tell(Player player, S2C_Tower_SubMsg about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_WORLD_TOWER, [about, .. values]);

    /// <summary>Notes a floor that was won, and gives its award the first time. Answers which, or "".</summary>
    public static string Pass(Player player, TplPolishTower floor)
    {
        const int Done = 3;
        Days.Done(player, ActivityKind.DAILY_ACTIVITY_TYPE_TOWER);
        if (floor.ID <= player.Get(ObjPropDefine.PropHighestFloor, 0))
            return "";
        player.Set(ObjPropDefine.PropHighestFloor, floor.ID);
        player.Record(TowerRecord).Put(floor.ID, 1, Done, player.World.Seconds, player.World.Seconds, 1);
        NoteFirst(player);
        string award = AwardOf(floor, Award.First);
        Give(player, award);
        return award;
    }

    private static int LevelFor(GameWorld world) => Days.LevelFor(world, ActivityKind.DAILY_ACTIVITY_TYPE_TOWER);

    private static PolishTowerData Floors(Player player) => player.World.Tables.Get<PolishTowerData>();

    private static string AwardOf(TplPolishTower floor, Award kind) => floor.Award.Split(',')[(int)kind];

    /// <summary>A floor that he hasn't reached yet, he can't ask for.</summary>
    private static void Climb(Player player, int number)
    {
        if (!Refusals.HasLevel(player, LevelFor(player.World)) || number > player.Get(ObjPropDefine.PropHighestFloor, 0) + 1
            || Floors(player).Find(number) is not { } floor)
            return;
        if (player.Scene?.Run is TowerRun here)
        {
            if (here.IsFighting)
                return;

            // Whoever tries once more may still lie where the guardian has struck him down.
            if (player.IsDead)
                player.Rise();
            here.Climb(floor);
            return;
        }

        if (Transfers.MayLeave(player) && player.World.Open(player.World.Constant("TowerScene")) is { } scene)
        {
            var run = new TowerRun(player, scene);
            run.Climb(floor);
            run.Enter(player);
        }
    }

    /// <summary>Of the floors that he has passed, some pay him if he is among the first.</summary>
    private static void NoteFirst(Player player)
    {
        // His double, whom others fight while he is away, takes no place.
        if (player.World.Role(player.Uid) != player)
            return;
        Record passed = player.Record(TowerPassRecord);
        foreach (TplServerPass places in player.World.Tables.Get<ServerPassData>().GetAll()
            .Where(row => row.TowerFloor <= player.Get(ObjPropDefine.PropHighestFloor, 0)
                && passed.Of(row.TowerFloor, State, 0) == (int)PassAward.NotEarned && PassedOf(player.World, row) < row.LimitPeople))
        {
            string key = places.TowerFloor.ToString(CultureInfo.InvariantCulture);
            Dictionary<string, List<long>> first = player.World.Notes<Fame>().First;
            if (!first.TryGetValue(key, out List<long>? known))
                first.Add(key, known = []);
            known.Add(player.Uid);
            passed.Put(places.TowerFloor, (int)PassAward.Waits);
        }
    }

    /// <summary>Travellers climb, too: the stronger ones were there before.</summary>
    private static int ClimbedOf(Player role) => role.Traveller is null ? 0 : Math.Max(0, (role.Level - LevelFor(role.World)) / 3);

    /// <summary>However many travellers there are, they leave half of the places to players.</summary>
    private static int PassedOf(GameWorld world, TplServerPass places) =>
        Math.Min(places.LimitPeople / 2, world.Roles.Count(role => ClimbedOf(role) >= places.TowerFloor))
        + (world.Notes<Fame>().First.GetValueOrDefault(places.TowerFloor.ToString(CultureInfo.InvariantCulture))?.Count ?? 0);

    private static void TellPassed(Player player)
    {
        object[] floors = [.. player.World.Tables.Get<ServerPassData>().GetAll()
            .SelectMany(row => (object[])[row.TowerFloor, PassedOf(player.World, row), 0])];
        Tell(player, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_SP_DATA, [floors.Length / 3, .. floors]);
    }

    private static void GivePassAward(Player player, int number)
    {
        Record passed = player.Record(TowerPassRecord);
        if (passed.Of(number, State, 0) != (int)PassAward.Waits || Floors(player).Find(number) is not { } floor)
            return;
        passed.Put(number, (int)PassAward.Taken);
        string award = AwardOf(floor, Award.Server);
        Give(player, award);
        Tell(player, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_SP_REWARD_RECEIVED, award);
    }

    private static void Give(Player player, string award)
    {
        if (player.World.Tables.Get<TowerAwardData>().Find(award) is not { } row)
            return;
        Awards.Give(player, string.Join(',', ((string[])[row.Capitals, row.Items]).Where(static part => part.Length > 0)), "letter_award");
        Experience.Gain(player, long.TryParse(row.Exp, CultureInfo.InvariantCulture, out long exp) ? exp : 0);
    }
}
