using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Character;

/// <summary>
/// Look-ups in the player's bags, and the server's answers to requests about them. <see cref="BagView.Changed"/> reports changes.
/// </summary>
public sealed class Bag : RoleFeature
{
    private const string ArrangeTimer = "ClearBtnUnClick";

    /// <summary>Seconds until the bag can be arranged again.</summary>
    public int clearBagCD;

    /// <summary>Raised when the server has arranged the bag.</summary>
    public Listeners<Bag> Arranged { get; } = new();

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    private static TempPackageDataView TempItems => Instance.Get<TempPackageDataView>()!;

    public override void OnEnter()
    {
        Mirror(Items);
        Mirror(TempItems);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_CONTAINER, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_ARRANGE,
            _ => Arranged.Raise(this));
        Handle(CallbackDefine.SERVER_CUSTOMMSG_CONTAINER, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM, OnItemUsed);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_CONTAINER, MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_PICKUP_TEMPORAR_BOX,
            OnItemsMoved);
    }

    public override void OnLeave() => TimerManager.Destroy(ArrangeTimer);

    /// <summary>Uses items of a stack in the bag.</summary>
    public static void OnLogicUseItem(string uid, int num) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX,
        MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM, uid, num, DataViewRecordNameDefine.VIEWPORT_ITEM_BOX);

    /// <summary>Whether the auction accepts an item of this quality.</summary>
    public static bool CheckTradable(string itemId, int color, bool isEquip) =>
        TemplateManager.GetTemplateData<AuctionItemData>()
            ?.HasTemplate($"{(isEquip ? EquipClientData.WithoutQuality(itemId) : itemId)}_{color}") == true;

    public PackageDataView GetPackageItemData() => Items;

    public TempPackageDataView GetTempPackageItemData() => TempItems;

    public PackDataViewBaseItem? GetItemByIndex(int index) => Items.GetPackItemByIndex(index);

    public PackDataViewBaseItem? GetTempBagItemByIndex(int index) => TempItems.GetPackItemByIndex(index);

    public PackDataViewBaseItem? GetItemByUID(string uid) => Items.GetPackItemByUID(uid);

    public int GetItemCountByItemId(string itemId) => Items.GetPackItemCountByItemId(itemId);

    /// <summary>The slot of the first stack of an item, or -1.</summary>
    public int GetIndexByItemId(string itemid) => Items.GetListByItemId(itemid).FirstOrDefault()?.index ?? -1;

    /// <summary>The unique id of a stack of an item, preferably a bound one; null if there is none.</summary>
    public string? GetFirstUIDByItemId(string itemid) => Items.GetListByItemId(itemid).MaxBy(item => item.bLock)?.uniqueId;

    public DictionaryEx<string, PackDataViewBaseItem> GetCertainKindOfItems(ItemInfoType type) => Items.GetCertainKindOfItems(type);

    public int GetCountOfKindItems(ItemInfoType type) => GetCertainKindOfItems(type).Count;

    /// <summary>The bag's tab for an item: 1 equipment, 2 gems, 3 all else.</summary>
    public int GetPackItemTab(ItemInfo itemInfo) => itemInfo.itemType is 1 or 2 ? itemInfo.itemType : 3;

    /// <summary>Whether the auction accepts the item.</summary>
    public bool CheckTradable(PackDataViewBaseItem item) =>
        !item.bLock && item.itemInfo is { } info && CheckTradable(info.strID, info.iColorLevel, info.IsEquip);

    /// <summary>Starts the cooldown of the button that arranges the bag.</summary>
    /// <param name="handler">Receives the remaining seconds.</param>
    /// <param name="clearCD">The duration in seconds; 0 continues the running cooldown.</param>
    public void StartClearBagTimer(TimerManagerCountHandler handler, int clearCD)
    {
        TimerManager.Destroy(ArrangeTimer);
        int duration = clearCD != 0 ? clearCD : clearBagCD;
        if (duration == 0)
            return;
        TimerManager.AddTimerCount(ArrangeTimer, duration, (count, args) =>
        {
            clearBagCD = count;
            handler(count, args);
        });
    }

    private static void OnItemUsed(MessageValues message)
    {
        bool succeeded = message.Skip().Skip().Int() == 1;
        SystemText.ShowNoneSystemText(TextManager.GetUIString(succeeded ? "ItemTipPanel_UseTip2" : "ItemTipPanel_UseTip3"), isSystem: true);
    }

    /// <summary>The answer to a request to move items from the temporary bag into the bag.</summary>
    private static void OnItemsMoved(MessageValues message)
    {
        if (message.Int() != (int)MessageDefine.EmToolBoxResult.EM_TOOL_BOX_RESULT_SUCCEED)
            return;
        string moved = UtilTools.FormatWith(TextManager.GetUIString("TempKnapsackPanel_SuccessMoveTex"), message.Int());
        SystemPrompt.ShowMsgBox(TextManager.GetUIString("TempKnapsackPanel_NoMoveTitleText"), moved, PromptType.Style.OK);
    }
}
