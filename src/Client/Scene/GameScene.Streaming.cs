using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Units;
using Orrin.Engine.Assets;

namespace Orrin.Client.Scene;

/// <summary>
/// Lets the scene come and go around the viewer, a little in each frame. Distances are measured on the map; what is hidden comes back a
/// little nearer than it went.
/// </summary>
public partial class GameScene
{
    private const int VisibleTilePerFrame = 1;
    private const int TilesWhileLoading = 32;
    private const int UnitsWhileLoading = 96;
    private const int FramesBetweenBodies = 3;
    private const int FramesBetweenRegions = 30;
    private const int FramesBetweenModelChecks = 30;
    private const int FramesBetweenSweeps = 12000;

    /// <summary>How far the viewer goes before the regions are looked at again.</summary>
    private const float RegionStep = 6;

    /// <summary>In a crowd of strangers models would change hands all the time, if it were enough to be a little nearer.</summary>
    private const float MuchNearer = 0.5f;

    /// <summary>Hidden tiles and things are dropped when they are so much further away than they are seen.</summary>
    private const float TileMargin = 8;
    private const float DropMargin = 10;

    private int _frame;
    private int _bodiesShown;
    private int _awaitedRegions;
    private bool _hasHiddenTiles;
    private Vector3 _regionsSeenFrom;

    /// <summary>The viewer, on the ground.</summary>
    public Vector3 eyePos { get; private set; }

    /// <summary>How many things may appear in a frame.</summary>
    public int visibleStaticUnitPerFrameLimit { get; private set; } = SystemSetting.visibleStaticUnitNumPerFrame;

    /// <summary>Moving units block the cells on which they stand.</summary>
    public bool enableDynamicGrid { get; set; }

    /// <summary>Once a frame, with the place of the player's role or of a cutscene's camera.</summary>
    public void UpdateView(Vector3 eyePos)
    {
        if (destroyed || !readCompalte || !loadTerrainTextureComplate || !FindCamera())
            return;
        this.eyePos = eyePos with { Y = SampleHeight(eyePos, interpolation: true) };
        if (_frame == 0)
        {
            MakeRoots();
            UpdateCullingDis();
            LoadLightmaps();
            LoadRegions();
        }
        if (!loadSceneComplate)
            UpdateLoading();

        mapPath?.Update();
        if (_frame % FramesBetweenRegions == 0 || !loadSceneComplate || Vector3.Distance(this.eyePos, _regionsSeenFrom) > RegionStep)
        {
            _regionsSeenFrom = this.eyePos;
            UpdateRegions();
        }
        UpdateTiles();
        UpdateUnits();
        UpdateLook();
        if (++_frame % FramesBetweenSweeps == 0)
            Bundles.Sweep();
    }

    /// <summary>Moves the bodies. In every fixed step.</summary>
    public void UpdateDynamicUnitsPos()
    {
        for (int i = 0; i < units.Count; i++)
            (units[i] as DynamicUnit)?.MoveEngine();
    }

    /// <summary>Takes over how far the settings let one see.</summary>
    public void UpdateCullingDis()
    {
        terrainConfig.tileCullingFactor = SystemSetting.tileCullingFactor;
        terrainConfig.dynamicCullingFactor = SystemSetting.dynamicCullingFactor;
        foreach (var region in regionsMap.Values)
            region?.UpdateViewRange();
        foreach (var unit in units)
        {
            if (unit is DynamicUnit body)
                body.SetCullingDistance(0);
        }
        UpdateRegions();
        UpdateFog();
    }

    public void UpdateVisibleStaticUnitPerFrameLimit() =>
        visibleStaticUnitPerFrameLimit = SystemSetting.visibleStaticUnitNumPerFrame;

    private void UpdateUnits()
    {
        UpdatePlaced();
        dynamicUnits.Clear();
        var (toShow, toHide) =
            (loadSceneComplate ? visibleStaticUnitPerFrameLimit : Math.Max(visibleStaticUnitPerFrameLimit, UnitsWhileLoading), 1);
        GameObjectUnit? furthest = null;
        // Hooks of what appears may add units.
        int count = units.Count;
        for (int i = 0; i < count; i++)
        {
            var unit = units[i];
            if (unit is DynamicUnit body)
            {
                dynamicUnits.Add(body);
                continue;
            }

            unit.viewDistance = FlatDistance(eyePos, unit.center);
            if (unit.visible)
                HideIfFar(unit, ref toHide);
            else if (!unit.willRemoved)
                ShowIfNear(unit, ref toShow);
            else if (loadSceneComplate && unit.viewDistance > unit.far + DropMargin && unit.viewDistance > (furthest?.viewDistance ?? 0))
                furthest = unit;
        }
        if (furthest is not null)
            RemoveStaticUnit(furthest);
        UpdateBodies();
    }

    private void HideIfFar(GameObjectUnit unit, ref int left)
    {
        if (!terrainConfig.enableCulling || unit.viewDistance <= unit.far || left == 0)
            return;
        left--;
        unit.Invisible();
        unit.active = false;
        unit.willRemoved = !unit.needExtendCulling;
    }

    private void ShowIfNear(GameObjectUnit unit, ref int left)
    {
        if (terrainConfig.enableCulling && (left == 0 || unit.viewDistance >= unit.near))
            return;
        left--;
        unit.active = true;
        unit.Visible();
    }

    /// <summary>One of the NPCs that the client places comes and one goes in a frame.</summary>
    private void UpdatePlaced()
    {
        var (toShow, toHide) = (1, 1);
        foreach (var unit in specStaticUnits)
        {
            unit.viewDistance = FlatDistance(eyePos, unit.center);
            if (!unit.visible)
                ShowIfNear(unit, ref toShow);
            else
                HideIfFar(unit, ref toHide);
            if (!unit.visible && unit.ins != null && unit.viewDistance > unit.far + DropMargin)
                unit.DestroyStaticIns();
        }
    }

    private void UpdateBodies()
    {
        if (_frame % FramesBetweenBodies == 0)
            _bodiesShown = 0;
        DynamicUnit? nearest = null, leaving = null;
        foreach (var body in dynamicUnits)
        {
            UpdateBody(body);
            if (body.willRemoved)
                leaving = leaving is null || body.viewDistance > leaving.viewDistance ? body : leaving;
            else if (!body.visible && !IsDivingPartner(body) && body.viewDistance < (nearest?.viewDistance ?? float.MaxValue))
                nearest = body;
        }

        if (nearest is not null && _bodiesShown == 0 && (!terrainConfig.enableCulling || nearest.viewDistance < nearest.near))
        {
            _bodiesShown++;
            nearest.Visible();
        }
        if (leaving is not null)
            RemoveDynamicUnit(leaving, cache: true, immediately: true);
        if (_frame % FramesBetweenModelChecks == 0)
            ChooseModels();
    }

    private void UpdateBody(DynamicUnit body)
    {
        body.SetCullingWeight();
        body.UpdateShadow();
        body.viewDistance = FlatDistance(eyePos, body.position);
        if (IsDivingPartner(body) || terrainConfig.enableCulling && body.viewDistance > body.far)
            body.Invisible();
        // People pass through each other in some places, and only those nearby matter; ways lead round a building from afar.
        bool blocks = body.isCollider && body.grids is null
            && (body.Walls > 0 || enableDynamicGrid && body.viewDistance < terrainConfig.collisionComputeRange);
        mapPath?.SetDynamicCollisionForDynamic(body, isRemove: !blocks);
    }

    private static bool IsDivingPartner(DynamicUnit body) => body.underwater && body.dynamicUnitType == DynamicUnitType.Partner;

    /// <summary>
    /// The dearest players have the good models, and wear what they have put on; not those who came first. One exchange at a time.
    /// </summary>
    private void ExchangeModels()
    {
        DynamicUnit? poor = null, good = null;
        foreach (var body in dynamicUnits)
        {
            if (body is { visible: true, fbxType: FBXType.LD } && (poor is null || IsDearer(body, poor)))
                poor = body;
            else if (body.fbxType == FBXType.HD && (good is null || !body.visible || (good.visible && IsDearer(good, body))))
                good = body;
        }

        if (poor is null)
            return;
        if (!ObjectManager.HasGoodModelLeft)
        {
            // Who isn't seen needs none.
            if (good is null || (good.visible && !IsDearer(poor, good, MuchNearer)))
                return;
            good.destroyFbxListene?.Invoke();
        }
        poor.destroyFbxListene?.Invoke();
        // The other one is granted what is left right after this.
        poor.createFbxListene?.Invoke();
    }

    /// <param name="share">Among equals the nearer one is dearer, if he is at no more than this share of the other's distance.</param>
    private static bool IsDearer(DynamicUnit one, DynamicUnit other, float share = 1) =>
        one.cullingCount == other.cullingCount ? one.viewDistance < other.viewDistance * share : one.cullingCount > other.cullingCount;

    /// <summary>Whoever has a model counts as much nearer.</summary>
    private static float DistanceForModel(DynamicUnit body) => body.hasFBXIns ? body.viewDistance * MuchNearer : body.viewDistance;

    /// <summary>
    /// Only so many players have a model, the dearest first, and among equals the nearest: nobody stands unseen before the player.
    /// </summary>
    private void ChooseModels()
    {
        dynamicUnits.Sort(static (left, right) => left.cullingCount == right.cullingCount
            ? DistanceForModel(left).CompareTo(DistanceForModel(right))
            : right.cullingCount.CompareTo(left.cullingCount));
        ExchangeModels();
        int players = 0;
        foreach (var body in dynamicUnits)
        {
            if (!body.visible)
                continue;
            bool isPlayer = body.dynamicUnitType is DynamicUnitType.Player or DynamicUnitType.LowPlayer or DynamicUnitType.Partner;
            bool hasModel = !isPlayer || ObjectManager.CheckScreenCount(players++);
            (hasModel ? body.createFbxListene : body.destroyFbxListene)?.Invoke();
        }
    }
}
