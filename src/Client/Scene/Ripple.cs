using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene;

/// <summary>A ring on the water that grows around somebody who wades. Afterwards it waits until the next one is needed.</summary>
public sealed class Ripple : Component
{
    private const float Lifetime = 1.2f;
    private const float Growth = 2.4f;
    private const float Width = 1.5f;
    private const string PicturePath = "Textures/Shader/ripple";

    private static readonly List<Ripple> s_destroyRipples = [];
    private static readonly Mesh s_mesh = BuildShareWaterMesh();
    private static Texture? s_picture;
    private static bool s_isAsked;

    private Material _material = null!;
    private float _age;
    private float _firstSize;

    /// <summary>Lets one begin. The first time it only fetches their picture.</summary>
    public static void CreateRippleGameObject(Vector3 worldPostion)
    {
        if (s_picture == null)
        {
            Ask();
            return;
        }

        s_destroyRipples.RemoveAll(static ripple => ripple == null);
        var ripple = s_destroyRipples.Count > 0
            ? s_destroyRipples[0]
            : new Node("Ripple") { Layer = GameLayer.Layer_Water }.AddComponent<Ripple>();
        s_destroyRipples.Remove(ripple);
        ripple.Node.Position = worldPostion;
        ripple.Reset();
        ripple.Node.Active = true;
    }

    /// <summary>Begins anew, a little larger or smaller than before.</summary>
    public void Reset()
    {
        (_age, _firstSize) = (0, 1 + (0.2f * Random.Shared.NextSingle()));
        Show();
    }

    protected override void OnCreated()
    {
        var renderer = Node.AddComponent<MeshRenderer>();
        (renderer.CastsShadows, renderer.ReceivesShadows) = (false, false);
        renderer.Mesh = s_mesh;
        renderer.Material = _material = new("Vururodidi/Ripple");
        _material.MainTexture = s_picture;
    }

    protected override void OnFrame()
    {
        _age += (float)World.Clock.FrameTime;
        Show();
        if (_age < Lifetime)
            return;
        Node.Active = false;
        s_destroyRipples.Add(this);
    }

    private static Mesh BuildShareWaterMesh()
    {
        const float half = Width / 2;
        return new("ripple")
        {
            Positions = [new(-half, 0, -half), new(-half, 0, half), new(half, 0, half), new(half, 0, -half)],
            Normals = [Vector3.UnitY, Vector3.UnitY, Vector3.UnitY, Vector3.UnitY],
            Uv = [new(0, 1), new(0, 0), new(1, 0), new(1, 1)],
            Triangles = [0, 1, 2, 0, 2, 3],
        };
    }

    private static void Ask()
    {
        if (s_isAsked)
            return;
        s_isAsked = true;
        ResourceManagerEx.LoadRes(PicturePath, static loaded =>
        {
            s_isAsked = false;
            s_picture = (loaded[0] as Texture).OrNull();
        }, LoadedWeight.Low, TYPERES.ETE_TEXTURE2D_PNG);
    }

    private void Show()
    {
        _material.Set("_Scale", _firstSize + (Growth * _age));
        _material.Color = new(0.5f, 0.5f, 0.5f, Math.Max(0, 1 - (_age / Lifetime)));
    }
}
