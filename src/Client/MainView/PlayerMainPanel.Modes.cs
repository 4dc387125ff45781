using Orrin.Client.MainView.Maps;
using Orrin.Client.Resources;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView;

// The minimap, and the remaining time of a dungeon.
public partial class PlayerMainPanel
{
    /// <summary>The pools of rows and icons, which end with the window.</summary>
    private static readonly string[] s_pools =
    [
        PoolManagerUtils.PoolKey.Prefab_CommenTeamItem, PoolManagerUtils.PoolKey.Prefab_TeamDps,
        PoolManagerUtils.PoolKey.Prefab_MiniMapPointItem,
    ];

    public MinimapController? m_minimapController { get; private set; }

    /// <summary>Shows or hides the remaining time of a dungeon.</summary>
    public void SetSecretTimePartActive(bool isShown) => Need("SecretPanel/Top/Time").Active = isShown;

    private void InitMiniMap() => m_minimapController = new();

    private void CloseMiniMap() => m_minimapController?.OnDispose();

    private void OnChangeSceneMiniMapUpdate()
    {
        if (m_minimapController is not { } map)
            return;
        map.OnDispose();
        map.InitController(Node, MapConfigManager.GetSceneIDComparisionData(GameSceneManager.sceneID));
        map.Active = true;
    }
}
