using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.MainView.Maps;

/// <summary>The map of a whole scene: shows where the role is and how it goes on, and lets it walk to where the player clicks.</summary>
public sealed class BigmapController
{
    private const float DotDistance = 6;
    private const int PeopleType = 2;
    private const float BeforePeople = 2;

    /// <summary>Seconds between two clicks that count.</summary>
    private const double Patience = 1;

    private readonly MapProjection? _map;
    private readonly Node _player;
    private readonly Node _regionImage;
    private readonly Node _mousePos;
    private readonly Node _routeContainer;
    private readonly List<Node> _routeList = [];
    private Vector3 _rolePrePos;
    private double _findPathTime = -Patience;

    /// <param name="root">Has the nodes of the map below it.</param>
    /// <param name="index">As in <see cref="MapConfigManager.GetMapProperty"/>.</param>
    public BigmapController(Node root, int index)
    {
        (_player, _regionImage) = (root.FindBelow("playerPos")!, root.FindBelow("regionImage")!);
        (_mousePos, _routeContainer) = (root.FindBelow("mousePos")!, root.FindBelow("routeContainer")!);
        _map = MapProjection.Of(GameSceneManager.sceneID, index);
        _player.Active = _map is not null;
        if (Role is { mDynamicUnit: { } unit } && unit.IsFindPath())
            DrawRoute(unit.pathFindTarget);
        else
            ClearRoutePoint(false);
    }

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>Where a place lies on the map.</summary>
    public Vector3 TranslateVecter(Vector3 worldPos) => new(_map?.ToMap(worldPos) ?? Vector2.Zero, 0);

    /// <summary>By how many degrees the map is turned.</summary>
    public float GetSceneRotate() => _map?.Rotation ?? 0;

    /// <summary>Moves the role's mark after it, and takes away what it has gone of its way.</summary>
    public void UpdateRoleSpritePos()
    {
        if (_map is null || Role?.mVisualTrans.OrNull() is not { } body || body.Position == _rolePrePos)
            return;
        _rolePrePos = body.Position;
        _player.LocalEulerAngles = new(0, 0, _map.Rotation - body.LocalEulerAngles.Y);
        var here = _player.Area!.AnchoredPosition = _map.ToMap(_rolePrePos);
        while (_routeList is [var next, ..] && Vector2.Distance(next.Area!.AnchoredPosition, here) < DotDistance)
        {
            PoolManagerUtils.PushPrefab(PoolManagerUtils.PoolKey.Prefab_MapRoute, next);
            _routeList.RemoveAt(0);
        }
    }

    /// <summary>Walks to where the player has clicked.</summary>
    public void PointerDown(PointerEvent eventData)
    {
        if (_map is null || eventData.Hit != _regionImage || World.Current.Clock.RealTime - _findPathTime <= Patience)
            return;
        CreateRoute(_map.ToWorld(_regionImage.Area!.ToLocal(eventData.Position)));
    }

    /// <summary>Walks to a point of the map; people are there themselves, so the role stops before them.</summary>
    internal void CreateRoute(SpecialPoint point) =>
        CreateRoute(new(point.PosX, point.PosY, point.PosZ), point.Type == PeopleType ? BeforePeople : 0);

    /// <summary>Walks to a place, or as near to it as one can stand, and shows the way.</summary>
    public void CreateRoute(Vector3 worldPos, float before = 0)
    {
        if (Role is null or { Dead: true })
            return;
        var place = FindRoadTool.TryMoveToTarget(worldPos);
        if (place != worldPos)
            FindRoadTool.ShowCannotGetCloser();
        FindRoadTool.FindPath(GameSceneManager.sceneID.ToString(), place, 2, Arrive, _ => Shown?.DrawRoute(worldPos), before,
            bTransfer: true);
        _findPathTime = World.Current.Clock.RealTime;
    }

    /// <param name="flag">Whether the mark of the destination stays.</param>
    public void ClearRoutePoint(bool flag)
    {
        _mousePos.Active = flag;
        foreach (var dot in _routeList)
            PoolManagerUtils.PushPrefab(PoolManagerUtils.PoolKey.Prefab_MapRoute, dot);
        _routeList.Clear();
    }

    /// <summary>Puts the mark of the destination on a place's own mark.</summary>
    internal void MarkDestination(Node mark)
    {
        _mousePos.Active = true;
        _mousePos.AttachTo(mark);
        _mousePos.Area!.AnchoredPosition = Vector2.Zero;
    }

    /// <summary>The map that the player looks at now. The way may be found when the one that asked for it has closed.</summary>
    private static BigmapController? Shown =>
        UIManager.GetPanelScript<MapPanel>() is { } window && window.IsShow() ? window.mBigmapController : null;

    private static void Arrive() => Shown?.ClearRoutePoint(false);

    private void DrawRoute(Vector3 destination)
    {
        if (_map is null || Role is not { mDynamicUnit: { } unit } role)
            return;
        ClearRoutePoint(true);
        _mousePos.AttachTo(_regionImage);
        _mousePos.Area!.AnchoredPosition = _map.ToMap(destination);
        var last = _map.ToMap(role.Position);
        float left = DotDistance;
        if (unit.moving)
            AddDots(unit.target);
        foreach (var point in unit.Paths)
            AddDots(point);

        // At even distances, whatever the corners.
        void AddDots(Vector3 place)
        {
            var (from, to) = (last, _map.ToMap(place));
            float length = Vector2.Distance(from, to);
            for (; left < length; left += DotDistance)
                AddDot(Vector2.Lerp(from, to, left / length));
            (last, left) = (to, left - length);
        }
    }

    private void AddDot(Vector2 point)
    {
        if (PoolManagerUtils.PopPrefab(PoolManagerUtils.PoolKey.Prefab_MapRoute).OrNull() is not { } dot)
            return;
        _routeList.Add(dot);
        dot.Active = true;
        dot.AttachTo(_routeContainer);
        dot.Area!.AnchoredPosition = point;
    }
}
