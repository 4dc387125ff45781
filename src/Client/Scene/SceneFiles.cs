using System.IO;
using System.Numerics;
using Orrin.Engine;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene;

public partial class GameScene
{
    public bool loadTerrainTextureComplate { get; set; }

    public TerrainData terrainData { get; set; } = new();

    /// <summary>Reads the scene file from its start.</summary>
    public void Read(BinaryReader br, int pos) => Unbuilt.Here();
}

/// <summary>A part of the scene that comes and goes with the player's way.</summary>
public class Region
{
    public void Read(byte[] bytes) => Unbuilt.Here();
}

/// <summary>The shape and the surfaces of the ground.</summary>
public class TerrainData
{
    public void Read(byte[] bytes) => Unbuilt.Here();
}

/// <summary>The far view of a ground tile.</summary>
public class LODTerrainData
{
    public void Read(byte[] bytes) => Unbuilt.Here();
}

public static class LODTerrain
{
    public static Node CreateTerrainGameObject(LODTerrainData data) => Unbuilt.Here(new Node("LODTerrain"));
}

/// <summary>One of the surfaces that are mixed on the ground.</summary>
public class Splat
{
    public Texture? texture { get; set; }

    public string key { get; set; } = "";

    public Vector4 tilingOffset { get; set; }

    public Texture? _normalMap { get; set; }
}
