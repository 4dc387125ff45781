namespace Orrin.Client.Reddot;

/// <summary>The red dots that say where something can be done.</summary>
public static partial class RedPointTiperManager
{
    public enum RedPointTippperKind
    {
        None = 0,
        MainViewRedPointTipper = 1,
        RoleRedPointTipper = 2,
        MountRedPointTipper = 20,
        FuncActivityRedPointTipper = 57,
    }

    public static void Initialize() => Unbuilt.Here();

    public static void Release() => Unbuilt.Here();

    /// <summary>Looks at some of them in each frame.</summary>
    public static void MineUpdate() => Unbuilt.Here();

    public static RPTTreeNode? GetRedPointTipper(RedPointTippperKind kind) => Unbuilt.Here<RPTTreeNode?>(null);
}
