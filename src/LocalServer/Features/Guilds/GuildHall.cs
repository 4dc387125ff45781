/*
 * Moves players into and out of the hall of their guild, which is a run that members share. Client
 * requests and a text command lead to Enter, which finds the run under the guild's name or opens
 * it. Leave acts only if the player's last scene was a hall or a battle without a side for that
 * player.
 */
using Orrin.Data.Protocol;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>How players enter and leave the hall of their guild.</summary>
internal sealed class GuildHall : IFeature
{
    private const int SceneNumber = 3003;

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD_STATION, CS_GUILD_STATION.CS_GUILD_STATION_ENTRY,
            static (player, _) => Enter(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD_STATION, CS_GUILD_STATION.CS_GUILD_STATION_LEAVE,
            static (player, _) => Leave(player));
        features.OnCommand("guild", "guild             lets the player join a guild if necessary, and enter its hall", static (player, _) =>
        {
            // Join runs only for players without a guild, so an existing membership stays as it
            // is.
            if (GuildBook.Of(player) is null)
                GuildBook.Join(GuildBook.Find(player.World, "Nine Lanterns")!, player);
            Enter(player);
            return $"{player.Guild}.";
        });
    }

    /// <summary>Takes a player out of the hall, or out of a battle in which the player has no side.</summary>
    internal static void Leave(Player role)
    {
        if (role.LastScene?.Run is Hall || (role.LastScene?.Run is Battle battle && battle.SideFor(role) < 0))
            role.ReturnFromRun();
    }

    /// <summary>
    /// Players who are already in a hall, or whom MayLeave holds back, get no answer. Only a
    /// missing guild is reported.
    /// </summary>
    private static void Enter(Player player)
    {
        if (GuildBook.Of(player) is not { } guild)
            Refusals.Note(player, GuildBook.NoGuild);
        else if (player.Scene?.Run is not Hall && Transfers.MayLeave(player))
            player.World.FindOrOpenRun(guild.Name, () =>
                new Hall(player.World, player.World.OpenCopy(SceneNumber, withTownsfolk: true)!, guild))
                .Enter(player);
    }
}
