/*
 * Runs a staged dungeon from one static control, created by SetInfo for a scene with stages and
 * ended by DestoryInfo. The role's PropAction picks the stage, and SetRoleState then sets the
 * doors and resets the progress counters. OnFrame moves that progress on by testing the role's
 * ground position against the circles of the stage, and FindDestination reads it to steer auto
 * combat. Cutscenes pause auto combat under a named timer and leave a flag, which OnCutsceneEnded,
 * reached through StopCG, uses to choose between going on with the fight and asking for the
 * result.
 */
using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Combat;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Features.Dungeons;

/// <summary>
/// Controls the stages of a dungeon: shuts and opens the doors between them, gives auto combat its next destination, prepares cutscenes,
/// and plays those of the boss.
/// </summary>
public sealed class SecretPassControl : Component
{
    /// <summary>
    /// Each delayed return to auto combat uses this name, so the end of a cutscene, the result of
    /// the run or End can cancel one that is pending.
    /// </summary>
    private const string AutoCombatTimer = "HangUpManager_PassControl";
    private const string DeathCutsceneTimer = "TimeScaleDelay";
    private const double SlowSeconds = 1.2;
    private const double SlowScale = 0.2;
    private const double ConvoyUpdateIntervalSeconds = 1;
    private const int TestIntervalFrames = 3;

    private static SecretPassControl? s_current;

    private CRoleObject _role = null!;
    private SecretPassTpl _dungeon = null!;
    private SecretPassJITData[] _stages = [];
    private SecretDoor[] _doors = [];
    /// <summary>
    /// Counts from 0; -1 until the server has set a stage, and equal to the number of stages once
    /// all are passed.
    /// </summary>
    private int _stage = -1;
    /// <summary>
    /// Index of the next cutscene circle of the stage. It equals the number of circles when none is
    /// left to test.
    /// </summary>
    private int _cutscene;
    private int _waypoint;
    /// <summary>
    /// True from the start of a stage until the role has been sent through the door, so that the
    /// move is ordered once.
    /// </summary>
    private bool _entersDoor;
    private bool _needsGuard;
    private bool _hasZoneCutscene;
    private bool _hasBossCutscene;
    private bool _hasDeathCutscene;
    /// <summary>
    /// Vector3NULL means that no convoy position has been received yet.
    /// </summary>
    private Vector3 _convoyPosition = Config.Vector3NULL;
    private double _convoyUpdateTime;

    /// <summary>
    /// Null both before the first stage (-1) and after the last, since ElementAtOrDefault accepts
    /// an index out of range.
    /// </summary>
    private SecretPassJITData? Stage => _stages.ElementAtOrDefault(_stage);

    private Vector2 GroundPosition => new(_role.Position.X, _role.Position.Z);

    /// <summary>Starts the control if the scene has stages.</summary>
    public static void SetInfo(CRoleObject role, int sceneID)
    {
        // The old control ends even if the new scene has no stages; otherwise its doors and timers
        // would stay behind.
        DestoryInfo();
        var table = TemplateManager.GetTemplateData<SecretPassData>();
        if (table?.Find($"{sceneID}") is not { Pass: { } stages } dungeon)
            return;
        s_current = new Node("SecretPass").AddComponent<SecretPassControl>();
        // Ids without a row in the table are dropped, so stage numbers count the rows that were
        // found.
        s_current.StartStages(role, dungeon, [.. stages.Select(table.Find).OfType<SecretPassTpl>()
            .Select(static row => new SecretPassJITData(row))]);
    }

    /// <summary>Ends the control of the current scene, if there is one.</summary>
    public static void DestoryInfo()
    {
        if (s_current != null)
            s_current.End();
        s_current = null;
    }

    /// <summary>Goes on after a cutscene: with the fight or, after the boss's death, with the result.</summary>
    public static void StopCG()
    {
        if (s_current != null)
            s_current.OnCutsceneEnded();
    }

    /// <summary>The destination of auto combat when there is nobody to fight; null in scenes without stages.</summary>
    public static Vector3? GetSecretCurrentPosition() => s_current == null ? null : s_current.FindDestination();

    protected override void OnFrame()
    {
        if (World.Clock.FrameCount % TestIntervalFrames != 0 || Stage is not { } stage)
            return;
        if (_entersDoor && ShapeCollision.CheckPointInCricle(GroundPosition, stage.doorCricle) && stage.Row.moveToPos != default)
        {
            _entersDoor = false;
            _role.mDynamicUnit?.MoveToPosByPos(stage.Row.moveToPos);
        }
        // Having passed the last circle, _cutscene equals the length, and this check keeps the
        // index in range.
        if (_cutscene < stage.cgCricle.Length && ShapeCollision.CheckPointInCricle(GroundPosition, stage.cgCricle[_cutscene]))
            PrepareZoneCutscene(stage);
        // The counter stops at the last waypoint, which stays the destination: with 3 circles it
        // goes 0, 1, 2 and no further.
        if (_waypoint < stage.arrowCricle.Length - 1 && ShapeCollision.CheckPointInCricle(GroundPosition, stage.arrowCricle[_waypoint]))
            _waypoint++;
    }

    private void StartStages(CRoleObject role, SecretPassTpl dungeon, SecretPassJITData[] stages)
    {
        (_role, _dungeon, _stages) = (role, dungeon, stages);
        // The doors must exist before SetRoleState runs below, because it opens and shuts them by
        // index.
        _doors = [.. stages.Select(stage => new SecretDoor(dungeon.EffectPath, stage.effectPos,
            stage.Row.EffectYRot, stage.Row.EffectXScale, stage.Row.MapCollisionId))];
        _needsGuard = GameSceneManager.GetSceneMode() == SceneMode.GuardSecret
            || GameConfigManager.GetStrVal("NeedGuardSecretScene").Split(',').Contains(dungeon.ID);
        if (_needsGuard)
            role.Get<Convoys>().OnLocationReceiveSecret.Add(this, OnGuradSecetLocation);
        role.Changes(ObjPropDefine.PropAction).Add(this, _ => SetRoleState());
        role.Get<SecretScenes>().Ended.Add(this, static _ => TimerManager.Destroy(AutoCombatTimer));
        SetRoleState();
        // Listening covers units that appear later, and the loop covers those already here. It
        // runs over a copy, so changes to the collection meanwhile can't break it.
        ObjectManager.ObjAddOrRemoveChange.Add(this, AddGo);
        foreach (CGameObject unit in ObjectManager.mObjects.Values.ToArray())
            AddGo((unit, true));
        int delay = stages.FirstOrDefault()?.Row.CGDelay ?? 0;
        if (delay > 0)
            SecretScenes.OnLogicRequestDelayMonster(delay);
        // Stealth dungeons don't start with auto combat.
        if (GameSceneManager.GetSceneMode() != SceneMode.SneakOnSecretScene)
            ResumeAutoCombatAfter(delay > 0 ? delay / 1000 : 1);
    }

    private void End()
    {
        // Doors are plain objects that own a unit and an effect in the scene, so destroying the
        // node wouldn't remove them.
        foreach (SecretDoor door in _doors)
            door.End();
        TimerManager.Destroy(AutoCombatTimer);
        TimerManager.Destroy(DeathCutsceneTimer);
        Node.Destroy();
    }

    /// <summary>Opens the doors up to the role's stage, which the server sets, and shuts the later ones.</summary>
    private void SetRoleState()
    {
        // PropAction counts from 1. A value of 2 gives stage 1, which opens door 1 and shuts door
        // 2 and later ones; 0 gives -1 and is ignored.
        int stage = _role.IntOf(ObjPropDefine.PropAction, 0) - 1;
        // A stage equal to the number of stages is let through, as it opens all doors after the
        // last one.
        if (stage == _stage || stage < 0 || stage > _stages.Length)
            return;
        bool isFirst = _stage < 0;
        (_stage, _cutscene, _waypoint, _entersDoor) = (stage, 0, 0, true);
        // Door 0 is left out: it leads into the first stage and is never shut.
        for (int door = 1; door < _doors.Length; door++)
        {
            if (door > stage)
                _doors[door].Shut();
            else
                _doors[door].Open();
        }
        if (Stage is not { } current)
            return;
        // Only the first stage seen can be joined midway; later ones begin at circle 0.
        if (isFirst)
            SkipPassedCircles(current);
        if (current.Row.SecretGuideID.Length > 0)
            TaskTipPanel.ShowTaskTip(current.Row.SecretGuideID, closed: null, auto: true, delay: 0);
    }

    /// <summary>A role that returns in the middle of a stage has already passed some circles.</summary>
    private void SkipPassedCircles(SecretPassJITData stage)
    {
        // Takes the index of the circle nearest to the role, or 0 without circles. The nearest one
        // itself still counts as not passed.
        _waypoint = Nearest(stage.arrowCricle);
        _cutscene = Nearest(stage.cgCricle);

        int Nearest(Cricle2D[] circles) =>
            circles.Length == 0 ? 0 : Array.IndexOf(circles, circles.MinBy(circle => Vector2.Distance(circle.pos, GroundPosition)));
    }

    private Vector3 FindDestination()
    {
        // A known convoy position takes precedence over the waypoints of the stage.
        if (_needsGuard && _convoyPosition != Config.Vector3NULL)
            return _convoyPosition;
        // Without a stage or waypoints, the role's own position keeps it where it is.
        if (Stage is not { arrowCricle: { Length: > 0 } circles })
            return _role.Position;
        Vector2 destination = circles[Math.Min(_waypoint, circles.Length - 1)].pos;
        var position = new Vector3(destination.X, 0, destination.Y);
        return position with { Y = UtilTools.GetGroundHeightAt(position) };
    }

    private void OnGuradSecetLocation(Vector3 position)
    {
        // Takes at most one position a second, so the destination doesn't shift with each message.
        if (World.Clock.RealTime - _convoyUpdateTime <= ConvoyUpdateIntervalSeconds)
            return;
        (_convoyPosition, _convoyUpdateTime) = (position, World.Clock.RealTime);
    }

    /// <summary>Pauses the fight for a cutscene, but doesn't play it.</summary>
    private void PrepareZoneCutscene(SecretPassJITData stage)
    {
        // If the table is missing, the count is null and the comparison false, so nothing is
        // paused.
        if (TemplateManager.GetTemplateData<CGData>()?.GetCGList(stage.Row.CGQue, []).Count > _cutscene)
        {
            StartCGPrepare(stage.Row.CGDelay);
            _hasZoneCutscene = true;
        }
        // Counts up even without a cutscene, or the same circle would be tested again and block
        // the later ones.
        _cutscene++;
    }

    private static void StartCGPrepare(int delay)
    {
        HangUpManager.CloseHangup();
        // Rounds up, so auto combat doesn't resume before the delay is over: 2500 ms gives 3
        // seconds.
        ResumeAutoCombatAfter(Math.Ceiling(delay / 1000.0));
        SecretScenes.OnLogicRequestDelayMonster(delay);
    }

    private static void ResumeAutoCombatAfter(double seconds) =>
        TimerManager.AddDelayTimer(AutoCombatTimer, seconds, static _ => HangUpManager.SetHangUp());

    private void OnCutsceneEnded()
    {
        // The player may end a cutscene early, so the server is told and auto combat resumes now
        // instead of when the timer fires.
        if (_hasZoneCutscene || _hasBossCutscene)
        {
            SecretScenes.OnLogicRequestSkipCG();
            TimerManager.Destroy(AutoCombatTimer);
            HangUpManager.SetHangUp();
        }
        if (_hasDeathCutscene)
            SecretScenes.OnLogicRequestSecretEndNow();
        _hasZoneCutscene = _hasBossCutscene = _hasDeathCutscene = false;
    }

    private void AddGo((CGameObject Object, bool IsAdded) change)
    {
        if (!change.IsAdded || !CNpcObject.bCheckBoss(change.Object) || change.Object.Dead)
            return;
        // While another cutscene is pending, the boss's own is left out, but its music and the
        // listener for its death are still set.
        if (TemplateManager.GetTemplateData<CGData>()?.Find(_dungeon.BossCG) is { } cutscene && !_hasBossCutscene && !_hasZoneCutscene)
        {
            StartCGPrepare(_dungeon.CGDelay);
            _hasBossCutscene = true;
            SequenceControl.StarCG(CGMode.Single, cutscene);
        }
        change.Object.Changes(ObjPropDefine.PropDead).Add(this, BossDeadCallBack);
        SoundControl.PlayMusicBg("Secret_Boss");
    }

    /// <summary>Shows the boss's death in slow motion, then its cutscene.</summary>
    private void BossDeadCallBack(CGameObject boss)
    {
        // The listener hears each change of PropDead, so a change that leaves the boss alive is
        // ignored.
        if (!boss.Dead)
            return;
        HangUpManager.CloseHangup();
        World.Clock.SlowFor(SlowSeconds, SlowScale);
        PlayEffectContorl.AutoZoomInAndZoomOutCamera(0.3f, 0.2f, 0.5f, -18, 0);
        if (TemplateManager.GetTemplateData<CGData>()?.Find(_dungeon.BossDeadCG) is not { } cutscene)
            return;
        // Waits for the length of the slow motion. The flag is set just before playing, so that
        // StopCG then asks for the result.
        TimerManager.AddDelayTimer(DeathCutsceneTimer, SlowSeconds, _ =>
        {
            _hasDeathCutscene = true;
            SequenceControl.StarCG(CGMode.Single, cutscene);
        });
    }
}
