using System.Linq;

namespace Orrin.Packer.Scenery;

/// <summary>Every thing that scenes can be furnished with, by name.</summary>
internal static class Props
{
    public static readonly IReadOnlyDictionary<string, Prop> All =
        new[] { Trees.All, Stones.All, Houses.All, Market.All, Wares.All, Furniture.All, Waterside.All, Walls.All,
            Temples.All, Finds.All, Camps.All }
            .SelectMany(kinds => kinds).ToDictionary(kind => kind.Key, kind => kind.Value);

    public static string TemplateOf(string name) => $"Prefabs/Scene/{name}";
}
