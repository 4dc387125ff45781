/*
 * Defines tours through scenes, each a scene id and a road. TourStage puts a Stroller and a Viewer
 * on the loader's node: the Stroller walks the node along the road and back, and the Viewer passes
 * the node's position to the loader as its target and places the camera behind it. Once the player
 * steers, the Viewer moves the node itself.
 */
using System.Numerics;
using Orrin.Engine.Input;

namespace Orrin.Client.Scene.Stages;

public sealed class ValleyStage() : TourStage(
    3011, [new(190, 70), new(168, 74), new(142, 78), new(124, 84), new(60, 84), new(46, 78), new(30, 66),
        new(22, 46), new(8, 20), new(-34, -24)]);

public sealed class TownStage() : TourStage(1002, [new(-170, 0), new(0, 0), new(0, 180)]);

public sealed class MountainStage() : TourStage(
    1003, [new(4, -168), new(-24, -142), new(-34, -116), new(-8, -92), new(20, -74), new(14, -46), new(0, -30), new(0, 100)]);

public sealed class BattlefieldStage()
    : TourStage(1020, [new(0, -150), new(0, -30), new(-4, 0), new(-72, 0), new(-76, 50), new(-48, 112), new(-30, 138)]);

public sealed class NightCityStage() : TourStage(1010, [new(0, -136), new(0, 44), new(-2, 58), new(-76, 58), new(-57, 14), new(57, 14)]);

public sealed class GuildHallStage() : TourStage(1030, [new(0, -104), new(0, -20), new(-40, -4), new(-64, -4), new(-74, 4)]);

public sealed class GorgeStage() : TourStage(1040, [new(0, -146), new(0, 60)]);

/// <summary>
/// This stage and the three after it load the same scene and differ just in their roads.
/// </summary>
public sealed class DuelRingStage() : TourStage(1050, [new(-100, 64), new(-100, 112)]);

public sealed class JailStage() : TourStage(1050, [new(-96, -118), new(-92, -92)]);

public sealed class TreasuryStage() : TourStage(1050, [new(100, 76), new(100, 106)]);

public sealed class BeastPitStage() : TourStage(1050, [new(100, -150), new(100, -86)]);

/// <summary>
/// A scene that is streamed around a moving viewer. The viewer follows the road until the player steers. The id of another scene can be
/// typed in.
/// </summary>
public abstract class TourStage(int sceneID, Vector2[] road) : PlaceStage(sceneID, road[0])
{
    private const float Speed = 8;

    protected override void Open()
    {
        // Begin reads the first two points to set place and direction, so a road needs at least
        // two.
        Loader.Node.AddComponent<Stroller>().Begin(road, Speed);
        Loader.Node.AddComponent<Viewer>();
        MakeControls(Loader);
    }

    private static void MakeControls(LoadScene loader)
    {
        var controls = new Controls();
        // Typing only stores the id; the Load button starts the loading.
        controls.AddField(loader.sceneID.ToString(), text => int.TryParse(text, out loader.sceneID));
        controls.AddButton("Load", _ => loader.Load());
        controls.AddButton("Destroy", _ => loader.DestroyScene());
        controls.AddButton("Show everything", _ => loader.ShowAll());
        controls.AddButton("Quality", text => text.Content = $"Quality: {loader.ChangeQuality()}");
        controls.AddButton("Cells", new CellView(loader).ShowNext);
    }

    /// <summary>The scene and the camera follow its node.</summary>
    private sealed class Viewer : Component
    {
        private const float DegreesPerSecond = 70;

        protected override void OnLateFrame()
        {
            var loader = Node.GetComponent<LoadScene>()!;
            // Until the scene is complete, there is neither steering nor a camera to place.
            if (loader.scene is not { loadSceneComplate: true } scene)
                return;
            Steer(scene);
            loader.targetPositon = Node.Position;
            var camera = scene.mainCamera!.Node;
            // The camera is 7 behind the node and looks 6 ahead of it, sinking from 4.4 to 2.2
            // above it: 2.2 over 13 units, or about 10 degrees.
            camera.Position = Node.Position - Node.Forward * 7 + new Vector3(0, 4.4f, 0);
            camera.LookAt(Node.Position + Node.Forward * 6 + new Vector3(0, 2.2f, 0));
        }

        private void Steer(GameScene scene)
        {
            float seconds = (float)World.Clock.FrameTime, turn = World.Input.Read(Axis.Horizontal), move = World.Input.Read(Axis.Vertical);
            if (turn == 0 && move == 0)
                return;
            // The Stroller would go on pulling the node to its road, so the first input turns it
            // off, and nothing here turns it on again.
            Node.GetComponent<Stroller>()!.Enabled = false;
            Node.EulerAngles += new Vector3(0, turn * DegreesPerSecond * seconds, 0);
            var next = Node.Position + Node.Forward * (move * Speed * seconds);
            next.Y = scene.SampleHeight(next, out _, canMoveHeight: 1, interpolation: true);
            // A step onto ground that can't be walked is dropped, but the turn above stays, so the
            // player can turn away from an obstacle.
            if (scene.IsValidForWalk(next, 1, canMoveHeight: 1, modelHeight: 1))
                Node.Position = next;
        }
    }
}
