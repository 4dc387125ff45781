using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Gives its node the camera's rotation, and adds the node's initial one.</summary>
public sealed class Billboard : Component
{
    private Quaternion _initialRotation;

    /// <summary>The main camera, unless another one is set.</summary>
    public Camera? m_camera { get; set; }

    protected override void OnFirstFrame() => _initialRotation = Node.LocalRotation;

    protected override void OnLateFrame()
    {
        if (m_camera == null)
            m_camera = World.FindByTag("MainCamera")?.GetComponent<Camera>();
        if (m_camera != null)
            Node.Rotation = m_camera.Node.Rotation * _initialRotation;
    }
}

/// <summary>Stretches its node to a target that may move. Without a target the node is destroyed.</summary>
public sealed class EffectFlex : Component
{
    private static readonly Vector3 s_chestOffset = Vector3.UnitY;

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

        var chest = _target.Position + s_chestOffset;
        Node.LookAt(chest);
        Node.LocalScale = new(1, 1, Vector3.Distance(Node.Position, chest));
    }
}

/// <summary>Draws renderers in the order of its list.</summary>
public sealed class RenderQueueKeeper : Component
{
    public List<Renderer> ascArray { get; set; } = [];

    /// <summary>Gives each renderer its own copy of its materials, so that other users of them aren't changed.</summary>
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

/// <summary>Exempts its renderer from frustum culling, for shaders that move vertices out of the mesh's bounds.</summary>
public sealed class DontCullWithFrustum : Component
{
    protected override void OnFirstFrame()
    {
        if (Node.GetComponent<Renderer>() is { } renderer)
            renderer.IsAlwaysDrawn = true;
    }
}
