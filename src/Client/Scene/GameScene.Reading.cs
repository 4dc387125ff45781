using System.IO;
using Orrin.Client.Movement;
using Orrin.Client.Scene.Files;

namespace Orrin.Client.Scene;

/// <summary>Builds the scene from its file.</summary>
public partial class GameScene
{
    /// <summary>
    /// Reads the scene's file into this scene, which becomes the current one. After an error in the file nothing has changed.
    /// </summary>
    public GameScene Read(BinaryReader reader)
    {
        using var bytes = new MemoryStream();
        reader.BaseStream.CopyTo(bytes);
        return Read(bytes.ToArray());
    }

    /// <inheritdoc cref="Read(BinaryReader)"/>
    public GameScene Read(byte[] bytes)
    {
        var file = SceneFile.Read(bytes);
        sceneID = file.SceneId;
        terrainConfig = file.Config;
        terrainData = file.Heights;
        detailDatabase = file.Grass;
        terrainWalkableData = file.Walkable;
        lightmapCount = file.LightmapCount;
        // Bodies that were created before the file was read have ids already.
        unitIdCount = Math.Max(unitIdCount, file.LastUnitId);
        mapPath = file.Walkable is { } cells
            ? new MapPath(terrainConfig.gridSize, cells.GetWidth(), cells.GetHeight()) { gridDatas = cells }
            : null;
        mapPath?.InitMatrix(sceneID);
        ClearUnusedShareIns(file.SharedUnits);
        terrainConfig.baseSplat.Load(Assets, withBumps: terrainConfig.bumpCount > 0);
        detailDatabase?.LoadAtlas(Assets);
        ApplyLook(file);
        mainScene = this;
        readCompalte = true;
        return this;
    }
}
