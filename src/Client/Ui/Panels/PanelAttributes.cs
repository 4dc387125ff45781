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

/// <summary>Marks parameters and fields that contain names of nodes. The compiler checks constant names against the layout.</summary>
[AttributeUsage(AttributeTargets.Parameter | AttributeTargets.Field)]
public sealed class NodeNameAttribute(Type? component = null) : Attribute
{
    /// <summary>The component that the node must have.</summary>
    public Type? Component { get; } = component;
}

/// <summary>
/// Marks the method that gives a window its data. If the method isn't static, all code that opens the window must call it. If it is static,
/// only the method itself may open the window. The compiler checks this for CreatePanel.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class OpenWithAttribute : Attribute;
