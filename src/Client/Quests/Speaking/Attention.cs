using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>What the player is busy with.</summary>
[Flags]
internal enum Busy
{
    None = 0,
    Any = ~0,

    /// <summary>A scene is loading.</summary>
    Loading = 1,

    /// <summary>The role fights or is in a battle.</summary>
    Fight = 1 << 1,

    /// <summary>The role fights. Auto combat in the open world only counts if <see cref="UIManager.IsInBattle"/>.</summary>
    ManualFight = 1 << 2,

    /// <summary>Auto combat is on in the open world and has fought recently, so the next enemy is probably near.</summary>
    AutoCombat = 1 << 3,

    /// <summary>A fight has just begun or ended, or the role has just died or revived.</summary>
    AfterFight = 1 << 4,

    /// <summary>An enemy nearby is fighting, though perhaps not with the role. The first battle always counts.</summary>
    Danger = 1 << 5,

    /// <summary>The role is dead. Usually the player must see the revive window first.</summary>
    Death = 1 << 6,

    /// <summary>The role is in the arena, where a window would cover the countdown.</summary>
    Arena = 1 << 7,

    /// <summary>The main window shows the remaining time or the exit button, as in a dungeon.</summary>
    TimeLimit = 1 << 8,

    /// <summary>The role isn't in the open world, but for example in a dungeon or a battle.</summary>
    Instance = 1 << 9,

    /// <summary>The role has just arrived somewhere, or will in a moment.</summary>
    Arrival = 1 << 10,

    /// <summary>The role walks or fights automatically.</summary>
    AutoPlay = 1 << 11,

    /// <summary>The role gathers something or does a similar action, or the game shows what the player has received.</summary>
    Loot = 1 << 12,

    /// <summary>The photo mode is on.</summary>
    Photo = 1 << 13,

    /// <summary>A window, a dialogue or a cutscene covers the world.</summary>
    Window = 1 << 14,

    /// <summary>The menu is open. The player would click what comes up there by mistake.</summary>
    Menu = 1 << 15,

    /// <summary>A window or the menu is open. Windows in which the player waits for others, such as the team's, don't count.</summary>
    Browsing = 1 << 16,

    /// <summary>No question may be shown above the open window or menu, for example because it has just been opened.</summary>
    JustOpened = 1 << 17,

    /// <summary>
    /// The player is clicking in a window, has just pressed a key that answers, or a window is loading. An answer could be meant for
    /// something else.
    /// </summary>
    Input = 1 << 18,

    /// <summary>A <see cref="Speech.Must"/>, a <see cref="Speech.Award"/> or a <see cref="Speech.Window"/> is shown.</summary>
    Urgent = 1 << 19,

    /// <summary>A <see cref="Speech.Question"/> is shown.</summary>
    Question = 1 << 20,

    /// <summary>A <see cref="Speech.Notice"/> is shown.</summary>
    Notice = 1 << 21,

    /// <summary>A <see cref="Speech.Moment"/> is shown.</summary>
    Moment = 1 << 22,

    /// <summary>A <see cref="Speech.Moment"/> is waiting, and goes first.</summary>
    NextMoment = 1 << 23,

    /// <summary>A lesson or a suggestion is shown.</summary>
    Hint = 1 << 24,
}

/// <summary>Finds out what the player is busy with.</summary>
internal static class Attention
{
    private const double AfterFightSeconds = 4;
    private const double ArrivalSeconds = 8;
    private const float DangerDistance = 12;

    /// <summary>If auto combat hasn't fought for this time, probably no enemy is near.</summary>
    private const double AutoCombatPauseSeconds = 10;

    private static double s_lastFight = double.NegativeInfinity;
    private static double s_arrivalEnd = double.PositiveInfinity;

    private static double Now => World.Current.Clock.RealTime;

    /// <summary>Called when the role is ready.</summary>
    /// <param name="owner">The listeners are removed with this object.</param>
    public static void Follow(CRoleObject role, IListener owner)
    {
        role.Changes(ObjPropDefine.PropFightState).Add(owner, static _ => s_lastFight = Now);
        role.Changes(ObjPropDefine.PropDead).Add(owner, static _ => s_lastFight = Now);
        s_arrivalEnd = Now + ArrivalSeconds;
    }

    /// <summary>Forgets the last role.</summary>
    public static void Reset() => (s_lastFight, s_arrivalEnd) = (double.NegativeInfinity, double.PositiveInfinity);

    /// <param name="own">The window of the request that asks. This window doesn't count as open.</param>
    public static Busy FindBusy(PanelLogic? own)
    {
        if (FindRoadTool.IsArriving(ArrivalSeconds))
            s_arrivalEnd = Math.Max(s_arrivalEnd, Now + ArrivalSeconds);
        bool isOrdinary = MainModes.Current == MainMode.Ordinary, isAutoCombat = HangUpManager.Hangup && isOrdinary,
            isCovered = UIManager.IsWorldCoveredExceptBy(own),
            isInMenu = !isCovered && UIManager.GetPanelScript<PlayerMainPanel>() is { showingFunction: true };
        return Flag(Busy.Loading, UIManager.GetPanelScript<LoadingPanel>()?.IsShow() == true)
            | Flag(Busy.Fight, UIManager.IsPlayerFighting)
            | Flag(Busy.ManualFight, isAutoCombat ? UIManager.IsInBattle : UIManager.IsPlayerFighting)
            | Flag(Busy.AutoCombat, isAutoCombat && (UIManager.IsPlayerFighting || Now < s_lastFight + AutoCombatPauseSeconds))
            | Flag(Busy.AfterFight, Now < s_lastFight + AfterFightSeconds)
            | Flag(Busy.Danger, IsThreatened || GameSceneManager.bInBattleGuideScene())
            | Flag(Busy.Death, ObjectManager.mRole is { Dead: true })
            | Flag(Busy.Arena, GameSceneManager.mode == SceneMode.Arena)
            | Flag(Busy.TimeLimit, WayOut.IsOn)
            | Flag(Busy.Instance, !isOrdinary)
            | Flag(Busy.Arrival, Now < s_arrivalEnd)
            | Flag(Busy.AutoPlay, FindRoadTool.isAutoMoving || HangUpManager.Hangup)
            | Flag(Busy.Loot, PlayerMainPanel.Get<GatherBlock>()?.IsBusy == true
                || UIManager.GetPanelScript<ItemPickPanel>() is { HasNotices: true })
            | Flag(Busy.Photo, PlayerMainPanel.Get<PhotoMode>() is { IsOn: true })
            | Flag(Busy.Window, isCovered)
            | Flag(Busy.Menu, isInMenu)
            | Flag(Busy.Browsing, isInMenu || UIManager.IsWorldCoveredExceptBy(own, static window => window.AwaitsOtherPlayers))
            | Flag(Busy.JustOpened, (isInMenu && UIManager.GetPanelScript<PlayerMainPanel>() is { HasJustOpenedDrawer: true })
                || UIManager.IsWorldCoveredExceptBy(own, static window => window.AwaitsOtherPlayers || window.IsOpenForLong))
            | Flag(Busy.Input, UIManager.IsLoading || UIManager.WasAnswerKeyJustPressed
                || (World.Current.Pointers.IsBusy && (isCovered || isInMenu)));
    }

    private static bool IsThreatened =>
        ObjectManager.mRole is { } role && ObjectManager.CanBeAttackObjects.Exists(obj => obj is CNpcObject { Dead: false }
            && obj.IntOf(ObjPropDefine.PropFightState, 0) != 0 && GameScene.FlatDistance(obj.Position, role.Position) < DangerDistance);

    private static Busy Flag(Busy flag, bool condition) => condition ? flag : Busy.None;
}
