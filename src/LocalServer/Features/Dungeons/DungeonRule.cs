using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>What waits in the dungeons of a scene. They are as strong as the dungeon's level.</summary>
public sealed class DungeonRule : ITemplate<int>
{
    /// <summary>The scene.</summary>
    public int Id { get; set; }

    /// <summary>How often a day somebody may go in.</summary>
    public int Times { get; set; } = 3;

    /// <summary>For all of it, times the dungeon's level.</summary>
    public int Exp { get; set; }

    /// <summary>Who has to come through alive, and what he can bear, times the dungeon's level.</summary>
    public string Ward { get; set; } = "";
    public int WardHealth { get; set; }

    /// <summary>Whoever reaches this place unseen has won, and only he.</summary>
    public string Goal { get; set; } = "";

    /// <summary>Seconds in which each stage has to be beaten to bring its part of the award; 0 for no matter when.</summary>
    public int StageTime { get; set; }

    public Pack[][] Stages { get; set; } = [];

    public int GetKey() => Id;
}

/// <summary>Some of a kind, side by side around a place.</summary>
public sealed class Pack
{
    private const float Gap = 4;

    public string Config { get; set; } = "";

    public int Count { get; set; } = 1;

    /// <summary>x and z.</summary>
    public float[] At { get; set; } = [0, 0];

    /// <summary>They walk there and back.</summary>
    public float[]? To { get; set; }

    /// <summary>Where each of them stands, and to where he walks.</summary>
    public IEnumerable<(Place At, Place? To)> Ways() => Enumerable.Range(0, Count)
        .Select(number => (number - ((Count - 1) / 2f)) * Gap)
        .Select(aside => (PlaceOf(At, aside), To is null ? (Place?)null : PlaceOf(To, aside)));

    private static Place PlaceOf(float[] point, float aside) => new(point[0] + aside, 0, point[1], 0);
}

/// <summary>The dungeons that a player enters alone. Only the server reads this table.</summary>
public sealed class DungeonRules : TemplateDict<int, DungeonRule>;
