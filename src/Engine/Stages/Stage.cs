namespace Orrin.Engine.Stages;

/// <summary>
/// A place to see one thing work: a widget, a window with sample data, a model, a whole scene. Every class below this one is found by
/// itself; it lives beside the feature that it shows and is named after it.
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

    /// <summary>What was written behind its name, for stages that can show several things.</summary>
    public string Words { get; internal set; } = "";

    /// <summary>Fills the empty current world.</summary>
    public abstract void Build();

    /// <summary>Ends a world with all that is in it, so that nothing of it reaches the next stage.</summary>
    public static void Leave(World world)
    {
        world.Quit();
        foreach (var node in world.TopNodes)
            node.DestroyNow();
        world.FreeDestroyed();
    }
}
