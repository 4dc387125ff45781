using Orrin.Engine;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Shows pictures one after the other on the image of its node, from the moment the node appears.</summary>
public partial class FrameMovie : Component
{
    public List<Material> m_materials { get; set; } = [];

    protected override void OnEnabled() => Unbuilt.Here();
}
