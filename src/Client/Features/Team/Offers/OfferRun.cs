/*
 * Switches the main window into and out of a running fight. StartWantedTask shows the quest in the
 * tracker's tip, turns on the hang-up mode and starts the WayOut countdown; EndWantedTask undoes
 * all three. An end can come from a server message, from TeamOfferID becoming 0 or from Leave, and
 * _isRunning makes sure that the first one does the work.
 */
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Team.Offers;

/// <summary>The countdown of a friendship quest in the main window.</summary>
public sealed class OfferRun : MainBlock
{
    private bool _isRunning;

    protected internal override void OnReady(CRoleObject role) => role.Changes(ObjPropDefine.TeamOfferID).Add(this, _ =>
    {
        if (role.IntOf(ObjPropDefine.TeamOfferID, 0) == 0)
            EndWantedTask();
    });

    protected internal override void OnLeave() => _isRunning = false;

    private static ActivityTipEntry? Hint =>
        PlayerMainPanel.Get<QuestTracker>()?.fastTaskInfos
            .GetValueOrDefault($"{QuestTracker.activityTipID}{(int)FuncType.IntimacyOffer}") as ActivityTipEntry;

    public void StartWantedTask(int seconds, int level)
    {
        _isRunning = true;
        Hint?.ShowIntimacyOfferTips(
            UtilTools.FormatWith(TextManager.GetUIString("PlayerMainPanel_IntimactOfferTipsText"),
                IntimacyOffers.FormatQuest("IntimacyOfferOffLinePanel_LastLevel_Text", level)));
        HangUpManager.SetHangUp();
        PlayerMainPanel.Get<WayOut>()?.Begin(this, seconds, Leave, "TeamPanel_ExitTeam");
    }

    public void EndWantedTask()
    {
        // Several signals can report the same end. Without this test, a late one would switch off
        // a hang-up mode that the player has since started.
        if (!_isRunning)
            return;
        _isRunning = false;
        HangUpManager.CloseHangup();
        PlayerMainPanel.Get<WayOut>()?.End(this);
        Hint?.ShowLastOffer();
    }

    private void Leave()
    {
        EndWantedTask();
        IntimacyOffers.OnLogicIntimacyOfferLeave();
    }
}
