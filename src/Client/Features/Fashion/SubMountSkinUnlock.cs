using Orrin.Framework;

namespace Orrin.Client.Features.Fashion;

/// <summary>Unlocks the skin of a mount. Opened with its <see cref="MountSkinUnlockTpl"/>.</summary>
[Layout("FashionPanel/MountGetPanel")]
public sealed class SubMountSkinUnlock : SubPanelLogic
{
    [NotStored]
    public FashionPanel? fashionPanel { get; set; }

    protected override void OnOpen(params object?[] args)
    {
        Unbuilt.HereForPress();
        Hide();
    }
}
