namespace Orrin.Client.MainView;

// What the player hears of the war of his guild, and the city at night.
public partial class PlayerMainPanel
{
    public void ShowAuctionTip(bool show) => Unbuilt.Here();

    public void ShowGuildWarTip(bool show) => Unbuilt.Here();

    /// <summary>Shows or hides the offer of a simpler picture; a forced one comes whatever the speed.</summary>
    public void RefreshDownFrameObj(bool show, bool force) => Unbuilt.Here();

    /// <summary>The player was asked whether to attack the flags of other guilds.</summary>
    public bool flagAttackTip;
}
