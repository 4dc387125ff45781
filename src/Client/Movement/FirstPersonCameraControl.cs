using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Engine.Sound;

namespace Orrin.Client.Movement;

/// <summary>
/// The camera that follows the player's role. It swings towards what is wanted in each fixed step. This file holds how it follows; the
/// player's hand is in FirstPersonCameraControl.Hand.cs, where it begins in FirstPersonCameraControl.Placement.cs, its view of a fight in
/// FirstPersonCameraControl.Fight.cs, whom it shows for a moment in FirstPersonCameraControl.Moment.cs, and what shakes it in
/// FirstPersonCameraControl.Effects.cs.
/// </summary>
public partial class FirstPersonCameraControl : Component
{
    private const string FollowTimer = "DelayRotateCamera";
    private const float FollowDelay = 2;

    /// <summary>How quickly it turns after a role that walks by itself.</summary>
    private const float WalkRate = 1;

    private const float OffsetRate = 10;
    private const float RaiseRate = 10;

    /// <summary>Degrees by which it looks up for each unit that it has come nearer at the lowest tilt.</summary>
    private const float RaiseAngle = 1.5f;

    /// <summary>It never sinks into the ground.</summary>
    private const float Clearance = 0.4f;

    /// <summary>On a slope the ground that is seen may lie higher than where one walks.</summary>
    private static readonly Vector3[] s_beside = [new(1, 0, 0), new(-1, 0, 0), new(0, 0, 1), new(0, 0, -1)];

    /// <summary>
    /// Degrees by which a hill may tilt it, how often it halves the way to find out where that is, and how quickly it comes nearer.
    /// </summary>
    private const float Steepest = 25;
    private const int Guesses = 6;
    private const float NearerRate = 6;

    /// <summary>It looks over the head of whom it follows.</summary>
    private static readonly Vector3 s_focus = new(0, 3, 0);

    private CameraTuning _tuning = new();
    private Camera _camera = null!;
    private bool _keepsBehind;
    private bool _isInFlight;

    // Where it is, on the way to what is wanted.
    private Vector3 _focusNow;
    private Vector3 _offsetNow;
    private float _distanceNow;
    private float _rotationNow;
    private float _tiltNow;

    /// <summary>How much of its distance a cliff leaves it.</summary>
    private float _nearer = 1;

    /// <summary>How far away it was when it reached its lowest tilt, and how much it looks up since.</summary>
    private float? _lowDistance;
    private float _raise;

    /// <summary>Added by the scene to the place of its target, and to its angles, where it begins.</summary>
    public Vector3 mOffsetPos;
    public Vector3 mOffsetRot;

    /// <summary>Moved by windows that take part of the screen, in the camera's own directions.</summary>
    public Vector3 CameraOffsetPos;

    /// <summary>Ends what changes the angle of view for a moment.</summary>
    public bool mbInterruption;

    /// <summary>Off, it stays where it is and only turns.</summary>
    public bool FollowingTarget = true;

    /// <summary>Written by the main window when it hides.</summary>
    public bool bShowResetCam = true;

    /// <summary>Told the camera's angles in every step, for the small map.</summary>
    public Action<Vector3>? drugRotateAction;

    /// <summary>How far away it is wanted.</summary>
    public float Distance;

    /// <summary>From where it shall look, in degrees.</summary>
    public float Rotation;

    /// <summary>Downwards, in degrees.</summary>
    public float Tilt;

    /// <summary>Whom it follows; the player's own role when it is null.</summary>
    public Node? target { get; set; }

    /// <summary>What draws the picture. Whoever leaves something out of it overrides its mask.</summary>
    public Camera Lens => _camera;

    /// <summary>From where it shows the role, also while a film has the camera.</summary>
    public (Vector3 Place, Quaternion Turn) View { get; private set; }

    /// <summary>Turns slowly behind the role while it walks by itself, until the player turns the camera.</summary>
    public bool bEnableRotateFollow
    {
        get;
        set
        {
            field = value;
            TimerManager.Destroy(FollowTimer);
            if (value)
                TimerManager.AddDelayTimer(FollowTimer, FollowDelay, _ => SetFixedTarget(true, bChangeDis: false));
            else
                SetFixedTarget(false, bChangeDis: false);
        }
    }

    /// <summary>Off, the world isn't drawn.</summary>
    public bool CameraRender
    {
        get => _camera.Mask != GameLayer.Mask_Nothing;
        set
        {
            if (value)
                _camera.EndOverride(this);
            else
                _camera.Override(this, MaskRule.Nothing);
        }
    }

    /// <summary>Keeps behind the role, as in a leap.</summary>
    /// <param name="bChangeDis">At the distance for leaps.</param>
    public void SetFixedTarget(bool fixTarget, bool bChangeDis) => (_keepsBehind, _isInFlight) = (fixTarget, bChangeDis);

    protected override void OnCreated()
    {
        _camera = Node.GetComponentBelow<Camera>(includeInactive: true) ?? Node.AddComponent<Camera>();
        _ownEar = Node.GetComponentBelow<AudioListener>(includeInactive: true) ?? new Node("Ear", Node).AddComponent<AudioListener>();
        _ear = _ownEar;
        ViewField = (int)_camera.FieldOfView;
        GameLayer.defualtCullintMask = _camera.BaseMask;
        Instance.Set(this);
    }

    protected override void OnDisabled()
    {
        World.Input.Device.HoldsMouse = false;
        LetGo();
    }

    protected override void OnFixedStep()
    {
        FindTarget();
        if (target == null)
        {
            LetGo();
            return;
        }
        const float seconds = (float)Clock.StepLength;
        BeginFightView(seconds);
        float turn = Rotation;
        TakeHand(seconds);
        Tilt = Math.Clamp(Tilt, _tuning.MinTilt, _tuning.MaxTilt);
        Distance = Math.Clamp(Distance, _tuning.MinDistance, _tuning.MaxDistance);
        TurnToEnemy(turn, seconds);
        if (_keepsBehind)
            KeepBehind(target);
        Swing(target.Position + s_focus + (_between * _closeness), seconds);
        _camera.Subject = target.Position;
        drugRotateAction?.Invoke(new(0, _rotationNow, 0));
        if (SystemSetting.CameraView == EnumView.Fixed && _closeness == 0)
            (Distance, Tilt) = _tuning.Fixed;
        UpdateCamera(seconds);
        EndFightView();
    }

    private void FindTarget()
    {
        if (target != null && target.Active || ObjectManager.mRole is not { } role)
            return;
        target = role.linkParent?.mVisualTrans.OrNull();
        if (target != null || role.mVisualTrans == null)
            return;
        target = role.mVisualTrans;
        InitCamera();
    }

    private void KeepBehind(Node leader)
    {
        var (stand, flight) = SystemSetting.CameraView == EnumView.Fixed
            ? (_tuning.Fixed, _tuning.FixedFlight)
            : (_tuning.Free, _tuning.FreeFlight);
        Tilt = bEnableRotateFollow ? stand.Tilt : flight.Tilt;
        if (_isInFlight)
            Distance = flight.Distance;
        Rotation = leader.EulerAngles.Y;
    }

    private void Swing(Vector3 focus, float seconds)
    {
        bool isSlow = bEnableRotateFollow && _keepsBehind;
        if (FollowingTarget)
            _focusNow = Vector3.Lerp(_focusNow, focus, Share(_tuning.FollowRate));
        _rotationNow = LerpAngle(_rotationNow, Rotation, Share(isSlow ? WalkRate : _tuning.RotateRate));
        _distanceNow = float.Lerp(_distanceNow, Distance, Share(_tuning.ScaleRate));
        _tiltNow = LerpAngle(_tiltNow, Tilt, Share(isSlow ? WalkRate : _tuning.TiltRate));
        _offsetNow = Vector3.Lerp(_offsetNow, CameraOffsetPos, Share(OffsetRate));

        float Share(float rate) => Math.Min(rate * seconds, 1);
    }

    /// <summary>Puts the camera where its swing has brought it.</summary>
    private void UpdateCamera(float seconds)
    {
        var (focus, distance, tilt, rotation) = Blend(seconds);
        var turn = Angles.FromEuler(new(tilt, rotation, 0));
        var place = focus + Vector3.Transform(new Vector3(0, 0, -distance) + _offsetNow, turn);
        if (GameScene.mainScene is { terrainWalkableData: not null } scene)
            (place, tilt) = StayAbove(scene, focus, place, tilt, seconds);

        if (Tilt > _tuning.MinTilt)
        {
            (_lowDistance, _raise) = (null, 0);
        }
        else
        {
            _lowDistance ??= _distanceNow;
            _raise = LerpAngle(_raise, (_lowDistance.Value - _distanceNow) * RaiseAngle, RaiseRate * seconds);
        }
        var (shift, shake) = _shake.Advance(seconds);
        ShakeWindows();
        View = (place + Vector3.Transform(shift, turn), Angles.FromEuler(new Vector3(tilt - _raise, rotation, 0) + shake));
        (Node.Position, Node.Rotation) = View;
    }

    /// <summary>
    /// A hill behind the role lifts the camera, which then looks down all the more. Before a cliff it comes nearer instead.
    /// </summary>
    private (Vector3 Place, float Tilt) StayAbove(GameScene scene, Vector3 focus, Vector3 place, float tilt, float seconds)
    {
        float share = 1;
        if (Lift(place).More > Steepest)
        {
            (float near, float far) = (0, 1);
            for (int i = 0; i < Guesses; i++)
            {
                share = (near + far) / 2;
                (near, far) = Lift(Vector3.Lerp(focus, place, share)).More > Steepest ? (near, share) : (share, far);
            }
        }
        _nearer = seconds == 0 ? share : float.Lerp(_nearer, share, Math.Min(NearerRate * seconds, 1));
        var (lifted, more) = Lift(Vector3.Lerp(focus, place, _nearer));
        return (lifted, tilt + more);

        (Vector3 Place, float More) Lift(Vector3 at)
        {
            float ground = scene.SampleHeight(at, interpolation: true);
            foreach (var beside in s_beside)
                ground = Math.Max(ground, scene.SampleHeight(at + beside, interpolation: true));
            var above = at with { Y = Math.Max(at.Y, ground + Clearance) };
            return (above, Slope(focus, above) - Slope(focus, at));
        }
    }

    /// <summary>In degrees, upwards.</summary>
    private static float Slope(Vector3 from, Vector3 to) =>
        MathF.Atan2(to.Y - from.Y, new Vector2(to.X - from.X, to.Z - from.Z).Length()) / Angles.DegreesToRadians;

    /// <summary>Along the shorter way.</summary>
    private static float LerpAngle(float from, float to, float share) => from + MathF.IEEERemainder(to - from, 360) * share;
}
