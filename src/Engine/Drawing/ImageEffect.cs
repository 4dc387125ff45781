namespace Orrin.Engine.Drawing;

/// <summary>
/// Changes the finished picture of the camera on the same node. Several effects work one after another, in rising <see cref="Order"/>.
/// </summary>
public abstract class ImageEffect : Component
{
    public virtual int Order => 0;

    /// <summary>False for an effect that works by other means than <see cref="OnPicture"/>.</summary>
    protected internal virtual bool ChangesPicture => true;

    /// <summary>
    /// Draws the source into the destination, by way of <see cref="Pictures"/>; no destination means the screen. When it draws nothing
    /// there, or fails, the picture goes on as it was.
    /// </summary>
    protected internal abstract void OnPicture(RenderTexture source, RenderTexture? destination);
}
