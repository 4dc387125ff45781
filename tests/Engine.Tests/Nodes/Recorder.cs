namespace Orrin.Engine.Tests.Nodes;

/// <summary>Writes down its hooks and does what a test asks of it inside them.</summary>
public sealed class Recorder : Component
{
    public static List<string> Log { get; } = [];

    public string Label { get; set; } = "";

    public Node? Friend { get; set; }

    public List<Node> Friends { get; set; } = [];

    public Action<Recorder, string>? Reaction { get; set; }

    public void Ping(object? argument) => Note("ping " + argument);

    protected override void OnCreated() => Note("created");

    protected override void OnEnabled() => Note("enabled");

    protected override void OnFirstFrame() => Note("first");

    protected override void OnFixedStep() => Note("step");

    protected override void OnFrame() => Note("frame");

    protected override void OnLateFrame() => Note("late");

    protected override void OnDisabled() => Note("disabled");

    protected override void OnDestroyed() => Note("destroyed");

    private void Note(string what)
    {
        Log.Add($"{Node.Name}{Label} {what}");
        Reaction?.Invoke(this, what);
    }
}
