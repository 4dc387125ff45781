namespace Orrin.Client.Features.Fashion;

public sealed partial class FashionPanel
{
    /// <summary>The player's skins for mounts have changed.</summary>
    public void SkinChangCallback() => Unbuilt.Here();
}
