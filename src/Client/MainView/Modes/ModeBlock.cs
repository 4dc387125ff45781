using Orrin.Client.Role;

namespace Orrin.Client.MainView;

/// <summary>
/// A block that changes the main window in certain kinds of scenes, such as a battle. When the role leaves the scene, what Show has
/// shown disappears, and what Hide has hidden may show again.
/// </summary>
public abstract class ModeBlock(params MainMode[] modes) : MainBlock
{
    /// <summary>Questions of other players, offers and reminders.</summary>
    [NodeName]
    private static readonly string[] s_notices =
    [
        "FriendRequest", "GiftReceive", "Apprentice", "Master", "MATask", "AuctionFav", "GuildApply", "ApplyGuild", "BlessTip",
        "AuctionTip", "Auction", "GuildAuctionTip", "GuildWarTip", "GuildAuctionRequestTip", "Card", "RedPacket", "CampRewardTip",
        "Ravenge1", "Ravenge2", "PowerTipPanel", "BagTip", "ReturnMain",
    ];

    /// <summary>What isn't needed in a fight at the upper right.</summary>
    [NodeName]
    private static readonly string[] s_rightButtons =
        ["HideRightTop", "HideTop", "DownloadBtnPos", "BordScore", "Mail", "interactive", "ride", "bag"];

    private readonly List<Node> _shown = [];
    private readonly List<Node> _hidden = [];

    public IReadOnlyList<MainMode> Modes => modes;

    /// <summary>
    /// Called when the role has entered such a scene and the rest of the window is ready. After a reconnect, the fight may already have
    /// started. So read the current state from the role's features first, and then listen to their changes.
    /// </summary>
    protected internal abstract void Enter(CRoleObject role, MainMode mode);

    /// <summary>Ends everything else that the block has started, such as timers.</summary>
    protected virtual void Exit() { }

    /// <summary>Shows nodes that only belong to this kind of scene.</summary>
    protected void Show(params Node[] nodes)
    {
        _shown.AddRange(nodes);
        foreach (var node in nodes)
            node.Active = true;
    }

    /// <summary>Hides nodes, even if other code tries to show them.</summary>
    protected void Hide(params Node[] nodes)
    {
        _hidden.AddRange(nodes);
        foreach (var node in nodes)
            node.Hide(this);
    }

    /// <summary>Hides questions and offers that would disturb a fight.</summary>
    protected void HideNotices() => Hide([.. Notices]);

    protected void HideRightButtons() => Hide([.. s_rightButtons.Select(Need)]);

    protected IEnumerable<Node> Notices => s_notices.Select(Need);

    internal void End()
    {
        _shown.ForEach(static node => node.Active = false);
        _hidden.ForEach(node => node.Unhide(this));
        _shown.Clear();
        _hidden.Clear();
        Exit();
    }
}
