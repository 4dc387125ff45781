using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Framework;

namespace Orrin.Client.Presentation;

// Blooms in few and small steps, for cameras that carry them themselves. No scene switches them on.

/// <summary>Lets bright things glow, in half the picture's size.</summary>
public sealed class Bloom : PEBase
{
    private const int Apply = 0, BrightParts = 1, BlurUp = 2, BlurAcross = 3;

    private Material? _material;

    public float threshhold = 0.25f;
    public float intensity = 0.32f;
    public float blurSize = 1;

    public override int Order => (int)PictureOrder.SmallBloom;

    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Number(nameof(threshhold), () => threshhold, value => threshhold = value),
        PEParameter.Number(nameof(intensity), () => intensity, value => intensity = value),
        PEParameter.Number(nameof(blurSize), () => blurSize, value => blurSize = value),
    ];

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (!Prepare(ref _material, "Vururodidi/Effect/Bloom"))
            return;
        _material!.Set("_Parameter", new Vector4(blurSize * 0.5f, 0, threshhold, intensity));
        var one = Pictures.Borrow(source.Width / 2, source.Height / 2, source.Format);
        var other = Pictures.Borrow(source.Width / 2, source.Height / 2, source.Format);
        Pictures.Draw(source, one, _material, BrightParts);
        Pictures.Draw(one, other, _material, BlurUp);
        Pictures.Draw(other, one, _material, BlurAcross);
        _material.Set("_Bloom", one);
        Pictures.Draw(source, destination, _material, Apply);
        Pictures.Return(one);
        Pictures.Return(other);
    }
}

/// <summary>What both blooms for phones share: a quarter of the picture's size, and a red flash after a blow.</summary>
public abstract class PhoneBloom : PEBase
{
    private const int BrightParts = 1, BlurUp = 2, BlurAcross = 3, Apply = 4, Wounded = 5;
    private const float Fades = 2.75f;

    private Material? _material;

    public float intensity = 0.5f;
    public Color colorMix = Color.White;

    /// <summary>How much of the picture takes the colour, 0 to 1.</summary>
    public float colorMixBlend;

    /// <summary>1 right after a blow.</summary>
    public float agonyTint;

    /// <summary>Whether the bloom may run now; asked when it is switched on.</summary>
    [NotStored]
    public Func<bool>? _mMobileBloomCallBack { get; set; }

    public override int Order => (int)PictureOrder.SmallBloom;

    protected abstract string ShaderName { get; }

    /// <summary>Colours the light for a moment.</summary>
    public void OnDamage() => agonyTint = 1;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (_mMobileBloomCallBack?.Invoke() == false)
            Enabled = false;
    }

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (!Prepare(ref _material, ShaderName))
            return;
        agonyTint = Math.Clamp(agonyTint - Fades * (float)World.Clock.FrameTime, 0, 1);
        SetValues(_material!);
        var one = Pictures.Borrow(source.Width / 4, source.Height / 4);
        var other = Pictures.Borrow(source.Width / 4, source.Height / 4);
        Pictures.Draw(source, one, _material!, agonyTint >= 0.5f ? Wounded : BrightParts);
        Pictures.Draw(one, other, _material!, BlurUp);
        Pictures.Draw(other, one, _material!, BlurAcross);
        _material!.Set("_Bloom", one);
        Pictures.Draw(source, destination, _material, Apply);
        Pictures.Return(one);
        Pictures.Return(other);
    }

    protected virtual void SetValues(Material material) { }
}

/// <summary>A bloom that can tint the picture as well.</summary>
public sealed class MobileBloom : PhoneBloom
{
    protected override string ShaderName => "Hidden/MobileBloom";

    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Number("intensity", () => intensity, value => intensity = value),
        PEParameter.Color("threshhold", () => colorMix, value => colorMix = value),
        PEParameter.Number("blurSize", () => colorMixBlend, value => colorMixBlend = value),
    ];

    protected override void SetValues(Material material)
    {
        material.Set("_ColorMix", colorMix with { A = colorMixBlend });
        material.Set("_Parameter", new Vector4(colorMixBlend * 0.25f, 0, 0, 1 - intensity - agonyTint));
    }
}

/// <summary>The same bloom with the shader's own values.</summary>
public sealed class PEMobileBloom : PhoneBloom
{
    protected override string ShaderName => "Vururodidi/Effect/Bloom";
}
