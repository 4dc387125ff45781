using Orrin.Engine.Storage;

namespace Orrin.Engine.Windows;

/// <summary>A listener that a layout names: a method of the components of a node.</summary>
[StoredRecord]
public sealed class StoredCall
{
    public Node? Target { get; set; }

    public string Method { get; set; } = "";
}
