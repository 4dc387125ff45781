using Orrin.Client.Scene.Walking;

namespace Orrin.Client.Scene.Terrain;

/// <summary>Walk markers of cells: the map editor's red is blocked, green is walkable, yellow can only be crossed in the air.</summary>
public partial class TerrainConfig
{
    private const int WalkBits = TerrainWalkableData.FLOOR_MARKER_MOVE | TerrainWalkableData.FLOOR_MARKER_DONTMOVE_CANFLAY;

    /// <summary>Blocked, and nothing else.</summary>
    public static bool GetWalkMarkForR(int marker) => marker == TerrainWalkableData.FLOOR_MARKER_MOVE;

    public static bool GetWalkMarkForG(int marker) => (marker & WalkBits) == 0;

    public static bool GetWalkMarkForY(int marker) => (marker & WalkBits) == TerrainWalkableData.FLOOR_MARKER_DONTMOVE_CANFLAY;

    public static bool GetWalkMarkForW(int marker) => (marker & TerrainWalkableData.FLOOR_MARKER_WATER) != 0;

    /// <summary>Removes the other markers, also that for water.</summary>
    public static int SetWalkMarkForR(int marker) => TerrainWalkableData.FLOOR_MARKER_MOVE;

    public static int SetWalkMarkForG(int marker) => marker & TerrainWalkableData.FLOOR_MARKER_WATER;

    public static int SetWalkMarkForY(int marker) => marker & ~WalkBits | TerrainWalkableData.FLOOR_MARKER_DONTMOVE_CANFLAY;

    public static int SetWalkMarkForW(int marker) => marker | TerrainWalkableData.FLOOR_MARKER_WATER;
}
