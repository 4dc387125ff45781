using System.Linq;
using System.Numerics;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Partners;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>A row of a ranking list.</summary>
/// <param name="Name">The name of the player or guild.</param>
/// <param name="Cell">Returns a cell of the row by its name in <see cref="RankDefine.CellsOf"/>.</param>
public sealed record RankEntry(double Score, string Name, int Nation, int Career, Func<string, object> Cell);

/// <summary>The ranking lists. Those of roles include travellers, and players who are offline.</summary>
public sealed class Rankings
{
    private readonly Dictionary<string, Func<GameWorld, IEnumerable<RankEntry>>> _lists = [];
    private readonly Dictionary<string, Func<Player, double>> _scores = [];

    /// <summary>Adds a list under the name that clients use for it. Roles with a score of 0 aren't listed.</summary>
    public void Add<T>(string list, Func<Player, T> score) where T : struct, INumber<T>
    {
        _scores.Add(list, role => double.CreateChecked(score(role)));
        _lists.Add(list, world => RolesIn(world, list).Select(role => Entry(role, _scores[list](role), score(role))));
    }

    /// <summary>Adds a list of guilds or partners, for example.</summary>
    public void Add(string list, Func<GameWorld, IEnumerable<RankEntry>> entries)
        => _lists.Add(list, world => entries(world).OrderByDescending(static entry => entry.Score));

    /// <summary>The roles in a list, best first. Lists of guilds or partners have none.</summary>
    public IReadOnlyList<Player> RolesIn(GameWorld world, string list) => !_scores.TryGetValue(list, out var scoreOf) ? [] :
        [.. from role in world.Roles
            let score = scoreOf(role)
            where score > 0
            orderby score descending, role.Level descending, role.Uid
            select role];

    /// <summary>The role's rank, from 1; 0 if the role isn't in the list.</summary>
    public int RankOf(Player role, string list) => Array.IndexOf([.. RolesIn(role.World, list)], role) + 1;

    internal static RankEntry Entry(Player role, double sortKey, object score) =>
        new(sortKey, role.Name, role.Nation, role.Career, cell => cell switch
        {
            "name" => new WideStr(role.Name),
            "score" or "silver" or "long" or "float" => score,
            "job" => role.Career,
            "sex" => role.Sex,
            "nation" => role.Nation,
            "level" => role.Level,
            "power" => role.Power,
            "online" => role.IsOnline ? 1 : 0,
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

/// <summary>Sends the ranking lists to clients, page by page.</summary>
internal sealed class RankingRequests : IFeature
{
    private const int MaxPageSize = 100;

    public void Register(FeatureTable features)
    {
        features.Rankings.Add(RankDefine.PLAYER_LEVEL_RANK, static role => role.Level);
        features.Rankings.Add(RankDefine.PLAYER_FIGHT_POWER_RANK, static role => role.Power);
        features.Rankings.Add(RankDefine.TRADE_SILVER_RANK, static role => Purse.BalanceOf(role, Currency.TradeSilver));
        features.Rankings.Add(RankDefine.PET_RANK, static world => world.Roles.SelectMany(PartnersOf));
        features.Rankings.Add(RankDefine.GUILD_FIGHT_POWER_RANK,
            static world => GuildBook.EachGuild(world).Select(guild => Rankings.Entry(guild, guild.Power(world))));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RANKING, (player, request) => SendPage(features.Rankings, player, request));
    }

    private static IEnumerable<RankEntry> PartnersOf(Player role) => from partner in Partner.All(role)
        let score = partner.Item.Get("PetScore", 0)
        select Rankings.Entry(role, score, score) is var entry
            ? entry with { Cell = cell => cell == "partner" ? partner.Id : entry.Cell(cell) }
            : entry;

    /// <summary>
    /// Sends a page of a list. It can be limited to a nation or career. Each row has its rank in the whole list and in the limited one. A
    /// request with a name only gets the row with that name.
    /// </summary>
    private static void SendPage(Rankings rankings, Player player, Request request)
    {
        request.Int();
        (int purpose, string list, int first, int count) = (request.Int(), request.Text(), request.Int(), request.Int());
        request.Int();
        IEnumerable<(int Index, RankEntry Entry)> entries = rankings.Entries(player.World, list).Index();
        string? name = null;
        while (request.RemainingCount > 0)
        {
            switch (request.Text())
            {
                case "player_nation" or "guild_nation":
                    int nation = request.Int();
                    entries = entries.Where(row => row.Entry.Nation == nation);
                    break;
                case "player_career":
                    int career = request.Int();
                    entries = entries.Where(row => row.Entry.Career == career);
                    break;
                default:
                    name = request.Text();
                    break;
            }
        }
        var rows = entries.Select(static (row, index) => (row.Entry, Overall: row.Index + 1, Rank: index + 1));
        rows = name is null
            ? rows.Skip(first - 1).Take(Math.Min(count, MaxPageSize))
            : rows.Where(row => row.Entry.Name == name).Take(1);
        string[] cells = RankDefine.CellsOf(list);
        object[][] page = [.. rows.Select(row => (object[])[row.Overall, row.Rank, .. cells.Select(row.Entry.Cell)])];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_RANKING,
            [0, purpose, list, first, 0, page.Length, cells.Length + 2, .. page.SelectMany(static row => row)]);
    }
}
