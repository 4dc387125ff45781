/*
 * Puts the texture from ScreenCapturer on a RawImage whenever the window opens or is refreshed,
 * and takes it off again in MineHide and OnClose.
 */
using Orrin.Client.Presentation;

namespace Orrin.Client.Ui;

/// <summary>Shows a still picture of the world behind windows with <see cref="PanelTraits.HidesMainCamera"/>.</summary>
public sealed class BackgroundPanel : PanelLogic
{
    private RawImage _rawImage = null!;

    /// <summary>Shows the current still picture.</summary>
    public void ResetRTex() => _rawImage.Texture = ScreenCapturer.GetScreenCapTexture();

    public void MineHide()
    {
        // HideAndStayLoaded calls neither OnHide nor OnClose, so the picture has to be released
        // here.
        ReleasePicture();
        HideAndStayLoaded();
    }

    protected override void OnInit()
    {
        _rawImage = Need<RawImage>("RawImage");
        // The node stays inactive until Open activates it, just before OnOpen sets the picture.
        Node.Active = false;
    }

    protected override void OnOpen(params object?[] showParams) => ResetRTex();

    protected override void OnRefresh(params object?[] showParams) => ResetRTex();

    protected override void OnClose(bool forceClose) => ReleasePicture();

    private void ReleasePicture()
    {
        _rawImage.Texture = null;
        ScreenCapturer.RenderScreenCapTexture(true);
    }
}
