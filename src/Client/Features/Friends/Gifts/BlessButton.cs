/*
 * Switches the "Bless" button of the main view by the number of rows in both blessing records.
 * OnReady listens to both and then calls Show itself, since rows may have come before. Show counts
 * afresh and ignores which row changed.
 */
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>Visible while there are blessings to send or to take.</summary>
public sealed class BlessButton : MainBlock
{
    protected internal override void OnReady(CRoleObject role)
    {
        role.Get<Gifts>().sendBlessingRecordData.Changed.Add(this, OnGetBlessRecordChange);
        role.Get<Gifts>().getbeBlessingRecordData.Changed.Add(this, OnGetBlessRecordChange);
        Show();
    }

    private static void OnGetBlessRecordChange(RecordChange<string, BlessingRecordItem> news) => Show();

    private static void Show()
    {
        if (Role?.Get<Gifts>() is { } gifts)
            PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState("Bless",
                gifts.sendBlessingRecordData.Count + gifts.getbeBlessingRecordData.Count > 0);
    }
}
