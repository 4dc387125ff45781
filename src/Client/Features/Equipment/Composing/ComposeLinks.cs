using Orrin.Client.Features.Character;
using Orrin.Client.Quests.Links;

namespace Orrin.Client.Features.Equipment;

/// <summary>Links to where things are made of others: with the item itself, or with what it is made of.</summary>
internal static class ComposeLinks
{
    public static readonly LinkTarget Compose = new("ComposePanel", static link => Show(link.ItemId));
    public static readonly LinkTarget BeComposed = new("BeComposePanel", static link =>
    {
        ItemCompose? recipe = TemplateManager.GetTemplateData<ItemComposeData>()?.GetAll().FirstOrDefault(row => row.ID == link.ItemId);
        if (recipe is not null && Instance.Get<PackageDataView>()!.GetListByItemId(recipe.ConsumeItem) is [])
            TellMaterial(recipe);
        else
            Show(recipe?.ConsumeItem ?? "");
    });

    /// <summary>Begins with an item that the player has.</summary>
    internal static void Show(string item)
    {
        if (Instance.Get<PackageDataView>()!.GetListByItemId(item) is [var own, ..])
            UIManager.CreatePanel<ComposePanel>(window => window.ShowFirst(own));
        else
            UIManager.CreatePanel<ComposePanel>();
    }

    /// <summary>Composing only shows what there is something of: who has none of it reads what he needs, and where it is.</summary>
    private static void TellMaterial(ItemCompose recipe)
    {
        if (UtilsProp.GetItemInfo(recipe.ConsumeItem, 0) is not { } material)
            return;
        UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(material, withTip: true));
        SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("ComposePanel_MadeOf"),
            TextManager.GetNameString(recipe.ID), recipe.ConsumeNum, TextManager.GetNameString(recipe.ConsumeItem)));
    }
}
