/*
 * Draws growing, fading rings on water and recycles them through a static list.
 * CreateRippleGameObject takes a finished ring or makes a new one, places it and restarts it.
 * OnFrame then ages it and, past its lifetime, hides its node and puts it back in the list. Mesh
 * and picture are shared, but each ring has its own material, because scale and opacity differ
 * from ring to ring.
 */
using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene;

/// <summary>A ring that grows on the water around a unit. Finished rings are used again.</summary>
public sealed class Ripple : Component
{
    /// <summary>
    /// Growth over this time is 2.4 * 1.2 = 2.88, so a ring that starts between 1 and 1.2 ends at
    /// about 3.9 to 4.1, close to the 4 that fills the mesh.
    /// </summary>
    private const float LifetimeSeconds = 1.2f;

    /// <summary>In units of the shader's scale. At 4, the picture fills the mesh.</summary>
    private const float GrowthPerSecond = 2.4f;

    private const float MeshWidth = 1.5f;
    private const string PicturePath = "Textures/Shader/ripple";

    private static readonly List<Ripple> s_finished = [];
    private static readonly Mesh s_mesh = BuildShareWaterMesh();
    private static Texture? s_picture;
    private static bool s_isLoading;

    private Material _material = null!;
    private float _age;
    private float _startSize;

    /// <summary>Starts a ring. Until the picture is loaded, which the first call requests, nothing is shown.</summary>
    public static void CreateRippleGameObject(Vector3 worldPostion)
    {
        if (s_picture == null)
        {
            LoadPicture();
            return;
        }

        s_finished.RemoveAll(static ripple => ripple == null);
        var ripple = s_finished.Count > 0
            ? s_finished[0]
            : new Node("Ripple") { Layer = GameLayer.Layer_Water }.AddComponent<Ripple>();
        s_finished.Remove(ripple);
        ripple.Node.Position = worldPostion;
        // Reset writes to the material that OnCreated makes, so OnCreated must have run by now.
        ripple.Reset();
        ripple.Node.Active = true;
    }

    /// <summary>Starts again, at a slightly different size.</summary>
    public void Reset()
    {
        (_age, _startSize) = (0, 1 + (0.2f * Random.Shared.NextSingle()));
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
        if (_age < LifetimeSeconds)
            return;
        Node.Active = false;
        s_finished.Add(this);
    }

    private static Mesh BuildShareWaterMesh()
    {
        const float half = MeshWidth / 2;
        return new("ripple")
        {
            Positions = [new(-half, 0, -half), new(-half, 0, half), new(half, 0, half), new(half, 0, -half)],
            Normals = [Vector3.UnitY, Vector3.UnitY, Vector3.UnitY, Vector3.UnitY],
            Uv = [new(0, 1), new(0, 0), new(1, 0), new(1, 1)],
            Triangles = [0, 1, 2, 0, 2, 3],
        };
    }

    private static void LoadPicture()
    {
        // Ripples asked for during loading don't request the picture again. If the result isn't a
        // texture, s_picture stays null and the next ripple starts a new request.
        if (s_isLoading)
            return;
        s_isLoading = true;
        ResourceManagerEx.LoadRes(PicturePath, static loaded =>
        {
            s_isLoading = false;
            s_picture = (loaded[0] as Texture).OrNull();
        }, LoadedWeight.Low, TYPERES.ETE_TEXTURE2D_PNG);
    }

    private void Show()
    {
        _material.Set("_Scale", _startSize + (GrowthPerSecond * _age));
        // OnFrame calls this before it checks the age, so the age can exceed the lifetime: 1 -
        // 1.25 / 1.2 is negative and is held at 0.
        _material.Color = new(0.5f, 0.5f, 0.5f, Math.Max(0, 1 - (_age / LifetimeSeconds)));
    }
}
