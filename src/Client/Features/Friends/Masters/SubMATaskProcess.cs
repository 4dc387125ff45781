/*
 * Shows one person's stage on the way to graduation. Choose stores the name in Chosen and either
 * shows a notice or asks for the plan through Mentoring.OnLogicMAProcess; the answer arrives
 * through PlanReceived in RefreshTaskInfo, which draws it only if it still belongs to Chosen.
 * Changes in the member record rebuild the apprentice buttons and choose again. Conditions draws
 * the single condition lines, here and on the page of ranks.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>The graduation progress of the player or of an apprentice.</summary>
[Page(typeof(FriendPanel), PageNumber.Plan, IsBox = true, NodePath = "Over/ChuShiTask")]
public sealed class SubMATaskProcess : MentoringPage
{
    private NodeCopies _apprentices = null!;
    /// <summary>
    /// The names and relations behind the present buttons. OnMember compares against them, so a
    /// change of another field, such as a level, does not rebuild the list or request the plan
    /// again.
    /// </summary>
    private (string Name, MasterApprenticeRS Relation)[] _shown = [];

    /// <summary>The name of the player whose progress is shown.</summary>
    public string Chosen { get; private set; } = "";

    private bool IsMine => Chosen == ObjectManager.mRole?.Name;

    public void RefreshTaskInfo(ApprenticePlan plan)
    {
        // Answers may come late: if A is chosen and then B, the plan of A is dropped here.
        if (!IsOpened || plan.name != Chosen)
            return;
        if (plan.flag == 1)
        {
            ShowNotice("CompleteAsMaster");
            return;
        }

        var table = TemplateManager.GetTemplateData<AprtcFinishPlanData>()!;
        // A stage number beyond the table means that all stages are finished. With 4 rows, stage 5
        // is done and row 4 is drawn in its place.
        bool isDone = plan.plane > table.GetAll().Length;
        if (table.Find(isDone ? plan.plane - 1 : plan.plane) is not { } row)
            return;
        // The three counters are set to what the last row requires, so their lines appear as met.
        // The power is left alone and can still keep the final button hidden.
        if (isDone)
            plan = plan with
            {
                getKnowledgeCount = row.finishTaskTimes,
                makeTeamCount = row.secretTimes,
                withMasterCount = row.intimacyOfferTimes
            };
        Need("RightTask").Active = true;
        Need("CompleteAsMaster").Active = false;
        Need<Text>("PlayerName").Content = Text.Escape(plan.name);
        Need<Text>("MyPowerTxt").Content = $"{plan.maxAddPower:N0}";
        BindText("TaskTitle", $"Aprtcfinish_Titile{row.id}");

        // The single & is needed: && would stop at the first unmet condition and leave the later
        // lines with their old content.
        bool isReady = ShowCondition("AbilityCondition", "Aprtcfinish_plan1", plan.maxAddPower, row.ability, null)
            & ShowCondition("FinishTaskTimesCondition", "Aprtcfinish_plan2", plan.getKnowledgeCount, row.finishTaskTimes, Hide)
            & ShowCondition("SecretTimesCondition", "Aprtcfinish_plan3", plan.makeTeamCount, row.secretTimes, GoToActivities)
            & ShowCondition("IntimacyOfferTimes", "Aprtcfinish_plan4", plan.withMasterCount, row.intimacyOfferTimes, GoToActivities);
        BindText("AwardTitle", IsMine ? "FriendPanel_ApprenticeAward" : "FriendPanel_MasterAward");
        AwardCells.Show(Need("ShiFuAward"), AwardManager.ConvertToList(IsMine ? row.aprtcAward : row.masterAward));

        // After the last stage its award has been taken already.
        Need("AwardTitle").Active = Need("ShiFuAward").Active = !isDone;
        Need("AsMasterBtn").Active = isReady;
        BindText("AsMasterBtn/Text", isDone ? "FriendPanel_ChuShiTaskBtnText" : "PrincessWishPanel_GetAwardBtn");
        // Bound anew for each plan, since the handler captures this plan and isDone. The last
        // argument is 0 when the player's own progress is shown and 1 for an apprentice's.
        BindButton(Need<Button>("AsMasterBtn"), () =>
        {
            if (isDone)
                Mentoring.OnLoginRequestAsMaster(plan.name, IsMine ? 0 : 1);
            else
                Mentoring.OnLogicGetMasterTaskAward();
        }, coolTime: 1);
    }

    protected override void OnInit()
    {
        base.OnInit();
        _apprentices = new(Need("ApprenticeBtn"), Need("Content"));
        BindButton(Need<Button>("MySelf"), () => Choose(ObjectManager.mRole?.Name ?? "", null));
    }

    protected override void OnRole(CRoleObject role)
    {
        var bonds = role.Get<Mentoring>();
        // The listeners come before ShowApprentices, which may already request a plan.
        bonds.PlanReceived.Add(this, RefreshTaskInfo);
        bonds.masterApprenticeReccord.Changed.Add(this, OnMember);
        // Forgets the earlier choice, so that ShowApprentices falls back to its default.
        Chosen = "";
        ShowApprentices(role);
    }

    /// <summary>An apprentice may graduate or end the trial period while this page is open.</summary>
    private void OnMember(RecordChange<string, MAMemberInfoItem> news)
    {
        // The order counts too: the same apprentices in another sequence also cause a rebuild.
        if (IsOpened && ObjectManager.mRole is { } role && !_shown.SequenceEqual(ApprenticesOf(role)))
            ShowApprentices(role);
    }

    private static IEnumerable<(string Name, MasterApprenticeRS Relation)> ApprenticesOf(CRoleObject role) =>
        role.Get<Mentoring>().masterApprenticeReccord.GetApprentice().Select(static member => (member.name, member.Relation));

    /// <summary>Keeps the choice if possible. The default is the first apprentice, or the player if there is none.</summary>
    private void ShowApprentices(CRoleObject role)
    {
        _shown = [.. ApprenticesOf(role)];
        _apprentices.Show(_shown, (node, apprentice) =>
        {
            node.Find("Text")!.GetComponent<Text>()!.Content = Text.Escape(apprentice.Name);
            BindButton(node.GetComponent<Button>(), () => Choose(apprentice.Name, apprentice.Relation));
        });
        // The relation is taken from the new list, because a kept apprentice may have left the
        // trial period. Array.Find gives a tuple with a null name if the chosen one is gone, and
        // then the first apprentice is taken.
        if (IsMine || _shown.Length == 0)
            Choose(role.Name, null);
        else if (Array.Find(_shown, member => member.Name == Chosen) is { Name: not null } chosen)
            Choose(chosen.Name, chosen.Relation);
        else
            Choose(_shown[0].Name, _shown[0].Relation);
    }

    protected override void OnHide() => AwardCells.Recycle(Need("ShiFuAward"));

    private static void GoToActivities()
    {
        ActivityPanel.Show();
        UIManager.HidePanel<FriendPanel>();
    }

    /// <param name="apprentice">The apprentice's relation; null for the player.</param>
    private void Choose(string name, MasterApprenticeRS? apprentice)
    {
        // Set before the request below, or RefreshTaskInfo would reject the answer.
        Chosen = name;
        Need<Button>("MySelf").IsChosen = apprentice == null;
        // The labels hold escaped names, so the name is escaped before comparing. With the player
        // chosen, no apprentice button is marked.
        foreach (var node in _apprentices.All)
            node.GetComponent<Button>()!.IsChosen = apprentice != null
                && node.Find("Text")!.GetComponent<Text>()!.Content == Text.Escape(name);
        // Hides the previous person's plan until a notice or the new answer appears.
        Need("RightTask").Active = Need("CompleteAsMaster").Active = false;
        // Comparing with true makes a missing Bonds count as having no master. An apprentice on
        // trial has no plan to request.
        if (apprentice == null && Bonds?.masterApprenticeReccord.IsHasMaster() != true)
            ShowNotice("NoMasterForTaskProcess");
        else if (apprentice == MasterApprenticeRS.RELATION_TRAINEE)
            ShowNotice("NoTaskProcess");
        else
            Mentoring.OnLogicMAProcess(name);
    }

    private void ShowNotice(string key)
    {
        Need("RightTask").Active = false;
        Need("CompleteAsMaster").Active = true;
        BindText("CompleteAsMaster", key);
    }

    /// <summary>
    /// Draws the line and returns whether it is met. A requirement of 0 hides the line and, with a
    /// count of 0 or more, counts as met, so it does not block graduation.
    /// </summary>
    private bool ShowCondition([NodeName] string condition, string textKey, int count, int required, Action? onClick)
    {
        bool isMet = count >= required;
        Conditions.Show(this, Need(condition), textKey, count, required, isMet ? null : onClick);
        Need(condition).Active = required > 0;
        return isMet;
    }
}

/// <summary>Lines with a condition and its progress. Windows include Common/Condition.xml for them.</summary>
internal static class Conditions
{
    /// <param name="onClick">What the button does; null hides it.</param>
    public static void Show(UIBase window, Node line, string textKey, int count, int required, Action? onClick)
    {
        string text = UtilTools.FormatWith(TextManager.GetUIString(textKey), count, required);
        bool isMet = count >= required;
        line.Find("Text")!.GetComponent<Text>()!.Content = isMet ? LabelTool.GreenString(text) : LabelTool.GreyString(text);
        line.Find("Completed")!.Active = isMet;
        // The button needs both an unmet condition and an action: 2 of 3 with an action shows it,
        // 3 of 3 does not.
        line.Find("GoBtn")!.Active = !isMet && onClick != null;
        if (onClick != null)
            window.BindButton(line.Find("GoBtn")!.GetComponent<Button>(), onClick);
    }
}
