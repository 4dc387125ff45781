namespace Orrin.Client.Features.Character;

/// <summary>Where things wait that didn't fit into the bag.</summary>
public sealed class TempPackageDataView() : BagView(DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX)
{
    /// <summary>How many items may wait here.</summary>
    public int numItemsMax => TemplateManager.GetTemplateData<TempBagData>()?.GetAll().FirstOrDefault()?.numMax ?? 999;

    /// <summary>Whether both bags together have room for so many items.</summary>
    public bool isExistFreeItems(int num_free)
        => Instance.Get<PackageDataView>()!.packageViewProp.FreePackBoxCount + numItemsMax - mPackItems.Count >= num_free;

    /// <summary>The items whose <see cref="ItemInfo.iItemType"/> it is, by their unique ids.</summary>
    public DictionaryEx<string, PackDataViewBaseItem> GetSubCertainKindOfItems(int type)
        => ByUniqueId(mPackItems.Values.Where(item => item.itemInfo!.iItemType == type));
}
