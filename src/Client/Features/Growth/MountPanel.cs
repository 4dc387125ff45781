using Orrin.Client.Ui;

namespace Orrin.Client.Features.Growth;

/// <summary>The player's mounts.</summary>
public sealed partial class MountPanel : PanelLogic
{
    /// <summary>The mount was fed.</summary>
    public void MountChageCallback() => Unbuilt.Here();

    /// <summary>The player's skins have changed.</summary>
    public void SkinChangCallback() => Unbuilt.Here();
}
