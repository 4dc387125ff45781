/*
 * Prepares a role with a mark for the stages of the mark windows. SampleMark.Enter must run before
 * a panel is created, since the panels read the role, its mark and the bag when they open. It also
 * registers an answer to refining requests, so that the button works without a real server.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>A role whose mark has two stars, for stages.</summary>
internal static class SampleMark
{
    public static TplMarkApperance Locked => TemplateManager.GetTemplateData<MarkApperanceData>()!.Find("mark_fox_snow")!;

    public static CRoleObject Enter()
    {
        CRoleObject role = SampleBag.Enter();
        string own = UtilTools.GetMarkIcon(role.job);
        List<TplMarkApperance> skins = TemplateManager.GetTemplateData<MarkApperanceData>()!.GetMarkApperanceList(own);
        foreach (TplMarkApperance skin in skins.Take(2))
            SampleServer.AddRow(DataViewRecordNameDefine.markAppearance, skin.ID, skin.SkinID);
        SampleServer.AddItem<PackageDataView>(40, ("Config", "Item8050001"), ("Amount", 34), ("ColorLevel", 2), ("UniqueID", "crystals"));
        SampleServer.AddItem<PackageDataView>(41, ("Config", "Item8050002"), ("Amount", 7), ("ColorLevel", 3), ("UniqueID", "scales"));
        SampleServer.AddItem<MarkDataView>(1, ("Config", own), ("Level", 2), ("IsLook", 1));
        // Changes the attributes of level 2, the level given to the mark above. Three quarters of
        // the limit, such as 75 of 100, leave room for refining.
        foreach (Attri attribute in TemplateManager.GetTemplateData<MarkPropGrowData>()!.GetMarkPropById(own)!.attrDic[2])
            attribute.value = attribute.conciseMax * 3 / 4;
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_MARKER, MsgMarker.MSG_MARKER_BAPTISE_REQ,
            static _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_MARKER, MsgMarker.MSG_MARKER_BAPTISE_ACK,
                0, 0, 2, 2, "AttackAdd", 2, "HPAdd", 14));
        return role;
    }
}

public sealed class MarkerPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleMark.Enter();
        UIManager.CreatePanel<MarkerPanel>();
    }
}

public sealed class MarkUnlockPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleMark.Enter();
        UIManager.CreatePanel<MarkUnlockPanel>(static window => window.ShowSkin(SampleMark.Locked));
    }
}
