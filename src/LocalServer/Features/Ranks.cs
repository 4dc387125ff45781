using System.Linq;
using System.Numerics;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Who is the best at what: all roles in one order, whether they are played or not, and travellers among them.</summary>
public sealed class Ranks
{
    private const string Usual = "job sex nation score - vip";

    /// <summary>What clients read after the place and the name, where it isn't the usual.</summary>
    private static readonly Dictionary<string, string> rows = new()
    {
        ["player_fight_power_rank_list"] = "job sex nation score - - - vip",
        ["player_charm_rank"] = "job sex nation - score vip",
        ["trade_silver_rank_list"] = "job sex nation - score vip",
        ["achievement_rank_list"] = "job sex nation online score vip",
        ["revenge_arena_rank_list"] = "score job sex nation vip",
        ["world_tower_rank_list"] = "score sex job nation vip",
        ["peerage_rank_list"] = "score sex job nation vip",
        ["weekly_score_rank_list"] = "score sex job nation vip",
        ["quest_type_offer_list"] = "score sex job nation vip",
        ["quest_type_ETA_list"] = "score sex job nation vip",
        ["arena_rank_list"] = "job sex nation power - level - cloth weapon - model - uid vip",
    };

    private static readonly Dictionary<string, Func<Player, object>> cells = new()
    {
        ["-"] = static _ => 0,
        ["job"] = static role => role.Job,
        ["sex"] = static role => role.Sex,
        ["nation"] = static role => role.Nation,
        ["level"] = static role => role.Level,
        ["power"] = static role => role.Power,
        ["online"] = static role => role.IsPlayed ? 1 : 0,
        ["vip"] = static role => role.Get(ObjPropDefine.PropVipLevel, 0),
        ["uid"] = static role => $"{role.Uid}",
        ["cloth"] = static role => role.Get(ObjPropDefine.PropCloth, ""),
        ["weapon"] = static role => role.Get(ObjPropDefine.PropWeapon, ""),
        ["model"] = static role => role.Get(ObjPropDefine.PropResource, ""),
    };

    private readonly Dictionary<string, (Func<Player, double> Order, Func<Player, object> Cell)> lists = [];

    /// <summary>Makes a list, by the name with which clients ask for it. Who scores nothing isn't in it.</summary>
    public void Declare<T>(string list, Func<Player, T> score) where T : struct, INumber<T>
        => lists.Add(list, (role => double.CreateChecked(score(role)), role => score(role)));

    /// <summary>All who are in a list, the best first.</summary>
    public IReadOnlyList<Player> Of(GameWorld world, string list) => !lists.TryGetValue(list, out var known) ? [] :
        [.. from role in world.Roles let score = known.Order(role) where score > 0 orderby score descending, role.Level descending, role.Uid select role];

    /// <summary>From 1; 0 for somebody who isn't in it.</summary>
    public int PlaceOf(Player role, string list) => Array.IndexOf([.. Of(role.World, list)], role) + 1;

    internal object[] Describe(Player role, int place, string list)
        => [0, place, new WideStr(role.Name), .. rows.GetValueOrDefault(list, Usual).Split(' ').Select(cell => cell == "score" ? lists[list].Cell(role) : cells[cell](role))];
}

/// <summary>Shows the lists to players, page by page.</summary>
internal sealed class Rankings : IFeature
{
    public void Register(FeatureTable features)
    {
        features.Ranks.Declare("player_level_rank_list", static role => role.Level);
        features.Ranks.Declare("player_fight_power_rank_list", static role => role.Power);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RANKING, (player, request) => Answer(features.Ranks, player, request));
    }

    /// <summary>The player names a page and conditions. Nations and careers have places of their own; with a name he asks for one row, such as his.</summary>
    private static void Answer(Ranks ranks, Player player, Request request)
    {
        request.Int();
        (int purpose, string list, int first, int count) = (request.Int(), request.Text(), request.Int(), request.Int());
        request.Int();
        IEnumerable<Player> roles = ranks.Of(player.World, list);
        string? name = null;
        while (request.Left > 0)
        {
            switch (request.Text())
            {
                case "player_nation":
                    int nation = request.Int();
                    roles = roles.Where(role => role.Nation == nation);
                    break;
                case "player_career":
                    int job = request.Int();
                    roles = roles.Where(role => role.Job == job);
                    break;
                default:
                    name = request.Text();
                    break;
            }
        }
        var places = roles.Select(static (role, index) => (Role: role, Place: index + 1));
        places = name is null ? places.Skip(first - 1).Take(count) : places.Where(one => one.Role.Name == name);
        object[][] page = [.. places.Select(one => ranks.Describe(one.Role, one.Place, list))];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_RANKING,
            [0, purpose, list, first, 0, page.Length, page.FirstOrDefault()?.Length ?? 0, .. page.SelectMany(static row => row)]);
    }
}
