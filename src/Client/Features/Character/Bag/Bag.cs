using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Character;

/// <summary>
/// The player's bags: look-ups, and how the server answers to what he does with them. Their changes are told by
/// <see cref="BagView.Changed"/>.
/// </summary>
public sealed class Bag : RoleFeature
{
    private const string ClearBtnUnClick = "ClearBtnUnClick";

    /// <summary>The seconds until the bag can be arranged again.</summary>
    public int clearBagCD;

    /// <summary>Tells that the server has arranged the bag.</summary>
    public Listeners<Bag> Arranged { get; } = new();

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    private static TempPackageDataView TempItems => Instance.Get<TempPackageDataView>()!;

    public override void OnEnter()
    {
        Mirror(Items);
        Mirror(TempItems);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CONTAINER, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_ARRANGE, _ => Arranged.Raise(this));
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CONTAINER, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM, OnUsed);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CONTAINER, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_PICKUP_TEMPORAR_BOX, OnMoved);
    }

    public override void OnLeave() => TimerManager.Destroy(ClearBtnUnClick);

    /// <summary>Uses some of a stack in the bag.</summary>
    public static void OnLogicUseItem(string uid, int num) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX,
        MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM, uid, num, DataViewRecordNameDefine.VIEWPORT_ITEM_BOX);

    /// <summary>Whether the auction takes an item of that colour.</summary>
    public static bool CheckTradable(string itemId, int color, bool isEquip) =>
        TemplateManager.GetTemplateData<AuctionItemData>()
            ?.HasTemplate($"{(isEquip ? EquipClientData.WithoutQuality(itemId) : itemId)}_{color}") == true;

    public PackageDataView GetPackageItemData() => Items;

    public TempPackageDataView GetTempPackageItemData() => TempItems;

    public PackDataViewBaseItem? GetItemByIndex(int index) => Items.GetPackItemByIndex(index);

    public PackDataViewBaseItem? GetTempBagItemByIndex(int index) => TempItems.GetPackItemByIndex(index);

    public PackDataViewBaseItem? GetItemByUID(string uid) => Items.GetPackItemByUID(uid);

    public int GetItemCountByItemId(string itemId) => Items.GetPackItemCountByItemId(itemId);

    /// <summary>The slot of the first such item, or -1.</summary>
    public int GetIndexByItemId(string itemid) => Items.GetListByItemId(itemid).FirstOrDefault()?.index ?? -1;

    /// <summary>The unique id of one such item, a bound one if there is any; null if there is none.</summary>
    public string? GetFirstUIDByItemId(string itemid) => Items.GetListByItemId(itemid).MaxBy(item => item.bLock)?.uniqueId;

    public DictionaryEx<string, PackDataViewBaseItem> GetCertainKindOfItems(ItemInfoType type) => Items.GetCertainKindOfItems(type);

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

    private static void OnUsed(MessageValues read)
    {
        bool hasWorked = read.Skip().Skip().Int() == 1;
        SystemText.ShowNoneSystemText(TextManager.GetUIString(hasWorked ? "ItemTipPanel_UseTip2" : "ItemTipPanel_UseTip3"), isSystem: true);
    }

    /// <summary>Things went from the temporary bag into the bag.</summary>
    private static void OnMoved(MessageValues read)
    {
        if (read.Int() != (int)MessageDefine.EmToolBoxResult.EM_TOOL_BOX_RESULT_SUCCEED)
            return;
        string moved = UtilTools.FormatWith(TextManager.GetUIString("TempKnapsackPanel_SuccessMoveTex"), read.Int());
        SystemPrompt.ShowMsgBox(TextManager.GetUIString("TempKnapsackPanel_NoMoveTitleText"), moved, PromptType.Style.OK);
    }
}
