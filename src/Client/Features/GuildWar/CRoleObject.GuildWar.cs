using Orrin.Client.Messages;

namespace Orrin.Client.Role;

/// <summary>Wars between guilds, and the auctions about them.</summary>
public partial class CRoleObject
{
    public bool isRequestWarStateFirst;
    public bool IsRequestAuctionState;

    /// <summary>1 while the role attacks the flags of guilds.</summary>
    public int IsAttackGuildFlag;

    /// <summary>Those who lead the guild see who has asked for an auction while one is on.</summary>
    public void AuctionRequestList()
    {
        if (miGuildPosition is 0 or 1 && (IsInPlunderAuctionTime() || IsInCityAuctionTime()))
            MessageHandler.OnLogicQueryAuctionPetitionList();
    }

    private void RequestWarState()
    {
        MessageHandler.OnLogicQueryWarStartDate();
        isRequestWarStateFirst = IsRequestAuctionState = true;
        if (mPlayerMainPanel != null)
        {
            mPlayerMainPanel.ShowAuctionTip(false);
            mPlayerMainPanel.ShowGuildWarTip(false);
        }
        MessageHandler.RequireWarStateToday(server_fresh_time);
        AuctionRequestList();
    }

    private void OnIsAttackGuildFlagUpdate() => Read(ObjPropDefine.IsAttackGuildFlag, ref IsAttackGuildFlag);

    public bool IsInPlunderAuctionTime() => Unbuilt.Here(false);

    public bool IsInCityAuctionTime() => Unbuilt.Here(false);

    private void ClearGCFData() => Unbuilt.Here();
}
