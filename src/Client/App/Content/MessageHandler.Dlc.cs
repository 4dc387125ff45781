namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    /// <summary>Asks for the award of having all content.</summary>
    public static bool OnLogicGetDLCAward() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_DLC_MODULE, (int)MessageDefine.CSDLCAward.DLC_GET_AWARD);
}
