/*
 * Makes the bright parts of a picture glow, in a plain variant and two for phones. Both OnPicture
 * methods take the same path: a bright pass fills a small borrowed texture, two blur passes go
 * through a second one and back, and the last pass joins the result with the full-size source.
 * PhoneBloom adds the red flash, and leaves the shader and its values to its subclasses.
 */
using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Framework;

namespace Orrin.Client.Presentation;

/// <summary>A glow of bright things, computed at half size.</summary>
public sealed class Bloom : PEBase
{
    private const int ApplyPass = 0, BrightPass = 1, VerticalBlurPass = 2, HorizontalBlurPass = 3;

    private Material? _material;

    public float threshhold = 0.25f;
    public float intensity = 0.32f;
    public float blurSize = 1;

    public override int Order => (int)PictureOrder.SmallBloom;

    /// <summary>
    /// The names come from the fields, so renaming a field also renames its parameter.
    /// </summary>
    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Float(nameof(threshhold), () => threshhold, value => threshhold = value),
        PEParameter.Float(nameof(intensity), () => intensity, value => intensity = value),
        PEParameter.Float(nameof(blurSize), () => blurSize, value => blurSize = value),
    ];

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (!Prepare(ref _material, "Vururodidi/Effect/Bloom"))
            return;
        // The defaults give 0.5, 0, 0.25 and 0.32.
        _material!.Set("_Parameter", new Vector4(blurSize * 0.5f, 0, threshhold, intensity));
        var light = Pictures.Borrow(source.Width / 2, source.Height / 2, source.Format);
        var scratch = Pictures.Borrow(source.Width / 2, source.Height / 2, source.Format);
        Pictures.Draw(source, light, _material, BrightPass);
        Pictures.Draw(light, scratch, _material, VerticalBlurPass);
        // The second blur writes back into light, so two textures are enough and light holds the
        // final glow.
        Pictures.Draw(scratch, light, _material, HorizontalBlurPass);
        _material.Set("_Bloom", light);
        Pictures.Draw(source, destination, _material, ApplyPass);
        // The material still reads light in the last draw, so neither texture goes back before it.
        Pictures.Return(light);
        Pictures.Return(scratch);
    }
}

/// <summary>The base of both mobile blooms, which work at a quarter of the picture's size and can flash red.</summary>
public abstract class PhoneBloom : PEBase
{
    /// <summary>
    /// Both subclasses' shaders must keep this order. PEMobileBloom shares its shader with Bloom,
    /// which applies with pass 0 instead of 4.
    /// </summary>
    private const int BrightPass = 1, VerticalBlurPass = 2, HorizontalBlurPass = 3, ApplyPass = 4, HurtBrightPass = 5;
    private const float FlashFadePerSecond = 2.75f;

    private Material? _material;

    public float intensity = 0.5f;
    public Color colorMix = Color.White;

    /// <summary>How much <see cref="MobileBloom"/> tints the picture, 0 to 1.</summary>
    public float colorMixBlend;

    /// <summary>1 at the start of a red flash, then falling to 0.</summary>
    public float agonyTint;

    /// <summary>Whether the bloom may run now; asked when it is switched on.</summary>
    [NotStored]
    public Func<bool>? _mMobileBloomCallBack { get; set; }

    public override int Order => (int)PictureOrder.SmallBloom;

    protected abstract string ShaderName { get; }

    /// <summary>Flashes red for a moment.</summary>
    public void OnDamage() => agonyTint = 1;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Without a callback the comparison is null == false, which doesn't hold, so the bloom
        // stays on.
        if (_mMobileBloomCallBack?.Invoke() == false)
            Enabled = false;
    }

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (!Prepare(ref _material, ShaderName))
            return;
        // Fades only while pictures are drawn. From 1 it takes about 0.36 seconds to reach 0, and
        // the hurt pass below is used for the first half of that.
        agonyTint = Math.Clamp(agonyTint - FlashFadePerSecond * (float)World.Clock.FrameTime, 0, 1);
        // Comes after the fade and before the first draw, so that the passes see the current
        // flash.
        SetValues(_material!);
        var light = Pictures.Borrow(source.Width / 4, source.Height / 4);
        var scratch = Pictures.Borrow(source.Width / 4, source.Height / 4);
        Pictures.Draw(source, light, _material!, agonyTint >= 0.5f ? HurtBrightPass : BrightPass);
        Pictures.Draw(light, scratch, _material!, VerticalBlurPass);
        Pictures.Draw(scratch, light, _material!, HorizontalBlurPass);
        _material!.Set("_Bloom", light);
        Pictures.Draw(source, destination, _material, ApplyPass);
        Pictures.Return(light);
        Pictures.Return(scratch);
    }

    /// <summary>
    /// Sends nothing by default, so in PEMobileBloom the flash shows only through the choice of
    /// bright pass.
    /// </summary>
    protected virtual void SetValues(Material material) { }
}

/// <summary>A bloom that can tint the picture as well.</summary>
public sealed class MobileBloom : PhoneBloom
{
    protected override string ShaderName => "Hidden/MobileBloom";

    /// <summary>
    /// The names differ from what they set: "threshhold" is the tint colour and "blurSize" the
    /// strength of the tint.
    /// </summary>
    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Float("intensity", () => intensity, value => intensity = value),
        PEParameter.Color("threshhold", () => colorMix, value => colorMix = value),
        PEParameter.Float("blurSize", () => colorMixBlend, value => colorMixBlend = value),
    ];

    protected override void SetValues(Material material)
    {
        material.Set("_ColorMix", colorMix with { A = colorMixBlend });
        // With an intensity of 0.5, W is 0.5 at rest and -0.5 at the start of a flash.
        material.Set("_Parameter", new Vector4(colorMixBlend * 0.25f, 0, 0, 1 - intensity - agonyTint));
    }
}

/// <summary>A mobile bloom that doesn't change the values of its shader.</summary>
public sealed class PEMobileBloom : PhoneBloom
{
    protected override string ShaderName => "Vururodidi/Effect/Bloom";
}
