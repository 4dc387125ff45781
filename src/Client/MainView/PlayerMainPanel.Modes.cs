using Orrin.Client.MainView.Maps;
using Orrin.Client.Resources;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView;

// The parts of the window that belong to some scenes: what they have from the start. Their features do the rest.
public partial class PlayerMainPanel
{
    /// <summary>Rows and icons that end with the window.</summary>
    private static readonly string[] s_pools =
    [
        PoolManagerUtils.PoolKey.Prefab_CommenTeamItem, PoolManagerUtils.PoolKey.Prefab_TeamDps,
        PoolManagerUtils.PoolKey.Prefab_MiniMapPointItem,
    ];

    public MinimapController? m_minimapController { get; private set; }

    /// <summary>Shows or hides for how long a dungeon stays open.</summary>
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
