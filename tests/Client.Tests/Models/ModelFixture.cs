/*
 * Prepares a panel test's world for player models and offers helpers that add players, let time
 * pass and list what is visible. The constructor relies on the world and camera being there
 * already, registers the tables before it sets up the texts, and finishes loading before a test
 * begins. Derived tests call Advance after a change, because the two listing helpers read the
 * present state without waiting.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Objects;
using Orrin.Client.Resources;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Client.Units;
using Orrin.Client.Units.Stages;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Models;

/// <summary>For tests of models and the names above them. The camera stands twelve metres in front of the origin.</summary>
public abstract class ModelFixture : PanelFixture
{
    private const double FrameSeconds = 0.02;

    protected ModelFixture()
    {
        World.Bundles.WaitsForWorkers = true;
        MainCamera.Node.Position = new(0, 2, -12);
        new Node("combining").AddComponent<CharacterCombineControl>();
        AuthoredTables.Register();
        ResourceDefine.SetLanguage(ResourceDefine.LanguageType.LT_ChineseS);
        TextManager.Init(null);
        FinishLoading();
    }

    public override void Dispose()
    {
        GC.SuppressFinalize(this);
        Instance.Clean<CharacterCombineControl>();
        // The base class is disposed last, so what was added on top of it is cleaned up first.
        SampleRole.Leave();
        base.Dispose();
    }

    protected void Advance(double seconds = 0.6)
    {
        // The time is a minimum: 0.02 gives one step, but more follow while a bundle is loading.
        for (double elapsed = 0; elapsed < seconds || World.Bundles.IsLoading; elapsed += FrameSeconds)
            World.Step(FrameSeconds);
    }

    protected static CPlayerObject AddPlayer(params (string Name, object Value)[] properties) =>
        SampleFolk.AddPlayer("Wei", "11", Vector3.Zero, properties);

    protected static List<Renderer> VisibleParts(Node? model)
    {
        var renderers = new List<Renderer>();
        // A missing model gives an empty list, not an exception.
        model.OrNull()?.GetComponentsBelow(renderers);
        return renderers.FindAll(renderer => renderer.Enabled && renderer.Node.ActiveInTree);
    }

    /// <summary>The node names of all active models with an animator.</summary>
    protected string[] VisibleModels()
    {
        var animators = new List<Engine.Animation.Animator>();
        foreach (var root in World.TopNodes)
            root.GetComponentsBelow(animators);
        return [.. animators.Where(animator => animator.Node.ActiveInTree).Select(animator => animator.Node.Name).Order()];
    }
}
