using System.Numerics;

namespace Orrin.Engine.Animation;

/// <summary>A node that clips move, with its rest pose and the blend of the clips' poses.</summary>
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

    /// <summary>Whether a clip has moved it from its rest position.</summary>
    private bool _isMoved;

    public Node Node { get; } = node;

    public void Clear() => _positionWeight = _rotationWeight = _scaleWeight = 0;

    /// <summary>Blends a pose into those that were added before. The weight is the share of the new pose.</summary>
    public void Add(ClipTrack track, float poseIndex, float weight)
    {
        if (track.Positions.Length > 0)
            _position = Blend(_position, Sample(track.Positions, poseIndex), ref _positionWeight, weight);
        if (track.Scales.Length > 0)
            _scale = Blend(_scale, Sample(track.Scales, poseIndex), ref _scaleWeight, weight);
        if (track.Rotations.Length > 0)
        {
            var added = Sample(track.Rotations, poseIndex);
            _rotationWeight = weight + _rotationWeight * (1 - weight);
            _rotation = _rotationWeight == weight ? added : Quaternion.Lerp(_rotation, added, weight / _rotationWeight);
        }
    }

    /// <summary>
    /// Moves the node. The rest pose makes up for a total weight below 1. At 0, only the position returns to rest.
    /// </summary>
    public void Apply()
    {
        if (_positionWeight > 0 || _isMoved)
            Node.LocalPosition = Vector3.Lerp(_restPosition, _position, _positionWeight);
        _isMoved = _positionWeight > 0;
        if (_rotationWeight > 0)
            Node.LocalRotation = _rotationWeight >= 1 ? _rotation : Quaternion.Lerp(_restRotation, _rotation, _rotationWeight);
        if (_scaleWeight > 0)
            Node.LocalScale = Vector3.Lerp(_restScale, _scale, _scaleWeight);
    }

    private static Vector3 Blend(Vector3 sum, Vector3 added, ref float total, float weight)
    {
        total = weight + total * (1 - weight);
        return total == weight ? added : Vector3.Lerp(sum, added, weight / total);
    }

    private static Vector3 Sample(Vector3[] poses, float poseIndex)
    {
        int first = Math.Min((int)poseIndex, poses.Length - 1);
        return first + 1 >= poses.Length ? poses[first] : Vector3.Lerp(poses[first], poses[first + 1], poseIndex - first);
    }

    private static Quaternion Sample(Quaternion[] poses, float poseIndex)
    {
        int first = Math.Min((int)poseIndex, poses.Length - 1);
        return first + 1 >= poses.Length ? poses[first] : Quaternion.Lerp(poses[first], poses[first + 1], poseIndex - first);
    }
}

/// <summary>Blends the poses of clips, and moves an animated node and those below it.</summary>
internal sealed class ClipBinding(Node root)
{
    private readonly Dictionary<string, AnimatedNode?> _nodes = [];
    private readonly Dictionary<AnimationClip, Tracks> _clips = [];
    private readonly List<AnimatedNode> _animatedNodes = [];
    private int _hierarchyVersion = root.HierarchyVersion;

    /// <summary>Blends a clip's pose at the given time over the poses that were added since <see cref="Apply"/>.</summary>
    /// <param name="mask">The nodes that may be moved; null for all.</param>
    public void Add(AnimationClip clip, float seconds, float weight, HashSet<Node>? mask = null)
    {
        if (weight <= 0)
            return;
        if (_hierarchyVersion != root.HierarchyVersion)
            RemoveMissingNodes();
        var nodes = NodesOf(clip);
        float poseIndex = seconds * clip.PosesPerSecond;
        for (int i = 0; i < nodes.Length; i++)
            if (nodes[i] is { } node && (mask == null || mask.Contains(node.Node)))
                node.Add(clip.Tracks[i], poseIndex, weight);
    }

    public void Apply()
    {
        foreach (var node in _animatedNodes)
        {
            if (!node.Node.IsDestroyed)
                node.Apply();
            node.Clear();
        }
    }

    /// <summary>The node for each track. The array is reused, as each effect attached to a fighter requires a new search.</summary>
    private AnimatedNode?[] NodesOf(AnimationClip clip)
    {
        if (!_clips.TryGetValue(clip, out var tracks))
            _clips[clip] = tracks = new(clip.Tracks.Count);
        if (tracks.HierarchyVersion != _hierarchyVersion)
        {
            tracks.HierarchyVersion = _hierarchyVersion;
            for (int i = 0; i < tracks.Nodes.Length; i++)
                tracks.Nodes[i] = Find(clip.Tracks[i].Node);
        }

        return tracks.Nodes;
    }

    /// <summary>Removes nodes that have left the model. Nodes that were missing are looked up again.</summary>
    private void RemoveMissingNodes()
    {
        _hierarchyVersion = root.HierarchyVersion;
        foreach (var (name, existing) in _nodes)
            if (existing == null || HasLeft(existing))
                _nodes.Remove(name);
        for (int i = _animatedNodes.Count - 1; i >= 0; i--)
            if (HasLeft(_animatedNodes[i]))
                _animatedNodes.RemoveAt(i);
    }

    private bool HasLeft(AnimatedNode animated) => animated.Node.IsDestroyed || !animated.Node.IsBelow(root);

    private AnimatedNode? Find(string name)
    {
        if (_nodes.TryGetValue(name, out var existing))
            return existing;
        var node = name.Length == 0 ? root : root.FindBelow(name);
        var animated = node == null ? null : new AnimatedNode(node);
        if (animated != null)
            _animatedNodes.Add(animated);
        return _nodes[name] = animated;
    }

    private sealed class Tracks(int count)
    {
        public AnimatedNode?[] Nodes { get; } = new AnimatedNode?[count];

        /// <summary>The root's version when the nodes were looked up.</summary>
        public int? HierarchyVersion { get; set; }
    }
}
