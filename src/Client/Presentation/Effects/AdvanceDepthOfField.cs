using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

public enum BlurType
{
    DiscBlur = 0,

    /// <summary>Drawn as a disc, too.</summary>
    DX11 = 1,
}

public enum BlurSampleCount
{
    Low = 0,
    Medium = 1,
    High = 2,
}

/// <summary>Blurs what is nearer or further than the focus. Pictures of people use it, and films.</summary>
public sealed class AdvanceDepthOfField : PEBase
{
    private const int Softness = 0, Widen = 2, NearSoftness = 4, Smaller = 6, FewSamples = 11, Mix = 12, SoftnessAndNear = 13,
        ShowFocus = 16, ManySamples = 17,
        FineMix = 18, WholeScreen = 23;

    private Material? _material;

    /// <summary>Tints what is out of focus instead of blurring it.</summary>
    public bool visualizeFocus;

    /// <summary>Where the picture is sharp, in metres before the camera.</summary>
    public float focalLength = 10;

    /// <summary>How deep the sharp part is: 0 to 2, as a part of what the camera sees.</summary>
    public float focalSize = 0.05f;

    /// <summary>How quickly things get soft, below 1.</summary>
    public float aperture = 0.5f;

    /// <summary>Who stays sharp, in place of <see cref="focalLength"/>.</summary>
    public Node? focalTransform;
    public float maxBlurSize = 2;

    /// <summary>Blurs in the picture's full size.</summary>
    public bool highResolution = true;
    public BlurType blurType = BlurType.DiscBlur;
    public BlurSampleCount blurSampleCount = BlurSampleCount.High;

    /// <summary>What is near spreads over the sharp things behind it.</summary>
    public bool nearBlur;
    public float foregroundOverlap = 1;

    /// <summary>Blurs everything, by at least <see cref="blurScreenIntensity"/>.</summary>
    public bool blurScreen;
    public float blurScreenIntensity = 0.4f;

    public override int Order => (int)PictureOrder.Focus;

    protected override bool NeedsDepth => true;

    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Number("_pFocalLength", () => focalLength, value => focalLength = value),
        PEParameter.Number("_pFocalSize", () => focalSize, value => focalSize = value),
        PEParameter.Number("_pAperture", () => aperture, value => aperture = value),
        PEParameter.Number("_pMaxBlurSize", () => maxBlurSize, value => maxBlurSize = value),
        PEParameter.Whole("_pBlurScreen", () => blurScreen ? 1 : 0, value => blurScreen = value > 0),
        PEParameter.Number("_pBlurScreenIntensity", () => blurScreenIntensity, value => blurScreenIntensity = value),
    ];

    public bool CheckResources() => Prepare(ref _material, "Vururodidi/Effect/Dof/DepthOfFieldHdr");

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (!CheckResources() || Node.GetComponent<Camera>() is not { } camera)
            return;
        aperture = Math.Max(aperture, 0);
        maxBlurSize = Math.Max(maxBlurSize, 0.1f);
        focalSize = Math.Clamp(focalSize, 0, 2);
        float width = highResolution && !visualizeFocus ? 2 * maxBlurSize : maxBlurSize;
        _material!.Set("_CurveParams", new Vector4(1, focalSize, 1 / (1 - Math.Min(aperture, 0.99f)) - 1, FocalDistance(camera)));

        // Softness is noted in a copy: the camera's own picture holds the distances that are read meanwhile.
        var picture = Pictures.Borrow(source.Width, source.Height, source.Format);
        Pictures.Copy(source, picture);
        NoteSoftness(picture, width);
        if (visualizeFocus)
            Pictures.Draw(picture, destination, _material, ShowFocus);
        else if (highResolution)
            BlurFully(picture, destination, width);
        else
            BlurSmaller(picture, destination, width);
        Pictures.Return(picture);
    }

    /// <summary>As a part of what the camera sees.</summary>
    private float FocalDistance(Camera camera) => focalTransform != null
        ? camera.WorldToViewport(focalTransform.Position).Z / camera.Far
        : (focalLength - camera.Near) / (camera.Far - camera.Near);

    private void NoteSoftness(RenderTexture picture, float width)
    {
        _material!.Set("_FgOverlap", (Texture?)null);
        if (!nearBlur)
        {
            Pictures.Draw(null, picture, _material, Softness);
            return;
        }

        var (one, other) = (BorrowHalf(picture), BorrowHalf(picture));
        float reach = width * foregroundOverlap;
        Pictures.Draw(null, one, _material, NearSoftness);
        _material.Set("_Offsets", new Vector4(0, reach, 0, reach));
        Pictures.Draw(one, other, _material, Widen);
        _material.Set("_Offsets", new Vector4(reach, 0, 0, reach));
        Pictures.Draw(other, one, _material, Widen);
        _material.Set("_FgOverlap", one);
        Pictures.Draw(null, picture, _material, SoftnessAndNear);
        Pictures.Return(one);
        Pictures.Return(other);
    }

    private void BlurFully(RenderTexture picture, RenderTexture? destination, float width)
    {
        _material!.Set("_BlurScreenIntensity", blurScreenIntensity);
        _material.Set("_Offsets", new Vector4(0, width, 0.025f, width));
        Pictures.Draw(picture, destination, _material, blurScreen ? WholeScreen : Samples);
    }

    private void BlurSmaller(RenderTexture picture, RenderTexture? destination, float width)
    {
        var (small, soft) = (BorrowHalf(picture), BorrowHalf(picture));
        _material!.Set("_Offsets", new Vector4(0, width, 0.1f, width));
        Pictures.Draw(picture, small, _material, Smaller);
        Pictures.Draw(small, soft, _material, Samples);
        _material.Set("_LowRez", soft);
        _material.Set("_FgOverlap", (Texture?)null);
        Pictures.Draw(picture, destination, _material, blurSampleCount == BlurSampleCount.High ? FineMix : Mix);
        Pictures.Return(small);
        Pictures.Return(soft);
    }

    private int Samples => blurSampleCount == BlurSampleCount.Low ? FewSamples : ManySamples;

    private static RenderTexture BorrowHalf(RenderTexture picture) =>
        Pictures.Borrow(picture.Width / 2, picture.Height / 2, picture.Format);
}
