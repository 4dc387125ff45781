using System.Globalization;
using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>Cells of the walkable grid that are blocked together, for example by a barrier.</summary>
public class MapCollision : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>x and z of each cell, all between commas.</summary>
    [Source] public string oriMapCollision { get; set; } = "";

    /// <summary>The same as numbers; null without any.</summary>
    [Derived] public short[]? mapCollision { get; set; }

    public int GetKey() => ID;

    public void Init()
    {
        if (oriMapCollision != "")
            mapCollision = [.. oriMapCollision.Split(',').Select(Coordinate)];
    }

    private static short Coordinate(string text) => text == "" ? (short)0 : short.Parse(text, CultureInfo.InvariantCulture);
}

[Asset("MapCollision")]
public class MapCollisionData : TemplateDict<int, MapCollision>;
