/*
 * Shows how many visits to the master are left today and what the visit earns, and asks for one on
 * the button. OnRole fills the page from the role and the lesson's template, and a change of the
 * finished count runs ShowCount again. RequestLesson checks the same count before it sends the
 * quest number through Mentoring.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>The lesson that needs no item: a visit to the master.</summary>
[Page(typeof(FriendPanel), PageNumber.RequestKongFu, IsBox = true, NodePath = "Over/ShiFuChuanGong")]
public sealed class SubAMRequestKongFu : MentoringPage
{
    private const string VisitQuest = "1220021";

    /// <summary>
    /// The finished count is subtracted from the configured total, so it can go below zero: with a
    /// total of 3 and 4 finished it is -1, which ShowCount displays as 0 and RequestLesson refuses.
    /// </summary>
    private static int LessonsLeft => GameConfigManager.GetIntVal("TotalRequestKongFuCount")
        - (ObjectManager.mRole?.IntOf(ObjPropDefine.MasterAprtcFinishTaskTimes, 0) ?? 0);

    protected override void OnInit()
    {
        base.OnInit();
        BindButton(Need<Button>("ReleaseBtn"), RequestLesson);
    }

    protected internal override Button FindEnterButton() => Need<Button>("ReleaseBtn");

    protected override void OnRole(CRoleObject role)
    {
        role.Changes(ObjPropDefine.MasterAprtcFinishTaskTimes).Add(this, _ => ShowCount());
        ShowCount();
        BindText("TaskDesc", $"AMTaskDesc{VisitQuest}");
        // Without a template for this quest the award cells stay unfilled, but the count and
        // description are already set.
        if (TemplateManager.GetTemplateData<MasterarptcTaskData>()?.Find(VisitQuest) is not { } lesson)
            return;
        foreach (var (cells, award) in ((string, string)[])
            [("ShiFuAward", lesson.ApprenticeAward), ("ShiFuAward01", lesson.ApprenticeEAward),
                ("Award", lesson.MasterAward), ("Award01", lesson.MasterEAward)])
            AwardCells.Show(Need(cells), AwardManager.ConvertToList(award));
    }

    protected override void OnHide()
    {
        foreach (string cells in (string[])["ShiFuAward", "ShiFuAward01", "Award", "Award01"])
            AwardCells.Recycle(Need(cells));
    }

    private void ShowCount()
    {
        // The count can change while the page is closed, and then the text is left alone.
        if (IsOpened || Node.Active)
            BindTextFormat(Need<Text>("TodayCountTxt"), "TodayRequestCounts", Math.Max(0, LessonsLeft),
                GameConfigManager.GetIntVal("TotalRequestKongFuCount"));
    }

    private void RequestLesson()
    {
        if (LessonsLeft > 0)
            Mentoring.OnLogicMAApplyTask(UtilTools.IntParse(VisitQuest));
        else
            ShowFailureText("CantReleaseKongFuTask");
        // The page closes after a refusal as well as after a request.
        Hide();
    }
}
