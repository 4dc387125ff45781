using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>An effect that somebody wants for a moment. It shows as long as anybody does, where the player's settings allow it.</summary>
public abstract class MomentaryEffect : ImageEffect
{
    private readonly HashSet<object> _owners = [];

    protected override bool ChangesPicture => _owners.Count > 0;

    public void Begin(object owner)
    {
        if (SystemSetting.ShowsMoments)
            _owners.Add(owner);
    }

    public void End(object owner)
    {
        if (_owners.Remove(owner) && _owners.Count == 0)
            OnOver();
    }

    protected virtual void OnOver() { }
}

/// <summary>Lets the last pictures linger. Skills switch it.</summary>
public sealed class MotionBlur : MomentaryEffect
{
    private const float Lingers = 0.55f;

    private readonly Material _material = new("Vururodidi/Effect/MotionBlur");
    private RenderTexture? _previous;

    public override int Order => (int)PictureOrder.Trail;

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (_previous.OrNull() is not { } previous || (previous.Width, previous.Height) != (source.Width, source.Height))
        {
            OnOver();
            _previous = previous = Pictures.Borrow(source.Width, source.Height);
            Pictures.Copy(source, previous);
        }

        _material.Set("_Previous", previous);
        _material.Set("_Strength", Lingers);
        var mixed = Pictures.Borrow(source.Width, source.Height);
        Pictures.Draw(source, mixed, _material);
        Pictures.Copy(mixed, destination);
        Pictures.Return(previous);
        _previous = mixed;
    }

    protected override void OnDisabled() => OnOver();

    protected override void OnOver()
    {
        if (_previous != null)
            Pictures.Return(_previous);
        _previous = null;
    }
}

/// <summary>Blurs the picture away from its middle, as in a rush. Skills switch it.</summary>
public sealed class RadialBlur : MomentaryEffect
{
    private const float Strength = 0.035f;

    private readonly Material _material = new("Vururodidi/Effect/RadialBlur");

    public override int Order => (int)PictureOrder.Rush;

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        _material.Set("_Strength", Strength);
        Pictures.Draw(source, destination, _material);
    }
}
