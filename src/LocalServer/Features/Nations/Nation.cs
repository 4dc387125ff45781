using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Nations;

/// <summary>What a king can allow other officials. Each value is the number of a bit.</summary>
public enum Right
{
    OpenEscorts = 1,
    OpenSpying = 2,
    GiveGifts = 3,
}

/// <summary>One of the two nations. All its properties are saved.</summary>
public sealed class Nation
{
    public const int First = 1, Last = 2;
    public const int King = (int)ENationOfficialType.NATION_OFFICIAL_ZhHSh;

    private const long AllRights = (1 << (int)Right.OpenEscorts) | (1 << (int)Right.OpenSpying) | (1 << (int)Right.GiveGifts);

    /// <summary>Both nations, by their ids.</summary>
    private sealed class Atlas
    {
        public SortedDictionary<int, Nation> Nations { get; } = [];
    }

    public int Id { get; set; }

    /// <summary>The holder of each office.</summary>
    public SortedDictionary<int, long> Officials { get; } = [];

    /// <summary>Until when an office must stay vacant.</summary>
    public Dictionary<int, long> Vacant { get; } = [];

    public Dictionary<int, long> Rights { get; } = new()
    {
        [1] = 1 << (int)Right.GiveGifts,
        [2] = 1 << (int)Right.GiveGifts,
        [3] = (1 << (int)Right.OpenSpying) | (1 << (int)Right.GiveGifts),
        [4] = AllRights,
    };

    public string Notice { get; set; } = "";

    public long NoticeUntil { get; set; }

    /// <summary>The honour that players have earned for it this week.</summary>
    public long Honour { get; set; }

    /// <summary>The week of that honour.</summary>
    public int Week { get; set; }

    /// <summary>Until when each activity runs, in seconds since 1970.</summary>
    public Dictionary<int, long> Activities { get; } = [];

    /// <summary>The day on which each activity was last opened.</summary>
    public Dictionary<int, int> Opened { get; } = [];

    /// <summary>The number of the day on which the latest election began.</summary>
    public int Election { get; set; }
    public List<Candidate> Candidates { get; } = [];

    /// <summary>How many travellers have voted.</summary>
    public int Voted { get; set; }

    public bool IsDecided { get; set; }

    public List<NationGift> Gifts { get; } = [];

    public static Nation Of(GameWorld world, int id)
    {
        SortedDictionary<int, Nation> nations = world.Notes<Atlas>().Nations;
        if (!nations.TryGetValue(id, out Nation? nation))
            nations.Add(id, nation = new Nation { Id = id });
        return nation;
    }

    public static Nation Of(Player role) => Of(role.World, role.Nation == Last ? Last : First);

    public static IEnumerable<Nation> All(GameWorld world) => Enumerable.Range(First, Last).Select(id => Of(world, id));

    /// <summary>The role's office; 0 for none.</summary>
    public static int PostOf(Player role) => role.Get(ObjPropDefine.PropNationPost, 0);

    public bool HasRight(Player role, Right right) => RightsOf(PostOf(role)) >> (int)right is var bits && (bits & 1) != 0;

    public long RightsOf(int post) => post == King ? AllRights : Rights.GetValueOrDefault(post) & AllRights;

    public Player? Holder(GameWorld world, int post) => Officials.TryGetValue(post, out long uid) ? world.Role(uid) : null;

    /// <summary>All players who have chosen the nation, and its travellers.</summary>
    public IEnumerable<Player> People(GameWorld world) => world.Roles.Where(role => role.Nation == Id && Citizens.HasChosen(role));

    public IEnumerable<Player> Players(GameWorld world) => world.Players.Where(player => player.Nation == Id);

    /// <summary>Sets the travellers' offices after a start of the server, as their properties aren't saved.</summary>
    public void RestorePosts(GameWorld world)
    {
        foreach (int post in Officials.Keys)
            Holder(world, post)?.Set(ObjPropDefine.PropNationPost, post);
    }

    /// <summary>Gives an office to a role; null leaves it vacant. The former holder loses it.</summary>
    public void Appoint(GameWorld world, int post, Player? role)
    {
        if (world.RoleOrDeleted(Officials.GetValueOrDefault(post)) is { } oldHolder && oldHolder != role)
            oldHolder.Set(ObjPropDefine.PropNationPost, 0);
        Officials.Remove(post);
        if (role is null)
            return;
        Officials[post] = role.Uid;
        role.Set(ObjPropDefine.PropNationPost, post);
        if (role.Traveller is null)
            Social.Letters.Send(role, "letter_office", $"letter_office_{post}");
    }
}

public sealed class Candidate
{
    public long Uid { get; set; }
    public int Votes { get; set; }
}

/// <summary>A present from an official to all others of the nation.</summary>
public sealed class NationGift
{
    public int Day { get; set; }
    public long Giver { get; set; }
    public int Row { get; set; }
    public List<long> Takers { get; } = [];
}
