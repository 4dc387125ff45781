namespace Orrin.Client.Reddot;

/// <summary>One red dot; it shines when one below it does.</summary>
public partial class RPTTreeNode
{
    /// <summary>Looks again, soon.</summary>
    public void ForceRefresh() => Unbuilt.Here();

    public void ForceRefreshAllChild() => Unbuilt.Here();

    /// <param name="panelAction">Shows the red dots below it by their places.</param>
    public void SetPanelAction(Action<int, bool>? panelAction) => Unbuilt.Here();
}
