using Orrin.Client.Movement;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Walking;
using Orrin.Client.Units;
using Orrin.Engine;

namespace Orrin.Client.Tests.Scene;

/// <summary>A scene of 40 x 40 cells around the origin, flat at height 10, with one unit. Tests can change single cells.</summary>
public sealed class FlatScene : IDisposable
{
    public const float Height = 10;
    private const int CellsPerSide = 40;

    /// <param name="getCell">Returns the cell at an x and z of the world, or null for flat ground.</param>
    /// <param name="hasUpperFloor">Returns whether there is a second floor, at height 14, at an x and z of the world.</param>
    public FlatScene(Func<int, int, int?>? getCell = null, Func<int, int, bool>? hasUpperFloor = null)
    {
        World = new World();
        Scene = new GameScene(false)
        {
            terrainWalkableData = TerrainWalkableData.Build(CellsPerSide, CellsPerSide, 2, (column, row, floor) =>
            {
                var (x, z) = (column - CellsPerSide / 2, row - CellsPerSide / 2);
                bool isBelow = hasUpperFloor?.Invoke(x, z) == true;
                return floor == 0 ? getCell?.Invoke(x, z) ?? TerrainWalkableData.CombineData(0, Height, isBelow ? 4 : 100)
                    : isBelow ? TerrainWalkableData.CombineData(0, Height + 4, 100) : TerrainWalkableData.NoFloor;
            }),
        };
        GameScene.mapPath = new MapPath(1, CellsPerSide, CellsPerSide) { gridDatas = Scene.terrainWalkableData };
        Unit = Scene.CreateDynamicUnit(new(0.5f, Height, 0.5f), "");
        Unit.ins = new Node("body");
    }

    public World World { get; }

    public GameScene Scene { get; }

    public DynamicUnit Unit { get; }

    public void Dispose()
    {
        GameScene.mapPath = null;
        GameScene.mainScene = null;
    }

    /// <summary>Moves the units in fixed steps for this time, and searches paths.</summary>
    public void Advance(double seconds)
    {
        for (double elapsed = 0; elapsed < seconds; elapsed += Clock.StepLength)
        {
            GameScene.mapPath!.Update();
            Scene.UpdateDynamicUnitsPos();
        }
    }
}
