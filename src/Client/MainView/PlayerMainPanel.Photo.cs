namespace Orrin.Client.MainView;

public partial class PlayerMainPanel
{
    /// <summary>The player takes pictures or looks at his clothes: nothing else may get into them.</summary>
    public static bool bStartPhotoing { get; set; }

    /// <summary>Takes pictures, once it was opened.</summary>
    public static TakePhotoPanel? takePhotoPanel { get; set; }

    private void DestroyTakePhoto() => Unbuilt.Here();
}

/// <summary>Takes pictures of the world without the windows.</summary>
public sealed partial class TakePhotoPanel : SubPanelLogic
{
    public void SetMountBtnState(bool riding) => Unbuilt.Here();
}
