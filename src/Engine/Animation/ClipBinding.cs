using System.Numerics;

namespace Orrin.Engine.Animation;

/// <summary>A node that clips move, its pose at rest and the sum of what the running clips want of it.</summary>
internal sealed class AnimatedNode(Node node)
{
    private readonly Vector3 _restPosition = node.LocalPosition;
    private readonly Quaternion _restRotation = node.LocalRotation;
    private readonly Vector3 _restScale = node.LocalScale;
    private Vector3 _position;
    private Quaternion _rotation;
    private Vector3 _scale;
    private float _positionWeight;
    private float _rotationWeight;
    private float _scaleWeight;

    /// <summary>A clip has moved it away from where it rests.</summary>
    private bool _isAway;

    public Node Node { get; } = node;

    public void Clear() => _positionWeight = _rotationWeight = _scaleWeight = 0;

    /// <summary>Adds a pose that takes the given share of all that was added so far.</summary>
    public void Add(ClipTrack track, float pose, float weight)
    {
        if (track.Positions.Length > 0)
            _position = Mix(_position, At(track.Positions, pose), ref _positionWeight, weight);
        if (track.Scales.Length > 0)
            _scale = Mix(_scale, At(track.Scales, pose), ref _scaleWeight, weight);
        if (track.Rotations.Length > 0)
        {
            var wanted = At(track.Rotations, pose);
            _rotationWeight = weight + _rotationWeight * (1 - weight);
            _rotation = _rotationWeight == weight ? wanted : Quaternion.Lerp(_rotation, wanted, weight / _rotationWeight);
        }
    }

    /// <summary>Moves the node; what the clips leave open comes from its pose at rest.</summary>
    public void Apply()
    {
        if (_positionWeight > 0 || _isAway)
            Node.LocalPosition = Vector3.Lerp(_restPosition, _position, _positionWeight);
        _isAway = _positionWeight > 0;
        if (_rotationWeight > 0)
            Node.LocalRotation = _rotationWeight >= 1 ? _rotation : Quaternion.Lerp(_restRotation, _rotation, _rotationWeight);
        if (_scaleWeight > 0)
            Node.LocalScale = Vector3.Lerp(_restScale, _scale, _scaleWeight);
    }

    private static Vector3 Mix(Vector3 sum, Vector3 wanted, ref float total, float weight)
    {
        total = weight + total * (1 - weight);
        return total == weight ? wanted : Vector3.Lerp(sum, wanted, weight / total);
    }

    private static Vector3 At(Vector3[] poses, float pose)
    {
        int first = Math.Min((int)pose, poses.Length - 1);
        return first + 1 >= poses.Length ? poses[first] : Vector3.Lerp(poses[first], poses[first + 1], pose - first);
    }

    private static Quaternion At(Quaternion[] poses, float pose)
    {
        int first = Math.Min((int)pose, poses.Length - 1);
        return first + 1 >= poses.Length ? poses[first] : Quaternion.Lerp(poses[first], poses[first + 1], pose - first);
    }
}

/// <summary>The nodes below an animated one by name, and for each clip which track moves which.</summary>
internal sealed class ClipBinding(Node root)
{
    private readonly Dictionary<string, AnimatedNode?> _nodes = [];
    private readonly Dictionary<AnimationClip, Tracks> _clips = [];
    private readonly List<AnimatedNode> _moved = [];
    private int _joined = root.Joined;

    /// <summary>Lays a moment of a clip over what has been added since <see cref="Apply"/>.</summary>
    /// <param name="only">When given, the nodes that may be moved.</param>
    public void Add(AnimationClip clip, float seconds, float weight, HashSet<Node>? only = null)
    {
        if (weight <= 0)
            return;
        if (_joined != root.Joined)
            LookAgain();
        var nodes = NodesOf(clip);
        float pose = seconds * clip.PosesPerSecond;
        for (int i = 0; i < nodes.Length; i++)
            if (nodes[i] is { } node && (only == null || only.Contains(node.Node)))
                node.Add(clip.Tracks[i], pose, weight);
    }

    public void Apply()
    {
        foreach (var node in _moved)
        {
            if (!node.Node.IsDestroyed)
                node.Apply();
            node.Clear();
        }
    }

    /// <summary>Which node each track moves. Effects join a fighter all the time, so the array is filled anew and not replaced.</summary>
    private AnimatedNode?[] NodesOf(AnimationClip clip)
    {
        if (!_clips.TryGetValue(clip, out var known))
            _clips[clip] = known = new(clip.Tracks.Count);
        if (known.Joined != _joined)
        {
            known.Joined = _joined;
            for (int i = 0; i < known.Nodes.Length; i++)
                known.Nodes[i] = Find(clip.Tracks[i].Node);
        }

        return known.Nodes;
    }

    /// <summary>Parts of a model come and go while clips run.</summary>
    private void LookAgain()
    {
        _joined = root.Joined;
        foreach (var (name, known) in _nodes)
            if (known == null || HasLeft(known))
                _nodes.Remove(name);
        for (int i = _moved.Count - 1; i >= 0; i--)
            if (HasLeft(_moved[i]))
                _moved.RemoveAt(i);
    }

    private bool HasLeft(AnimatedNode moved) => moved.Node.IsDestroyed || !moved.Node.IsBelow(root);

    private AnimatedNode? Find(string name)
    {
        if (_nodes.TryGetValue(name, out var known))
            return known;
        var node = name.Length == 0 ? root : root.FindBelow(name);
        var animated = node == null ? null : new AnimatedNode(node);
        if (animated != null)
            _moved.Add(animated);
        return _nodes[name] = animated;
    }

    private sealed class Tracks(int count)
    {
        public AnimatedNode?[] Nodes { get; } = new AnimatedNode?[count];

        /// <summary>What the root had counted when the nodes were looked up.</summary>
        public int? Joined { get; set; }
    }
}
