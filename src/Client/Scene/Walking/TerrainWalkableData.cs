namespace Orrin.Client.Scene.Walking;

/// <summary>The cells of a scene on which one can walk: a height, a marker and the free space above, on up to two floors.</summary>
public sealed partial class TerrainWalkableData
{
    public const int FLOOR_MARKER_MOVE = 1;
    public const int FLOOR_MARKER_DONTMOVE_CANFLAY = 2;
    public const int FLOOR_MARKER_WATER = 4;
    public const int FLOOR_MARKER_BUILD = 8;
}
