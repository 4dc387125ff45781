/*
 * Opens the mount window on sample data, without a real server. Open fills the bag, the skills,
 * the food record and the mount, prepares the answer to the skin query, and then creates the
 * panel. The derived stages differ in the tab, the skin and whether the food list is open.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Objects.Stages;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>The window of a sample mount, on one of its pages.</summary>
public abstract class MountStage(MountPanel.TabT tab, string skin = "MountSkin002", int feeds = 0) : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        foreach (var (slot, item, count) in (ReadOnlySpan<(int, string, int)>)[(40, "Item3110001", 64),
            (41, "Item3110002", 12), (42, "Item3120001", 5)])
            SampleServer.AddItem<PackageDataView>(slot, ("Config", item), ("Amount", count), ("ColorLevel", 1), ("UniqueID", item));
        SampleServer.AddRow(DataViewRecordNameDefine.PassivitySkillRecordName, 7001, 2, 2);
        SampleServer.AddRow(DataViewRecordNameDefine.RideFeedRecordData, 1, 36);
        SampleServer.AddItem<MountDataView>(1,
            ("Config", "Mount001"), ("RideActived", 1), ("RideStep", 3), ("RideStar", 2), ("UpgradeFeeding", 160));
        SampleServer.Set(ObjectManager.mRole!, ObjPropDefine.PropCurFeeding, 90);
        // Must be registered before the panel is created, because MountPanel queries the skins as
        // soon as it has a role.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_MOUNT_SKIN_MSG_REQ,
            _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_RIDE, S2C_Mount_Sub_Msg.SC_MOUNT_SKIN_MSG_RES, 0, 2,
                skin, 1, 1, "MountSkin004", 0, 0));
        // MountPanel reads the selected tab while it opens, so this comes first.
        UIManager.SetTabSelect(nameof(MountPanel), (int)tab);
        UIManager.CreatePanel<MountPanel>(true, 0, feeds);
    }
}

public sealed class MountPanelStage() : MountStage(MountPanel.TabT.Prop);

/// <summary>
/// The 1 reaches MountPanel as its second parameter and opens the food list.
/// </summary>
public sealed class MountFeedStage() : MountStage(MountPanel.TabT.Prop, feeds: 1);

public sealed class MountSkillsStage() : MountStage(MountPanel.TabT.Skill, "MountSkin003");
