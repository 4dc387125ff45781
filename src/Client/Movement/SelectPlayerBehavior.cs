namespace Orrin.Client.Movement;

/// <summary>Shows who was touched in the scene.</summary>
public static partial class SelectPlayerBehavior
{
    /// <summary>Once a frame.</summary>
    public static void MineUpdate() => Unbuilt.Here();
}
