/*
 * Copies the window's cell once for each sprite of the icon atlas, ordered by name, and filters
 * the copies as the words in the field change. A copy bears its sprite's name, which is the key
 * that the filter compares with the search results.
 */
using System.Linq;

namespace Orrin.Engine.Windows.Stages;

/// <summary>All icons with their names, as layouts and code write them, and a field to look for one.</summary>
public sealed class IconsStage : WindowStage
{
    protected override void Fill(Node window)
    {
        var atlas = (Atlas)World.Current.Bundles.LoadBuiltIn("Local/Icons")!;
        var list = window.FindBelow("Content")!;
        foreach (var sprite in atlas.Sprites.OrderBy(sprite => sprite.Name, StringComparer.Ordinal))
        {
            var cell = window.Find("Cell")!.Copy(list);
            (cell.Name, cell.Active) = (sprite.Name, true);
            cell.Find("Icon")!.GetComponent<Image>()!.Sprite = sprite;
            cell.Find("Name")!.GetComponent<Text>()!.Content = sprite.Name;
        }

        window.Find("Words")!.GetComponent<InputField>()!.Changed.Add(words =>
        {
            var found = atlas.Search(words);
            // Cells are only hidden, so a later search can bring them back.
            foreach (var cell in list.Children)
                cell.Active = found.Contains(cell.Name);
        });
    }
}
