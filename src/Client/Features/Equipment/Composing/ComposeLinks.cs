using Orrin.Client.Features.Character;
using Orrin.Client.Quests.Links;

namespace Orrin.Client.Features.Equipment;

/// <summary>Links to where things are made of others: with the item itself, or with what it is made of.</summary>
internal static class ComposeLinks
{
    public static readonly LinkTarget Compose = new("ComposePanel", static link => Show(link.ItemId));
    public static readonly LinkTarget BeComposed = new("BeComposePanel", static link =>
        Show(TemplateManager.GetTemplateData<ItemComposeData>()?.GetAll().FirstOrDefault(row => row.ID == link.ItemId)?.ConsumeItem ?? ""));

    /// <summary>Begins with an item that the player has.</summary>
    internal static void Show(string item)
    {
        if (Instance.Get<PackageDataView>()!.GetListByItemId(item) is [var own, ..])
            UIManager.CreatePanel<ComposePanel>(window => window.ShowFirst(own));
        else
            UIManager.CreatePanel<ComposePanel>();
    }
}
