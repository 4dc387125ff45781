using System.Numerics;
using Orrin.Engine.Windows.Pointers;
using Orrin.Framework;

namespace Orrin.Client.Ui;

/// <summary>A piece that the player drags to a target. If it is dropped elsewhere, it moves back.</summary>
public sealed class DragUIObj : PointerTarget
{
    private Vector2 _startPosition;
    private Vector2 _pointerOffset;

    /// <summary>The area in whose coordinates the piece follows the pointer; by default its parent.</summary>
    [NotStored]
    public Area? canvas { get; set; }

    /// <summary>The anchored position of the target.</summary>
    [NotStored]
    public Vector3 target { get; set; } = new(99999, 99999, 0);

    /// <summary>Within this distance of the target, the piece moves there by itself.</summary>
    public float nearDis { get; set; } = 5;

    [NotStored]
    public bool reachTarget { get; private set; }

    public Action? reachTargetAction { get; set; }

    private Area Piece => Node.Area!;

    private Vector2 TargetPosition => new(target.X, target.Y);

    protected override void OnFirstFrame() => _startPosition = Piece.AnchoredPosition;

    public override void OnPointerDown(PointerEvent pointer)
    {
        Node.SiblingIndex = Node.Parent!.ChildCount - 1;
        _pointerOffset = Piece.AnchoredPosition - PositionOf(pointer);
    }

    public override void OnDrag(PointerEvent pointer)
    {
        if (reachTarget)
            return;
        var position = _pointerOffset + PositionOf(pointer);
        Piece.AnchoredPosition = Vector2.Distance(position, TargetPosition) < nearDis ? TargetPosition : position;
    }

    public override void OnPointerUp(PointerEvent pointer)
    {
        if (Vector2.Distance(Piece.AnchoredPosition, TargetPosition) > nearDis)
        {
            Piece.AnchoredPosition = _startPosition;
            return;
        }

        reachTarget = true;
        if (Node.GetComponent<Image>() is { } image)
            image.Touchable = false;
        reachTargetAction?.Invoke();
    }

    public override void OnCancel(PointerEvent pointer) => Piece.AnchoredPosition = _startPosition;

    private Vector2 PositionOf(PointerEvent pointer) => (canvas.OrNull() ?? Node.Parent!.Area)!.ToLocal(pointer.Position);
}
