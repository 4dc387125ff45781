using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.LocalServer.World;

/// <summary>An item in a slot of a container.</summary>
public sealed class Item : Replica
{
    internal Item(Descriptions descriptions) : base(descriptions, EmObjectFlag.EM_FLAG_VIEW_OBJECT)
    {
    }

    public override ObjectID Id => new((uint)(Container?.View ?? 0), (uint)Slot);

    /// <summary>The container that holds the item; null once it has been removed.</summary>
    public Container? Container { get; internal set; }

    public int Slot { get; internal set; }

    internal override bool IsShown => Container is { IsShown: true };

    internal override void Broadcast(byte[] message) => Container?.Broadcast(message);

    private protected override void OnChanged(string name) => Container?.MarkAsChanged();
}
