using Orrin.Engine;

namespace Orrin.Desktop;

/// <summary>Calls back when the player quits the game.</summary>
internal sealed class QuitListener : Component
{
    public Action? Quitting { get; set; }

    protected override void OnQuitting() => Quitting?.Invoke();
}
