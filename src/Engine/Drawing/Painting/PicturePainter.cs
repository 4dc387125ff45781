/*
 * Draws a material over a whole target, and leads a camera's picture through its image effects to
 * a texture or the screen. FindEffects fills the list that Finish walks, so it has to run first
 * for each camera. Run notes the final target before it calls an effect; what the effect draws
 * through Pictures comes back to Draw, Copy or Clear here, where SetDestination compares
 * destinations with that target to tell whether the effect gave a result.
 */
using Orrin.Engine.Platform;

namespace Orrin.Engine.Drawing;

/// <summary>Full-screen passes, and the chain of effects for a camera's picture.</summary>
internal sealed class PicturePainter(GraphicsDevice device)
{
    private readonly Constants _constants = new(device);
    private readonly MaterialUse _use = new();
    private readonly ShaderValues _source = new();
    private readonly Material _copy = new("Effect/Copy");
    private readonly List<ImageEffect> _effects = [];

    /// <summary>The target of passes without a destination. Null is the screen.</summary>
    private RenderTexture? _finalTarget;
    /// <summary>
    /// A width of 0, as before the first Finish, stands for the whole screen.
    /// </summary>
    private PixelArea _finalArea;
    private bool _hasDrawnFinal;

    /// <summary>Called with the next picture on the screen.</summary>
    public Action<Texture>? OnNextPicture { get; set; }

    public bool FindEffects(Camera camera)
    {
        _effects.Clear();
        foreach (var component in camera.Node.Components)
            if (component.OrNull() is ImageEffect { IsLive: true, ChangesPicture: true } effect)
                _effects.Add(effect);
        // The sort isn't stable, so effects of equal order may run in either sequence.
        _effects.Sort(static (a, b) => a.Order.CompareTo(b.Order));
        return _effects.Count > 0;
    }

    public void ReadScreen(PixelArea area, Span<byte> pixels) => device.ReadPixels(0, area, pixels);

    /// <summary>Applies a camera's effects to its picture and draws the result into a target; null is the screen.</summary>
    public void Finish(RenderTexture picture, RenderTexture? target, PixelArea area)
    {
        var source = picture;
        for (int i = 0; i < _effects.Count; i++)
        {
            bool isLast = i == _effects.Count - 1;
            // The last effect draws straight into the target, which saves a copy.
            var next = isLast ? target : Pictures.Borrow(picture.Width, picture.Height, picture.Format);
            bool drawn = Run(_effects[i], source, next, isLast ? area : new(0, 0, picture.Width, picture.Height));
            if (isLast && drawn)
            {
                ReturnBorrowed(source, picture);
                return;
            }

            if (drawn)
            {
                ReturnBorrowed(source, picture);
                source = next!;
            }
            else if (!isLast)
            {
                // The effect drew nothing, so the next one gets the same source. After the last
                // effect, this texture would be the caller's target, which must not be returned.
                Pictures.Return(next!);
            }
        }

        (_finalTarget, _finalArea) = (target, area);
        // Reached without effects, or when the last drew nothing. Null leads to the final target
        // set above.
        Copy(source, null);
        ReturnBorrowed(source, picture);
    }

    public void Draw(Texture? source, RenderTexture? destination, Material material, int pass)
    {
        _source.Set("_MainTex", source);
        _constants.Clear();
        // The source is an override and applied last, so it wins over the material's own texture
        // of that name. Upload has to follow, since this writes the constants.
        _use.Set(device, _constants, 0, material, _source);
        _constants.Upload();
        SetDestination(destination);
        device.SetConstants(ConstantSlots.Material, _constants.Buffer, _use.Constants, Math.Max(16, _use.Shader.Text.BlockSize));
        for (int unit = 0; unit < _use.Textures.Length; unit++)
            device.SetTexture(unit, _use.Textures[unit]);
        for (int i = 0; i < _use.Shader.PassCount; i++)
        {
            int program = pass < 0 || pass == i ? _use.Program(i, default) : 0;
            if (program == 0)
                continue;
            device.SetProgram(program);
            device.SetState(_use.Shader.State(i));
            device.DrawFullScreen();
        }

        _source.Set("_MainTex", (Texture?)null);
    }

    public void Copy(Texture source, RenderTexture? destination) => Draw(source, destination, _copy, 0);

    public void Clear(RenderTexture? destination, Color color)
    {
        SetDestination(destination);
        device.Clear(color, depth: true);
    }

    private static void ReturnBorrowed(RenderTexture used, RenderTexture picture)
    {
        // The first picture belongs to the caller; once returned, it could be borrowed while still
        // in use.
        if (!ReferenceEquals(used, picture))
            Pictures.Return(used);
    }

    private bool Run(ImageEffect effect, RenderTexture source, RenderTexture? destination, PixelArea area)
    {
        (_finalTarget, _finalArea, _hasDrawnFinal) = (destination, area, false);
        try
        {
            effect.OnPicture(source, destination);
        }
        catch (Exception error)
        {
            Faults.Report(error, $"{effect.GetType().Name} on {effect.Node.Path}");
        }

        // Also true for an effect that failed after choosing its final destination: what it drew
        // until then counts as its result.
        return _hasDrawnFinal;
    }

    private void SetDestination(RenderTexture? destination)
    {
        if (destination == null || ReferenceEquals(destination, _finalTarget))
        {
            _hasDrawnFinal = true;
            device.SetTarget(_finalTarget == null ? 0 : _finalTarget.PrepareTarget(device));
            device.SetViewport(_finalArea.Width > 0 ? _finalArea : new(0, 0, Screen.Width, Screen.Height));
            return;
        }

        // Other textures are intermediate steps of an effect: they are filled whole and don't
        // count as its result.
        device.SetTarget(destination.PrepareTarget(device));
        device.SetViewport(new(0, 0, destination.Width, destination.Height));
    }
}
