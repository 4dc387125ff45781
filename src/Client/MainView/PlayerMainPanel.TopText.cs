namespace Orrin.Client.MainView;

// The actions of the transfer bar, and the lower edge of the window.
public partial class PlayerMainPanel
{
    /// <summary>The actions whose progress the <see cref="TransferBar"/> shows.</summary>
    public enum TransformIconType
    {
        /// <summary>A transfer to another place.</summary>
        TRANSFORM = 0,
        CHANGEMODEL = 1,
        DROPFLAG = 2,
    }

    /// <summary>Shows or hides the elements in the middle of the lower edge.</summary>
    public void SetBottomElemState(bool shown) => Need("CenterBottom").Active = shown;
}
