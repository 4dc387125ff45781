using System.IO;
using Orrin.Client.Movement;
using Orrin.Client.Scene.Files;

namespace Orrin.Client.Scene;

/// <summary>How the scene's file becomes the scene.</summary>
public partial class GameScene
{
    /// <summary>Reads the scene's file into this scene, which becomes the current one. After an error nothing has changed.</summary>
    public GameScene Read(BinaryReader reader, int pos = 0)
    {
        using var bytes = new MemoryStream();
        reader.BaseStream.CopyTo(bytes);
        return Read(bytes.ToArray());
    }

    /// <inheritdoc cref="Read(BinaryReader, int)"/>
    public GameScene Read(byte[] bytes)
    {
        var file = SceneFile.Read(bytes);
        sceneID = file.SceneId;
        terrainConfig = file.Config;
        terrainData = file.Heights;
        detailDatabase = file.Grass;
        terrainWalkableData = file.Walkable;
        lightmapCount = file.LightmapCount;
        unitIdCount = file.LastUnitId;
        if (file.Walkable is { } cells)
            mapPath = new MapPath(terrainConfig.gridSize, cells.GetWidth(), cells.GetHeight()) { gridDatas = cells };
        mainScene = this;
        readCompalte = true;
        return this;
    }
}
