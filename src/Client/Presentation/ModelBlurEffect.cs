using Orrin.Engine;

namespace Orrin.Client.Presentation;

/// <summary>Leaves pictures of a body behind it where it moves fast.</summary>
public partial class ModelBlurEffect : Component
{
    protected override void OnCreated() => Unbuilt.Here();
}
