/*
 * Adds a glow to the camera's picture. OnPicture shrinks the picture to a quarter of its width and
 * height, keeps what passes the threshold, blurs that and blends it with the full picture. Two
 * borrowed textures carry the work: light holds the glow, while small holds first the shrunken
 * picture and then, in high quality, the sum of the blurs. CheckResources has to succeed before a
 * pass is drawn, because the helper methods use the materials without checking them.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

public enum BloomScreenBlendMode
{
    /// <summary>Never gets brighter than white.</summary>
    Screen = 0,
    Add = 1,
}

/// <summary>Whether the glow is computed in high dynamic range.</summary>
public enum HDRBloomMode
{
    /// <summary>
    /// High range is used if the picture comes in as HalfRgba.
    /// </summary>
    Auto = 0,
    On = 1,
    Off = 2,
}

public enum BloomQuality
{
    /// <summary>
    /// The glow is the light as the last blur leaves it, and the first halving of the picture is a
    /// plain copy.
    /// </summary>
    Cheap = 0,

    /// <summary>Adds up the narrow and the wide blurs instead of taking the last one.</summary>
    High = 1,
}

/// <summary>A glow around bright things.</summary>
public sealed class AdvanceBloom : PEBase
{
    /// <summary>
    /// BrightPass belongs to _bright and BlurPass to _blur.
    /// </summary>
    private const int BrightPass = 1, BlurPass = 4;
    /// <summary>
    /// These belong to _blend, whose passes 0 and 1 are the values of BloomScreenBlendMode.
    /// </summary>
    private const int FineDownsamplePass = 2, DownsamplePass = 6, AddPass = 10;

    /// <summary><see cref="sepBlurSpread"/> is in pixels of a picture this high.</summary>
    private const float ReferenceHeightPixels = 512;

    private Material? _bright;
    private Material? _blur;
    private Material? _blend;

    public BloomScreenBlendMode screenBlendMode = BloomScreenBlendMode.Add;
    public HDRBloomMode hdr = HDRBloomMode.Auto;
    public BloomQuality quality = BloomQuality.Cheap;

    /// <summary>The width of the glow.</summary>
    public float sepBlurSpread = 10;
    public float bloomIntensity = 1;

    /// <summary>Only what is brighter than this, times <see cref="bloomThresholdColor"/>, glows.</summary>
    public float bloomThreshold = 0.4f;
    public Color bloomThresholdColor = Color.White;

    /// <summary>1 to 10.</summary>
    public int bloomBlurIterations = 4;

    public override int Order => (int)PictureOrder.Bloom;

    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Int("_pScreenBlendMode", () => (int)screenBlendMode, value => screenBlendMode = (BloomScreenBlendMode)value),
        PEParameter.Float("_pBloomIntensity", () => bloomIntensity, value => bloomIntensity = value),
        PEParameter.Color("_pBloomThresholdColor", () => bloomThresholdColor, value => bloomThresholdColor = value),
        PEParameter.Float("_pBloomThreshold", () => bloomThreshold, value => bloomThreshold = value),
        PEParameter.Int("_pBloomBlurIterations", () => bloomBlurIterations, value => bloomBlurIterations = value),
        PEParameter.Float("_psSepBlurSpread", () => sepBlurSpread, value => sepBlurSpread = value),
    ];

    /// <summary>
    /// The single &amp; prepares all three materials even if one of them fails.
    /// </summary>
    public bool CheckResources() =>
        Prepare(ref _bright, "Vururodidi/Effect/BrightPassFilter2") & Prepare(ref _blur, "Vururodidi/Effect/BlurAndFlares")
        & Prepare(ref _blend, "Vururodidi/Effect/BlendForBloom");

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (!CheckResources())
            return;
        bool doHdr = hdr == HDRBloomMode.On || (hdr == HDRBloomMode.Auto && source.Format == TextureFormat.HalfRgba);
        var format = doHdr ? TextureFormat.HalfRgba : TextureFormat.Rgba;
        var (width, height) = (source.Width / 4, source.Height / 4);
        var small = Pictures.Borrow(width, height, format);
        var light = Pictures.Borrow(width, height, format);
        Downsample(source, small, format);
        _bright!.Set("_Threshhold", bloomThresholdColor.ToVector() * bloomThreshold);
        Pictures.Draw(small, light, _bright, BrightPass);
        BlurLight(light, small, (float)source.Width / source.Height, format);

        _blend!.Set("_Intensity", bloomIntensity);
        _blend.Set("_ColorBuffer", source);
        // The blend mode's number is also the pass number, so the enum can't be renumbered alone.
        // In high range Add is drawn whatever screenBlendMode says.
        Pictures.Draw(light, destination, _blend, doHdr ? (int)BloomScreenBlendMode.Add : (int)screenBlendMode);
        Pictures.Return(small);
        Pictures.Return(light);
    }

    private void Downsample(RenderTexture source, RenderTexture small, TextureFormat format)
    {
        var half = Pictures.Borrow(source.Width / 2, source.Height / 2, format);
        if (quality == BloomQuality.High)
            Pictures.Draw(source, half, _blend!, FineDownsamplePass);
        else
            Pictures.Copy(source, half);
        Pictures.Draw(half, small, _blend!, DownsamplePass);
        Pictures.Return(half);
    }

    /// <summary>Blurs the light in several steps, each wider than the last. High quality collects them in <paramref name="sum"/>.</summary>
    private void BlurLight(RenderTexture light, RenderTexture sum, float aspect, TextureFormat format)
    {
        // The clamped value stays in the field. At least one round is needed in high quality,
        // because sum still holds the shrunken picture until the first round overwrites it.
        bloomBlurIterations = Math.Clamp(bloomBlurIterations, 1, 10);
        var scratch = Pictures.Borrow(light.Width, light.Height, format);
        for (int i = 0; i < bloomBlurIterations; i++)
        {
            // A fraction of the picture's height. With a spread of 10 the first round has 10 / 512
            // = 0.0195, and the fourth 1.75 times that, 0.0342.
            float offset = (1 + 0.25f * i) * sepBlurSpread / ReferenceHeightPixels;
            _blur!.Set("_Offsets", new Vector4(0, offset, 0, 0));
            Pictures.Draw(light, scratch, _blur, BlurPass);
            // Dividing by the aspect makes the blur as wide as it is high: in a texture of 480 ×
            // 270, 0.0195 of the height and 0.011 of the width are both about 5.3 pixels.
            _blur.Set("_Offsets", new Vector4(offset / aspect, 0, 0, 0));
            Pictures.Draw(scratch, light, _blur, BlurPass);
            if (quality != BloomQuality.High)
                continue;
            if (i == 0)
                Pictures.Copy(light, sum);
            else
                Pictures.Draw(light, sum, _blend!, AddPass);
        }

        // OnPicture blends light, so the sum has to go back there.
        if (quality == BloomQuality.High)
            Pictures.Draw(sum, light, _blend!, DownsamplePass);
        Pictures.Return(scratch);
    }
}
