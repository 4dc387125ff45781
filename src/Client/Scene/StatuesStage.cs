/*
 * Starts the client's loading by itself, without PlaceStage, and shows three statues in scene
 * 1003. Build sets the configuration, creates the loader, pools and camera, and hands the loader's
 * Load to TemplateManager.Init as a callback. The Sculptor on the loader's node then checks on
 * each frame whether the scene is complete, and once it is, places the camera and announces the
 * statues a single time.
 */
using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Resources;
using Orrin.Client.Tables;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Stages;
using Orrin.Framework.Values;

namespace Orrin.Client.Scene;

/// <summary>Statues of three players before the temple, as the server announces them.</summary>
public sealed class StatuesStage : Stage
{
    /// <summary>
    /// Serves both as the loader's target and as the depth of the row of statues.
    /// </summary>
    private static readonly Vector3 s_middle = new(0, 0, 96);

    public override void Build()
    {
        Config.assetLoadFrom = AssetLoadFrom.Bundle;
        Config.mbDynamicRes = true;
        GameLoader.Create();
        PoolManagerUtils.Init();
        new Node("camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        var loader = new Node("viewer").AddComponent<LoadScene>();
        (loader.sceneID, loader.targetPositon) = (1003, s_middle);
        loader.Node.AddComponent<Sculptor>();
        // The scene's id and target are set before this, so that they are in place whenever the
        // callback runs.
        TemplateManager.Init(loader.Load);
    }

    /// <summary>Waits for the scene, then tells of the statues.</summary>
    private sealed class Sculptor : Component
    {
        private bool _isDone;

        protected override void OnFrame()
        {
            if (_isDone || Node.GetComponent<LoadScene>()?.scene is not { loadSceneComplate: true } scene)
                return;
            _isDone = true;
            var camera = scene.mainCamera!.Node;
            camera.Position = scene.eyePos + new Vector3(0, 2.2f, -7);
            camera.LookAt(scene.eyePos + new Vector3(0, 1.4f, 0));

            var statues = new ValueList();
            string[] models = ["11", "21", "31"];
            statues.AddInt32(models.Length);
            for (int i = 0; i < models.Length; i++)
            {
                statues.AddString("");
                statues.AddObject(new(1, (uint)i));
                statues.AddString(models[i]);
                statues.AddString("");
                statues.AddString("");
                // Gives x = -2.4, 0 and 2.4, a row centred on 0.
                statues.AddFloat(i * 2.4f - 2.4f);
                statues.AddFloat(scene.eyePos.Y);
                statues.AddFloat(s_middle.Z);
                statues.AddFloat(MathF.PI);
            }
            SpecialCullingManager.AddForceVisualObj(0, statues, null);
        }
    }
}
