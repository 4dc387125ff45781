/*
 * Gives the node tests a visible trace of hook calls, since each hook passes its name through
 * Record to one static list.
 */
namespace Orrin.Engine.Tests.Nodes;

/// <summary>Records the calls of its hooks, and can run an action of a test in them.</summary>
public sealed class Recorder : Component
{
    /// <summary>
    /// Shared by all recorders and kept between tests, so tests clear it before they compare.
    /// </summary>
    public static List<string> Log { get; } = [];

    public string Label { get; set; } = "";

    public Node? Friend { get; set; }

    public List<Node> Friends { get; set; } = [];

    public Action<Recorder, string>? Reaction { get; set; }

    /// <summary>
    /// Called by name through Node.Send.
    /// </summary>
    public void Ping(object? argument) => Record("ping " + argument);

    protected override void OnCreated() => Record("created");

    protected override void OnEnabled() => Record("enabled");

    protected override void OnFirstFrame() => Record("first");

    protected override void OnFixedStep() => Record("step");

    protected override void OnFrame() => Record("frame");

    protected override void OnLateFrame() => Record("late");

    protected override void OnDisabled() => Record("disabled");

    protected override void OnDestroyed() => Record("destroyed");

    private void Record(string hook)
    {
        // Logged before the reaction, so the line exists even if the reaction throws or destroys
        // the node.
        Log.Add($"{Node.Name}{Label} {hook}");
        Reaction?.Invoke(this, hook);
    }
}
