/*
 * Lists the reasons held by Jail, with a button that starts the walk to the warden. OnInit creates
 * the row pool, which OnRole needs to show the rows; each ReasonRow then picks its text by the
 * type of the reason.
 */
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Prison;

/// <summary>The reasons for the player's sentence, with the time for each.</summary>
public sealed class JailPunishPanel : PanelLogic
{
    protected override void OnInit()
    {
        CreateRowPool<ReasonRow>(Need("ReasonRow"));
        BindButton("CloseBtn", HideSelf);
        BindButton("Shade", HideSelf, ButtonAniType.none);
        BindButton("LeaveBtn", () =>
        {
            Jail.WalkToWarden();
            HideSelf();
        });
    }

    protected override void OnRole(CRoleObject role)
    {
        // The array gives the callback a fixed order to index, matching the length passed to the
        // list.
        JailPunishRecordItem[] reasons = [.. role.Get<Jail>().jailPunishRecrod.GetAllData().Values];
        ShowRowsFromStart<ReasonRow>(Need<RecyclingList>("Reasons"), reasons.Length,
            (row, index) => row.Show(reasons[index], role.criminalValue));
    }
}

[Layout("JailPunishPanel/ReasonRow")]
public sealed class ReasonRow : SubPanelLogic
{
    public void Show(JailPunishRecordItem reason, int guilt)
    {
        Open();
        // Whole minutes, rounded down: 240 seconds give 4, and 59 give 0.
        int minutes = reason.addTime / 60;
        // The name is escaped so that tags in it appear as plain text.
        Need<Text>("Words").Content = (JailPunishType)reason.type switch
        {
            JailPunishType.JPT_CRIME_STATE => UtilTools.FormatWith(TextManager.GetUIString("JailReason_01"), guilt, minutes),
            JailPunishType.JPT_OFFER_REWARD =>
                UtilTools.FormatWith(TextManager.GetUIString("JailReason_03"), Text.Escape(reason.name), minutes),
            _ => "",
        };
    }
}
