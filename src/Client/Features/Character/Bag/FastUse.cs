using Orrin.Client.App;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Character;

/// <summary>
/// Offers items in the bag for immediate use: better equipment, boxes, souls for a slot. Smelts weak equipment if the bag is nearly full.
/// </summary>
public sealed class FastUse : RoleFeature
{
    /// <summary>Gifts that are used automatically.</summary>
    internal static readonly string[] AutoUsedGifts = ["Item3050001", "Item_yunying_shizhuang_1"];

    private const string Timer = nameof(FastUse);

    /// <summary>An unanswered offer appears again after this time.</summary>
    private const double RepeatSeconds = 90;

    /// <summary>Owners that suppress offers for now, such as a spinning wheel.</summary>
    private readonly HashSet<object> _suppressors = [];
    private bool _isNormalScene;
    private int _level;

    public bool mbShowaFastUse => _isNormalScene && _suppressors.Count == 0;

    /// <summary>Unique ids of declined items, which aren't offered.</summary>
    private sealed class Declined
    {
        public HashSet<string> Ids { get; } = [];
    }

    /// <summary>Items that the server was asked to smelt. They stay in the bag for a moment.</summary>
    private readonly HashSet<string> _smeltRequests = [];

    public static bool IsBagNearlyFull =>
        Items.packageViewProp is { mCapactity: >= 0 } size && size.FreePackBoxCount <= GameConfigManager.GetIntVal("EmptyBoxNum");

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    public override void OnReady()
    {
        _isNormalScene = GameSceneManager.GetSceneMode() == SceneMode.Normal;
        Items.Changed.Add(this, OnFastUseCallBack);
        Instance.Get<RoleEquipDataView>()!.Changed.Add(this, RemoveStaleOffers);
        Role.Get<Forge>().equipRecordData.Changed.Add(this, news => RemoveStaleOffers(news.Key));
        Role.Get<Bag>().Arranged.Add(this, _ => OnResetFastUse());
        _level = Role.mLevel;
        Role.Changes(ObjPropDefine.PropLevel).Add(this, _ => OfferNewlyWearable());
        if (!mbShowaFastUse)
            UIManager.HidePanel<FastUsePanel>();

        // The bag was filled before this feature listened. The main window shows the offers.
        AddAllOffers();
    }

    /// <summary>Suppresses offers until the same owner allows them again.</summary>
    public void SuppressOffers(object owner, bool isSuppressed) => _ = isSuppressed ? _suppressors.Add(owner) : _suppressors.Remove(owner);

    /// <summary>Stops offering this item in this session, unless it changes.</summary>
    public static void Decline(PackDataViewBaseItem item) => Session.Get<Declined>().Ids.Add(item.uniqueId);

    /// <summary>Searches the whole bag for items to offer.</summary>
    public void OnResetFastUse()
    {
        if (AddAllOffers())
            ShowOffers();
    }

    /// <summary>Shows unanswered offers again later, as the player may have missed them.</summary>
    internal static void RepeatOffersLater() =>
        TimerManager.AddTimer(Timer, RepeatSeconds, static _ => ObjectManager.mRole?.Get<FastUse>().OnResetFastUse());

    /// <summary>Offers an item if it can be used at once.</summary>
    public void RefreshFastUse(PackDataViewBaseItem itemInfo)
    {
        if (AddOffer(itemInfo))
            ShowOffers();
    }

    /// <summary>Offers a piece of equipment, but only if it is better than the worn one and than the one offered so far.</summary>
    public void CheckEquipBetter(PackDataViewBaseItem itemInfo)
    {
        if (itemInfo.itemInfo is not EquipItemInfo equip || Role.mLevel < equip.iLimitLevel || IsDeclined(itemInfo)
            || !RoleEquipmentInfo.IsBetter(equip))
            return;
        int slot = UtilsProp.GetEquipPosition(equip.strEquipType);
        if (OfferFor(slot) is not { } offered || RoleEquipmentInfo.GainOf(equip) > RoleEquipmentInfo.GainOf(offered))
            Items.fastEquipDic[slot] = itemInfo;
    }

    /// <summary>Offers equipment that the role's new level allows.</summary>
    private void OfferNewlyWearable()
    {
        int previousLevel = _level;
        _level = Role.mLevel;
        foreach (PackDataViewBaseItem item in Items.GetCertainKindOfItems(ItemInfoType.Equip).Values)
        {
            if (item.itemInfo is EquipItemInfo equip && equip.iLimitLevel > previousLevel && equip.iLimitLevel <= _level)
                RefreshFastUse(item);
        }
    }

    private bool AddAllOffers()
    {
        Items.ClearFastDic();
        bool hasOffers = false;
        foreach (PackDataViewBaseItem item in Items.mPackItems.Values)
            hasOffers |= AddOffer(item);
        return hasOffers;
    }

    private static bool IsDeclined(PackDataViewBaseItem item) => Session.Get<Declined>().Ids.Contains(item.uniqueId);

    private static bool IsBox(PackDataViewBaseItem item) => item.itemInfo!.strScript == "BoxItem";

    /// <summary>Opens or refreshes the window of the offers if they may appear, but not beside the character window.</summary>
    public void ShowOffers()
    {
        if (mbShowaFastUse && !UIManager.HasPanel<CharacterMainPanel>())
            UIManager.CreatePanel<FastUsePanel>(static offers => offers.RefreshPackInfoDic());
    }

    private void OnFastUseCallBack(BagChange news)
    {
        if (news.Type is UpdataType.ADD or UpdataType.REMOVE or UpdataType.PROPERTY && IsBagNearlyFull)
            AutoForge();
        if (Items.GetPackItemByIndex(news.Index) is not { } item)
            return;
        // The player may want the changed item, for example because there is more of it.
        if (news.Type == UpdataType.CHANAGE)
            Session.Get<Declined>().Ids.Remove(item.uniqueId);
        if (news.Type switch
        {
            UpdataType.ADD => AddOffer(item),
            UpdataType.REMOVE_BEFORE => RemoveOffer(item),
            UpdataType.CHANAGE => IsBox(item) && (Items.fastPackItems.Contains(item) || AddOffer(item)),
            _ => false,
        })
            ShowOffers();
    }

    /// <summary>Adds an item to the offers if it is for immediate use. Returns whether the offers may have changed.</summary>
    private bool AddOffer(PackDataViewBaseItem item)
    {
        ItemInfo info = item.itemInfo!;
        if (IsDeclined(item))
            return false;
        if (info.IsEquip)
        {
            if (Instance.Get<RoleEquipDataView>()!.View is null)
                return false;
            CheckEquipBetter(item);
            return true;
        }

        bool isUsedAtOnce = AutoUsedGifts.Contains(info.strID);
        if (isUsedAtOnce)
            Items.mustUstItems.Add(item);

        if (IsBox(item))
            Items.fastPackItems.Add(item);
        else if (info is EnchantingInfo { strSoulType: 0 } soul && Role.Get<Functions>().CheckFuncActivity(FuncType.Enchant, false))
            OfferSoul(item, UtilsProp.GetEquipPosition(soul.strEquipType));
        else
            return isUsedAtOnce;
        return true;
    }

    /// <summary>Offers a soul if the slot has equipment, is strengthened enough, and has no soul yet.</summary>
    private static void OfferSoul(PackDataViewBaseItem soul, int slot)
    {
        if (RoleEquipmentInfo.GetEnchantingIdByIndex(slot).Length == 0 && RoleEquipmentInfo.GetEquipDataByIndex(slot) is not null
            && TemplateManager.GetTemplateData<SoulPosCfgData>()?.Find(slot) is { } row
            && RoleEquipmentInfo.GetEquipBoxLvByIndex(slot) >= row.NeedStrLvl)
            Items.fastEnchantDic[slot] = soul;
    }

    /// <summary>
    /// Removes the offer of an item that leaves the bag; the next best equipment replaces it. False if the item wasn't offered.
    /// </summary>
    private bool RemoveOffer(PackDataViewBaseItem item)
    {
        if (Items.fastPackItems.Remove(item) | Items.mustUstItems.Remove(item) | Remove(Items.fastEnchantDic, item))
            return true;
        if (!Remove(Items.fastEquipDic, item))
            return false;
        foreach (PackDataViewBaseItem other in Items.GetCertainKindOfItems(ItemInfoType.Equip).Values.Where(other => other != item))
            CheckEquipBetter(other);
        return true;
    }

    /// <summary>Removes offers of equipment that is no longer better than the worn one, and of souls for a slot that has one.</summary>
    private void RemoveStaleOffers(int slot)
    {
        bool isStale = OfferFor(slot) is { } offer && !RoleEquipmentInfo.IsBetter(offer) && Items.fastEquipDic.Remove(slot);
        isStale |= RoleEquipmentInfo.GetEnchantingIdByIndex(slot).Length > 0 && Items.fastEnchantDic.Remove(slot);
        if (isStale && UIManager.HasPanel<FastUsePanel>())
            ShowOffers();
    }

    private static EquipItemInfo? OfferFor(int slot) => Items.fastEquipDic.GetValueOrDefault(slot)?.itemInfo as EquipItemInfo;

    private static bool Remove(Dictionary<int, PackDataViewBaseItem> offers, PackDataViewBaseItem item)
    {
        foreach (var (slot, offered) in offers)
        {
            if (offered == item)
                return offers.Remove(slot);
        }
        return false;
    }

    /// <summary>Smelts equipment up to the quality that the player has chosen, unless it is better than the worn piece.</summary>
    private void AutoForge()
    {
        int quality = Config.GetForgeQuality();
        string[] weak =
        [
            .. from item in Items.GetCertainKindOfItems(ItemInfoType.Equip).Values
               let equip = (EquipItemInfo)item.itemInfo!
               where equip.iColorLevel <= quality && !_smeltRequests.Contains(item.uniqueId) && RoleEquipmentInfo.GainOf(equip) <= 0
               select item.uniqueId,
        ];
        foreach (string[] batch in weak.Reverse().Chunk(ForgePanel.MaxCount))
        {
            if (Forge.OnLogicSmelt(batch))
                _smeltRequests.UnionWith(batch);
        }
    }
}
