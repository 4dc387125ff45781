/*
 * Shows what a mount skin costs and sends the unlock once the checks pass. Opening stores the
 * skin's template row, from which the prices and the required skin are worked out anew at each
 * use. Showing the panel or a change in the package redraws it, and hiding it gives back the
 * pooled cells. Confirming checks the required skin, then the item, then the money.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using Orrin.Client.Resources;

namespace Orrin.Client.Features.Fashion;

/// <summary>Unlocks the skin of a mount for an item and money. Some skins require another one.</summary>
[Layout("FashionPanel/MountGetPanel")]
public sealed class SubMountSkinUnlock : SubPanelLogic
{
    private MountSkinUnlockTpl? _skin;
    private NormalItem? _cost;
    private FashionItem? _requiredCell;

    /// <summary>
    /// Null when the row names no item, which means that no item is needed. Only the first entry of
    /// the column counts.
    /// </summary>
    private FashionPrice? Item => FashionPrice.Parse(_skin?.unlockItems);

    /// <summary>
    /// A missing fee becomes 0 of currency 0, so callers need no null check.
    /// </summary>
    private FashionPrice Fee => FashionPrice.Parse(_skin?.unlockFee) ?? new("0", 0);

    /// <summary>The required skin, if the player doesn't own it yet; otherwise empty.</summary>
    private string MissingSkin =>
        _skin is { preSkinId: { Length: > 0 } required } && ObjectManager.mRole!.Get<Mounts>().GetNoRemoteSkinDataByID(required) is null
            ? required
            : "";

    protected override void OnInit()
    {
        BindButton(Need<Button>("Shade"), Hide, ButtonAniType.none);
        BindButton(Need<Button>("Root/CanelBtn"), Hide);
        BindButton(Need<Button>("Root/ConfirmBtn"), OnClickConfirmBtn);
        Instance.Get<PackageDataView>()!.Changed.Add(this, _ => RefreshUI());
    }

    protected override void OnOpen(params object?[] args)
    {
        _skin = args is [MountSkinUnlockTpl skin] ? skin : null;
        if (_skin is null)
            Hide();
        else
            Show();
    }

    protected override void OnShow() => RefreshUI();

    /// <summary>
    /// Clears both fields along with recycling, so that the next showing takes new cells instead of
    /// touching ones already returned.
    /// </summary>
    protected override void OnHide()
    {
        NormalItem.Recycle(ref _cost);
        if (_requiredCell != null)
            UIManager.RecycleCommonUI<FashionItem>(PoolManagerUtils.PoolKey.Prefab_FashionItem, _requiredCell.Node);
        _requiredCell = null;
    }

    private void RefreshUI()
    {
        // Package changes also arrive while the panel is closed or has no skin, hence the guard.
        if (!IsOpened || _skin is null || ObjectManager.mRole is null)
            return;
        Need<Text>("Root/ConsumeItemTips").Content = UtilTools.FormatWith(TextManager.GetUIString("FashionPanel_UnLockTip3"),
            TextManager.GetNameString(_skin.ConfigID.Length > 0 ? _skin.ConfigID : _skin.skinId));
        Need<Text>("Root/ConsumMoneyTips/ConsumeValue").Content = PriceRow.TextOf(Fee.Currency, Fee.Count);
        ShowItem();
        RefreshPreFashionItem();
    }

    private void ShowItem()
    {
        Need("Items").Active = Need("Price/ItemCount").Active = Item is not null;
        if (Item is not { } price)
            return;
        int owned = Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(price.Item);
        Need<Text>("Price/ItemCount").Content = UtilTools.BuildConsumeString(owned, price.Count);
        NormalItem.ShowPrice(ref _cost, Need("Items"), price.Item, price.Count);
    }

    private void RefreshPreFashionItem()
    {
        // The required skin is displayed even if the player already owns it; ownership matters
        // only on confirming.
        Need("PreItem").Active = _skin!.preSkinId.Length > 0;
        if (_skin.preSkinId.Length == 0)
            return;
        // Refreshes reuse the cell until the panel hides.
        if (_requiredCell == null)
            _requiredCell = UIManager.LoadCommonUIs<FashionItem>(PoolManagerUtils.PoolKey.Prefab_FashionItem);
        if (_requiredCell == null)
            return;
        _requiredCell.BPre = true;
        _requiredCell.Node.AttachTo(Need("PreItem"));
        _requiredCell.Open(new FashionInfo(FashionType.FASHION_TYPE_MOUNT, _skin.preSkinId));
    }

    private void OnClickConfirmBtn()
    {
        if (_skin is null || ObjectManager.mRole is not { } role)
            return;
        if (MissingSkin.Length > 0)
        {
            SystemText.ShowNoneSystemText(
                UtilTools.FormatWith(TextManager.GetUIString("FashionPanel_Tip1"), TextManager.GetNameString(MissingSkin)), true);
            return;
        }

        // Copied because the callback below may run after the panel has switched to another skin.
        string skin = _skin.skinId;
        // The money is checked only if the item check passes or no item is needed.
        if ((Item is not { } price || role.Get<Purse>().HaveEnoughItem(price.Item, price.Count, jumpTo: true))
            && role.Get<Purse>().HaveEnoughMoney(Fee.Currency, Fee.Count, jumpTo: true, () => Unlock(skin), showTip: true))
            Unlock(skin);
    }

    private void Unlock(string skin)
    {
        Mounts.OnLockMountSkin(skin);
        // Leaves the panel open if it shows a different skin by now.
        if (_skin?.skinId == skin && IsOpened)
            Hide();
    }
}
