using System.Numerics;
using Orrin.Engine.Windows.Pointers;
using Orrin.Framework;

namespace Orrin.Client.Ui;

/// <summary>A piece that the player drags to its place. If he drops it elsewhere, it moves back.</summary>
public sealed class DragUIObj : PointerTarget
{
    private Vector2 _start;
    private Vector2 _grip;

    /// <summary>The area in which the piece is dragged; by default its parent.</summary>
    [NotStored]
    public Area? canvas { get; set; }

    /// <summary>The anchored position of the piece's place.</summary>
    [NotStored]
    public Vector3 target { get; set; } = new(99999, 99999, 0);

    /// <summary>Within this distance of its place, the piece moves there by itself.</summary>
    public float nearDis { get; set; } = 5;

    [NotStored]
    public bool reachTarget { get; private set; }

    public Action? reachTargetAction { get; set; }

    private Area Piece => Node.Area!;

    private Vector2 Goal => new(target.X, target.Y);

    protected override void OnFirstFrame() => _start = Piece.AnchoredPosition;

    public override void OnPointerDown(PointerEvent pointer)
    {
        Node.SiblingIndex = Node.Parent!.ChildCount - 1;
        _grip = Piece.AnchoredPosition - PlaceOf(pointer);
    }

    public override void OnDrag(PointerEvent pointer)
    {
        if (reachTarget)
            return;
        var place = _grip + PlaceOf(pointer);
        Piece.AnchoredPosition = Vector2.Distance(place, Goal) < nearDis ? Goal : place;
    }

    public override void OnPointerUp(PointerEvent pointer)
    {
        if (Vector2.Distance(Piece.AnchoredPosition, Goal) > nearDis)
        {
            Piece.AnchoredPosition = _start;
            return;
        }

        reachTarget = true;
        if (Node.GetComponent<Image>() is { } image)
            image.Touchable = false;
        reachTargetAction?.Invoke();
    }

    public override void OnCancel(PointerEvent pointer) => Piece.AnchoredPosition = _start;

    private Vector2 PlaceOf(PointerEvent pointer) => (canvas.OrNull() ?? Node.Parent!.Area)!.ToLocal(pointer.Position);
}
