using Orrin.Engine;

namespace Orrin.Desktop;

/// <summary>Calls back when the game is about to end.</summary>
internal sealed class QuitListener : Component
{
    public Action? Quitting { get; set; }

    protected override void OnQuitting() => Quitting?.Invoke();
}
