using Orrin.Client.Features.Social;
using Orrin.Client.MainView;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>What the player is shown or asked step by step: dodging, transfers, calls for help.</summary>
public static partial class ServerCustom
{
    private const string CheckNpc = "CheckNpc";
    private const double CheckPeriod = 0.1;
    private const int MostChecks = 600;

    private const string TransferTimer = "CampBattleTransferKey";
    private const int TransferSeconds = 10;

    private const string HelperTip = "HelperTip";
    private const string HelperTimer = "DelHelperTip";
    private const double HelperSeconds = 60;
    private const int LevelForHelp = 30;

    /// <summary>The question about a transfer waits for the player. A box that closes answers by itself, and the server must not hear that.</summary>
    private static bool s_asksTransfer;

    private static void ShowMainPanelShanBi(int id, ValueList args, object? context)
    {
        var read = new MessageValues(args);
        switch (read.Int())
        {
            case 0:
                var (who, skill) = (read.Text(), read.Text());
                if (!UIManager.HasPanel<PlayerMainPanel>())
                    UIManager.CreatePanel<PlayerMainPanel>();
                UIManager.CallPanelFunc<PlayerMainPanel>((main, _) => ((PlayerMainPanel)main).ShowShanbiBtn());
                WhenModelIsThere(who, boss => ShowBlowToDodge(boss, skill));
                break;
            case 2:
                WhenModelIsThere(read.Text(), target => UIManager.GetPanelScript<PlayerMainPanel>()?.ShowYingJiSkill(target));
                break;
            case 3:
                SystemPrompt.ShowMsgBox("", TextManager.GetString("ConfirmSkilBattleGuide"), PromptType.Style.CANCEL_OK,
                    funOk: _ => FirstBattle.SkipBattleGuide());
                break;
        }
    }

    /// <summary>The object may still be to come, and its model too. After a minute nobody waits any more.</summary>
    private static void WhenModelIsThere(string ident, Action<CGameObject> act)
    {
        int left = MostChecks;
        TimerManager.AddTimerRepeat(CheckNpc, CheckPeriod, _ =>
        {
            if (ObjectManager.FindObject(ident) is { frameEvt: not null } found)
            {
                TimerManager.Destroy(CheckNpc);
                act(found);
            }
            else if (--left == 0)
            {
                TimerManager.Destroy(CheckNpc);
            }
        });
    }

    private static void ShowBlowToDodge(CGameObject boss, string skill)
    {
        (boss as CNpcObject)?.PlayBossWarningSkill(skill);
        if (ObjectManager.mRole is not { } role)
            return;
        role.Get<FirstBattle>().CancelWarningSkillStopAction = () =>
        {
            role.Get<FirstBattle>().CancelWarningSkillStopAction = null;
            EffectControl.DestroyObjectEffect(boss);
            if (boss.frameEvt is { } events)
                events.bIgnoreEvent = true;
            boss.ap?.ResetAnimator();
        };
    }

    /// <summary>Asks whether to go into a battle. Without an answer in time the question goes, and the role stays.</summary>
    private static void OnKingTransfer(int id, ValueList args, object? context)
    {
        int seconds = new MessageValues(args).Int() / 1000;
        EndTransfer();
        SystemPrompt.ShowMsgBox(
            TextManager.GetUIString("CampBattleTransferTitle"), TransferText(TransferSeconds), PromptType.Style.CANCEL_OK,
            funOk: _ => AnswerTransfer(1), funCancel: _ => AnswerTransfer(0));
        s_asksTransfer = true;
        TimerManager.AddTimerCount(TransferTimer, seconds, static (left, _) => CountTransfer(left));
    }

    private static void CountTransfer(int left)
    {
        if (left >= 1)
        {
            UIManager.GetPanelScript<SystemPrompt>()?.UpdateLabelContent(TransferText(left));
            return;
        }
        EndTransfer();
        Hide<SystemPrompt>();
    }

    private static string TransferText(int seconds) => TextManager.GetString("CampBattleTransfer", seconds);

    private static void EndTransfer()
    {
        s_asksTransfer = false;
        TimerManager.Destroy(TransferTimer);
    }

    private static void AnswerTransfer(int answer)
    {
        if (!s_asksTransfer)
            return;
        EndTransfer();
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CONFIRM_TRANSLATE, answer);
    }

    /// <summary>Another player calls for help.</summary>
    private static void CallHelp(int id, ValueList args, object? context)
    {
        if (ObjectManager.mRole is not { mLevel: >= LevelForHelp, ShowHelpTip: true } role)
            return;
        var read = new MessageValues(args);
        var caller = new HelperData
        {
            name = read.Text(),
            sex = read.Int(),
            job = read.Int(),
            level = read.Int(),
            sceneId = read.Int(),
            type = read.Int(),
            uid = read.Long(),
            time = (float)World.Current.Clock.RealTime,
        };
        if (caller.name == role.Name)
            return;
        role.AddHelper(caller);
        if (caller.type is < 1 or > 7 || UIManager.GetPanelScript<PlayerMainPanel>() is not { } main)
            return;
        main.SetFastBtnState(HelperTip, true);
        TimerManager.AddDelayTimer(HelperTimer, HelperSeconds, _ => UIManager.GetPanelScript<PlayerMainPanel>()?.SetFastBtnState(HelperTip, false));
    }
}
