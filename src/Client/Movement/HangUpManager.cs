using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Movement.AutoPlay;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>
/// Auto combat: the role fights enemies and drinks potions by itself. The classes in the folder AutoPlay do the fighting.
/// </summary>
public static class HangUpManager
{
    private const string PotionTimer = "BloodBottleUpdate";
    private const string UpdateTimer = "OnLineHangUp";

    /// <summary>The timer with which a quest starts auto combat a little later.</summary>
    private const string DelayedStart = "HangUpKey";

    private static float s_potionThreshold;

    /// <summary>
    /// Called when <see cref="Hangup"/> is set. Arguments: QinggongLockType.HangUpLock as a number, and whether auto combat is on.
    /// </summary>
    public static Action<int, bool>? hangupCallback;

    /// <summary>Raised when <see cref="Hangup"/> is set, also to the value that it had.</summary>
    public static Listeners<bool> Switched { get; } = new();

    /// <summary>Finds enemies. Null before <see cref="Init"/> and after <see cref="UnInit"/>, like the next two.</summary>
    public static HangUpFinding? Finding { get; private set; }

    /// <summary>Chooses the skills.</summary>
    public static HangUpSkill? Skill { get; private set; }

    public static HangUpMachine? Machine { get; private set; }

    /// <summary>The auto combat settings of the current role.</summary>
    public static HangUpSkillSetting setting { get; private set; } = new();

    /// <summary>The usual search radius for enemies: that of the dungeon, or else that of the settings.</summary>
    public static float SearchDistance { get; private set; }

    /// <summary>
    /// Whether the role searches the whole scene. In battles enemies are far apart and the fight moves on, and a boss may wait at the other
    /// end.
    /// </summary>
    public static bool SearchesWholeScene => GameSceneManager.GetSceneMode() == SceneMode.WorldBoss || GameSceneManager.bInGuildBossScene()
        || ObjectManager.mRole?.Battle != null;

    /// <summary>Whether auto combat is on.</summary>
    public static bool Hangup
    {
        get;
        set
        {
            if (Skill == null)
            {
                LogSystem.LogError("Hangup logic error, skill is null");
                return;
            }

            field = value;
            if (value)
                Begin();
            else
                EndTimers();
            hangupCallback?.Invoke((int)CRoleObject.QinggongLockType.HangUpLock, value);
            Switched.Raise(value);
        }
    }

    /// <summary>Whether the goal of the fight has been reached. Auto combat then ends as soon as it finds no more enemies.</summary>
    public static bool IsDone => s_isDone?.Invoke() == true;

    private static Func<bool>? s_isDone;

    /// <summary>The player has already been told that there are no potions left.</summary>
    private static bool s_hasReportedNoPotions;

    /// <summary>Prepares auto combat for a new role.</summary>
    public static void Init()
    {
        (Finding, Skill, Machine) = (new(), new(), new());
        setting = ObjectManager.mRole?.GetHangUpSetting() ?? new();
        Hangup = false;
    }

    /// <summary>Call it when the role leaves its scene.</summary>
    public static void UnInit()
    {
        CloseHangup();
        TimerManager.Destroy(DelayedStart);
        (Finding, Skill, Machine) = (null, null, null);
    }

    /// <summary>Starts auto combat, unless the role is dead or can't fight at its position.</summary>
    /// <param name="isDone">
    /// Whether the goal of the fight has been reached. Without it, auto combat goes on until something else ends it.
    /// </param>
    public static void SetHangUp(Func<bool>? isDone = null)
    {
        if (ObjectManager.mRole is not { Dead: false } role)
            return;
        if (role.IsFightForbidden)
        {
            SystemText.ShowMsgTips(TextManager.GetString("safeArea_hangup_prompt"), PromptType.Style.FAILED);
            return;
        }

        // An automatic walk would lead the role away again after each blow.
        FindRoadTool.BreakAutoMove();
        Hangup = true;
        s_isDone = isDone;
    }

    /// <summary>Continues after a cutscene, with the same goal.</summary>
    public static void Resume() => SetHangUp(s_isDone);

    /// <summary>Ends auto combat.</summary>
    public static void CloseHangup()
    {
        if (!Hangup)
            return;
        Machine?.EndState();
        Hangup = false;
    }

    /// <summary>Moves the point around which the role fights.</summary>
    public static void UpdateHangupPoint(Vector3 point) => Machine?.UpdateHangupPoint(point);

    /// <summary>Pauses auto combat for a moment, as when the player steers or attacks.</summary>
    public static void ArtificialSleep()
    {
        if (Hangup)
            Machine?.SleepState();
    }

    private static void Begin()
    {
        (s_isDone, s_hasReportedNoPotions) = (null, false);
        s_potionThreshold = GameConfigManager.GetFloatVal("AotoHP");
        setting = ObjectManager.mRole?.GetHangUpSetting() ?? new();
        SearchDistance =
            TemplateManager.GetTemplateData<SecretItemData>()?.GetTplDataBySceneID(GameSceneManager.sceneID) is { Search: > 0 and var area }
                ? area
                : setting.AttackDis;
        TimerManager.AddTimerRepeat(PotionTimer, 1, static _ => Drink());
        TimerManager.AddTimerRepeat(UpdateTimer, 0, static _ => Update());
        GameSceneManager.mSceneChanged.Add(OnSceneChanged);
        Skill!.Reset(true);
        Machine!.StartState();
    }

    private static void OnSceneChanged(bool isNew) => CloseHangup();

    private static void EndTimers()
    {
        TimerManager.Destroy(PotionTimer);
        TimerManager.Destroy(UpdateTimer);
        GameSceneManager.mSceneChanged.Remove(OnSceneChanged);
    }

    private static void Update()
    {
        if (!Hangup)
            return;
        if (ObjectManager.mRole is { Dead: true })
            CloseHangup();
        else
            Machine?.OnUpdate();
    }

    private static void Drink()
    {
        if (ObjectManager.mRole is not { Dead: false, mMaxHP: > 0 } role || SkillControl.GetSkillCD(CRoleObject.HP_SKILL_ID) > 0
            || (float)role.mHp / role.mMaxHP > s_potionThreshold)
            return;
        bool isEmpty = SkillControl.RemainingPotions == 0;
        if (!isEmpty || !s_hasReportedNoPotions)
            SkillControl.CastSkill(CRoleObject.HP_SKILL_ID, null);
        s_hasReportedNoPotions = isEmpty;
    }
}
