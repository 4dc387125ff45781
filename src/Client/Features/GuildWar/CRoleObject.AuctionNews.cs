namespace Orrin.Client.Role;

public partial class CRoleObject
{
    public bool IsRequestWarState;

    /// <summary>Somebody has bid more than the player's guild.</summary>
    public bool isAuctionBeyond;
    public string txtAuctionBeyondTitle = "";
    public string txtAuctionBeyond = "";
}
