/*
 * Displays the texture that it gets when it is opened or refreshed; PlatformUtils.SetQRcode opens
 * it, and CloseWXQRCode hides it.
 */
using Orrin.Engine.Drawing;

namespace Orrin.Client.App;

/// <summary>Shows the platform's QR code for a sign-in.</summary>
public sealed class ScanQRCodePanel : PanelLogic
{
    private RawImage _rawImage = null!;

    public void ShowQRCode(Texture t2D) => _rawImage.Texture = t2D;

    protected override void OnInit()
    {
        _rawImage = Need<RawImage>("Root/RawImage");
        BindButton(Need<Button>("BG/CloseBtn"), HideSelf);
    }

    /// <param name="showParams">The code's picture.</param>
    protected override void OnOpen(params object?[] showParams)
    {
        // Without a texture as the first argument, the picture that is already set stays.
        if (showParams is [Texture code, ..])
            ShowQRCode(code);
    }

    protected override void OnRefresh(params object?[] showParams) => OnOpen(showParams);
}
