using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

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

/// <summary>Rays that spread from the sun past the things in front of it.</summary>
public sealed class SunShafts : PEBase
{
    private const int ScreenBlendPass = 0, RadialBlurPass = 1, SkyByDepthPass = 2, SkyByColorPass = 3, AddBlendPass = 4;
    private const float BlurRadiusUnit = 1 / 768f;

    private Material? _material;

    public SunShaftsResolution resolution = SunShaftsResolution.Low;
    public ShaftsScreenBlendMode screenBlendMode = ShaftsScreenBlendMode.Screen;

    /// <summary>The source of the rays; the scene's sun unless it is set.</summary>
    public Node? sun;

    /// <summary>The sun's position in the scene's settings; zero leaves the sun where it is.</summary>
    public Vector4 sunPositon;

    /// <summary>1 to 4.</summary>
    public int radialBlurIterations = 2;
    public Color sunColor = Color.White;

    /// <summary>Darker parts of the sky send no rays.</summary>
    public Color sunThreshold = new(0.87f, 0.74f, 0.65f);
    public float sunShaftBlurRadius = 2.5f;
    public float sunShaftIntensity = 1.15f;

    /// <summary>How far from the sun the sky sends rays, as a fraction of the picture's height.</summary>
    public float maxRadius = 0.75f;

    /// <summary>Recognises the sky by its depth instead of its colour.</summary>
    public bool useDepthTexture = true;

    /// <summary>Keeps the sun in front of the camera.</summary>
    public bool updateSunPostionForwardCamera;
    public float sunDistance = 100;
    public float sunHeight = 20;

    public override int Order => (int)PictureOrder.SunShafts;

    protected override bool NeedsDepth => useDepthTexture;

    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Color("_pSunColor", () => sunColor, value => sunColor = value),
        PEParameter.Color("_pSunThreshold", () => sunThreshold, value => sunThreshold = value),
        PEParameter.Vector("_SunPostion", () => sun == null ? default : new(sun.Position, 0), value => sunPositon = value),
        PEParameter.Int("_pRadialBlurIterations", () => radialBlurIterations, value => radialBlurIterations = value),
        PEParameter.Float("_pSunShaftBlurRadius", () => sunShaftBlurRadius, value => sunShaftBlurRadius = value),
        PEParameter.Float("_pSunShaftIntensity", () => sunShaftIntensity, value => sunShaftIntensity = value),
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
        var sunInView = camera.WorldToViewport(sun!.Position);
        if (!IsNearPicture(sunInView))
            return;

        int divider = resolution switch { SunShaftsResolution.High => 1, SunShaftsResolution.Normal => 2, _ => 4 };
        var rays = Pictures.Borrow(source.Width / divider, source.Height / divider);
        _material!.Set("_SunPosition", new Vector4(sunInView, maxRadius));
        _material.Set("_SunThreshold", sunThreshold);
        if (useDepthTexture)
            Pictures.Draw(source, rays, _material, SkyByDepthPass);
        else
            FindSkyByColor(source, rays);
        BlurFromSun(rays);
        _material.Set("_SunColor", sunColor.ToVector() * sunShaftIntensity);
        _material.Set("_ColorBuffer", rays);
        Pictures.Draw(source, destination, _material, screenBlendMode == ShaftsScreenBlendMode.Screen ? ScreenBlendPass : AddBlendPass);
        Pictures.Return(rays);
    }

    private void FindSkyByColor(RenderTexture source, RenderTexture rays)
    {
        var sky = Pictures.Borrow(source.Width, source.Height, source.Format);
        if (World.Atmosphere.Sky.OrNull() is { } skyMaterial)
            Pictures.Draw(null, sky, skyMaterial);
        else
            Pictures.Clear(sky, Node.GetComponent<Camera>()!.Background);
        _material!.Set("_Skybox", sky);
        Pictures.Draw(source, rays, _material, SkyByColorPass);
        Pictures.Return(sky);
    }

    /// <summary>Finds the scene's sun, which may not exist yet when the settings are loaded. False without a visible sun.</summary>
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

    /// <summary>False if the sun is too far outside the picture for rays.</summary>
    private bool IsNearPicture(Vector3 sunInView)
    {
        var nearest = Vector3.Clamp(sunInView, Vector3.Zero, new(1, 1, float.MaxValue));
        return sunInView.Z > 0 && Vector3.Distance(sunInView, nearest) < maxRadius;
    }

    private void BlurFromSun(RenderTexture rays)
    {
        radialBlurIterations = Math.Clamp(radialBlurIterations, 1, 4);
        var scratch = Pictures.Borrow(rays.Width, rays.Height);
        float radius = sunShaftBlurRadius * BlurRadiusUnit;
        for (int i = 1; i <= radialBlurIterations; i++)
        {
            SetRadius(radius);
            Pictures.Draw(rays, scratch, _material!, RadialBlurPass);
            SetRadius(sunShaftBlurRadius * BlurRadiusUnit * 6 * (2 * i - 1));
            Pictures.Draw(scratch, rays, _material!, RadialBlurPass);
            radius = sunShaftBlurRadius * BlurRadiusUnit * 6 * 2 * i;
        }
        Pictures.Return(scratch);

        void SetRadius(float value) => _material!.Set("_BlurRadius4", new Vector4(value, value, 0, 0));
    }
}
