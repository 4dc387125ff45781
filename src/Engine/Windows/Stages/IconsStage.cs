using System.Linq;

namespace Orrin.Engine.Windows.Stages;

/// <summary>All icons with their names, as layouts and code write them.</summary>
public sealed class IconsStage : WindowStage
{
    protected override void Fill(Node window)
    {
        var atlas = (Atlas)World.Current.Bundles.TakeBuiltIn("Local/Icons")!;
        foreach (var sprite in atlas.Sprites.OrderBy(sprite => sprite.Name, StringComparer.Ordinal))
        {
            var cell = window.Find("Cell")!.Copy(window.FindBelow("Content")!);
            (cell.Name, cell.Active) = (sprite.Name, true);
            cell.Find("Icon")!.GetComponent<Image>()!.Sprite = sprite;
            cell.Find("Name")!.GetComponent<Text>()!.Content = sprite.Name;
        }
    }
}
