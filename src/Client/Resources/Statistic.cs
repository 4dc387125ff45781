using Orrin.Engine.Drawing;

namespace Orrin.Client.Resources;

/// <summary>Collects the different materials of a scene.</summary>
public static class Statistic
{
    private static readonly List<Material> s_matList = [];

    public static IReadOnlyList<Material> materials => s_matList;

    public static void Push(object? asset, TYPERES type)
    {
        if (type == TYPERES.ETE_MAT && asset is Material material && !s_matList.Contains(material))
            s_matList.Add(material);
    }

    public static int Useage(TYPERES type) => type == TYPERES.ETE_MAT ? s_matList.Count : 0;

    public static void Clear() => s_matList.Clear();
}
