namespace Orrin.Client.Features.Fashion;

/// <summary>The wardrobe.</summary>
public sealed partial class FashionPanel : PanelLogic
{
    /// <summary>Has the cameras show what the wardrobe needs, after other windows have changed that.</summary>
    public void ResetMask() => Unbuilt.Here();
}
