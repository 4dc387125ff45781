/*
 * Runs the buttons with which the player calls others for help. Bind wires the calls to guild,
 * nation and friends so that each goes to the role's HelpCalls and folds the list again, while the
 * activity call is bound apart and works only in a station scene. CheckCallHelpBtn decides which
 * calls are offered, and RefreshCallHelpPart draws the cooldown over a button. OnReady ties the
 * first to the role's rank and friends and the second to its skill cooldowns.
 */
using Orrin.Client.Combat;
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Social;
using Orrin.Client.MainView;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Wanted;

/// <summary>The player's calls for help: a button that unfolds the calls that are possible here.</summary>
public sealed class HelpBlock : MainBlock
{
    private const int GuildMasterPosition = 0;
    private const int KingPost = 5;

    /// <summary>Means the same as <see cref="HelpCalls.GuildCooldownId"/>.</summary>
    private const int OldGuildCooldownId = 210;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("CallHelpBtn"), () => Need("CallHelps").Active = !Need("CallHelps").Active);
        Bind("GuildCallHelp", static calls => calls.OnCallGuildHelp());
        Bind("CampCallHelp", static calls => calls.OnCallCampHelp());
        Bind("FiriendCallHelp", static calls => calls.OnCallFriendHelp());
        BindButton(Need<Button>("ActivityCallBtn"), static () =>
        {
            if (GameSceneManager.bStationScene)
                Role?.Get<HelpCalls>().OnCallActivityCall();
        });
    }

    protected internal override void OnReady(CRoleObject role)
    {
        Need("CallHelps").Active = false;
        Observe(role, ObjPropDefine.PropNationPost, CheckCallHelpBtn);
        Observe(role, ObjPropDefine.PropGuildPosition, CheckCallHelpBtn);
        role.Get<Friendships>().friendRecord.Changed.Add(this, UpdateFriendCount);
        role.Get<Skills>().skillCDData.Changed.Add(this, UpdateSkillCD);
        // Changed reports only what happens from now on, so cooldowns that are already running are
        // drawn once here.
        foreach (int call in (int[])[HelpCalls.FriendCooldownId, HelpCalls.CampCooldownId, HelpCalls.GuildCooldownId])
            RefreshCallHelpPart(call);
    }

    /// <summary>
    /// The role is looked up at the press and not when the button is bound, so the binding stays
    /// valid when the role changes. Without a role no call goes out, but the list still folds.
    /// </summary>
    private void Bind([NodeName(typeof(Button))] string button, Action<HelpCalls> call) => BindButton(Need<Button>(button), () =>
    {
        if (Role is { } role)
            call(role.Get<HelpCalls>());
        Need("CallHelps").Active = false;
    });

    private void UpdateFriendCount(RecordChange<string, FriendRecordItem> news) => CheckCallHelpBtn();

    private void UpdateSkillCD(RecordChange<int, SkillCDRecordItem> news) => RefreshCallHelpPart(news.Key);

    /// <summary>Shows the calls to friends, guild and nation only in the open world. The guild's hall has a call of its own.</summary>
    private void CheckCallHelpBtn()
    {
        if (Role is not { } role)
            return;
        bool isOpen = GameSceneManager.sceneID <= GameSceneManager.LastOpenScene && CampManager.GetSceneType() == 0;
        // The fallback is -1 because 0 is the guild master's own position: a role without the
        // property must not pass for the master. For the nation's post 0 will do, as the king's is
        // 5.
        Need("GuildCallHelp").Active = isOpen && role.IntOf(ObjPropDefine.PropGuildPosition, -1) == GuildMasterPosition;
        Need("CampCallHelp").Active = isOpen && role.IntOf(ObjPropDefine.PropNationPost, 0) == KingPost;
        Need("FiriendCallHelp").Active = isOpen && role.Get<Friendships>().friendRecord.GetOnlineFriendList().Count > 0;
        // Reads the three states set just above, so it must come after them. The button that
        // unfolds the list is there only if the list has something to offer.
        Need("CallHelpBtn").Active = Need("GuildCallHelp").Active || Need("CampCallHelp").Active || Need("FiriendCallHelp").Active;
        Need("ActivityCallBtn").Active = GameSceneManager.bStationScene;
    }

    /// <summary>An overlay shrinks on the button during the call's cooldown.</summary>
    private void RefreshCallHelpPart(int key)
    {
        // The record reports changes of other skills too; their ids give null and are ignored.
        // Both guild ids lead to one button, and the time is read under the id that came in.
        string? button = key switch
        {
            HelpCalls.GuildCooldownId or OldGuildCooldownId => "GuildCallHelp",
            HelpCalls.CampCooldownId => "CampCallHelp",
            HelpCalls.FriendCooldownId => "FiriendCallHelp",
            _ => null,
        };
        if (button == null || Role is not { } role)
            return;
        var overlay = Need<Slider>($"{button}/mask");
        float secondsLeft = role.Get<Skills>().skillCDData.GetSkillCd(key);
        // A cooldown can change while an earlier tween is still running. Without the stop, the old
        // tween's OnEnd would hide the overlay in the middle of the new cooldown.
        Tween.Stop(overlay);
        overlay.Node.Active = secondsLeft > 0;
        if (secondsLeft <= 0)
            return;
        // The overlay starts full and reaches 0 when the remaining time is up, even if the
        // cooldown began earlier: with 30 seconds left, it loses a thirtieth each second.
        overlay.Value = 1;
        overlay.TweenValue(0, secondsLeft).WithEase(Ease.Linear).OnEnd(() => overlay.Node.Active = false);
    }
}
