using Orrin.Engine.Storage;

namespace Orrin.Engine.Windows;

/// <summary>A listener that is defined in a layout: a method of the components of a node.</summary>
[StoredRecord]
public sealed class StoredCall
{
    public Node? Target { get; set; }

    public string Method { get; set; } = "";
}
