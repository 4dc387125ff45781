/*
 * Fills the table of recommended players with samples and then sends the message that announces a
 * recommendation. The role is entered first, and the rows precede the message so that its handler
 * can find them.
 */
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.Friends;

/// <summary>Three players recommended after a fight together.</summary>
public sealed class FastAddFriendPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        Recommend("71", "Bren Ashdown", 14, career: 1, sex: 1, power: 2_210, "");
        Recommend("72", "Ivy Sorrel", 30, career: 2, sex: 2, power: 8_020, "River Guard");
        Recommend("73", "<b>Quill</b>", 12, career: 2, sex: 1, power: 1_480, "");
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_FRIEND, MessageDefine.SCSwornMsg.S2C_FRIEND_SYSTEM_RECOMMEND);
    }

    /// <summary>
    /// The country follows from the level: even gives 1, odd gives 2, so levels 14, 30 and 12 all
    /// give 1.
    /// </summary>
    private static void Recommend(string uid, string name, int level, int career, int sex, int power, string guild) =>
        SampleServer.AddRow(DataViewRecordNameDefine.SystemRecommend, uid, name, level, level % 2 + 1, career, sex, power, guild, 0, 0);
}
