using Orrin.Engine;

namespace Orrin.Client.Movement;

/// <summary>An arrow over the role that shows the way.</summary>
public sealed class DirectionArrowForWorld : Component
{
    public enum ArrowTargetType
    {
        None = 0,

        /// <summary>A place.</summary>
        Vector = 1,

        /// <summary>A node.</summary>
        Transform = 2,
    }

    public enum ArrowDirType
    {
        WithDirY = 0,
        WithY = 1,
        WithoutY = 2,
    }

    /// <summary>In the guided battle, marks the place itself too.</summary>
    public static bool showGuidePoint { get; set; }

    public void Init() => Unbuilt.Here();

    public void SetArrowState(bool real) => Unbuilt.Here();

    /// <param name="args">The place or the node.</param>
    public static void SetTarget(ArrowTargetType type, ArrowDirType dirType, params object?[]? args) => Unbuilt.Here();
}
