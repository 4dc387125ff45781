using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Movement.AutoPlay;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>
/// Plays for the player while he is away: the role fights what is around, drinks when it has to, and comes back to where it began. This is
/// the switch; the folder AutoPlay has those who do the work.
/// </summary>
public static class HangUpManager
{
    private const string Potions = "BloodBottleUpdate";
    private const string Steps = "OnLineHangUp";

    /// <summary>A quest that ends in a fight starts it a little later, under this name.</summary>
    private const string LateStart = "HangUpKey";

    private static float s_hpPromptF;

    /// <summary>Told when playing by itself begins or ends: a kind of lock on leaps, and whether it holds.</summary>
    public static Action<int, bool>? hangupCallback;

    /// <summary>Tells whether the role plays by itself from now on.</summary>
    public static Listeners<bool> Switched { get; } = new();

    /// <summary>Finds enemies; null without a role, like the next two.</summary>
    public static HangUpFinding? Finding { get; private set; }

    /// <summary>Chooses the skills.</summary>
    public static HangUpSkill? Skill { get; private set; }

    public static HangUpMachine? Machine { get; private set; }

    /// <summary>How the present role plays by itself.</summary>
    public static HangUpSkillSetting setting { get; private set; } = new();

    /// <summary>How far from where it began the role looks for enemies: in dungeons mostly farther than outside.</summary>
    public static float SearchDistance { get; private set; }

    /// <summary>
    /// In a battle enemies are far apart, and the fight moves on: the role goes after them through the whole scene. A boss may wait at the
    /// other end of it.
    /// </summary>
    public static bool RoamsFreely => GameSceneManager.GetSceneMode() == SceneMode.WorldBoss || GameSceneManager.bInGuildBossScene()
        || ObjectManager.mRole?.Battle != null;

    /// <summary>The role fights by itself.</summary>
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

    /// <summary>What the role began to fight for has been reached: it only deals with those who still mean it.</summary>
    public static bool IsDone => s_isDone?.Invoke() == true;

    private static Func<bool>? s_isDone;

    /// <summary>The player has heard that there are no potions left.</summary>
    private static bool s_knowsEmpty;

    /// <summary>A new role is there, and is the player's to move.</summary>
    public static void Init()
    {
        (Finding, Skill, Machine) = (new(), new(), new());
        setting = ObjectManager.mRole?.GetHangUpSetting() ?? new();
        Hangup = false;
    }

    /// <summary>The role leaves its scene.</summary>
    public static void UnInit()
    {
        CloseHangup();
        TimerManager.Destroy(LateStart);
        (Finding, Skill, Machine) = (null, null, null);
    }

    /// <summary>Lets the role play by itself, unless there is nobody to fight where it stands.</summary>
    /// <param name="isDone">What it fights for has been reached. Otherwise it fights until the player's hand.</param>
    public static void SetHangUp(Func<bool>? isDone = null)
    {
        if (ObjectManager.mRole is not { Dead: false } role)
            return;
        if (role.IsAtPeace)
        {
            SystemText.ShowMsgTips(TextManager.GetString("safeArea_hangup_prompt"), PromptType.Style.FAILED);
            return;
        }

        // A walk would lead the role away again after each blow.
        FindRoadTool.BreakAutoMove();
        Hangup = true;
        s_isDone = isDone;
    }

    /// <summary>Fights on after a film, for what it fought before.</summary>
    public static void GoOn() => SetHangUp(s_isDone);

    /// <summary>Leaves the player to play again.</summary>
    public static void CloseHangup()
    {
        if (!Hangup)
            return;
        Machine?.EndState();
        Hangup = false;
    }

    /// <summary>Fights around another place from now on.</summary>
    public static void UpdateHangupPoint(Vector3 point) => Machine?.UpdateHangupPoint(point);

    /// <summary>The player's hand goes first: all rests until he has let go for a moment.</summary>
    public static void ArtificialSleep()
    {
        if (Hangup)
            Machine?.SleepState();
    }

    private static void Begin()
    {
        (s_isDone, s_knowsEmpty) = (null, false);
        s_hpPromptF = GameConfigManager.GetFloatVal("AotoHP");
        setting = ObjectManager.mRole?.GetHangUpSetting() ?? new();
        SearchDistance =
            TemplateManager.GetTemplateData<SecretItemData>()?.GetTplDataBySceneID(GameSceneManager.sceneID) is { Search: > 0 and var here }
                ? here
                : setting.AttackDis;
        TimerManager.AddTimerRepeat(Potions, 1, static _ => Drink());
        TimerManager.AddTimerRepeat(Steps, 0, static _ => Step());
        GameSceneManager.mSceneChanged.Add(OnSceneChanged);
        Skill!.Reset(true);
        Machine!.StartState();
    }

    private static void OnSceneChanged(bool isNew) => CloseHangup();

    private static void EndTimers()
    {
        TimerManager.Destroy(Potions);
        TimerManager.Destroy(Steps);
        GameSceneManager.mSceneChanged.Remove(OnSceneChanged);
    }

    private static void Step()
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
            || (float)role.mHp / role.mMaxHP > s_hpPromptF)
            return;
        bool isEmpty = SkillControl.PotionsLeft == 0;
        if (!isEmpty || !s_knowsEmpty)
            SkillControl.CastSkill(CRoleObject.HP_SKILL_ID, null);
        s_knowsEmpty = isEmpty;
    }
}
