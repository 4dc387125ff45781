using Orrin.Client.Movement;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Walking;
using Orrin.Client.Units;
using Orrin.Engine;

namespace Orrin.Client.Tests.Scene;

/// <summary>A scene of 40 x 40 cells around the origin, flat at height 10, and one body on it. The test says what is different.</summary>
public sealed class SmallGround : IDisposable
{
    public const float Height = 10;
    private const int Size = 40;

    /// <param name="cellAt">The cell at whole x and z of the world, or null for plain ground.</param>
    /// <param name="upperFloor">Where a second floor lies 4 above the ground.</param>
    public SmallGround(Func<int, int, int?>? cellAt = null, Func<int, int, bool>? upperFloor = null)
    {
        World = new World();
        Scene = new GameScene(false)
        {
            terrainWalkableData = TerrainWalkableData.Build(Size, Size, 2, (column, row, floor) =>
            {
                var (x, z) = (column - Size / 2, row - Size / 2);
                bool isBelow = upperFloor?.Invoke(x, z) == true;
                return floor == 0 ? cellAt?.Invoke(x, z) ?? TerrainWalkableData.CombineData(0, Height, isBelow ? 4 : 100)
                    : isBelow ? TerrainWalkableData.CombineData(0, Height + 4, 100) : TerrainWalkableData.NoFloor;
            }),
        };
        GameScene.mapPath = new MapPath(1, Size, Size) { gridDatas = Scene.terrainWalkableData };
        Body = Scene.CreateDynamicUnit(new(0.5f, Height, 0.5f), "");
        Body.ins = new Node("body");
    }

    public World World { get; }

    public GameScene Scene { get; }

    public DynamicUnit Body { get; }

    public void Dispose()
    {
        GameScene.mapPath = null;
        GameScene.mainScene = null;
    }

    /// <summary>Lets time pass in fixed steps, and paths be searched.</summary>
    public void Pass(double seconds)
    {
        for (double passed = 0; passed < seconds; passed += Clock.StepLength)
        {
            GameScene.mapPath!.Update();
            Scene.UpdateDynamicUnitsPos();
        }
    }
}
