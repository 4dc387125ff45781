using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>Carries players to the scenes that they choose on the map, if they may go there.</summary>
internal sealed class Transfers : IFeature
{
    private const int SwitchScene = 1;
    private const string Common = "NormalScene";

    public void Register(FeatureTable features) => features.On(CustomHeader.CLIENT_CUSTOMMSG_MAP, Carry);

    /// <summary>
    /// Whether a player may leave for another scene as he wants to: out of no fight, no run and no jail, and into no scene that has a door
    /// of its own. If not, he is told why.
    /// </summary>
    public static bool MayTravel(Player player, Scene scene)
    {
        if (!MayLeave(player) || IsJail(player.World, scene)
            || player.World.Tables.Get<SceneClientData>().Find(scene.Number) is not { script: Common } row)
            return false;
        if (player.Level < row.LowLevel)
            Notices.Tell(player, "sys_info_tool_box_027", row.LowLevel);
        return player.Level >= row.LowLevel;
    }

    /// <summary>The half of it that is about where he is, for a way into a scene that has a door of its own.</summary>
    public static bool MayLeave(Player player)
    {
        if (HindranceOf(player) is not { } hindrance)
            return true;
        Notices.Tell(player, hindrance);
        return false;
    }

    /// <summary>The same about one who hasn't asked for anything, and so hears nothing.</summary>
    public static bool CanLeave(Player player) => HindranceOf(player) is null;

    /// <summary>
    /// The same about one who is awaited at an hour to which he has agreed. Whoever hunts without a pause until then would never come, so
    /// only a duel holds him.
    /// </summary>
    public static bool CanBeFetched(Player player) =>
        HindranceOf(player) is not { } hindrance || (hindrance == Refusals.Fighting && player.Bout is null);

    /// <summary>Whether somebody who has asked to come into a scene can be taken there at once. One who is there stays.</summary>
    public static bool MayJoin(Player player, Scene scene) => player.Scene != scene && MayLeave(player);

    /// <summary>Out of his guild's home he may go anywhere, and whoever hunts somebody after him, also out of a fight.</summary>
    private static string? HindranceOf(Player player) =>
        Prison.Yard.Holds(player) ? Prison.Yard.NotHere
        : player.IsDead ? Refusals.Dead
        : player.Scene is not { Run: null or Guilds.Hall } ? Refusals.Busy
        : Fighting.IsFighting(player) && !Quests.Quests.Running(player).Any(static quest => quest.Type == TaskType.Type.QUEST_TYPE_OFFER)
            ? Refusals.Fighting
        : null;

    private static bool IsJail(GameWorld world, Scene scene) => scene.Number == world.Constant("JailScene");

    private static void Carry(Player player, Request request)
    {
        if (request.Int() == SwitchScene && player.World.Scene(request.Int()) is { } scene
            && scene != player.Scene && MayTravel(player, scene))
            player.GoTo(scene);
    }
}
