/*
 * Places a pooled mark on the scene's picture for each configured point that has a sprite, and
 * keeps track of which one is highlighted. OnOpen creates the marks through Show and hangs the
 * quest icon on the main quest's target if that lies in this scene. A highlight comes from a click
 * on a mark or from PointList, and both go through ShowNpcPointName. The name label and the quest
 * icon are single nodes that move from mark to mark, so OnClose takes them back before the marks
 * return to the pool.
 */
using System.Globalization;
using System.Numerics;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Scene;

namespace Orrin.Client.MainView.Maps;

/// <summary>The marks of the scene's places and NPCs. The first click on one selects it, the second sends the role there.</summary>
public sealed class PointMarks : MapPart
{
    private const float SelectedScale = 1.4f;
    private const int PlaceType = 1;
    private const float NameMargin = 12;
    private const float PlaceMarkSize = 24;
    private const float NpcMarkSize = 19;
    private static readonly string s_pool = PoolManagerUtils.PoolKey.Prefab_MapPanelMarkPoint;

    /// <summary>
    /// Holds each mark for its return to the pool; _marksByName can't serve for that, because a
    /// later point with the same key replaces the earlier one there.
    /// </summary>
    private readonly List<Node> _marks = [];
    private readonly Dictionary<string, Node> _marksByName = [];
    private Node? _enlargedMark;
    /// <summary>
    /// Follows clicks on marks only. A selection in the list enlarges a mark without setting this,
    /// so the next click on that mark still counts as the first.
    /// </summary>
    private Node? _clickedMark;

    /// <summary>Highlights a point's mark.</summary>
    public void ShowNpcPointName(SpecialPoint point)
    {
        var label = Need<Text>("npcPointName");
        if (_enlargedMark != null)
            _enlargedMark.LocalScale = Vector3.One;
        _enlargedMark = _marksByName.GetValueOrDefault(point.REM2);
        // A place already shows its name below its mark, so the shared label is only for other
        // types.
        label.Node.Active = _enlargedMark != null && point.Type != PlaceType;
        // A point without a mark only ends the previous highlight; the marked destination stays as
        // it was.
        if (_enlargedMark == null)
            return;
        Map.mBigmapController?.MarkDestination(_enlargedMark);
        _enlargedMark.LocalScale = new(SelectedScale);
        // As a child of the mark, the label would grow with it; its scale of 1 / 1.4, about 0.71,
        // cancels that and keeps the text at normal size.
        label.Node.AttachTo(_enlargedMark);
        (label.Node.LocalScale, label.Node.Area!.AnchoredPosition) = (new(1 / SelectedScale), new(0, -20));
        label.Content = TextManager.GetNameString(point.REM2)!;
    }

    /// <summary>The key of the NPC or place to which the main quest leads; null without one.</summary>
    public static string? GetMainTaskNpcID() =>
        Role is { } role && role.Get<QuestLog>().taskRecordData.GetMainTask() is { Template: not null } quest
            && role.Get<QuestLog>().GetTaskUrl(quest.taskNo) is { Length: > 0 } link
            ? link.Split(',')[0]
            : null;

    protected internal override void OnInit() => PoolManagerUtils.CreatePrefabPool(s_pool, Need("markPos"), destory: true);

    protected internal override void OnOpen()
    {
        if (GameSceneManager.GetSceneMode() == SceneMode.WorldBoss || Map.sceneIdData is not { } scene)
            return;
        string? questTarget = GetMainTaskNpcID();
        // Places come last, so that the marks of NPCs don't cover their names.
        foreach (var point in scene.SpecialPoints.OrderByDescending(static point => point.Type))
            if (point.Sprite.Length > 0 && PoolManagerUtils.PopPrefab(s_pool).OrNull() is { } mark)
                Show(mark, point, point.REM2 == questTarget && IsInThisScene(point.REM2));
    }

    protected internal override void OnClose()
    {
        // Both nodes may hang on a mark, and would go into the pool and be destroyed with it if
        // they weren't moved back to the window first.
        foreach (string label in (string[])["npcPointName", "taskSprite"])
            Need(label).AttachTo(Node);
        foreach (var mark in _marks)
            PoolManagerUtils.PushPrefab(s_pool, mark);
        PoolManagerUtils.DestoryPools(s_pool);
        _marks.Clear();
        _marksByName.Clear();
        _enlargedMark = _clickedMark = null;
    }

    /// <summary>
    /// The SceneID in the table is an expression, so it is evaluated and written without decimals
    /// before the comparison: a result of 11 becomes "11" and matches scene 11. A target without a
    /// position row is in no scene.
    /// </summary>
    private static bool IsInThisScene(string target) =>
        TemplateManager.GetTemplateData<TargetPositionData>()?.Find(target) is { } position
        && Expression.Express(position.SceneID).ToString("F0", CultureInfo.InvariantCulture) == GameSceneManager.sceneID.ToString();

    private void Show(Node mark, SpecialPoint point, bool isQuestTarget)
    {
        PutOnMap(mark, point.PosX, point.PosZ);
        mark.Name = point.REM2;
        mark.Area!.Size = new(point.Type == PlaceType ? PlaceMarkSize : NpcMarkSize);
        mark.GetComponent<UISprite>()!.spriteName = point.Sprite;
        // This needs the position that PutOnMap has just set, since ShowName works out the shift
        // from the mark's X.
        ShowName(mark.Find("Name")!.GetComponent<Text>()!,
            point.Type == PlaceType ? TextManager.GetNameString(point.REM2)! : "", mark.Area!.AnchoredPosition.X);
        BindButton(mark.GetComponent<Button>(), () => OnClickMark(mark, point), ButtonAniType.none);
        _marks.Add(mark);
        _marksByName[point.REM2] = mark;
        if (!isQuestTarget)
            return;
        var questIcon = Need<UISprite>("taskSprite");
        questIcon.Node.Active = true;
        questIcon.Node.AttachTo(mark);
        questIcon.Node.Area!.AnchoredPosition = new(0, 28);
        questIcon.spriteName = UtilTools.GetTaskSpriteName((int)Role!.Get<QuestLog>().taskRecordData.GetMainTask().status);
    }

    /// <summary>Shows a name below its mark, moved inwards if it would leave the picture.</summary>
    private void ShowName(Text label, string name, float markX)
    {
        label.Content = name;
        // X counts from the middle of the picture. With a width of 600 and a label of 100, maxX is
        // 250 - 12 = 238, so a mark at 280 moves its name by -42 and one at 100 leaves it in
        // place. The lower bound of 0 centres a name that is too wide, and keeps Math.Clamp from
        // throwing because its minimum exceeds its maximum.
        float maxX = Math.Max(0, (Need("regionImage").Area!.Width - label.PreferredWidth) / 2 - NameMargin);
        label.Node.Area!.AnchoredPosition = label.Node.Area.AnchoredPosition with { X = Math.Clamp(markX, -maxX, maxX) - markX };
    }

    private void OnClickMark(Node mark, SpecialPoint point)
    {
        if (mark != _clickedMark)
        {
            _clickedMark = mark;
            ShowNpcPointName(point);
            return;
        }
        Map.mBigmapController?.CreateRoute(point);
        Map.mBigmapController?.MarkDestination(mark);
    }
}
