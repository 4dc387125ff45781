using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Combat;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Dungeons;

/// <summary>
/// Leads through the stages of a dungeon: shuts and opens the doors between them, knows where whoever plays by himself goes next, prepares
/// films, and plays those of the boss. It lives as long as the scene.
/// </summary>
public sealed class SecretPassControl : Component
{
    private const string HANGUPMANAGERPASSCONTROL = "HangUpManager_PassControl";
    private const string TimeScaleDelay = nameof(TimeScaleDelay);
    private const double SlowSeconds = 1.2;
    private const double SlowScale = 0.2;
    private const double BetweenEscorts = 1;
    private const int FramesBetweenTests = 3;

    private static SecretPassControl? s_current;

    private CRoleObject _role = null!;
    private SecretPassTpl _top = null!;
    private SecretPassJITData[] _stages = [];
    private SecretDoor[] _doors = [];
    private int _stage = -1;
    private int _film;
    private int _guide;
    private bool _entersDoor;
    private bool _needsGuard;
    private bool _hasZoneFilm;
    private bool _hasBossFilm;
    private bool _hasLastFilm;
    private Vector3 _convoy = Config.Vector3NULL;
    private double _heard;

    private SecretPassJITData? Stage => _stages.ElementAtOrDefault(_stage);

    private Vector2 Place => new(_role.Position.X, _role.Position.Z);

    /// <summary>Begins in a scene that has stages.</summary>
    public static void SetInfo(CRoleObject role, int sceneID)
    {
        DestoryInfo();
        var table = TemplateManager.GetTemplateData<SecretPassData>();
        if (table?.Find($"{sceneID}") is not { Pass: { } stages } top)
            return;
        s_current = new Node("SecretPass").AddComponent<SecretPassControl>();
        s_current.Begin(role, top, [.. stages.Select(table.Find).OfType<SecretPassTpl>().Select(static row => new SecretPassJITData(row))]);
    }

    /// <summary>The scene ends.</summary>
    public static void DestoryInfo()
    {
        if (s_current != null)
            s_current.End();
        s_current = null;
    }

    /// <summary>A film has ended: the fight goes on.</summary>
    public static void StopCG()
    {
        if (s_current != null)
            s_current.OnFilmEnded();
    }

    /// <summary>Where whoever plays by himself goes when there is nobody to fight; null where no stages lead him.</summary>
    public static Vector3? GetSecretCurrentPosition() => s_current == null ? null : s_current.FindGoal();

    protected override void OnFrame()
    {
        if (World.Clock.FrameCount % FramesBetweenTests != 0 || Stage is not { } stage)
            return;
        if (_entersDoor && stage.doorCricle.Contains(Place) && stage.Row.moveToPos != default)
        {
            _entersDoor = false;
            _role.mDynamicUnit?.MoveToPosByPos(stage.Row.moveToPos);
        }
        if (_film < stage.cgCricle.Length && stage.cgCricle[_film].Contains(Place))
            PrepareZoneFilm(stage);
        if (_guide < stage.arrowCricle.Length - 1 && stage.arrowCricle[_guide].Contains(Place))
            _guide++;
    }

    private void Begin(CRoleObject role, SecretPassTpl top, SecretPassJITData[] stages)
    {
        (_role, _top, _stages) = (role, top, stages);
        _doors = [.. stages.Select(stage => new SecretDoor(top.EffectPath, stage.effectPos,
            stage.Row.EffectYRot, stage.Row.EffectXScale, stage.Row.MapCollisionId))];
        _needsGuard = GameSceneManager.GetSceneMode() == SceneMode.GuardSecret
            || GameConfigManager.GetStrVal("NeedGuardSecretScene").Split(',').Contains(top.ID);
        if (_needsGuard)
            role.Get<Convoys>().OnLocationReceiveSecret.Add(this, OnGuradSecetLocation);
        role.Changes(ObjPropDefine.PropAction).Add(this, _ => SetRoleState());
        role.Get<SecretScenes>().Ended.Add(this, static _ => TimerManager.Destroy(HANGUPMANAGERPASSCONTROL));
        SetRoleState();
        ObjectManager.ObjAddOrRemoveChange.Add(this, AddGo);
        foreach (CGameObject one in ObjectManager.mObjects.Values.ToArray())
            AddGo((one, true));
        int delay = stages.FirstOrDefault()?.Row.CGDelay ?? 0;
        if (delay > 0)
            SecretScenes.OnLogicRequestDelayMonster(delay);
        // Whoever is to creep past the guards doesn't begin with a fight.
        if (GameSceneManager.GetSceneMode() != SceneMode.SneakOnSecretScene)
            PlayOnAfter(delay > 0 ? delay / 1000 : 1);
    }

    private void End()
    {
        foreach (SecretDoor door in _doors)
            door.End();
        TimerManager.Destroy(HANGUPMANAGERPASSCONTROL);
        TimerManager.Destroy(TimeScaleDelay);
        Node.Destroy();
    }

    /// <summary>The server has moved the role on: the door before this stage falls, and the one behind it still stands.</summary>
    private void SetRoleState()
    {
        int stage = _role.IntOf(ObjPropDefine.PropAction, 0) - 1;
        if (stage == _stage || stage < 0 || stage > _stages.Length)
            return;
        bool isFirst = _stage < 0;
        (_stage, _film, _guide, _entersDoor) = (stage, 0, 0, true);
        for (int door = 1; door < _doors.Length; door++)
        {
            if (door > stage)
                _doors[door].Shut();
            else
                _doors[door].Open();
        }
        if (Stage is not { } now)
            return;
        if (isFirst)
            ResumeWhereTheRoleStands(now);
        if (now.Row.SecretGuideID.Length > 0)
            TaskTipPanel.ShowTaskTip(now.Row.SecretGuideID, closed: null, auto: true, delay: 0);
    }

    /// <summary>Whoever comes back in the middle has passed some circles.</summary>
    private void ResumeWhereTheRoleStands(SecretPassJITData stage)
    {
        _guide = Nearest(stage.arrowCricle);
        _film = Nearest(stage.cgCricle);

        int Nearest(Cricle2D[] circles) =>
            circles.Length == 0 ? 0 : Array.IndexOf(circles, circles.MinBy(circle => Vector2.Distance(circle.pos, Place)));
    }

    private Vector3 FindGoal()
    {
        if (_needsGuard && _convoy != Config.Vector3NULL)
            return _convoy;
        if (Stage is not { arrowCricle: { Length: > 0 } circles })
            return _role.Position;
        Vector2 goal = circles[Math.Min(_guide, circles.Length - 1)].pos;
        var place = new Vector3(goal.X, 0, goal.Y);
        return place with { Y = UtilTools.GetGroundHeightAt(place) };
    }

    private void OnGuradSecetLocation(Vector3 place)
    {
        if (World.Clock.RealTime - _heard <= BetweenEscorts)
            return;
        (_convoy, _heard) = (place, World.Clock.RealTime);
    }

    /// <summary>The server begins the film; until then nobody fights.</summary>
    private void PrepareZoneFilm(SecretPassJITData stage)
    {
        if (TemplateManager.GetTemplateData<CGData>()?.GetCGList(stage.Row.CGQue, []).Count > _film)
        {
            StartCGPrepare(stage.Row.CGDelay);
            _hasZoneFilm = true;
        }
        _film++;
    }

    private static void StartCGPrepare(int delay)
    {
        HangUpManager.CloseHangup();
        PlayOnAfter(Math.Ceiling(delay / 1000.0));
        SecretScenes.OnLogicRequestDelayMonster(delay);
    }

    private static void PlayOnAfter(double seconds) =>
        TimerManager.AddDelayTimer(HANGUPMANAGERPASSCONTROL, seconds, static _ => HangUpManager.SetHangUp());

    private void OnFilmEnded()
    {
        if (_hasZoneFilm || _hasBossFilm)
        {
            SecretScenes.OnLogicRequestSkipCG();
            TimerManager.Destroy(HANGUPMANAGERPASSCONTROL);
            HangUpManager.SetHangUp();
        }
        if (_hasLastFilm)
            SecretScenes.OnLogicRequestSecretEndNow();
        _hasZoneFilm = _hasBossFilm = _hasLastFilm = false;
    }

    private void AddGo((CGameObject Object, bool IsThere) news)
    {
        if (!news.IsThere || !CNpcObject.bCheckBoss(news.Object) || news.Object.Dead)
            return;
        if (TemplateManager.GetTemplateData<CGData>()?.Find(_top.BossCG) is { } film && !_hasBossFilm && !_hasZoneFilm)
        {
            StartCGPrepare(_top.CGDelay);
            _hasBossFilm = true;
            SequenceControl.StarCG(CGMode.Single, film);
        }
        news.Object.Changes(ObjPropDefine.PropDead).Add(this, BossDeadCallBack);
        SoundControl.PlayMusicBg("Secret_Boss");
    }

    /// <summary>His last moment goes slowly, and ends with the scene at the latest.</summary>
    private void BossDeadCallBack(CGameObject boss)
    {
        if (!boss.Dead)
            return;
        HangUpManager.CloseHangup();
        World.Clock.SlowFor(SlowSeconds, SlowScale);
        PlayEffectContorl.AutoZoomInAndZoomOutCamera(0.3f, 0.2f, 0.5f, -18, 0);
        if (TemplateManager.GetTemplateData<CGData>()?.Find(_top.BossDeadCG) is not { } film)
            return;
        TimerManager.AddDelayTimer(TimeScaleDelay, SlowSeconds, _ =>
        {
            _hasLastFilm = true;
            SequenceControl.StarCG(CGMode.Single, film);
        });
    }
}
