/*
 * Keeps one row per seen scene in the role's record, added when the client reports a cutscene, or
 * for all scenes in the table when a role is new in a world that shows none.
 */
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Remembers the scenes whose cutscene a role has seen.</summary>
internal sealed class Cutscenes : IFeature
{
    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            if (!player.World.ShowsCutscenes)
                foreach (SceneCG cutscene in player.World.Tables.Get<SceneCGData>().GetAll())
                    Remember(player, cutscene.SceneId);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RECORD_PLAY_CG_SCENE, static (player, _) => Remember(player, player.Scene?.Number ?? 0));
    }

    public static bool HasSeen(Player player, int scene) => player.Record(DataViewRecordNameDefine.PlayCGRecord).Find(0, scene) >= 0;

    /// <summary>
    /// Scene 0 stands for a player without a scene and is not stored. The check keeps a scene from
    /// getting a second row.
    /// </summary>
    public static void Remember(Player player, int scene)
    {
        if (scene != 0 && !HasSeen(player, scene))
            player.Record(DataViewRecordNameDefine.PlayCGRecord).Add(scene);
    }
}
