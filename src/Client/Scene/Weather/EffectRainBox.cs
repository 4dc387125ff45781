using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Weather;

/// <summary>A box full of falling drops. It only falls while somebody sees it.</summary>
public sealed class EffectRainBox : Component
{
    private EffectRainManager _manager = null!;
    private MeshRenderer _drops = null!;

    protected override void OnFirstFrame()
    {
        _manager = Node.Parent!.GetComponent<EffectRainManager>()!;
        _manager.Fill(Node);
        _drops = Node.GetComponent<MeshRenderer>()!;
    }

    protected override void OnFrame()
    {
        if (!_drops.IsSeen)
            return;
        var place = Node.Position;
        place.Y -= _manager.fallingSpeed * (float)World.Clock.FrameTime;
        if (_manager.minYPosition > place.Y + _manager.areaHeight)
            place.Y += 2 * _manager.areaHeight;
        Node.Position = place;
    }
}
