namespace Orrin.Engine.Stages;

/// <summary>
/// Shows a part of the game by itself, such as a window with sample data, a model or a scene. Classes that derive from this one are found
/// automatically.
/// </summary>
public abstract class Stage
{
    private const string Suffix = "Stage";

    public string Name
    {
        get
        {
            string name = GetType().Name;
            return name.EndsWith(Suffix, StringComparison.Ordinal) ? name[..^Suffix.Length] : name;
        }
    }

    /// <summary>The text after the stage's name on the command line, for stages that can show several things.</summary>
    public string Argument { get; internal set; } = "";

    /// <summary>Creates what the stage shows, in the current world.</summary>
    public abstract void Build();

    /// <summary>Ends a world, and destroys all its nodes.</summary>
    public static void Close(World world)
    {
        world.Quit();
        foreach (var node in world.TopNodes)
            node.DestroyNow();
        world.FreeDestroyed();
    }
}
