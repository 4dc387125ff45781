/*
 * Maps a high-range picture to the range of the screen with the shader pass of the chosen type.
 * The fixed types need only the exposure. For UserCurve, UpdateCurve first turns remapCurve into a
 * lookup texture; for the adaptive types, UpdateLuminance first measures the scene. The adapted
 * luminance stays in _luminance from one picture to the next, so their result also depends on
 * earlier pictures. Disabling the effect releases both textures that it keeps.
 */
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
    /// <summary>
    /// Gets half the exposure of the other types.
    /// </summary>
    OptimizedHejiDawson = 4,

    /// <summary>Adapts to the brightness of the scene.</summary>
    AdaptiveReinhard = 5,

    /// <summary>Also adapts the brightness that becomes white.</summary>
    AdaptiveReinhardAutoWhite = 6,
}

/// <summary>The side in pixels of the texture in which the scene's brightness is measured.</summary>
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

/// <summary>Maps colours that are brighter than white to the range of the screen.</summary>
public sealed class AdvanceTonemapping : PEBase
{
    /// <summary>Passes of the shader.</summary>
    private const int AdaptiveReinhard = 0, MeasureLuminance = 1, AdaptLuminance = 2, InitLuminance = 3, UserCurve = 4,
        Hable = 5, Reinhard = 6, HejiDawson = 7, Photographic = 8, MaxDownsample = 9, AdaptiveReinhardAutoWhite = 10;
    private const int CurvePixels = 256;

    /// <summary>The minimum of the exposure, the middle grey and the adaption speed.</summary>
    private const float MinValue = 0.001f;

    private Material? _material;
    private Texture? _curveTexture;
    /// <summary>
    /// The curve last written to _curveTexture, by which UpdateCurve sees whether it must write
    /// again.
    /// </summary>
    private Curve? _curveInTexture;

    /// <summary>One pixel: the luminance to which the eye has adapted.</summary>
    private RenderTexture? _luminance;

    public TonemapperType type = TonemapperType.Photographic;
    public AdaptiveTexSize adaptiveTextureSize = AdaptiveTexSize.Square256;

    /// <summary>Maps a brightness in the scene to one on the screen.</summary>
    public Curve remapCurve = new() { Keys = [new(0, 0, 0.5f, 0.5f), new(2, 1, 0.5f, 0.5f)] };
    public float exposureAdjustment = 1.5f;
    /// <summary>
    /// This, white and adaptionSpeed only matter to the adaptive types.
    /// </summary>
    public float middleGrey = 0.4f;
    public float white = 2;
    public float adaptionSpeed = 1.5f;

    public override int Order => (int)PictureOrder.Tonemapping;

    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Int("_pTonemapperType", () => (int)type, value => type = (TonemapperType)value),
        PEParameter.Int("_pAdaptiveTexSize", () => (int)adaptiveTextureSize, value => adaptiveTextureSize = (AdaptiveTexSize)value),
    ];

    /// <summary>Scenes don't set these values: the camera's own stay.</summary>
    public override void LoadParams() { }

    public bool CheckResources() => Prepare(ref _material, "Vururodidi/Effect/Tonemapper");

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // The passes map values above white, which a target without high range would already have
        // cut off.
        CheckSupport(needDepth: false, needHdr: true);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (Node.GetComponent<Camera>() is { } camera)
            camera.HasHighRange = false;
        // Unlike the borrowed textures, these two belong to this object. Once they are null, the
        // next picture creates them anew, so the adaption starts afresh and the curve is written
        // again.
        _luminance.OrNull()?.Release();
        _curveTexture.OrNull()?.Release();
        (_luminance, _curveTexture) = (null, null);
    }

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (!CheckResources())
            return;
        exposureAdjustment = Math.Max(exposureAdjustment, MinValue);
        _material!.Set("_ExposureAdjustment", type == TonemapperType.OptimizedHejiDawson ? 0.5f * exposureAdjustment : exposureAdjustment);
        // The numbers of the types aren't those of the passes: SimpleReinhard is 0, but its pass
        // is 6.
        switch (type)
        {
            case TonemapperType.SimpleReinhard: Pictures.Draw(source, destination, _material, Reinhard); break;
            case TonemapperType.Hable: Pictures.Draw(source, destination, _material, Hable); break;
            case TonemapperType.Photographic: Pictures.Draw(source, destination, _material, Photographic); break;
            case TonemapperType.OptimizedHejiDawson: Pictures.Draw(source, destination, _material, HejiDawson); break;
            case TonemapperType.UserCurve:
                // UpdateCurve has to run before _Curve is set, since it may create the texture.
                _material.Set("_RangeScale", UpdateCurve());
                _material.Set("_Curve", _curveTexture);
                Pictures.Draw(source, destination, _material, UserCurve);
                break;
            case TonemapperType.AdaptiveReinhard or TonemapperType.AdaptiveReinhardAutoWhite:
                // Creates _luminance if needed, so this comes before _SmallTex is set.
                UpdateLuminance(source);
                middleGrey = Math.Max(middleGrey, MinValue);
                // White goes in squared, as Reinhard's extended formula uses it: 2 becomes 4.
                _material.Set("_HdrParams", new Vector4(middleGrey, middleGrey, middleGrey, white * white));
                _material.Set("_SmallTex", _luminance);
                Pictures.Draw(source, destination, _material,
                    type == TonemapperType.AdaptiveReinhard ? AdaptiveReinhard : AdaptiveReinhardAutoWhite);
                break;
            default:
                LogSystem.LogError("No valid adaptive tonemapper type found!");
                break;
        }
    }

    /// <summary>Downsamples the picture to one pixel, and moves the adapted luminance towards it.</summary>
    private void UpdateLuminance(RenderTexture source)
    {
        // Must be read before the next line creates the texture. A new one holds no earlier
        // luminance to adapt from, so it is filled by InitLuminance.
        bool isFirst = _luminance == null;
        _luminance = _luminance.OrNull() ?? new(1, 1, hasDepth: false, TextureFormat.HalfRgba, "luminance");
        int side = (int)adaptiveTextureSize;
        var whole = Borrow(side);
        Pictures.Copy(source, whole);
        var last = Borrow(side /= 2);
        Pictures.Draw(whole, last, _material!, MeasureLuminance);
        Pictures.Return(whole);
        // The sides are powers of two, so halving ends at exactly 1: 256 is measured into 128, and
        // seven more steps lead to one pixel. Each texture is returned once the next is filled, so
        // no more than two are borrowed at a time.
        while (side > 1)
        {
            var next = Borrow(side /= 2);
            // Only the type that also adapts white goes down through MaxDownsample.
            if (type == TonemapperType.AdaptiveReinhardAutoWhite)
                Pictures.Draw(last, next, _material!, MaxDownsample);
            else
                Pictures.Copy(last, next);
            Pictures.Return(last);
            last = next;
        }

        adaptionSpeed = Math.Max(adaptionSpeed, MinValue);
        _material!.Set("_AdaptionSpeed", adaptionSpeed);
        Pictures.Draw(last, _luminance, _material, isFirst ? InitLuminance : AdaptLuminance);
        Pictures.Return(last);

        // Half floats keep luminances above 1, which eight bits per channel would cut off.
        static RenderTexture Borrow(int side) => Pictures.Borrow(side, side, TextureFormat.HalfRgba);
    }

    /// <summary>Writes the curve to its texture unless it is there. Returns the factor from brightness to texture coordinate.</summary>
    private float UpdateCurve()
    {
        // The time of the last key is the brightest value the texture covers. The default curve
        // ends at 2, so the factor is 0.5 and a brightness of 2 lands on coordinate 1. A curve
        // without keys counts as ending at 1.
        float range = remapCurve.Keys is [.., var last] ? last.Time : 1;
        if (_curveTexture != null && _curveInTexture == remapCurve)
            return 1 / range;
        // Without repeating, brightness beyond the last key takes the last pixel instead of
        // starting again at the dark end.
        _curveTexture = _curveTexture.OrNull() ?? new(CurvePixels, 1, name: "tones") { Repeats = false, KeepsPixels = true };
        _curveInTexture = remapCurve;
        for (int i = 0; i < CurvePixels; i++)
        {
            // Dividing by 255 puts the first pixel at 0 and the last exactly on the last key. With
            // a range of 2, pixel 51 holds the curve's value at 0.4.
            float value = remapCurve.Evaluate(i / (CurvePixels - 1f) * range);
            _curveTexture.SetPixel(i, 0, new(value, value, value));
        }
        return 1 / range;
    }
}
