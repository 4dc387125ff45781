/*
 * Keeps one shared list of statues with the players they show, and rebuilds it once a day from the
 * two kings and the first of each ranking. The rebuild runs at midnight if statues already stand,
 * or else when a player first loads the town that day. Clients get the list after a rebuild or on
 * loading the town. A request to honour a statue is checked, paid and rewarded, and raises a count
 * that is kept in the world's notes, apart from the statue, so that it carries over to later
 * statues.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Nations;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Fame;

/// <summary>
/// Statues in Herongate of both kings and of the leaders of several rankings, renewed each day. Players who honour them get an award, a few
/// times a day.
/// </summary>
internal sealed class Statues : IFeature
{
    private const int TownScene = 12;
    private const string Config = "statue";
    /// <summary>
    /// Inclusive: a player at exactly 12 may still honour the statue.
    /// </summary>
    private const float MaxHonourDistance = 12;

    /// <summary>The height of the court before the pagoda. Clients don't place statues on the ground by themselves.</summary>
    private const float GroundHeight = 22.69f;

    /// <summary>
    /// X and Z are the places in the town. These six fill the row at Z 70 and the two ends of the
    /// row at Z 60, spaced 6 apart; the kings stand in the gap at X 97 and 103.
    /// </summary>
    private static readonly (EmWorshipType Type, string List, float X, float Z)[] s_kinds =
    [
        (EmWorshipType.EM_WORSHIP_TYPE_POWER, RankDefine.PLAYER_FIGHT_POWER_RANK, 97, 70),
        (EmWorshipType.EM_WORSHIP_TYPE_LEVEL, RankDefine.PLAYER_LEVEL_RANK, 103, 70),
        (EmWorshipType.EM_WORSHIP_TYPE_ARENA, RankDefine.ARENA_RANK, 91, 70),
        (EmWorshipType.EM_WORSHIP_TYPE_CHARM, RankDefine.PLAYER_CHARM_RANK, 109, 70),
        (EmWorshipType.EM_WORSHIP_TYPE_WEALTH, RankDefine.TRADE_SILVER_RANK, 91, 60),
        (EmWorshipType.EM_WORSHIP_TYPE_REVENGE, RankDefine.REVENGE_ARENA_RANK, 109, 60),
    ];

    private static readonly (int Nation, float X, float Z)[] s_kings = [(Nation.First, 97, 60), (Nation.Last, 103, 60)];

    /// <summary>
    /// Refers to the live player, so name and clothes are read when the list is sent, not when the
    /// statue is made.
    /// </summary>
    private readonly List<(Entity Body, Player Hero)> _statues = [];
    private int _renewalDay;

    /// <summary>How often each statue has been honoured, by its type and the uid of the role that it shows.</summary>
    private sealed class Honours
    {
        public Dictionary<string, int> Times { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player => player.Set(ObjPropDefine.PropWorshipTimes, 0));
        features.OnStart(world => world.EveryDay(TimeOnly.MinValue, () =>
        {
            // The first statue leads to the town's scene. With an empty list there is nothing to
            // replace, and the next player to load the town causes the renewal.
            if (_statues is [var (statue, _), ..] && statue.Scene is { } town)
                RenewStatues(features.Rankings, world, town);
        }));
        features.OnSceneLoaded(player =>
        {
            if (player.Scene is not { Number: TownScene, Run: null } town)
                return;
            // A renewal already sends the list to the players in the town, so only the other
            // branch sends it to this one.
            if (_renewalDay != player.World.Today)
                RenewStatues(features.Rankings, player.World, town);
            else
                SendStatues(player);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_OFFICER_WORSHIP, (player, request) =>
        {
            EmResult result = HonourStatue(player, request.Id(), request.Int());

            // Clients wait for this answer, but have no text for it.
            if (result == EmResult.EM_WORSHIP_RESULT_LACK_RESOURCE)
                Refusals.ShowNow(player);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_OFFICER_WORSHIP, result);
        });
    }

    /// <summary>
    /// Reads the type from the statue, so the type must be set before this is called. A player who
    /// leads two rankings has a separate count for each.
    /// </summary>
    private static string KeyOf(Entity statue, Player hero) => $"{statue.Get(ObjPropDefine.PropWorshipType, 0)} {hero.Uid}";

    private void RenewStatues(Rankings ranks, GameWorld world, Scene town)
    {
        ReplaceStatues(ranks, world, town);
        foreach (Player player in town.Players)
            SendStatues(player);
    }

    private void ReplaceStatues(Rankings ranks, GameWorld world, Scene town)
    {
        // Set even if no statue gets built, so later arrivals on the same day don't repeat the
        // work. A change of leader therefore shows only at the next renewal.
        _renewalDay = world.Today;
        foreach ((Entity old, _) in _statues)
            town.Remove(old);
        _statues.Clear();
        // A nation without a king leaves its place empty, as does an empty ranking below.
        foreach ((int nation, float x, float z) in s_kings)
            if (Nation.Of(world, nation).Holder(world, Nation.King) is { } king)
                AddStatue(world, town, EmWorshipType.EM_WORSHIP_TYPE_KING, king, x, z);
        foreach ((EmWorshipType type, string list, float x, float z) in s_kinds)
            if (ranks.RolesIn(world, list) is [var best, ..])
                AddStatue(world, town, type, best, x, z);
    }

    private void AddStatue(GameWorld world, Scene town, EmWorshipType type, Player hero, float x, float z)
    {
        Entity statue = world.CreateEntity(EntityKind.Npc);
        statue.Set(ObjPropDefine.PropName, hero.Name);
        statue.Set(ObjPropDefine.PropConfig, Config);
        statue.Set(ObjPropDefine.PropScript, ObjPropDefine.ScriptWorshipNpc);
        statue.Set(ObjPropDefine.PropNation, hero.Nation);
        statue.Set(ObjPropDefine.PropWorshipType, type);
        // Restores the count from earlier days; a hero not honoured before in this type starts at
        // 0.
        statue.Set(ObjPropDefine.PropWorshipValue, world.Notes<Honours>().Times.GetValueOrDefault(KeyOf(statue, hero)));
        _statues.Add((statue, hero));
        town.Add(statue, new Position(x, GroundHeight, z, MathF.PI));
    }

    /// <summary>
    /// One flat list: the number of statues, then nine values for each in this fixed order. With
    /// all eight statues that makes 1 + 8 * 9 = 73 values.
    /// </summary>
    private void SendStatues(Player player) => player.Send(CallbackDefine.SERVER_CUSTOMMSG_ADD_FORCE_VISUAL_OBJ,
    [
        _statues.Count,
        .. _statues.SelectMany(static statue => (object[])
        [
            statue.Hero.Name, statue.Body.Id, statue.Hero.Get(ObjPropDefine.PropResource, ""),
            statue.Hero.Get(ObjPropDefine.PropWeapon, ""), statue.Hero.Get(ObjPropDefine.PropCloth, ""),
            statue.Body.Position.X, statue.Body.Position.Y, statue.Body.Position.Z, statue.Body.Position.Facing,
        ]),
    ]);

    private EmResult HonourStatue(Player player, ObjectID id, int kind)
    {
        GameWorld world = player.World;
        int times = player.Get(ObjPropDefine.PropWorshipTimes, 0);
        // Find returns a pair of nulls if no statue has this id, and the pattern rejects that.
        // This also covers ids of statues that a renewal has replaced.
        if (_statues.Find(entry => entry.Body.Id.Equals(id)) is not ({ } statue, { } hero))
            return EmResult.EM_WORSHIP_RESULT_TARGET_NOT_FOUND;
        // Undefined kinds must stop here, because the code below treats whatever isn't
        // COST_WORSHIP as the free kind.
        if (player.Level < world.Constant("WorshipLimitLevel") || !Enum.IsDefined((EmCostType)kind)
            || world.Tables.Get<WorshipData>().GetTplWorshipByLevel(player.Level) is not { } row)
            return EmResult.EM_WORSHIP_RESULT_FAILED;
        if (player.Scene != statue.Scene || player.Position.DistanceTo(statue.Position) > MaxHonourDistance)
            return EmResult.EM_WORSHIP_RESULT_DIS_TO_FAR;
        // With a limit of 3, counts 0 to 2 pass and 3 is refused.
        if (times >= world.Constant("WorshipTimes"))
            return EmResult.EM_WORSHIP_RESULT_TIMES_LIMIT;

        bool isPaid = (EmCostType)kind == EmCostType.COST_WORSHIP;
        string award = (isPaid ? row.costGainItems : row.freeGainItems).Replace(';', ',');
        // Only the number is taken from the price column; the currency follows from the kind. The
        // free kind can cost copper too, if its column says so.
        int price = TemplateUtilTools.ParseKeyNumber(isPaid ? row.costItems : row.FreeCostItems).Item2;
        // Checked before paying, so that nobody pays for an award that can't be given.
        if (!Bag.CanGive(player, award))
            return EmResult.EM_WORSHIP_RESULT_LACK_RESOURCE;
        // The last step that can refuse; from here on the honour is completed.
        if (!Purse.Change(player, isPaid ? Currency.TradeSilver : Currency.Copper, -price))
            return EmResult.EM_WORSHIP_RESULT_LACK_RESOURCE;
        Bag.Give(player, award);
        player.Set(ObjPropDefine.PropWorshipTimes, times + 1);
        DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_WORSHIP);
        Dictionary<string, int> honours = world.Notes<Honours>().Times;
        string key = KeyOf(statue, hero);
        // Stores the raised count in the notes and shows the same number on the statue, so 4
        // becomes 5 in both.
        statue.Set(ObjPropDefine.PropWorshipValue, honours[key] = honours.GetValueOrDefault(key) + 1);
        return EmResult.EM_WORSHIP_RESULT_SUCCEED;
    }
}
