/*
 * Fills one row of the long list from its index alone, so a row can be reused for another index.
 */
namespace Orrin.Client.Ui.Gallery;

/// <summary>A row of the gallery's long list.</summary>
[Layout("GalleryPanel/RowTemplate")]
public sealed class GalleryRow : SubPanelLogic
{
    private static readonly string[] s_icons = ["sword", "gourd", "scroll", "ring", "horseshoe", "lantern", "book"];

    protected override void OnOpen(params object?[] args)
    {
        if (args is not [int index])
            return;
        Need<UISprite>("Icon").spriteName = s_icons[index % s_icons.Length];
        Need<Text>("Name").Content = $"Row {index + 1}";
        // Stays within 0 to 399: index 10 gives 382, index 11 gives 419 and so 19.
        Need<Text>("Price").Content = $"{(index * 37 + 12) % 400}";
    }
}
