namespace Orrin.Engine.Drawing;

/// <summary>Post-processes the picture of the camera on the same node. Several effects are applied in rising <see cref="Order"/>.</summary>
public abstract class ImageEffect : Component
{
    public virtual int Order => 0;

    /// <summary>False while <see cref="OnPicture"/> has nothing to do.</summary>
    protected internal virtual bool ChangesPicture => true;

    /// <summary>
    /// Draws the source into the destination, by way of <see cref="Pictures"/>; no destination means the screen. If it draws nothing there,
    /// the picture is passed on unchanged.
    /// </summary>
    protected internal abstract void OnPicture(RenderTexture source, RenderTexture? destination);
}
