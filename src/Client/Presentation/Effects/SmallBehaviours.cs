using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Turns its node towards whoever looks, by its own turn more.</summary>
public sealed class Billboard : Component
{
    private Quaternion _direction;

    /// <summary>The main camera, unless another one is set.</summary>
    public Camera? m_camera { get; set; }

    protected override void OnFirstFrame() => _direction = Node.LocalRotation;

    protected override void OnLateFrame()
    {
        if (m_camera == null)
            m_camera = World.FindByTag("MainCamera")?.GetComponent<Camera>();
        if (m_camera != null)
            Node.Rotation = m_camera.Node.Rotation * _direction;
    }
}

/// <summary>Stretches its node from where it is to somebody who may move. Without him it ends.</summary>
public sealed class EffectFlex : Component
{
    private static readonly Vector3 s_chest = Vector3.UnitY;

    private CGameObject? _target;

    public void FollowTartget(CGameObject? goTarget)
    {
        _target = goTarget;
        if (goTarget is null)
            Node.Destroy();
    }

    protected override void OnFrame()
    {
        if (_target is null)
        {
            Node.Destroy();
            return;
        }

        var aim = _target.Position + s_chest;
        Node.LookAt(aim);
        Node.LocalScale = new(1, 1, Vector3.Distance(Node.Position, aim));
    }
}

/// <summary>Has renderers drawn in the order of its list.</summary>
public sealed class RenderQueueKeeper : Component
{
    public List<Renderer> ascArray { get; set; } = [];

    /// <summary>Gives each renderer materials of its own, so that others who share them stay as they are.</summary>
    public bool instanceMaterial { get; set; } = true;

    public void SetRenderQueue()
    {
        int queue = int.MinValue;
        foreach (var renderer in ascArray)
        {
            if (renderer == null)
                continue;
            if (instanceMaterial)
                renderer.OwnMaterials();
            var material = renderer.Material;
            if (material != null)
                queue = material.Queue = material.Queue > queue ? material.Queue : queue + 1;
        }
    }

    protected override void OnFirstFrame() => SetRenderQueue();
}

/// <summary>Has its node drawn wherever the camera looks: what a shader moves may lie elsewhere than its mesh.</summary>
public sealed class DontCullWithFrustum : Component
{
    protected override void OnFirstFrame()
    {
        if (Node.GetComponent<Renderer>() is { } renderer)
            renderer.IsAlwaysDrawn = true;
    }
}
