/*
 * Shows the region's picture below a fixed role mark and keeps pooled icons on it for places,
 * nearby units and timed marks. InitController binds the window's nodes and starts loading the
 * picture; only when that load arrives does Show set the projection and make this instance the
 * current one for the static methods. From then on Update, once per frame, removes expired marks,
 * moves the picture and the unit icons, and at intervals chooses anew which units have an icon.
 * OnDispose gives the icons back to the pool and makes a pending load ineffective.
 */
using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Team;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.MainView.Maps;

/// <summary>
/// The minimap. The region's picture moves below the role's mark, which stays in the centre. Places, other players, chests and some NPCs
/// have marks.
/// </summary>
public sealed class MinimapController
{
    /// <summary>
    /// Choosing units scans and sorts the scene's objects, so it runs once in 20 frames, while the
    /// chosen icons move in every frame.
    /// </summary>
    private const int RefreshFrames = 20;

    /// <summary>The maximum of units with a mark; the nearest come first. A pool that runs out destroys marks that are in use.</summary>
    private const int MaxUnits = 60;

    private static readonly string s_pool = PoolManagerUtils.PoolKey.Prefab_MiniMapPointItem;

    /// <summary>
    /// Set when the picture has loaded, not in InitController, so the static methods find no map
    /// before that.
    /// </summary>
    private static MinimapController? s_current;

    /// <summary>
    /// Keyed by the unit's mstrIdent. The object is kept as well, so that Update can follow it
    /// without a lookup and a refresh notices when another object has taken over the id.
    /// </summary>
    private readonly Dictionary<string, (Node Icon, CGameObject Unit)> _unitsForDisplay = [];
    private readonly List<Node> _placeMarks = [];
    /// <summary>
    /// End is a value of World.Current.Clock.Time, not a remaining duration.
    /// </summary>
    private readonly List<(Node Icon, LifeTimeMapMark Mark, double End)> _unitsOfTimeDelay = [];
    private readonly List<string> _removedIds = [];
    private Node? _window;
    private RawImage? _regionPicture;
    private Text? _coordinates;
    private Node? _playerIcon;
    /// <summary>
    /// Null until the picture has loaded and again after OnDispose; Update then shows only
    /// coordinates and the role's direction.
    /// </summary>
    private MapProjection? _map;
    private (int X, int Z) _cell;
    private int _frames;
    /// <summary>
    /// The number of the newest load. A callback with an older number is out of date and does
    /// nothing.
    /// </summary>
    private int _loadNumber;

    /// <summary>Shows or hides the window that the map is in.</summary>
    public bool Active
    {
        get;
        set
        {
            // Kept even without a window, because Update and AddTimeDelayMark test it.
            field = value;
            if (_window != null)
                _window.Active = value;
        }
    }

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>Shows a mark for some seconds, if the map is visible.</summary>
    public static void AddTimeDelayMark(LifeTimeMapMark mark)
    {
        // Without a loaded, active map or a free icon the mark is dropped, and its onDestroy is
        // not called.
        if (s_current is { _map: { } map, Active: true } current
            && current.AddIcon(mark.spriteName, map.ToMap(mark.position), "delayMark").OrNull() is { } icon)
            current._unitsOfTimeDelay.Add((icon, mark, World.Current.Clock.Time + mark.lifeTime));
    }

    public static List<LifeTimeMapMark> GetDelayMarkData() => s_current?._unitsOfTimeDelay.ConvertAll(static entry => entry.Mark) ?? [];

    /// <summary>Shows the map of the current scene, if it has one.</summary>
    /// <param name="parent">The window with the map's nodes.</param>
    /// <param name="scene">The map data of the scene.</param>
    public void InitController(Node parent, SceneIdComparision? scene)
    {
        // Earlier marks and the earlier projection are left as they are here, so OnDispose has to
        // come before a second call.
        _window = parent;
        _regionPicture = parent.FindChild("map/Image/testMap")!.GetComponent<RawImage>();
        _coordinates = parent.FindChild("map/coordinate")!.GetComponent<Text>();
        _playerIcon = parent.FindBelow("playerIconChild");
        if (!PoolManagerUtils.HasPool(s_pool))
            PoolManagerUtils.CreatePrefabPool(s_pool, parent.FindBelow("unitSprite"));
        SetMapName(MapConfigManager.GetNationNameAndSceneNameBySceneId(GameSceneManager.sceneID) ?? "");
        _regionPicture!.Node.Active = false;
        // The callback compares its own copy with the field. If load 3 is pending and OnDispose
        // raises the field to 4, the late picture is ignored.
        int loadNumber = ++_loadNumber;
        var projection = scene is null ? null : MapProjection.Of(GameSceneManager.sceneID);
        parent.FindChild("map/Image/Uncharted")!.Active = projection is null;
        if (scene is null || Role is null || projection is not { } map)
            return;
        ResourceManagerEx.LoadRes(ResourceDefine.MapTexPath + "Regionmap/", scene.RegionId, loaded =>
        {
            if (loadNumber == _loadNumber && loaded[0] is Material picture && _regionPicture != null)
                Show(picture, map, scene);
        }, LoadedWeight.High, TYPERES.ETE_MAT);
    }

    public void SetMapName(string name) => _window!.FindChild("map/nationName")!.GetComponent<UIText>()!.Content = name;

    public void OnDispose()
    {
        // Raised first, so that a picture still loading cannot bring the map back after this call.
        _loadNumber++;
        // Timed marks that end here go back to the pool without their onDestroy being called.
        foreach (var icon in (Node[])[.. _placeMarks, .. _unitsForDisplay.Values.Select(static entry => entry.Icon),
            .. _unitsOfTimeDelay.Select(static entry => entry.Icon)])
            PoolManagerUtils.PushPrefab(s_pool, icon);
        _placeMarks.Clear();
        _unitsForDisplay.Clear();
        _unitsOfTimeDelay.Clear();
        _map = null;
        if (s_current == this)
            s_current = null;
    }

    /// <summary>Called in every frame.</summary>
    public void Update()
    {
        // Timed marks do not expire while the map is hidden; those that are overdue go in the
        // first update after it is shown again.
        if (!Active)
            return;
        RemoveExpiredMarks();
        if (Role?.mVisualTrans.OrNull() is not { } model)
            return;
        var position = model.Position;
        // The picture may itself be rotated, so the role's yaw is taken from that rotation: 90 for
        // the picture and a yaw of 30 give 60.
        _playerIcon!.LocalEulerAngles = new(0, 0, (_map?.Rotation ?? 0) - model.LocalEulerAngles.Y);
        ShowCoordinates(((int)position.X, (int)position.Z));
        if (_map is null)
            return;
        // Icons are children of the picture and move with it. A role at point (30, -12) puts the
        // picture at (-30, 12), which brings that point to the centre.
        _regionPicture!.Node.Area!.AnchoredPosition = -_map.ToMap(position);
        // Show starts the counter at 19, so the first update after it reaches 20 and units appear
        // at once.
        if (++_frames % RefreshFrames == 0)
            RefreshUnits();
        // A unit whose model is gone keeps its last place until the next refresh, where IsShown
        // rejects it.
        foreach (var (icon, unit) in _unitsForDisplay.Values)
            if (icon != null && unit.mVisualTrans.OrNull() is { } unitModel)
                icon.Area!.AnchoredPosition = _map.ToMap(unitModel.Position);
    }

    private void Show(Material picture, MapProjection map, SceneIdComparision scene)
    {
        (_map, s_current, _frames) = (map, this, RefreshFrames - 1);
        (_regionPicture!.Material, _regionPicture.Node.Active) = (picture, true);
        ShowCoordinates(Role?.Position is { } position ? ((int)position.X, (int)position.Z) : default);
        foreach (var point in scene.SpecialPoints)
            if (point.Sprite.Length > 0 && AddIcon(point.Sprite, map.ToMap(point.PosX, point.PosZ), point.REM2).OrNull() is { } mark)
            {
                // Must follow AddIcon, which sets the scale to 1.
                mark.LocalScale = new(1.6f);
                _placeMarks.Add(mark);
            }
    }

    private void ShowCoordinates((int X, int Z) cell)
    {
        // The text is rebuilt only when the whole-number position changes. The test for empty text
        // is needed because the cell starts as (0, 0), and a role standing there would otherwise
        // see no coordinates.
        if (cell == _cell && _coordinates!.Content.Length > 0)
            return;
        _cell = cell;
        _coordinates!.Content = $"{cell.X}, {cell.Z}";
    }

    private Node? AddIcon(string sprite, Vector2 point, string name)
    {
        // Null if the pool has no icon to give. Name, scale, parent and sprite are all set anew,
        // since a pooled icon may still have those of its last use.
        if (PoolManagerUtils.PopPrefab(s_pool).OrNull() is not { } icon)
            return null;
        (icon.Name, icon.Active, icon.LocalScale) = (name, true, Vector3.One);
        icon.AttachTo(_regionPicture!.Node);
        icon.Area!.AnchoredPosition = point;
        icon.GetComponent<UISprite>()!.spriteName = sprite;
        return icon;
    }

    private void RemoveExpiredMarks()
    {
        // Runs backwards so that removing an entry does not shift those still to be checked.
        for (int i = _unitsOfTimeDelay.Count - 1; i >= 0; i--)
        {
            var (icon, mark, end) = _unitsOfTimeDelay[i];
            if (World.Current.Clock.Time < end)
                continue;
            // Removed before the callback runs, so GetDelayMarkData no longer lists it there. A
            // mark that the callback adds goes to the end of the list and is first checked in the
            // next frame.
            _unitsOfTimeDelay.RemoveAt(i);
            PoolManagerUtils.PushPrefab(s_pool, icon);
            mark.onDestroy?.Invoke();
        }
    }

    private void RefreshUnits()
    {
        Vector3 rolePosition = Role!.Position;
        // Squared distances give the same order as real ones. The set makes the membership test
        // below quick.
        HashSet<CGameObject> nearest =
            [.. ObjectManager.mObjects.Values.Where(IsShown).OrderBy(unit => Vector3.DistanceSquared(unit.Position, rolePosition))
                .Take(MaxUnits)];
        _removedIds.Clear();
        // Old icons are released before new ones are taken, so they can be used again in the same
        // refresh. The test is by object, not by id: a new object with a known id loses the old
        // entry here and gets its own below.
        foreach (var (ident, entry) in _unitsForDisplay)
            if (entry.Icon == null || !nearest.Contains(entry.Unit))
                _removedIds.Add(ident);
        foreach (string ident in _removedIds)
        {
            if (_unitsForDisplay.Remove(ident, out var entry) && entry.Icon != null)
                PoolManagerUtils.PushPrefab(s_pool, entry.Icon);
        }

        foreach (var unit in nearest)
        {
            string sprite = SpriteOf(unit);
            // Only the sprite is renewed, as the relation to the role can change while the unit
            // stays near; Update sets the position.
            if (_unitsForDisplay.TryGetValue(unit.mstrIdent, out var entry))
                entry.Icon.GetComponent<UISprite>()!.spriteName = sprite;
            else if (AddIcon(sprite, _map!.ToMap(unit.Position), unit.mstrIdent).OrNull() is { } icon)
                _unitsForDisplay.Add(unit.mstrIdent, (icon, unit));
        }
    }

    /// <summary>Whether an object can have a mark: another player, a chest or a custom NPC, unless it is dead.</summary>
    private static bool IsShown(CGameObject unit) =>
        unit is not CRoleObject && !unit.Dead && unit.mVisualTrans != null
        && (unit is CPlayerObject || CNpcObject.bObjIsPickUpBox(unit) || CNpcObject.bCustomNpc(unit));

    /// <summary>
    /// The order of the cases decides. An enemy is recognised before a chest, so a hostile chest
    /// that is no custom NPC gets "unit_red", and a player who is both team member and friend gets
    /// the sprite for the team.
    /// </summary>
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
