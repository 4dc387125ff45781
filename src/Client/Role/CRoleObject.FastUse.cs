using Orrin.Client.App;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Records;
using Orrin.Framework.Values;

namespace Orrin.Client.Role;

/// <summary>
/// What in the bag could be used at once: better equipment, boxes, souls for a slot. And what happens when the bag is nearly full: weaker equipment
/// goes into the furnace.
/// </summary>
public partial class CRoleObject
{
    private const int SmeltedAtOnce = 6;

    private static readonly string[] UsedAtOnce = ["Item3050001", "Item_yunying_shizhuang_1"];

    /// <summary>Better equipment and the like may offer itself.</summary>
    public bool mbShowaFastUse;

    /// <summary>What the server was asked to smelt: it may take a while to vanish.</summary>
    private readonly HashSet<string> _smelted = [];

    /// <summary>Looks through the whole bag for things to use at once.</summary>
    public void OnResetFastUse()
    {
        Bag.ClearFastDic();
        bool hasOffers = false;
        foreach (PackDataViewBaseItem item in Bag.mPackItems.Values)
            hasOffers |= Propose(item);
        if (hasOffers)
            ShowOffers();
    }

    /// <summary>Proposes an item if it can be used at once.</summary>
    public void RefreshFastUse(PackDataViewBaseItem itemInfo)
    {
        if (Propose(itemInfo))
            ShowOffers();
    }

    /// <summary>Proposes a piece of equipment that is better than the worn one and than what was proposed before.</summary>
    public void CheckEquipBetter(PackDataViewBaseItem itemInfo)
    {
        if (itemInfo.itemInfo is not EquipItemInfo equip || mLevel < equip.iLimitLevel)
            return;
        int slot = UtilsProp.GetEquipPosition(equip.strEquipType);
        var rival = Bag.fastEquipDic.GetValueOrDefault(slot) ?? RoleEquipmentInfo.GetEquipDataByIndex(slot);
        if (rival is null || itemInfo.battleAbility > rival.battleAbility)
            Bag.fastEquipDic[slot] = itemInfo;
    }

    private static bool IsBox(PackDataViewBaseItem item) => item.itemInfo!.strScript == "BoxItem";

    private void OnFastUseCallBack(int updataType, string obj_index, string name)
    {
        var type = (UpdataType)updataType;
        if (type is UpdataType.ADD or UpdataType.REMOVE or UpdataType.PROPERTY)
            ShowHowFull();
        if (obj_index.Length == 0 || Bag.GetPackItemByIndex(UtilTools.IntParse(obj_index)) is not { } item)
            return;
        if (type switch
        {
            UpdataType.ADD => Propose(item),
            UpdataType.REMOVE_BEFORE => Withdraw(item),
            UpdataType.CHANAGE => IsBox(item),
            _ => false,
        })
            ShowOffers();
    }

    private void ShowHowFull()
    {
        if (UIManager.GetPanelScript<PlayerMainPanel>() is not { } window)
            return;
        bool isNearlyFull = Bag.packageViewProp.FreePackBoxCount <= GameConfigManager.GetIntVal("EmptyBoxNum");
        window.bagTip.Active = isNearlyFull;
        if (isNearlyFull)
            AutoForge();
    }

    private void ShowOffers()
    {
        if (!mbShowaFastUse)
            return;
        if (UIManager.HasPanel<FastUsePanel>())
            UIManager.GetPanelScript<FastUsePanel>()!.RefreshPackInfoDic();
        else
            UIManager.CreatePanel<FastUsePanel>();
    }

    /// <summary>False for things that nobody uses at once.</summary>
    private bool Propose(PackDataViewBaseItem item)
    {
        ItemInfo info = item.itemInfo!;
        if (info.IsEquip)
        {
            if (Instance.Get<RoleEquipDataView>()!.View is null)
                return false;
            CheckEquipBetter(item);
            return true;
        }

        bool isUsedAtOnce = UsedAtOnce.Contains(info.strID);
        if (isUsedAtOnce)
            Bag.mustUstItems.Add(item);

        if (IsBox(item))
            Bag.fastPackItems.Add(item);
        else if (info is EnchantingInfo { strSoulType: 0 } soul && CheckFuncActivity(FuncType.Enchant, false))
            ProposeSoul(item, UtilsProp.GetEquipPosition(soul.strEquipType));
        else
            return isUsedAtOnce;
        return true;
    }

    /// <summary>A soul fits where something strong enough is worn that has none.</summary>
    private static void ProposeSoul(PackDataViewBaseItem soul, int slot)
    {
        if (RoleEquipmentInfo.GetEnchantingIdByIndex(slot).Length == 0 && RoleEquipmentInfo.GetEquipDataByIndex(slot) is not null
            && TemplateManager.GetTemplateData<SoulPosCfgData>()?.Find(slot) is { } row && RoleEquipmentInfo.GetEquipBoxLvByIndex(slot) >= row.NeedStrLvl)
            Bag.fastEnchantDic[slot] = soul;
    }

    /// <summary>The item leaves the bag. The next best equipment takes its place. False when it wasn't proposed.</summary>
    private bool Withdraw(PackDataViewBaseItem item)
    {
        if (Bag.fastPackItems.Remove(item) | Bag.mustUstItems.Remove(item) | Remove(Bag.fastEnchantDic, item))
            return true;
        if (!Remove(Bag.fastEquipDic, item))
            return false;
        foreach (PackDataViewBaseItem other in GetCertainKindOfItems(ItemInfoType.Equip).Values.Where(other => other != item))
            CheckEquipBetter(other);
        return true;
    }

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
            .. from item in GetCertainKindOfItems(ItemInfoType.Equip).Values
               let equip = (EquipItemInfo)item.itemInfo!
               where equip.iColorLevel <= quality && !_smelted.Contains(item.uniqueId)
               let worn = RoleEquipmentInfo.GetEquipDataByIndex(UtilsProp.GetEquipPosition(equip.strEquipType))
               where worn is not null && worn.battleAbility >= item.battleAbility
               select item.uniqueId,
        ];
        foreach (string[] some in weak.Reverse().Chunk(SmeltedAtOnce))
        {
            var ids = new ValueList();
            foreach (string id in some)
                ids.AddString(id);
            if (GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_SMELT, 1, ids))
                _smelted.UnionWith(some);
        }
    }
}
