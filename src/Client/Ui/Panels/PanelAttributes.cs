namespace Orrin.Client.Ui;

/// <summary>
/// Where the nodes of a class are, if no file in content/Windows has its name: the window, or a node in it, as in "MailPanel/Row". The
/// compiler looks up there what the class asks for by name.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class LayoutAttribute(string path) : Attribute
{
    public string Path { get; } = path;
}

/// <summary>Marks names of nodes, so that the compiler looks them up in the layout: a parameter, or a field that lists them.</summary>
[AttributeUsage(AttributeTargets.Parameter | AttributeTargets.Field)]
public sealed class NodeNameAttribute(Type? component = null) : Attribute
{
    /// <summary>What must lie on the node.</summary>
    public Type? Component { get; } = component;
}

/// <summary>
/// Marks what a window can't do without: who opens it must call this method, or let it open the window if it is static. The
/// compiler refuses all other ways.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class OpenWithAttribute : Attribute;
