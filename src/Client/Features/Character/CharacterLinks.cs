using Orrin.Client.Quests.Links;

namespace Orrin.Client.Features.Character;

/// <summary>Link targets in the character window, and the sources of an item.</summary>
internal static class CharacterLinks
{
    public static readonly LinkTarget Sources = new(
        "LinkPanel", static link =>
            UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(UtilsProp.GetItemInfo(link.ItemId, 0)!, withTip: false)));

    public static readonly LinkTarget Character = new(
        "CharacterPanel", static link => UIManager.CreatePanel<CharacterMainPanel>(window => window.ShowTab((CharacterTab)link.Number)));

    /// <summary>A drawing opens the forge, and a soul the slot for which it is made.</summary>
    public static readonly LinkTarget Equipment = new("EquipPanel", static link => UIManager.CreatePanel<CharacterMainPanel>(window =>
    {
        if (TemplateManager.GetTemplateData<EquipForgingData>()?.Find(link.ItemId) is { } drawing)
            window.ShowDrawing(drawing);
        else if (TemplateManager.GetTemplateData<EnchantingData>()?.Find(link.ItemId) is { strEquipType.Length: > 0 } soul)
            window.OnClickEquip(UtilsProp.GetEquipPosition(soul.strEquipType), link.Number);
        else
            window.ShowEquipTab((CharacterMainPanel.EquipPanelTab)link.Number);
    }));
}
