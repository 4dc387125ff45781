using Orrin.Engine.Storage;

namespace Orrin.Engine.Windows;

/// <summary>A listener that is stored with a button. It calls a method of the target's components.</summary>
[StoredRecord]
public sealed class StoredCall
{
    public Node? Target { get; set; }

    public string Method { get; set; } = "";
}
