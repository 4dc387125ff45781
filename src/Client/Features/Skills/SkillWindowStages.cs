/*
 * Opens the windows for skills, meridians and stones over sample data. Each stage's Open first
 * calls SampleMeridians.Enter, which takes the role from SampleBag and feeds properties, skill
 * rows, stones and medicine through SampleServer, and only then creates its panel, so the panel
 * finds the data in place. Stages that need more change the shared data views between those two
 * steps, or pass a callback that picks a tab or an item. Some look up particular sample entries,
 * so the tables here and the stages must change together.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>
/// A role that has learned some skills of each meridian, with stones and medicine in the bag. More skills can be learned.
/// </summary>
internal static class SampleMeridians
{
    /// <summary>
    /// Third column of the rows that Learn adds; GuildSkillStage writes 3 there for its guild
    /// skill.
    /// </summary>
    private const int MeridianSkillSource = 4;

    /// <summary>
    /// Ids may repeat, because Describe gives each stone its own UniqueID. BianstoneTipPanelStage
    /// takes the first BianStone42 from the bag, so that entry must stay.
    /// </summary>
    private static readonly (string Id, int Quality, int Level)[] s_bagStones =
        [("BianStone01", 1, 0), ("BianStone02", 1, 2), ("BianStone03", 1, 0), ("BianStone11", 2, 1), ("BianStone13", 2, 0),
            ("BianStone41", 4, 0), ("BianStone42", 4, 1), ("BianStone02", 1, 0), ("BianStone01", 1, 1)];

    /// <summary>
    /// Acupoint is the key under which the stone is added. BianstoneMixPanelStage reads key 1, so
    /// an entry for it must remain.
    /// </summary>
    private static readonly (int Acupoint, string Id, int Quality, int Level)[] s_acupointStones =
        [(1, "BianStone41", 4, 3), (2, "BianStone11", 2, 5), (7, "BianStone42", 4, 2), (13, "BianStone03", 1, 1), (3, "BianStone41", 4, 1)];

    public static CRoleObject Enter()
    {
        // Must come first: Learn reads ObjectManager.mRole and the slots below count on the bag's
        // items.
        CRoleObject role = SampleBag.Enter();
        SampleServer.Set(role, ObjPropDefine.PropSkillPoint, 9);
        SampleServer.Set(role, ObjPropDefine.PropMeridianLevel, 17);
        SampleServer.Set(role, ObjPropDefine.MeridianExp, 82);
        Learn(3301, 6);
        for (int type = 0; type < Meridians.Types; type++)
        {
            if (type > 0)
                Learn(3301 + type, 3);
            // Later meridians get fewer skills: type 0 learns 4001 to 4008, type 1 learns 4101 to
            // 4106, and from type 4 on the loop doesn't run. Levels cycle with the index: 2, 3, 1,
            // 2 and so on.
            for (int index = 1; index < 9 - (2 * type); index++)
                Learn(4000 + (type * 100) + index, 1 + (index % 3));
        }
        foreach (var (acupoint, id, quality, level) in s_acupointStones)
            SampleServer.AddItem<MeridianDataView>(acupoint, Describe(id, quality, level));
        // New items go behind those already in the bag, which assumes that these fill slots 1 to
        // Count. With 5 items, the first stone lands in slot 6 and the two medicines in 15 and 16.
        int slot = Instance.Get<PackageDataView>()!.mPackItems.Count;
        foreach (var (id, quality, level) in s_bagStones)
            SampleServer.AddItem<PackageDataView>(++slot, Describe(id, quality, level));
        SampleServer.AddItem<PackageDataView>(++slot, ("Config", "Item2090001"), ("Amount", 34), ("ColorLevel", 1),
            ("UniqueID", "tincture"));
        SampleServer.AddItem<PackageDataView>(++slot, ("Config", "Item2090003"), ("Amount", 2), ("ColorLevel", 3), ("UniqueID", "powder"));
        // Plays the server's part when a window asks to upgrade a passive skill: an unknown skill
        // appears at level 1, while a learned one keeps its level because Learn skips it.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_PASSIVE_SKILL_UPGRADE, static request => Learn(request.Int(), 1));
        return role;
    }

    /// <summary>
    /// Adds a skill row only if the id has none yet, so the first level given to a skill stays.
    /// </summary>
    private static void Learn(int skill, int level)
    {
        if (ObjectManager.mRole!.Get<Skills>().passiveSkillRecordData.HasKey(skill) is false)
            SampleServer.AddRow(DataViewRecordNameDefine.PassivitySkillRecordName, skill, level, MeridianSkillSource);
    }

    /// <summary>
    /// Builds the property list of one stone. The fresh Guid on each call keeps two stones of the
    /// same id and level apart.
    /// </summary>
    private static (string Name, object Value)[] Describe(string id, int quality, int level) =>
        [("Config", id), ("Amount", 1), ("ColorLevel", quality), ("UniqueID", Guid.NewGuid().ToString("N")), ("Level", level),
            ("SaveExp", 12), ("TempExtractPakList", "")];
}

public sealed class SkillPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleMeridians.Enter();
        UIManager.CreatePanel<SkillPanel>();
    }
}

/// <summary>The map of the first meridian.</summary>
public sealed class MeridianMapStage : PanelStage
{
    protected override void Open()
    {
        SampleMeridians.Enter();
        UIManager.CreatePanel<SkillPanel>(static window => window.ShowTab(1));
    }
}

/// <summary>An acupoint with a stone.</summary>
public sealed class AcupointStage : PanelStage
{
    protected override void Open()
    {
        CRoleObject role = SampleMeridians.Enter();
        UIManager.CreatePanel<SkillPanel>(window =>
        {
            // The tab is chosen before the acupoint, whose info must exist since the result is
            // used without a null check.
            window.ShowTab(1);
            window.ShowAcupoint(role.Get<Meridians>().GetAcupointInfo(2, 0)!);
        });
    }
}

/// <summary>The skills of a guild with a small academy.</summary>
public sealed class GuildSkillStage : PanelStage
{
    protected override void Open()
    {
        CRoleObject role = SampleMeridians.Enter();
        role.mstrGuildName = "Old Ferry";
        SampleServer.AddRow(DataViewRecordNameDefine.MoneyDataRecordId, "10", 10, 260L);
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD, SCGuildMsg.SC_GUILD_BUILDING_INFO, 5, 3, 0, 0, 0);
        SampleServer.AddRow(DataViewRecordNameDefine.PassivitySkillRecordName, 9001, 2, 3);
        // Registered before the panel is created, so that a request sent while the tab opens
        // already gets its list. The list names 9001, which has a row above, and 9002, which has
        // none.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_GET_SKILL_LIST, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD, SCGuildMsg.SC_GUILD_SKILL_LIST, 9001, 4, 0, 0, 9002, 3, 0, 1));
        UIManager.CreatePanel<SkillPanel>(static window => window.ShowTab(2));
    }
}

public sealed class SkillUsePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleMeridians.Enter();
        UIManager.CreatePanel<SkillUsePanel>();
    }
}

public sealed class MeridianPropPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleMeridians.Enter();
        UIManager.CreatePanel<MeridianPropPanel>(static window => window.ShowMeridian(0));
    }
}

public sealed class MerdianSoulPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleMeridians.Enter();
        UIManager.CreatePanel<MerdianSoulPanel>();
    }
}

public sealed class BianStoneForgePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleMeridians.Enter();
        UIManager.CreatePanel<BianStoneForgePanel>();
    }
}

public sealed class BianstoneMixPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleMeridians.Enter();
        // The indexer throws if no stone was added at acupoint 1. The values set next change the
        // shared item itself, so they must be in place before the panel shows it.
        MeridianItem stone = Instance.Get<MeridianDataView>()!.meridianPosItemDic[1];
        (stone.packageDic, stone.TempExtractPakList) = (new() { [1] = [1500012, 1600008] }, "1500018,2200008");
        UIManager.CreatePanel<BianstoneMixPanel>(window => window.ShowOffer(stone));
    }
}

public sealed class BianstoneTipPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleMeridians.Enter();
        PackDataViewBaseItem stone = Instance.Get<PackageDataView>()!.GetListByItemId("BianStone42")[0];
        // Set on the bag's own item before the tip opens, with two entries under key 0 and one
        // under key 1.
        stone.packageDic = new() { [0] = [1500012, 1600008], [1] = [2200005] };
        UIManager.CreatePanel<BianstoneTipPanel>(tip => tip.ShowStone(stone));
    }
}
