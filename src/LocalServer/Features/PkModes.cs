using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Whom a player may fight, as he chooses: everywhere, or in single scenes.</summary>
internal sealed class PkModes : IFeature
{
    private const int Everywhere = 0;
    private const int InScene = 2;
    private const int Peace = 0;
    private const int MostModes = 5;
    private const int LeastLevel = 30;

    public void Register(FeatureTable features)
    {
        features.OnNewRole(ListScenes);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, Choose);
    }

    /// <summary>Those with a map.</summary>
    private static void ListScenes(Player player)
    {
        foreach (var scene in player.World.Tables.Get<Data.Tables.SceneIdComparisionData>().GetAll())
            player.Record(DataViewRecordNameDefine.ScenePkMode).Add(int.Parse(scene.ID, null), Peace);
    }

    private static void Choose(Player player, Request request)
    {
        int about = request.Int();
        int scene = about == InScene ? request.Int() : 0;
        int mode = request.Int();
        if (mode is < Peace or >= MostModes || (mode != Peace && player.Level < LeastLevel))
            return;
        if (about == Everywhere)
            player.Set(ObjPropDefine.PKModel, mode);
        else if (about == InScene)
            ChooseForScene(player.Record(DataViewRecordNameDefine.ScenePkMode), scene, mode);
    }

    private static void ChooseForScene(Record scenes, int scene, int mode)
    {
        if (scenes.Find(0, scene) is >= 0 and int row)
            scenes.Set(row, 1, mode);
    }
}
