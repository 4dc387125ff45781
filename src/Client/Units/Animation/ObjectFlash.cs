using Orrin.Engine;

namespace Orrin.Client.Units;

/// <summary>Lets a body light up when it is hit.</summary>
public sealed class ObjectFlash : Component
{
    public void Flash() => Unbuilt.Here();

    /// <summary>Ends the flash at once.</summary>
    public void ResetShineEff() => Unbuilt.Here();
}
