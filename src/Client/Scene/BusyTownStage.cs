/*
 * Loads a town scene with bundled assets and fills it with a fixed grid of characters. Build
 * prepares the loader and its node, and passes the loading of the scene to TemplateManager.Init as
 * a callback. Market then checks on each frame whether the scene is complete, and places the
 * camera and the crowd once.
 */
using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Resources;
using Orrin.Client.Tables;
using Orrin.Client.Units;
using Orrin.Client.Units.Stages;
using Orrin.Engine;
using Orrin.Engine.Stages;

namespace Orrin.Client.Scene;

/// <summary>The market of Herongate with sixty players who walk about. The benchmark measures it.</summary>
public sealed class BusyTownStage : Stage
{
    private const int People = 60;
    private const int Columns = 10;

    public override void Build()
    {
        Config.assetLoadFrom = AssetLoadFrom.Bundle;
        Config.mbDynamicRes = true;
        GameLoader.Create();
        PoolManagerUtils.Init();
        FirstScene.MakeCameras();
        new Node("combining").AddComponent<CharacterCombineControl>();
        var loader = new Node("viewer").AddComponent<LoadScene>();
        (loader.sceneID, loader.targetPositon) = (1002, new(0, 0, -18));
        // Market looks for LoadScene on its own node, so both must sit on the same one.
        loader.Node.AddComponent<Market>();
        TemplateManager.Init(loader.Load);
    }

    /// <summary>Lets the people in once the town stands.</summary>
    public sealed class Market : Component
    {
        public bool IsOpen { get; private set; }

        protected override void OnFrame()
        {
            if (IsOpen || Node.GetComponent<LoadScene>()?.scene is not { loadSceneComplate: true } scene)
                return;
            // Set before the work begins, so that later frames return early and the crowd is added
            // only once.
            IsOpen = true;
            var camera = scene.mainCamera!.Node;
            camera.Position = scene.eyePos + new Vector3(0, 5, -9);
            camera.LookAt(scene.eyePos + new Vector3(0, 1, 12));
            string[] models = ["11", "12", "21", "22", "31", "32"];
            for (int i = 0; i < People; i++)
            {
                // The integer division gives the row: person 23 is in column 3 of row 2, at x =
                // 13.2 - 20 = -6.8 and z = 7.2 - 12 = -4.8. The ground's height is sampled there
                // afterwards.
                var place = new Vector3(i % Columns * 4.4f - 20, 0, i / Columns * 3.6f - 12);
                CrowdStage.Person.Add(i, models[i % models.Length], place with { Y = scene.SampleHeight(place, interpolation: true) });
            }
        }
    }
}
