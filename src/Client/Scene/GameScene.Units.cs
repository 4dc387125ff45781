using System.Numerics;
using Orrin.Client.Scene.Files;
using Orrin.Client.Units;

namespace Orrin.Client.Scene;

/// <summary>Everything in the scene: things, which stay in their place, and bodies, which can move.</summary>
public partial class GameScene
{
    private const int FirstBodyId = 500000;

    /// <summary>The view distance of NPCs and statues that the client itself places.</summary>
    private const float PlacedViewDistance = 100;

    /// <summary>The things that were made from region files, by their id.</summary>
    private readonly Dictionary<int, GameObjectUnit> _things = [];

    /// <summary>The things near the viewer, the statues, and all bodies.</summary>
    public List<GameObjectUnit> units { get; } = [];

    public Dictionary<int, GameObjectUnit> unitsMap { get; } = [];

    /// <summary>NPCs that the client places by itself.</summary>
    public List<GameObjectUnit> specStaticUnits { get; } = [];

    /// <summary>The bodies among the units, as of the last frame.</summary>
    public List<DynamicUnit> dynamicUnits { get; } = [];

    /// <summary>The body of the player's own role.</summary>
    public DynamicUnit? mainUnit { get; set; }

    /// <summary>
    /// The last number given to a unit, also by the scene's file. The id of a body is its number plus <see cref="FirstBodyId"/>.
    /// </summary>
    public int unitIdCount { get; private set; }

    /// <summary>False when its id is taken.</summary>
    public bool AddUnit(GameObjectUnit unit)
    {
        if (!unitsMap.TryAdd(unit.createID, unit))
            return false;
        unit.active = true;
        units.Add(unit);
        return true;
    }

    public GameObjectUnit? FindUnit(int cID) => unitsMap.GetValueOrDefault(cID);

    /// <summary>A thing of the region files, whether it is in view or not.</summary>
    public GameObjectUnit? FindUnitInTiles(int createID) => _things.GetValueOrDefault(createID);

    public GameObjectUnit? FindUnit(string name) => units.Find(unit => unit.ins.OrNull()?.Name == name);

    /// <summary>Adds a thing that its tile has found near the viewer.</summary>
    public void CreateStaticUnit(GameObjectUnit unit)
    {
        if (!AddUnit(unit))
            unit.active = true;
    }

    /// <summary>Places an NPC from the scene's table.</summary>
    public GameObjectUnit CreateSpecStaticUnit(TplSceneFuncNpc data)
    {
        var position = new Vector3(data.x, 0, data.z);
        position.Y = SampleHeight(position, interpolation: true);
        var unit = SetUpPlaced(new PlacedNpc(++unitIdCount, data), position);
        unit.active = true;
        specStaticUnits.Add(unit);
        return unit;
    }

    /// <summary>Places a statue whose model is there already.</summary>
    /// <param name="callback">Called each time it is shown.</param>
    public GameObjectUnit CreateSpecStaticUnit(Vector3 position, Node fbx, Action<Node>? callback)
    {
        var unit = SetUpPlaced(new GameObjectUnit(++unitIdCount), position);
        unit.ins = fbx;
        unit.ActiveWorshipCallBack = callback;
        fbx.SetParent(root.Node);
        AddUnit(unit);
        unit.Visible();
        return unit;
    }

    /// <summary>Makes a body. It is shown when the viewer is near enough.</summary>
    /// <param name="dynamiCullingDistance">Its view distance; 0 or less stands for the scene's.</param>
    public DynamicUnit CreateDynamicUnit(
        Vector3 position, string prePath, float radius = 0.5f, int uType = 0, float dynamiCullingDistance = -1)
    {
        var unit = DynamicUnit.Create(this, position, ++unitIdCount + FirstBodyId, prePath, radius, dynamiCullingDistance);
        AddUnit(unit);
        return unit;
    }

    /// <summary>Removes a thing from the scene. Unless it is destroyed, its tile keeps it.</summary>
    public void RemoveStaticUnit(GameObjectUnit unit, bool destroy = false)
    {
        unit.visible = unit.active = false;
        if (unitsMap.Remove(unit.createID))
            units.Remove(unit);
        if (destroy)
            unit.Destroy();
        else
            unit.DestroyStaticIns();
    }

    /// <summary>Removes a body at once, or marks it for removal. One marked body is removed in each frame.</summary>
    public void RemoveDynamicUnit(DynamicUnit unit, bool cache, bool immediately)
    {
        if (!unitsMap.ContainsKey(unit.createID))
            return;
        if (!immediately)
        {
            unit.Stop();
            unit.willRemoved = true;
            return;
        }

        unitsMap.Remove(unit.createID);
        units.Remove(unit);
        mapPath?.SetDynamicCollisionForDynamic(unit, isRemove: true);
        if (mainUnit == unit)
            mainUnit = null;
        unit.Invisible();
        unit.Destroy();
    }

    /// <summary>Removes all bodies that are marked for removal.</summary>
    public void RemvoeWillRemoveDynUnits()
    {
        foreach (var unit in units.FindAll(unit => unit is DynamicUnit { willRemoved: true }))
            RemoveDynamicUnit((DynamicUnit)unit, cache: true, immediately: true);
    }

    /// <summary>The thing that a record describes. Several tiles may have a record of the same one.</summary>
    internal GameObjectUnit GetOrCreateUnit(UnitRecord record)
    {
        if (!_things.TryGetValue(record.Id, out var unit))
            _things.Add(record.Id, unit = GameObjectUnit.Create(this, record));
        return unit;
    }

    private GameObjectUnit SetUpPlaced(GameObjectUnit unit, Vector3 position)
    {
        (unit.scene, unit.position, unit.center) = (this, position, position);
        unit.needExtendCulling = true;
        (unit.near, unit.far) = (PlacedViewDistance, PlacedViewDistance + GameObjectUnit.HideMargin);
        return unit;
    }

    private void DestroyUnits()
    {
        foreach (var unit in units.ToArray())
        {
            if (unit is DynamicUnit body)
                RemoveDynamicUnit(body, cache: false, immediately: true);
            else
                RemoveStaticUnit(unit, destroy: true);
        }
        SpecialCullingManager.RecycleNpcObj();
        specStaticUnits.ForEach(unit => unit.Destroy());
        specStaticUnits.Clear();
        dynamicUnits.Clear();
        _things.Clear();
    }
}
