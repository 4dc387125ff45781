/*
 * Keeps a copy of each object in the player's mount container, keyed by its place there, and
 * redraws the mount window when the copies change. The base class passes on the container's
 * events: creating or deleting the container empties the dictionary, and a new object becomes a
 * new item. A changed property makes Read copy the whole set of properties again, into the item
 * that is already stored.
 */
using System.Linq;
using Orrin.Client.Features.Growth;
using Orrin.Client.MainView;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Framework.Objects;

namespace Orrin.Client.Records;

/// <summary>The player's mounts.</summary>
public sealed class MountDataView() : DataViewListener(DataViewRecordNameDefine.MOUNT)
{
    /// <summary>The mounts by their places in the container.</summary>
    public readonly SortedDictionary<int, MountDataViewObjectItem> mountDataViewObjectItems = [];

    /// <summary>
    /// The list is a new one in ascending order of place, so mounts can come and go while a caller
    /// loops over it. The items in it are the stored ones and go on changing.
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
        // The indexer replaces an item that is still stored at this place, where Add would throw.
        mountDataViewObjectItems[index] = mount;
        RefreshWindow();
        UIManager.GetPanelScript<PlayerMainPanel>()?.CanShowRideBtn();
    }

    public override void on_view_removeObject(IGameObject obj, int index)
    {
        mountDataViewObjectItems.Remove(index);
        RefreshWindow();
    }

    protected override void on_view_object_prop_changed(IGameObject obj, int index, string strName)
    {
        // Only on_view_addObject creates items, so a change at a place without one is dropped.
        if (!mountDataViewObjectItems.TryGetValue(index, out MountDataViewObjectItem? mount))
            return;
        // Updates the stored item in place, so whoever holds it sees the new values. All
        // properties are read again, whichever one strName names.
        Read(mount, obj);
        RefreshWindow();
    }

    /// <summary>
    /// Leaves index alone, which the caller has set. A missing property overwrites the old value
    /// with 0 or an empty text.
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

    private static void RefreshWindow()
    {
        if (!UIManager.HasPanel<MountPanel>() || UIManager.GetPanelScript<MountPanel>() is not { } window)
            return;
        window.FreshPropPanel();
        window.CallShowMain();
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

    /// <summary>How far feeding has come towards the next level.</summary>
    public int upgradeFeeding;
    public int rideStar;

    public bool actived => mountActived == 1;
}
