using System.Diagnostics.CodeAnalysis;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Input;
using Orrin.Engine.Pools;
using Orrin.Engine.Sound;
using Orrin.Engine.Windows;
using Orrin.Engine.Windows.Pointers;
using Orrin.Framework.Tools;

namespace Orrin.Engine;

/// <summary>
/// The tree of all nodes with its clock, and the order of the steps in a frame. It needs no window: its owner calls <see cref="Step"/> for
/// each frame.
/// </summary>
public sealed class World
{
    private const int MaxStepsPerFrame = 5;

    private static readonly string[] s_stages = Enum.GetNames<FrameStage>();

    private static World? s_current;
    private readonly List<Action>[] _stageWork = new List<Action>[s_stages.Length];
    private readonly Dictionary<Type, object> _services = [];
    private readonly List<Component> _newComponents = [];
    private readonly List<Node> _destroyedNodes = [];
    private readonly Dictionary<string, Node> _tagged = [];
    private readonly HookList _fixedStep = new(HookKinds.FixedStep);
    private readonly HookList _frame = new(HookKinds.Frame);
    private readonly HookList _lateFrame = new(HookKinds.LateFrame);
    private readonly HookList _application = new(HookKinds.Paused | HookKinds.Resumed | HookKinds.Quitting);
    private double _secondsToStep = Clock.StepLength;

    /// <summary>Components can't be made by <see cref="Instance"/>, since they have to be added to a node.</summary>
    static World() => Instance.IsComponent = typeof(Component).IsAssignableFrom;

    public World()
    {
        for (int i = 0; i < _stageWork.Length; i++)
            _stageWork[i] = [];
        Bundles = new Bundles(this);
        s_current = this;
        Canvases = new(this);
        Pointers = new(this);
        Input = new(this);
        At(FrameStage.End, () => Sound.Advance(Clock.RealFrameTime));
    }

    /// <summary>The world that was made last. New nodes join it, but a copy joins the world of its original.</summary>
    [NotNull]
    public static World? Current => s_current ?? throw new InvalidOperationException("No world has been made yet.");

    public Clock Clock { get; } = new();

    public Atmosphere Atmosphere { get; } = new();

    public Bundles Bundles { get; }

    public SpawnPools Pools { get; } = new();

    public PlayerInput Input { get; }

    public Mixer Sound { get; } = new();

    public PointerRouter Pointers { get; }

    internal List<Node> Roots { get; } = [];

    internal RoutineRunner Routines { get; } = new();

    internal StepBlend Steps { get; } = new();

    /// <summary>
    /// Counts the pose changes of all nodes. A cached result that depends on many nodes stays valid while this doesn't change.
    /// </summary>
    internal long MoveCount { get; set; }

    internal DrawLists Drawn { get; } = new();

    internal LayoutQueue Layout { get; } = new();

    internal CanvasList Canvases { get; }

    public NodeChildren TopNodes => new(Roots);

    /// <summary>Adds work to a stage of every frame. It runs after the work that was added before.</summary>
    public void At(FrameStage stage, Action work) => _stageWork[(int)stage].Add(work);

    /// <summary>The world's only object of this type, made at the first call. Tweens, for example, keep their common data there.</summary>
    public T Service<T>(Func<World, T> make) where T : class
    {
        if (!_services.TryGetValue(typeof(T), out object? service))
            _services[typeof(T)] = service = make(this);
        return (T)service;
    }

    /// <summary>Runs one frame that takes the given real time.</summary>
    public void Step(double seconds)
    {
        Clock.Advance(seconds);
        Run(FrameStage.Input);
        Run(FrameStage.Answers);
        RunFirstFrames();
        RunFixedSteps();
        RunFirstFrames();
        _frame.Run();
        Routines.Run(Clock.FrameCount);
        Run(FrameStage.Tweens);
        Run(FrameStage.Animation);
        Steps.Show((float)(1 - _secondsToStep / Clock.StepLength));
        RunFirstFrames();
        _lateFrame.Run();
        Run(FrameStage.Layout);
        Run(FrameStage.Drawing);
        Steps.Restore();
        Run(FrameStage.End);
        Routines.Run(Clock.FrameCount, Wait.EndOfFrame);
        FreeDestroyed();
    }

    /// <summary>A node of the scene with this name, hidden or not, or null. Top nodes take precedence.</summary>
    [LiveResult]
    public Node? Find(string name)
    {
        foreach (var root in Roots)
            if (root.Name == name)
                return root;
        foreach (var root in Roots)
            if (root.FindBelow(name) is { } found)
                return found;
        return null;
    }

    /// <summary>
    /// A node of the scene with this tag, or null. The result is remembered, since every sound in a fight asks for the camera.
    /// </summary>
    [LiveResult]
    public Node? FindByTag(string tag)
    {
        if (_tagged.TryGetValue(tag, out var known) && known.Tag == tag && known.IsInScene)
            return known;
        foreach (var root in Roots)
            if (FindByTag(root, tag) is { } found)
                return _tagged[tag] = found;
        _tagged.Remove(tag);
        return null;
    }

    /// <summary>Destroys all top nodes except those that stay across scenes.</summary>
    public void Clear()
    {
        using var roots = Snapshot<Node>.Of(Roots);
        foreach (var root in roots.Items)
            if (!root.KeepsAcrossScenes)
                root.DestroyNow();
    }

    /// <summary>Tells all live components that the application was paused or resumed.</summary>
    public void SetPaused(bool paused) => _application.Run(paused ? HookKinds.Paused : HookKinds.Resumed);

    /// <summary>Tells all live components that the game or a stage is about to end.</summary>
    public void Quit() => _application.Run(HookKinds.Quitting);

    internal void Register(Component component)
    {
        _fixedStep.Add(component);
        _frame.Add(component);
        _lateFrame.Add(component);
        _application.Add(component);
    }

    internal void Unregister(Component component)
    {
        _fixedStep.Remove(component);
        _frame.Remove(component);
        _lateFrame.Remove(component);
        _application.Remove(component);
    }

    internal void AwaitFirstFrame(Component component)
    {
        if (component.Hooks != HookKinds.None)
            _newComponents.Add(component);
    }

    internal void FreeLater(Node node) => _destroyedNodes.Add(node);

    /// <summary>Runs the last hooks of the nodes that <see cref="FreeLater"/> was given.</summary>
    internal void FreeDestroyed()
    {
        for (int i = 0; i < _destroyedNodes.Count; i++)
            _destroyedNodes[i].Free();
        _destroyedNodes.Clear();
    }

    private static Node? FindByTag(Node node, string tag)
    {
        if (node.Tag == tag)
            return node;
        foreach (var child in node.Children)
            if (FindByTag(child, tag) is { } found)
                return found;
        return null;
    }

    private void Run(FrameStage stage)
    {
        var lap = FrameCosts.Begin();

        // Work that is added during the stage runs from the next frame on.
        var work = _stageWork[(int)stage];
        for (int i = 0, count = work.Count; i < count; i++)
        {
            try
            {
                work[i]();
            }
            catch (Exception error)
            {
                Faults.Report(error, $"frame stage {stage}");
            }
        }

        lap.End(s_stages[(int)stage]);
    }

    private void RunFixedSteps()
    {
        var lap = FrameCosts.Begin();
        _secondsToStep -= Clock.FrameTime;
        for (int done = 0; _secondsToStep <= 0; done++)
        {
            if (done == MaxStepsPerFrame)
            {
                _secondsToStep = Clock.StepLength;
                break;
            }

            Steps.BeginStep();
            Input.BeginStep();
            RunFirstFrames();
            _fixedStep.Run();
            Routines.Run(Clock.FrameCount, Wait.FixedStep);
            Input.EndStep();
            Steps.EndStep();
            _secondsToStep += Clock.StepLength;
        }

        lap.End("FixedSteps");
    }

    /// <summary>
    /// Calls OnFirstFrame on new components. One that is disabled at the moment is skipped, and added again when it is enabled.
    /// </summary>
    private void RunFirstFrames()
    {
        for (int i = 0; i < _newComponents.Count; i++)
        {
            var component = _newComponents[i];
            if (!component.IsLive || component.HadFirstFrame)
                continue;
            component.HadFirstFrame = true;
            component.Call(HookKinds.FirstFrame);
        }

        _newComponents.Clear();
    }
}
