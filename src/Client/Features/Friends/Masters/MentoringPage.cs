namespace Orrin.Client.Features.Friends;

/// <summary>A page about masters and apprentices that opens over the others in the friends' window.</summary>
public abstract class MentoringPage : Page
{
    /// <summary>The numbers of these pages in the friends' window.</summary>
    protected enum PageNumber
    {
        FindMaster = 110,
        RequestKongFu,
        AllTasks,
        Release,
        Plan,
        Rights,
        School,
        Records,
        PopMenu,
        Apprentices,
        Master,
    }

    protected static Mentoring? Bonds => ObjectManager.mRole?.Get<Mentoring>();

    public static void Show<TPage>(Action<TPage>? call = null) where TPage : MentoringPage =>
        UIManager.CreatePanel<FriendPanel>(window => window.Pages!.Open(call));

    /// <summary>Ends the bond with a master or an apprentice, or lets an apprentice graduate, after a confirmation.</summary>
    public static void ConfirmEndOfBond(MAMemberInfoItem member, string question = "MasterPanel_ConfirmPart") => SystemPrompt.ShowMsgBox(
        "", UtilTools.FormatWith(TextManager.GetUIString(question), Text.Escape(member.name)), PromptType.Style.CANCEL_OK,
        _ => Mentoring.OnLogicRemoveMA(member.uid));

    protected override void OnInit()
    {
        BindButton(Need<Button>("BG"), Hide, ButtonAniType.none);
        BindButton(Need<Button>("CloseBtn"), Hide);
    }

    public static string RelationOf(MAMemberInfoItem member) => TextManager.GetUIString(
        (member.Relation, Bonds?.masterApprenticeReccord.IsMyMaster(member.name)) switch
        {
            (MasterApprenticeRS.RELATION_GRADUATE, true) => "MasterPanel_LessonsOver",
            (MasterApprenticeRS.RELATION_GRADUATE, _) => "FriendPanel_MaState1",
            (MasterApprenticeRS.RELATION_TRAINEE, _) => "FriendPanel_MaState4",
            (_, true) => "FriendPanel_MaState3",
            _ => "FriendPanel_MaState2",
        }) ?? "";

    /// <summary>The relation of a member who is online. For others, how long they have been offline, or only that they are.</summary>
    public static string StateOf(MAMemberInfoItem member) => member.offline switch
    {
        0 => RelationOf(member),
        < 0 => TextManager.GetUIString("FriendPanelOffline") ?? "",
        _ => TimeSince(UtilTools.tick - member.offline),
    };

    private static string TimeSince(long seconds)
    {
        UtilTools.ConvertSecondToDate(Math.Max(0, seconds), out int days, out int hours, out int minutes, out _);
        return days > 0 ? UtilTools.FormatWith(TextManager.GetUIString("FriendPanelDayTime"), days)
            : hours > 0 ? UtilTools.FormatWith(TextManager.GetUIString("FriendPanelHourTime"), hours)
            : minutes > 0 ? UtilTools.FormatWith(TextManager.GetUIString("FriendPanelMinuteTime"), minutes)
            : TextManager.GetUIString("FriendPanelOffline") ?? "";
    }
}
