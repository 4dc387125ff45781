using Orrin.Client.Quests;
using Orrin.Client.Records;

namespace Orrin.Client.MainView;

// What stands in the middle of the screen: how far a transfer is, and that the role walks or fights by itself.
public partial class PlayerMainPanel
{
    /// <summary>Ends the progress of gathering.</summary>
    public void BreakCaiTime(int value) => Unbuilt.Here();

    public void CancleTransferSlider(bool tip) => Unbuilt.Here();

    /// <summary>Shows or hides what lies at the middle of the lower edge.</summary>
    public void SetBottomElemState(bool shown) => Need("CenterBottom").Active = shown;

    /// <param name="isClear">Walking by itself is over as well.</param>
    public void TopLblCallBack(bool hangsUp, bool isClear) => Unbuilt.Here();

    private void OnNewTaskQG(RecordNews<int, TaskRecordItem> news) => Unbuilt.Here();
}
