using Orrin.Client.Role;

namespace Orrin.Client.MainView;

/// <summary>
/// A block that changes the main window in scenes of its own kinds, such as those of a battle. What it shows and hides there goes back by
/// itself when the role leaves the scene.
/// </summary>
public abstract class ModeBlock(params MainMode[] modes) : MainBlock
{
    /// <summary>What others ask of the player, and what he could do elsewhere.</summary>
    [NodeName]
    private static readonly string[] s_news =
    [
        "FriendRequest", "GiftReceive", "Apprentice", "Master", "MATask", "AuctionFav", "GuildApply", "ApplyGuild", "BlessTip",
        "AuctionTip", "Auction", "GuildAuctionTip", "GuildWarTip", "GuildAuctionRequestTip", "Card", "RedPacket", "CampRewardTip",
        "Ravenge1", "Ravenge2", "PowerTipPanel", "BagTip", "ReturnMain",
    ];

    /// <summary>What stands at the right, but for the button that lets the role fight by itself.</summary>
    [NodeName]
    private static readonly string[] s_tools =
        ["HideRightTop", "HideTop", "DownloadBtnPos", "BordScore", "Mail", "interactive", "ride", "bag"];

    private readonly List<Node> _shown = [];
    private readonly List<Node> _hidden = [];

    public IReadOnlyList<MainMode> Modes => modes;

    /// <summary>
    /// The role stands in such a scene, and the rest of the window is ready. The fight may be on already, as after a lost connection: read
    /// what the role's features know of it, then follow them.
    /// </summary>
    protected internal abstract void Enter(CRoleObject role, MainMode mode);

    /// <summary>Ends what else the block has begun, such as timers.</summary>
    protected virtual void Exit() { }

    /// <summary>For what no other scene has.</summary>
    protected void Show(params Node[] nodes)
    {
        _shown.AddRange(nodes);
        foreach (var node in nodes)
            node.Active = true;
    }

    /// <summary>Whatever others show meanwhile stays hidden, too.</summary>
    protected void Hide(params Node[] nodes)
    {
        _hidden.AddRange(nodes);
        foreach (var node in nodes)
            node.Hide(this);
    }

    /// <summary>Nobody wants to hear of them in the middle of a fight; they are there again afterwards.</summary>
    protected void HideNews() => Hide([.. News]);

    /// <summary>For fights that one may leave to the role.</summary>
    protected void HideTools() => Hide([.. s_tools.Select(Need)]);

    protected IEnumerable<Node> News => s_news.Select(Need);

    internal void End()
    {
        _shown.ForEach(static node => node.Active = false);
        _hidden.ForEach(node => node.Unhide(this));
        _shown.Clear();
        _hidden.Clear();
        Exit();
    }
}
