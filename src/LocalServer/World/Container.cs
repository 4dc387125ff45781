using Orrin.Framework.Objects;
using Orrin.Framework.Values;
using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.World;

/// <summary>A set of numbered slots of a player, such as the bag or the worn equipment. Clients call it a view.</summary>
public sealed class Container : Replica
{
    private readonly Player _owner;
    private readonly SortedDictionary<int, Item> _items = [];

    internal Container(Player owner, int view, int capacity)
        : base(owner.Descriptions, EmObjectFlag.EM_FLAG_VIEW)
    {
        _owner = owner;
        View = view;
        Capacity = capacity;
    }

    public override ObjectID Id => new(0, (uint)View);

    public int View { get; }

    public int Capacity { get; }

    public IReadOnlyCollection<Item> Items => _items.Values;

    /// <summary>The item in the slot, or null.</summary>
    public Item? this[int slot] => _items.GetValueOrDefault(slot);

    /// <summary>The first free slot, counted from 1; 0 when the container is full.</summary>
    public int FreeSlot()
    {
        int slot = 1;
        while (_items.ContainsKey(slot))
            slot++;
        return slot <= Capacity ? slot : 0;
    }

    /// <summary>Puts a new item into a slot and removes what was there.</summary>
    public Item Put(int slot, params ReadOnlySpan<(string Property, object Value)> properties)
    {
        var item = new Item(Descriptions);
        foreach ((string property, object value) in properties)
            item.Set(property, value);
        Remove(slot);
        Insert(item, slot);
        return item;
    }

    /// <summary>
    /// Moves an item to a slot of this or another container of the player. An item that is there already comes back in exchange.
    /// </summary>
    public void Move(int slot, Container target, int targetSlot)
    {
        if (!_items.TryGetValue(slot, out Item? moved) || moved == target[targetSlot])
            return;

        Item? displaced = target[targetSlot];
        Remove(slot);
        target.Remove(targetSlot);
        target.Insert(moved, targetSlot);
        if (displaced is not null)
            Insert(displaced, slot);
    }

    public void Remove(int slot)
    {
        if (!_items.Remove(slot, out Item? item))
            return;
        item.Container = null;
        MarkAsChanged();
        if (IsShown)
            Broadcast(ServerMessages.ItemRemoved(this, slot));
    }

    public void Clear()
    {
        foreach (int slot in (int[])[.. _items.Keys])
            Remove(slot);
    }

    internal override bool IsShown => _owner is { IsOnline: true, IsShown: true };

    internal override void Broadcast(byte[] message) => _owner.SendToClient(message);

    /// <summary>Marks the player as changed, so that the role is saved.</summary>
    internal void MarkAsChanged() => _owner.HasChanged = true;

    private protected override void OnChanged(string name) => MarkAsChanged();

    /// <summary>Sends the container with all its items.</summary>
    internal void SendAll()
    {
        Broadcast(ServerMessages.ContainerCreated(this));
        foreach (Item item in Items)
            SendItem(item);
    }

    private void Insert(Item item, int slot)
    {
        _items.Add(slot, item);
        item.Container = this;
        item.Slot = slot;
        MarkAsChanged();
        if (IsShown)
            SendItem(item);
    }

    private void SendItem(Item item)
    {
        Broadcast(ServerMessages.ItemAdded(this, item));
        item.SendRecords();
    }
}
