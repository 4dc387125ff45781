using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>Who has friends in his team bears more, and learns more from a fight.</summary>
internal sealed class TeamFriends : IFeature
{
    private sealed class Known
    {
        public int Health { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnCount(static player => [new PropPackNew { HPRate = player.State<Known>().Health = GainOf(player).Health }]);
        features.OnChange(DataViewRecordNameDefine.TeamRecordName, Look);
        features.OnChange(DataViewRecordNameDefine.FriendMemRecordId, Look);
    }

    /// <summary>What they add, in percent.</summary>
    public static (int Health, int Experience) GainOf(Player player)
    {
        if (Teams.Of(player) is not { } team)
            return default;
        int closest = player.Record(DataViewRecordNameDefine.FriendMemRecordId).Rows.Select(static row => (int)row[Friends.LevelColumn]).DefaultIfEmpty().Max();
        return player.World.Tables.Get<TeamFriendGainData>().Of(team.Players.Count(one => one != player && Friends.AreFriends(player, one)), closest);
    }

    private static void Look(Player player)
    {
        if (GainOf(player).Health != player.State<Known>().Health)
            Attributes.Count(player);
    }
}
