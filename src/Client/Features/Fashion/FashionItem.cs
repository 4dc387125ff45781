/*
 * Draws one cell of the wardrobe's list and reports clicks on it to the panel. OnOpen takes the
 * entry, and RefreshUI reads the role's current records each time, so a cell holds no copy of the
 * owned or worn state. Cells come from a pool: FashionPanel.FillCell sets fashionPanel before
 * Open, because painting the dot asks the panel, and OnClose clears what the next use must not
 * inherit.
 */
using Orrin.Client.Resources;
using Orrin.Framework;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Fashion;

/// <summary>
/// A cell of the wardrobe: a picture framed in the colour of its quality, and whether the player owns it, wears it or can unlock it.
/// </summary>
[Layout("FashionPanel/FashionItem")]
public sealed class FashionItem : SubPanelLogic
{
    /// <summary>
    /// These three numbers are also the positions of the matching children under the Status node,
    /// so the order there must agree.
    /// </summary>
    private const int Worn = 0;
    private const int Owned = 1;
    private const int Locked = 2;
    /// <summary>
    /// Frames are named "0" to "4". A colour outside that range, such as 5, gets frame "0".
    /// </summary>
    private const int MaxColor = 4;

    public FashionInfo? Data { get; private set; }

    [NotStored]
    public FashionPanel? fashionPanel { get; set; }

    /// <summary>Whether the cell only shows a skin that another one requires. A click on it does nothing.</summary>
    [NotStored]
    public bool BPre { get; set; }

    public void SetSelected(bool isSelected) => Need("Selected").Active = isSelected;

    public void RefreshUI()
    {
        if (Data is { type: FashionType.FASHION_TYPE_MOUNT })
            RefreshMountItem(Data);
        else if (Data is not null)
            RefreshFashionItem(Data);
    }

    protected override void OnInit() => BindButton(Need<Button>("Icon"), OnClickSelf);

    protected override void OnOpen(params object?[] args)
    {
        // Anything but exactly one FashionInfo counts as no data; the cell then hides, and
        // RefreshUI does nothing.
        Data = args is [FashionInfo info] ? info : null;
        if (Data is null)
            Hide();
        RefreshUI();
    }

    protected override void OnRefresh(params object?[] args) => RefreshUI();

    protected override void OnClose()
    {
        (Data, fashionPanel, BPre) = (null, null, false);
        SetSelected(false);
        DestoryImageMaterial();
    }

    private void RefreshFashionItem(FashionInfo info)
    {
        if (info.tpl is not { } fashion || ObjectManager.mRole?.Get<Wardrobe>() is not { } wardrobe)
        {
            LogSystem.LogErrorFormat("data not invalid. {0}", info.id);
            return;
        }

        ShowPicture(ResourceDefine.FashionItemPath + fashion.Icon, fashion.ColorLevel);
        // Locked is tested first, so a fashion without an active record never shows as worn. A
        // cell with BPre shows Owned even if the fashion is worn.
        ShowStatus(
            !wardrobe.fashionUnLockRecordData.CheckFashionActive(info.id) ? Locked : wardrobe.IsWorn(fashion) && !BPre ? Worn : Owned);
        Need("RedPoint").Active = !BPre && fashionPanel.OrNull()?.CheckRedpoint(info.id) == true;
    }

    private void RefreshMountItem(FashionInfo info)
    {
        if (info.mountTpl is not { } skin || ObjectManager.mRole?.Get<Mounts>() is not { } mounts)
        {
            LogSystem.LogErrorFormat("data not invalid. {0}", info.id);
            return;
        }

        MountSkinItemData? owned = mounts.GetNoRemoteSkinDataByID(info.id);
        ShowPicture(ResourceDefine.IconItemPath + skin.Photo, skin.ColorLevel);
        ShowStatus(owned is null ? Locked : owned.state >= (int)MountSkinState.Using ? Worn : Owned);
        // An owned skin has a dot while it is new, a missing one while it can be unlocked.
        Need("RedPoint").Active = owned?.IsNew ?? mounts.CanHaveUnLockMountSkin(info.id);
    }

    private void ShowPicture(string path, int color)
    {
        BindImage(Need<Image>("Icon"), path);
        Need<UISprite>("Frame").spriteName = $"{(color is >= 0 and <= MaxColor ? color : 0)}";
    }

    private void ShowStatus(int shown)
    {
        Need("Lock").Active = shown == Locked;
        Node status = Need("Status");
        // Lights the one child whose position equals the state: Owned, 1, leaves only the second
        // child active.
        for (int i = 0; i < status.ChildCount; i++)
            status.GetChild(i).Active = i == shown;
    }

    private void OnClickSelf()
    {
        if (!BPre)
            fashionPanel.OrNull()?.OnSelectFashion(this);
    }
}
