/*
 * Labels points of the world on a canvas with a camera of its own. Add puts each label on one
 * shared board, which it makes when the world has none. OnLateFrame projects the label's point
 * through the main camera again in every frame, so the label follows when that camera moves.
 */
using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Engine.Stages;

/// <summary>A label at a point of a stage without windows.</summary>
public sealed class Caption : Component
{
    private const string BoardName = "captions";
    private const int OwnLayer = 31;

    private Camera? _view;
    private Vector3 _position;

    /// <summary>Writes a text below a point of the world, as the main camera sees it.</summary>
    public static void Add(string content, Vector3 position, float width = 120)
    {
        var node = new Node(content, World.Current.Find(BoardName) ?? MakeBoard());
        // The pivot is in the middle of the top edge, so the label hangs centred below its point.
        var area = node.AddComponent<Area>();
        (area.Size, area.Pivot) = (new(width, 40), new(0.5f, 1));
        var text = node.AddComponent<Text>();
        (text.Content, text.FontSize, text.Align) = (content, 14, Alignment.Top);
        (text.Color, text.Outline) = (Palette.Paper, Palette.InkDark with { A = 0.85f });
        var caption = node.AddComponent<Caption>();
        (caption._view, caption._position) = (World.Current.FindByTag("MainCamera")?.GetComponent<Camera>(), position);
    }

    protected internal override void OnLateFrame()
    {
        // If there was no main camera at the time of Add, the label stays where it was made.
        if (_view != null)
            Node.Area!.AnchoredPosition = Node.FindCanvas()!.ToCanvas(_view.WorldToScreen(_position).AsVector2());
    }

    private static Node MakeBoard()
    {
        var camera = new Node("UICamera") { Tag = "UICamera" }.AddComponent<Camera>();
        (camera.IsOrthographic, camera.Clear, camera.Depth, camera.BaseMask) = (true, CameraClear.Depth, 10, 1 << OwnLayer);
        // The layer must be the one in the camera's mask, or the camera leaves the board out.
        var board = new Node(BoardName) { Layer = OwnLayer };
        board.AddComponent<Canvas>().Camera = camera;
        return board;
    }
}
