using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>How fine the rays are.</summary>
public enum SunShaftsResolution
{
    Low = 0,
    Normal = 1,
    High = 2,
}

public enum ShaftsScreenBlendMode
{
    Screen = 0,
    Add = 1,
}

/// <summary>Rays that spread from the sun past whatever stands before it.</summary>
public sealed class SunShafts : PEBase
{
    private const int OnScreen = 0, Spread = 1, SeenSky = 2, LikeSky = 3, Added = 4;
    private const float Pixel = 1 / 768f;

    private Material? _material;

    public SunShaftsResolution resolution = SunShaftsResolution.Low;
    public ShaftsScreenBlendMode screenBlendMode = ShaftsScreenBlendMode.Screen;

    /// <summary>Where the light comes from. The scene's sun when nobody sets it.</summary>
    public Node? sun;

    /// <summary>Where the scene wants the sun; nothing leaves it where it is.</summary>
    public Vector4 sunPositon;

    /// <summary>1 to 4.</summary>
    public int radialBlurIterations = 2;
    public Color sunColor = Color.White;

    /// <summary>Sky that is darker sends no rays.</summary>
    public Color sunThreshold = new(0.87f, 0.74f, 0.65f);
    public float sunShaftBlurRadius = 2.5f;
    public float sunShaftIntensity = 1.15f;

    /// <summary>How far around the sun the sky shines, as a part of the picture.</summary>
    public float maxRadius = 0.75f;

    /// <summary>Distances tell what is sky. Otherwise it is whatever looks like it.</summary>
    public bool useDepthTexture = true;

    /// <summary>The sun stays before the camera, wherever that looks.</summary>
    public bool updateSunPostionForwardCamera;
    public float sunDistance = 100;
    public float sunHeight = 20;

    public override int Order => (int)PictureOrder.SunRays;

    protected override bool NeedsDepth => useDepthTexture;

    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Color("_pSunColor", () => sunColor, value => sunColor = value),
        PEParameter.Color("_pSunThreshold", () => sunThreshold, value => sunThreshold = value),
        PEParameter.Vector("_SunPostion", () => sun == null ? default : new(sun.Position, 0), value => sunPositon = value),
        PEParameter.Whole("_pRadialBlurIterations", () => radialBlurIterations, value => radialBlurIterations = value),
        PEParameter.Number("_pSunShaftBlurRadius", () => sunShaftBlurRadius, value => sunShaftBlurRadius = value),
        PEParameter.Number("_pSunShaftIntensity", () => sunShaftIntensity, value => sunShaftIntensity = value),
    ];

    public override void LoadParams()
    {
        base.LoadParams();
        sun = null;
    }

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (!FindSun() || Node.GetComponent<Camera>() is not { } camera || !Prepare(ref _material, "Vururodidi/Effect/SunShaftsComposite"))
            return;
        if (updateSunPostionForwardCamera)
            sun!.Position = camera.Node.Position + Vector3.Transform(new(0, sunHeight, sunDistance), camera.Node.Rotation);
        var place = camera.WorldToViewport(sun!.Position);
        if (!Reaches(place))
            return;

        int divider = resolution switch { SunShaftsResolution.High => 1, SunShaftsResolution.Normal => 2, _ => 4 };
        var rays = Pictures.Borrow(source.Width / divider, source.Height / divider);
        _material!.Set("_SunPosition", new Vector4(place, maxRadius));
        _material.Set("_SunThreshold", sunThreshold);
        if (useDepthTexture)
            Pictures.Draw(source, rays, _material, SeenSky);
        else
            DrawLikeSky(source, rays);
        SpreadFromSun(rays);
        _material.Set("_SunColor", sunColor.ToVector() * sunShaftIntensity);
        _material.Set("_ColorBuffer", rays);
        Pictures.Draw(source, destination, _material, screenBlendMode == ShaftsScreenBlendMode.Screen ? OnScreen : Added);
        Pictures.Return(rays);
    }

    private void DrawLikeSky(RenderTexture source, RenderTexture rays)
    {
        var sky = Pictures.Borrow(source.Width, source.Height, source.Format);
        if (World.Atmosphere.Sky.OrNull() is { } look)
            Pictures.Draw(null, sky, look);
        else
            Pictures.Clear(sky, Node.GetComponent<Camera>()!.Background);
        _material!.Set("_Skybox", sky);
        Pictures.Draw(source, rays, _material, LikeSky);
        Pictures.Return(sky);
    }

    /// <summary>The scene's sun comes later than the scene's settings.</summary>
    private bool FindSun()
    {
        if (sun == null)
        {
            sun = GameScene.mainScene?.sunIns.OrNull();
            if (sun != null && sunPositon != default)
                sun.Position = sunPositon.AsVector3();
        }
        return sun != null && sun.ActiveInTree;
    }

    /// <summary>Whether some of the sky that shines is in the picture, or near enough beside it.</summary>
    private bool Reaches(Vector3 place)
    {
        var inPicture = Vector3.Clamp(place, Vector3.Zero, new(1, 1, float.MaxValue));
        return place.Z > 0 && Vector3.Distance(place, inPicture) < maxRadius;
    }

    private void SpreadFromSun(RenderTexture rays)
    {
        radialBlurIterations = Math.Clamp(radialBlurIterations, 1, 4);
        var other = Pictures.Borrow(rays.Width, rays.Height);
        float reach = sunShaftBlurRadius * Pixel;
        for (int i = 1; i <= radialBlurIterations; i++)
        {
            SetReach(reach);
            Pictures.Draw(rays, other, _material!, Spread);
            SetReach(sunShaftBlurRadius * Pixel * 6 * (2 * i - 1));
            Pictures.Draw(other, rays, _material!, Spread);
            reach = sunShaftBlurRadius * Pixel * 6 * 2 * i;
        }
        Pictures.Return(other);

        void SetReach(float part) => _material!.Set("_BlurRadius4", new Vector4(part, part, 0, 0));
    }
}
