namespace Orrin.LocalServer.World;

/// <summary>
/// The name that a class had when its <see cref="Notes"/> were first saved. With this, a renamed class keeps its saved data, and so do the
/// classes in it.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
internal sealed class SavedAsAttribute(string name) : Attribute
{
    public string Name => name;
}
