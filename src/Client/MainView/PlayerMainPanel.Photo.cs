using Orrin.Client.Ui;

namespace Orrin.Client.MainView;

public partial class PlayerMainPanel
{
    /// <summary>Takes pictures, once it was opened.</summary>
    public TakePhotoPanel? takePhotoPanel;

    private void DestroyTakePhoto() => Unbuilt.Here();
}

/// <summary>Takes pictures of the world without the windows.</summary>
public sealed partial class TakePhotoPanel : SubPanelLogic
{
    public void SetMountBtnState(bool riding) => Unbuilt.Here();
}
