/*
 * Sets up a viewer for the game's scenes and moves a point through them. Build creates one node
 * with both LoadScene and Wanderer, adds a column of controls that act on the loader, and starts
 * the first load through the tables' callback. From then on the two classes meet only in the
 * loader: Wanderer moves its targetPositon each frame and places the scene's main camera from the
 * scene's eyePos.
 */
using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Resources;
using Orrin.Client.Tables;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Input;
using Orrin.Engine.Stages;
using Orrin.Engine.Windows;

namespace Orrin.Client.Scene;

/// <summary>
/// A scene around somebody who wanders through it by himself, or with the keys W, A, S and D. The number of another scene can be typed in.
/// </summary>
public sealed class SceneStage : Stage
{
    public override void Build()
    {
        Config.assetLoadFrom = AssetLoadFrom.Bundle;
        Config.mbDynamicRes = true;
        GameLoader.Create();
        PoolManagerUtils.Init();
        new Node("camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        var loader = new Node("viewer").AddComponent<LoadScene>();
        loader.Node.AddComponent<Wanderer>();
        MakeControls(loader);
        // Load is handed over as a callback instead of being called here, since it has to wait for
        // the tables.
        TemplateManager.Init(loader.Load);
    }

    private static void MakeControls(LoadScene loader)
    {
        // This camera clears only depth, so the scene's picture stays visible behind the controls.
        var camera = new Node("UICamera") { Tag = "UICamera" }.AddComponent<Camera>();
        (camera.IsOrthographic, camera.Clear, camera.Depth) = (true, CameraClear.Depth, 1);
        var window = new Node("controls");
        window.AddComponent<Canvas>();

        var number = Add<InputField>(window, row: 0, loader.sceneID.ToString());
        // Typing only stores the number; the scene changes when Load is pressed.
        number.Ended.Add(text => int.TryParse(text, out loader.sceneID));
        AddButton(window, 1, "Load", _ => loader.Load());
        AddButton(window, 2, "Destroy", _ => loader.DestroyScene());
        AddButton(window, 3, "Show everything", _ => loader.ShowAll());
        AddButton(window, 4, "Quality", text => text.Content = $"Quality: {loader.ChangeQuality()}");
    }

    private static void AddButton(Node window, int row, string label, Action<Text> pressed)
    {
        var button = Add<Button>(window, row, label);
        var text = button.Node.GetComponentBelow<Text>()!;
        button.Clicked.Add(_ => pressed(text));
    }

    private static T Add<T>(Node window, int row, string label) where T : Control, new()
    {
        var node = new Node(label, window);
        // Anchored to the top left corner, 40 apart and 34 high, which leaves a gap of 6: row 2
        // sits at y = -92.
        var area = node.AddComponent<Area>();
        (area.AnchorMin, area.AnchorMax, area.Pivot) = (new(0, 1), new(0, 1), new(0, 1));
        (area.Size, area.AnchoredPosition) = (new(170, 34), new(12, -12 - row * 40));
        node.AddComponent<Image>().Style = "button";
        var text = new Node("Text", node).AddComponent<Text>();
        text.Node.AddComponent<Area>().Stretch(8, 0, 8);
        (text.Content, text.Align) = (label, Alignment.Centre);
        return node.AddComponent<T>();
    }
}

/// <summary>Walks over the scene's ground and looks ahead; the camera follows him.</summary>
public sealed class Wanderer : Component
{
    private const float Speed = 6;
    private const float TurnSpeed = 60;

    private float _yaw;

    protected override void OnFrame()
    {
        var loader = Node.GetComponent<LoadScene>()!;
        if (loader.scene is not { loadSceneComplate: true } scene)
            return;
        float seconds = (float)World.Clock.FrameTime, turn = World.Input.Read(Axis.Horizontal), speed = World.Input.Read(Axis.Vertical);
        bool isLed = turn != 0 || speed != 0;
        // Without keys he turns by 0.12 * 60 = 7.2 degrees a second, a wide circle that takes 50
        // seconds.
        _yaw += (isLed ? turn : 0.12f) * TurnSpeed * seconds;
        var ahead = Vector3.Transform(Vector3.UnitZ, Angles.FromEuler(new(0, _yaw, 0)));
        var next = loader.targetPositon + ahead * ((isLed ? speed : 1) * Speed * seconds);
        // A blocked step is dropped. When he wanders by himself, he also turns by a further 60
        // degrees a second until the way ahead is free; under the keys he just stands.
        if (scene.isValidWalkForStaticGrid(next, 1))
            loader.targetPositon = next;
        else if (!isLed)
            _yaw += TurnSpeed * seconds;

        // The camera ends up 7 behind and 4.4 above eyePos and looks slightly down, at a point 6
        // ahead.
        var head = scene.eyePos + new Vector3(0, 2.2f, 0);
        var camera = scene.mainCamera!.Node;
        camera.Position = head - ahead * 7 + new Vector3(0, 2.2f, 0);
        camera.LookAt(head + ahead * 6);
    }
}
