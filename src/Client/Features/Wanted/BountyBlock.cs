/*
 * Drives the hunt part of the main view from the role's Bounties. OnReady subscribes to three of
 * its events and then draws the current state once, so a hunt or calls that already exist show up
 * without a new event. A click on the target asks for a fresh position and starts a pursuit only
 * when the answer arrives; the pursuit then takes its destination from FindTarget. The help button
 * follows its own path: an offer shows it, and a timer, a sent call or the loss of the target
 * hides it.
 */
using System.Numerics;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Social;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Wanted;

/// <summary>The hunt in the main window: the target and its position, the player's call for help, and the calls of others.</summary>
public sealed class BountyBlock : MainBlock
{
    private const string HelpTimer = "WantedHelpBtn";
    private const float HelpButtonSeconds = 60;
    /// <summary>
    /// Stands for a target whose scene isn't known. ShowTarget then shows the offline text, and a
    /// pursuit neither starts nor goes on.
    /// </summary>
    private const int UnknownSceneId = -1;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("RewardTask"), GoToTarget, coolTime: 1);
        BindButton(Need<Button>("OfferNpcBtn"), static () => UIManager.CreatePanel<WantedPanel>());
        BindButton(Need<Button>("WantedHelpBtn"), AskForHelp);
        BindButton(Need<Button>("HelpWantedBtn"), static () => UIManager.CreatePanel<WantedHelpListPanel>());
    }

    protected internal override void OnReady(CRoleObject role)
    {
        var bounties = role.Get<Bounties>();
        bounties.Tracked.Add(this, ShowTarget);
        bounties.HelpOffered.Add(this, _ => ShowHelpBtn());
        bounties.HelpCallsChanged.Add(this, _ => ShowHelpBtnState());
        ShowTarget(bounties.WantedTrackData);
        ShowHelpBtnState();
    }

    protected internal override void OnLeave()
    {
        // The timer can have up to 60 seconds left when the role leaves. Destroying it keeps its
        // callback from acting on a button that is hidden here anyway.
        TimerManager.Destroy(HelpTimer);
        Need("RewardTask").Active = Need("WantedHelp").Active = Need("HelpWanted").Active = false;
    }

    private void ShowTarget(WantedTrackData? target)
    {
        Need("RewardTask").Active = target != null;
        if (target == null)
        {
            // Without a target, no help is needed.
            Need("WantedHelp").Active = false;
            return;
        }
        Need("RewardTask").SiblingIndex = 0;
        Need<Text>("RewardTask/TypeText").Content = TextManager.GetUIString("Func_Wanted");
        Need<Text>("RewardTask/MainText").Content = target.sceneId == UnknownSceneId
            ? UtilTools.FormatWith(TextManager.GetUIString("WantedPanel_Offline"), Text.Escape(target.targetName))
            : UtilTools.FormatWith(TextManager.GetUIString("WantedPanel_FastReward"),
                MapConfigManager.GetNationNameAndSceneNameBySceneId(target.sceneId), Text.Escape(target.targetName));
    }

    /// <summary>Requests the target's current position first, then follows the target.</summary>
    private void GoToTarget()
    {
        if (Role?.Get<Bounties>() is not { } bounties)
            return;
        // The handler is added before the request is sent, so the answer can't arrive unheard. It
        // removes itself on the first news, because FindTarget keeps asking for positions during
        // the pursuit and each answer would otherwise begin the pursuit again.
        bounties.Tracked.Add(this, GoOnce);
        Bounties.OnLogicWantedRequsetTaskTrackTarget();

        void GoOnce(WantedTrackData? target)
        {
            bounties.Tracked.Remove(GoOnce);
            if (target is { sceneId: not UnknownSceneId })
                Pursuit.Begin(() => FindTarget(target.targetName));
            else
                ShowTipText("WantedPanel_Hidden");
        }
    }

    /// <summary>
    /// The target's position; null if it isn't known. Stops the pursuit if the hunt is over, if another target is tracked, or if
    /// the target's scene is unknown.
    /// </summary>
    private static (int Scene, Vector3 Position)? FindTarget(string name)
    {
        if (ObjectManager.mRole?.Get<Bounties>() is not { } bounties)
            return null;
        // No tracked record left means that the hunt is over. Missing tracking data alone doesn't
        // stop the pursuit: the method goes on and returns null unless the target is found by
        // name. For example, a pursuit of "Rook" breaks off once the tracked name is "Hale".
        if (bounties.wantedTrackRecordData.GetAllData().Count == 0
            || (bounties.WantedTrackData is { } current && (current.targetName != name || current.sceneId == UnknownSceneId)))
        {
            FindRoadTool.BreakAutoMove();
            return null;
        }
        // Asks again on each call, so that later calls have newer data to work with. An object
        // found in the current scene takes precedence over the tracked position, which is only as
        // recent as the last answer.
        Bounties.OnLogicWantedRequsetTaskTrackTarget();
        if (ObjectManager.FindObjectByName(name) is { } visible)
            return (GameSceneManager.sceneID, visible.Position);
        return bounties.WantedTrackData is { } lastKnown ? (lastKnown.sceneId, lastKnown.pos) : null;
    }

    private void ShowHelpBtn()
    {
        Need("WantedHelp").Active = true;
        TimerManager.AddDelayTimer(HelpTimer, HelpButtonSeconds, _ => Need("WantedHelp").Active = false);
    }

    private void ShowHelpBtnState() => Need("HelpWanted").Active = Bounties.wantedHelpList.Count > 0;

    private void AskForHelp() => SystemPrompt.ShowMsgBox(TextManager.GetUIString("WantedPanel_HelpTitle"),
        TextManager.GetUIString("WantedPanel_Help"), PromptType.Style.CANCEL_OK, _ =>
        {
            // The item is checked first, and && sends the call only if the player has one. The
            // button goes only when the call returns true; otherwise it stays for another try.
            if (Role?.Get<Purse>().HaveEnoughItem(GameConfigManager.GetStrVal("FireworksID") ?? "", 1, jumpTo: true) == true
                && HelpCalls.OnLogicRequestCallHelp(CallTypeDefine.CALL_TYPE_ITEM))
                Need("WantedHelp").Active = false;
        });
}
