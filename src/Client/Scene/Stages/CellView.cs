using Orrin.Client.Scene.Walking;

namespace Orrin.Client.Scene.Stages;

/// <summary>
/// Draws the cells of the walkable grid over the ground: as stored in the scene's file, as measured from the ground and the things on it,
/// or only where the two differ. This shows an author invisible obstacles, and obstacles that don't block.
/// </summary>
internal sealed class CellView(LoadScene loader)
{
    private static readonly string[] s_views = ["Cells", "Cells: as stored", "Cells: as measured", "Cells: differences"];

    private int _view;

    /// <summary>Switches to the next view; after the last one, to none.</summary>
    public void ShowNext(Text label)
    {
        _view = (_view + 1) % s_views.Length;
        label.Content = s_views[_view];
        loader.StartRoutine(Show(_view));
    }

    private IEnumerator<Wait?> Show(int view)
    {
        GameScene.DestroyGridData();
        if (view == 0 || loader.scene is not { terrainWalkableData: { } stored } scene)
            yield break;
        if (view == 1)
        {
            scene.DrawGridData();
            yield break;
        }

        // Only loaded things can be measured.
        loader.ShowAll();
        yield return Wait.Until(() => scene.units.TrueForAll(static unit => !unit.isStatic || unit.ins != null));
        if (scene.destroyed || view != _view)
            yield break;
        var measured = TerrainWalkableData.GenarateTerrainWalkableData(scene);
        scene.DrawGridData(view == 2 ? measured : measured.DifferencesFrom(stored));
    }
}
