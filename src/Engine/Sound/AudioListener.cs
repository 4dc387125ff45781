using System.Numerics;
using Orrin.Framework;

namespace Orrin.Engine.Sound;

/// <summary>The ears of the player. Of several, the one enabled last hears.</summary>
public sealed class AudioListener : Component
{
    private static readonly List<AudioListener> s_live = [];

    /// <summary>Whose left and right count, such as those of the camera; else the ears' own.</summary>
    [NotStored]
    public Node? View { get; set; }

    [LiveResult]
    public static AudioListener? Active => s_live.FindLast(static ears => ears.World == World.Current);

    internal Vector3 Right => (View.OrNull() ?? Node).Right;

    protected internal override void OnEnabled() => s_live.Add(this);

    protected internal override void OnDisabled() => s_live.Remove(this);
}
