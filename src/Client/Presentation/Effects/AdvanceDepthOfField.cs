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

/// <summary>Blurs what is nearer or further than the focus.</summary>
public sealed class AdvanceDepthOfField : PEBase
{
    /// <summary>Passes of the shader. "Coc" is the circle of confusion, the blur's size at a pixel.</summary>
    private const int CocPass = 0, BlurNearCocPass = 2, NearCocPass = 4, DownsamplePass = 6, FewSamplesPass = 11, CombinePass = 12,
        CocWithNearPass = 13,
        VisualizePass = 16, ManySamplesPass = 17,
        FineCombinePass = 18, WholeScreenPass = 23;

    private Material? _material;

    /// <summary>Tints what is out of focus instead of blurring it.</summary>
    public bool visualizeFocus;

    /// <summary>The distance of the focus from the camera in metres.</summary>
    public float focalLength = 10;

    /// <summary>The depth of the sharp range, 0 to 2, as a fraction of the camera's range.</summary>
    public float focalSize = 0.05f;

    /// <summary>How quickly the blur grows outside the sharp range, 0 to 1.</summary>
    public float aperture = 0.5f;

    /// <summary>The focus follows this node instead of <see cref="focalLength"/>.</summary>
    public Node? focalTransform;
    public float maxBlurSize = 2;

    /// <summary>Blurs at full resolution.</summary>
    public bool highResolution = true;
    public BlurType blurType = BlurType.DiscBlur;
    public BlurSampleCount blurSampleCount = BlurSampleCount.High;

    /// <summary>The blur of near things spreads over the sharp ones behind them.</summary>
    public bool nearBlur;
    public float foregroundOverlap = 1;

    /// <summary>Blurs everything, by at least <see cref="blurScreenIntensity"/>. Only at full resolution.</summary>
    public bool blurScreen;
    public float blurScreenIntensity = 0.4f;

    public override int Order => (int)PictureOrder.DepthOfField;

    protected override bool NeedsDepth => true;

    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Float("_pFocalLength", () => focalLength, value => focalLength = value),
        PEParameter.Float("_pFocalSize", () => focalSize, value => focalSize = value),
        PEParameter.Float("_pAperture", () => aperture, value => aperture = value),
        PEParameter.Float("_pMaxBlurSize", () => maxBlurSize, value => maxBlurSize = value),
        PEParameter.Int("_pBlurScreen", () => blurScreen ? 1 : 0, value => blurScreen = value > 0),
        PEParameter.Float("_pBlurScreenIntensity", () => blurScreenIntensity, value => blurScreenIntensity = value),
    ];

    public bool CheckResources() => Prepare(ref _material, "Vururodidi/Effect/Dof/DepthOfFieldHdr");

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (!CheckResources() || Node.GetComponent<Camera>() is not { } camera)
            return;
        aperture = Math.Max(aperture, 0);
        maxBlurSize = Math.Max(maxBlurSize, 0.1f);
        focalSize = Math.Clamp(focalSize, 0, 2);
        float blurSize = highResolution && !visualizeFocus ? 2 * maxBlurSize : maxBlurSize;
        _material!.Set("_CurveParams", new Vector4(1, focalSize, 1 / (1 - Math.Min(aperture, 0.99f)) - 1, FocalDistance(camera)));

        // The circle of confusion is written to a copy: the camera's own target holds the depth that the pass reads.
        var picture = Pictures.Borrow(source.Width, source.Height, source.Format);
        Pictures.Copy(source, picture);
        WriteCoc(picture, blurSize);
        if (visualizeFocus)
            Pictures.Draw(picture, destination, _material, VisualizePass);
        else if (highResolution)
            BlurFullSize(picture, destination, blurSize);
        else
            BlurHalfSize(picture, destination, blurSize);
        Pictures.Return(picture);
    }

    /// <summary>As a fraction of the camera's range.</summary>
    private float FocalDistance(Camera camera) => focalTransform != null
        ? camera.WorldToViewport(focalTransform.Position).Z / camera.Far
        : (focalLength - camera.Near) / (camera.Far - camera.Near);

    private void WriteCoc(RenderTexture picture, float blurSize)
    {
        _material!.Set("_FgOverlap", (Texture?)null);
        if (!nearBlur)
        {
            Pictures.Draw(null, picture, _material, CocPass);
            return;
        }

        var (near, scratch) = (BorrowHalf(picture), BorrowHalf(picture));
        float overlap = blurSize * foregroundOverlap;
        Pictures.Draw(null, near, _material, NearCocPass);
        _material.Set("_Offsets", new Vector4(0, overlap, 0, overlap));
        Pictures.Draw(near, scratch, _material, BlurNearCocPass);
        _material.Set("_Offsets", new Vector4(overlap, 0, 0, overlap));
        Pictures.Draw(scratch, near, _material, BlurNearCocPass);
        _material.Set("_FgOverlap", near);
        Pictures.Draw(null, picture, _material, CocWithNearPass);
        Pictures.Return(near);
        Pictures.Return(scratch);
    }

    private void BlurFullSize(RenderTexture picture, RenderTexture? destination, float blurSize)
    {
        _material!.Set("_BlurScreenIntensity", blurScreenIntensity);
        _material.Set("_Offsets", new Vector4(0, blurSize, 0.025f, blurSize));
        Pictures.Draw(picture, destination, _material, blurScreen ? WholeScreenPass : BlurPass);
    }

    private void BlurHalfSize(RenderTexture picture, RenderTexture? destination, float blurSize)
    {
        var (small, blurred) = (BorrowHalf(picture), BorrowHalf(picture));
        _material!.Set("_Offsets", new Vector4(0, blurSize, 0.1f, blurSize));
        Pictures.Draw(picture, small, _material, DownsamplePass);
        Pictures.Draw(small, blurred, _material, BlurPass);
        _material.Set("_LowRez", blurred);
        _material.Set("_FgOverlap", (Texture?)null);
        Pictures.Draw(picture, destination, _material, blurSampleCount == BlurSampleCount.High ? FineCombinePass : CombinePass);
        Pictures.Return(small);
        Pictures.Return(blurred);
    }

    private int BlurPass => blurSampleCount == BlurSampleCount.Low ? FewSamplesPass : ManySamplesPass;

    private static RenderTexture BorrowHalf(RenderTexture picture) =>
        Pictures.Borrow(picture.Width / 2, picture.Height / 2, picture.Format);
}
