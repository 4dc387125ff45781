/*
 * Checks the order in which canvases stack their widgets, which of them are found at a point, how
 * clips match the drawn pixels, and that canvases do no needless work. Open creates a canvas and
 * AddImage a 50 x 50 image in the middle of its parent, so that all images overlap unless a test
 * moves them. FindWidgets then steps the World and lists the names found in the middle of the
 * screen, topmost first.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows;
using Orrin.Framework.Tests;

namespace Orrin.Engine.Tests.Windows;

public class CanvasTests : EngineFixture
{
    private static readonly Vector2 s_centre = Canvas.ReferenceSize / 2;

    [Fact]
    public void LaterSiblingsAndDeeperNodesAreOnTop()
    {
        var window = Open("w", 0);
        var back = AddImage(window, "back");
        AddImage(back, "inside");
        AddImage(window, "front");
        // A child lies above its parent but below the parent's later siblings, so "inside" comes
        // between the two.
        Assert.Equal("front inside back", FindWidgets());
        back.SiblingIndex = 1;
        Assert.Equal("inside back front", FindWidgets());
    }

    [Fact]
    public void SortsCanvasesByOrder()
    {
        var low = Open("low", 0);
        AddImage(low, "a");
        var nested = AddImage(low, "b");
        nested.AddComponent<Canvas>().Order = 3;
        AddImage(low, "c");
        AddImage(Open("high", 2), "d");
        AddImage(Open("later", 2), "e");
        // The nested canvas leaves its parent's place and sorts by its own order, 3. Of the two
        // with order 2, the one opened later is on top.
        Assert.Equal("b e d c a", FindWidgets());

        // Nested canvases keep their relative order.
        low.GetComponent<Canvas>()!.Order = 1;
        // The parent went from 0 to 1, so the nested order goes from 3 to 4.
        Assert.Equal(4, nested.GetComponent<Canvas>()!.Order);
    }

    [Fact]
    public void FindsOnlyVisibleWidgets()
    {
        var window = Open("w", 0);
        AddImage(window, "back");
        AddImage(window, "disabled").GetComponent<Image>()!.Enabled = false;
        AddImage(window, "untouchable").GetComponent<Image>()!.Touchable = false;
        AddImage(window, "hidden").Active = false;
        var faded = AddImage(window, "faded");
        var group = faded.AddComponent<OpacityGroup>();
        group.Opacity = 0;
        var clip = AddImage(window, "clip");
        clip.Area!.AnchoredPosition = new(200, 0);
        clip.AddComponent<ClipArea>();
        // Offsets the clip's 200, so the image covers the tested point but lies outside the area
        // from 175 to 225 that clips it.
        AddImage(clip, "clipped").Area!.AnchoredPosition = new(-200, 0);
        var rotated = AddImage(window, "turned");
        rotated.Area!.Size = new(100, 10);
        // The image reaches from 25 to 35 above the middle and misses it. Turned by 90 degrees, it
        // reaches from 20 below to 80 above, so the search has to respect rotation.
        rotated.Area!.AnchoredPosition = new(0, 30);
        Assert.Equal("back", FindWidgets());
        rotated.LocalEulerAngles = new(0, 0, 90);
        // Half transparent widgets can be found; only an opacity of 0 hid this one.
        group.Opacity = 0.5f;
        Assert.Equal("turned faded back", FindWidgets());
    }

    [Fact]
    public void AWidgetThatFillsAListIsNotClipped()
    {
        // At this size a unit is 1024 / 1136 of a pixel, so edges seldom fall on whole pixels.
        Orrin.Engine.Platform.Screen.Resize(1024, 600);
        var list = new Node("list", Open("w", 0));
        list.AddComponent<Area>();
        list.AddComponent<ClipArea>();
        var row = new Node("row", list);
        row.AddComponent<Area>().Stretch();
        var (edges, renderer) = (row.AddComponent<Edges>(), row.AddComponent<MeshRenderer>());
        for (int i = 0; i < 20; i++)
        {
            (list.Area!.AnchoredPosition, list.Area.Size) = (new(0.37f * i, 0.23f * i), new(300 + 0.31f * i, 80 + 0.17f * i));
            World.Step(0.01);
            var clip = renderer.Clip!.Value;
            Assert.Equal(Rounded(clip.X, clip.Y, clip.Right, clip.Top),
                Rounded(edges.Low.X, edges.Low.Y, edges.High.X, edges.High.Y));
        }

        static float[] Rounded(params float[] pixels) => [.. pixels.Select(static pixel => MathF.Round(pixel))];
    }

    [Fact]
    public void FollowsNodesWithoutAnArea()
    {
        var plain = new Node("plain", Open("w", 0));
        AddImage(plain, "image");
        Assert.Equal("image", FindWidgets());
        // The canvas has to notice the move although the node between it and the image has no area
        // of its own; the image now covers 175 to 225 and misses the middle.
        plain.LocalPosition = new(200, 0, 0);
        Assert.Equal("", FindWidgets());
        plain.LocalPosition = Vector3.Zero;
        Assert.Equal("image", FindWidgets());
        plain.FindBelow("image")!.Destroy();
        Assert.Equal("", FindWidgets());
    }

    [Fact]
    public void UnchangedWindowsAllocateNothing()
    {
        var window = Open("w", 0);
        // Nested images with marked up text in two scripts give the canvas plenty to rebuild if it
        // handled more than the change.
        for (int i = 0; i < 20; i++)
            AddImage(AddImage(window, "a"), "b").AddComponent<Text>().Content = "江湖 <color=red>word</color>";
        var moving = AddImage(window, "moving");
        Assert.Equal(0, Allocations.MinPerRound(Move));

        void Move()
        {
            for (int i = 0; i < 50; i++)
            {
                // One image moves in each frame, so even redrawing a window with a moved widget
                // must do without allocations.
                moving.LocalPosition += Vector3.UnitX;
                World.Step(0.01);
            }
        }
    }

    [Fact]
    public void IsPlacedInFrontOfItsCameraOnce()
    {
        // The odd position, rotation and scale are inherited by both camera and window, so the
        // canvas has to allow for them when it places itself.
        var manager = new Node("manager")
        {
            LocalPosition = new(3.3f, -71, 12.7f),
            LocalEulerAngles = new(13, 170, 0),
            LocalScale = new(1.7f)
        };
        var camera = new Node("eye", manager) { Tag = "UICamera", LocalPosition = new(0.1f, 0.2f, 0.3f) }.AddComponent<Camera>();
        camera.IsOrthographic = true;
        var window = new Node("window", manager);
        window.AddComponent<Canvas>();
        World.Step(0.01);
        // Half the reference size from the middle is the upper right corner, which must appear at
        // the last pixel of the screen, 1136 x 640.
        var corner = camera.WorldToScreen(window.ToWorldPoint(new(Canvas.ReferenceSize / 2, 0)));
        Assert.Equal(1136, corner.X, 0.1f);
        Assert.Equal(640, corner.Y, 0.1f);

        int version = window.PoseVersion;
        World.Step(0.01);
        // Reads the matrix first, so that a change of pose which only takes effect on reading
        // would be caught as well.
        _ = window.WorldMatrix;
        Assert.Equal(version, window.PoseVersion);
    }

    private string FindWidgets()
    {
        // Lets the canvases take in what the test has changed since the last frame.
        World.Step(0.01);
        var found = new List<Widget>();
        Canvas.FindAt(s_centre, found);
        return string.Join(' ', found.Select(widget => widget.Node.Name));
    }

    private static Node Open(string name, int order)
    {
        var node = new Node(name);
        node.AddComponent<Canvas>().Order = order;
        return node;
    }

    private static Node AddImage(Node parent, string name)
    {
        var node = new Node(name, parent);
        node.AddComponent<Area>().Size = new(50);
        node.AddComponent<Image>();
        return node;
    }

    /// <summary>Records which pixels a box of its size would cover.</summary>
    private sealed class Edges : Widget
    {
        /// <summary>
        /// In screen pixels, set by Draw; both corners are zero until the first step has drawn the
        /// widget.
        /// </summary>
        public Vector2 Low { get; private set; }

        public Vector2 High { get; private set; }

        protected override void Draw(Brush brush, Rect area)
        {
            // Snaps in the canvas's units first and converts the corners afterwards, so they can
            // be compared with the renderer's clip.
            var box = brush.Snap(area);
            (Low, High) = (Node.Area!.ToScreen(new(box.X, box.Y)), Node.Area.ToScreen(new(box.Right, box.Top)));
        }
    }
}
