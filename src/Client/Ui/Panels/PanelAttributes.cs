namespace Orrin.Client.Ui;

/// <summary>
/// Names the layout of a class: a window, or a node in one, such as "KeysPanel/KeyItem". Only needed if no file in content/Windows has the
/// same name as the class. The compiler checks the names of nodes in the class against it.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class LayoutAttribute(string path) : Attribute
{
    public string Path { get; } = path;
}

/// <summary>Marks parameters and fields that contain names of nodes, so that the compiler can check them against the layout.</summary>
[AttributeUsage(AttributeTargets.Parameter | AttributeTargets.Field)]
public sealed class NodeNameAttribute(Type? component = null) : Attribute
{
    /// <summary>The component that the node must have.</summary>
    public Type? Component { get; } = component;
}

/// <summary>
/// Marks a method that gives a window its data. Code that opens the window must call such a method or be inside it. The compiler checks
/// this for CreatePanel.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class OpenWithAttribute : Attribute;
