using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Shows a still of the screen on the first mesh below its node, for transition effects.</summary>
public sealed class ConversionEvent : Component
{
    public void OnConversionStart() => StartRoutine(Capture());

    private IEnumerator<Wait?> Capture()
    {
        yield return Wait.EndOfFrame;
        if (Node.GetComponentBelow<MeshRenderer>(includeInactive: true)?.Material.OrNull() is { } material)
            material.MainTexture = Pictures.CaptureScreen();
    }
}
