using Orrin.Client.Movement;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Quests.Games;

/// <summary>A picture lies under soot. The player wins by rubbing off a tenth of it, with the pointer or the movement keys.</summary>
[Layout("TaskGamePanel/Eraser")]
public sealed class EraserGame : TaskGame
{
    private const float WinShare = 0.1f;

    private const double FadeSeconds = 1.2;

    /// <summary>How far the keys rub, in units per second.</summary>
    private const float KeySpeed = 900;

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
            _soot.ScratchBy(RoleControl.KeyAxes * KeySpeed * (float)World.Clock.FrameTime);
        float progress = _soot.GetTransparentPercent() / WinShare;
        Need<OpacityGroup>("Glow").Opacity = progress;
        if (progress <= 1 || World.Input.PointerHeld || _isClean)
            return;
        _isClean = true;
        Need<RawImage>("EraserTexture").TweenAlpha(0, FadeSeconds);
        Win();
    }
}
