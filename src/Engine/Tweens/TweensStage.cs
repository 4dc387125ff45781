/*
 * Builds a window of endless tweens in Fill and then leaves them to the runner, which advances
 * them each frame. ShowEase gives each ease a dot on a track, and Show makes a labelled cell and
 * returns its image for one tween to change; both create their nodes through Add. Fill relies on
 * the window holding "Frame" with "Eases" and "Others" in it.
 */
using System.Numerics;
using Orrin.Engine.Windows;
using Orrin.Engine.Windows.Stages;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Engine.Tweens;

/// <summary>All eases side by side, and tweens of different values.</summary>
public sealed class TweensStage : WindowStage
{
    private const float TrackLength = 170;

    protected override void Fill(Node window)
    {
        var frame = window.Find("Frame")!;
        int index = 0;
        foreach (var ease in Enum.GetValues<Ease>())
            ShowEase(frame.Find("Eases")!, ease, index++);

        var others = frame.Find("Others")!;
        Show(others, "scale").Node.TweenScale(0.4f, 1).Loop(backAndForth: true);
        Show(others, "colour").TweenColor(Palette.Vermilion, 1).Loop(backAndForth: true);
        Show(others, "alpha").TweenAlpha(0, 1).Loop(backAndForth: true);
        // A full turn ends at the rotation it began with, so the loop has no jump.
        Show(others, "turn").Node.TweenTurn(new(0, 0, 360), 2).WithEase(Ease.QuadInOut).Loop();
        Show(others, "size").Node.Area!.TweenSize(new(90, 20), 1).Loop(backAndForth: true);
        Show(others, "shake").Node.TweenShake(1, new(14, 14, 0)).Loop();
        var (across, down) = (Show(others, "sequence").Node.Area!, new Vector2(-30, -14));
        across.AnchoredPosition = down;
        // The parts start at 0, 0.4, 0.7 (the pause) and 0.9 seconds; With shares the last start,
        // so both axes return together. The run ends at 1.3 seconds where it began.
        new Sequence().Then(across.TweenAnchoredX(30, 0.4)).Then(across.TweenAnchoredY(14, 0.3)).Wait(0.2)
            .Then(across.TweenAnchoredX(-30, 0.4)).With(across.TweenAnchoredY(-14, 0.4)).Loop();
    }

    private static void ShowEase(Node panel, Ease ease, int index)
    {
        // Fills two columns row by row: index 3 gives x 25 and y 226 - 38 = 188.
        var at = new Vector2(index % 2 == 0 ? -285 : 25, 226 - index / 2 * 38);
        var title = Add<Text>(panel, $"{ease}", at + new Vector2(40, 0), new(100, 18));
        (title.Content, title.FontSize, title.Color) = ($"{ease}", 14, Palette.PaperDim);
        var track = Add<Image>(panel, "track", at + new Vector2(90 + TrackLength / 2, 0), new(TrackLength, 2));
        track.Color = Palette.Gold with { A = 0.2f };
        var dot = Add<Image>(panel, "dot", at + new Vector2(90, 0), new(14));
        dot.Style = "dot";
        // The end value is absolute, so it includes at.X: in the left column the dot goes from
        // -195 to -25.
        dot.Node.Area!.TweenAnchoredX(at.X + 90 + TrackLength, 2.5).WithEase(ease).Loop(backAndForth: true);
    }

    private static Image Show(Node column, string name)
    {
        var cell = Add<Image>(column, name, default, new(200, 60));
        cell.Style = "panel";
        var title = Add<Text>(cell.Node, "title", new(-50, 0), new(70, 18));
        (title.Content, title.FontSize, title.Color) = (name, 14, Palette.PaperDim);
        // The empty "place" node holds the offset of 40, so tweens can set the image's own
        // position around zero.
        var image = Add<Image>(Add<Image>(cell.Node, "place", new(40, 0), Vector2.Zero).Node, "image", default, new(28));
        image.Color = Palette.Jade;
        return image;
    }

    private static T Add<T>(Node parent, string name, Vector2 at, Vector2 size) where T : Component, new()
    {
        var node = new Node(name, parent);
        node.AddComponent<Area>().Size = size;
        node.Area!.AnchoredPosition = at;
        return node.AddComponent<T>();
    }
}
