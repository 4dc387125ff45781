using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>Friends in a team have more health, and gain more experience.</summary>
internal sealed class TeamFriends : IFeature
{
    public void Register(FeatureTable features)
    {
        features.AddAttributes(static player => [new PropPackNew { HPRate = player.State<Applied>().Health = GainOf(player).Health }],
            isTemporary: true);
        features.OnChanged(DataViewRecordNameDefine.TeamRecordName, UpdateHealth);
        features.OnChanged(DataViewRecordNameDefine.FriendMemRecordId, UpdateHealth);
    }

    /// <summary>What a player gains from friends in the team, in percent.</summary>
    public static (int Health, int Experience) GainOf(Player player)
    {
        int friends = Teams.Of(player)?.Players.Count(member => member != player && Friends.AreFriends(player, member)) ?? 0;
        return friends == 0 ? default : player.World.Tables.Get<TeamFriendGainData>().GainOf(friends, Friends.ClosestLevel(player));
    }

    /// <summary>The record of the team changes with each hit, mostly without any effect on the attributes.</summary>
    private static void UpdateHealth(Player player)
    {
        if (player.State<Applied>().Health != GainOf(player).Health)
            Attributes.Recalculate(player);
    }

    /// <summary>The gain that the player's attributes already contain.</summary>
    private sealed class Applied
    {
        public int Health { get; set; }
    }
}
