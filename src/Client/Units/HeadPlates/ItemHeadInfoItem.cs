using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>The name above an item on the ground.</summary>
[Layout("PlayerHeadPanel/ItemName")]
public sealed class ItemHeadInfoItem : SubItemLogic
{
    private static readonly Vector3 s_offset = new(0, 1.2f, 0);

    private Node? _item;

    public void UpdateUI(Camera mainCamera, Canvas canvas)
    {
        if (Node.Area is not { } area)
            return;
        var position = HeadInfoItem.GetCGameObjPosOnCanvas(_item, mainCamera, canvas, s_offset);
        area.AnchoredPosition = new(position.X, position.Y);
    }

    /// <summary>The arguments are the item's node, its name, and whether that is visible.</summary>
    protected override void OnOpen(params object?[] args)
    {
        if (args is not [var item, string name, bool isShown])
            return;
        _item = item as Node;
        BindText(GetText("Text"), name, translate: false);
        Node.Active = isShown;
    }
}
