namespace Orrin.Client.Features.Character;

/// <summary>The temporary bag, for items that don't fit into the bag and for prizes.</summary>
public sealed class TempPackageDataView() : BagView(DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX)
{
    public int numItemsMax => TemplateManager.GetTemplateData<TempBagData>()?.GetAll().FirstOrDefault()?.numMax ?? 999;

    /// <summary>Whether both bags together have this many free slots.</summary>
    public bool isExistFreeItems(int num_free)
        => Instance.Get<PackageDataView>()!.packageViewProp.FreePackBoxCount + numItemsMax - mPackItems.Count >= num_free;

    /// <summary>The items of an <see cref="ItemInfo.iItemType"/> by their unique ids.</summary>
    public DictionaryEx<string, PackDataViewBaseItem> GetSubCertainKindOfItems(int type)
        => ByUniqueId(mPackItems.Values.Where(item => item.itemInfo!.iItemType == type));
}
