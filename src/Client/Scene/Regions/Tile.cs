using System.Numerics;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Units;

namespace Orrin.Client.Scene.Regions;

/// <summary>A square of ground with the things that stand on it: what comes and goes around the viewer.</summary>
public sealed class Tile(Region region)
{
    public Region region = region;
    public int key;
    public string name = "";
    public int tileX;
    public int tileY;

    public static string NameOf(int regionX, int regionY, int tileX, int tileY) => $"PerTile_{regionX}_{regionY}_{tileX}_{tileY}";

    /// <summary>The tile's centre.</summary>
    public Vector3 position;
    public List<GameObjectUnit> units = [];
    public LODTerrain? terrain;
    public bool visible;
}
