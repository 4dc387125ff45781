using Orrin.Engine;

namespace Orrin.Client.App;

/// <summary>The window that shows how the start goes on.</summary>
public partial class GuideUI : Component
{
    /// <summary>Starts the progress bar.</summary>
    public bool BStartUpdateSlider { get; set; }

    public void ShowInfo(string info) => Unbuilt.Here();
}
