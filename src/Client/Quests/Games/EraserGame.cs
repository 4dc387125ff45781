namespace Orrin.Client.Quests.Games;

/// <summary>Something lies under the soot. Whoever rubs a tenth of it away has seen enough.</summary>
[Layout("TaskGamePanel/Eraser")]
public sealed class EraserGame : TaskGame
{
    private const float Enough = 0.1f;

    private UIEraserTexture _soot = null!;

    protected override void OnOpen(params object?[] args)
    {
        _soot = Need<UIEraserTexture>("EraserTexture");
        _soot.Init();
    }

    protected override void OnFrame()
    {
        float part = _soot.GetTransparentPercent() / Enough;
        Need<OpacityGroup>("Glow").Opacity = part;
        if (part > 1 && !World.Input.PointerHeld)
            Win();
    }
}
