using Orrin.Engine.Drawing;

namespace Orrin.Client.Resources;

/// <summary>The different materials of a scene, gathered while somebody wants to know.</summary>
public static class Statistic
{
    private static readonly List<Material> matList = [];

    public static IReadOnlyList<Material> materials => matList;

    public static void Push(object? asset, TYPERES type)
    {
        if (type == TYPERES.ETE_MAT && asset is Material material && !matList.Contains(material))
            matList.Add(material);
    }

    public static int Useage(TYPERES type) => type == TYPERES.ETE_MAT ? matList.Count : 0;

    public static void Clear() => matList.Clear();
}
