using Orrin.Client.Movement;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Quests.Games;

/// <summary>
/// Something lies under the soot. Whoever rubs a tenth of it away, with the finger or the keys that he walks with, has seen enough.
/// </summary>
[Layout("TaskGamePanel/Eraser")]
public sealed class EraserGame : TaskGame
{
    private const float Enough = 0.1f;

    private const double Clearing = 1.2;

    /// <summary>How far the keys rub in a second.</summary>
    private const float Pace = 900;

    private UIEraserTexture _soot = null!;
    private bool _isClean;

    protected override void OnOpen(params object?[] args)
    {
        _soot = Need<UIEraserTexture>("EraserTexture");
        _soot.Init();
    }

    protected override void OnFrame()
    {
        if (!_isClean)
            _soot.Rub(RoleControl.KeyAxes * Pace * (float)World.Clock.FrameTime);
        float part = _soot.GetTransparentPercent() / Enough;
        Need<OpacityGroup>("Glow").Opacity = part;
        if (part <= 1 || World.Input.PointerHeld || _isClean)
            return;
        _isClean = true;
        Need<RawImage>("EraserTexture").TweenAlpha(0, Clearing);
        Win();
    }
}
