using Orrin.Engine;

namespace Orrin.Desktop;

/// <summary>Hears that the player wants to leave.</summary>
internal sealed class ExitSign : Component
{
    public Action? Asked { get; set; }

    protected override void OnQuitting() => Asked?.Invoke();
}
