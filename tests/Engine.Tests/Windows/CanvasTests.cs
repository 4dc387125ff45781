using System.Linq;
using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows;
using Orrin.Framework.Tests;

namespace Orrin.Engine.Tests.Windows;

public class CanvasTests : EngineFixture
{
    private static readonly Vector2 s_middle = Canvas.ReferenceSize / 2;

    [Fact]
    public void LaterSiblingsAndDeeperNodesLieOnTop()
    {
        var window = Open("w", 0);
        var back = AddImage(window, "back");
        AddImage(back, "inside");
        AddImage(window, "front");
        Assert.Equal("front inside back", Seen());
        back.SiblingIndex = 1;
        Assert.Equal("inside back front", Seen());
    }

    [Fact]
    public void CanvasesLieInOneSequence()
    {
        var low = Open("low", 0);
        AddImage(low, "a");
        var nested = AddImage(low, "b");
        nested.AddComponent<Canvas>().Order = 3;
        AddImage(low, "c");
        AddImage(Open("high", 2), "d");
        AddImage(Open("later", 2), "e");
        Assert.Equal("b e d c a", Seen());

        // What has an order of its own inside keeps its distance.
        low.GetComponent<Canvas>()!.Order = 1;
        Assert.Equal(4, nested.GetComponent<Canvas>()!.Order);
    }

    [Fact]
    public void OnlyWhatPlayersSeeIsFound()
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
        AddImage(clip, "clipped").Area!.AnchoredPosition = new(-200, 0);
        var turned = AddImage(window, "turned");
        turned.Area!.Size = new(100, 10);
        turned.Area!.AnchoredPosition = new(0, 30);
        Assert.Equal("back", Seen());
        turned.LocalEulerAngles = new(0, 0, 90);
        group.Opacity = 0.5f;
        Assert.Equal("turned faded back", Seen());
    }

    [Fact]
    public void ABoxThatFillsAListIsNeverCutOffAtItsEdge()
    {
        Orrin.Engine.Platform.Screen.Resize(1024, 600);
        var list = new Node("list", Open("w", 0));
        list.AddComponent<Area>();
        list.AddComponent<ClipArea>();
        var row = new Node("row", list);
        row.AddComponent<Area>().Stretch();
        var (edges, cut) = (row.AddComponent<Edges>(), row.AddComponent<MeshRenderer>());
        for (int i = 0; i < 20; i++)
        {
            (list.Area!.AnchoredPosition, list.Area.Size) = (new(0.37f * i, 0.23f * i), new(300 + 0.31f * i, 80 + 0.17f * i));
            World.Step(0.01);
            var clip = cut.Clip!.Value;
            Assert.Equal(Rounded(clip.X, clip.Y, clip.Right, clip.Top),
                Rounded(edges.Low.X, edges.Low.Y, edges.High.X, edges.High.Y));
        }

        static float[] Rounded(params float[] pixels) => [.. pixels.Select(static pixel => MathF.Round(pixel))];
    }

    [Fact]
    public void FollowsChangesOfPlainNodesInBetween()
    {
        var plain = new Node("plain", Open("w", 0));
        AddImage(plain, "image");
        Assert.Equal("image", Seen());
        plain.LocalPosition = new(200, 0, 0);
        Assert.Equal("", Seen());
        plain.LocalPosition = Vector3.Zero;
        Assert.Equal("image", Seen());
        plain.FindBelow("image")!.Destroy();
        Assert.Equal("", Seen());
    }

    [Fact]
    public void SteadyWindowsAllocateNothing()
    {
        var window = Open("w", 0);
        for (int i = 0; i < 20; i++)
            AddImage(AddImage(window, "a"), "b").AddComponent<Text>().Content = "江湖 <color=red>word</color>";
        var moving = AddImage(window, "moving");
        Assert.Equal(0, Allocations.InEachRound(Move));

        void Move()
        {
            for (int i = 0; i < 50; i++)
            {
                moving.LocalPosition += Vector3.UnitX;
                World.Step(0.01);
            }
        }
    }

    [Fact]
    public void StandsBeforeItsCameraAndThenStaysPut()
    {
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
        var corner = camera.WorldToScreen(window.ToWorldPoint(new(Canvas.ReferenceSize / 2, 0)));
        Assert.Equal(1136, corner.X, 0.1f);
        Assert.Equal(640, corner.Y, 0.1f);

        int version = window.PoseVersion;
        World.Step(0.01);
        _ = window.WorldMatrix;
        Assert.Equal(version, window.PoseVersion);
    }

    private string Seen()
    {
        World.Step(0.01);
        var found = new List<Widget>();
        Canvas.FindAt(s_middle, found);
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

    /// <summary>Notes the pixels between which a box is drawn.</summary>
    private sealed class Edges : Widget
    {
        public Vector2 Low { get; private set; }

        public Vector2 High { get; private set; }

        protected override void Draw(Brush brush, Rect area)
        {
            var box = brush.Snap(area);
            (Low, High) = (Node.Area!.ToScreen(new(box.X, box.Y)), Node.Area.ToScreen(new(box.Right, box.Top)));
        }
    }
}
