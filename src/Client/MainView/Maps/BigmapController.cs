namespace Orrin.Client.MainView.Maps;

/// <summary>The map of a whole scene.</summary>
public sealed partial class BigmapController
{
    public void UpdateRoleSpritePos() => Unbuilt.Here();
}
