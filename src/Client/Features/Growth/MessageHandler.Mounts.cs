/*
 * Sends the player's mount requests to the server and hands the server's mount messages to the
 * role. The requests go through SendMount, which puts the sub-message number in front of their
 * values. Incoming messages also begin with such a number, and OnMsgMount uses it to pick a reader
 * from s_mountReplies. No request waits for its answer: results arrive later as messages of their
 * own.
 */
using Orrin.Client.Objects;
using Orrin.Client.Role;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Messages;

/// <summary>Requests about mounts, and who reads the answers.</summary>
public static partial class MessageHandler
{
    // The others change nothing: what they tell also comes with the mounts themselves.
    private static readonly Dictionary<S2C_Mount_Sub_Msg, Action<CRoleObject, ValueList, int>> s_mountReplies = new()
    {
        [S2C_Mount_Sub_Msg.SC_MOUNT_SKIN_MSG_RES] = static (role, args, index) => role.OnMsgMountSkinList(args, index),
        [S2C_Mount_Sub_Msg.SC_MOUNT_CHANGE_SKIN] = static (role, args, index) => role.OnMsgMountSkinChange(args, index),
        [S2C_Mount_Sub_Msg.SC_MOUNT_UPGRADE_LEVEL] = static (role, args, index) => role.OnMsgMountLevelUp(args, index),
        [S2C_Mount_Sub_Msg.SC_MOUNT_UPGRADE_STEP] = static (role, args, index) => role.OnMsgMountStepUp(args, index),
        [S2C_Mount_Sub_Msg.SC_RIDE_SKIN_UNLOCK] = static (role, args, index) => role.OnMsgMountSkinUnlock(args, index),
    };

    /// <summary>Handles SERVER_CUSTOMMSG_RIDE.</summary>
    public static void OnMsgMount(int nid, ValueList args, object? text)
    {
        // Without a role, or with a number that the table doesn't list, the message is dropped
        // silently. The readers start at index 1 because value 0 is the sub-message number.
        if (ObjectManager.mRole is { } role && s_mountReplies.TryGetValue((S2C_Mount_Sub_Msg)args.GetInt32(0), out var read))
            read(role, args, 1);
    }

    public static void OnLogicMountQuerySkinList(int mountIndex) => SendMount(C2S_Mount_Sub_Msg.CS_MOUNT_SKIN_MSG_REQ, mountIndex);

    /// <summary>
    /// The skin goes before the mount's index, and the server gets them in just this order.
    /// </summary>
    public static void OnLogicMountChhngeSkin(string skinID, int mountIndex) => SendMount(C2S_Mount_Sub_Msg.CS_MOUNT_CHANGE_SKIN, skinID, mountIndex);

    /// <summary>Feeds the mount.</summary>
    /// <param name="quality">The colour of the food.</param>
    public static void OnMountRaise(int quality) => SendMount(C2S_Mount_Sub_Msg.CS_MOUNT_SINGLE_FEED, quality);

    /// <summary>Asks to get on the mount (0) or off it (1).</summary>
    public static void OnMountRideUPDown(int type) => SendMount(C2S_Mount_Sub_Msg.CS_MOUNT_MANUAL_UP_DOWN, type);

    public static void OnMountSkillUpgrade(string skillId) => SendMount(C2S_Mount_Sub_Msg.CS_MOUNT_SKILL_UPGRADE, skillId);

    /// <summary>The player has looked at a new skin.</summary>
    public static void OnMountSkinFlag(string id) => SendMount(C2S_Mount_Sub_Msg.CS_RIDE_CLEAR_SKIN_FLAG, id);

    public static void OnMountSkillUnlock(string skillId) => SendMount(C2S_Mount_Sub_Msg.CS_RIDE_SKILL_UNLOCK, skillId);

    public static void OnLockMountSkin(string skinId) => SendMount(C2S_Mount_Sub_Msg.CS_RIDE_SKIN_UNLOCK, skinId);

    /// <summary>
    /// Puts number and values into one flat list, so a skin "a" for mount 2 goes out as number,
    /// "a", 2. The order in which a caller passes its values is thus the order in the message.
    /// </summary>
    private static void SendMount(C2S_Mount_Sub_Msg request, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RIDE, [(int)request, .. values]);
}
