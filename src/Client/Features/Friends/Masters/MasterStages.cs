/*
 * Opens the windows about masters and apprentices on sample data, one stage per window or view.
 * Each Open first enters a role, through EnterMaster or EnterApprentice, then adds the answers or
 * rows that its window needs, and shows the window last. This order matters, because a window may
 * read the role and send requests as soon as it opens. Member rows follow the columns of
 * MAMemberInfoItem, and answers follow the order in which Mentoring and the windows read them.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Friends;

/// <summary>A role with a former master, two apprentices and a graduate, or one with a master.</summary>
public abstract class MasterStage : PanelStage
{
    private const int DaySeconds = 24 * 60 * 60;

    /// <summary>
    /// A bond of 2 together with a master's name yields TEACHER in GetMasterPupilRela. That master
    /// is a former one, as the row added first has bond 2.
    /// </summary>
    protected static CRoleObject EnterMaster(int rank = 5)
    {
        CRoleObject role = SampleRole.Enter();
        SampleServer.Set(role, ObjPropDefine.PropMasterAprtc, 2);
        SampleServer.Set(role, ObjPropDefine.TopTeacherLv, rank);
        SampleServer.Set(role, ObjPropDefine.PropBattleAbility, 9_400);
        SampleServer.Set(role, ObjPropDefine.PropMasterName, "Elia Frost");
        (role.mTopTeacherLv, role.MasterAprtc) = (rank, 2);
        AddMember("202", "Elia Frost", 62, career: 2, sex: 2, power: 31_000, bond: 2, days: 40);
        AddMember("6", "Sera Wren", 18, career: 1, sex: 2, power: 3_020, bond: 1, days: 6);
        AddMember("4", "Odo Marsh", 15, career: 3, sex: 1, power: 2_410, bond: 0, days: 0);
        // The tags in this name reveal a text that prints it unescaped. Five hours away gives a
        // logout 18000 seconds ago, while the other members count as online with 0.
        AddMember("9", "<b>Quill</b>", 30, career: 2, sex: 1, power: 5_300, bond: 2, days: 21, hoursAway: 5);
        SampleServer.AddRow(DataViewRecordNameDefine.TopTeacherLV, 4, 1, 9_400);
        return role;
    }

    protected static CRoleObject EnterApprentice()
    {
        CRoleObject role = SampleRole.Enter();
        // GetMasterPupilRela takes the bond from the property but the level from mLevel, so the
        // level is set on the role as well.
        SampleServer.Set(role, ObjPropDefine.PropLevel, 18);
        SampleServer.Set(role, ObjPropDefine.PropMasterAprtc, 1);
        SampleServer.Set(role, ObjPropDefine.PropMasterName, "Elia Frost");
        (role.mLevel, role.MasterAprtc) = (18, 1);
        AddMember("202", "Elia Frost", 41, career: 2, sex: 2, power: 12_700, bond: 1, days: 3);
        SampleServer.AddItem<PackageDataView>(0, ("Config", "Item1010001"), ("Amount", 5));
        return role;
    }

    /// <summary>
    /// Registers a reply to be sent when the client makes this request. The sub-message goes first,
    /// because OnReceiveMA reads it to choose a handler.
    /// </summary>
    protected static void Answer(CSMasterAprtcMsg request, SCMasterAprtcMsg answer, params object[] values) =>
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, request,
            _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_MASTER_APRTC, [answer, .. values]));

    /// <summary>
    /// Days become a start time with one hour added: 6 days give 6 * 86400 + 3600 = 522000 seconds
    /// ago, and 0 days give one hour ago. The literal 1 is the nation, and the three zeros fill
    /// release, bApprenticeLevel and bSync.
    /// </summary>
    private static void AddMember(
        string uid, string name, int level, int career, int sex, int power, int bond, int days, int hoursAway = 0) =>
        SampleServer.AddRow(
            DataViewRecordNameDefine.MasterApprenticeReccord, uid, name, level, 1, career, sex, power, "Nine Lanterns",
            hoursAway == 0 ? 0L : UtilTools.tick - hoursAway * 3600L, 0, 0, 0,
            UtilTools.tick - (days * (long)DaySeconds) - 3600, bond);
}

/// <summary>The tab as a master sees it.</summary>
public sealed class SubMAPanelStage : MasterStage
{
    protected override void Open()
    {
        EnterMaster();
        FriendPanel.Show(FriendPanel.FriendPanelTab.apprentice);
    }
}

/// <summary>The tab as an apprentice sees it.</summary>
public sealed class ApprenticeStage : MasterStage
{
    protected override void Open()
    {
        EnterApprentice();
        FriendPanel.Show(FriendPanel.FriendPanelTab.apprentice);
    }
}

public sealed class SubFindMasterStage : MasterStage
{
    protected override void Open()
    {
        EnterMaster();
        Answer(CSMasterAprtcMsg.CS_MASTERAPRTC_QUERY_RECRUIT, SCMasterAprtcMsg.SC_MASTERAPRTC_QUERY_RECRUIT, 2,
            "202", WideStr.Make("Elia Frost"), 1, 2, 2, 41, WideStr.Make("I teach leaping. Bring good shoes."), 12_700,
            "203", WideStr.Make("Joss Harrow"), 2, 2, 1, 36,
            WideStr.Make("Learn to fall first. The rest is easy, and there is porridge."), 9_100);
        SubMAPanel.OpenMasterApprentice(SubMAPanel.OperationT.FindMaster);
    }
}

public sealed class MAPromptApplyPanelStage : MasterStage
{
    protected override void Open()
    {
        EnterMaster();
        // The leading 1 says that a list follows; with 0 the window would only ask for it again.
        // Each request has nine values, and the 1 at its end puts it in the tab for
        // APPLY_FOR_MASTER.
        Answer(CSMasterAprtcMsg.CS_MASTERAPRTC_REQUEST_APPLY, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLY, 1,
            "4", WideStr.Make("Odo Marsh"), 15, 1, 3, 1, 2_410, WideStr.Make(""), 1, "6", WideStr.Make("Sera Wren"),
            18, 1, 1, 2, 3_020, WideStr.Make("Nine Lanterns"), 1);
        UIManager.CreatePanel<MAPromptApplyPanel>(static window => window.Show(MAPromptApplyPanel.OpenType.Apply));
    }
}

public sealed class SubMATaskProcessStage : MasterStage
{
    protected override void Open()
    {
        // Has to run before the answer is built, which takes the name from mRole.
        EnterApprentice();
        Answer(CSMasterAprtcMsg.CS_GET_APRTC_PLAN, SCMasterAprtcMsg.SC_MASTERAPRTC_APRTC_PLAN, 0,
            WideStr.Make(ObjectManager.mRole!.Name), 2, 2_300, 3, 0, 0);
        MentoringPage.Show<SubMATaskProcess>();
    }
}

public sealed class SubMATaskPanelStage : MasterStage
{
    protected override void Open()
    {
        EnterMaster();
        MentoringPage.Show<SubMATaskPanel>(static page => page.Offer("6"));
    }
}

public sealed class SubMASpecialRightStage : MasterStage
{
    protected override void Open()
    {
        EnterMaster();
        SubMAPanel.OpenMasterSpecialRight();
    }
}

public sealed class SubAMRequestKongFuStage : MasterStage
{
    protected override void Open()
    {
        EnterApprentice();
        MentoringPage.Show<SubAMRequestKongFu>();
    }
}

public sealed class SubAMTaskPanelStage : MasterStage
{
    protected override void Open()
    {
        EnterApprentice();
        MentoringPage.Show<SubAMTaskPanel>();
    }
}

public sealed class SubMATeamPanelStage : MasterStage
{
    protected override void Open()
    {
        EnterMaster();
        // The trial ends in 754 seconds, or 12 minutes 34 seconds. Its name has to equal the
        // graduate's name in the member rows, because the two records are matched by name.
        SampleServer.AddRow(DataViewRecordNameDefine.MasterApprenticeFightReccord, "<b>Quill</b>", UtilTools.tick + 754, 0);
        MentoringPage.Show<SubMATeamPanel>();
    }
}

public sealed class SubMALifePanelStage : MasterStage
{
    protected override void Open()
    {
        EnterMaster();
        MentoringPage.Show<SubMALifePanel>();
    }
}

public sealed class SubApprenticePanelStage : MasterStage
{
    protected override void Open()
    {
        EnterMaster();
        MentoringPage.Show<SubApprenticePanel>();
    }
}

public sealed class SubMasterPanelStage : MasterStage
{
    protected override void Open()
    {
        // Enters as an apprentice, whose bond with the master is official; in EnterMaster's rows
        // the master is a former one.
        EnterApprentice();
        MentoringPage.Show<SubMasterPanel>();
    }
}
