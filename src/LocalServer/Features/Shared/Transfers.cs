using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>Takes players to the scene that they have chosen on the map, if they may go there.</summary>
internal sealed class Transfers : IFeature
{
    private const int SwitchScene = 1;
    private const string CommonScript = "NormalScene";

    public void Register(FeatureTable features) => features.On(CustomHeader.CLIENT_CUSTOMMSG_MAP, HandleMapRequest);

    /// <summary>
    /// Whether a player may travel to another scene. If the player's state or level prevents it, the player is told why. Scenes with an
    /// entrance of their own, such as dungeons, are always refused.
    /// </summary>
    public static bool MayTravel(Player player, Scene scene)
    {
        if (!MayLeave(player) || IsJail(player.World, scene)
            || player.World.Tables.Get<SceneClientData>().Find(scene.Number) is not { script: CommonScript } row)
            return false;
        if (player.Level < row.LowLevel)
            Notices.Show(player, "sys_info_tool_box_027", row.LowLevel);
        return player.Level >= row.LowLevel;
    }

    /// <summary>
    /// Whether a player may leave the current position, whatever the destination. If not, the player is told why. This is enough for scenes
    /// that have an entrance of their own.
    /// </summary>
    public static bool MayLeave(Player player)
    {
        if (RefusalFor(player) is not { } refusal)
            return true;
        Notices.Show(player, refusal);
        return false;
    }

    /// <summary>As <see cref="MayLeave"/>, without telling the player.</summary>
    public static bool CanLeave(Player player) => RefusalFor(player) is null;

    /// <summary>
    /// Whether a player can be taken to an event after signing up for it. As <see cref="CanLeave"/>, but a fight only counts in a duel: a
    /// player who hunts without a pause would otherwise miss the event.
    /// </summary>
    public static bool CanBeTakenToEvent(Player player) =>
        RefusalFor(player) is not { } refusal || (refusal == Refusals.Fighting && player.Duel is null);

    /// <summary>As <see cref="MayLeave"/>, but also false if the player is in this scene already.</summary>
    public static bool MayJoin(Player player, Scene scene) => player.Scene != scene && MayLeave(player);

    /// <summary>
    /// The text that says why the player can't leave; null if nothing prevents it. A player may leave the guild's hall. A fight doesn't
    /// keep a player whose quest leads to a timed fight.
    /// </summary>
    private static string? RefusalFor(Player player) =>
        Prison.JailTerms.IsJailed(player) ? Prison.JailTerms.NotInJail
        : player.IsDead ? Refusals.Dead
        : player.Scene is not { Run: null or Guilds.Hall } ? Refusals.Busy
        : Fighting.IsFighting(player) && !Quests.Quests.Running(player).Any(static quest => quest.Type == TaskType.Type.QUEST_TYPE_OFFER)
            ? Refusals.Fighting
        : null;

    private static bool IsJail(GameWorld world, Scene scene) => scene.Number == world.Constant("JailScene");

    private static void HandleMapRequest(Player player, Request request)
    {
        if (request.Int() == SwitchScene && player.World.Scene(request.Int()) is { } scene
            && scene != player.Scene && MayTravel(player, scene))
            player.GoTo(scene);
    }
}
