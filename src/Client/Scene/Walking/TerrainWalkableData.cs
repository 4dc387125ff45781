namespace Orrin.Client.Scene.Walking;

/// <summary>
/// The walkable grid of a scene: cells a unit wide, with up to two floors. Row 0 and column 0 lie at the lowest x and z. All distinct
/// floors are stored once, in a palette.
/// </summary>
public sealed partial class TerrainWalkableData
{
    // Markers of a floor. In spite of its name, the first means that the cell is blocked.
    public const int FLOOR_MARKER_MOVE = 1;
    public const int FLOOR_MARKER_DONTMOVE_CANFLAY = 2;
    public const int FLOOR_MARKER_WATER = 4;
    public const int FLOOR_MARKER_BUILD = 8;

    public const int MAX_FLOOR_NUM = 2;

    /// <summary>The height of a floor that isn't there.</summary>
    public const float HEIGHT_NULL = -500;

    /// <summary>Floors lie strictly between these heights.</summary>
    public const float minFloorHeight = -100;
    public const float maxFloorHeight = 500;

    /// <summary>A packed cell without a floor.</summary>
    public const int NoFloor = 0;

    private const int HeightShift = 12;
    private const int MarkerShift = 28;
    private const int SpaceMask = 4095;
    private const int HeightMask = 65535;

    private readonly int _width;
    private readonly int _height;
    private readonly int _floorCount;
    private int[] _palette = [];

    /// <summary>For each cell the palette indices of both floors, row after row.</summary>
    private int[] _cells = [];
    private PaletteSplit _split = PaletteSplit.Even;

    /// <param name="gridSize">Unused: cells are always one unit wide.</param>
    public TerrainWalkableData(float gridSize, int floorCount, int width, int height)
    {
        _width = width;
        _height = height;
        _floorCount = floorCount;
    }

    public int HalfWidth => _width / 2;

    public int HalfHeight => _height / 2;

    public int GetWidth() => _width;

    public int GetHeight() => _height;

    public int GetFloorCount() => _floorCount;

    /// <summary>Packs one floor of a cell.</summary>
    /// <param name="walkMarkerVal">FLOOR_MARKER_MOVE alone, or a combination of the others; 0 is plain ground.</param>
    /// <param name="floorHeightVal">Kept in hundredths of a unit.</param>
    /// <param name="spaceHeightVal">The free height above the floor, up to 409 units.</param>
    public static int CombineData(int walkMarkerVal, float floorHeightVal, float spaceHeightVal)
    {
        int space = Math.Min((int)MathF.Round(MathF.Abs(spaceHeightVal) * 10), SpaceMask);
        int height = Math.Clamp((int)MathF.Floor((floorHeightVal - minFloorHeight) * 100), 0, HeightMask);
        return space | height << HeightShift | walkMarkerVal << MarkerShift;
    }

    public static int GetWalkMarker(int combineVal) => (int)((uint)combineVal >> MarkerShift);

    public static float GetFloorHeight(int combineVal) => (combineVal >> HeightShift & HeightMask) * 0.01f + minFloorHeight;

    public static float GetSpaceHeight(int combineVal) => (combineVal & SpaceMask) * 0.1f;

    /// <summary>The packed cell; every floor but 0 is the upper one.</summary>
    public int GetCombineVal(int x, int y, int floor)
    {
        if (_palette.Length == 0)
            return 0;
        int indices = _cells[x * _height + y];
        return _palette[floor == 0 ? _split.Ground(indices) : _split.Upper(indices)];
    }

    /// <summary>The marker, with the map editor's corrections. Outside the grid it is that of plain ground.</summary>
    public int GetWalkMarker(int row, int col, int floor)
    {
        if (!Contains(row, col))
            return 0;
        if (_corrections is not null && _corrections.TryGetValue((row, col, floor), out int corrected))
            return corrected;
        return GetWalkMarker(GetCombineVal(row, col, floor));
    }

    /// <summary>The floor's height, or <see cref="HEIGHT_NULL"/> when there is none; 0 outside the grid.</summary>
    public float GetFloorHeight(int row, int col, int floor)
    {
        if (!Contains(row, col))
            return 0;
        float height = GetFloorHeight(GetCombineVal(row, col, floor));
        return height is > minFloorHeight and < maxFloorHeight ? height : HEIGHT_NULL;
    }

    /// <summary>The free height above the floor; 0 outside the grid.</summary>
    public float GetFloorSpace(int row, int col, int floor) =>
        Contains(row, col) ? GetSpaceHeight(GetCombineVal(row, col, floor)) : 0;

    /// <summary>Frees the memory.</summary>
    public void Clear()
    {
        _palette = [];
        _cells = [];
    }

    private bool Contains(int row, int col) => (uint)row < (uint)_width && (uint)col < (uint)_height;

    /// <summary>How the indices of two floors share 32 bits: the ground floor's index takes the high ones.</summary>
    private readonly record struct PaletteSplit(int Shift, int GroundMask, int UpperMask)
    {
        public const int MaxEntries = 0x3FFFF;

        public static PaletteSplit Even { get; } = new(16, 0xFFFF, 0xFFFF);

        /// <summary>For large palettes. The upper floor's entries come first in them, so their indices need fewer bits.</summary>
        public static PaletteSplit Uneven { get; } = new(14, MaxEntries, 0x3FFF);

        public static PaletteSplit For(int entries) => entries <= Even.GroundMask ? Even : Uneven;

        public int Ground(int indices) => indices >> Shift & GroundMask;

        public int Upper(int indices) => indices & UpperMask;

        public int Join(int ground, int upper) => ground << Shift | upper;
    }
}
