using Orrin.Client.Features.Character;
using Orrin.Client.Quests.Links;

namespace Orrin.Client.Features.Equipment;

/// <summary>Links to composing: with the given item as material, or as product.</summary>
internal static class ComposeLinks
{
    public static readonly LinkTarget Compose = new("ComposePanel", static link => Show(link.ItemId));
    public static readonly LinkTarget BeComposed = new("BeComposePanel", static link =>
    {
        ItemCompose? recipe = TemplateManager.GetTemplateData<ItemComposeData>()?.GetAll().FirstOrDefault(row => row.ID == link.ItemId);
        if (recipe is not null && Instance.Get<PackageDataView>()!.GetListByItemId(recipe.ConsumeItem) is [])
            ShowMaterial(recipe);
        else
            Show(recipe?.ConsumeItem ?? "");
    });

    /// <summary>Opens composing, and selects the item if it is listed there.</summary>
    internal static void Show(string item)
    {
        if (Instance.Get<PackageDataView>()!.GetListByItemId(item) is [var owned, ..])
            UIManager.CreatePanel<ComposePanel>(window => window.ShowFirst(owned));
        else
            UIManager.CreatePanel<ComposePanel>();
    }

    /// <summary>Composing doesn't list missing materials, so this names the material and shows its sources.</summary>
    private static void ShowMaterial(ItemCompose recipe)
    {
        if (UtilsProp.GetItemInfo(recipe.ConsumeItem, 0) is not { } material)
            return;
        UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(material, withTip: true));
        SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("ComposePanel_MadeOf"),
            TextManager.GetNameString(recipe.ID), recipe.ConsumeNum, TextManager.GetNameString(recipe.ConsumeItem)));
    }
}
