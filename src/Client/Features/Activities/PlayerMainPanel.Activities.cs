namespace Orrin.Client.MainView;

// The buttons of what goes on now, at the top right.
public partial class PlayerMainPanel
{
    /// <summary>The row at the top right is shown.</summary>
    public bool topBtnFlag { get; private set; }

    public void OnHideTopBtnClick(bool shown) => Unbuilt.Here();

    private void InitActivityBtn() => Unbuilt.Here();

    private void ResetActivityBtn() => Unbuilt.Here();

    private void ClearRightActivityBtn() => Unbuilt.Here();

    private void ShowRedPointCallBack(params object?[] args) => Unbuilt.Here();
}
