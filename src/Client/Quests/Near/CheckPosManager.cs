using System.Globalization;
using System.Numerics;
using Orrin.Client.Features.Battles;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>
/// Finds out which trigger areas the role has entered or left. The areas of quests are in CheckPosManager.Tasks.cs, those of NPCs in
/// CheckPosManager.Npcs.cs.
/// </summary>
public static partial class CheckPosManager
{
    private const string CheckTimer = "CheckPosTimeKey";
    private const double CheckIntervalSeconds = 0.5;

    private static readonly List<CheckPos> s_areas = [];

    private static (int Number, string Text) s_scene = (-1, "-1");

    private static bool IsReady => GameSceneManager.mbSceneLoaded && UIManager.GetPanelScript<PlayerMainPanel>() != null
        && UIManager.GetPanelScript<LoadingPanel>()?.IsShow() != true;

    /// <summary>Adds an area, unless there is already one for the same purpose.</summary>
    public static void Add(CheckPos pos)
    {
        if (s_areas.Exists(pos.HasSamePurpose))
            return;
        s_areas.Add(pos);
        if (!TimerManager.IsHaveTimer(CheckTimer))
            TimerManager.AddTimerRepeat(CheckTimer, CheckIntervalSeconds, static _ => OnTimerHandler());
    }

    public static void Remove(CheckPos pos) => s_areas.Remove(pos);

    public static bool Contains(int taskId) => GetCheckPos(taskId) != null;

    public static CheckPos? GetCheckPos(int taskId) => s_areas.Find(check => check.taskId == taskId);

    /// <summary>The first area in which the role is.</summary>
    public static CheckPos? NowEnterCheckPos() => s_areas.Find(static check => check.isEnter);

    /// <summary>Updates the buttons of NPCs.</summary>
    public static void OnCheckRefresh()
    {
        foreach (var check in s_areas.ToArray())
            if (check.btnName.Length > 0)
                check.callFunction(check);
    }

    public static void Clear()
    {
        s_areas.Clear();
        TimerManager.Destroy(CheckTimer);
        PlayerMainPanel.Get<GatherBlock>()?.SetTaskUseItemVisible(false);
    }

    public static bool CheckNationEqual(CheckPos check) => check.nation is not (1 or 2) || ObjectManager.mRole?.Nation == check.nation;

    /// <summary>Adds the destination of a guide's step.</summary>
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
            ObjectManager.mRole?.Get<Guide>().OnPositionReached(check.GuideId);
        },
    });

    /// <summary>Adds a place of the border battle where the player gets rams (1) or kegs (0).</summary>
    public static void OnVehicleAddChecks(Vector3 pos, int type) => Add(new()
    {
        targetPos = pos,
        GuideId = $"BorderBattle{type}",
        callFunction = check => PlayerMainPanel.Get<BorderBattlePanel>()?.OnVehicleGather(type, check.isEnter),
    });

    /// <summary>Enters an area at once, when the role has walked there on purpose.</summary>
    internal static void EnterNow(CheckPos check)
    {
        check.isEnter = true;
        check.callFunction(check);
    }

    private static void OnTimerHandler()
    {
        // After a reconnect, the scene is there before the role, and a dialogue would begin without the role.
        if (!IsReady || ObjectManager.mRole is not { IsRoleReady: true } role
            || role.mDynamicUnit?.yMoveControl?.CheckQingGonging() == true)
            return;
        if (s_scene.Number != GameSceneManager.sceneID)
            s_scene = (GameSceneManager.sceneID, GameSceneManager.sceneID.ToString(CultureInfo.InvariantCulture));
        var position = role.Position;

        // A callback may remove areas, most often its own.
        for (int i = 0; i < s_areas.Count;)
        {
            var check = s_areas[i];
            if (!(check.WaitsForWalk && FindRoadTool.isAutoMoving) && check.sceneId == s_scene.Text && CheckNationEqual(check)
                && check.Contains(position) != check.isEnter)
            {
                check.isEnter = !check.isEnter;
                check.callFunction(check);
            }
            if (i < s_areas.Count && s_areas[i] == check)
                i++;
        }
        if (s_areas.Count == 0)
            Clear();
    }
}
