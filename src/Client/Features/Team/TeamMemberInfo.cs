/*
 * Shows one team member's state, a short-lived chat line and, on a click, a menu of actions. Show
 * stores the member and redraws the row; the stored entry then serves UpdateFollowState, which the
 * owner repeats as members move. Speak sets an end time that OnFrame watches. The menu is built
 * anew for each click, so its entries match the player's present rights.
 */
using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Social;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team;

/// <summary>A team member in the main window's list.</summary>
[Layout("PlayerMainPanel/TeamMemberInfo")]
public sealed class TeamMemberInfo : SubPanelLogic
{
    private const float OfflineOpacity = 0.4f;
    private const double SpeechSeconds = 2;

    private const float MaxSpeechWidth = 200;

    /// <summary>
    /// The member on display, or null while the row is closed. A null entry hides the follow mark
    /// and makes clicks do nothing.
    /// </summary>
    private TeamMemeberRecordItem? _teamInfo;

    /// <summary>
    /// The clock time at which the chat line disappears; 0 when none is waiting to be hidden.
    /// </summary>
    private double _speechEnd;

    private static CRoleObject? Role => ObjectManager.mRole;

    public void Show(TeamMemeberRecordItem member)
    {
        _teamInfo = member;
        bool isOnline = member.online == 1;
        // An offline member is not shown as dead, whatever health was last reported.
        Need("Die").Active = isOnline && member.curHp < 1;
        Need("Offline").Active = !isOnline;
        Need("leaderFlag").Active = member.IsLeader;
        // With no sprite for this job and sex, the icon stays as it was.
        if (UtilTools.GetSpriteName(member.job, member.sex) is { Length: > 0 } head)
            Need<UISprite>("headIcon").spriteName = head;
        string name = Text.Escape(member.memName);
        // The colour tells where the member is: highlighted in the player's scene, grey in another
        // one. An offline name gets no colour, since the whole row is dimmed below.
        Need<Text>("PlayerName").Content = !isOnline ? name
            : member.roleSceneId == GameSceneManager.sceneID ? LabelTool.TeamMemberName(name)
            : LabelTool.GreyString(name);
        Need<Text>("PlayerLevel").Content = $"{member.level}";
        Need<UISprite>("JobIcon").spriteName = UtilTools.GetJobIconSpriteName(member.job);
        Need<UISprite>("camp").spriteName = UtilTools.GetNationSpriteName(member.country);
        Need("camp").Active = member.country > 0;
        Need<Text>("hp").Content = member.maxHp > 0 ? $"{member.curHp:N0} / {member.maxHp:N0}" : "";
        // The cast comes before the division, so 150 of 200 gives 0.75. The test avoids a division
        // by zero while the maximum is unknown.
        Need<Slider>("MemberHpSlider").Value = member.maxHp > 0 ? (float)member.curHp / member.maxHp : 0;
        Node.GetOrAddComponent<OpacityGroup>().Opacity = isOnline ? 1 : OfflineOpacity;
        UpdateFollowState();
    }

    /// <summary>Marks a member who follows and has fallen behind.</summary>
    public void UpdateFollowState() => Need("followObj").Active =
        _teamInfo is { followState: 1, IsLeader: false, online: 1 } && GetDistance() > GameConfigManager.GetFloatVal("followDistance");

    /// <summary>Shows a chat line beside the row for a moment.</summary>
    public void Speak(string text)
    {
        var speech = Need<TextPic>("SpeakLocation/MemberSpeak/Text");
        speech.Content = text;
        // Rounding up and adding 1 leaves a little room, so the text does not wrap early: a
        // measured 120.3 becomes 122.
        speech.Node.GetOrAddComponent<Sizing>().PreferredWidth = MathF.Ceiling(speech.Measure(text, MaxSpeechWidth).X) + 1;
        Need("SpeakLocation/MemberSpeak").Active = true;
        // A new line before the old one expires replaces it and starts the time again.
        _speechEnd = World.Clock.RealTime + SpeechSeconds;
    }

    protected override void OnInit()
    {
        Need("SpeakLocation/MemberSpeak").Active = false;
        BindButton(Node.GetComponent<Button>(), () =>
        {
            if (_teamInfo is { } member && GameSceneManager.GetSceneMode() != SceneMode.TeamWork)
                OpenMenu(member);
        }, ButtonAniType.none);
    }

    protected override void OnClose() => _teamInfo = null;

    protected override void OnFrame()
    {
        if (_speechEnd > 0 && World.Clock.RealTime > _speechEnd)
        {
            _speechEnd = 0;
            Need("SpeakLocation/MemberSpeak").Active = false;
        }
    }

    /// <summary>
    /// Measures from the member to the leader, not to the player, and ignores height. If either is
    /// missing the result is 0, which does not count as having fallen behind.
    /// </summary>
    private float GetDistance() => _teamInfo is { } member && Role?.Get<Teams>().teamMemberRecordData.GetTeamLeader() is { } leader
        ? Vector2.Distance(new(member.posX, member.posY), new(leader.posX, leader.posY))
        : 0;

    internal static void OpenMenu(TeamMemeberRecordItem member)
    {
        var info = new Information(member.memName, member.level, member.guildName, member.sex, member.job);
        UIManager.CreatePanel<SystemBtnList>(menu => menu.Show(ActionsFor(member), info));
    }

    /// <summary>
    /// Builds the entries in the order in which they are added. Those for leading the team depend
    /// on the player being leader, not on the clicked member. Without a role the list is empty.
    /// </summary>
    private static List<SystemBtnItem> ActionsFor(TeamMemeberRecordItem member)
    {
        string name = member.memName;
        List<SystemBtnItem> actions = [];
        if (Role is not { } role)
            return actions;
        if (role.Get<Teams>().teamMemberRecordData.QueryMemByName(role.Name) is { IsLeader: true })
        {
            // The message carries the raw name, while Confirm escapes it for display. Sending the
            // escaped form could name a player who does not exist.
            Add("Team_SetLeader",
                () => Confirm("TeamPanel_SetLeader", name, () => Following.Send(TeamPanel.SubMessageId.ChangeLeader, WideStr.Make(name))));
            Add("Team_RemoveMember",
                () => Confirm("TeamPanel_RemoveMember", name,
                    () => Following.Send(TeamPanel.SubMessageId.KickOffMember, WideStr.Make(name))));
            Add("TeamPanel_DismissTeam", TeamBlock.DismissTeam);
        }

        if (!role.Get<Friendships>().friendRecord.IsMyFriend(name))
            Add("Team_AddFriend", () => role.Get<Friendships>().AddFriend(name));
        Add("Team_ShowInfo", () => ThirdRolePanel.Show(name));
        Add("GuildInfoPanel_MemberChat", () => ChatModule.OpenChatForPrivate(name));
        // Travelling to the leader is offered just while the leader is online.
        if (member is { IsLeader: true, online: 1 })
            Add("WorldBossPanel_Transfer", static () => Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_TRANSFER_CAPTAIN_SITE));
        Add("TeamPanel_BtnLeave", static () => Following.Send(TeamPanel.SubMessageId.LeaveTeam));
        return actions;

        void Add(string label, Action action) => actions.Add(new(TextManager.GetUIString(label) ?? "", action));
    }

    /// <summary>
    /// The action runs from the OK callback, so cancelling sends nothing.
    /// </summary>
    private static void Confirm(string question, string name, Action onConfirmed) => SystemPrompt.ShowMsgBox(
        strContent: UtilTools.FormatWith(TextManager.GetUIString(question), Text.Escape(name)),
        style: PromptType.Style.CANCEL_OK, funOk: _ => onConfirmed());
}
