using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Team;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.MainView.Maps;

/// <summary>The small map: the region's picture moves below the role's mark, with those around on it.</summary>
public sealed class MinimapController
{
    private const int RefreshFrames = 20;

    /// <summary>So many have a mark, the nearest first. Beyond its limit the pool would take the marks of others.</summary>
    private const int MostUnits = 60;

    private static readonly string s_pool = PoolManagerUtils.PoolKey.Prefab_MiniMapPointItem;

    /// <summary>The map that shows now; null while none does.</summary>
    private static MinimapController? s_instance;

    private readonly Dictionary<string, (Node Icon, CGameObject Unit)> _unitsForDisplay = [];
    private readonly List<Node> _placeMarks = [];
    private readonly List<(Node Icon, LifeTimeMapMark Mark, double End)> _unitsOfTimeDelay = [];
    private readonly List<string> _gone = [];
    private Node? _mapObj;
    private RawImage? _testMap;
    private Text? _mapCoordinateLabel;
    private Node? _playerIconChild;
    private MapProjection? _map;
    private (int X, int Z) _cell;
    private int _frames;
    private int _loading;

    /// <summary>Shows or hides the window that the map is in.</summary>
    public bool Active
    {
        get;
        set
        {
            field = value;
            if (_mapObj != null)
                _mapObj.Active = value;
        }
    }

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>Puts a mark on the map for a while, if it shows.</summary>
    public static void AddTimeDelayMark(LifeTimeMapMark mark)
    {
        if (s_instance is { _map: { } map, Active: true } shown
            && shown.AddIcon(mark.spriteName, map.ToMap(mark.position), "delayMark").OrNull() is { } icon)
            shown._unitsOfTimeDelay.Add((icon, mark, World.Current.Clock.Time + mark.lifeTime));
    }

    public static List<LifeTimeMapMark> GetDelayMarkData() => s_instance?._unitsOfTimeDelay.ConvertAll(static one => one.Mark) ?? [];

    /// <summary>Shows a scene. Without a map of it there are only its name and the coordinates.</summary>
    /// <param name="parent">The window with the map's nodes.</param>
    /// <param name="scene">What the maps say of the scene.</param>
    public void InitController(Node parent, SceneIdComparision? scene)
    {
        _mapObj = parent;
        _testMap = parent.FindChild("map/Image/testMap")!.GetComponent<RawImage>();
        _mapCoordinateLabel = parent.FindChild("map/coordinate")!.GetComponent<Text>();
        _playerIconChild = parent.FindBelow("playerIconChild");
        if (!PoolManagerUtils.HasPool(s_pool))
            PoolManagerUtils.CreatePrefabPool(s_pool, parent.FindBelow("unitSprite"));
        SetMapName(MapConfigManager.GetNationNameAndSceneNameBySceneId(GameSceneManager.sceneID) ?? "");
        _testMap!.Node.Active = false;
        int number = ++_loading;
        var known = scene is null ? null : MapProjection.Of(GameSceneManager.sceneID);
        parent.FindChild("map/Image/Uncharted")!.Active = known is null;
        if (scene is null || Role is null || known is not { } map)
            return;
        ResourceManagerEx.LoadRes(ResourceDefine.MapTexPath + "Regionmap/", scene.RegionId, loaded =>
        {
            if (number == _loading && loaded[0] is Material picture && _testMap != null)
                Begin(picture, map, scene);
        }, LoadedWeight.High, TYPERES.ETE_MAT);
    }

    public void SetMapName(string name) => _mapObj!.FindChild("map/nationName")!.GetComponent<UIText>()!.Content = name;

    public void OnDispose()
    {
        _loading++;
        foreach (var icon in (Node[])[.. _placeMarks, .. _unitsForDisplay.Values.Select(static one => one.Icon),
            .. _unitsOfTimeDelay.Select(static one => one.Icon)])
            PoolManagerUtils.PushPrefab(s_pool, icon);
        _placeMarks.Clear();
        _unitsForDisplay.Clear();
        _unitsOfTimeDelay.Clear();
        _map = null;
        if (s_instance == this)
            s_instance = null;
    }

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        if (!Active)
            return;
        EndMarks();
        if (Role?.mVisualTrans.OrNull() is not { } body)
            return;
        var place = body.Position;
        _playerIconChild!.LocalEulerAngles = new(0, 0, (_map?.Rotation ?? 0) - body.LocalEulerAngles.Y);
        ShowCoordinates(((int)place.X, (int)place.Z));
        if (_map is null)
            return;
        _testMap!.Node.Area!.AnchoredPosition = -_map.ToMap(place);
        if (++_frames % RefreshFrames == 0)
            RefreshUnits();
        foreach (var (icon, unit) in _unitsForDisplay.Values)
            if (icon != null && unit.mVisualTrans.OrNull() is { } there)
                icon.Area!.AnchoredPosition = _map.ToMap(there.Position);
    }

    private void Begin(Material picture, MapProjection map, SceneIdComparision scene)
    {
        (_map, s_instance, _frames) = (map, this, RefreshFrames - 1);
        (_testMap!.Material, _testMap.Node.Active) = (picture, true);
        ShowCoordinates(Role?.Position is { } place ? ((int)place.X, (int)place.Z) : default);
        foreach (var point in scene.SpecialPoints)
            if (point.Sprite.Length > 0 && AddIcon(point.Sprite, map.ToMap(point.PosX, point.PosZ), point.REM2).OrNull() is { } mark)
            {
                mark.LocalScale = new(1.6f);
                _placeMarks.Add(mark);
            }
    }

    private void ShowCoordinates((int X, int Z) cell)
    {
        if (cell == _cell && _mapCoordinateLabel!.Content.Length > 0)
            return;
        _cell = cell;
        _mapCoordinateLabel!.Content = $"{cell.X}, {cell.Z}";
    }

    private Node? AddIcon(string sprite, Vector2 point, string name)
    {
        if (PoolManagerUtils.PopPrefab(s_pool).OrNull() is not { } icon)
            return null;
        (icon.Name, icon.Active, icon.LocalScale) = (name, true, Vector3.One);
        icon.AttachTo(_testMap!.Node);
        icon.Area!.AnchoredPosition = point;
        icon.GetComponent<UISprite>()!.spriteName = sprite;
        return icon;
    }

    private void EndMarks()
    {
        for (int i = _unitsOfTimeDelay.Count - 1; i >= 0; i--)
        {
            var (icon, mark, end) = _unitsOfTimeDelay[i];
            if (World.Current.Clock.Time < end)
                continue;
            _unitsOfTimeDelay.RemoveAt(i);
            PoolManagerUtils.PushPrefab(s_pool, icon);
            mark.onDestroy?.Invoke();
        }
    }

    private void RefreshUnits()
    {
        Vector3 here = Role!.Position;
        HashSet<CGameObject> near =
            [.. ObjectManager.mObjects.Values.Where(IsShown).OrderBy(unit => Vector3.DistanceSquared(unit.Position, here)).Take(MostUnits)];
        _gone.Clear();
        foreach (var (ident, shown) in _unitsForDisplay)
            if (shown.Icon == null || !near.Contains(shown.Unit))
                _gone.Add(ident);
        foreach (string ident in _gone)
        {
            if (_unitsForDisplay.Remove(ident, out var shown) && shown.Icon != null)
                PoolManagerUtils.PushPrefab(s_pool, shown.Icon);
        }

        foreach (var unit in near)
        {
            string sprite = SpriteOf(unit);
            if (_unitsForDisplay.TryGetValue(unit.mstrIdent, out var shown))
                shown.Icon.GetComponent<UISprite>()!.spriteName = sprite;
            else if (AddIcon(sprite, _map!.ToMap(unit.Position), unit.mstrIdent).OrNull() is { } icon)
                _unitsForDisplay.Add(unit.mstrIdent, (icon, unit));
        }
    }

    /// <summary>Players, chests and the people of events have a mark. One's partner and the dead have none.</summary>
    private static bool IsShown(CGameObject unit) =>
        unit is not CRoleObject && !unit.Dead && unit.mVisualTrans != null
        && (unit is CPlayerObject || CNpcObject.bObjIsPickUpBox(unit) || CNpcObject.bCustomNpc(unit));

    private static string SpriteOf(CGameObject unit) => (MessageDefine.CampRela)SkillDetermination.CheckIsEnemy(unit) switch
    {
        MessageDefine.CampRela.NATION_BATTLE_ENEMY =>
            unit is CPlayerObject ? "enemyrole" : CNpcObject.bCustomNpc(unit) ? "npcpoint" : "unit_red",
        _ when CNpcObject.bObjIsPickUpBox(unit) => "Map_Chest",
        MessageDefine.CampRela.NONE => "npcpoint",
        _ when unit is not CPlayerObject => "npcpoint",
        _ when Role?.Get<Teams>().teamMemberRecordData.QueryMemByName(unit.Name) is not null => "friendrole",
        _ when Role?.Get<Friendships>().friendRecord.IsMyFriend(unit.Name) == true => "teampoint",
        _ => "npcpoint",
    };
}
