using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Engine.Sound;

namespace Orrin.Client.Movement;

/// <summary>
/// The camera that follows the player's role. Each fixed step brings it nearer to the wanted <see cref="Distance"/>, <see cref="Rotation"/>
/// and <see cref="Tilt"/>. This file makes it follow; the other parts of the class are Hand (mouse and touch), Placement (initial
/// position), Fight, CloseUp and Effects (shaking, zoom, sound).
/// </summary>
public partial class FirstPersonCameraControl : Component
{
    private const string FollowTimer = "DelayRotateCamera";
    private const float FollowDelaySeconds = 2;

    /// <summary>How quickly it turns behind a role that walks automatically.</summary>
    private const float AutoWalkRate = 1;

    private const float OffsetRate = 10;
    private const float LookUpRate = 10;

    /// <summary>How much the camera looks up while it zooms in at the lowest tilt.</summary>
    private const float LookUpDegreesPerMetre = 1.5f;

    private const float MinHeightAboveGround = 0.4f;

    /// <summary>Ground heights are also taken beside the camera, since on a slope they may be higher there.</summary>
    private static readonly Vector3[] s_groundSamples = [new(1, 0, 0), new(-1, 0, 0), new(0, 0, 1), new(0, 0, -1)];

    /// <summary>A hill may lift the camera by this many degrees. If that isn't enough, the camera comes nearer instead.</summary>
    private const float MaxLiftAngle = 25;
    private const int BisectionSteps = 6;
    private const float ShortenRate = 6;

    /// <summary>From the target's feet to the focus of the walking view.</summary>
    private static readonly Vector3 s_focus = new(0, 3, 0);

    private CameraTuning _tuning = new();
    private Camera _camera = null!;
    private bool _keepsBehind;
    private bool _isInFlight;

    // The smoothed values, which approach the wanted ones.
    private Vector3 _focusNow;
    private Vector3 _offsetNow;
    private float _distanceNow;
    private float _rotationNow;
    private float _tiltNow;

    /// <summary>The part of the distance that a cliff behind the target leaves free.</summary>
    private float _distanceShare = 1;

    /// <summary>The distance at which it reached the lowest tilt, and the degrees by which it has looked up since.</summary>
    private float? _lowDistance;
    private float _lookUp;

    /// <summary>The scene's initial view: its distance is the length of the first, its direction follows from the second.</summary>
    public Vector3 mOffsetPos;
    public Vector3 mOffsetRot;

    /// <summary>Set by the chat, which covers a part of the screen; in the camera's own axes.</summary>
    public Vector3 CameraOffsetPos;

    /// <summary>Ends a temporary zoom.</summary>
    public bool mbInterruption;

    /// <summary>When false, the camera stays focused on the same point.</summary>
    public bool FollowingTarget = true;

    /// <summary>Written by the guide, but not used.</summary>
    public bool bShowResetCam = true;

    /// <summary>Receives the camera's heading as the y value.</summary>
    public Action<Vector3>? drugRotateAction;

    /// <summary>The wanted distance from the focus.</summary>
    public float Distance;

    /// <summary>The wanted heading in degrees.</summary>
    public float Rotation;

    /// <summary>The wanted angle downwards in degrees.</summary>
    public float Tilt;

    /// <summary>The node that it follows. If it is missing or inactive, the camera finds the player's role or what carries it.</summary>
    public Node? target { get; set; }

    /// <summary>The camera that draws. To hide layers, override its mask.</summary>
    public Camera Lens => _camera;

    /// <summary>
    /// The camera's position and rotation when it follows the role. They are also updated while a cutscene moves the camera.
    /// </summary>
    public (Vector3 Position, Quaternion Rotation) View { get; private set; }

    /// <summary>While the role walks automatically, the camera turns slowly behind it, until the player turns the camera.</summary>
    public bool bEnableRotateFollow
    {
        get;
        set
        {
            field = value;
            TimerManager.Destroy(FollowTimer);
            if (value)
                TimerManager.AddDelayTimer(FollowTimer, FollowDelaySeconds, _ => SetFixedTarget(true, bChangeDis: false));
            else
                SetFixedTarget(false, bChangeDis: false);
        }
    }

    /// <summary>When false, the world isn't drawn.</summary>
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

    /// <summary>Keeps the camera behind the role, as in the leaps after a sprint.</summary>
    /// <param name="bChangeDis">Also uses the distance for leaps.</param>
    public void SetFixedTarget(bool fixTarget, bool bChangeDis) => (_keepsBehind, _isInFlight) = (fixTarget, bChangeDis);

    protected override void OnCreated()
    {
        _camera = Node.GetComponentBelow<Camera>(includeInactive: true) ?? Node.AddComponent<Camera>();
        _defaultListener = Node.GetComponentBelow<AudioListener>(includeInactive: true)
            ?? new Node("Ear", Node).AddComponent<AudioListener>();
        _listener = _defaultListener;
        ViewField = (int)_camera.FieldOfView;
        GameLayer.defualtCullintMask = _camera.BaseMask;
        Instance.Set(this);
    }

    protected override void OnDisabled()
    {
        World.Input.Device.CapturesMouse = false;
        StopFollowing();
    }

    protected override void OnFixedStep()
    {
        FindTarget();
        if (target == null)
        {
            StopFollowing();
            return;
        }
        const float seconds = (float)Clock.StepLength;
        BeginFightView(seconds);
        float rotationBefore = Rotation;
        HandleDrags(seconds);
        Tilt = Math.Clamp(Tilt, _tuning.MinTilt, _tuning.MaxTilt);
        Distance = Math.Clamp(Distance, _tuning.MinDistance, _tuning.MaxDistance);
        TurnToEnemy(rotationBefore, seconds);
        if (_keepsBehind)
            KeepBehind(target);
        FollowSmoothly(target.Position + s_focus + (_focusOffset * _fightBlend), seconds);
        _camera.Subject = target.Position;
        drugRotateAction?.Invoke(new(0, _rotationNow, 0));
        if (SystemSetting.CameraView == EnumView.Fixed && _fightBlend == 0)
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

    private void FollowSmoothly(Vector3 focus, float seconds)
    {
        bool isAutoWalk = bEnableRotateFollow && _keepsBehind;
        if (FollowingTarget)
            _focusNow = Vector3.Lerp(_focusNow, focus, Share(_tuning.FollowRate));
        _rotationNow = LerpAngle(_rotationNow, Rotation, Share(isAutoWalk ? AutoWalkRate : _tuning.RotateRate));
        _distanceNow = float.Lerp(_distanceNow, Distance, Share(_tuning.ScaleRate));
        _tiltNow = LerpAngle(_tiltNow, Tilt, Share(isAutoWalk ? AutoWalkRate : _tuning.TiltRate));
        _offsetNow = Vector3.Lerp(_offsetNow, CameraOffsetPos, Share(OffsetRate));

        float Share(float rate) => Math.Min(rate * seconds, 1);
    }

    /// <summary>Puts the camera at its smoothed position, above the ground, with the current shake.</summary>
    private void UpdateCamera(float seconds)
    {
        var (focus, distance, tilt, rotation) = BlendCloseUp(seconds);
        var orientation = Angles.FromEuler(new(tilt, rotation, 0));
        var position = focus + Vector3.Transform(new Vector3(0, 0, -distance) + _offsetNow, orientation);
        if (GameScene.mainScene is { terrainWalkableData: not null } scene)
            (position, tilt) = AvoidGround(scene, focus, position, tilt, seconds);

        if (Tilt > _tuning.MinTilt)
        {
            (_lowDistance, _lookUp) = (null, 0);
        }
        else
        {
            _lowDistance ??= _distanceNow;
            _lookUp = LerpAngle(_lookUp, (_lowDistance.Value - _distanceNow) * LookUpDegreesPerMetre, LookUpRate * seconds);
        }
        var (positionShake, angleShake) = _shake.Advance(seconds);
        ShakeWindows();
        View = (position + Vector3.Transform(positionShake, orientation),
            Angles.FromEuler(new Vector3(tilt - _lookUp, rotation, 0) + angleShake));
        (Node.Position, Node.Rotation) = View;
    }

    /// <summary>A hill behind the role lifts the camera, which then looks down more. A cliff shortens the distance instead.</summary>
    private (Vector3 Position, float Tilt) AvoidGround(GameScene scene, Vector3 focus, Vector3 position, float tilt, float seconds)
    {
        float share = 1;
        if (KeepAboveGround(position).AddedTilt > MaxLiftAngle)
        {
            (float minShare, float maxShare) = (0, 1);
            for (int i = 0; i < BisectionSteps; i++)
            {
                share = (minShare + maxShare) / 2;
                (minShare, maxShare) = KeepAboveGround(Vector3.Lerp(focus, position, share)).AddedTilt > MaxLiftAngle ? (minShare, share)
                    : (share, maxShare);
            }
        }
        _distanceShare = seconds == 0 ? share : float.Lerp(_distanceShare, share, Math.Min(ShortenRate * seconds, 1));
        var (lifted, addedTilt) = KeepAboveGround(Vector3.Lerp(focus, position, _distanceShare));
        return (lifted, tilt + addedTilt);

        (Vector3 Position, float AddedTilt) KeepAboveGround(Vector3 at)
        {
            float ground = scene.SampleHeight(at, interpolation: true);
            foreach (var offset in s_groundSamples)
                ground = Math.Max(ground, scene.SampleHeight(at + offset, interpolation: true));
            var above = at with { Y = Math.Max(at.Y, ground + MinHeightAboveGround) };
            return (above, Slope(focus, above) - Slope(focus, at));
        }
    }

    /// <summary>The angle upwards from one point to another, in degrees.</summary>
    private static float Slope(Vector3 from, Vector3 to) =>
        MathF.Atan2(to.Y - from.Y, new Vector2(to.X - from.X, to.Z - from.Z).Length()) / Angles.DegreesToRadians;

    /// <summary>Interpolates between two angles in the shorter direction.</summary>
    private static float LerpAngle(float from, float to, float share) => from + MathF.IEEERemainder(to - from, 360) * share;
}
