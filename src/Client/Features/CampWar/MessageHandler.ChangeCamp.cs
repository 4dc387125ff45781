namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    /// <summary>Leaves the camp for the other one, for the letter of parting in the bag.</summary>
    public static void OnLogicChangeCampRequest() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMSG_CHANGE_CAMP, (int)MessageDefine.ChangeCampCustomMsg.CHANGE_CAMP_CUSTOMMSG_BEGIN_CHANGE);
}
