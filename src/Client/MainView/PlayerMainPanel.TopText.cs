namespace Orrin.Client.MainView;

// What stands in the middle of the screen: how far a transfer is, and that the role walks or fights by itself.
public partial class PlayerMainPanel
{
    /// <summary>What the <see cref="TransferBar"/> is filled for.</summary>
    public enum TransformIconType
    {
        /// <summary>To be carried to another place.</summary>
        TRANSFORM = 0,
        CHANGEMODEL = 1,
        DROPFLAG = 2,
    }

    /// <summary>Shows or hides what lies at the middle of the lower edge.</summary>
    public void SetBottomElemState(bool shown) => Need("CenterBottom").Active = shown;
}
