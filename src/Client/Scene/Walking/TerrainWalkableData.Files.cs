using System.IO;
using Orrin.Client.Scene.Files;

namespace Orrin.Client.Scene.Walking;

/// <summary>Building, storing and correcting a grid.</summary>
public sealed partial class TerrainWalkableData
{
    internal const int Tag = 55557;
    internal const int OldTag = 55556;

    private Dictionary<(int X, int Z, int Floor), int>? _corrections;

    /// <summary>Returns one floor of a cell, packed by <see cref="CombineData"/>.</summary>
    public delegate int CellSource(int x, int z, int floor);

    /// <summary>
    /// Builds a grid from the floors that a function returns for each cell. x and z count from 0, where the scene's x and z are lowest; the
    /// grid's middle is the middle of the scene.
    /// </summary>
    public static TerrainWalkableData Build(int width, int height, int floorCount, CellSource cellAt)
    {
        var indices = new Dictionary<int, int>();
        var upper = new int[width * height];
        var ground = new int[width * height];
        // The upper floor's entries must get the lowest indices.
        Fill(upper, (x, z) => floorCount > 1 ? cellAt(x, z, 1) : NoFloor);
        int upperEntries = indices.Count;
        Fill(ground, (x, z) => cellAt(x, z, 0));

        var split = PaletteSplit.For(indices.Count);
        if (indices.Count > PaletteSplit.MaxEntries || upperEntries > split.UpperMask + 1)
            throw new InvalidDataException(
                $"a walkable grid can't have {indices.Count} distinct cells, {upperEntries} of them on the upper floor");
        var grid = new TerrainWalkableData(1, floorCount, width, height) { _palette = [.. indices.Keys], _split = split, _cells = ground };
        for (int i = 0; i < ground.Length; i++)
            ground[i] = split.Join(ground[i], upper[i]);
        return grid;

        void Fill(int[] cells, Func<int, int, int> packedAt)
        {
            for (int i = 0; i < cells.Length; i++)
            {
                int packed = packedAt(i / height, i % height);
                if (!indices.TryGetValue(packed, out cells[i]))
                    indices.Add(packed, cells[i] = indices.Count);
            }
        }
    }

    /// <summary>Reads the cells and the palette. The grid's size and the number of floors stand before them in the file.</summary>
    internal void ReadCombineData(SceneReader reader)
    {
        _cells = new int[_width * _height];
        reader.ReadAll<int>(_cells);
        _palette = new int[reader.ReadCount(sizeof(int))];
        reader.ReadAll<int>(_palette);
        _split = PaletteSplit.For(_palette.Length);
        foreach (int indices in _cells)
        {
            if (_split.Ground(indices) >= _palette.Length || _split.Upper(indices) >= _palette.Length)
                throw new InvalidDataException("a cell of the walkable grid points beyond the palette");
        }
    }

    /// <summary>Reads the older format, which stores every floor in full.</summary>
    internal void ReadOldCombineData(SceneReader reader)
    {
        var floors = new int[Math.Min(_floorCount, MAX_FLOOR_NUM)][];
        foreach (ref int[] floor in floors.AsSpan())
            reader.ReadAll<int>(floor = new int[_width * _height]);
        reader.Skip((_floorCount - floors.Length) * _width * _height * sizeof(int));

        var stored = Build(_width, _height, _floorCount, (x, z, floor) => floors[floor][x * _height + z]);
        (_cells, _palette, _split) = (stored._cells, stored._palette, stored._split);
    }

    internal void WriterCombineData(SceneWriter writer)
    {
        writer.WriteAll<int>(_cells);
        writer.Write(_palette.Length);
        writer.WriteAll<int>(_palette);
    }

    internal void ReadEditerWalkMakerData(SceneReader reader)
    {
        _corrections ??= [];
        for (int remaining = reader.ReadCount(4 * sizeof(int)); remaining > 0; remaining--)
        {
            var cell = (reader.ReadInt32(), reader.ReadInt32(), reader.ReadInt32());
            if (!_corrections.TryAdd(cell, reader.ReadInt32()))
                throw new InvalidDataException($"cell {cell} is corrected twice");
        }
    }

    /// <summary>Writes the map editor's corrections.</summary>
    internal void WriterEditerWalkMakerData(SceneWriter writer)
    {
        if (_corrections is null)
            return;
        writer.Write(_corrections.Count);
        foreach (var ((x, z, floor), marker) in _corrections)
        {
            writer.Write(x);
            writer.Write(z);
            writer.Write(floor);
            writer.Write(marker);
        }
    }

    /// <summary>
    /// Overrides the marker of one floor of a cell; the original marker removes the override. False when nothing changes.
    /// </summary>
    public bool AddEditorWalkMarkerData(int x, int z, int floor, int marker)
    {
        int original = GetWalkMarker(GetCombineVal(x, z, floor));
        int current = GetWalkMarker(x, z, floor);
        if (marker == original)
            _corrections?.Remove((x, z, floor));
        else
            (_corrections ??= [])[(x, z, floor)] = marker;
        return marker != current;
    }

    public void ClearEditorWalkMarkerData() => _corrections = null;
}
