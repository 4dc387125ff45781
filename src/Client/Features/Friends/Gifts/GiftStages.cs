/*
 * Opens the gift and blessing windows on sample data, one window per stage. Each stage enters the
 * sample role, then adds rows to the server's tables and opens the window last, because the
 * windows read the role's records as they open.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.Friends;

/// <summary>The choice of a gift for a friend.</summary>
public sealed class SendGiftStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        SampleServer.AddItem<PackageDataView>(0, ("Config", "Item8040004"), ("Amount", 5));
        SampleServer.AddRow(
            DataViewRecordNameDefine.FriendMemRecordId, "77", "Mei Lan", 52, 1, 3, 2, 18_420, "River Guard", 1, UtilTools.tick,
            7, 20, 128, 14, 0, 0, 0, 0, "", 0L, 3);
        // The name is the key of the friend table, so it must match the row added above; otherwise
        // there is no friend to pass.
        FriendPanel.SendGift(ObjectManager.mRole!.Get<Friendships>().friendRecord.GetValue("Mei Lan")!);
    }
}

/// <summary>Five gifts from friends.</summary>
public sealed class GiftHistoryStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        // The two equal rows of Mei Lan show that repeated gifts stay separate, and the tags in
        // Quill's name that names are escaped. The page reverses the order, so Captain Bo comes
        // first.
        foreach (var (name, count, career, sex) in ((string, int, int, int)[])[("Mei Lan", 1, 3, 2), ("Old Qiu", 5, 1, 1),
            ("<b>Quill</b>", 20, 2, 1), ("Mei Lan", 1, 3, 2), ("Captain Bo", 1, 2, 1)])
            SampleServer.AddRow(DataViewRecordNameDefine.ReceiveGift, "77", name, count, career, sex);
        FriendPanel.ShowGiftHistory();
    }
}

/// <summary>Blessings to take and to send.</summary>
public sealed class BlessListPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        // The columns are name, job, sex, type and value: this row is for level 40, the next one,
        // of type 1, for a power of 5000. With blessings to take, the panel opens on that tab.
        SampleServer.AddRow(DataViewRecordNameDefine.GetBless, "Mei Lan", 3, 2, 0, 40);
        SampleServer.AddRow(DataViewRecordNameDefine.GetBless, "<b>Quill</b>", 2, 1, 1, 5000);
        SampleServer.AddRow(DataViewRecordNameDefine.SendBless, "Old Qiu", 1, 1, 0, 30);
        UIManager.CreatePanel<BlessListPanel>();
    }
}

/// <summary>The phrases of a blessing.</summary>
public sealed class BlessPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        SampleServer.AddRow(DataViewRecordNameDefine.SendBless, "Old Qiu", 1, 1, 0, 30);
        // First throws on an empty record, so the row has to be added before.
        UIManager.CreatePanel<BlessPanel>(
            static window => window.Bless(ObjectManager.mRole!.Get<Gifts>().sendBlessingRecordData.GetAllData().Values.First()));
    }
}
