/*
 * Fills a small menu for one member and places it at the height and position of the member's row.
 * ShowBeside stores the member and switches the buttons by relation, while the handlers bound in
 * OnInit read the stored member only when clicked. So one binding serves whichever member was
 * shown last.
 */
using static Orrin.Client.Features.Friends.MasterApprenticeItem;

namespace Orrin.Client.Features.Friends;

/// <summary>The menu of a master or an apprentice, beside the row.</summary>
[Page(typeof(FriendPanel), PageNumber.PopMenu, IsBox = true, NodePath = "Over/ShiTuPopMenu")]
public sealed class SubMAPopMenu : MentoringPage
{
    private MAMemberInfoItem? _data;

    public void ShowBeside(Node row, MAItemType type, MAMemberInfoItem member)
    {
        _data = member;
        Need<Text>("Who").Content = Text.Escape(member.name);
        bool isApprentice = type == MAItemType.Apprentice, isOnTrial = member.Relation == MasterApprenticeRS.RELATION_TRAINEE;
        BindText("MyShiMenBtn3/Text", isApprentice ? "FriendPanel_ApprenticeKick" : "FriendPanel_ApprenticeLeave");
        Need("MyShiMenBtn2").Active = isApprentice && !isOnTrial;
        Need("MyShiMenBtn3").Active = member.Relation != MasterApprenticeRS.RELATION_GRADUATE;
        // A lesson can be given up only while LessonOf returns a number above 0. The click handler
        // asks again, because the lesson may have ended since the menu was drawn.
        Need("MyShiMenBtn4").Active = isApprentice && !isOnTrial && Bonds!.LessonOf(member.name) > 0;
        Need("Root").Position = row.Position;
    }

    protected override void OnInit()
    {
        base.OnInit();
        BindButton(Need<Button>("MyShiMenBtn1"), () => HideAndRun(static member => Show<SubMALifePanel>(page => page.Choose(member))));
        BindButton(Need<Button>("MyShiMenBtn2"), Release);
        BindButton(Need<Button>("MyShiMenBtn3"), () => HideAndRun(static member => ConfirmEndOfBond(member)));
        BindButton(Need<Button>("MyShiMenBtn4"), () => HideAndRun(static member =>
        {
            if (Bonds?.LessonOf(member.name) is > 0 and var lesson)
                Mentoring.OnLogicMAGiveUpTask(lesson);
        }));
    }

    private void Release()
    {
        // With release equal to 1 only the tip appears and the menu stays open.
        if (_data?.release == 1)
            ShowTipText("FriendPanel_HasReleaseTask");
        else
            HideAndRun(static member => Show<SubMATaskPanel>(page => page.Offer(member.uid)));
    }

    /// <summary>
    /// The member is passed as an argument, so the static lambdas capture nothing. Without a stored
    /// member the menu just hides.
    /// </summary>
    private void HideAndRun(Action<MAMemberInfoItem> action)
    {
        Hide();
        if (_data is { } member)
            action(member);
    }
}
