/*
 * Frames the pages about the guild's great fight and runs the bar with which officers lock the
 * groups. OnRole subscribes UpdateLockState to GuildMatch, draws the bar once from the data
 * already there and then requests fresh data, whose arrival draws it again. A click on the lock
 * changes nothing here: it sends a request, and the bar follows when GCFIsLockAdjust is raised.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>
/// The guild's record in great fights, its groups, the rules and the awards. While groups are arranged, officers can lock them and call in
/// more members.
/// </summary>
public sealed class GuildFightPanel : FramePanel
{
    public enum SubUIType
    {
        BaseInfo = 0,
        TeamInfo = 1,
        IntroduceInfo = 2,
        CourtInfo = 3,
        ChooseTeam = 4,
        CallMembers = 5,
        GloryAuraInfo = 6,
    }

    public static void Show() => Open<GuildFightPanel>();

    /// <summary>
    /// Does nothing if UIManager has no such panel, so callers needn't check for it.
    /// </summary>
    internal static void OpenSubUI<T>(Action<T>? action = null) where T : Page =>
        UIManager.GetPanelScript<GuildFightPanel>().OrNull()?.Pages!.Open(action);

    protected override void OnInit()
    {
        base.OnInit();
        BindButton("btnLock", OnClickLockBtn);
        BindButton("btnCall", static () => OpenSubUI<SubCallMemberPanel>());
    }

    protected override void OnRole(CRoleObject role)
    {
        var match = role.Get<GuildMatch>();
        match.GCFStatePushCallBack.Add(this, UpdateLockState);
        match.GCFMainInfoCallBack.Add(this, UpdateLockState);
        match.GCFIsLockAdjust.Add(this, UpdateLockState);
        UpdateLockState(match);
        // A player who loses the guild while the panel is open has no match left to look at.
        role.Changes(ObjPropDefine.PropGuildName).Add(this, _ =>
        {
            if (IsShow() && ObjectManager.mRole?.IsJionGuild() == false)
                HideSelf();
        });
        match.RequestMainInfo();
    }

    private void UpdateLockState(GuildMatch match)
    {
        bool isShown = match.IsOfficer && match.guildMemberData.enrollmentStatus == GCFGameState.Allocating;
        Need("lockPart").Active = isShown;
        if (!isShown)
            return;
        BindTextFormat(Need<Text>("textLockState"),
            match.lockPeopleName.Length == 0 ? "GuildCrossFight_Assigned_Tips1" : "GuildCrossFight_Assigned_Tips2",
            Text.Escape(match.lockPeopleName));
        // An empty name and another officer's name both give the lock text; only the player's own
        // name gives the unlock text.
        BindText(Need<Text>("btnLock/Text"), match.lockPeopleName == match.Role.Name ? "GuildFight_Unlock" : "GuildFight_Lock");
        CountDown.Start(Need<Text>("textTimeDown"), match.guildMemberData.SecondsLeft);
    }

    private static void OnClickLockBtn()
    {
        if (ObjectManager.mRole?.Get<GuildMatch>() is not { } match)
            return;
        // With no holder this sends true, to lock; if the player is the holder it sends false, to
        // unlock. If it's someone else, nothing is sent and a message names the holder.
        if (match.lockPeopleName.Length == 0 || match.lockPeopleName == match.Role.Name)
            GuildMatch.OnLogicRequestGFCLockAdjust(match.lockPeopleName.Length == 0);
        else
            SystemText.ShowNoneSystemText(
                UtilTools.FormatWith(TextManager.GetUIString("GuildCrossFightLocked"), Text.Escape(match.lockPeopleName)), isSystem: true);
    }
}
