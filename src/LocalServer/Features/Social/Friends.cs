using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Whom a player likes to meet, and whom not.</summary>
internal sealed class Friends : IFeature
{
    private const int NameColumn = 1;

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_AddFriend, Befriend);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_AddBlackList, Block);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_FriendNearby, (player, _) => ShowNearby(player));
    }

    /// <summary>Those whom a player has among his friends, also those who are away.</summary>
    public static IEnumerable<Player> Of(Player player) => player.Record(DataViewRecordNameDefine.FriendMemRecordId).Rows
        .Select(row => long.TryParse((string)row[0], out long uid) ? player.World.Role(uid) : null).OfType<Player>();

    /// <summary>Travellers are everybody's friends; players would have to be asked.</summary>
    private static void Befriend(Player player, Request request)
    {
        if (player.World.Role(request.Text()) is not { Traveller: not null } other)
            return;
        Record friends = player.Record(DataViewRecordNameDefine.FriendMemRecordId);
        if (friends.Find(NameColumn, other.Name) < 0)
            friends.Add([.. Describe(other), 1, 0L, 1, 0, 0, 0, 0, 0, 0, 0, "", 0L, 0]);
    }

    private static void Block(Player player, Request request)
    {
        string name = request.Text(), id = request.Left > 0 ? request.Text() : name;
        Record blocked = player.Record(DataViewRecordNameDefine.BlackList);
        if (name != player.Name && blocked.Find(NameColumn, name) < 0)
            blocked.Add(id, name, 0, 0, 0);
    }

    private static void ShowNearby(Player player)
    {
        Record nearby = player.Record(DataViewRecordNameDefine.NearbyRecommendRecordId);
        nearby.Clear();
        foreach (Player other in player.Scene!.RolesBeside(player).Take(20))
            nearby.Add([.. Describe(other), 0]);
    }

    /// <summary>As all lists of players begin.</summary>
    private static object[] Describe(Player other) => [$"{other.Uid}", other.Name, other.Level, other.Nation, other.Job, other.Sex, other.Power, other.Guild];
}
