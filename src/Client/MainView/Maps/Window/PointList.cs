/*
 * Fills the side list of the map, where one tag at a time is unfolded and its points appear as
 * pooled rows below it. OnInit copies a tag for each type of the scene, and OnOpen unfolds the
 * first. Unfold folds the previous tag, returns its rows, gathers the new points and leaves it to
 * a short timer to call Fill. Clicks on rows go to OnClickRow, which works with PointMarks for the
 * selection and with the map's controller for the route.
 */
using Orrin.Client.Resources;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView.Maps;

/// <summary>
/// The list of places, NPCs and players, with a tag for each type. The first click on a place or NPC selects it, the second sends the
/// role there.
/// </summary>
public sealed class PointList : MapPart
{
    /// <summary>
    /// Points of this type come from the players in view and not from the scene's configuration,
    /// and their REM2 holds a player's name instead of a text key.
    /// </summary>
    internal const int PlayersType = 4;
    private const string FillTimer = "MapKey";
    private static readonly string s_pool = PoolManagerUtils.PoolKey.Prefab_MapPanelSpecialPoint;

    private readonly List<TypeTagInfo> _tags = [];
    private readonly List<SpecialPointInfo> _rows = [];
    private TypeTagInfo? _openTag;
    private SpecialPointInfo? _selectedRow;

    protected internal override void OnInit()
    {
        PoolManagerUtils.CreatePrefabPool(s_pool, Need("ViewPoint/Clones/SpecialPoint"), destory: true);
        Need("TypeTag").Active = Need("ViewPoint").Active = false;
        foreach (int type in Map.sceneIdData?.types ?? [])
        {
            var tag = Need("TypeTag").Copy(Need("TypeTagParent")).AddComponent<TypeTagInfo>();
            tag.Node.Active = true;
            tag.Open(type, () => Unfold(tag));
            _tags.Add(tag);
        }
    }

    protected internal override void OnOpen()
    {
        if (_tags.Count > 0)
            Unfold(_tags[0]);
    }

    protected internal override void OnClose()
    {
        // The timer is stopped first, since a late Fill would ask for rows from a pool that is
        // already destroyed.
        TimerManager.Destroy(FillTimer);
        Recycle();
        PoolManagerUtils.DestoryPools(s_pool);
    }

    /// <summary>The other players in view.</summary>
    private static List<SpecialPoint> GetPlayerPoints() =>
        Role is { } role
            ? [.. role.playerViewObjDic.Values.OfType<CPlayerObject>()
                .Select(static player => new SpecialPoint { REM2 = player.Name, Type = PlayersType })]
            : [];

    private void Unfold(TypeTagInfo tag)
    {
        // A click on the tag that is already open changes nothing, so the rows and the selection
        // stay.
        if (tag == _openTag)
            return;
        _openTag.OrNull()?.Fold();
        _openTag = tag;
        Recycle();
        var points = tag.Type == PlayersType
            ? GetPlayerPoints()
            : MapConfigManager.GetSpecialPointListByType(GameSceneManager.sceneID, tag.Type);
        tag.Unfold(points.Count, Need("ViewPoint"));
        // The delay lets the tag begin to open first.
        TimerManager.AddDelayTimer(FillTimer, 0.1, _ => Fill(points));
    }

    private void Fill(List<SpecialPoint> points)
    {
        // Points that share a REM2 get a single row, made from the first of them.
        foreach (var point in points.DistinctBy(static point => point.REM2))
        {
            if (PoolManagerUtils.PopPrefab(s_pool).OrNull() is not { } node)
                continue;
            node.Active = true;
            node.AttachTo(Need("Clones"));
            // A node from the pool may have served as a row before and then keeps its component.
            var row = node.GetOrAddComponent<SpecialPointInfo>();
            row.Open(point, () => OnClickRow(row));
            _rows.Add(row);
        }
    }

    private void Recycle()
    {
        _selectedRow = null;
        foreach (var row in _rows)
            PoolManagerUtils.PushPrefab(s_pool, row.Node);
        _rows.Clear();
    }

    private void OnClickRow(SpecialPointInfo row)
    {
        // This has to be compared before _selectedRow is overwritten below, or each click would
        // count as the second.
        bool isAgain = row == _selectedRow;
        _selectedRow.OrNull()?.Choose(false);
        row.Choose(true);
        _selectedRow = row;
        // A player has no place on the map to select, so the first click already leaves the map
        // and opens the player's panel.
        if (row.Point.Type == PlayersType)
        {
            UIManager.HidePanel(Map);
            Features.Character.ThirdRolePanel.Show(row.Point.REM2);
        }
        else if (isAgain)
        {
            Map.mBigmapController?.CreateRoute(row.Point);
        }
        else
        {
            Map.Get<PointMarks>().ShowNpcPointName(row.Point);
        }
    }
}
