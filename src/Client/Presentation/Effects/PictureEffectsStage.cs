using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Stages;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>One view of the valley many times: first as it is, then with each effect of the picture by itself, stronger than scenes want it.</summary>
public sealed class PictureEffectsStage() : PlaceStage(3011, new(90, 84))
{
    private const int Columns = 4;
    private const double SecondsBetweenWaves = 1.2;

    private static readonly (string Name, Action<Node> Add)[] s_effects =
    [
        ("As it is", static _ => { }),
        ("Glow", static camera => (Add<AdvanceBloom>(camera).sepBlurSpread, Add<AdvanceBloom>(camera).bloomThreshold) = (5, 0.7f)),
        ("Sun rays", static camera => Add<SunShafts>(camera).sunPositon = SceneSun),
        ("Focus", static camera => (Add<AdvanceDepthOfField>(camera).focalLength, Add<AdvanceDepthOfField>(camera).aperture) = (24, 0.6f)),
        ("Tones", static camera => Add<AdvanceTonemapping>(camera)),
        ("Upper colour", static camera => Add<TopGradualColor>(camera)),
        ("Dark rim", static camera => Add<Vignetting>(camera)),
        ("Shaded corners", static camera => (Add<SSAO>(camera).m_Radius, Add<SSAO>(camera).m_Blur) = (1, 1)),
        ("Distant fog", static camera => (Add<GlobalFog>(camera).height, Add<GlobalFog>(camera).heightDensity) = (26, 0.2f)),
        ("Hot air", static camera => Add<Refractor>(camera)),
        ("Whirl", static camera => Add<Twirl>(camera)),
        ("Wave", static camera => camera.AddComponent<Waves>()),
        ("Rush", static camera => Add<RadialBlur>(camera).Begin(camera)),
        ("Trail", static camera => Add<MotionBlur>(camera).Begin(camera)),
        ("Small glow", static camera => Add<Bloom>(camera).threshhold = 0.6f),
        ("Tinted glow", static camera => (Add<MobileBloom>(camera).colorMix, Add<MobileBloom>(camera).colorMixBlend) = (new(1, 0.8f, 0.6f), 0.3f)),
    ];

    private static Vector4 SceneSun => GameScene.mainScene!.mainCamera!.Node.GetComponent<SunShafts>()!.sunPositon;

    protected override void Open()
    {
        Look(new(52, 6.5f, 69), new(130, 14, 88), view: 58);
        AddRunner(4, "11", 3, new(84, 84), new(100, 84), new(70, 84));
        var view = Scene.mainCamera!;
        view.BaseMask = 0;
        var window = new Node("names") { Layer = GameLayer.Layer_UI };
        window.AddComponent<Canvas>();
        int rows = (s_effects.Length + Columns - 1) / Columns;
        for (int i = 0; i < s_effects.Length; i++)
        {
            var (name, add) = s_effects[i];
            var place = new Rect((float)(i % Columns) / Columns, 1 - (i / Columns + 1f) / rows, 1f / Columns, 1f / rows);
            var camera = new Node(name) { Position = view.Node.Position, Rotation = view.Node.Rotation }.AddComponent<Camera>();
            (camera.Viewport, camera.FieldOfView, camera.Far, camera.Depth) = (place, view.FieldOfView, view.Far, -1 - i);
            camera.BaseMask = ~(GameLayer.Mask_UI | GameLayer.Mask_UIEffect | GameLayer.Mask_UIModel);
            add(camera.Node);
            AddName(window, name, place);
        }
    }

    private static T Add<T>(Node camera) where T : Component, new() => camera.GetOrAddComponent<T>();

    private static void AddName(Node window, string name, Rect place)
    {
        var node = new Node(name, window);
        var area = node.AddComponent<Area>();
        (area.AnchorMin, area.AnchorMax, area.Pivot) = (new(place.X, place.Y), new(place.X, place.Y), new(0, 0));
        (area.Size, area.AnchoredPosition) = (new(200, 26), new(10, 6));
        var text = node.AddComponent<Text>();
        (text.Content, text.FontSize, text.Outline) = (name, 18, Color.Black);
    }

    private sealed class Waves : Component
    {
        protected override void OnFirstFrame() => StartRoutine(Play());

        private IEnumerator<Wait?> Play()
        {
            while (true)
            {
                Add<ScreenDistortion>(Node).StartDistortion();
                yield return Wait.Seconds(SecondsBetweenWaves);
            }
        }
    }
}
