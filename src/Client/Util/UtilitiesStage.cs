/*
 * Builds a demonstration scene in one pass of Build: camera, light, timer driver and frame rate
 * first, then the canvases, and last the contents that hang under them. Window returns the node of
 * a new canvas, and the Add methods take that node as parent, so a window has to exist before
 * anything is put into it. Two timers registered with TimerManager under string names outlive
 * Build; their callbacks hold on to the changing picture and the countdown text and go on updating
 * them.
 */
using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Stages;

namespace Orrin.Client.Util;

/// <summary>
/// Shows an effect between two windows, a picture that turns grey every other second next to one that keeps its colours, a countdown, the
/// frame rate, and benchmarks of value lists.
/// </summary>
public sealed class UtilitiesStage : Stage
{
    /// <summary>
    /// 3725 seconds are 1 hour, 2 minutes and 5 seconds, so the countdown exercises hours, minutes
    /// and seconds at once.
    /// </summary>
    private const int CountdownSeconds = 3725;

    public override void Build()
    {
        Camera camera = new Node("UICamera") { Tag = "UICamera" }.AddComponent<Camera>();
        camera.IsOrthographic = true;
        camera.Clear = CameraClear.Color;
        camera.Background = new Color(0.16f, 0.24f, 0.25f);
        new Node("sun") { LocalEulerAngles = new(30, 30, 0) }.AddComponent<Light>();
        new Node("timers").AddComponent<TimerDriver>();
        new Node("frame rate").AddComponent<FPSView>();

        // The orders form one sequence: back 0, effect 1, front 2, lists 3. The effect shows
        // between the windows only while its number lies strictly between theirs.
        Node back = Window("back", order: 0);
        Node front = Window("front", order: 2);
        AddPanel(back, "Window with order 0", new(-120, 40));
        AddPanel(front, "Window with order 2", new(120, -40));
        AddEffect(back, order: 1);
        AddPictures(front);
        AddCountdown(front);
        new Node("lists", Window("below", order: 3)) { LocalPosition = new(0, -250, 0) }.AddComponent<VarTest>();
    }

    private static Node Window(string name, int order)
    {
        Canvas canvas = new Node(name).AddComponent<Canvas>();
        canvas.Order = order;
        return canvas.Node;
    }

    private static void AddPanel(Node window, string title, Vector2 position)
    {
        Add<Image>(window, position, new(360, 200)).Style = "frame";
        Add<Text>(window, position + new Vector2(0, 70), new(320, 24)).Content = title;
    }

    private static void AddEffect(Node window, int order)
    {
        var effect = new Node("effect", window)
        {
            LocalPosition = new(-60, 30, 0),
            LocalScale = new(90),
            LocalEulerAngles = new(30, 45, 0),
        };
        MeshRenderer renderer = effect.AddComponent<MeshRenderer>();
        renderer.Mesh = MeshShapes.Cube;
        renderer.Material = new Material("Vururodidi/Diffuse") { Color = new(0.93f, 0.7f, 0.3f) };
        UIDepth depth = effect.AddComponent<UIDepth>();
        // The order is assigned before Reset, so that Reset already runs with the new value.
        depth.order = order;
        depth.Reset();
    }

    private static void AddPictures(Node window)
    {
        var sprite = new Sprite(Rainbow());
        Image steady = AddPicture(window, sprite, new(180, -60));
        Image changing = AddPicture(window, sprite, new(250, -60));
        steady.Grey(false);
        // The callback keeps no flag of its own. At each tick it derives the argument from the
        // picture's current alpha, so the alternation rests on what Grey leaves in Color.
        TimerManager.AddTimerRepeat("UtilitiesStage_Grey", 1, _ => changing.Grey(changing.Color.A > 0));
        changing.Grey();
    }

    private static Image AddPicture(Node window, Sprite sprite, Vector2 position)
    {
        Image image = Add<Image>(window, position, new(60, 60));
        image.Sprite = sprite;
        // The sprite is shared, but each picture gets its own Material instance, so that the two
        // can differ.
        image.Material = new Material(Image.AtlasShader);
        return image;
    }

    private static void AddCountdown(Node window)
    {
        Text text = Add<Text>(window, new(50, -60), new(160, 24));
        TimerManager.AddTimerCount("UtilitiesStage_Countdown", CountdownSeconds, (left, _) => text.Content = UtilTools.TimeFormat(left));
    }

    /// <summary>
    /// The widget is added before the Area is looked up, and GetOrAddComponent reuses an Area that
    /// the node already has instead of adding a second one.
    /// </summary>
    private static T Add<T>(Node window, Vector2 position, Vector2 size) where T : Widget, new()
    {
        T widget = new Node(typeof(T).Name, window).AddComponent<T>();
        Area area = widget.Node.GetOrAddComponent<Area>();
        area.AnchoredPosition = position;
        area.Size = size;
        return widget;
    }

    /// <summary>
    /// Red grows with x, green with y, and blue falls with x. The divisor 63 is the size minus one,
    /// so the edges reach exactly 0 and 1: pixel (0, 0) is (0, 0, 1) and pixel (63, 63) is (1, 1,
    /// 0). Another size needs another divisor.
    /// </summary>
    private static Texture Rainbow()
    {
        var texture = new Texture(64, 64, name: "rainbow");
        for (int y = 0; y < texture.Height; y++)
        {
            for (int x = 0; x < texture.Width; x++)
                texture.SetPixel(x, y, new Color(x / 63f, y / 63f, 1 - (x / 63f)));
        }
        return texture;
    }
}
