/*
 * Shows a marker model below the component's node. The load starts on creation and ends later, so
 * a visibility request made before then is only remembered, and OnLoaded applies it to the new
 * marker.
 */
using System.Numerics;
using Orrin.Client.Resources;

namespace Orrin.Client.Objects;

/// <summary>Shows the area that a monster watches while it isn't fighting.</summary>
public sealed class MonsterWarningArea : Component
{
    private const string Marker = ResourceDefine.EffectsModelPath + "EModel_Warning_02";

    private static readonly Vector3 s_markerOffset = new(0, 0.3f, 0);

    private Node? _marker;
    private bool _isShown = true;

    public void SetWarningArea(bool b)
    {
        _isShown = b;
        _marker.OrNull()?.SetActiveSelf(b);
    }

    protected override void OnCreated() => ResourceManagerEx.LoadRes(Marker, OnLoaded, LoadedWeight.Low, TYPERES.ETE_PREFAB);

    private void OnLoaded(params object?[] args)
    {
        // No marker is made if the component has gone by the time the load ends, or if nothing
        // could be instantiated.
        if (this == null || CacheObjects.Instantiate(args[0]) is not { } marker)
            return;
        _marker = marker;
        marker.AttachTo(Node);
        marker.LocalPosition = s_markerOffset;
        marker.Active = _isShown;
    }
}
