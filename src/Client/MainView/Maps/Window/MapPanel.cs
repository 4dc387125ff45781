using Orrin.Client.Messages;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.MainView.Maps;

/// <summary>
/// The map window: the scene on one page, the scenes of the world on the other. Each <see cref="MapPart"/> adds a part of them.
/// </summary>
public sealed class MapPanel : PanelLogic
{
    private static readonly Type[] s_parts =
        [.. typeof(MapPart).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(MapPart)))];

    private MapPart[] _parts = [];

    public enum MsgReqType
    {
        CS_REQUEST_MAP_SWITCH_SCENE = 1,
    }

    /// <summary>The pages: the scene, the world, or none.</summary>
    public enum MapPage
    {
        Region = 1,
        Nation = 2,
        Neither = 3,
    }

    /// <summary>Sends the role to clicked points. Null while the window is closed.</summary>
    public BigmapController? mBigmapController { get; set; }

    public Node regionMap => Need("regionMapImage");

    public Button backBtn => Need<Button>("backBtn");

    /// <summary>Called when the player has closed the window by its button.</summary>
    public Action? hideCallBack { get; set; }

    /// <summary>Converts positions in the scene to points on its picture; null for a scene without a map.</summary>
    internal MapProjection? Projection { get; private set; }

    internal SceneIdComparision? sceneIdData { get; private set; }

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>Whether a click on the map's picture starts a walk.</summary>
    private static bool CanWalk =>
        GameSceneManager.sceneID <= GameSceneManager.LastOpenScene || GameSceneManager.GetSceneMode() == SceneMode.GuildStation;

    /// <summary>Transfers the role to a scene, or shows the player why that isn't possible.</summary>
    public static void Transfer(int sceneId)
    {
        if (Role is not { } role)
            return;
        string? reason = sceneId == GameSceneManager.sceneID
            ? TextManager.GetUIString("SameScene_CantTransfer")
            : MessageHandler.TransferObstacle(role, lowLevel: 0);
        if (reason is null)
            MessageHandler.TransferTo(sceneId);
        else
            SystemText.ShowNoneSystemText(reason, isSystem: true);
    }

    public T Get<T>() where T : MapPart => Node.GetComponent<T>()!;

    public void SetBtnState(MapPage page)
    {
        (Need("regionMapImage").Active, Need("nationMapImage").Active) = (page == MapPage.Region, page == MapPage.Nation);
        (Need<Button>("backRegionBtn").IsChosen, Need<Button>("nationMapBtn").IsChosen) = (page == MapPage.Region, page == MapPage.Nation);
        Need("Right").Active = page == MapPage.Region;
        Need("Hint").Active = page == MapPage.Region && CanWalk;
        Need<Text>("mapName").Content = page == MapPage.Region
            ? MapConfigManager.GetNationNameAndSceneNameBySceneId(GameSceneManager.sceneID) ?? ""
            : TextManager.GetUIString("MapPanel_mapName")!;
        if (page != MapPage.Nation)
            return;
        var opacity = Need("nationMapImage").GetOrAddComponent<OpacityGroup>();
        opacity.Opacity = 0;
        Orrin.Engine.Tweens.TweenExtensions.TweenOpacity(opacity, 1, 0.5);
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        if (CanWalk && Role?.mDynamicUnit?.yMoveControl?.CheckQingGonging() != true)
            mBigmapController?.PointerDown(pointer);
    }

    protected override void OnInit()
    {
        sceneIdData = MapConfigManager.GetSceneIDComparisionData(GameSceneManager.sceneID);
        Projection = MapProjection.Of(GameSceneManager.sceneID);
        BindButton(backBtn, () =>
        {
            HideSelf();
            hideCallBack?.Invoke();
        });
        BindPage("backRegionBtn", MapPage.Region);
        BindPage("nationMapBtn", MapPage.Nation);
        PoolManagerUtils.CreatePrefabPool(PoolManagerUtils.PoolKey.Prefab_MapRoute, Need("route"), destory: true);
        _parts = Array.ConvertAll(s_parts, type => (MapPart)Node.AddComponent(type));
        foreach (var part in _parts)
            Run(part.OnInit);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        SetBtnState(MapPage.Region);
        if (sceneIdData is not null)
            BindImage(Need<Image>("regionImage"), ResourceDefine.MapTexPath + "Regionmap/" + sceneIdData.RegionId);
        mBigmapController = new(regionMap, 0);
        foreach (var part in _parts)
            Run(part.OnOpen);
    }

    protected override void OnClose(bool forceClose)
    {
        foreach (var part in _parts)
            Run(part.OnClose);
        mBigmapController?.ClearRoutePoint(false);
        mBigmapController = null;
        PoolManagerUtils.DestoryPools(PoolManagerUtils.PoolKey.Prefab_MapRoute);
    }

    protected override void OnFrame() => mBigmapController?.UpdateRoleSpritePos();

    private void BindPage([NodeName] string button, MapPage page)
    {
        Need(button).Active = sceneIdData?.btnList.Contains((int)page) == true;
        BindButton(Need<Button>(button), () => SetBtnState(page), coolTime: 0.3f, soundIndex: 120);
    }
}
