using System.Numerics;
namespace Orrin.Client.Scene.Stages;

/// <summary>Willow Ford in the morning sun.</summary>
public sealed class DawnStage() : PlaceStage(3011, new(90, 84))
{
    protected override void Open() => Look(new(52, 6.5f, 69), new(130, 14, 88), view: 58);
}

/// <summary>The western gate of Herongate, seen on the way from the valley.</summary>
public sealed class TownGateStage() : PlaceStage(1002, new(-140, 0))
{
    protected override void Open()
    {
        Look(new(-151, 1.8f, -4.5f), new(-118, 7.4f, 3), view: 48);
        AddNpc("guard", -126, -4.2f, 270);
        AddNpc("guard", -126, 4.2f, 270);
        AddNpc("ox", -133, 6, 250);
        AddNpc("farmer", -135, 4.6f, 200);
        AddRunner(4, "11", 3, new(-143, -1), new(-100, -1));
        AddRunner(1, "22", 2, new(-130, -2.6f), new(-170, -2.6f));
    }
}

/// <summary>The court of the temple on the mountain.</summary>
public sealed class TempleStage() : PlaceStage(1003, new(0, 100))
{
    protected override void Open()
    {
        Look(new(5.5f, 2, 93), new(-3, 7, 130));
        AddNpc("monk", 2.5f, 106, 250);
        AddNpc("monk", -3, 116, 170);
        AddNpc("lady", -1.6f, 101.2f, 25);
        AddNpc("crane", 8, 107, 220);
    }
}

/// <summary>A rider who crosses the stone bridge of Willow Ford.</summary>
public sealed class BridgeStage() : PlaceStage(3011, new(76, 84))
{
    protected override void Open()
    {
        Look(new(86, 4.6f, 79.5f), new(76, 7.9f, 85), view: 38);
        AddRunner(4, "11", 3, new(70, 84), new(100, 84), new(56, 84));
    }
}

/// <summary>A player under the roof of the covered bridge, seen from behind and above.</summary>
public sealed class CoveredBridgeStage() : PlaceStage(1003, new(0, 0))
{
    protected override void Open()
    {
        var walker = AddPlayer(1, "31", new(0, 4)).mVisualTrans!;
        walker.Position = walker.Position with { Y = Scene.SampleHeight(walker.Position, out _, canMoveHeight: 30, interpolation: true) };
        var camera = Scene.mainCamera!;
        camera.FieldOfView = 50;
        camera.Subject = walker.Position;
        camera.Node.Position = walker.Position + new Vector3(-1, 7.2f, -9);
        camera.Node.LookAt(walker.Position + new Vector3(0, 2.4f, 0));
    }
}

/// <summary>A player who runs through high grass, which is trodden down for a moment.</summary>
public sealed class TroddenGrassStage() : PlaceStage(3011, new(160, 100))
{
    protected override void Open()
    {
        Look(new(163, 3.4f, 92), new(158, 0.4f, 101), view: 42);
        AddRunner(1, "11", 4, new(155, 99), new(163, 99));
    }
}
