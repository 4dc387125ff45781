using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Team.Offers;

/// <summary>The time that is left for an errand, over the world.</summary>
public sealed class OfferRun : MainBlock
{
    private const string CheckWantedTime = nameof(CheckWantedTime);

    protected internal override void OnReady(CRoleObject role) => role.Changes(ObjPropDefine.TeamOfferID).Add(this, _ =>
    {
        if (role.IntOf(ObjPropDefine.TeamOfferID, 0) == 0)
            EndWantedTask();
    });

    protected internal override void OnLeave() => TimerManager.Destroy(CheckWantedTime);

    public void StartWantedTask(int seconds)
    {
        HangUpManager.SetHangUp();
        Need("FightTime").Active = Need("QuitActivity").Active = true;
        BindButton(Need<Button>("QuitActivity"), AskToLeave);
        TimerManager.AddTimerCount(CheckWantedTime, seconds, (left, _) => Need<Text>("FightTime/CountDown").Content = UtilTools.ConvertSecsToMinute(Math.Max(0, left)));
    }

    public void EndWantedTask()
    {
        if (!TimerManager.IsHaveTimer(CheckWantedTime))
            return;
        HangUpManager.CloseHangup();
        TimerManager.Destroy(CheckWantedTime);
        Need("FightTime").Active = false;
    }

    private void AskToLeave() => SystemPrompt.ShowMsgBox("", TextManager.GetUIString("TeamPanel_ExitTeam"), PromptType.Style.CANCEL_OK, _ =>
    {
        EndWantedTask();
        IntimacyOffers.OnLogicIntimacyOfferLeave();
    });
}
