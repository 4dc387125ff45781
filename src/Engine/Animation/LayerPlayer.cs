/*
 * Runs the state machine of one layer. Advance moves the clips and the fade, sends the clips'
 * events, calls the update behaviours and then tries transitions; Pose separately adds the result
 * to a binding. A set _next means that a fade is running, and only then do _nextClip, _fade and
 * _fadeLength count. States change only through Enter and FinishFade. Both store the new state
 * before they call behaviours, because these and the clip events may call back into the animator.
 */
namespace Orrin.Engine.Animation;

/// <summary>Plays one layer of an animator: its current state and, during a cross-fade, the next one.</summary>
internal sealed class LayerPlayer
{
    /// <summary>
    /// Ends a chain of transitions whose conditions stay met, such as A to B and back to A, which
    /// would otherwise loop forever within one frame.
    /// </summary>
    private const int MaxTransitionsPerFrame = 8;

    private readonly Animator _animator;
    private readonly AnimatorLayer _layer;
    private readonly int _index;
    private readonly Dictionary<int, State> _states = [];
    /// <summary>
    /// Null lets the layer move all nodes. An empty set, left when none of the names is found, lets
    /// it move none.
    /// </summary>
    private readonly HashSet<Node>? _nodes;
    private State? _current;
    private State? _next;
    private ClipCursor _currentClip;
    private ClipCursor _nextClip;
    private double _fade;
    private double _fadeLength;

    /// <summary>In this state, no transition is possible before the given time, in clip lengths, unless a parameter changes.</summary>
    private (State? State, int ParameterVersion, double Until) _idle;

    public LayerPlayer(Animator animator, AnimatorLayer layer, int index)
    {
        _animator = animator;
        _layer = layer;
        _index = index;
        foreach (var state in layer.States)
            _states[Animator.Hash(state.Name)] = new State(state, MakeBehaviours(state));
        _nodes = layer.Nodes.Count == 0 ? null : FindNodes(animator.Node, layer.Nodes);
    }

    public State? First => _layer.States.Count == 0 ? null : Find(Animator.Hash(_layer.States[0].Name));

    public StateInfo Current => InfoOf(_current, _currentClip);

    public StateInfo? Next => _next == null ? null : InfoOf(_next, _nextClip);

    public IEnumerable<StateBehaviour> Behaviours
    {
        get
        {
            foreach (var state in _layer.States)
                foreach (var behaviour in _states[Animator.Hash(state.Name)].Behaviours)
                    yield return behaviour;
        }
    }

    public State? Find(int hash) => _states.GetValueOrDefault(hash);

    /// <summary>Starts a state, even if it is the current one. The time is in clip lengths.</summary>
    public void Enter(State? state, double fadeSeconds, double time)
    {
        if (state == null)
            return;
        // Only one fade can run. An unfinished one jumps to its end, so the new fade starts from
        // the state that was fading in.
        FinishFade();
        var clip = new ClipCursor(_animator.FindClip(state.Data.Clip), time);
        // A fade needs a state to start from and a length above 0, since Pose divides by that
        // length.
        if (_current == null || fadeSeconds <= 0)
        {
            var previous = _current;
            // Taken before the switch, as Current reads the fields that are about to be
            // overwritten.
            var previousInfo = Current;
            (_current, _currentClip) = (state, clip);
            previous?.Call(this, StateCallback.Exit, previousInfo);
            state.Call(this, StateCallback.Enter, InfoOf(state, clip));
            return;
        }

        (_next, _nextClip) = (state, clip);
        (_fade, _fadeLength) = (0, fadeSeconds);
        // The old state stays current during the fade. Its Exit call follows in FinishFade.
        state.Call(this, StateCallback.Enter, InfoOf(state, clip));
    }

    /// <summary>Tells the behaviours of the active states that these end, before the layer is removed.</summary>
    public void ExitStates()
    {
        _next?.Call(this, StateCallback.Exit, InfoOf(_next, _nextClip));
        _current?.Call(this, StateCallback.Exit, Current);
    }

    public void Advance(double seconds)
    {
        if (_current == null)
            return;
        AdvanceClip(ref _currentClip, _current, seconds);
        if (_next != null)
        {
            AdvanceClip(ref _nextClip, _next, seconds);
            _fade += seconds;
            // Comes before SendEvents, so in the frame that ends a fade only the new clip still
            // sends events.
            if (_fade >= _fadeLength)
                FinishFade();
        }

        // An event may enter another state. The update call below then goes to that one, and
        // during a fade only to the incoming state.
        SendEvents();
        (_next ?? _current).Call(this, StateCallback.Update, Next ?? Current);
        for (int i = 0; i < MaxTransitionsPerFrame && TakeTransition(); i++)
        {
        }
    }

    /// <summary>
    /// The order matters, as each weight is the share of the pose added last. With 0.1 s of a 0.25
    /// s fade gone, the next clip gets 0.4 and leaves 0.6 to the current one.
    /// </summary>
    public void Pose(ClipBinding binding)
    {
        if (_currentClip.Clip.OrNull() is { } clip)
            binding.Add(clip, _currentClip.Seconds, 1, _nodes);
        if (_next != null && _nextClip.Clip.OrNull() is { } next)
            binding.Add(next, _nextClip.Seconds, (float)(_fade / _fadeLength), _nodes);
    }

    private static StateInfo InfoOf(State? state, in ClipCursor clip) =>
        state == null ? default : new StateInfo(state.Data.Name, state.Data.Tag, (float)clip.Time, clip.Length);

    /// <summary>
    /// Collects the named nodes with all their descendants, and skips unknown names. This happens
    /// once, in the constructor, so children attached later aren't in the set.
    /// </summary>
    private static HashSet<Node> FindNodes(Node root, List<string> names)
    {
        var found = new HashSet<Node>();
        foreach (string name in names)
            if (root.FindBelow(name) is { } node)
                AddTree(node, found);
        return found;
    }

    private static void AddTree(Node node, HashSet<Node> found)
    {
        found.Add(node);
        foreach (var child in node.Children)
            AddTree(child, found);
    }

    private static List<StateBehaviour> MakeBehaviours(AnimatorState state)
    {
        var behaviours = new List<StateBehaviour>();
        foreach (string name in state.Behaviours)
        {
            // An unknown name costs only that behaviour; the state itself still works.
            if (StateBehaviourTypes.Find(name) is { } type)
                behaviours.Add((StateBehaviour)Activator.CreateInstance(type)!);
            else
                Faults.Report($"no state behaviour is named \"{name}\" (wanted by state {state.Name})");
        }

        return behaviours;
    }

    private void AdvanceClip(ref ClipCursor cursor, State state, double seconds)
    {
        // If the state's clip was replaced, the new one continues at the same fraction.
        var clip = _animator.FindClip(state.Data.Clip);
        // Whole loops are dropped: 2.3 becomes 0.3, and exit times are compared with that from
        // then on.
        if (!ReferenceEquals(clip, cursor.Clip))
            cursor = new ClipCursor(clip, cursor.Time - Math.Floor(cursor.Time));
        float factor = state.Data.SpeedParameter.Length == 0 ? 1 : _animator.GetFloat(Animator.Hash(state.Data.SpeedParameter));
        // Without a clip the cursor counts a length of 1 ms, so at normal speed an exit time of 1
        // passes almost at once.
        cursor.Advance(seconds * state.Data.Speed * factor);
    }

    private void SendEvents()
    {
        if (!_animator.TellsEvents)
        {
            // Marks the events as sent, or they would all arrive late once events are told again.
            _currentClip.SkipEvents();
            _nextClip.SkipEvents();
            return;
        }

        var (current, next) = (_current, _next);
        _currentClip.SendEvents(_animator.Node);
        // If an event of the first clip changed either state, _nextClip may belong to another
        // state or be empty, so its events wait.
        if (next != null && ReferenceEquals(next, _next) && ReferenceEquals(current, _current))
            _nextClip.SendEvents(_animator.Node);
    }

    private void FinishFade()
    {
        if (_next == null)
            return;
        var (previous, info) = (_current, Current);
        (_current, _currentClip) = (_next, _nextClip);
        // An event of this clip may have ended the fade. Its cursor then mustn't send the events after it.
        (_next, _nextClip) = (null, new ClipCursor(null, 0));
        previous?.Call(this, StateCallback.Exit, info);
    }

    /// <summary>
    /// During a fade, the transitions of the incoming state count, so it can be left before the
    /// fade is over.
    /// </summary>
    private bool TakeTransition()
    {
        var state = _next ?? _current!;
        double time = _next == null ? _currentClip.Time : _nextClip.Time;
        if (_idle.State == state && _idle.ParameterVersion == _animator.ParameterVersion && time < _idle.Until)
            return false;
        // Set before the search, which lowers Until to the nearest exit time ahead. With exit
        // times 0.8 and 1 at time 0.5, it becomes 0.8; with none ahead, only a parameter change
        // causes another search.
        _idle = (state, _animator.ParameterVersion, double.MaxValue);
        var transition = FindTransition(_layer.FromAny, time) ?? FindTransition(state.Data.Transitions, time);
        if (transition == null)
            return false;
        // The search stopped early, so Until is incomplete. It would also block a state that
        // re-enters itself at time 0.
        _idle = default;
        // Triggers are used up before Enter, so that the next round doesn't take them again and
        // one set by an OnEnter survives.
        foreach (var condition in transition.Conditions)
            if (IsTrigger(condition.Parameter))
                _animator.ResetTrigger(condition.Hash);
        Enter(Find(transition.ToHash), transition.Duration, 0);
        return true;
    }

    /// <summary>
    /// The first match in list order wins. Exit times are compared with the total time, so 0.8
    /// stays passed in later loops.
    /// </summary>
    private AnimatorTransition? FindTransition(List<AnimatorTransition> transitions, double time)
    {
        foreach (var transition in transitions)
        {
            if (time < transition.ExitTime)
                _idle.Until = Math.Min(_idle.Until, transition.ExitTime);
            else if (AreMet(transition.Conditions) && Find(transition.ToHash) != null)
                return transition;
        }

        return null;
    }

    /// <summary>
    /// An empty list is met, which makes a transition depend on its exit time alone.
    /// </summary>
    private bool AreMet(List<AnimatorCondition> conditions)
    {
        foreach (var condition in conditions)
            if (!IsMet(condition))
                return false;
        return true;
    }

    private bool IsMet(AnimatorCondition condition)
    {
        float value = _animator.GetFloat(condition.Hash);
        return condition.Kind switch
        {
            ConditionKind.IsTrue => value != 0,
            ConditionKind.IsFalse => value == 0,
            ConditionKind.Greater => value > condition.Value,
            ConditionKind.Less => value < condition.Value,
            ConditionKind.Equal => value == condition.Value,
            _ => value != condition.Value,
        };
    }

    private bool IsTrigger(string name)
    {
        foreach (var parameter in _animator.Controller!.Parameters)
            if (parameter.Name == name)
                return parameter.Kind == ParameterKind.Trigger;
        return false;
    }

    internal enum StateCallback
    {
        Enter,
        Update,
        Exit,
    }

    internal sealed class State(AnimatorState data, List<StateBehaviour> behaviours)
    {
        public AnimatorState Data { get; } = data;

        public List<StateBehaviour> Behaviours { get; } = behaviours;

        public void Call(LayerPlayer layer, StateCallback callback, in StateInfo info)
        {
            // Exceptions are caught for each behaviour, so that one failure stops neither the
            // others nor the layer.
            foreach (var behaviour in Behaviours)
            {
                try
                {
                    switch (callback)
                    {
                        case StateCallback.Enter: behaviour.OnEnter(layer._animator, info, layer._index); break;
                        case StateCallback.Update: behaviour.OnUpdate(layer._animator, info, layer._index); break;
                        default: behaviour.OnExit(layer._animator, info, layer._index); break;
                    }
                }
                catch (Exception error)
                {
                    Faults.Report(error, $"{behaviour.GetType().Name} on state {Data.Name} of {layer._animator.Node.Path}");
                }
            }
        }
    }
}
