namespace Orrin.Client.Features.Friends;

/// <summary>Something about masters and apprentices that lies over the friends' window until the player has seen enough.</summary>
public abstract class MentoringPage : Page
{
    /// <summary>By which numbers the friends' window knows them.</summary>
    protected enum Place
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

    /// <summary>Parts from somebody, or lets him graduate, after a question.</summary>
    public static void AskToPart(MAMemberInfoItem member, string question = "MasterPanel_ConfirmPart") => SystemPrompt.ShowMsgBox(
        "", UtilTools.FormatWith(TextManager.GetUIString(question), Text.Escape(member.name)), PromptType.Style.CANCEL_OK,
        _ => Mentoring.OnLogicRemoveMA(member.uid));

    protected override void OnInit()
    {
        BindButton(Need<Button>("BG"), Hide, ButtonAniType.none);
        BindButton(Need<Button>("CloseBtn"), Hide);
    }

    /// <summary>What somebody is to the player.</summary>
    public static string BondOf(MAMemberInfoItem member) => TextManager.GetUIString(
        (member.Relation, Bonds?.masterApprenticeReccord.IsMyMaster(member.name)) switch
        {
            (MasterApprenticeRS.RELATION_GRADUATE, true) => "MasterPanel_LessonsOver",
            (MasterApprenticeRS.RELATION_GRADUATE, _) => "FriendPanel_MaState1",
            (MasterApprenticeRS.RELATION_TRAINEE, _) => "FriendPanel_MaState4",
            (_, true) => "FriendPanel_MaState3",
            _ => "FriendPanel_MaState2",
        }) ?? "";

    /// <summary>The same, or since when he is away.</summary>
    public static string StateOf(MAMemberInfoItem member) => member.offline switch
    {
        0 => BondOf(member),
        < 0 => TextManager.GetUIString("FriendPanelOffline") ?? "",
        _ => AwaySince(UtilTools.tick - member.offline),
    };

    private static string AwaySince(long seconds)
    {
        UtilTools.ConvertSecondToDate(Math.Max(0, seconds), out int days, out int hours, out int minutes, out _);
        return days > 0 ? UtilTools.FormatWith(TextManager.GetUIString("FriendPanelDayTime"), days)
            : hours > 0 ? UtilTools.FormatWith(TextManager.GetUIString("FriendPanelHourTime"), hours)
            : minutes > 0 ? UtilTools.FormatWith(TextManager.GetUIString("FriendPanelMinuteTime"), minutes)
            : TextManager.GetUIString("FriendPanelOffline") ?? "";
    }
}
