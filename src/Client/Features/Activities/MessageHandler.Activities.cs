namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    /// <summary>Asks for the activities that give rewards.</summary>
    /// <param name="type">One of their groups; 4 stands for all.</param>
    public static void OnLogicRequestWelfareList(int type) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, (int)MessageDefine.CustomToServer.CS_DYNAMIC_ACT_LIST, type);
}
