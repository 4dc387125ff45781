/*
 * Changes the visibility, usability and label of registered UI elements, for a limited time or for
 * good. Each OnSetUIState and OnVisualObjectBehavior overload ends in the one that looks up the
 * node by name and creates a StateChange, whose constructor saves the old state and applies the
 * new one at once. Changes with a duration wait in _running, where Step adds up the time and
 * reverts them when it is over. Step therefore has to be called regularly, or temporary changes
 * stay.
 */
namespace Orrin.Client.Login;

/// <summary>Holds the UI elements that the login may change, and reverts temporary changes.</summary>
public sealed class GameVisualObjectController : IGameVisualController
{
    /// <summary>By name. Elements with an id use its name.</summary>
    private readonly Dictionary<string, Node> _dictNameObjects = [];

    private readonly List<StateChange> _running = [];

    public void RegisterGameObject(EmVisualId nId, Node go) => RegisterGameObject(nId.ToString(), go);

    /// <summary>
    /// Registering a name again replaces its node. Changes that are already running hold their own
    /// node and still revert the old one.
    /// </summary>
    public void RegisterGameObject(string strName, Node go) => _dictNameObjects[strName] = go;

    /// <summary>Removes an element, and reverts its temporary changes.</summary>
    public void RemoveGameObject(EmVisualId nId) => RemoveGameObject(nId.ToString());

    /// <inheritdoc cref="RemoveGameObject(EmVisualId)"/>
    public void RemoveGameObject(string strName)
    {
        if (!_dictNameObjects.Remove(strName, out var removed))
            return;
        // Matches by node and not by name, so changes made through another name of the same node
        // are reverted too.
        foreach (var change in _running.FindAll(change => change.Node == removed))
            change.Revert();
        _running.RemoveAll(change => change.Node == removed);
    }

    /// <param name="nTick">Milliseconds since the last frame.</param>
    public void Step(int nTick)
    {
        // Runs backwards, since RemoveAt moves the later entries down and a forward loop would
        // skip one.
        for (int i = _running.Count - 1; i >= 0; i--)
            if (_running[i].Step(nTick))
                _running.RemoveAt(i);
    }

    public void OnSetUIState(EmVisualId nControlId, EmControllerFlag nFlag, int nDuration, bool bAppendText) =>
        OnSetUIState(nControlId.ToString(), nFlag, nDuration, bAppendText);

    public void OnSetUIState(string strName, EmControllerFlag nFlag, int nDuration, bool bAppendText) =>
        OnVisualObjectBehavior(strName, EmVisualBehavior.EM_VISUAL_BEHAVIOR_STATE,
            new VisualBehaviorStateChange(nFlag, nDuration, bAppendText));

    public void OnVisualObjectBehavior(EmVisualId nVisualId, EmVisualBehavior nBehaviorId, IGameBehaviorArgs args) =>
        OnVisualObjectBehavior(nVisualId.ToString(), nBehaviorId, args);

    public void OnVisualObjectBehavior(string strName, EmVisualBehavior nBehaviorId, IGameBehaviorArgs args)
    {
        // Other behaviours, other kinds of arguments and unknown names are ignored without an
        // error.
        if (nBehaviorId != EmVisualBehavior.EM_VISUAL_BEHAVIOR_STATE || args is not VisualBehaviorStateChange newState
            || _dictNameObjects.GetValueOrDefault(strName).OrNull() is not { } node)
            return;
        var change = new StateChange(node, newState);
        // The constructor has already applied the change. With a duration of 0 or less nothing is
        // kept, so it is permanent.
        if (newState.Duration > 0)
            _running.Add(change);
    }

    private sealed class StateChange
    {
        private readonly VisualBehaviorStateChange _args;
        private readonly Control? _control;
        private readonly Text? _label;
        private readonly bool _wasActive;
        private readonly bool _wasUsable;
        private readonly string _text;
        /// <summary>
        /// In milliseconds, like the duration.
        /// </summary>
        private int _elapsed;

        public StateChange(Node node, VisualBehaviorStateChange args)
        {
            (Node, _args) = (node, args);
            _control = node.GetComponent<Control>();
            // The label is looked up only if the time is to be shown; otherwise its text is
            // neither changed nor restored.
            _label = args.ShowTime ? node.GetComponentBelow<Text>(includeInactive: true) : null;
            (_wasActive, _wasUsable, _text) = (node.Active, _control.OrNull()?.Usable ?? false, _label.OrNull()?.Content ?? "");
            // The old state must be read before this. With neither flag the node stays as it is;
            // with both, showing wins.
            if ((args.Flag & (EmControllerFlag.EM_UI_SHOW | EmControllerFlag.EM_UI_HIDE)) != 0)
                node.Active = args.Flag.HasFlag(EmControllerFlag.EM_UI_SHOW);
            if (_control != null && (args.Flag & (EmControllerFlag.EM_UI_ENABLE | EmControllerFlag.EM_UI_DISABLE)) != 0)
                _control.Usable = args.Flag.HasFlag(EmControllerFlag.EM_UI_ENABLE);
        }

        public Node Node { get; }

        /// <summary>Returns true once the time is over and the change has been reverted.</summary>
        public bool Step(int milliseconds)
        {
            _elapsed += milliseconds;
            if (_elapsed >= _args.Duration)
            {
                Revert();
                return true;
            }

            // Counts up in whole seconds: 1500 ms turn "Wait" into "Wait(1s)". Building on the
            // saved text keeps the suffixes from piling up.
            if (_label != null)
                _label.Content = $"{_text}({_elapsed / 1000}s)";
            return false;
        }

        public void Revert()
        {
            if (Node == null)
                return;
            // Restores visibility and usability even if the flags changed just one of them.
            Node.Active = _wasActive;
            if (_control != null)
                _control.Usable = _wasUsable;
            if (_label != null)
                _label.Content = _text;
        }
    }
}
