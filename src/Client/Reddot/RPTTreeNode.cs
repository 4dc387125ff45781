namespace Orrin.Client.Reddot;

/// <summary>One red dot; it shines when one below it does.</summary>
public partial class RPTTreeNode
{
    /// <summary>Looks again, soon.</summary>
    public void ForceRefresh() => Unbuilt.Here();
}
