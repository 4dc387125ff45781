/*
 * Paints the buttons, price and countdown for the entry chosen in the wardrobe, and sends the
 * player's requests to wear, unlock, buy or renew it. Show stores the entry and picks rental or
 * purchase, then RefreshBaseInfoPart rebuilds the part from scratch along a path for fashions or
 * one for mount skins. The button handlers read the same _entry and _isRental as the last refresh,
 * so what they do matches what is on screen. They don't repaint; FashionPanel calls
 * RefreshBaseInfoPart again from Paint. Init with the window has to run before Show.
 */
using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Nations;
using Orrin.Client.Features.Shop;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Fashion;

/// <summary>The actions for the chosen fashion or skin, such as wearing or buying it.</summary>
[Layout("FashionPanel/Root/Right/DetailPart")]
public sealed class FashionDetail : SubPanelLogic
{
    /// <summary>
    /// The countdown is found by this name alone, so starting and destroying it must use the same
    /// one.
    /// </summary>
    private const string RentalTimer = "FashionTimeDown";
    private const int ClickCooldownSeconds = 1;

    /// <summary>
    /// Each refresh hides these before it shows the ones that apply. A button left out here would
    /// stay visible from the previous entry.
    /// </summary>
    [NodeName]
    private static readonly string[] s_buttons =
        ["Button/FuncBtn", "Button/EquipBtn", "Button/UnLockBtn", "Button/QuickBuyBtn", "Button/RenewalBtn"];

    private FashionPanel _window = null!;
    private FashionInfo? _entry;
    /// <summary>
    /// What FuncBtn does at the moment. ShowAction sets it together with the label, and a refresh
    /// hides the button until then.
    /// </summary>
    private Action? _action;

    /// <summary>True for the price of a rental, false for that of a purchase.</summary>
    private bool _isRental;

    /// <summary>
    /// Asserts that there is a role. RefreshBaseInfoPart checks for one before the painting methods
    /// read this.
    /// </summary>
    private static CRoleObject Role => ObjectManager.mRole!;

    public void Init(FashionPanel window)
    {
        _window = window;
        Init();
    }

    /// <summary>Shows an entry, at first with the price of a purchase, unless it can only be rented. Null hides everything.</summary>
    public void Show(FashionInfo? entry)
    {
        _entry = entry;
        // True only if the purchase column is empty and the rental column is not. With both
        // filled, or for a skin, whose tpl is null, it is false.
        _isRental = entry?.tpl is { UnlockItems.Length: 0, TUnlockItems.Length: > 0 };
        Need<Toggle>("FashionType/Fover").IsOn = !_isRental;
        Need<Toggle>("FashionType/Seven").IsOn = _isRental;
        RefreshBaseInfoPart();
    }

    /// <summary>
    /// Starts from a blank state, so it can be called again at any time for the same entry. Without
    /// a role or a template the whole part is hidden and nothing else is touched.
    /// </summary>
    public void RefreshBaseInfoPart()
    {
        // The old countdown goes first, or it would keep writing its time over an entry that has
        // none.
        TimerManager.Destroy(RentalTimer);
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

    /// <summary>The name without the part in brackets.</summary>
    public static string GetSubItemName(string name) => name.Split('(', ')') is [var before, _, var after, ..] ? before + after : name;

    protected override void OnInit()
    {
        BindButton(Need<Button>("Button/FuncBtn"), () => _action?.Invoke(), coolTime: ClickCooldownSeconds);
        BindButton(Need<Button>("Button/EquipBtn"), OnClickEquipBtn, coolTime: ClickCooldownSeconds);
        BindButton(Need<Button>("Button/UnLockBtn"), OnClickGetBtn, coolTime: ClickCooldownSeconds);
        BindButton(Need<Button>("Button/QuickBuyBtn"), OnClickOneKeyBuy, coolTime: ClickCooldownSeconds);
        BindButton(Need<Button>("Button/RenewalBtn"), OnClickRenewalBtn, coolTime: ClickCooldownSeconds);
        // Only this toggle has a handler; switching it off means the price of a purchase. The
        // refresh is needed because the text and the buttons depend on the price.
        BindToggle(Need<Toggle>("FashionType/Seven"), isRental =>
        {
            _isRental = isRental;
            RefreshBaseInfoPart();
        });
    }

    protected override void OnHide() => TimerManager.Destroy(RentalTimer);

    /// <summary>
    /// A record for the fashion's id counts as owned, whether it was bought or rented.
    /// </summary>
    private void RefreshFashionInfoPart(FashionMainTpl fashion)
    {
        if (Role.Get<Wardrobe>().fashionUnLockRecordData.GetFashionItem(fashion.ConfigID) is { } owned)
            ShowOwned(fashion, owned);
        else
            ShowLocked(fashion);
    }

    private void ShowOwned(FashionMainTpl fashion, FashionUnLockRecordItem owned)
    {
        Explain("", FormatPower(fashion));
        if (Role.Get<Wardrobe>().IsWorn(fashion))
            ShowAction("FashionPanel_UnLoad", () => Wardrobe.OnLogicUnloadFashion(fashion.ConfigID));
        else
            Need("Button/EquipBtn").Active = true;

        // Without a positive activeTime there is no countdown and no renewal.
        if (owned.activeTime <= 0)
            return;
        Need("Time").Active = true;
        Need("Button/RenewalBtn").Active = fashion.TUnlockItems.Length > 0;
        // The times are in milliseconds, as the division by 1000 below shows. With buyTime
        // 1000000, activeTime 60000 and a server time of 1015500, 44500 remain, which counts down
        // from 44 seconds. An expired rental starts at 0.
        long remaining = owned.buyTime + owned.activeTime - UtilTools.ServerNowTicks();
        TimerManager.AddTimerCount(RentalTimer, Math.Max(0, remaining / 1000), (seconds, _) =>
        {
            if (Node != null)
                BindTextFormat(Need<Text>("Time"), "FashionPanel_Left", FormatTime(TimeSpan.FromSeconds(seconds)));
        });
    }

    private void ShowLocked(FashionMainTpl fashion)
    {
        // A fashion with an OutputDesc isn't sold here, so it gets no price and no choice between
        // rental and purchase.
        if (fashion.OutputDesc.Length > 0)
        {
            ShowWayToGet(fashion);
            return;
        }

        // The choice appears only if both prices exist; otherwise Show has already picked the
        // single one.
        Need("FashionType").Active = fashion is { UnlockItems.Length: > 0, TUnlockItems.Length: > 0 };
        if (GetPrice(fashion) is not { } price)
            return;
        Explain(UtilTools.FormatWith(TextManager.GetUIString(_isRental ? "FashionPanel_Borrow" : "FashionPanel_UnLockTip1"),
            GetItemName(price.Item), price.Count), FormatPower(fashion));
        // With enough of the item in the pack the player can unlock at once; otherwise the button
        // offers to buy the item.
        Need(Owns(price) ? "Button/UnLockBtn" : "Button/QuickBuyBtn").Active = true;
    }

    /// <summary>Shows where a fashion that isn't sold comes from, or a button that unlocks it if the player has the item for it.</summary>
    private void ShowWayToGet(FashionMainTpl fashion)
    {
        if (FashionPrice.Parse(fashion.UnlockItems) is { } price && Owns(price))
        {
            Explain(UtilTools.FormatWith(TextManager.GetUIString("FashionPanel_UnLockTip4"), GetSubItemName(GetItemName(price.Item)))
                + FormatFee(fashion), FormatPower(fashion));
            ShowAction("FashionPanel_Acitive", () => Wardrobe.Activate(fashion));
            return;
        }

        // The text is a number, then optionally a colon and an argument. "1:Arena" fills
        // FashionPanel_GetWay1 with "Arena" and gives a button to the guild windows; "2:Arena"
        // fills FashionPanel_GetWay2 but gives no button, since only 0, 1 and 3 have a window to
        // open.
        string[] source = fashion.OutputDesc.Split(':');
        (string label, Action? openSource) = UtilTools.IntParse(source[0]) switch
        {
            0 => ("FashionPanel_VIP", static () => PayShoppingPanel.Show(ShopPanelTab.VIP)),
            1 => ("FashionPanel_Weekly", static () => UIManager.CreatePanel(Role.IsJionGuild() ? "GuildPanel" : "GuildListPanel")),
            3 => ("FashionPanel_Weekly", static () => UIManager.CreatePanel<CampPanel>()),
            _ => ("", (Action?)null),
        };
        Explain(UtilTools.FormatWith(TextManager.GetUIString($"FashionPanel_GetWay{source[0]}"), source.ElementAtOrDefault(1) ?? ""),
            FormatPower(fashion));
        if (openSource is not null)
            ShowAction(label, openSource);
    }

    /// <summary>
    /// Unlike fashions, skins keep their unlock conditions in a table of their own, and their
    /// buttons follow from the owned record: none means locked, a state below Using means it can be
    /// ridden.
    /// </summary>
    private void RefreshMountInfoPart(MountSkinClientTpl skin)
    {
        string gain = UtilTools.FormatWith(TextManager.GetUIString("FashionPanel_UnLockTip5"), skin.speedAdd,
            Role.Get<Mounts>().GetMountFight(skin));
        MountSkinItemData? owned = Role.Get<Mounts>().GetNoRemoteSkinDataByID(skin.id);
        Need("Button/EquipBtn").Active = owned is { state: < (int)MountSkinState.Using };
        Need("Button/UnLockBtn").Active = owned is null;
        Need("Button/QuickBuyBtn").Active = owned is null && skin.OnKeyBuy == 1;
        // Looked up only for a skin that isn't owned. For an owned one the null leads to the last
        // case below, which tells whether the skin is in use.
        MountSkinUnlockTpl? unlock = owned is null ? TemplateManager.GetTemplateData<MountSkinUnlockData>()?.GetUnlockSkin(skin.id) : null;
        Explain(unlock?.unlockT switch
        {
            1 => TextManager.GetUIString("FashionPanelUnlockCondition") + TextManager.GetPropsString(unlock.getSkin),
            2 => UtilTools.FormatWith(TextManager.GetUIString("FashionPanel_UnLockTip4"),
                TextManager.GetNameString(unlock.unlockItems.Split(':')[0])),
            _ => owned is { state: >= (int)MountSkinState.Using } ? TextManager.GetUIString("FashionPanel_0_1") : "",
        }, gain);
    }

    /// <summary>
    /// An empty condition hides its line, while the gain is written in either case.
    /// </summary>
    private void Explain(string? condition, string gain)
    {
        Need<Text>("UnLockPart/UnLockDes1").Content = condition ?? "";
        Need("UnLockPart/UnLockDes1").Active = !string.IsNullOrEmpty(condition);
        Need<Text>("UnLockPart/UnLockDes2").Content = gain;
    }

    private void ShowAction(string label, Action action)
    {
        _action = action;
        Need("Button/FuncBtn").Active = true;
        BindText(Need<Text>("Button/FuncBtn/Text"), label);
    }

    /// <summary>
    /// A weapon fashion needs a weapon on the role, so without one the player gets a tip and no
    /// request is sent.
    /// </summary>
    private void OnClickEquipBtn()
    {
        if (_entry?.mountTpl is { } skin)
            Mounts.OnLogicMountChhngeSkin(skin.id, 1);
        else if (_entry is { type: FashionType.FASHION_TYPE_WEAPON } && Role.TextOf(ObjPropDefine.PropWeapon).Length == 0)
            ShowTipText("FashionPanel_UnLockTipNoWeapon");
        else if (_entry is not null)
            Wardrobe.OnLogicEquipFashion(_entry.id);
    }

    /// <summary>
    /// The item is checked again on the click, as the pack may have changed since the button was
    /// painted. Skins have no price here and lead to their source instead.
    /// </summary>
    private void OnClickGetBtn()
    {
        if (_entry?.mountTpl is { } skin)
            ShowSkinSource(skin);
        else if (_entry?.tpl is { } fashion && GetPrice(fashion) is { } price
            && Role.Get<Purse>().HaveEnoughItem(price.Item, price.Count, jumpTo: true))
            Unlock(fashion, price);
    }

    /// <summary>A rental starts when its item is used. A purchase needs a request of its own.</summary>
    private void Unlock(FashionMainTpl fashion, FashionPrice price)
    {
        if (_isRental)
            Use(price);
        else
            Wardrobe.Activate(fashion);
    }

    /// <summary>
    /// The first tab goes to the mount window for every skin. On the other tab GetPath decides, and
    /// values besides 4 and 5 open the unlock window inside the wardrobe.
    /// </summary>
    private void ShowSkinSource(MountSkinClientTpl skin)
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
        // A skin without an unlock row leaves column null, and its tpl is null too, so there is no
        // price and the click does nothing.
        if ((column is null ? _entry?.tpl is { } fashion ? GetPrice(fashion) : null : FashionPrice.Parse(column)) is { } price)
            OnKeyBuy(price);
    }

    /// <summary>
    /// Reads the rental column directly and not through GetPrice, because a renewal is a rental
    /// whatever the toggle says. If the item is missing, it is bought first and used in the
    /// callback.
    /// </summary>
    private void OnClickRenewalBtn()
    {
        if (FashionPrice.Parse(_entry?.tpl?.TUnlockItems) is not { } price)
            return;
        if (Owns(price))
            Use(price);
        else
            OnKeyBuy(price, () => Use(price));
    }

    /// <summary>
    /// Tries three ways in order: a tip if the player already has enough, the fast shop if it sells
    /// the item, and otherwise the item's own tip window. Only the fast shop receives whenBought.
    /// </summary>
    private static void OnKeyBuy(FashionPrice price, Action? whenBought = null)
    {
        if (Owns(price))
            ShowTipText("FashionPanel_0_2");
        else if (TemplateManager.GetTemplateData<FastShopData>()?.Find(price.Item) is not null)
            Role.Get<Purse>().FastBuyShop(price.Item, price.Count, whenBought);
        else if (UtilsProp.GetItemInfo(price.Item, 0) is { } item)
            UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(item, withTip: true));
    }

    /// <summary>
    /// Takes the first stack of the item and asks to use the full count from it. Without a stack
    /// nothing is sent.
    /// </summary>
    private static void Use(FashionPrice price)
    {
        if (Role.Get<Bag>().GetFirstUIDByItemId(price.Item) is { } item)
            Bag.OnLogicUseItem(item, price.Count);
    }

    private FashionPrice? GetPrice(FashionMainTpl fashion) => FashionPrice.Parse(_isRental ? fashion.TUnlockItems : fashion.UnlockItems);

    private static bool Owns(FashionPrice price) => Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(price.Item) >= price.Count;

    /// <summary>
    /// Falls back to the raw id if the item is unknown.
    /// </summary>
    private static string GetItemName(string item) => UtilsProp.GetItemInfo(item, 0) is { } info ? UtilsProp.GetColorName(info) : item;

    /// <summary>The fee besides the item, as a text; empty without a fee.</summary>
    private static string FormatFee(FashionMainTpl fashion) =>
        FashionPrice.Parse(fashion.UnlockFee) is { } fee && CurrencyInfo.All.GetValueOrDefault(fee.Currency) is { } currency
            ? " " + UtilTools.FormatWith(TextManager.GetUIString("FashionPanel_Fee"), GetItemName(currency.Item), fee.Count)
            : "";

    /// <summary>
    /// From one day on, minutes and seconds are dropped: 90000 seconds give 1 day and 1 hour, while
    /// 3725 seconds give "1:02:05".
    /// </summary>
    private static string FormatTime(TimeSpan time) =>
        time.Days > 0
            ? UtilTools.FormatWith(TextManager.GetUIString("FashionPanel_Days"), time.Days, time.Hours)
            : time.ToString(@"h\:mm\:ss", CultureInfo.InvariantCulture);

    private static string FormatPower(FashionMainTpl fashion) =>
        UtilTools.FormatWith(TextManager.GetUIString("FashionPanel_UnLockTip2"),
            UtilsProp.GetBattleAbility(Wardrobe.GetFashionAddPackage(fashion.ConfigID), 1));
}
