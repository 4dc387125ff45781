using Orrin.Client.App;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Character;

/// <summary>
/// What in the bag could be used at once: better equipment, boxes, souls for a slot. And what happens when the bag is nearly full: weaker
/// equipment goes into the furnace.
/// </summary>
public sealed class FastUse : RoleFeature
{
    /// <summary>Gifts that use themselves.</summary>
    internal static readonly string[] UsedAtOnce = ["Item3050001", "Item_yunying_shizhuang_1"];

    private const string Timer = nameof(FastUse);

    /// <summary>So many seconds after an offer that went unanswered it comes again.</summary>
    private const double BetweenOffers = 90;

    /// <summary>Who wants no offers for a while, such as a wheel that turns.</summary>
    private readonly HashSet<object> _hushedBy = [];
    private bool _isPlainScene;
    private int _level;

    /// <summary>Better equipment and the like may offer itself.</summary>
    public bool mbShowaFastUse => _isPlainScene && _hushedBy.Count == 0;

    /// <summary>What the player has put away until the game ends, by the things' own ids.</summary>
    private sealed class Declined
    {
        public HashSet<string> Ids { get; } = [];
    }

    /// <summary>What the server was asked to smelt: it may take a while to vanish.</summary>
    private readonly HashSet<string> _smelted = [];

    /// <summary>So few places are left in the bag that the player should know.</summary>
    public static bool IsBagNearlyFull =>
        Items.packageViewProp is { mCapactity: >= 0 } size && size.FreePackBoxCount <= GameConfigManager.GetIntVal("EmptyBoxNum");

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    public override void OnReady()
    {
        _isPlainScene = GameSceneManager.GetSceneMode() == SceneMode.Normal;
        Items.Changed.Add(this, OnFastUseCallBack);
        Instance.Get<RoleEquipDataView>()!.Changed.Add(this, DropOldOffers);
        Role.Get<Forge>().equipRecordData.Changed.Add(this, news => DropOldOffers(news.Key));
        Role.Get<Bag>().Arranged.Add(this, _ => OnResetFastUse());
        _level = Role.mLevel;
        Role.Changes(ObjPropDefine.PropLevel).Add(this, _ => ProposeWhatFits());
        if (!mbShowaFastUse)
            UIManager.HidePanel<FastUsePanel>();

        // The bag came before anybody listened; the main window shows the offers.
        ProposeAll();
    }

    /// <summary>No offers, until the same owner takes that back.</summary>
    public void Hush(object owner, bool isOn) => _ = isOn ? _hushedBy.Add(owner) : _hushedBy.Remove(owner);

    /// <summary>The player doesn't want to hear of a thing again.</summary>
    public static void Decline(PackDataViewBaseItem item) => Session.Get<Declined>().Ids.Add(item.uniqueId);

    /// <summary>Looks through the whole bag for things to use at once.</summary>
    public void OnResetFastUse()
    {
        if (ProposeAll())
            ShowOffers();
    }

    /// <summary>Whoever didn't answer may only have read slowly. Who doesn't want a thing declines it.</summary>
    internal static void OfferLater() =>
        TimerManager.AddTimer(Timer, BetweenOffers, static _ => ObjectManager.mRole?.Get<FastUse>().OnResetFastUse());

    /// <summary>Proposes an item if it can be used at once.</summary>
    public void RefreshFastUse(PackDataViewBaseItem itemInfo)
    {
        if (Propose(itemInfo))
            ShowOffers();
    }

    /// <summary>Proposes a piece of equipment that is better than the worn one and than what was proposed before.</summary>
    public void CheckEquipBetter(PackDataViewBaseItem itemInfo)
    {
        if (itemInfo.itemInfo is not EquipItemInfo equip || Role.mLevel < equip.iLimitLevel || IsDeclined(itemInfo)
            || !RoleEquipmentInfo.IsBetter(equip))
            return;
        int slot = UtilsProp.GetEquipPosition(equip.strEquipType);
        if (OfferFor(slot) is not { } rival || RoleEquipmentInfo.GainOf(equip) > RoleEquipmentInfo.GainOf(rival))
            Items.fastEquipDic[slot] = itemInfo;
    }

    /// <summary>With a new level the role may wear what it has only carried so far.</summary>
    private void ProposeWhatFits()
    {
        int before = _level;
        _level = Role.mLevel;
        foreach (PackDataViewBaseItem item in Items.GetCertainKindOfItems(ItemInfoType.Equip).Values)
        {
            if (item.itemInfo is EquipItemInfo equip && equip.iLimitLevel > before && equip.iLimitLevel <= _level)
                RefreshFastUse(item);
        }
    }

    private bool ProposeAll()
    {
        Items.ClearFastDic();
        bool hasOffers = false;
        foreach (PackDataViewBaseItem item in Items.mPackItems.Values)
            hasOffers |= Propose(item);
        return hasOffers;
    }

    private static bool IsDeclined(PackDataViewBaseItem item) => Session.Get<Declined>().Ids.Contains(item.uniqueId);

    private static bool IsBox(PackDataViewBaseItem item) => item.itemInfo!.strScript == "BoxItem";

    /// <summary>
    /// Opens the window of the offers, or tells it that they have changed. They don't cover the bag, which marks what is better itself.
    /// </summary>
    public void ShowOffers()
    {
        if (mbShowaFastUse && !UIManager.HasPanel<CharacterMainPanel>())
            UIManager.CreatePanel<FastUsePanel>(static offers => offers.RefreshPackInfoDic());
    }

    private void OnFastUseCallBack(BagNews news)
    {
        if (news.Type is UpdataType.ADD or UpdataType.REMOVE or UpdataType.PROPERTY && IsBagNearlyFull)
            AutoForge();
        if (Items.GetPackItemByIndex(news.Index) is not { } item)
            return;
        // More of something may be welcome.
        if (news.Type == UpdataType.CHANAGE)
            Session.Get<Declined>().Ids.Remove(item.uniqueId);
        if (news.Type switch
        {
            UpdataType.ADD => Propose(item),
            UpdataType.REMOVE_BEFORE => Withdraw(item),
            UpdataType.CHANAGE => IsBox(item) && (Items.fastPackItems.Contains(item) || Propose(item)),
            _ => false,
        })
            ShowOffers();
    }

    /// <summary>False for things that nobody uses at once.</summary>
    private bool Propose(PackDataViewBaseItem item)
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

        bool isUsedAtOnce = UsedAtOnce.Contains(info.strID);
        if (isUsedAtOnce)
            Items.mustUstItems.Add(item);

        if (IsBox(item))
            Items.fastPackItems.Add(item);
        else if (info is EnchantingInfo { strSoulType: 0 } soul && Role.Get<Functions>().CheckFuncActivity(FuncType.Enchant, false))
            ProposeSoul(item, UtilsProp.GetEquipPosition(soul.strEquipType));
        else
            return isUsedAtOnce;
        return true;
    }

    /// <summary>A soul fits where something strong enough is worn that has none.</summary>
    private static void ProposeSoul(PackDataViewBaseItem soul, int slot)
    {
        if (RoleEquipmentInfo.GetEnchantingIdByIndex(slot).Length == 0 && RoleEquipmentInfo.GetEquipDataByIndex(slot) is not null
            && TemplateManager.GetTemplateData<SoulPosCfgData>()?.Find(slot) is { } row
            && RoleEquipmentInfo.GetEquipBoxLvByIndex(slot) >= row.NeedStrLvl)
            Items.fastEnchantDic[slot] = soul;
    }

    /// <summary>The item leaves the bag. The next best equipment takes its place. False when it wasn't proposed.</summary>
    private bool Withdraw(PackDataViewBaseItem item)
    {
        if (Items.fastPackItems.Remove(item) | Items.mustUstItems.Remove(item) | Remove(Items.fastEnchantDic, item))
            return true;
        if (!Remove(Items.fastEquipDic, item))
            return false;
        foreach (PackDataViewBaseItem other in Items.GetCertainKindOfItems(ItemInfoType.Equip).Values.Where(other => other != item))
            CheckEquipBetter(other);
        return true;
    }

    /// <summary>The player has seen to a slot himself: he may wear something better by now, or have let a soul in.</summary>
    private void DropOldOffers(int slot)
    {
        bool isOld = OfferFor(slot) is { } offer && !RoleEquipmentInfo.IsBetter(offer) && Items.fastEquipDic.Remove(slot);
        isOld |= RoleEquipmentInfo.GetEnchantingIdByIndex(slot).Length > 0 && Items.fastEnchantDic.Remove(slot);
        if (isOld && UIManager.HasPanel<FastUsePanel>())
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

    /// <summary>Smelts equipment up to the colour that the player has chosen, unless it is better than what he wears.</summary>
    private void AutoForge()
    {
        int quality = Config.GetForgeQuality();
        string[] weak =
        [
            .. from item in Items.GetCertainKindOfItems(ItemInfoType.Equip).Values
               let equip = (EquipItemInfo)item.itemInfo!
               where equip.iColorLevel <= quality && !_smelted.Contains(item.uniqueId) && RoleEquipmentInfo.GainOf(equip) <= 0
               select item.uniqueId,
        ];
        foreach (string[] some in weak.Reverse().Chunk(ForgePanel.MaxCount))
        {
            if (Forge.OnLogicSmelt(some))
                _smelted.UnionWith(some);
        }
    }
}
