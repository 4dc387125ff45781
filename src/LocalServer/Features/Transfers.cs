using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Carries players to the scenes that they choose on the map, if they may go there.</summary>
internal sealed class Transfers : IFeature
{
    private const int SwitchScene = 1;
    private const string Common = "NormalScene";

    public void Register(FeatureTable features) => features.On(CustomHeader.CLIENT_CUSTOMMSG_MAP, Carry);

    /// <summary>
    /// Whether a player may leave for another scene because he wants to: out of no fight, no run and no jail, and into no scene that has a door of its own.
    /// </summary>
    /// <inheritdoc cref="MayLeave"/>
    public static bool MayTravel(Player player, Scene scene, string hindrance = "") =>
        MayLeave(player, hindrance) && !IsJail(player.World, scene) && player.World.Tables.Get<SceneClientData>().Find(scene.Number) is { script: Common } row && player.Level >= row.LowLevel;

    /// <summary>The half of it that is about where he is, for a way into a scene that has a door of its own. Out of his guild's home he may go anywhere.</summary>
    /// <param name="hindrance">What he is told if he may not. A prisoner always hears that he is one.</param>
    public static bool MayLeave(Player player, string hindrance = "")
    {
        if (Prison.Yard.Refuses(player))
            return false;
        if (!player.IsDead && player.Scene is { Run: null or Guilds.Hall }
            && (!Fighting.IsFighting(player) || Quests.Quests.Running(player).Any(static quest => quest.Type == TaskType.Type.QUEST_TYPE_OFFER)))
            return true;
        if (hindrance.Length > 0)
            Notices.Tell(player, hindrance);
        return false;
    }

    /// <summary>Whether somebody who has asked to come into a scene can be taken there at once. One who is busy hears why not; one who is there stays.</summary>
    public static bool MayJoin(Player player, Scene scene) => player.Scene != scene && MayLeave(player, "battle_busy");

    private static bool IsJail(GameWorld world, Scene scene) => scene.Number == world.Constant("JailScene");

    private static void Carry(Player player, Request request)
    {
        if (request.Int() == SwitchScene && player.World.Scene(request.Int()) is { } scene && scene != player.Scene && MayTravel(player, scene, "battle_busy"))
            player.GoTo(scene);
    }
}
