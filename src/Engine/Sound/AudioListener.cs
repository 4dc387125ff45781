using System.Numerics;
using Orrin.Framework;

namespace Orrin.Engine.Sound;

/// <summary>The point at which the player hears. If there are several, the one that was enabled last counts.</summary>
public sealed class AudioListener : Component
{
    private static readonly List<AudioListener> s_enabled = [];

    /// <summary>The node that determines left and right, such as the camera; null for the listener's own node.</summary>
    [NotStored]
    public Node? View { get; set; }

    [LiveResult]
    public static AudioListener? Active => s_enabled.FindLast(static listener => listener.World == World.Current);

    internal Vector3 Right => (View.OrNull() ?? Node).Right;

    protected internal override void OnEnabled() => s_enabled.Add(this);

    protected internal override void OnDisabled() => s_enabled.Remove(this);
}
