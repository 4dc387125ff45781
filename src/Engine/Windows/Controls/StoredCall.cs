using Orrin.Engine.Storage;

namespace Orrin.Engine.Windows;

/// <summary>A listener that is stored with a button: a method of the components of a node.</summary>
[StoredRecord]
public sealed class StoredCall
{
    public Node? Target { get; set; }

    public string Method { get; set; } = "";
}
