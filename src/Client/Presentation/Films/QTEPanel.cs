using System.Numerics;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Presentation;

/// <summary>
/// A trial of strength in the middle of a film, which waits for it. The first press begins it, or a while without any: from then on the bar
/// rises, and each further press pushes it back. After some seconds nothing helps any more, and when the bar is full the film goes on.
/// </summary>
public sealed class QTEPanel : PanelLogic
{
    private const string Hero = "Player_CG";
    private const string Foe = "M4300002";
    private const string HeroPushes = "Yinji2_CG";
    private const string FoePushes = "Yinji3_CG";

    /// <summary>After so many seconds it begins without a press.</summary>
    private const float Patience = 10;
    private const float Push = 0.05f;
    private const float PushesHelpUntil = 6;
    private const float Full = 0.95f;
    private const float Trembling = 0.005f;

    /// <summary>How much of the way to its aim the bar goes in a second at first.</summary>
    private const float BarPace = 3;
    private const float ShakeDegrees = 0.25f;

    /// <summary>How fast the bar rises, by the seconds since the first press.</summary>
    private static readonly (float Until, float Rise)[] s_rise =
        [(2, 0.2f), (4, 0.5f), (6, 0.2f), (6.5f, 0.5f), (7, 0.6f), (7.5f, 0.7f), (float.PositiveInfinity, 0.8f)];

    private bool _start;
    private float _target;
    private float _timerCount;
    private float _waited;

    /// <summary>Where the bar is on its way to the target, without its trembling.</summary>
    private float _shown;
    private bool _isInFilm;
    private Node? _eye;
    private Quaternion _eyeTurn;

    protected override void OnInit()
    {
        BindButton("Button", Press, ButtonAniType.shake);
        BindKey(GameKey.Named("Strike")!, Need<Button>("Button"));
        Need("Button/Icon").TweenScale(0.8f, 0.5).Loop(backAndForth: true);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        (_start, _timerCount, _waited, _isInFilm) = (false, 0, 0, SequenceControl.isTotlePlaying);
        _shown = _target = 0.5f;
        SequenceControl.Pause();
        Act(Hero, HeroPushes);
        Act(Foe, FoePushes);
        TakeEye();
    }

    /// <summary>However it ends, the film goes on.</summary>
    protected override void OnClose(bool forceClose)
    {
        if (_eye != null)
            _eye.LocalRotation = _eyeTurn;
        _eye = null;
        SequenceControl.Play();
    }

    protected override Button? FindEnterButton() => Need<Button>("Button");

    protected override void OnFrame()
    {
        base.OnFrame();
        if (_shown > Full || (_isInFilm && !SequenceControl.isTotlePlaying))
        {
            HideSelf();
            return;
        }

        float seconds = (float)World.Clock.FrameTime;
        _start |= (_waited += seconds) > Patience;
        if (_start)
        {
            _timerCount += seconds;
            _target = Math.Min(1, _target + (RiseAt(_timerCount) * seconds));
        }

        _shown = float.Lerp(_shown, _target, 1 - MathF.Exp(-BarPace * seconds));
        Need<Slider>("QTESlider").SetSilently(_shown + Either(Trembling));
        if (_eye != null)
            _eye.LocalRotation = _eyeTurn * Angles.FromEuler(new(Either(ShakeDegrees), Either(ShakeDegrees), Either(ShakeDegrees)));
    }

    private static float RiseAt(float time) => Array.Find(s_rise, step => time < step.Until).Rise;

    private static float Either(float most) => most * ((2 * Random.Shared.NextSingle()) - 1);

    private static void Act(string actor, string action) =>
        SequenceControl.Sequence.OrNull()?.FindBelow(actor).OrNull()?.GetComponent<FilmActor>().OrNull()?.Act(action, speed: 0);

    private void Press()
    {
        _start = true;
        if (_timerCount < PushesHelpUntil)
            _target = Math.Max(0, _target - Push);
        Act(Hero, HeroPushes);
    }

    /// <summary>The picture trembles. Where the camera hangs in a rig, the film moves only that.</summary>
    private void TakeEye()
    {
        if (_eye != null)
            return;
        _eye = World.FindByTag("MainCamera");
        if (_eye != null)
            _eyeTurn = _eye.LocalRotation;
    }
}
