using System.Linq;
using System.Numerics;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Partners;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>Somebody or something in a list of the best.</summary>
/// <param name="Name">Of the player, or of the guild.</param>
/// <param name="Cell">What clients read under a name of <see cref="RankDefine.CellsOf"/>.</param>
public sealed record RankEntry(double Score, string Name, int Nation, int Job, Func<string, object> Cell);

/// <summary>Who is the best at what: all roles in one order, whether they are played or not, and travellers among them.</summary>
public sealed class Ranks
{
    private readonly Dictionary<string, Func<GameWorld, IEnumerable<RankEntry>>> _lists = [];
    private readonly Dictionary<string, Func<Player, double>> _scores = [];

    /// <summary>Makes a list, by the name with which clients ask for it. Who scores nothing isn't in it.</summary>
    public void Declare<T>(string list, Func<Player, T> score) where T : struct, INumber<T>
    {
        _scores.Add(list, role => double.CreateChecked(score(role)));
        _lists.Add(list, world => Of(world, list).Select(role => Entry(role, _scores[list](role), score(role))));
    }

    /// <summary>The same for what isn't a player, such as guilds, the best first.</summary>
    public void Declare(string list, Func<GameWorld, IEnumerable<RankEntry>> entries)
        => _lists.Add(list, world => entries(world).OrderByDescending(static entry => entry.Score));

    /// <summary>All players who are in a list, the best first.</summary>
    public IReadOnlyList<Player> Of(GameWorld world, string list) => !_scores.TryGetValue(list, out var scoreOf) ? [] :
        [.. from role in world.Roles
            let score = scoreOf(role)
            where score > 0
            orderby score descending, role.Level descending, role.Uid
            select role];

    /// <summary>From 1; 0 for somebody who isn't in it.</summary>
    public int PlaceOf(Player role, string list) => Array.IndexOf([.. Of(role.World, list)], role) + 1;

    internal static RankEntry Entry(Player role, double order, object score) =>
        new(order, role.Name, role.Nation, role.Job, cell => cell switch
        {
            "name" => new WideStr(role.Name),
            "score" or "silver" or "long" or "float" => score,
            "job" => role.Job,
            "sex" => role.Sex,
            "nation" => role.Nation,
            "level" => role.Level,
            "power" => role.Power,
            "online" => role.IsPlayed ? 1 : 0,
            "vip" => role.Get(ObjPropDefine.PropVipLevel, 0),
            "uid" => $"{role.Uid}",
            "cloth" => role.Get(ObjPropDefine.PropCloth, ""),
            "weapon" => role.Get(ObjPropDefine.PropWeapon, ""),
            "model" => role.Get(ObjPropDefine.PropResource, ""),
            _ => 0,
        });

    internal static RankEntry Entry<T>(Guild guild, T score) where T : struct, INumber<T> =>
        new(double.CreateChecked(score), guild.Name, guild.Nation, 0, cell => cell switch
        {
            "name" => new WideStr(guild.Name),
            "score" or "float" => score,
            "nation" => guild.Nation,
            "level" => guild.Level,
            "icon" => guild.Icon,
            "short" => new WideStr(guild.ShortName),
            _ => 0,
        });

    internal IEnumerable<RankEntry> Entries(GameWorld world, string list) =>
        _lists.TryGetValue(list, out var entries) ? entries(world) : [];
}

/// <summary>Shows the lists to players, page by page.</summary>
internal sealed class Rankings : IFeature
{
    private const int LongestPage = 100;

    public void Register(FeatureTable features)
    {
        features.Ranks.Declare(RankDefine.PLAYER_LEVEL_RANK, static role => role.Level);
        features.Ranks.Declare(RankDefine.PLAYER_FIGHT_POWER_RANK, static role => role.Power);
        features.Ranks.Declare(RankDefine.TRADE_SILVER_RANK, static role => Purse.Of(role, Currency.TradeSilver));
        features.Ranks.Declare(RankDefine.PET_RANK, static world => world.Roles.SelectMany(PartnersOf));
        features.Ranks.Declare(RankDefine.GUILD_FIGHT_POWER_RANK,
            static world => GuildBook.Each(world).Select(guild => Ranks.Entry(guild, guild.Power(world))));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RANKING, (player, request) => Answer(features.Ranks, player, request));
    }

    private static IEnumerable<RankEntry> PartnersOf(Player role) => from partner in Partner.All(role)
        let score = partner.Item.Get("PetScore", 0)
        select Ranks.Entry(role, score, score) is var owner
            ? owner with { Cell = cell => cell == "partner" ? partner.Id : owner.Cell(cell) }
            : owner;

    /// <summary>
    /// The player names a page and conditions. Nations and careers have places of their own; with a name he asks for one row, such as his.
    /// </summary>
    private static void Answer(Ranks ranks, Player player, Request request)
    {
        request.Int();
        (int purpose, string list, int first, int count) = (request.Int(), request.Text(), request.Int(), request.Int());
        request.Int();
        IEnumerable<(int Index, RankEntry Entry)> entries = ranks.Entries(player.World, list).Index();
        string? name = null;
        while (request.Left > 0)
        {
            switch (request.Text())
            {
                case "player_nation" or "guild_nation":
                    int nation = request.Int();
                    entries = entries.Where(one => one.Entry.Nation == nation);
                    break;
                case "player_career":
                    int job = request.Int();
                    entries = entries.Where(one => one.Entry.Job == job);
                    break;
                default:
                    name = request.Text();
                    break;
            }
        }
        var places = entries.Select(static (one, index) => (one.Entry, Overall: one.Index + 1, Place: index + 1));
        places = name is null
            ? places.Skip(first - 1).Take(Math.Min(count, LongestPage))
            : places.Where(one => one.Entry.Name == name).Take(1);
        string[] cells = RankDefine.CellsOf(list);
        object[][] page = [.. places.Select(one => (object[])[one.Overall, one.Place, .. cells.Select(one.Entry.Cell)])];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_RANKING,
            [0, purpose, list, first, 0, page.Length, cells.Length + 2, .. page.SelectMany(static row => row)]);
    }
}
