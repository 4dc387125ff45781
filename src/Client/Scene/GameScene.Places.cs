using Orrin.Client.Scene.Walking;
using Orrin.Client.Units;

namespace Orrin.Client.Scene;

public partial class GameScene
{
    private const string GridRoot = "gridDataRoot";

    /// <summary>Shows over the ground where one can walk, in place of what was shown before.</summary>
    /// <param name="cells">Others than those of the scene.</param>
    public void DrawGridData(TerrainWalkableData? cells = null)
    {
        DestroyGridData();
        (cells ?? terrainWalkableData)?.DrawGridData(terrainConfig, new Node(GridRoot));
    }

    public static bool ShowsGridData => World.Current.Find(GridRoot) != null;

    public static void DestroyGridData() => World.Current.Find(GridRoot).OrNull()?.DestroyNow();

    /// <summary>The people whom the scene has placed offer their buttons anew.</summary>
    public void ResetStaticInitsCheckPos()
    {
        if (!loadSceneComplate)
            return;
        foreach (var person in specStaticUnits.OfType<PlacedNpc>().Where(person => person.visible))
            person.CheckAddToPosManager();
    }
}
