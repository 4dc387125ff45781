/*
 * Shows one scene through several cameras that share a view but differ in their effects. Open
 * calls Look first and AddView after it, because AddView copies the main camera's position and
 * lens once and doesn't follow it later. LookStage sets a plain copy beside the main camera, while
 * PictureEffectsStage fills a grid with copies and leaves the main camera blank. The captions
 * share one canvas, made with the first label.
 */
using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Stages;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Shows one view of a scene several times side by side, each drawn differently and labelled.</summary>
public abstract class ComparisonStage(int sceneID, Vector2 position) : PlaceStage(sceneID, position)
{
    private Node? _labels;

    /// <summary>A camera with the main one's view, without effects.</summary>
    protected Camera AddView(string name, Rect viewport)
    {
        // The copy has only a Camera component, so the main camera's effects are not carried over.
        var view = Scene.mainCamera!;
        var camera = new Node(name) { Position = view.Node.Position, Rotation = view.Node.Rotation }.AddComponent<Camera>();
        (camera.Viewport, camera.FieldOfView, camera.Far, camera.Depth) = (viewport, view.FieldOfView, view.Far, view.Depth - 1);
        // Draws all layers but the three of the user interface, which would otherwise appear again
        // in each view.
        camera.BaseMask = ~(GameLayer.Mask_UI | GameLayer.Mask_UIEffect | GameLayer.Mask_UIModel);
        AddLabel(name, viewport);
        return camera;
    }

    /// <summary>
    /// The viewport is in fractions of the screen. Both anchors sit on its corner at X and Y, so
    /// the label keeps its fixed size and its small offset whatever the view's size.
    /// </summary>
    protected void AddLabel(string name, Rect viewport)
    {
        if (_labels == null)
            (_labels = new Node("names") { Layer = GameLayer.Layer_UI }).AddComponent<Canvas>();
        var node = new Node(name, _labels);
        var area = node.AddComponent<Area>();
        (area.AnchorMin, area.AnchorMax, area.Pivot) = (new(viewport.X, viewport.Y), new(viewport.X, viewport.Y), Vector2.Zero);
        (area.Size, area.AnchoredPosition) = (new(240, 26), new(10, 6));
        var text = node.AddComponent<Text>();
        (text.Content, text.FontSize, text.Outline) = (name, 18, Color.Black);
    }
}

/// <summary>A scene without image effects on the left, and with its own at high quality on the right.</summary>
public abstract class LookStage(int sceneID, Vector2 position, Vector3 from, Vector3 to) : ComparisonStage(sceneID, position)
{
    protected override void Open()
    {
        Look(from, to);
        AddView("Without effects", new(0, 0, 0.5f, 1));
        // The main camera keeps its own effects and is only narrowed to the right half. AddLabel
        // below reads this viewport, so it must be set first.
        Scene.mainCamera!.Viewport = new(0.5f, 0, 0.5f, 1);
        AddLabel("As the scene wants it", Scene.mainCamera.Viewport);
    }
}

/// <summary>
/// These stages differ only in the scene, the position in it and the two points given to Look.
/// </summary>
public sealed class ValleyLookStage() : LookStage(3011, new(84, 140), new(74, 2.4f, 141), new(98, 6, 136));

public sealed class BurningLookStage() : LookStage(3021, new(120, 85), new(120, 5.2f, 77), new(120, 2.4f, 95));

public sealed class TownLookStage() : LookStage(1002, Vector2.Zero, new(22, 4, 16), new(0, 5, 2));

public sealed class MountainLookStage() : LookStage(1003, new(0, -150), new(4, 3, -150), new(-24, 8, -178));

/// <summary>The valley without image effects, then with one at a time.</summary>
public sealed class PictureEffectsStage() : ComparisonStage(3011, new(90, 84))
{
    private const int Columns = 5;
    private const double SecondsBetweenWaves = 1.2;

    /// <summary>
    /// Each name is also the caption, and each action sets up the effect on its view's camera node.
    /// Calling Add twice in one entry reaches the same component, since it adds one only if the
    /// node has none.
    /// </summary>
    private static readonly (string Name, Action<Node> Add)[] s_effects =
    [
        ("As it is", static _ => { }),
        ("Glow", static camera => (Add<AdvanceBloom>(camera).sepBlurSpread, Add<AdvanceBloom>(camera).bloomThreshold) = (5, 0.8f)),
        ("Sun rays", static camera => AddRays(camera)),
        ("Sun rays by colour", static camera => AddRays(camera).useDepthTexture = false),
        ("Focus", static camera => (Add<AdvanceDepthOfField>(camera).focalLength, Add<AdvanceDepthOfField>(camera).aperture) = (24, 0.6f)),
        ("Tones", static camera => Add<AdvanceTonemapping>(camera)),
        ("Upper colour", static camera => Add<TopGradualColor>(camera)),
        ("Dark rim", static camera => Add<Vignetting>(camera)),
        ("Shaded corners", static camera => (Add<SSAO>(camera).m_Radius, Add<SSAO>(camera).m_Blur) = (1, 1)),
        ("Distant fog", static camera => (Add<GlobalFog>(camera).height, Add<GlobalFog>(camera).syncSysFogColor) = (26, true)),
        ("Hot air", static camera => Add<Refractor>(camera)._DistortionPower = 0.4f),
        ("Whirl", static camera => Add<Twirl>(camera)),
        ("Wave", static camera => camera.AddComponent<Waves>()),
        ("Rush", static camera => Add<RadialBlur>(camera).Begin(camera)),
        ("Trail", static camera => Add<MotionBlur>(camera).Begin(camera)),
        ("Small glow", static camera => Add<Bloom>(camera).threshhold = 0.6f),
        ("Tinted glow",
            static camera => (Add<MobileBloom>(camera).colorMix, Add<MobileBloom>(camera).colorMixBlend) = (new(1, 0.8f, 0.6f), 0.3f)),
    ];

    protected override void Open()
    {
        Look(new(52, 6.5f, 69), new(130, 14, 88), view: 58);
        AddRunner(4, "11", 3, new(84, 84), new(100, 84), new(70, 84));
        // Rounds up, so that a row that isn't full still counts: 17 effects in 5 columns give 4
        // rows.
        int rows = (s_effects.Length + Columns - 1) / Columns;
        // Fills the rows from the top, as Y is counted from below. Index 7 is column 2 of row 1,
        // which gives X 0.4, Y 0.5, width 0.2 and height 0.25.
        foreach (var (i, (name, add)) in s_effects.Index())
            add(AddView(name, new((float)(i % Columns) / Columns, 1 - (i / Columns + 1f) / rows, 1f / Columns, 1f / rows)).Node);
        // An empty mask draws no layer. The camera itself has to remain, because AddView and
        // AddRays read from it.
        Scene.mainCamera!.BaseMask = 0;
    }

    private static T Add<T>(Node camera) where T : Component, new() => camera.GetOrAddComponent<T>();

    /// <summary>
    /// Takes the sun's position and colour from the running scene, so it needs an open scene with a
    /// sun light and SunShafts on its main camera; without them it fails on null.
    /// </summary>
    private static SunShafts AddRays(Node camera)
    {
        var rays = Add<SunShafts>(camera);
        rays.sunPositon = GameScene.mainScene!.mainCamera!.Node.GetComponent<SunShafts>()!.sunPositon;
        rays.sunColor = GameScene.mainScene.sunLight!.Color;
        (rays.sunThreshold, rays.sunShaftBlurRadius, rays.sunShaftIntensity) = (new(0.7f, 0.6f, 0.5f), 4, 2.2f);
        return rays;
    }

    /// <summary>
    /// Starts the distortion again every 1.2 seconds, so that the view keeps showing it.
    /// </summary>
    private sealed class Waves : Component
    {
        protected override void OnFirstFrame() => StartRoutine(Play());

        private IEnumerator<Wait?> Play()
        {
            while (true)
            {
                // Finds the component added in the first round, so the rounds don't pile up new
                // ones.
                Add<ScreenDistortion>(Node).StartDistortion();
                yield return Wait.Seconds(SecondsBetweenWaves);
            }
        }
    }
}
