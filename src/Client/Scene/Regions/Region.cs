using Orrin.Engine;

namespace Orrin.Client.Scene.Regions;

/// <summary>A square part of a scene's ground, with a file of its own.</summary>
public sealed class Region(GameScene scene)
{
    public GameScene scene = scene;
    public int regionX = -1;
    public int regionY = -1;
    public Tile?[] tiles = [];

    /// <summary>One coarse mesh of the whole region, or null.</summary>
    public Node? combinTerObj;

    /// <summary>Reads a region's file.</summary>
    public static Region Read(byte[] bytes, GameScene scene) => Unbuilt.Here(new Region(scene));
}
