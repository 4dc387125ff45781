/*
 * Sets up sample data and opens the partner panels on it, one stage for each view. Every stage
 * first calls SamplePartners.Enter, because the panels read the role and its records as soon as
 * they open. Most pages of the partner window share PartnerPageStage and differ only in the page
 * they pass to it. The stages for results and found talents also send a server message, and their
 * order of steps differs.
 */
using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Partners;

/// <summary>Three partners, for stages: one at the role's side, one who can join, and one who can't yet.</summary>
public static class SamplePartners
{
    /// <summary>
    /// Starts from the role of SampleBag and adds the partner data to it. The stages look up
    /// Pet001, Pet002 and their rows by these ids, so an id can't be changed here alone.
    /// </summary>
    public static CRoleObject Enter()
    {
        CRoleObject role = SampleBag.Enter();
        // The numbers are chosen to reach different views: Pet001 has 20 of 40 friendship, Pet002
        // has a complete 30 of 30, and Pet003 has 10 of 30.
        foreach (var (id, state, friendship, needed) in (ReadOnlySpan<(string, int, long, long)>)[("Pet001", 2, 20, 40),
            ("Pet002", 1, 30, 30), ("Pet003", 0, 10, 30)])
            SampleServer.AddRow(DataViewRecordNameDefine.PartnerRecord, id, state, friendship, needed, 0, 0);
        SampleServer.AddRow(DataViewRecordNameDefine.PartnerArrayRecord, "Pet001");
        SampleServer.AddRow(DataViewRecordNameDefine.PartnerHelpRecord, 1, "", 1, 6);
        SampleServer.AddRow(DataViewRecordNameDefine.PartnerHelpRecord, 2, "", 0, 60);
        SampleServer.AddRow(DataViewRecordNameDefine.PartnerBondRecordID, "Bond001", 2, 2, 2, "2");
        SampleServer.AddRow(DataViewRecordNameDefine.PartnerBondRecordID, "Bond002", 0, 0, 1, "2");
        // Only Pet001 gets an item as well as a record. The item must be added before the lookup
        // in dicPartnerDataViewObject below, which throws if the key is missing.
        SampleServer.AddItem<PartnerDataView>(1, ("Config", "Pet001"), ("UniqueID", "1"), ("Level", 9), ("StarLevel", 2), ("StepLevel", 1),
            ("Work", 1), ("WorkCD", 0L), ("PetScore", 412));
        SampleServer.AddItem<PartnerSkillDataView>(1, ("Config", "P1101"), ("Level", 2));
        PartnerDataViewObjectItem partner = Instance.Get<PartnerDataView>()!.dicPartnerDataViewObject["Pet001"];
        // Eight slots, of which the first four are open. Slots 0 to 2 hold a talent, slot 3 is
        // open but empty, and slots 4 to 7 are closed. The talent in slot 1 is the only one with
        // giftState Lock, so both states can be seen.
        foreach (var (index, gift) in new[] { "Gift110", "Gift121", "Gift130", "", "", "", "", "" }.Index())
        {
            partner.dicGiftRecord[index] = new()
            {
                id = gift,
                slotState = index < 4 ? PartnerGiftSlotType.UnLock : PartnerGiftSlotType.Lock,
                giftState = index == 1 ? PartnerGiftStateType.Lock : PartnerGiftStateType.UnLock,
            };
        }
        return role;
    }
}

/// <summary>The partner window on one of its pages.</summary>
public abstract class PartnerPageStage(PartnerPanel.SubPanelType page) : PanelStage
{
    /// <summary>
    /// The partner is chosen before the page opens, since the pages work on the chosen partner.
    /// </summary>
    protected override void Open()
    {
        SamplePartners.Enter();
        UIManager.CreatePanel<PartnerPanel>(window =>
        {
            window.ExcuteChoosePartnerCallBack("Pet001");
            window.OpenSubPanel(page);
        });
    }
}

public sealed class PartnerPanelStage() : PartnerPageStage(PartnerPanel.SubPanelType.Prop);

public sealed class PartnerFriendshipStage() : PartnerPageStage(PartnerPanel.SubPanelType.Affection);

/// <summary>A partner who can join the player.</summary>
public sealed class PartnerJoinsStage : PanelStage
{
    /// <summary>
    /// Takes Pet002 because its friendship is complete and it has no item yet. No page is asked
    /// for, so the window decides which one to show.
    /// </summary>
    protected override void Open()
    {
        SamplePartners.Enter();
        UIManager.CreatePanel<PartnerPanel>(static window => window.ExcuteChoosePartnerCallBack("Pet002"));
    }
}

public sealed class PartnerSkillsStage() : PartnerPageStage(PartnerPanel.SubPanelType.Skill);

public sealed class PartnerLifeStage() : PartnerPageStage(PartnerPanel.SubPanelType.Life);

public sealed class PartnerAwakeningStage() : PartnerPageStage(PartnerPanel.SubPanelType.Awake);

public sealed class PartnerLearningStage() : PartnerPageStage(PartnerPanel.SubPanelType.LearnGift);

/// <summary>Found talents, before the player has decided about them.</summary>
public sealed class PartnerTalentsStage : PanelStage
{
    protected override void Open()
    {
        SamplePartners.Enter();
        // Sent before the window is created. ShowFoundGifts takes no arguments, so the three
        // talents have to be known by the time it runs.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_PET, Data.Protocol.MessageDefine.SCPartnerMsg.PET_TALENT_GRASP_SHOW_SAVE_PANEL,
            "Pet001", "Gift121,Gift141,Gift111");
        UIManager.CreatePanel<PartnerPanel>(static window => window.ShowFoundGifts());
    }
}

/// <summary>The partner has just reached another step.</summary>
public sealed class PartnerResultStage : PanelStage
{
    protected override void Open()
    {
        SamplePartners.Enter();
        UIManager.CreatePanel<PartnerPanel>(static window => window.ExcuteChoosePartnerCallBack("Pet001"));
        // Here the window comes first and the message last, because the result is shown on a
        // window that is already open with Pet001 chosen.
        FinishLoading();
        // The answer sent next carries a step and a talent but no partner, so the request that
        // names Pet001 goes ahead of it.
        Companions.OnLogicRequestPartnerStepUp("Pet001");
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_PET, Data.Protocol.MessageDefine.SCPartnerMsg.RISE_PET_STEP_SUCCEED, 2,
            "Gift141");
    }
}

public sealed class PartnerShowPanelStage : PanelStage
{
    protected override void Open()
    {
        SamplePartners.Enter();
        // The item is looked up by key when the panel is ready, which works only because Enter has
        // added Pet001.
        UIManager.CreatePanel<PartnerShowPanel>(
            static show => show.Celebrate(PartnerShowType.Active, Instance.Get<PartnerDataView>()!.dicPartnerDataViewObject["Pet001"]));
    }
}

public sealed class PartnerFightPanelStage : PanelStage
{
    protected override void Open()
    {
        SamplePartners.Enter();
        UIManager.CreatePanel<PartnerFightPanel>();
    }
}

public sealed class PartnerSlotPanelStage : PanelStage
{
    protected override void Open()
    {
        // Gives the panel one seated partner and two helper slots without a partner, as Enter has
        // set them up.
        SamplePartners.Enter();
        UIManager.CreatePanel<PartnerSlotPanel>();
    }
}

public sealed class PartnerBondPanelStage : PanelStage
{
    protected override void Open()
    {
        SamplePartners.Enter();
        UIManager.CreatePanel<PartnerBondPanel>(static bonds => bonds.ShowCamp(CampType.JIANG));
    }
}

public sealed class PartnerBondPrePanelStage : PanelStage
{
    protected override void Open()
    {
        SamplePartners.Enter();
        UIManager.CreatePanel<PartnerBondPrePanel>();
    }
}

/// <summary>A partner whose weapon has just awakened.</summary>
public sealed class PartnerAwakensStage : PanelStage
{
    protected override void Open()
    {
        SamplePartners.Enter();
        // Uses row 2, since Enter has already put a skill in row 1. It is added before the panel
        // opens, so that it is there when the panel is painted.
        SampleServer.AddItem<PartnerSkillDataView>(2, ("Config", "9101"), ("Level", 1));
        UIManager.CreatePanel<PartnerShowPanel>(
            static show => show.Celebrate(PartnerShowType.Awake, Instance.Get<PartnerDataView>()!.dicPartnerDataViewObject["Pet001"]));
    }
}
