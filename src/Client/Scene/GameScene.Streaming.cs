using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Units;
using Orrin.Engine.Assets;

namespace Orrin.Client.Scene;

/// <summary>
/// Streams the scene around the viewer, a little in each frame. View distances are horizontal. Things appear at a shorter distance than the
/// one at which they vanish.
/// </summary>
public partial class GameScene
{
    private const int TilesPerFrame = 1;
    private const int TilesPerFrameWhileLoading = 32;
    private const int UnitsPerFrameWhileLoading = 96;
    private const int FramesBetweenShownBodies = 3;
    private const int FramesBetweenRegionUpdates = 30;
    private const int FramesBetweenModelChecks = 30;
    private const int FramesBetweenBundleSweeps = 12000;

    /// <summary>The regions are also updated when the viewer has moved this far.</summary>
    private const float RegionUpdateStep = 6;

    /// <summary>
    /// With equal weights, a player takes over the model of another visible one only when nearer than this share of the other's distance.
    /// Otherwise models would change hands all the time in a crowd.
    /// </summary>
    private const float TakeoverShare = 0.5f;

    /// <summary>By how much the distance of a tile or a hidden thing must exceed its <c>far</c> before it is removed.</summary>
    private const float TileRemovalMargin = 8;
    private const float RemovalMargin = 10;

    private int _frame;
    private int _bodiesShown;
    private int _pendingRegions;
    private bool _hasHiddenTiles;
    private Vector3 _regionsUpdatedAt;

    /// <summary>The viewer's position on the ground.</summary>
    public Vector3 eyePos { get; private set; }

    /// <summary>How many things may appear in a frame once the scene is loaded.</summary>
    public int visibleStaticUnitPerFrameLimit { get; private set; } = SystemSetting.visibleStaticUnitNumPerFrame;

    /// <summary>Whether characters can block cells.</summary>
    public bool enableDynamicGrid { get; set; }

    /// <summary>Call it once a frame with the viewer's position.</summary>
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
        if (_frame % FramesBetweenRegionUpdates == 0 || !loadSceneComplate
            || Vector3.Distance(this.eyePos, _regionsUpdatedAt) > RegionUpdateStep)
        {
            _regionsUpdatedAt = this.eyePos;
            UpdateRegions();
        }
        UpdateTiles();
        UpdateUnits();
        UpdateLook();
        if (++_frame % FramesBetweenBundleSweeps == 0)
            Bundles.CollectGarbage();
    }

    /// <summary>Moves the bodies. Call it in every fixed step.</summary>
    public void UpdateDynamicUnitsPos()
    {
        for (int i = 0; i < units.Count; i++)
            (units[i] as DynamicUnit)?.MoveEngine();
    }

    /// <summary>Applies the view distances of the settings.</summary>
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
        UpdatePlacedNpcs();
        dynamicUnits.Clear();
        var (toShow, toHide) =
            (loadSceneComplate ? visibleStaticUnitPerFrameLimit : Math.Max(visibleStaticUnitPerFrameLimit, UnitsPerFrameWhileLoading), 1);
        GameObjectUnit? furthest = null;
        // Callbacks of units that appear may add further ones.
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
            else if (loadSceneComplate && unit.viewDistance > unit.far + RemovalMargin && unit.viewDistance > (furthest?.viewDistance ?? 0))
                furthest = unit;
        }
        if (furthest is not null)
            RemoveStaticUnit(furthest);
        UpdateBodies();
    }

    private void HideIfFar(GameObjectUnit unit, ref int remaining)
    {
        if (!terrainConfig.enableCulling || unit.viewDistance <= unit.far || remaining == 0)
            return;
        remaining--;
        unit.Invisible();
        unit.active = false;
        unit.willRemoved = !unit.needExtendCulling;
    }

    private void ShowIfNear(GameObjectUnit unit, ref int remaining)
    {
        if (terrainConfig.enableCulling && (remaining == 0 || unit.viewDistance >= unit.near))
            return;
        remaining--;
        unit.active = true;
        unit.Visible();
    }

    private void UpdatePlacedNpcs()
    {
        var (toShow, toHide) = (1, 1);
        foreach (var unit in specStaticUnits)
        {
            unit.viewDistance = FlatDistance(eyePos, unit.center);
            if (!unit.visible)
                ShowIfNear(unit, ref toShow);
            else
                HideIfFar(unit, ref toHide);
            if (!unit.visible && unit.ins != null && unit.viewDistance > unit.far + RemovalMargin)
                unit.DestroyStaticIns();
        }
    }

    private void UpdateBodies()
    {
        if (_frame % FramesBetweenShownBodies == 0)
            _bodiesShown = 0;
        DynamicUnit? nearest = null, leaving = null;
        foreach (var body in dynamicUnits)
        {
            UpdateBody(body);
            if (body.willRemoved)
                leaving = leaving is null || body.viewDistance > leaving.viewDistance ? body : leaving;
            else if (!body.visible && !IsDivingPartner(body) && (!terrainConfig.enableCulling || body.viewDistance < body.near)
                && body.viewDistance < (nearest?.viewDistance ?? float.MaxValue))
                nearest = body;
        }

        if (nearest is not null && _bodiesShown == 0)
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
        // The cells of gates are set elsewhere. Buildings block theirs from afar, too, so that paths avoid them; other bodies only do so
        // near the viewer, and not while the role is in a safe area.
        bool blocks = body.isCollider && body.grids is null
            && (body.WallRadius > 0 || enableDynamicGrid && body.viewDistance < terrainConfig.collisionComputeRange);
        mapPath?.SetDynamicCollisionForDynamic(body, isRemove: !blocks);
    }

    private static bool IsDivingPartner(DynamicUnit body) => body.underwater && body.dynamicUnitType == DynamicUnitType.Partner;

    /// <summary>
    /// Gives the detailed models, which show a player's equipment, to the players with the highest priority. Exchanges at most one.
    /// </summary>
    private void ExchangeModels()
    {
        DynamicUnit? candidate = null, owner = null;
        foreach (var body in dynamicUnits)
        {
            if (body is { visible: true, fbxType: FBXType.LD } && (candidate is null || HasPriority(body, candidate)))
                candidate = body;
            else if (body.fbxType == FBXType.HD && (owner is null || !body.visible || (owner.visible && HasPriority(owner, body))))
                owner = body;
        }

        if (candidate is null)
            return;
        if (!ObjectManager.CanAddDetailedModel)
        {
            // A hidden owner doesn't need its model.
            if (owner is null || (owner.visible && !HasPriority(candidate, owner, TakeoverShare)))
                return;
            owner.destroyFbxListene?.Invoke();
        }
        candidate.destroyFbxListene?.Invoke();
        // Loaded at once, or another player might take the free place for a detailed model.
        candidate.createFbxListene?.Invoke();
    }

    /// <param name="distanceShare">With equal weights, the body must be nearer than this share of the other's distance.</param>
    private static bool HasPriority(DynamicUnit body, DynamicUnit other, float distanceShare = 1) =>
        body.cullingCount == other.cullingCount
            ? body.viewDistance < other.viewDistance * distanceShare
            : body.cullingCount > other.cullingCount;

    /// <summary>A body that has a model counts as nearer, so that models seldom change hands.</summary>
    private static float DistanceForModel(DynamicUnit body) => body.hasFBXIns ? body.viewDistance * TakeoverShare : body.viewDistance;

    /// <summary>Limits the number of players that have a model. Their weight counts first, then their distance.</summary>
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
