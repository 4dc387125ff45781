/*
 * Opens the QR code panel with a built-in picture, passed as Base64 through
 * PlatformUtils.SetQRcode, so that decoding and display run as for a platform's code.
 */
namespace Orrin.Client.App;

/// <summary>Shows a sample code without a meaning.</summary>
public sealed class ScanQRCodePanelStage : PanelStage
{
    private const string Code =
        "iVBORw0KGgoAAAANSUhEUgAAAKgAAACoAQAAAABcMJgZAAAAoElEQVR42tWWUQ7AIAhDe/9Ld1FAqrtAYSMx7w/yQIEIEsT6r3CkXAFJ0pvu7A8YQXfDB9EtyQialoTVrz"
        + "t+NKeuW6+z6UeZ0aczjJY0DKFUg/LbkobM4Qd0cZjSmL32mnKteNLq+hlE0JqSVQnlsnal1zxGWtNWJZFuQEeaJUAeQbSm4jVK8wH08cOe5nLG03U/WgVIz51pP3vA36vN"
        + "jn4xqJm7wBcz6QAAAABJRU5ErkJggg==";

    protected override void Open() => PlatformUtils.SetQRcode(Code);
}
