using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Animation;

/// <summary>
/// Animates its node and those below by the states of a controller. States and parameters are addressed by the hash of their name.
/// </summary>
public sealed class Animator : Component, IAnimated
{
    private readonly Dictionary<int, float> _parameters = [];
    private readonly Dictionary<string, AnimationClip> _replacements = [];
    private readonly List<LayerPlayer> _layers = [];
    private readonly List<Action> _onInitialized = [];
    private readonly List<Renderer> _renderers = [];
    private ClipBinding? _binding;
    private double _pausedSeconds;

    /// <summary>
    /// Parameters that a new controller has, too, keep their values. Each layer stays in its state if the new controller's layer has it.
    /// </summary>
    public AnimatorController? Controller
    {
        get;
        set
        {
            field = value;
            if (IsInitialized || IsLive)
                Start();
        }
    }

    public float Speed { get; set; } = 1;

    /// <summary>When false, the bones don't move while no camera sees the model. Its states and events go on.</summary>
    public bool AnimatesUnseen { get; set; } = true;

    /// <summary>When false, clips send no events: for previews.</summary>
    public bool TellsEvents { get; set; } = true;

    /// <summary>Increases with each change of a parameter.</summary>
    internal int ParameterVersion { get; private set; }

    /// <summary>Whether the controller has started.</summary>
    public bool IsInitialized { get; private set; }

    /// <summary>The hash under which parameters and states are known; never 0.</summary>
    public static int Hash(string name)
    {
        uint hash = 2166136261;
        foreach (char letter in name)
            hash = (hash ^ letter) * 16777619;
        return hash == 0 ? 1 : (int)hash;
    }

    /// <summary>Calls back at once when initialised, else as soon as it is.</summary>
    public void WhenInitialized(Action call)
    {
        if (IsInitialized)
            call();
        else
            _onInitialized.Add(call);
    }

    /// <summary>Pauses for some seconds, whatever its speed.</summary>
    public void Hold(double seconds) => _pausedSeconds = Math.Max(_pausedSeconds, seconds);

    public bool HasParameter(int hash) => _parameters.ContainsKey(hash);

    public bool GetBool(int hash) => _parameters.GetValueOrDefault(hash) != 0;

    public int GetInt(int hash) => (int)_parameters.GetValueOrDefault(hash);

    public float GetFloat(int hash) => _parameters.GetValueOrDefault(hash);

    public void SetBool(int hash, bool value) => SetFloat(hash, value ? 1 : 0);

    public void SetInt(int hash, int value) => SetFloat(hash, value);

    /// <summary>Unknown parameters are ignored.</summary>
    public void SetFloat(int hash, float value)
    {
        ref float parameter = ref CollectionsMarshal.GetValueRefOrNullRef(_parameters, hash);
        if (Unsafe.IsNullRef(ref parameter) || parameter == value)
            return;
        parameter = value;
        ParameterVersion++;
    }

    public void SetTrigger(int hash) => SetFloat(hash, 1);

    public void ResetTrigger(int hash) => SetFloat(hash, 0);

    /// <summary>Sets all triggers and bools to false.</summary>
    public void ResetSwitches()
    {
        foreach (var parameter in Controller.OrNull()?.Parameters ?? [])
            if (parameter.Kind is ParameterKind.Bool or ParameterKind.Trigger)
                SetFloat(Hash(parameter.Name), 0);
    }

    /// <summary>Plays another clip wherever the controller's states name this one. Null restores it.</summary>
    public void ReplaceClip(string name, AnimationClip? clip)
    {
        if (clip == null)
            _replacements.Remove(name);
        else
            _replacements[name] = clip;
    }

    public bool HasState(int state, int layer = 0) => layer < _layers.Count && _layers[layer].Find(state) != null;

    /// <summary>Jumps to a state, at a fraction of its clip.</summary>
    public void Play(int state, int layer = 0, float time = 0) => CrossFade(state, 0, layer, time);

    public void CrossFade(int state, float seconds, int layer = 0, float time = 0)
    {
        if (layer < _layers.Count && _layers[layer].Find(state) is { } found)
            _layers[layer].Enter(found, seconds, time);
    }

    /// <summary>The current state; during a cross-fade the one that fades out.</summary>
    public StateInfo GetState(int layer = 0) => layer < _layers.Count ? _layers[layer].Current : default;

    /// <summary>The state that fades in during a cross-fade.</summary>
    public StateInfo? GetNextState(int layer = 0) => layer < _layers.Count ? _layers[layer].Next : null;

    public bool IsBlending(int layer = 0) => GetNextState(layer) != null;

    public bool IsInState(int state, int layer = 0) => GetState(layer).Name is { } name && Hash(name) == state;

    /// <summary>The first behaviour of the class on any state, or null.</summary>
    public T? GetBehaviour<T>() where T : StateBehaviour
    {
        foreach (var layer in _layers)
            foreach (var behaviour in layer.Behaviours)
                if (behaviour is T found)
                    return found;
        return null;
    }

    public void GetBehaviours<T>(List<T> found) where T : StateBehaviour
    {
        foreach (var layer in _layers)
            foreach (var behaviour in layer.Behaviours)
                if (behaviour is T wanted)
                    found.Add(wanted);
    }

    void IAnimated.Animate(double seconds)
    {
        if (!IsInitialized)
            return;
        double paused = Math.Min(_pausedSeconds, seconds);
        _pausedSeconds -= paused;
        foreach (var layer in _layers)
            layer.Advance((seconds - paused) * Speed);
        if (!AnimatesUnseen && !IsSeen())
            return;
        foreach (var layer in _layers)
            layer.Pose(_binding!);
        _binding!.Apply();
    }

    internal AnimationClip? FindClip(string name)
    {
        if (_replacements.TryGetValue(name, out var replaced) && !replaced.IsDestroyed)
            return replaced;
        foreach (var clip in Controller.OrNull()?.Clips ?? [])
            if (clip.Name == name)
                return clip;
        return null;
    }

    protected internal override void OnEnabled()
    {
        AnimationFrame.Of(World).Add(this);
        if (!IsInitialized)
            Start();
    }

    protected internal override void OnDisabled() => AnimationFrame.Of(World).Remove(this);

    /// <summary>A model without renderers, such as a camera's rig, counts as seen.</summary>
    private bool IsSeen()
    {
        if (_renderers.Exists(static renderer => renderer.IsLive && renderer.IsSeen))
            return true;

        // The list may be out of date, since parts are added to a model and removed.
        _renderers.Clear();
        Node.GetComponentsBelow(_renderers);
        return _renderers.Count == 0 || _renderers.Exists(static renderer => renderer.IsSeen);
    }

    private void Start()
    {
        var oldStates = _layers.ConvertAll(layer => layer.Current);
        foreach (var layer in _layers.ToArray())
            layer.ExitStates();
        _layers.Clear();
        IsInitialized = false;
        if (Controller == null)
            return;
        var oldParameters = new Dictionary<int, float>(_parameters);
        _parameters.Clear();
        foreach (var parameter in Controller.Parameters)
            _parameters[Hash(parameter.Name)] = oldParameters.GetValueOrDefault(Hash(parameter.Name), parameter.Start);

        _binding ??= new ClipBinding(Node);
        for (int i = 0; i < Controller.Layers.Count; i++)
            _layers.Add(new(this, Controller.Layers[i], i));

        // Entering the first states calls their behaviours, which may ask about any layer.
        IsInitialized = true;
        for (int i = 0; i < _layers.Count; i++)
        {
            var layer = _layers[i];
            var keptState = i < oldStates.Count && oldStates[i].Name is { } name ? layer.Find(Hash(name)) : null;
            layer.Enter(keptState ?? layer.First, 0, keptState == null ? 0 : oldStates[i].Time);
        }

        var callbacks = _onInitialized.ToArray();
        _onInitialized.Clear();
        foreach (var call in callbacks)
            call();
    }
}
