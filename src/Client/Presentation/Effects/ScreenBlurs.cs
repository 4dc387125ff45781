using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Lets the last pictures linger. Skills switch it.</summary>
public sealed class MotionBlur : ImageEffect
{
    private const float Lingers = 0.55f;

    private readonly Material _material = new("Vururodidi/Effect/MotionBlur");
    private RenderTexture? _previous;

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (_previous.OrNull() is not { } previous || (previous.Width, previous.Height) != (source.Width, source.Height))
        {
            Forget();
            _previous = previous = Pictures.Borrow(source.Width, source.Height);
            Pictures.Copy(source, previous);
        }

        _material.Set("_Previous", previous);
        _material.Set("_Strength", Lingers);
        var mixed = Pictures.Borrow(source.Width, source.Height);
        Pictures.Draw(source, mixed, _material);
        Pictures.Copy(mixed, previous);
        Pictures.Copy(mixed, destination);
        Pictures.Return(mixed);
    }

    protected override void OnDisabled() => Forget();

    private void Forget()
    {
        if (_previous != null)
            Pictures.Return(_previous);
        _previous = null;
    }
}

/// <summary>Blurs the picture away from its middle, as in a rush. Skills switch it.</summary>
public sealed class RadialBlur : ImageEffect
{
    private const float Strength = 0.12f;

    private readonly Material _material = new("Vururodidi/Effect/RadialBlur");

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        _material.Set("_Strength", Strength);
        Pictures.Draw(source, destination, _material);
    }
}
