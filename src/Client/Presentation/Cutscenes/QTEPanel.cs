using System.Numerics;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Presentation;

/// <summary>
/// A quick-time event that pauses a cutscene. It starts at the first press, or by itself after a while. From then on the bar rises, and
/// each press pushes it back. After some seconds presses no longer help, and when the bar is full the cutscene continues.
/// </summary>
public sealed class QTEPanel : PanelLogic
{
    private const string Hero = "Player_CG";
    private const string Foe = "M4300002";
    private const string HeroAction = "Yinji2_CG";
    private const string FoeAction = "Yinji3_CG";

    private const float AutoStartSeconds = 10;
    private const float PushPerPress = 0.05f;
    private const float PressableSeconds = 6;
    private const float FullBar = 0.95f;
    private const float BarJitter = 0.005f;

    /// <summary>The rate at which the bar approaches its target: in a second it covers 95% of the way.</summary>
    private const float BarSpeed = 3;
    private const float ShakeDegrees = 0.25f;

    /// <summary>How fast the bar rises, by the seconds since it started.</summary>
    private static readonly (float Until, float Rise)[] s_rise =
        [(2, 0.2f), (4, 0.5f), (6, 0.2f), (6.5f, 0.5f), (7, 0.6f), (7.5f, 0.7f), (float.PositiveInfinity, 0.8f)];

    private bool _isRunning;
    private float _target;
    private float _runningSeconds;
    private float _openSeconds;

    /// <summary>The value of the bar without its jitter.</summary>
    private float _shown;
    private bool _isInCutscene;
    private Node? _camera;
    private Quaternion _cameraRotation;

    protected override void OnInit()
    {
        BindButton("Button", Press, ButtonAniType.shake);
        BindKey(GameKey.Find("Strike")!, Need<Button>("Button"));
        Need("Button/Icon").TweenScale(0.8f, 0.5).Loop(backAndForth: true);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        (_isRunning, _runningSeconds, _openSeconds, _isInCutscene) = (false, 0, 0, SequenceControl.isTotlePlaying);
        _shown = _target = 0.5f;
        SequenceControl.Pause();
        Act(Hero, HeroAction);
        Act(Foe, FoeAction);
        FindCamera();
    }

    /// <summary>The cutscene must also continue if something else has closed the window.</summary>
    protected override void OnClose(bool forceClose)
    {
        if (_camera != null)
            _camera.LocalRotation = _cameraRotation;
        _camera = null;
        SequenceControl.Play();
    }

    protected override Button? FindEnterButton() => Need<Button>("Button");

    protected override void OnFrame()
    {
        base.OnFrame();
        if (_shown > FullBar || (_isInCutscene && !SequenceControl.isTotlePlaying))
        {
            HideSelf();
            return;
        }

        float seconds = (float)World.Clock.FrameTime;
        _isRunning |= (_openSeconds += seconds) > AutoStartSeconds;
        if (_isRunning)
        {
            _runningSeconds += seconds;
            _target = Math.Min(1, _target + (RiseAt(_runningSeconds) * seconds));
        }

        _shown = float.Lerp(_shown, _target, 1 - MathF.Exp(-BarSpeed * seconds));
        Need<Slider>("QTESlider").SetSilently(_shown + Jitter(BarJitter));
        if (_camera != null)
            _camera.LocalRotation = _cameraRotation
                * Angles.FromEuler(new(Jitter(ShakeDegrees), Jitter(ShakeDegrees), Jitter(ShakeDegrees)));
    }

    private static float RiseAt(float time) => Array.Find(s_rise, step => time < step.Until).Rise;

    private static float Jitter(float max) => max * ((2 * Random.Shared.NextSingle()) - 1);

    private static void Act(string actor, string action) =>
        SequenceControl.Sequence.OrNull()?.FindBelow(actor).OrNull()?.GetComponent<CutsceneActor>().OrNull()?.Act(action, speed: 0);

    private void Press()
    {
        _isRunning = true;
        if (_runningSeconds < PressableSeconds)
            _target = Math.Max(0, _target - PushPerPress);
        Act(Hero, HeroAction);
    }

    /// <summary>
    /// Finds the camera, which shakes around its current local rotation. Cutscenes in the game don't change that rotation, since they move
    /// the camera's parent.
    /// </summary>
    private void FindCamera()
    {
        if (_camera != null)
            return;
        _camera = World.FindByTag("MainCamera");
        if (_camera != null)
            _cameraRotation = _camera.LocalRotation;
    }
}
