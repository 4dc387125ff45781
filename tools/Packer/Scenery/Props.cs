/*
 * Joins the sets of props into one lookup by name; ToDictionary throws on a duplicate key, so
 * names must be unique across the sets.
 */
using System.Linq;

namespace Orrin.Packer.Scenery;

internal static class Props
{
    public static readonly IReadOnlyDictionary<string, Prop> All =
        new[] { Trees.All, Stones.All, Houses.All, Market.All, Wares.All, Furniture.All, Waterside.All, Walls.All,
            Temples.All, Finds.All, Camps.All }
            .SelectMany(props => props).ToDictionary(prop => prop.Key, prop => prop.Value);

    public static string TemplateOf(string name) => $"Prefabs/Scene/{name}";
}
