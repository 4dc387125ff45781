using Orrin.Client.Ui;

namespace Orrin.Client.App;

/// <summary>Shows how the download of further content goes.</summary>
public sealed partial class DownloadPanel : PanelLogic
{
    /// <summary>Opens the window, or only its small button.</summary>
    public static void Show(bool maxsize) => Unbuilt.Here();
}
