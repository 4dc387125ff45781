/*
 * Keeps a set of owners for effects that several callers may want at once, and builds two blurs on
 * it. Begin and End change the set, and ChangesPicture is true while it holds anyone. MotionBlur
 * also carries a borrowed texture from one picture to the next; OnEnded returns it when the last
 * owner leaves, the component is disabled or the picture changes size.
 */
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>A short effect with any number of owners. It shows until the last one ends it, if the player's settings allow it.</summary>
public abstract class MomentaryEffect : ImageEffect
{
    private readonly HashSet<object> _owners = [];

    protected override bool ChangesPicture => _owners.Count > 0;

    public void Begin(object owner)
    {
        if (SystemSetting.ShowsMomentaryEffects)
            _owners.Add(owner);
    }

    public void End(object owner)
    {
        // Ending an owner that isn't in the set does nothing, so OnEnded runs here just on the
        // step from one owner to none.
        if (_owners.Remove(owner) && _owners.Count == 0)
            OnEnded();
    }

    protected virtual void OnEnded() { }
}

/// <summary>Blends the previous frames into the picture.</summary>
public sealed class MotionBlur : MomentaryEffect
{
    private const float PreviousFrameWeight = 0.55f;

    private readonly Material _material = new("Vururodidi/Effect/MotionBlur");
    private RenderTexture? _previous;

    public override int Order => (int)PictureOrder.MotionBlur;

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        // Without a texture of the right size, a copy of the current picture serves as the
        // previous one, so the first blend mixes the picture with itself.
        if (_previous.OrNull() is not { } previous || (previous.Width, previous.Height) != (source.Width, source.Height))
        {
            OnEnded();
            _previous = previous = Pictures.Borrow(source.Width, source.Height);
            Pictures.Copy(source, previous);
        }

        _material.Set("_Previous", previous);
        _material.Set("_Strength", PreviousFrameWeight);
        // The blend needs its own texture, since it is kept as the previous one for the next call.
        // The old one goes back only after it has been read.
        var blended = Pictures.Borrow(source.Width, source.Height);
        Pictures.Draw(source, blended, _material);
        Pictures.Copy(blended, destination);
        Pictures.Return(previous);
        _previous = blended;
    }

    protected override void OnDisabled() => OnEnded();

    protected override void OnEnded()
    {
        if (_previous != null)
            Pictures.Return(_previous);
        _previous = null;
    }
}

/// <summary>Blurs the picture outwards from its centre, as in a dash.</summary>
public sealed class RadialBlur : MomentaryEffect
{
    private const float Strength = 0.035f;

    private readonly Material _material = new("Vururodidi/Effect/RadialBlur");

    public override int Order => (int)PictureOrder.RadialBlur;

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        _material.Set("_Strength", Strength);
        Pictures.Draw(source, destination, _material);
    }
}
