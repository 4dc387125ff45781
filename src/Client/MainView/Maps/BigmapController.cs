using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.MainView.Maps;

/// <summary>A map of a whole scene. It shows the position and the path of the role, and can send the role to a point.</summary>
public sealed class BigmapController
{
    private const float MapUnitsBetweenDots = 6;
    private const int NpcPointType = 2;
    private const float DistanceBeforeNpc = 2;

    /// <summary>After a request for a walk, clicks on the map's picture are ignored for this time.</summary>
    private const double ClickIntervalSeconds = 1;

    private readonly MapProjection? _map;
    private readonly Node _player;
    private readonly Node _regionImage;
    private readonly Node _destinationMark;
    private readonly Node _routeContainer;
    private readonly List<Node> _routeDots = [];
    private Vector3 _lastRolePosition;
    private double _lastRequestTime = -ClickIntervalSeconds;

    /// <param name="root">The parent of the map's nodes.</param>
    /// <param name="index">As in <see cref="MapConfigManager.GetMapProperty"/>.</param>
    public BigmapController(Node root, int index)
    {
        (_player, _regionImage) = (root.FindBelow("playerPos")!, root.FindBelow("regionImage")!);
        (_destinationMark, _routeContainer) = (root.FindBelow("mousePos")!, root.FindBelow("routeContainer")!);
        _map = MapProjection.Of(GameSceneManager.sceneID, index);
        _player.Active = _map is not null;
        if (Role is { mDynamicUnit: { } unit } && unit.IsFindPath())
            DrawRoute(unit.pathFindTarget);
        else
            ClearRoutePoint(false);
    }

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>The point on the map for a position in the scene.</summary>
    public Vector3 TranslateVecter(Vector3 worldPos) => new(_map?.ToMap(worldPos) ?? Vector2.Zero, 0);

    /// <summary>The rotation of the map in degrees.</summary>
    public float GetSceneRotate() => _map?.Rotation ?? 0;

    /// <summary>Updates the role's mark, and removes the part of the path that the role has walked.</summary>
    public void UpdateRoleSpritePos()
    {
        if (_map is null || Role?.mVisualTrans.OrNull() is not { } model || model.Position == _lastRolePosition)
            return;
        _lastRolePosition = model.Position;
        _player.LocalEulerAngles = new(0, 0, _map.Rotation - model.LocalEulerAngles.Y);
        var rolePoint = _player.Area!.AnchoredPosition = _map.ToMap(_lastRolePosition);
        while (_routeDots is [var dot, ..] && Vector2.Distance(dot.Area!.AnchoredPosition, rolePoint) < MapUnitsBetweenDots)
        {
            PoolManagerUtils.PushPrefab(PoolManagerUtils.PoolKey.Prefab_MapRoute, dot);
            _routeDots.RemoveAt(0);
        }
    }

    public void PointerDown(PointerEvent eventData)
    {
        if (_map is null || eventData.Hit != _regionImage || World.Current.Clock.RealTime - _lastRequestTime <= ClickIntervalSeconds)
            return;
        CreateRoute(_map.ToWorld(_regionImage.Area!.ToLocal(eventData.Position)));
    }

    /// <summary>Sends the role to a point of the map. The role stops in front of NPCs.</summary>
    internal void CreateRoute(SpecialPoint point) =>
        CreateRoute(new(point.PosX, point.PosY, point.PosZ), point.Type == NpcPointType ? DistanceBeforeNpc : 0);

    /// <summary>Sends the role to a position, or towards it if it is blocked, and shows the path.</summary>
    public void CreateRoute(Vector3 worldPos, float distance = 0)
    {
        if (Role is null or { Dead: true })
            return;
        var destination = FindRoadTool.TryMoveToTarget(worldPos);
        if (destination != worldPos)
            FindRoadTool.ShowCannotGetCloser();
        FindRoadTool.FindPath(GameSceneManager.sceneID.ToString(), destination, 2, OnArrival, _ => Current?.DrawRoute(worldPos), distance,
            bTransfer: true);
        _lastRequestTime = World.Current.Clock.RealTime;
    }

    /// <param name="flag">Whether the mark of the destination is shown.</param>
    public void ClearRoutePoint(bool flag)
    {
        _destinationMark.Active = flag;
        foreach (var dot in _routeDots)
            PoolManagerUtils.PushPrefab(PoolManagerUtils.PoolKey.Prefab_MapRoute, dot);
        _routeDots.Clear();
    }

    /// <summary>Moves the mark of the destination to the mark of a point.</summary>
    internal void MarkDestination(Node mark)
    {
        _destinationMark.Active = true;
        _destinationMark.AttachTo(mark);
        _destinationMark.Area!.AnchoredPosition = Vector2.Zero;
    }

    /// <summary>
    /// The map in the map window, if that is open. When a path has been found, the map that requested it may have been closed.
    /// </summary>
    private static BigmapController? Current =>
        UIManager.GetPanelScript<MapPanel>() is { } window && window.IsShow() ? window.mBigmapController : null;

    private static void OnArrival() => Current?.ClearRoutePoint(false);

    private void DrawRoute(Vector3 destination)
    {
        if (_map is null || Role is not { mDynamicUnit: { } unit } role)
            return;
        ClearRoutePoint(true);
        _destinationMark.AttachTo(_regionImage);
        _destinationMark.Area!.AnchoredPosition = _map.ToMap(destination);
        var start = _map.ToMap(role.Position);
        float nextDot = MapUnitsBetweenDots;
        if (unit.moving)
            AddDots(unit.target);
        foreach (var point in unit.Paths)
            AddDots(point);

        // The dots have even distances, also around corners.
        void AddDots(Vector3 waypoint)
        {
            var (from, to) = (start, _map.ToMap(waypoint));
            float length = Vector2.Distance(from, to);
            for (; nextDot < length; nextDot += MapUnitsBetweenDots)
                AddDot(Vector2.Lerp(from, to, nextDot / length));
            (start, nextDot) = (to, nextDot - length);
        }
    }

    private void AddDot(Vector2 point)
    {
        if (PoolManagerUtils.PopPrefab(PoolManagerUtils.PoolKey.Prefab_MapRoute).OrNull() is not { } dot)
            return;
        _routeDots.Add(dot);
        dot.Active = true;
        dot.AttachTo(_routeContainer);
        dot.Area!.AnchoredPosition = point;
    }
}
