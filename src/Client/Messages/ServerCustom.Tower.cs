using System.Linq;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>The tower that is climbed floor by floor.</summary>
public static partial class ServerCustom
{
    private const string TowerPassKey = "TowerPassKey";
    private const string TowerOverKey = "TowerOverKey";
    private const float SecondsUntilResult = 2;
    private const int TowerFilm = 100117;
    private const string Experience = "Exp";

    /// <summary>How many players have passed each floor.</summary>
    public static Dictionary<int, int> TowerPass { get; } = [];

    private static void TowerInfoCallBack(int id, ValueList args, object? context)
    {
        switch ((S2C_Tower_SubMsg)args.GetInt32(0))
        {
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_SP_DATA:
                ReadPassedFloors(args);
                break;
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_FAILUER:
                EndClimb(args, result: 0);
                break;
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_SUCCESS:
                EndClimb(args, result: 1);
                break;
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_SWEEP_AWARD_EFFECT:
                int last = args.GetInt32(2);
                if (UIManager.HasPanel<PolishTowerPanel>())
                    UIManager.GetPanelScript<PolishTowerPanel>()!.ShowBaseInfo(last + 1);
                UIManager.CreatePanel<TowerSweepPanel>(true, args.GetInt32(1), last, args.GetFloat(3));
                break;
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_COUNTDOWN:
                UIManager.GetPanelScript<PlayerMainPanel>()?.PassTimeCountDown(args.GetInt32(2) / 1000);
                UIManager.GetPanelScript<PlayerMainPanel>()?.RefreshTowerIndex(args.GetInt32(1));
                break;
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_READY_COUNTDOWN:
                Hide<PolishTowerOverPanel>();
                SequenceControl.StarCG(CGMode.LocalCG, TowerFilm);
                SequenceControl.onCGCompleteCallbacks.AppendCalls(BeginClimb);
                break;
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_SP_REWARD_RECEIVED:
                ShowTowerAward(args.GetString(1), TaskAwardPanel.AwardType.activity, true);
                break;
            case S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_DAILY_REWARD_RECEIVED:
                ShowTowerAward(args.GetString(1), TaskAwardPanel.AwardType.Tower, false, args.GetFloat(2));
                break;
        }
    }

    /// <summary>Shows the end of a climb, and its result a moment later if the role is still there.</summary>
    /// <param name="index">Where the result window begins to read.</param>
    public static void TowerOverPos(ValueList clone, int index, int result)
    {
        HangUpManager.CloseHangup();
        UIManager.GetPanelScript<PlayerMainPanel>()?.SetTowerOverCameraPosition();
        TimerManager.AddDelayTimer(TowerOverKey, SecondsUntilResult, _ =>
        {
            if (GameSceneManager.bInTowerScene())
                UIManager.CreatePanel<PolishTowerOverPanel>(true, clone, index, result);
        });
    }

    private static void ReadPassedFloors(ValueList args)
    {
        TowerPass.Clear();
        for (int i = 0, at = 2; i < args.GetInt32(1); i++, at += 3)
            TowerPass[args.GetInt32(at)] = args.GetInt32(at + 1);
    }

    private static void EndClimb(ValueList args, int result)
    {
        TimerManager.Destroy(TowerPassKey);
        TowerOverPos(args.Clone(), 1, result);
    }

    private static void BeginClimb(params object?[] args)
    {
        UIManager.GetPanelScript<PlayerMainPanel>()?.StartTowerChallenge();
        HangUpManager.SetHangUp();
    }

    private static void ShowTowerAward(string id, TaskAwardPanel.AwardType kind, bool showsAll, float experience = 1)
    {
        if (TemplateManager.GetTemplateData<TowerAwardData>()?.GetTemplate(id) is not { } row || ObjectManager.mRole is not { } role)
            return;
        var items = AwardManager.ConvertToList(role.GetReward(row));
        foreach (var item in items.Where(item => item.itemInfo?.strID == Experience))
            item.ratio = experience;
        UIManager.CreatePanel<TaskAwardPanel>(true, items, kind, showsAll);
    }
}
