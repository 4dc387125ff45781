using Orrin.Client.Ui;

namespace Orrin.Client.Features.Growth;

/// <summary>The player's mounts.</summary>
public sealed partial class MountPanel : PanelLogic
{
    /// <summary>Shows the attributes of the mount in use.</summary>
    public void FreshPropPanel() => Unbuilt.Here();

    /// <summary>Shows the model of the mount in use.</summary>
    public void CallShowMain() => Unbuilt.Here();

    /// <summary>The mount was fed.</summary>
    public void MountChageCallback() => Unbuilt.Here();

    /// <summary>The player's skins have changed.</summary>
    public void SkinChangCallback() => Unbuilt.Here();
}
