/*
 * Guides the player with an arrow attached to this component's node. SetTarget keeps the target in
 * static fields, so callers need no instance, while Init starts loading the arrow and two marks,
 * whose callbacks fill the instance fields later. OnFrame then turns the arrow and, at intervals,
 * decides whether arrow and marks are visible. OnDestroyed releases the loaded nodes.
 */
using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Resources;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>An arrow at the role that points to a target.</summary>
public sealed class DirectionArrowForWorld : Component
{
    public enum ArrowTargetType
    {
        None = 0,

        /// <summary>A position.</summary>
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

    private const float UpdateSeconds = 0.3f;

    /// <summary>
    /// Means that an arrow is wanted, not that it is visible: OnFrame may still hide it because of
    /// distance, dialogue or fighting.
    /// </summary>
    private static bool s_isShown;
    private static Vector3 s_position;
    private static Node? s_targetNode;

    private float _minDistance;
    private float _maxDistance;
    private float _secondsToUpdate;
    private bool _isRequested;
    private Node? _arrow;

    // Both mark the target for showGuidePoint. ShowMarks chooses one of them.
    private Node? _mark;
    private Node? _arrivalMark;

    /// <summary>In the first battle, also marks the target itself.</summary>
    public static bool showGuidePoint { get; set; }

    /// <summary>Whether a dialogue or a milestone is shown.</summary>
    private static bool IsDialogueOpen =>
        UIManager.GetPanelScript<TaskDialoguePanel>()?.IsShow() == true || UIManager.GetPanelScript<MomentPanel>()?.IsShow() == true;

    /// <summary>
    /// Whether the role fights outside of battles. It has then usually arrived: the quest's position is just a point between the enemies.
    /// </summary>
    private static bool IsFightingInWorld => ObjectManager.mRole is { fightState: not 0, Battle: null };

    /// <param name="args">The position or the node.</param>
    public static void SetTarget(ArrowTargetType type, ArrowDirType dirType, params object?[]? args)
    {
        // A missing, empty or null-led argument list leaves the previous target in place.
        if (args is not [{ } target, ..])
            return;
        // A position must clear the node, or OnFrame would overwrite it with the node's position.
        s_targetNode = type == ArrowTargetType.Transform ? target as Node : null;
        if (target is Vector3 position)
            s_position = position;
        if (!GameSceneManager.IsSecretScene())
            s_isShown = true;
    }

    public void Init()
    {
        _minDistance = UtilTools.FloatParse(GameConfigManager.GetStrVal("MinDisArrowPrompt"), 3);
        _maxDistance = UtilTools.FloatParse(GameConfigManager.GetStrVal("MaxDisArrowPrompt"), 30);
        // Another call rereads the limits but doesn't load again, since a second arrow would
        // replace the first in its field and leave it undestroyed.
        if (_isRequested)
            return;
        _isRequested = true;
        ResourceManagerEx.LoadRes(ResourceDefine.OtherPath + "DirArrow", TakeArrow, LoadedWeight.Low, TYPERES.ETE_PREFAB);
        EffectControl.LoadEffectAsset("EModel_Guide", args => _mark = TakeMark(args[0] as Node), ignore: true);
        EffectControl.LoadEffectAsset("EModel_GuideEnd", args => _arrivalMark = TakeMark(args[0] as Node), ignore: true);
    }

    public void SetArrowState(bool real)
    {
        s_isShown = real;
        // Hiding must happen here, because OnFrame returns early once the flag is false.
        if (_arrow != null)
            _arrow.Active = real;
    }

    protected override void OnFrame()
    {
        if (!s_isShown || _arrow == null)
            return;
        // Copied in each frame to follow a moving node. Without a node, the last position stays
        // the target.
        if (s_targetNode != null)
            s_position = s_targetNode.Position;

        // Most quests give positions without a height.
        var offset = (s_position - Node.Position) with { Y = 0 };
        // A zero offset has no direction to look along.
        if (_arrow.Active && offset != Vector3.Zero)
            _arrow.Rotation = Angles.LookAlong(offset);

        _secondsToUpdate -= (float)World.Clock.FrameTime;
        if (_secondsToUpdate > 0)
            return;
        _secondsToUpdate = UpdateSeconds;
        float distance = offset.Length();
        // The height is already removed, so a target 3 across, 50 up and 4 ahead is at distance 5.
        // With limits of 3 and 30, 3 is in range and 30 is not.
        bool isInRange = distance >= _minDistance && distance < _maxDistance && !SequenceControl.isTotlePlaying && !IsDialogueOpen;
        bool isGuided = GameSceneManager.bInBattleGuideScene();
        _arrow.Active = isInRange && (isGuided || !IsFightingInWorld);
        if (isGuided)
            ShowMarks(isInRange);
    }

    protected override void OnDestroyed()
    {
        if (_arrow != null)
            DestroyUtils.GameDestory(_arrow, false, "");
        EffectControl.DestroyEffect(_mark);
        EffectControl.DestroyEffect(_arrivalMark);
        // The flag and the last position are static and stay set for a later instance.
        s_targetNode = null;
    }

    private void TakeArrow(params object?[] args)
    {
        // Loading may finish after this component is destroyed. The asset is then released instead
        // of leaving an arrow without an owner.
        if (IsDestroyed || CacheObjects.Instantiate(args[0]) is not { } arrow)
        {
            DestroyUtils.AssetDestroy(args[0]);
            return;
        }
        arrow.AttachTo(Node);
        arrow.LocalPosition = new(0, 0.3f, 0);
        // Hidden until OnFrame has checked the distance.
        arrow.Active = false;
        _arrow = arrow;
    }

    private void ShowMarks(bool isInRange)
    {
        Show(_mark, isInRange && showGuidePoint);
        // Out of range also covers a target that is too far away, a dialogue or a playing
        // sequence.
        Show(_arrivalMark, !isInRange && showGuidePoint);
    }

    private static void Show(Node? mark, bool isShown)
    {
        if (mark == null)
            return;
        mark.Position = s_position;
        mark.Active = isShown;
    }

    private Node? TakeMark(Node? mark)
    {
        if (IsDestroyed)
        {
            EffectControl.DestroyEffect(mark);
            // Null keeps the field from holding a destroyed effect.
            return null;
        }
        if (mark != null)
            mark.Active = false;
        return mark;
    }
}
