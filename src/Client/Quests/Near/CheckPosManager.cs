using System.Globalization;
using System.Numerics;
using Orrin.Client.Features.Battles;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>
/// Notices when the role comes near a place and when it leaves: twice a second, once it stands in a loaded scene. What quests do at their
/// places is in CheckPosManager.Tasks.cs, what people offer in CheckPosManager.Npcs.cs.
/// </summary>
public static partial class CheckPosManager
{
    private const string CHECKPOSTIMEKEY = "CheckPosTimeKey";
    private const double Pause = 0.5;

    private static readonly List<CheckPos> s_list = [];

    private static (int Number, string Text) s_scene = (-1, "-1");

    /// <summary>What is entered now would have nowhere to show.</summary>
    private static bool IsReady => GameSceneManager.mbSceneLoaded && UIManager.GetPanelScript<PlayerMainPanel>() != null
        && UIManager.GetPanelScript<LoadingPanel>()?.IsShow() != true;

    /// <summary>Takes up a circle, unless it is known.</summary>
    public static void Add(CheckPos pos)
    {
        if (s_list.Exists(pos.IsSame))
            return;
        s_list.Add(pos);
        if (!TimerManager.IsHaveTimer(CHECKPOSTIMEKEY))
            TimerManager.AddTimerRepeat(CHECKPOSTIMEKEY, Pause, static _ => OnTimerHandler());
    }

    public static void Remove(CheckPos pos) => s_list.Remove(pos);

    public static bool Contains(int taskId) => GetCheckPos(taskId) != null;

    /// <summary>The circle of a quest.</summary>
    public static CheckPos? GetCheckPos(int taskId) => s_list.Find(check => check.taskId == taskId);

    /// <summary>The first circle in which the role stands.</summary>
    public static CheckPos? NowEnterCheckPos() => s_list.Find(static check => check.isEnter);

    /// <summary>Looks anew at what people offer. Quests act only when the role comes to their place.</summary>
    public static void OnCheckRefresh()
    {
        foreach (var check in s_list.ToArray())
            if (check.btnName.Length > 0)
                check.callFunction(check);
    }

    public static void Clear()
    {
        s_list.Clear();
        TimerManager.Destroy(CHECKPOSTIMEKEY);
        PlayerMainPanel.Get<GatherBlock>()?.SetTaskUseItemVisible(false);
    }

    public static bool CheckNationEqual(CheckPos check) => check.nation is not (1 or 2) || ObjectManager.mRole?.Nation == check.nation;

    /// <summary>A place that a guide leads to.</summary>
    public static void OnGuideAddCheck(Vector3 pos, string GuideId, float dis) => Add(new()
    {
        targetPos = pos,
        GuideId = GuideId,
        distance = dis,
        callFunction = static check =>
        {
            if (!check.isEnter)
                return;
            Remove(check);
            ObjectManager.mRole?.Get<Guide>().OnPlaceReached(check.GuideId);
        },
    });

    /// <summary>A place of the border battle where vehicles (1) or bombs (0) can be had.</summary>
    public static void OnVehicleAddChecks(Vector3 pos, int type) => Add(new()
    {
        targetPos = pos,
        GuideId = $"BorderBattle{type}",
        callFunction = check => PlayerMainPanel.Get<BorderBattlePanel>()?.OnVehicleGather(type, check.isEnter),
    });

    /// <summary>The role has walked to a circle for what can be done there.</summary>
    internal static void EnterNow(CheckPos check)
    {
        check.isEnter = true;
        check.callFunction(check);
    }

    private static void OnTimerHandler()
    {
        // After a lost connection the scene is there before the role: a talk would begin without him.
        if (!IsReady || ObjectManager.mRole is not { IsRoleReady: true } role
            || role.mDynamicUnit?.yMoveControl?.CheckQingGonging() == true)
            return;
        if (s_scene.Number != GameSceneManager.sceneID)
            s_scene = (GameSceneManager.sceneID, GameSceneManager.sceneID.ToString(CultureInfo.InvariantCulture));
        var place = role.Position;

        // Whoever is called may remove circles, most often its own.
        for (int i = 0; i < s_list.Count;)
        {
            var check = s_list[i];
            if (!(check.WaitsForWalk && FindRoadTool.isAutoMoving) && check.sceneId == s_scene.Text && CheckNationEqual(check)
                && check.IsAround(place) != check.isEnter)
            {
                check.isEnter = !check.isEnter;
                check.callFunction(check);
            }
            if (i < s_list.Count && s_list[i] == check)
                i++;
        }
        if (s_list.Count == 0)
            Clear();
    }
}
