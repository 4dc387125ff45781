using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Nations;
using Orrin.Client.Features.Shop;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Fashion;

/// <summary>What the player can do with the fashion or skin that he has chosen: wear it, take it off, or get it.</summary>
[Layout("FashionPanel/Root/Right/DetailPart")]
public sealed class FashionDetail : SubPanelLogic
{
    private const string FASHIONTIMEDOWN = "FashionTimeDown";
    private const int CoolTime = 1;

    [NodeName]
    private static readonly string[] s_buttons =
        ["Button/FuncBtn", "Button/EquipBtn", "Button/UnLockBtn", "Button/QuickBuyBtn", "Button/RenewalBtn"];

    private FashionPanel _window = null!;
    private FashionInfo? _entry;
    private Action? _act;

    /// <summary>The player looks at what it costs to borrow the fashion, not to own it.</summary>
    private bool _borrows;

    private static CRoleObject Role => ObjectManager.mRole!;

    public void Init(FashionPanel window)
    {
        _window = window;
        Init();
    }

    /// <summary>Shows an entry, and first what it costs for good; null hides everything.</summary>
    public void Show(FashionInfo? entry)
    {
        _entry = entry;
        _borrows = entry?.tpl is { UnlockItems.Length: 0, TUnlockItems.Length: > 0 };
        Need<Toggle>("FashionType/Fover").IsOn = !_borrows;
        Need<Toggle>("FashionType/Seven").IsOn = _borrows;
        RefreshBaseInfoPart();
    }

    /// <summary>Shows what is true now.</summary>
    public void RefreshBaseInfoPart()
    {
        TimerManager.Destroy(FASHIONTIMEDOWN);
        Node.Active = ObjectManager.mRole is not null && _entry?.GetTpl() is not null;
        if (!Node.Active)
            return;
        foreach (string button in s_buttons)
            Node.FindChild(button)!.Active = false;
        Need("Time").Active = Need("FashionType").Active = false;
        BindText(Need<Text>("Button/EquipBtn/Text"), _entry!.mountTpl is null ? "FashionPanel_PutOn" : "FashionPanel_Ride");
        if (_entry.mountTpl is { } skin)
            RefreshMountInfoPart(skin);
        else
            RefreshFashionInfoPart(_entry.tpl!);
    }

    /// <summary>The name without what stands in brackets.</summary>
    public static string GetSubItemName(string name) => name.Split('(', ')') is [var before, _, var after, ..] ? before + after : name;

    protected override void OnInit()
    {
        BindButton(Need<Button>("Button/FuncBtn"), () => _act?.Invoke(), coolTime: CoolTime);
        BindButton(Need<Button>("Button/EquipBtn"), OnClickEquipBtn, coolTime: CoolTime);
        BindButton(Need<Button>("Button/UnLockBtn"), OnClickGetBtn, coolTime: CoolTime);
        BindButton(Need<Button>("Button/QuickBuyBtn"), OnClickOneKeyBuy, coolTime: CoolTime);
        BindButton(Need<Button>("Button/RenewalBtn"), OnClickRenewalBtn, coolTime: CoolTime);
        BindToggle(Need<Toggle>("FashionType/Seven"), borrows =>
        {
            _borrows = borrows;
            RefreshBaseInfoPart();
        });
    }

    protected override void OnHide() => TimerManager.Destroy(FASHIONTIMEDOWN);

    private void RefreshFashionInfoPart(FashionMainTpl fashion)
    {
        if (Role.Get<Wardrobe>().fashionUnLockRecordData.GetFashionItem(fashion.ConfigID) is { } owned)
            ShowOwned(fashion, owned);
        else
            ShowLocked(fashion);
    }

    private void ShowOwned(FashionMainTpl fashion, FashionUnLockRecordItem owned)
    {
        Explain("", GainOf(fashion));
        if (Role.Get<Wardrobe>().IsWorn(fashion))
            Offer("FashionPanel_UnLoad", () => Wardrobe.OnLogicUnloadFashion(fashion.ConfigID));
        else
            Need("Button/EquipBtn").Active = true;

        if (owned.activeTime <= 0)
            return;
        Need("Time").Active = true;
        Need("Button/RenewalBtn").Active = fashion.TUnlockItems.Length > 0;
        long left = owned.buyTime + owned.activeTime - UtilTools.ServerNowTicks();
        TimerManager.AddTimerCount(FASHIONTIMEDOWN, Math.Max(0, left / 1000), (seconds, _) =>
        {
            if (Node != null)
                BindTextFormat(Need<Text>("Time"), "FashionPanel_Left", Describe(TimeSpan.FromSeconds(seconds)));
        });
    }

    private void ShowLocked(FashionMainTpl fashion)
    {
        if (fashion.OutputDesc.Length > 0)
        {
            ShowWayToGet(fashion);
            return;
        }

        Need("FashionType").Active = fashion is { UnlockItems.Length: > 0, TUnlockItems.Length: > 0 };
        if (PriceOf(fashion) is not { } price)
            return;
        Explain(UtilTools.FormatWith(TextManager.GetUIString(_borrows ? "FashionPanel_Borrow" : "FashionPanel_UnLockTip1"),
            NameOf(price.Item), price.Count), GainOf(fashion));
        Need(Owns(price) ? "Button/UnLockBtn" : "Button/QuickBuyBtn").Active = true;
    }

    /// <summary>A fashion that others give: once the player has what they give, he can take it from here.</summary>
    private void ShowWayToGet(FashionMainTpl fashion)
    {
        if (FashionPrice.Of(fashion.UnlockItems) is { } price && Owns(price))
        {
            Explain(UtilTools.FormatWith(TextManager.GetUIString("FashionPanel_UnLockTip4"), GetSubItemName(NameOf(price.Item)))
                + FeeOf(fashion), GainOf(fashion));
            Offer("FashionPanel_Acitive", () => Wardrobe.Activate(fashion));
            return;
        }

        string[] way = fashion.OutputDesc.Split(':');
        (string label, Action? lead) = UtilTools.IntParse(way[0]) switch
        {
            0 => ("FashionPanel_VIP", static () => PayShoppingPanel.Show(ShopPanelTab.VIP)),
            1 => ("FashionPanel_Weekly", static () => UIManager.CreatePanel(Role.IsJionGuild() ? "GuildPanel" : "GuildListPanel")),
            3 => ("FashionPanel_Weekly", static () => UIManager.CreatePanel<CampPanel>()),
            _ => ("", (Action?)null),
        };
        Explain(UtilTools.FormatWith(TextManager.GetUIString($"FashionPanel_GetWay{way[0]}"), way.ElementAtOrDefault(1) ?? ""),
            GainOf(fashion));
        if (lead is not null)
            Offer(label, lead);
    }

    private void RefreshMountInfoPart(MountSkinClientTpl skin)
    {
        string gain = UtilTools.FormatWith(TextManager.GetUIString("FashionPanel_UnLockTip5"), skin.speedAdd,
            Role.Get<Mounts>().GetMountFight(skin));
        MountSkinItemData? owned = Role.Get<Mounts>().GetNoRemoteSkinDataByID(skin.id);
        Need("Button/EquipBtn").Active = owned is { state: < (int)MountSkinState.Using };
        Need("Button/UnLockBtn").Active = owned is null;
        Need("Button/QuickBuyBtn").Active = owned is null && skin.OnKeyBuy == 1;
        MountSkinUnlockTpl? unlock = owned is null ? TemplateManager.GetTemplateData<MountSkinUnlockData>()?.GetUnlockSkin(skin.id) : null;
        Explain(unlock?.unlockT switch
        {
            1 => TextManager.GetUIString("FashionPanelUnlockCondition") + TextManager.GetPropsString(unlock.getSkin),
            2 => UtilTools.FormatWith(TextManager.GetUIString("FashionPanel_UnLockTip4"),
                TextManager.GetNameString(unlock.unlockItems.Split(':')[0])),
            _ => owned is { state: >= (int)MountSkinState.Using } ? TextManager.GetUIString("FashionPanel_0_1") : "",
        }, gain);
    }

    private void Explain(string? condition, string gain)
    {
        Need<Text>("UnLockPart/UnLockDes1").Content = condition ?? "";
        Need("UnLockPart/UnLockDes1").Active = !string.IsNullOrEmpty(condition);
        Need<Text>("UnLockPart/UnLockDes2").Content = gain;
    }

    private void Offer(string label, Action act)
    {
        _act = act;
        Need("Button/FuncBtn").Active = true;
        BindText(Need<Text>("Button/FuncBtn/Text"), label);
    }

    private void OnClickEquipBtn()
    {
        if (_entry?.mountTpl is { } skin)
            Mounts.OnLogicMountChhngeSkin(skin.id, 1);
        else if (_entry is { type: FashionType.FASHION_TYPE_WEAPON } && Role.TextOf(ObjPropDefine.PropWeapon).Length == 0)
            Tell("FashionPanel_UnLockTipNoWeapon");
        else if (_entry is not null)
            Wardrobe.OnLogicEquipFashion(_entry.id);
    }

    private void OnClickGetBtn()
    {
        if (_entry?.mountTpl is { } skin)
            LeadToSkin(skin);
        else if (_entry?.tpl is { } fashion && PriceOf(fashion) is { } price
            && Role.Get<Purse>().HaveEnoughItem(price.Item, price.Count, jumpTo: true))
            Take(fashion, price);
    }

    /// <summary>An item that lends the fashion is used up like any other.</summary>
    private void Take(FashionMainTpl fashion, FashionPrice price)
    {
        if (_borrows)
            Use(price);
        else
            Wardrobe.Activate(fashion);
    }

    private void LeadToSkin(MountSkinClientTpl skin)
    {
        if (_window.curMountTab == 0)
            UIManager.PresentMountPanel(0, 1);
        else if (skin.GetPath == 4)
            UIManager.CreatePanel<GuildListPanel>();
        else if (skin.GetPath == 5)
            UIManager.CreatePanel<CampPanel>();
        else
            _window.OpenSubUI(FashionPanel.SubUIType.MountBuy,
                TemplateManager.GetTemplateData<MountSkinUnlockData>()?.GetUnlockSkin(skin.id));
    }

    private void OnClickOneKeyBuy()
    {
        string? column = _entry?.mountTpl is { } skin
            ? TemplateManager.GetTemplateData<MountSkinUnlockData>()?.GetUnlockSkin(skin.id)?.unlockItems
            : null;
        if ((column is null ? _entry?.tpl is { } fashion ? PriceOf(fashion) : null : FashionPrice.Of(column)) is { } price)
            OnKeyBuy(price);
    }

    private void OnClickRenewalBtn()
    {
        if (FashionPrice.Of(_entry?.tpl?.TUnlockItems) is not { } price)
            return;
        if (Owns(price))
            Use(price);
        else
            OnKeyBuy(price, () => Use(price));
    }

    private static void OnKeyBuy(FashionPrice price, Action? whenBought = null)
    {
        if (Owns(price))
            Tell("FashionPanel_0_2");
        else if (TemplateManager.GetTemplateData<FastShopData>()?.Find(price.Item) is not null)
            Role.Get<Purse>().FastBuyShop(price.Item, price.Count, whenBought);
        else if (UtilsProp.GetItemInfo(price.Item, 0) is { } item)
            UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(item, withTip: true));
    }

    private static void Use(FashionPrice price)
    {
        if (Role.Get<Bag>().GetFirstUIDByItemId(price.Item) is { } item)
            Bag.OnLogicUseItem(item, price.Count);
    }

    private FashionPrice? PriceOf(FashionMainTpl fashion) => FashionPrice.Of(_borrows ? fashion.TUnlockItems : fashion.UnlockItems);

    private static bool Owns(FashionPrice price) => Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(price.Item) >= price.Count;

    private static string NameOf(string item) => UtilsProp.GetItemInfo(item, 0) is { } info ? UtilsProp.GetColorName(info) : item;

    /// <summary>Tells what has to be paid beside the item; empty for nothing.</summary>
    private static string FeeOf(FashionMainTpl fashion) =>
        FashionPrice.Of(fashion.UnlockFee) is { } fee && CurrencyInfo.All.GetValueOrDefault(fee.Currency) is { } currency
            ? " " + UtilTools.FormatWith(TextManager.GetUIString("FashionPanel_Fee"), NameOf(currency.Item), fee.Count)
            : "";

    private static string Describe(TimeSpan time) =>
        time.Days > 0
            ? UtilTools.FormatWith(TextManager.GetUIString("FashionPanel_Days"), time.Days, time.Hours)
            : time.ToString(@"h\:mm\:ss", CultureInfo.InvariantCulture);

    /// <summary>What it adds to a role like this one.</summary>
    private static string GainOf(FashionMainTpl fashion) =>
        UtilTools.FormatWith(TextManager.GetUIString("FashionPanel_UnLockTip2"),
            UtilsProp.GetBattleAbility(Wardrobe.GetFashionAddPackage(fashion.ConfigID), 1));
}
