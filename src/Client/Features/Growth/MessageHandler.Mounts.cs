using Orrin.Data.Protocol;

namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    /// <summary>Gets on the mount for 0, off for 1.</summary>
    public static void OnMountRideUPDown(int type) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RIDE, (int)MessageDefine.C2S_Mount_Sub_Msg.CS_MOUNT_MANUAL_UP_DOWN, type);
}
