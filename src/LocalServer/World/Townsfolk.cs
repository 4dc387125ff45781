using System.Linq;
using Orrin.Data.Tables;

namespace Orrin.LocalServer.World;

/// <summary>One of those who live in the scenes: who it is, and the points between which it walks.</summary>
public sealed class Townsman : ITemplate<int>
{
    public int Id { get; set; }

    public int Scene { get; set; }

    public string Name { get; set; } = "";

    /// <summary>The row of the NPC tables that describes it to the client.</summary>
    public string Config { get; set; } = "";

    /// <summary>The kind of NPC.</summary>
    public string Script { get; set; } = "";

    public string Resource { get; set; } = "";

    public float Speed { get; set; } = 1.5f;

    /// <summary>Points x, y, z. Whoever has only one stands there.</summary>
    public float[][] Path { get; set; } = [];

    /// <summary>The direction in which it looks at the first point, in radians.</summary>
    public float Facing { get; set; }

    /// <summary>The same points, as places.</summary>
    [Derived] public Place[] Way { get; private set; } = [];

    public int GetKey() => Id;

    public void Init()
    {
        if (Path.Length == 0 || Path.Any(point => point.Length != 3))
            throw new FormatException("Path must hold at least one point of three numbers.");
        Way = [.. Path.Select(point => new Place(point[0], point[1], point[2], Facing))];
    }
}

/// <summary>Who lives where. Only the server reads this table.</summary>
public sealed class Townsfolk : TemplateDict<int, Townsman>;
