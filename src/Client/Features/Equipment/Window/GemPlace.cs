/*
 * Draws one numbered place for a gem in an equipment slot. Opening it reads from the role's gems
 * whether the place is unlocked, fills in the lock if it isn't, and then draws either the mounted
 * gem or the empty state. Taking a gem out goes through a prompt that names the price, and the
 * money is checked only after the player agrees. The item cell is borrowed while a gem is shown
 * and given back when the place is empty or hidden.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>A place for a gem: locked, empty, or with a gem that can be taken out.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/GemMountBottom/GemMountPart/Places/GemItem1")]
public sealed class GemPlace : SubPanelLogic
{
    /// <summary>
    /// Null while no gem is shown. It is passed by reference, so that the helpers can set and clear
    /// it.
    /// </summary>
    private NormalItem? _cell;

    /// <summary>What a gem grants, in a word.</summary>
    public static string PropertyOf(ItemInfo gem) =>
        UtilsProp.GetJewelBaseProperty(gem.strID) is [var first, ..] ? $"{TextManager.GetUIString(first.ValueName)} +{first.ValueNum}" : "";

    /// <summary>Names the price before a gem is taken out.</summary>
    public static void AskToTakeOut(JewelItemInfo gem, int slot, int place) => SystemPrompt.ShowMsgBox(
        "", UtilTools.FormatWith(TextManager.GetUIString("GemMount_TakeOut"), gem.iExtirpateCost), PromptType.Style.CANCEL_OK, _ =>
        {
            // Comparing with true also covers a missing role: the result is then null and no
            // request goes out.
            if (ObjectManager.mRole?.Get<Purse>()
                .HaveEnoughMoney(CapitalType.CAPITAL_COPPER, gem.iExtirpateCost, jumpTo: true, showTip: true) == true)
                Forge.OnLogicExtireGem(gem, slot, place);
        });

    /// <param name="place">From 1.</param>
    /// <param name="choose">Runs at a press, if the place is open.</param>
    public void Open(int slot, int place, Action choose)
    {
        base.Open();
        // Needs a role; there is no fallback here for a missing one.
        Gems gems = ObjectManager.mRole!.Get<Gems>();
        bool isOpen = gems.IsGemUnlock(slot, place);
        Need("Lock").Active = !isOpen;
        Need("RedPoint").Active = gems.CanFill(slot, place);
        BindButton(Need<Button>("Button"), choose, ButtonAniType.none);
        if (!isOpen)
            ShowLock(slot, place);
        // Runs for a locked place as well, so that a gem left from an earlier paint is cleared.
        ShowGem(slot, place, isOpen);
    }

    protected override void OnHide() => NormalItem.GiveBack(ref _cell);

    private void ShowLock(int slot, int place)
    {
        // Slot and place must both match. Without the table or a matching row the level shown is
        // 0.
        int level = TemplateManager.GetTemplateData<GemLockData>()?.GetAll()
            .FirstOrDefault(row => row.EquipIndex == slot && row.GemIndex == place)?.UnLockLevel ?? 0;
        BindTextFormat(Need<Text>("Lock/Text"), "GemMount_UnLockLevel", level);
        BindButton(Need<Button>("Lock"), () => SystemText.ShowNoneSystemText(
            UtilTools.FormatWith(TextManager.GetUIString("GemMount_UnLockLevel_Tips"), level), isSystem: true), ButtonAniType.none);
    }

    private void ShowGem(int slot, int place, bool isOpen)
    {
        // A gem shows the property part, an open place without one shows the empty part and the
        // background, and a locked place without one shows none of the three.
        var gem = UtilsProp.GetItemInfo(RoleEquipmentInfo.GetBoxGemItemId(slot, place), 0) as JewelItemInfo;
        (Need("PropPart").Active, Need("Empty").Active, Need("ItemPoint/Bg").Active) =
            (gem is not null, gem is null && isOpen, gem is null && isOpen);
        if (gem is null)
        {
            NormalItem.GiveBack(ref _cell);
            // The kind comes from two parallel lists: if the slot is third in UseEquipPosList, the
            // third entry of UseJewelPosList has to equal the place. If no row matches, the name
            // is empty.
            BindTextFormat(Need<Text>("Empty"), "GemMount_Postion", KindAt(slot, place));
            return;
        }

        NormalItem.Show(ref _cell, Need("ItemPoint"), new() { itemInfo = gem, showTip = true });
        Need<Text>("PropPart/Name").Content = UtilsProp.GetColorName(gem);
        Need<Text>("PropPart/Prop").Content = PropertyOf(gem);
        // The handler keeps the gem drawn here, so the prompt names the price of the gem the
        // player saw.
        BindButton(Need<Button>("PropPart/MountBtn"), () => AskToTakeOut(gem, slot, place));
    }

    /// <summary>The name of the kind of gem that fits.</summary>
    private static string KindAt(int slot, int place)
        => TemplateManager.GetTemplateData<JewelUsePosData>()?.GetAll().FirstOrDefault(
            row => row.UseEquipPosList.IndexOf(slot) is >= 0 and var index && row.UseJewelPosList[index] == place) is { } kind
            ? TextManager.GetNameString($"Compose_SubTab{kind.ID}") ?? ""
            : "";
}
