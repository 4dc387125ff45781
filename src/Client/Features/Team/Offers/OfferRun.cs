using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Team.Offers;

/// <summary>The time that is left for an errand, over the world.</summary>
public sealed class OfferRun : MainBlock
{
    private const string CheckWantedTime = nameof(CheckWantedTime);

    /// <summary>Until the server ends the errand, which may be after the count-down.</summary>
    private bool _isRunning;

    protected internal override void OnReady(CRoleObject role) => role.Changes(ObjPropDefine.TeamOfferID).Add(this, _ =>
    {
        if (role.IntOf(ObjPropDefine.TeamOfferID, 0) == 0)
            EndWantedTask();
    });

    protected internal override void OnLeave()
    {
        _isRunning = false;
        TimerManager.Destroy(CheckWantedTime);
    }

    private static ActivityTipEntry? Hint =>
        PlayerMainPanel.Get<QuestTracker>()?.fastTaskInfos.GetValueOrDefault($"{QuestTracker.activityTipID}{(int)FuncType.IntimacyOffer}") as ActivityTipEntry;

    public void StartWantedTask(int seconds, int level)
    {
        _isRunning = true;
        Node.GetComponent<PlayerMainPanel>()!.ShowFuncActivityPreBtn(false);
        Hint?.ShowIntimacyOfferTips(
            UtilTools.FormatWith(TextManager.GetUIString("PlayerMainPanel_IntimactOfferTipsText"), IntimacyOffers.TextOf("IntimacyOfferOffLinePanel_LastLevel_Text", level)));
        HangUpManager.SetHangUp();
        Need("FightTime").Active = Need("QuitActivity").Active = true;
        BindButton(Need<Button>("QuitActivity"), AskToLeave);
        TimerManager.AddTimerCount(CheckWantedTime, seconds, (left, _) => Need<Text>("FightTime/CountDown").Content = UtilTools.ConvertSecsToMinute(Math.Max(0, left)));
    }

    public void EndWantedTask()
    {
        if (!_isRunning)
            return;
        _isRunning = false;
        HangUpManager.CloseHangup();
        TimerManager.Destroy(CheckWantedTime);
        Need("FightTime").Active = false;
        Node.GetComponent<PlayerMainPanel>()!.ShowFuncActivityPreBtn(true);
        Hint?.ShowLastOffer();
    }

    private void AskToLeave() => SystemPrompt.ShowMsgBox("", TextManager.GetUIString("TeamPanel_ExitTeam"), PromptType.Style.CANCEL_OK, _ =>
    {
        EndWantedTask();
        IntimacyOffers.OnLogicIntimacyOfferLeave();
    });
}
