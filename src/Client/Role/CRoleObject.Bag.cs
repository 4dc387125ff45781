using Orrin.Client.Features.Character;
using Orrin.Client.Scene;
using Orrin.Framework.Events;

namespace Orrin.Client.Role;

/// <summary>The player's bags: who hears of their changes, and look-ups.</summary>
public partial class CRoleObject
{
    private const string ClearBtnUnClick = "ClearBtnUnClick";

    private readonly LiveList<PackDataUpdataCallBack> packDataUpdataCallBack = new();
    private readonly LiveList<TempPackDataUpdataCallBack> tempPackDataUpdataCallBack = new();

    /// <inheritdoc cref="BagView.PackDataUpdataCallBack"/>
    public delegate void PackDataUpdataCallBack(int updataType, string obj_index, string name);

    /// <inheritdoc cref="BagView.PackDataUpdataCallBack"/>
    public delegate void TempPackDataUpdataCallBack(int updataType, string obj_index, string name);

    /// <summary>The seconds until the bag can be arranged again.</summary>
    public int clearBagCD;

    private static PackageDataView Bag => Instance.Get<PackageDataView>()!;

    private static TempPackageDataView TempBag => Instance.Get<TempPackageDataView>()!;

    public PackageDataView GetPackageItemData() => Bag;

    public TempPackageDataView GetTempPackageItemData() => TempBag;

    public void AddPackDataUpdataCallBack(PackDataUpdataCallBack callBack) => packDataUpdataCallBack.Add(callBack);

    public void RemovePackDataUpdataCallBack(PackDataUpdataCallBack callBack) => packDataUpdataCallBack.Remove(callBack);

    public void AddTempPackDataUpdataCallBack(TempPackDataUpdataCallBack callBack) => tempPackDataUpdataCallBack.Add(callBack);

    public void RemovetempPackDataUpdataCallBack(TempPackDataUpdataCallBack callBack) => tempPackDataUpdataCallBack.Remove(callBack);

    public PackDataViewBaseItem? GetItemByIndex(int index) => Bag.GetPackItemByIndex(index);

    public PackDataViewBaseItem? GetTempBagItemByIndex(int index) => TempBag.GetPackItemByIndex(index);

    public PackDataViewBaseItem? GetItemByUID(string uid) => Bag.GetPackItemByUID(uid);

    public int GetItemCountByItemId(string itemId) => Bag.GetPackItemCountByItemId(itemId);

    /// <summary>The slot of the first such item, or -1.</summary>
    public int GetIndexByItemId(string itemid) => Bag.GetListByItemId(itemid).FirstOrDefault()?.index ?? -1;

    /// <summary>The unique id of one such item, a bound one if there is any; null if there is none.</summary>
    public string? GetFirstUIDByItemId(string itemid) => Bag.GetListByItemId(itemid).MaxBy(item => item.bLock)?.uniqueId;

    public DictionaryEx<string, PackDataViewBaseItem> GetCertainKindOfItems(ItemInfoType type) => Bag.GetCertainKindOfItems(type);

    public int GetCountOfKindItems(ItemInfoType type) => GetCertainKindOfItems(type).Count;

    /// <summary>The tab of the bag in which an item lies: 1 equipment, 2 materials, 3 all else.</summary>
    public int GetPackItemTab(ItemInfo itemInfo) => itemInfo.itemType is 1 or 2 ? itemInfo.itemType : 3;

    /// <summary>Whether the auction takes the item.</summary>
    public bool CheckTradable(PackDataViewBaseItem item) =>
        !item.bLock && item.itemInfo is { } info && CheckTradable(info.strID, info.iColorLevel, info.IsEquip);

    /// <summary>Keeps the button that arranges the bag shut for a while.</summary>
    /// <param name="handler">Hears the seconds that are left.</param>
    /// <param name="clearCD">How long; 0 goes on with what is left.</param>
    public void StartClearBagTimer(TimerManagerCountHandler handler, int clearCD)
    {
        TimerManager.Destroy(ClearBtnUnClick);
        int duration = clearCD != 0 ? clearCD : clearBagCD;
        if (duration == 0)
            return;
        TimerManager.AddTimerCount(ClearBtnUnClick, duration, (count, args) =>
        {
            clearBagCD = count;
            handler(count, args);
        });
    }

    private void InitPackage()
    {
        bool isOrdinary = GameSceneManager.GetSceneMode() == SceneMode.Normal;
        mbShowaFastUse = isOrdinary;
        Bag.RegistPackageDataViewCallBack(OnPackDataUpdataCallBack);
        AddPackDataUpdataCallBack(OnFastUseCallBack);
        if (!isOrdinary)
            HidePanel(nameof(FastUsePanel));
    }

    private void InitTempPackage() => TempBag.RegistPackageDataViewCallBack(OnTempPackDataUpdataCallBack);

    private void ReleasePackage()
    {
        Bag.RegistPackageDataViewCallBack(Ignore);
        TempBag.RegistPackageDataViewCallBack(Ignore);

        static void Ignore(int updataType, string obj_index, string name)
        {
        }
    }

    private void OnPackDataUpdataCallBack(int updataType, string obj_index, string name) =>
        packDataUpdataCallBack.Tell((updataType, obj_index, name), static (listener, news) => listener(news.updataType, news.obj_index, news.name));

    private void OnTempPackDataUpdataCallBack(int updataType, string obj_index, string name) =>
        tempPackDataUpdataCallBack.Tell((updataType, obj_index, name), static (listener, news) => listener(news.updataType, news.obj_index, news.name));
}
