using Orrin.Engine.Drawing;

namespace Orrin.Client.Resources;

/// <summary>Collects the different materials that are given to <see cref="Push"/>, which nothing calls.</summary>
public static class Statistic
{
    private static readonly List<Material> s_materials = [];

    public static IReadOnlyList<Material> materials => s_materials;

    public static void Push(object? asset, TYPERES type)
    {
        if (type == TYPERES.ETE_MAT && asset is Material material && !s_materials.Contains(material))
            s_materials.Add(material);
    }

    public static int Useage(TYPERES type) => type == TYPERES.ETE_MAT ? s_materials.Count : 0;

    public static void Clear() => s_materials.Clear();
}
