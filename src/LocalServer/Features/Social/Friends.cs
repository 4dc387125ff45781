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

    /// <summary>Travellers are everybody's friends; players would have to be asked.</summary>
    private static void Befriend(Player player, Request request)
    {
        if (People.Find(player.World, request.Text()) is not { } other || other is Player)
            return;
        Record friends = player.Record(DataViewRecordNameDefine.FriendMemRecordId);
        if (friends.Find(NameColumn, People.NameOf(other)) < 0)
            friends.Add([.. Describe(player, other), 1, 0L, 1, 0, 0, 0, 0, 0, 0, 0, "", 0L, 0]);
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
        foreach (Body other in People.Near(player).Take(20))
            nearby.Add([.. Describe(player, other), 0]);
    }

    /// <summary>As all lists of players begin.</summary>
    private static object[] Describe(Player player, Body other)
    {
        var looks = People.LooksOf(player.World, other);
        string name = People.NameOf(other);
        return [name, name, People.LevelOf(other), other.Get(ObjPropDefine.PropNation, 0), looks.Job, looks.Sex, People.PowerOf(other), other.Get(ObjPropDefine.PropGuildName, "")];
    }
}
