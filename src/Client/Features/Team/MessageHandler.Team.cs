namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    /// <summary>Leaves the errand that was taken with a friend.</summary>
    public static void OnLogicIntimacyOfferLeave() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, (int)MessageDefine.C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_ENTRY_LEAVE);
}
