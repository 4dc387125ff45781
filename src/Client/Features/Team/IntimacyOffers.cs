/*
 * Links the role to the friendship errands: on entering, it mirrors the offline record and listens
 * for the server's messages about errands, and once ready, it asks the server to leave an errand.
 */
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Team;

/// <summary>Errands that two friends run together.</summary>
public sealed class IntimacyOffers : RoleFeature
{
    public readonly IntimacyOfferOffLineRecordData intimacyOfferOffLineRecordData = new();

    public override void OnEnter()
    {
        Mirror(intimacyOfferOffLineRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_TEAMOFFER, OnMsgIntimacyOfferCallBack);
    }

    /// <summary>
    /// Sent without a check whether an errand is running.
    /// </summary>
    public override void OnReady() => OnLogicIntimacyOfferLeave();

    /// <summary>Leaves the errand that was taken with a friend.</summary>
    public static void OnLogicIntimacyOfferLeave() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, MessageDefine.C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_ENTRY_LEAVE);

    private void OnMsgIntimacyOfferCallBack(MessageValues read) => Unbuilt.Here();
}
