using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>Friends in a team bear more, and learn more of what they beat.</summary>
internal sealed class TeamFriends : IFeature
{
    public void Register(FeatureTable features)
    {
        features.OnCount(static player => [new PropPackNew { HPRate = GainOf(player).Health }], isBrief: true);
        features.OnChange(DataViewRecordNameDefine.TeamRecordName, Follow);
        features.OnChange(DataViewRecordNameDefine.FriendMemRecordId, Follow);
    }

    /// <summary>What a player has of his friends in the team, in percent.</summary>
    public static (int Health, int Experience) GainOf(Player player)
    {
        int friends = Teams.Of(player)?.Players.Count(one => one != player && Friends.AreFriends(player, one)) ?? 0;
        return friends == 0 ? default : player.World.Tables.Get<TeamFriendGainData>().GainOf(friends, Friends.ClosestLevel(player));
    }

    /// <summary>The tables change with every wound; the strength only with who is there.</summary>
    private static void Follow(Player player)
    {
        int health = GainOf(player).Health;
        if (player.State<Known>().Health == health)
            return;
        player.State<Known>().Health = health;
        Attributes.Count(player);
    }

    private sealed class Known
    {
        public int Health { get; set; }
    }
}
