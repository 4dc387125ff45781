/*
 * Keeps a default fight mode and exceptions for single scenes in the player's notes, and mirrors
 * them to a record and a property. ListScenes rebuilds the record on entering, with the scene
 * number in column 0 and the mode in column 1. Choose changes the notes, and Apply copies them to
 * the existing rows and to the mode of the current scene.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>
/// The fight modes that a player has chosen, for single scenes and for all others. Scenes with rules of their own ignore them.
/// </summary>
internal sealed class PkModes : IFeature
{
    private const int CurrentSceneMessage = 0;
    private const int NamedSceneMessage = 2;

    private sealed class Choices
    {
        public PkT Elsewhere { get; set; }
        public Dictionary<int, PkT> ByScene { get; set; } = [];

        /// <summary>
        /// A scene without an entry follows Elsewhere, so a new default reaches it at once.
        /// </summary>
        public PkT In(int scene) => ByScene.GetValueOrDefault(scene, Elsewhere);
    }

    public void Register(FeatureTable features)
    {
        features.OnEntering(ListScenes);
        features.OnSceneLoaded(Apply);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, Choose);
    }

    private static void ListScenes(Player player)
    {
        Record scenes = player.Record(DataViewRecordNameDefine.ScenePkMode);
        scenes.Clear();
        int jail = player.World.Constant("JailScene");
        foreach (SceneClient scene in player.World.Tables.Get<SceneClientData>().GetAll()
            .Where(scene => Scene.IsOpen(scene) && scene.id != jail))
            scenes.Add(scene.id, (int)player.Notes<Choices>().In(scene.id));
    }

    private static void Choose(Player player, Request request)
    {
        int subMessage = request.Int();
        // Only the named form carries a scene number before the mode, so reading it in the other
        // form would take the mode for a scene.
        int scene = subMessage == NamedSceneMessage ? request.Int() : player.Scene!.Number;
        var mode = (PkT)request.Int();
        if (subMessage is not (CurrentSceneMessage or NamedSceneMessage) || !Enum.IsDefined(mode)
            || (mode != PkT.PT_PEACE && !Refusals.HasLevel(player, player.World.Constant("NewPlayerProtectLv") + 1)))
            return;

        // A choice for the current scene becomes the default, unless the scene already has a choice of its own.
        Choices choices = player.Notes<Choices>();
        // If only scene 5 has its own entry, a choice made in scene 7 changes the default, and one
        // made in scene 5 changes just that entry. New entries come only from the named form, and
        // only for listed scenes, which leaves out the jail and scenes that are not open.
        if (subMessage == CurrentSceneMessage && !choices.ByScene.ContainsKey(scene))
            choices.Elsewhere = mode;
        else if (player.Record(DataViewRecordNameDefine.ScenePkMode).Find(0, scene) >= 0)
            choices.ByScene[scene] = mode;
        Apply(player);
    }

    private static void Apply(Player player)
    {
        Choices choices = player.Notes<Choices>();
        Record scenes = player.Record(DataViewRecordNameDefine.ScenePkMode);
        for (int row = 0; row < scenes.Count; row++)
            scenes.Set(row, 1, (int)choices.In(scenes.Get<int>(row, 0)));
        // Needs a current scene, so this runs once a scene is loaded or after a choice, not on
        // entering.
        player.Set(ObjPropDefine.PKModel, (int)choices.In(player.Scene!.Number));
    }
}
