using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Presentation;

public enum TonemapperType
{
    SimpleReinhard = 0,

    /// <summary>Follows <see cref="AdvanceTonemapping.remapCurve"/>.</summary>
    UserCurve = 1,
    Hable = 2,
    Photographic = 3,
    OptimizedHejiDawson = 4,

    /// <summary>Gets used to how bright the scene is.</summary>
    AdaptiveReinhard = 5,

    /// <summary>Takes the brightest place for white as well.</summary>
    AdaptiveReinhardAutoWhite = 6,
}

/// <summary>The side of the picture by which the brightness of a scene is judged.</summary>
public enum AdaptiveTexSize
{
    Square16 = 16,
    Square32 = 32,
    Square64 = 64,
    Square128 = 128,
    Square256 = 256,
    Square512 = 512,
    Square1024 = 1024,
}

/// <summary>Brings light that is brighter than white into the range of the screen.</summary>
public sealed class AdvanceTonemapping : PEBase
{
    private const int Adapt = 0, Measure = 1, GetUsed = 2, Begin = 3, FollowCurve = 4, Hable = 5, Reinhard = 6, HejiDawson = 7,
        Photographic = 8, Halve = 9, AdaptWhite = 10;
    private const int CurveSteps = 256;
    private const float Least = 0.001f;

    private Material? _material;
    private Texture? _curve;
    private Curve? _paintedCurve;

    /// <summary>One pixel: the brightness that the eye is used to.</summary>
    private RenderTexture? _luminance;

    public TonemapperType type = TonemapperType.Photographic;
    public AdaptiveTexSize adaptiveTextureSize = AdaptiveTexSize.Square256;

    /// <summary>From the brightness in the scene to that on the screen.</summary>
    public Curve remapCurve = new() { Keys = [new(0, 0, 0.5f, 0.5f), new(2, 1, 0.5f, 0.5f)] };
    public float exposureAdjustment = 1.5f;
    public float middleGrey = 0.4f;
    public float white = 2;
    public float adaptionSpeed = 1.5f;

    public override int Order => (int)PictureOrder.Tones;

    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Whole("_pTonemapperType", () => (int)type, value => type = (TonemapperType)value),
        PEParameter.Whole("_pAdaptiveTexSize", () => (int)adaptiveTextureSize, value => adaptiveTextureSize = (AdaptiveTexSize)value),
    ];

    /// <summary>Scenes can't choose: the camera's own values stay.</summary>
    public override void LoadParams() { }

    public bool CheckResources() => Prepare(ref _material, "Vururodidi/Effect/Tonemapper");

    protected override void OnEnabled()
    {
        base.OnEnabled();
        CheckSupport(needDepth: false, needHdr: true);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (Node.GetComponent<Camera>() is { } camera)
            camera.HasHighRange = false;
        _luminance.OrNull()?.Release();
        _curve.OrNull()?.Release();
        (_luminance, _curve) = (null, null);
    }

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (!CheckResources())
            return;
        exposureAdjustment = Math.Max(exposureAdjustment, Least);
        _material!.Set("_ExposureAdjustment", type == TonemapperType.OptimizedHejiDawson ? 0.5f * exposureAdjustment : exposureAdjustment);
        switch (type)
        {
            case TonemapperType.SimpleReinhard: Pictures.Draw(source, destination, _material, Reinhard); break;
            case TonemapperType.Hable: Pictures.Draw(source, destination, _material, Hable); break;
            case TonemapperType.Photographic: Pictures.Draw(source, destination, _material, Photographic); break;
            case TonemapperType.OptimizedHejiDawson: Pictures.Draw(source, destination, _material, HejiDawson); break;
            case TonemapperType.UserCurve:
                _material.Set("_RangeScale", UpdateCurve());
                _material.Set("_Curve", _curve);
                Pictures.Draw(source, destination, _material, FollowCurve);
                break;
            case TonemapperType.AdaptiveReinhard or TonemapperType.AdaptiveReinhardAutoWhite:
                MeasureLight(source);
                middleGrey = Math.Max(middleGrey, Least);
                _material.Set("_HdrParams", new Vector4(middleGrey, middleGrey, middleGrey, white * white));
                _material.Set("_SmallTex", _luminance);
                Pictures.Draw(source, destination, _material, type == TonemapperType.AdaptiveReinhard ? Adapt : AdaptWhite);
                break;
            default:
                LogSystem.LogError("No valid adaptive tonemapper type found!");
                break;
        }
    }

    /// <summary>Halves the picture until one pixel is left, and lets the eye get used to that a little.</summary>
    private void MeasureLight(RenderTexture source)
    {
        bool isFresh = _luminance == null;
        _luminance = _luminance.OrNull() ?? new(1, 1, hasDepth: false, TextureFormat.HalfRgba, "luminance");
        int side = (int)adaptiveTextureSize;
        var whole = Borrow(side);
        Pictures.Copy(source, whole);
        var last = Borrow(side /= 2);
        Pictures.Draw(whole, last, _material!, Measure);
        Pictures.Return(whole);
        while (side > 1)
        {
            var next = Borrow(side /= 2);
            if (type == TonemapperType.AdaptiveReinhardAutoWhite)
                Pictures.Draw(last, next, _material!, Halve);
            else
                Pictures.Copy(last, next);
            Pictures.Return(last);
            last = next;
        }

        adaptionSpeed = Math.Max(adaptionSpeed, Least);
        _material!.Set("_AdaptionSpeed", adaptionSpeed);
        Pictures.Draw(last, _luminance, _material, isFresh ? Begin : GetUsed);
        Pictures.Return(last);

        static RenderTexture Borrow(int side) => Pictures.Borrow(side, side, TextureFormat.HalfRgba);
    }

    /// <summary>Paints the curve, if it is another one, and returns by what brightness is scaled to find its place there.</summary>
    private float UpdateCurve()
    {
        float range = remapCurve.Keys is [.., var last] ? last.Time : 1;
        if (_curve != null && _paintedCurve == remapCurve)
            return 1 / range;
        _curve = _curve.OrNull() ?? new(CurveSteps, 1, name: "tones") { Repeats = false, KeepsPixels = true };
        _paintedCurve = remapCurve;
        for (int i = 0; i < CurveSteps; i++)
        {
            float value = remapCurve.Evaluate(i / (CurveSteps - 1f) * range);
            _curve.SetPixel(i, 0, new(value, value, value));
        }
        return 1 / range;
    }
}
