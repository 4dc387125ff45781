using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>The lesson for which the player needs nothing: a visit to his master.</summary>
[Page(typeof(FriendPanel), Place.RequestKongFu, IsOver = true, At = "Over/ShiFuChuanGong")]
public sealed class SubAMRequestKongFu : MentoringPage
{
    private const string Visit = "1220021";

    private static int Left => GameConfigManager.GetIntVal("TotalRequestKongFuCount")
        - (ObjectManager.mRole?.IntOf(ObjPropDefine.MasterAprtcFinishTaskTimes, 0) ?? 0);

    protected override void OnInit()
    {
        base.OnInit();
        BindButton(Need<Button>("ReleaseBtn"), Ask);
    }

    protected internal override Button FindEnterButton() => Need<Button>("ReleaseBtn");

    protected override void OnRole(CRoleObject role)
    {
        role.Changes(ObjPropDefine.MasterAprtcFinishTaskTimes).Add(this, _ => ShowCount());
        ShowCount();
        BindText("TaskDesc", $"AMTaskDesc{Visit}");
        if (TemplateManager.GetTemplateData<MasterarptcTaskData>()?.Find(Visit) is not { } lesson)
            return;
        foreach (var (place, award) in ((string, string)[])
            [("ShiFuAward", lesson.ApprenticeAward), ("ShiFuAward01", lesson.ApprenticeEAward),
                ("Award", lesson.MasterAward), ("Award01", lesson.MasterEAward)])
            AwardCells.Show(Need(place), AwardManager.ConvertToList(award));
    }

    protected override void OnHide()
    {
        foreach (string place in (string[])["ShiFuAward", "ShiFuAward01", "Award", "Award01"])
            AwardCells.TakeBack(Need(place));
    }

    private void ShowCount()
    {
        if (IsOpened || Node.Active)
            BindTextFormat(Need<Text>("TodayCountTxt"), "TodayRequestCounts", Math.Max(0, Left),
                GameConfigManager.GetIntVal("TotalRequestKongFuCount"));
    }

    private void Ask()
    {
        if (Left > 0)
            Mentoring.OnLogicMAApplyTask(UtilTools.IntParse(Visit));
        else
            TellFailure("CantReleaseKongFuTask");
        Hide();
    }
}
