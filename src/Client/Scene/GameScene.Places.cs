using Orrin.Client.Scene.Walking;
using Orrin.Client.Units;

namespace Orrin.Client.Scene;

public partial class GameScene
{
    private const string GridRoot = "gridDataRoot";

    /// <summary>Draws the walkable cells over the ground, in place of those drawn before.</summary>
    /// <param name="cells">The cells to draw; null stands for the scene's.</param>
    public void DrawGridData(TerrainWalkableData? cells = null)
    {
        DestroyGridData();
        (cells ?? terrainWalkableData)?.DrawGridData(terrainConfig, new Node(GridRoot));
    }

    public static bool ShowsGridData => World.Current.Find(GridRoot) != null;

    public static void DestroyGridData() => World.Current.Find(GridRoot).OrNull()?.DestroyNow();

    /// <summary>Lets the NPCs that the client has placed offer their buttons again.</summary>
    public void ResetStaticInitsCheckPos()
    {
        if (!loadSceneComplate)
            return;
        foreach (var npc in specStaticUnits.OfType<PlacedNpc>().Where(npc => npc.visible))
            npc.CheckAddToPosManager();
    }
}
