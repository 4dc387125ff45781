using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>The enemies and rules in the dungeons of a scene, whatever their level.</summary>
public sealed class DungeonRule : ITemplate<int>
{
    /// <summary>The scene.</summary>
    public int Id { get; set; }

    /// <summary>How many turns a player has in a day.</summary>
    public int Times { get; set; } = 3;

    /// <summary>The experience for all stages, per level of the dungeon.</summary>
    public int Exp { get; set; }

    /// <summary>An NPC who must survive, if any, and its health per level of the monsters.</summary>
    public string Ward { get; set; } = "";
    public int WardHealth { get; set; }

    /// <summary>If given, the player only wins by reaching this place unseen.</summary>
    public string Goal { get; set; } = "";

    /// <summary>The time in seconds in which a stage must be beaten to give its part of the award; 0 for no limit.</summary>
    public int StageTime { get; set; }

    public Pack[][] Stages { get; set; } = [];

    public int GetKey() => Id;
}

/// <summary>A group of enemies of one kind, side by side around a place.</summary>
public sealed class Pack
{
    private const float Gap = 4;

    public string Config { get; set; } = "";

    public int Count { get; set; } = 1;

    /// <summary>x and z.</summary>
    public float[] At { get; set; } = [0, 0];

    /// <summary>The end of their patrol; null if they stay.</summary>
    public float[]? To { get; set; }

    /// <summary>The position of each enemy, and the end of its patrol.</summary>
    public IEnumerable<(Position At, Position? To)> Patrols() => Enumerable.Range(0, Count)
        .Select(number => (number - ((Count - 1) / 2f)) * Gap)
        .Select(offset => (PlaceOf(At, offset), To is null ? (Position?)null : PlaceOf(To, offset)));

    private static Position PlaceOf(float[] point, float offset) => new(point[0] + offset, 0, point[1], 0);
}

/// <summary>The dungeons that a player enters alone. Only the server reads this table.</summary>
public sealed class DungeonRules : TemplateDict<int, DungeonRule>;
