/*
 * Builds the world in which model tests run and takes it down again. A derived test adds players,
 * lets time pass in fixed steps and then asks what is drawn or standing. Faults reported meanwhile
 * collect in a list, which is checked when the fixture is disposed.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Objects;
using Orrin.Client.Ui;
using Orrin.Client.Units;
using Orrin.Client.Units.Stages;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Models;

/// <summary>The game's own models, tables and windows, before a camera that looks at the origin from twelve metres. No fault may be reported.</summary>
public abstract class BodyFixture : IDisposable
{
    private const double Frame = 0.02;

    private readonly List<string> _faults = [];

    protected BodyFixture()
    {
        // Subscribes before the world is built, so that faults raised by the setup count too.
        Faults.Reported += _faults.Add;
        (Config.mstrStreamedRootPath, Config.mstrLocalRootPath) = (Folders.Packaged, "none");
        World = new World { Bundles = { WaitsForWorkers = true } };
        new Bare(() => new Node("combining").AddComponent<CharacterCombineControl>()).Build();
    }

    protected World World { get; }

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        Stage.Leave(World);
        Instance.Clean<CharacterCombineControl>();
        ObjectManager.mRole = null;
        Faults.Reported -= _faults.Add;
        // Comes after the cleanup, since a failed assertion throws and would leave static state to
        // the next test.
        Assert.Empty(_faults);
    }

    protected void Pass(double seconds = 0.6)
    {
        // The time is a minimum: 0.6 seconds are about 30 steps, but the loop goes on until no
        // bundle is loading.
        for (double passed = 0; passed < seconds || World.Bundles.IsLoading; passed += Frame)
            World.Step(Frame);
    }

    protected static CPlayerObject Player(params (string Name, object Value)[] properties) => SampleFolk.AddPlayer("Wei", "11", Vector3.Zero, properties);

    /// <summary>What is drawn of a model.</summary>
    protected static List<Renderer> Drawn(Node? model)
    {
        var renderers = new List<Renderer>();
        model.OrNull()?.GetComponentsBelow(renderers);
        return renderers.FindAll(renderer => renderer.Enabled && renderer.Node.ActiveInTree);
    }

    /// <summary>The models that stand anywhere in the world, by their names.</summary>
    protected string[] Standing()
    {
        var animators = new List<Engine.Animation.Animator>();
        foreach (var root in World.TopNodes)
            root.GetComponentsBelow(animators);
        return [.. animators.Where(animator => animator.Node.ActiveInTree).Select(animator => animator.Node.Name).Order()];
    }

    private sealed class Bare(Action open) : PanelStage
    {
        protected override void Open() => open();
    }
}
