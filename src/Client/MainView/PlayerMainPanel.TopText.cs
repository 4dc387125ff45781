namespace Orrin.Client.MainView;

// Parts of the window for transfers, and its lower edge.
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
