using Orrin.Data.Tables;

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

    /// <summary>Whoever reaches this place has won, too.</summary>
    public string Goal { get; set; } = "";

    /// <summary>Seconds in which each stage has to be beaten to bring its part of the award; 0 for no matter when.</summary>
    public int StageTime { get; set; }

    public Pack[][] Stages { get; set; } = [];

    public int GetKey() => Id;
}

/// <summary>Some of a kind, around a place.</summary>
public sealed class Pack
{
    public string Config { get; set; } = "";

    public int Count { get; set; } = 1;

    /// <summary>x and z.</summary>
    public float[] At { get; set; } = [0, 0];

    /// <summary>They walk there and back.</summary>
    public float[]? To { get; set; }
}

/// <summary>The dungeons that a player enters alone. Only the server reads this table.</summary>
public sealed class DungeonRules : TemplateDict<int, DungeonRule>;
