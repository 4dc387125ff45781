/*
 * Shows that models and particles can be sorted between windows by one sequence of order numbers.
 * Build opens three windows with the orders 0, 2 and 4 and fills the gaps with a turning body at 1
 * and petals at 3. Windows carry their order on a Canvas, while SetOrder writes it to the
 * renderers of the body and the petals. Both hang below a window's node, so they use its units and
 * not metres.
 */
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Engine.Drawing.Effects;
using Orrin.Engine.Stages;
using Orrin.Engine.Windows.Layouts;

namespace Orrin.Client.Units.Stages;

/// <summary>
/// Three overlapping windows: a turning model between the first and the second, falling petals between the second and the third.
/// </summary>
public sealed class LayersStage : Stage
{
    private const float UnitsPerMetre = 150;

    private const string Layout = """
        <Window>
          <Column name="Frame" style="frame" width="360" padding="20" spacing="10" stretches="true">
            <Text name="Title" style="heading" />
            <Text style="note">What stands in a window has a place in the same sequence as the windows themselves.</Text>
            <Node height="120" />
            <Button name="OkBtn" style="button" height="40"><Text style="label" at="fill">Understood</Text></Button>
          </Column>
        </Window>
        """;

    public override void Build()
    {
        ModelShelf.Open();
        Camera camera = new Node("UICamera") { Tag = "UICamera" }.AddComponent<Camera>();
        (camera.IsOrthographic, camera.Clear, camera.Background) = (true, CameraClear.Color, new(0.3f, 0.39f, 0.4f));
        new Node("sun") { LocalEulerAngles = new(35, 25, 0) }.AddComponent<Light>();

        // The orders of windows leave odd numbers free for what stands between them. A new layer
        // needs a number of its own in this sequence.
        Node back = Open("Below the body", -210, 70, order: 0);
        Node middle = Open("Above the body", 50, -10, order: 2);
        Open("Above the petals", 270, -90, order: 4);
        AddBody(back, order: 1);
        AddPetals(middle, order: 3);
    }

    private static Node Open(string title, float x, float y, int order)
    {
        // The reader's callback ignores its argument and returns the constant, so the layout comes
        // from the text above. All three windows share it and differ in title, position and order.
        Node window = WindowLayout.Read("Layers.xml", static _ => Layout).Open();
        window.GetOrAddComponent<Canvas>().Order = order;
        window.Find("Frame")!.Area!.AnchoredPosition = new(x, y);
        window.Find("Frame/Title")!.GetComponent<Text>()!.Content = title;
        return window;
    }

    private static void AddBody(Node window, int order)
    {
        Node body = ModelShelf.Show("Prefabs/MainRole/21", default);
        // The placement from Show is dropped here, and position and scale are then set in the
        // window's units: at 150 units per metre, a body 1.8 high covers 270.
        body.SetParent(window, keepWorldPlacement: false);
        (body.LocalPosition, body.LocalScale) = (new(-235, -120, 0), new(UnitsPerMetre));
        body.AddComponent<Spin>();
        SetOrder(body, order);
    }

    private static void AddPetals(Node window, int order)
    {
        // The turn of 90 degrees about x points the emitter downwards, so the petals fall from y =
        // 260.
        var petals = new Node("petals", window) { LocalPosition = new(60, 260, 0), LocalEulerAngles = new(90, 0, 0) }
            .AddComponent<ParticleSystem>();
        (petals.Shape, petals.Radius, petals.Emission, petals.StartLifetime) = (EmitterShape.Box, 260, 14, 5);
        (petals.StartSpeed, petals.StartSize) = (90, 14);
        (petals.StartColor, petals.EndColor) = (new(0.96f, 0.62f, 0.66f), new(0.96f, 0.75f, 0.78f, 0));
        // The end colour above has alpha 0, so a petal fades out over its lifetime instead of
        // vanishing at once.
        petals.Material = new("Effect/Particle") { MainTexture = ModelShelf.Spot() };
        SetOrder(petals.Node, order);
    }

    private static void SetOrder(Node node, int order)
    {
        // Reaches only the renderers that exist at this moment, so it has to run after the model
        // or the particle system has been added.
        node.SetLayerRecursively(GameLayer.Layer_UI);
        var renderers = new List<Renderer>();
        node.GetComponentsBelow(renderers);
        foreach (Renderer renderer in renderers)
            renderer.Order = order;
    }

    private sealed class Spin : Component
    {
        private const float DegreesPerSecond = 40;

        /// <summary>
        /// The angle is computed from the clock and not added up, so it does not depend on the
        /// frame rate. A full turn takes 360 / 40 = 9 seconds.
        /// </summary>
        protected override void OnFrame() => Node.LocalEulerAngles = new(0, 180 + (float)World.Clock.Time * DegreesPerSecond, 0);
    }
}
