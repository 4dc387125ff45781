using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Wanted;

/// <summary>The bounties that the player sets and hunts for.</summary>
public sealed class Bounties : RoleFeature
{
    public readonly WantedTrackRecordData wantedTrackRecordData = new();

    /// <summary>Who hunts for a bounty that the player has set, as the server told last. The window of his own bounties can show them.</summary>
    public IReadOnlyList<CommenTeamParam> commenTeamParamList { get; private set; } = [];

    /// <summary>Tells that this list has come.</summary>
    public Listeners<Bounties> AcceptListCame { get; } = new();

    /// <summary>The player whom the role hunts.</summary>
    public string chaseName => Role.TextOf(ObjPropDefine.PropChaseName);

    public int dayChaseNum => Role.IntOf(ObjPropDefine.PropDayChaseNum, 0);

    public override void OnEnter()
    {
        Mirror(wantedTrackRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_OFFER_REWARD, OnMsgWantedCallBack);

        // The name of the hunted one is red.
        Follow(ObjPropDefine.PropChaseName, ObjectManager.RefreshName);
    }

    /// <summary>The bounty that the role is after, and where it was seen.</summary>
    public MessageDefine.WantedTrackData? WantedTrackData => Unbuilt.Here<MessageDefine.WantedTrackData?>(null);

    private void OnMsgWantedCallBack(MessageValues read)
    {
        if ((MessageDefine.OfferRewardS2CMsg)read.Int() != MessageDefine.OfferRewardS2CMsg.OFFER_REWARD_SC_ACCEPT_LIST)
        {
            Unbuilt.Here();
            return;
        }

        commenTeamParamList = read.List(() => new CommenTeamParam(read.WideText(), read.Int(), read.Int(), read.Long(), read.Int()));
        AcceptListCame.Raise(this);
    }
}
