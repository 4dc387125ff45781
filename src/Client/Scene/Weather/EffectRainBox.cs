/*
 * Lets a box of rain sink and lifts it again once its top is below the manager's limit.
 */
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Weather;

/// <summary>A box of falling drops. It only moves while it is visible.</summary>
public sealed class EffectRainBox : Component
{
    private EffectRainManager _manager = null!;
    private MeshRenderer _drops = null!;

    protected override void OnFirstFrame()
    {
        _manager = Node.Parent!.GetComponent<EffectRainManager>()!;
        // Adds the renderer that the next line fetches.
        _manager.Fill(Node);
        _drops = Node.GetComponent<MeshRenderer>()!;
    }

    protected override void OnFrame()
    {
        if (!_drops.IsSeen)
            return;
        var position = Node.Position;
        position.Y -= _manager.fallingSpeed * (float)World.Clock.FrameTime;
        // With a limit of 0 and an areaHeight of 15, a box at -15.2 continues at 14.8.
        if (_manager.minYPosition > position.Y + _manager.areaHeight)
            position.Y += 2 * _manager.areaHeight;
        Node.Position = position;
    }
}
