using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Wanted;

/// <summary>The bounties that the player sets and hunts for.</summary>
public sealed class Bounties : RoleFeature
{
    public readonly WantedTrackRecordData wantedTrackRecordData = new();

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

    private void OnMsgWantedCallBack(MessageValues read) => Unbuilt.Here();
}
