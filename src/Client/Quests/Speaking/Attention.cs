using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>What keeps the player from listening.</summary>
[Flags]
internal enum Busy
{
    None = 0,
    Any = ~0,

    /// <summary>He is still on his way into a scene: a window would have nothing behind it.</summary>
    Loading = 1,

    /// <summary>His role fights, or is in a battle.</summary>
    Fight = 1 << 1,

    /// <summary>He fights himself. In the open, a role that hunts by itself leaves him time for others.</summary>
    OwnFight = 1 << 2,

    /// <summary>His role hunts by itself, and goes on to the next foe in a moment.</summary>
    Hunt = 1 << 3,

    /// <summary>The last fight, or his death, was a moment ago.</summary>
    Breath = 1 << 4,

    /// <summary>
    /// An enemy nearby is after somebody: who has just risen doesn't fight yet, but will at once. The first battle is nothing else.
    /// </summary>
    Danger = 1 << 5,

    /// <summary>Who has fallen first chooses where to rise.</summary>
    Death = 1 << 6,

    /// <summary>He stands in the ring, where a window would lie over the clock.</summary>
    Ring = 1 << 7,

    /// <summary>His time in a place runs out.</summary>
    Clock = 1 << 8,

    /// <summary>He isn't in the open world.</summary>
    Abroad = 1 << 9,

    /// <summary>He has arrived somewhere, or is about to.</summary>
    Arrival = 1 << 10,

    /// <summary>His role walks or fights by itself.</summary>
    Led = 1 << 11,

    /// <summary>He looks at his hands, or at what he has just found.</summary>
    Find = 1 << 12,

    /// <summary>He takes pictures.</summary>
    Photo = 1 << 13,

    /// <summary>A window or a talk lies between him and the world.</summary>
    Window = 1 << 14,

    /// <summary>He is about to choose something in the menu, and would press on what comes up.</summary>
    Menu = 1 << 15,

    /// <summary>He looks at a window or the menu, and waits for nobody there.</summary>
    Work = 1 << 16,

    /// <summary>He has just opened it. Whoever stays there may be asked.</summary>
    Glance = 1 << 17,

    /// <summary>He presses something, or a window is on its way: he would answer what comes up, and mean what was there.</summary>
    Hand = 1 << 18,

    /// <summary>Something shows that goes before.</summary>
    Urgent = 1 << 19,

    /// <summary>Somebody asks him. That lies where offers do, and the same key accepts it.</summary>
    Question = 1 << 20,

    /// <summary>The game tells him something there.</summary>
    Notice = 1 << 21,

    /// <summary>A moment has the stage.</summary>
    Moment = 1 << 22,

    /// <summary>A moment is about to come.</summary>
    NextMoment = 1 << 23,

    /// <summary>A lesson or an offer shows.</summary>
    Hint = 1 << 24,
}

/// <summary>Finds out what the player is busy with.</summary>
internal static class Attention
{
    private const double AfterFight = 4;
    private const double Arriving = 8;
    private const float Near = 12;

    /// <summary>A role that hunts by itself has found nobody for so long: the next foe isn't there yet.</summary>
    private const double PauseOfHunt = 10;

    private static double s_fought = double.NegativeInfinity;
    private static double s_arrivedUntil = double.PositiveInfinity;

    private static double Now => World.Current.Clock.RealTime;

    /// <summary>The role is ready.</summary>
    /// <param name="owner">Ends with it.</param>
    public static void Follow(CRoleObject role, IListener owner)
    {
        role.Changes(ObjPropDefine.PropFightState).Add(owner, static _ => s_fought = Now);
        role.Changes(ObjPropDefine.PropDead).Add(owner, static _ => s_fought = Now);
        s_arrivedUntil = Now + Arriving;
    }

    /// <summary>Until the next role is ready.</summary>
    public static void Forget() => (s_fought, s_arrivedUntil) = (double.NegativeInfinity, double.PositiveInfinity);

    /// <param name="own">The window of the one that wants to know: it doesn't count.</param>
    public static Busy Beside(PanelLogic? own)
    {
        if (FindRoadTool.IsArriving(Arriving))
            s_arrivedUntil = Math.Max(s_arrivedUntil, Now + Arriving);
        bool isOrdinary = MainModes.Current == MainMode.Ordinary, hunts = HangUpManager.Hangup && isOrdinary,
            isCovered = UIManager.IsWorldCoveredBeside(own),
            isInMenu = !isCovered && UIManager.GetPanelScript<PlayerMainPanel>() is { showingFunction: true };
        return If(Busy.Loading, UIManager.GetPanelScript<LoadingPanel>()?.IsShow() == true)
            | If(Busy.Fight, UIManager.IsPlayerFighting)
            | If(Busy.OwnFight, hunts ? UIManager.IsInBattle : UIManager.IsPlayerFighting)
            | If(Busy.Hunt, hunts && (UIManager.IsPlayerFighting || Now < s_fought + PauseOfHunt))
            | If(Busy.Breath, Now < s_fought + AfterFight)
            | If(Busy.Danger, IsThreatened || GameSceneManager.bInBattleGuideScene())
            | If(Busy.Death, ObjectManager.mRole is { Dead: true })
            | If(Busy.Ring, GameSceneManager.mode == SceneMode.Arena)
            | If(Busy.Clock, WayOut.IsOn)
            | If(Busy.Abroad, !isOrdinary)
            | If(Busy.Arrival, Now < s_arrivedUntil)
            | If(Busy.Led, FindRoadTool.isAutoMoving || HangUpManager.Hangup)
            | If(Busy.Find, PlayerMainPanel.Get<GatherBlock>()?.IsBusy == true
                || UIManager.GetPanelScript<ItemPickPanel>() is { HasNotices: true })
            | If(Busy.Photo, PlayerMainPanel.Get<PhotoMode>() is { IsOn: true })
            | If(Busy.Window, isCovered)
            | If(Busy.Menu, isInMenu)
            | If(Busy.Work, isInMenu || UIManager.IsWorldCoveredBeside(own, static window => window.AwaitsOthers))
            | If(Busy.Glance, (isInMenu && UIManager.GetPanelScript<PlayerMainPanel>() is { IsChoosing: true })
                || UIManager.IsWorldCoveredBeside(own, static window => window.AwaitsOthers || window.IsStayedIn))
            | If(Busy.Hand, UIManager.IsOpening || UIManager.IsAnswering
                || (World.Current.Pointers.IsBusy && (isCovered || isInMenu)));
    }

    private static bool IsThreatened =>
        ObjectManager.mRole is { } role && ObjectManager.CanBeAttackObjects.Exists(one => one is CNpcObject { Dead: false }
            && one.IntOf(ObjPropDefine.PropFightState, 0) != 0 && GameScene.FlatDistance(one.Position, role.Position) < Near);

    private static Busy If(Busy what, bool isSo) => isSo ? what : Busy.None;
}
