namespace Orrin.Client.Scene.Stages;

/// <summary>The lake of the valley in the first light.</summary>
public sealed class DawnStage() : PlaceStage(3011, new(100, 84))
{
    protected override void Open() => Look(new(140, 9, 104), new(76, 6, 78));
}

/// <summary>The western gate of Herongate, as travellers from the valley see it.</summary>
public sealed class TownGateStage() : PlaceStage(1002, new(-140, 0))
{
    protected override void Open()
    {
        Look(new(-157, 2, -3.6f), new(-118, 8, 2));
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
        Look(new(11, 2.2f, 94), new(-3, 6, 130));
        AddNpc("monk", 2.5f, 106, 250);
        AddNpc("monk", -3, 116, 170);
        AddNpc("lady", 1, 101.5f, 345);
        AddNpc("crane", 8, 107, 220);
    }
}

/// <summary>A rider who crosses the stone bridge of Willow Ford.</summary>
public sealed class BridgeStage() : PlaceStage(3011, new(76, 84))
{
    protected override void Open()
    {
        Look(new(70, 5, 68), new(77, 6, 84), view: 42);
        AddRunner(4, "22", 3, new(70, 84), new(100, 84), new(56, 84));
    }
}
