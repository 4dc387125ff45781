using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Resources;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>An arrow at the role that shows the way. What it shows is the same for a new body of the role.</summary>
public sealed class DirectionArrowForWorld : Component
{
    public enum ArrowTargetType
    {
        None = 0,

        /// <summary>A place.</summary>
        Vector = 1,

        /// <summary>A node.</summary>
        Transform = 2,
    }

    public enum ArrowDirType
    {
        WithDirY = 0,
        WithY = 1,
        WithoutY = 2,
    }

    private const float SecondsBetweenLooks = 0.3f;

    private static bool s_isWanted;
    private static Vector3 s_place;
    private static Node? s_node;

    private float _nearest;
    private float _furthest;
    private float _untilLook;
    private bool _hasOrdered;
    private Node? _arrow;

    // In the guided battle they mark the place itself: the way to it, and that one is there.
    private Node? _mark;
    private Node? _markThere;

    /// <summary>In the guided battle, marks the place itself too.</summary>
    public static bool showGuidePoint { get; set; }

    /// <summary>Someone talks, or the world has the stage.</summary>
    private static bool IsInTheWay =>
        UIManager.GetPanelScript<TaskDialoguePanel>()?.IsShow() == true || UIManager.GetPanelScript<MomentPanel>()?.IsShow() == true;

    /// <summary>
    /// Who fights for a quest is where he should be, and its place is only a point between his enemies. Battles have places to win.
    /// </summary>
    private static bool IsAmongEnemies => ObjectManager.mRole is { fightState: not 0, Battle: null };

    /// <param name="args">The place or the node.</param>
    public static void SetTarget(ArrowTargetType type, ArrowDirType dirType, params object?[]? args)
    {
        if (args is not [{ } target, ..])
            return;
        s_node = type == ArrowTargetType.Transform ? target as Node : null;
        if (target is Vector3 place)
            s_place = place;
        if (!GameSceneManager.IsSecretScene())
            s_isWanted = true;
    }

    public void Init()
    {
        _nearest = UtilTools.FloatParse(GameConfigManager.GetStrVal("MinDisArrowPrompt"), 3);
        _furthest = UtilTools.FloatParse(GameConfigManager.GetStrVal("MaxDisArrowPrompt"), 30);
        if (_hasOrdered)
            return;
        _hasOrdered = true;
        ResourceManagerEx.LoadRes(ResourceDefine.OtherPath + "DirArrow", TakeArrow, LoadedWeight.Low, TYPERES.ETE_PREFAB);
        EffectControl.LoadEffectAsset("EModel_Guide", args => _mark = TakeMark(args[0] as Node), ignore: true);
        EffectControl.LoadEffectAsset("EModel_GuideEnd", args => _markThere = TakeMark(args[0] as Node), ignore: true);
    }

    public void SetArrowState(bool real)
    {
        s_isWanted = real;
        if (_arrow != null)
            _arrow.Active = real;
    }

    protected override void OnFrame()
    {
        if (!s_isWanted || _arrow == null)
            return;
        if (s_node != null)
            s_place = s_node.Position;

        // Quests name places without their height.
        var way = (s_place - Node.Position) with { Y = 0 };
        if (_arrow.Active && way != Vector3.Zero)
            _arrow.Rotation = Angles.LookAlong(way);

        _untilLook -= (float)World.Clock.FrameTime;
        if (_untilLook > 0)
            return;
        _untilLook = SecondsBetweenLooks;
        float distance = way.Length();
        bool isOnWay = distance >= _nearest && distance < _furthest && !SequenceControl.isTotlePlaying && !IsInTheWay;
        bool isGuided = GameSceneManager.bInBattleGuideScene();
        _arrow.Active = isOnWay && (isGuided || !IsAmongEnemies);
        if (isGuided)
            ShowMarks(isOnWay);
    }

    protected override void OnDestroyed()
    {
        if (_arrow != null)
            DestroyUtils.GameDestory(_arrow, false, "");
        EffectControl.DestroyEffect(_mark);
        EffectControl.DestroyEffect(_markThere);
        s_node = null;
    }

    private void TakeArrow(params object?[] args)
    {
        if (IsDestroyed || CacheObjects.Instantiate(args[0]) is not { } arrow)
        {
            DestroyUtils.AssetDestroy(args[0]);
            return;
        }
        arrow.AttachTo(Node);
        arrow.LocalPosition = new(0, 0.3f, 0);
        arrow.Active = false;
        _arrow = arrow;
    }

    private void ShowMarks(bool isOnWay)
    {
        Show(_mark, isOnWay && showGuidePoint);
        Show(_markThere, !isOnWay && showGuidePoint);
    }

    private static void Show(Node? mark, bool isShown)
    {
        if (mark == null)
            return;
        mark.Position = s_place;
        mark.Active = isShown;
    }

    private Node? TakeMark(Node? mark)
    {
        if (IsDestroyed)
        {
            EffectControl.DestroyEffect(mark);
            return null;
        }
        if (mark != null)
            mark.Active = false;
        return mark;
    }
}
