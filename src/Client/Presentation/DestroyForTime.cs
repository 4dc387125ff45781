using Orrin.Engine;

namespace Orrin.Client.Presentation;

/// <summary>Ends an effect after some time.</summary>
public partial class DestroyForTime : Component
{
    /// <summary>Ends it now.</summary>
    public void DestroyEffect() => Unbuilt.Here();
}
