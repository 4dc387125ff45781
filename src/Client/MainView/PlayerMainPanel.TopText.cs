namespace Orrin.Client.MainView;

// The text in the middle of the screen about transfers, automatic walks and automatic fights.
public partial class PlayerMainPanel
{
    /// <summary>What the <see cref="TransferBar"/> shows the progress of.</summary>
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
