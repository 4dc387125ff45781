/*
 * Keeps a local copy of the mounts in the MOUNT container, one item per slot. The add, remove and
 * property callbacks update the dictionary first and raise Changed last, so a listener sees the
 * new state. Creating or deleting the view empties the dictionary without raising Changed.
 */
using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features;

/// <summary>The player's mounts.</summary>
public sealed class MountDataView() : DataViewListener(DataViewRecordNameDefine.MOUNT)
{
    /// <summary>The mounts by their slots in the container.</summary>
    public readonly SortedDictionary<int, MountDataViewObjectItem> mountDataViewObjectItems = [];

    /// <summary>Raised when a mount is added, changed or removed.</summary>
    public Listeners<MountDataView> Changed { get; } = new();

    /// <summary>
    /// The list is a new one in slot order, but its items are the live ones, which later property
    /// changes update in place.
    /// </summary>
    public List<MountDataViewObjectItem> GetRemoteMountList() => [.. mountDataViewObjectItems.Values];

    /// <summary>The mount that the player uses, or null.</summary>
    public MountDataViewObjectItem? GetActiveRemoteMount() => mountDataViewObjectItems.Values.FirstOrDefault(mount => mount.actived);

    public override void on_create_view(IGameView view) => mountDataViewObjectItems.Clear();

    public override void on_delete_view() => mountDataViewObjectItems.Clear();

    public override void on_view_addObject(IGameObject obj, int index)
    {
        var mount = new MountDataViewObjectItem { index = index };
        Read(mount, obj);
        // An item that was already in this slot is replaced, so a reference to the old one no
        // longer gets updates.
        mountDataViewObjectItems[index] = mount;
        Changed.Raise(this);
    }

    public override void on_view_removeObject(IGameObject obj, int index)
    {
        mountDataViewObjectItems.Remove(index);
        Changed.Raise(this);
    }

    protected override void on_view_object_prop_changed(IGameObject obj, int index, string strName)
    {
        // A change for a slot without a mount is ignored, and Changed isn't raised.
        if (!mountDataViewObjectItems.TryGetValue(index, out MountDataViewObjectItem? mount))
            return;
        // Reads all properties again, whichever one strName names, so one event brings the whole
        // item up to date.
        Read(mount, obj);
        Changed.Raise(this);
    }

    /// <summary>
    /// Fills an existing item and leaves its index alone, which is set when the item is created.
    /// </summary>
    private static void Read(MountDataViewObjectItem mount, IGameObject obj)
    {
        mount.mountId = obj.Text("Config");
        mount.script = obj.Text("Script");
        mount.mountActived = obj.Int("RideActived");
        mount.level = obj.Int("RideLevel");
        mount.stepLevel = obj.Int("RideStep");
        mount.upgradeFeeding = obj.Int("UpgradeFeeding");
        mount.rideStar = obj.Int("RideStar");
    }
}

/// <summary>A mount of a player.</summary>
public sealed class MountDataViewObjectItem
{
    public string mountId = "";
    public string script = "";

    /// <summary>1 for the mount in use.</summary>
    public int mountActived;
    public int index;
    public int level;
    public int stepLevel;

    /// <summary>How much feeding the next star takes.</summary>
    public int upgradeFeeding;
    public int rideStar;

    public bool actived => mountActived == 1;
}
