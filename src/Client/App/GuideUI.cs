using Orrin.Engine;

namespace Orrin.Client.App;

/// <summary>The window that shows how the start goes on.</summary>
public partial class GuideUI : Component
{
    /// <summary>Starts the progress bar.</summary>
    public bool BStartUpdateSlider { get; set; }

    /// <summary>Asks a question before the game's own windows can.</summary>
    public void ShowMsgBox(
        int buttonCount, string content, string confirmBtnString, string cancelBtnString, Action? confirmCallback, Action? cancelCallback) =>
        Unbuilt.Here();

    public void ShowInfo(string info) => Unbuilt.Here();
}
