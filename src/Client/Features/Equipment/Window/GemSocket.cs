/*
 * Draws one of the sockets that the gem page opens, and handles the removal of its gem. Each call
 * of Open works out the lock, the red point and the gem afresh, so the page can call it again at
 * every repaint. The page supplies the click handler, while removal is dealt with here: prompt,
 * money check, then the request. The item cell outlives repaints and is recycled once the gem is
 * gone or the socket is hidden.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>A socket: locked, empty, or with a gem that can be removed.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/GemMountBottom/GemMountPart/Places/GemItem1")]
public sealed class GemSocket : SubPanelLogic
{
    /// <summary>
    /// Kept between repaints so that it can be used again; null stands for no cell.
    /// </summary>
    private NormalItem? _cell;

    /// <summary>The attribute of a gem as a short text.</summary>
    public static string PropertyOf(ItemInfo gem) =>
        UtilsProp.GetJewelBaseProperty(gem.strID) is [var first, ..] ? $"{TextManager.GetUIString(first.ValueName)} +{first.ValueNum}" : "";

    /// <summary>
    /// Names the cost in a prompt and asks for the removal only after the player has agreed and the
    /// copper suffices.
    /// </summary>
    public static void ConfirmRemoval(JewelItemInfo gem, int slot, int socket) => SystemPrompt.ShowMsgBox(
        "", UtilTools.FormatWith(TextManager.GetUIString("GemMount_TakeOut"), gem.iExtirpateCost), PromptType.Style.CANCEL_OK, _ =>
        {
            // Checked at the answer, not when the prompt opens, because the amount can change in
            // between. With too little money the purse shows the tip and no request is sent.
            if (ObjectManager.mRole?.Get<Purse>()
                .HaveEnoughMoney(CapitalType.CAPITAL_COPPER, gem.iExtirpateCost, jumpTo: true, showTip: true) == true)
                Forge.OnLogicExtireGem(gem, slot, socket);
        });

    /// <param name="socket">The socket, from 1.</param>
    /// <param name="onClick">Runs at a click, if the socket is unlocked.</param>
    public void Open(int slot, int socket, Action onClick)
    {
        base.Open();
        // Callers must make sure that a role exists, since a missing one throws here.
        Gems gems = ObjectManager.mRole!.Get<Gems>();
        bool isUnlocked = gems.IsGemUnlock(slot, socket);
        Need("Lock").Active = !isUnlocked;
        Need("RedPoint").Active = gems.CanUpgradeSocket(slot, socket);
        BindButton(Need<Button>("Button"), onClick, ButtonAniType.none);
        if (!isUnlocked)
            ShowLock(slot, socket);
        // Not an alternative to the lock: this call also switches off the parts that a locked
        // socket must not show.
        ShowGem(slot, socket, isUnlocked);
    }

    protected override void OnHide() => NormalItem.Recycle(ref _cell);

    private void ShowLock(int slot, int socket)
    {
        // The table has one level per pair of slot and socket; if the pair isn't found, the texts
        // show level 0.
        int level = TemplateManager.GetTemplateData<GemLockData>()?.GetAll()
            .FirstOrDefault(row => row.EquipIndex == slot && row.GemIndex == socket)?.UnLockLevel ?? 0;
        BindTextFormat(Need<Text>("Lock/Text"), "GemMount_UnLockLevel", level);
        BindButton(Need<Button>("Lock"), () => SystemText.ShowNoneSystemText(
            UtilTools.FormatWith(TextManager.GetUIString("GemMount_UnLockLevel_Tips"), level), isSystem: true), ButtonAniType.none);
    }

    private void ShowGem(int slot, int socket, bool isUnlocked)
    {
        // The cast gives null for an empty socket as well as for an item that isn't a gem, and
        // both are drawn as no gem.
        var gem = UtilsProp.GetItemInfo(RoleEquipmentInfo.GetBoxGemItemId(slot, socket), 0) as JewelItemInfo;
        (Need("PropPart").Active, Need("Empty").Active, Need("ItemPoint/Bg").Active) =
            (gem is not null, gem is null && isUnlocked, gem is null && isUnlocked);
        if (gem is null)
        {
            // The socket may have held a gem at the last paint, and its cell would otherwise stay
            // visible.
            NormalItem.Recycle(ref _cell);
            // Also set for a locked socket, where the node is hidden at this point.
            BindTextFormat(Need<Text>("Empty"), "GemMount_Postion", KindAt(slot, socket));
            return;
        }

        NormalItem.Show(ref _cell, Need("ItemPoint"), new() { itemInfo = gem, showTip = true });
        Need<Text>("PropPart/Name").Content = UtilsProp.GetColorName(gem);
        Need<Text>("PropPart/Prop").Content = PropertyOf(gem);
        BindButton(Need<Button>("PropPart/MountBtn"), () => ConfirmRemoval(gem, slot, socket));
    }

    /// <summary>The name of the kind of gem that fits a socket.</summary>
    private static string KindAt(int slot, int socket)
        => TemplateManager.GetTemplateData<JewelUsePosData>()?.GetAll().FirstOrDefault(
            row => row.UseEquipPosList.IndexOf(slot) is >= 0 and var index && row.UseJewelPosList[index] == socket) is { } kind
            ? TextManager.GetNameString($"Compose_SubTab{kind.ID}") ?? ""
            : "";
}
