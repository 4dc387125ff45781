namespace Orrin.Engine.Stages;

/// <summary>
/// Shows one thing by itself: a widget, a window with sample data, a model or a whole scene. All classes that derive from this one are
/// found automatically. A stage is in the folder of the feature that it shows, or in a folder below it.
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

    /// <summary>Fills the empty current world.</summary>
    public abstract void Build();

    /// <summary>Destroys all nodes of a world, so that none is left in the next stage.</summary>
    public static void Close(World world)
    {
        world.Quit();
        foreach (var node in world.TopNodes)
            node.DestroyNow();
        world.FreeDestroyed();
    }
}
