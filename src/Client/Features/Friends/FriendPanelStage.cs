/*
 * Fills the friend and request tables with samples and opens the friend window on them. The role
 * is entered first, and the rows are added before the window is shown.
 */
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.Friends;

/// <summary>Seven friends, some of them offline, and two friend requests.</summary>
public sealed class FriendPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        Befriend("Mei Lan", 52, career: 3, sex: 2, power: 18_420, "River Guard", hoursAway: 0, intimacy: 7, vip: 3);
        Befriend("Old Qiu", 31, career: 1, sex: 1, power: 6_310, "", hoursAway: 3, intimacy: 4);
        Befriend("Sera Wren", 18, career: 1, sex: 2, power: 3_020, "Nine Lanterns", hoursAway: 0, intimacy: 1);
        Befriend("<b>Quill</b>", 12, career: 3, sex: 1, power: 2_480, "", hoursAway: 50, intimacy: 2);
        Befriend("Tamsin Vale", 60, career: 2, sex: 2, power: 31_775, "Nine Lanterns", hoursAway: 0.2, intimacy: 9, vip: 8);
        Befriend("Captain Bo", 44, career: 2, sex: 1, power: 12_900, "River Guard", hoursAway: 26, intimacy: 3);
        Befriend("Rong the Younger", 23, career: 1, sex: 1, power: 4_406, "", hoursAway: 700, intimacy: 1);
        // The first cell is the key of this table, so each request needs its own id. The rows end
        // at the unused column, before the VIP level, which stays 0.
        SampleServer.AddRow(DataViewRecordNameDefine.FriendApplyRecordId, "9001", "Hua of the Teahouse", 15, 1, 3, 2, 2_733, "", 0);
        SampleServer.AddRow(DataViewRecordNameDefine.FriendApplyRecordId, "9002", "Jin", 9, 2, 2, 1, 940, "", 0);
        FriendPanel.Show();
    }

    /// <summary>
    /// Adds a row in the column order of FriendRecordData. The id joins the name's length and the
    /// level: "Mei Lan" at 52 gives "752". Zero hours away means online; 3 hours means offline,
    /// last seen 10800 seconds ago.
    /// </summary>
    internal static void Befriend(
        string name, int level, int career, int sex, int power, string guild, double hoursAway, int intimacy, int vip = 0) =>
        SampleServer.AddRow(
            DataViewRecordNameDefine.FriendMemRecordId, $"{name.Length}{level}", name, level, level % 2 + 1, career, sex, power, guild,
            hoursAway == 0 ? 1 : 0,
            UtilTools.tick - (long)(hoursAway * 3600), intimacy, 20, 0, 0, 0, 0, 0, 0, "", 0L, vip);
}
