namespace Orrin.Engine.Drawing;

/// <summary>What is drawn instead of the camera's layers: none, only the given ones, its own without these, or its own and these.</summary>
public enum MaskRule
{
    Nothing,
    Only,
    Without,
    Plus,
}

public sealed partial class Camera
{
    public const int AllLayers = -1;

    private readonly List<(object Owner, MaskRule Rule, int Layers)> _overrides = [];
    private readonly HashSet<object> _closeUps = [];

    /// <summary>The layers to draw while nobody overrides them, one bit each.</summary>
    public int BaseMask
    {
        get;
        set
        {
            field = value;
            ComputeMask();
        }
    } = AllLayers;

    /// <summary>The layers that are drawn now: the base mask after all overrides, the oldest first.</summary>
    public int Mask { get; private set; } = AllLayers;

    /// <summary>
    /// Changes the layers until the owner calls <see cref="EndOverride"/>. An owner has one override; a new one
    /// takes its place in the order.
    /// </summary>
    public void Override(object owner, MaskRule rule, int layers = 0)
    {
        int index = _overrides.FindIndex(entry => ReferenceEquals(entry.Owner, owner));
        if (index < 0)
            _overrides.Add((owner, rule, layers));
        else
            _overrides[index] = (owner, rule, layers);
        ComputeMask();
    }

    /// <summary>Removes the owner's override, if there is one.</summary>
    public void EndOverride(object owner)
    {
        _overrides.RemoveAll(entry => ReferenceEquals(entry.Owner, owner));
        ComputeMask();
    }

    /// <summary>Whether characters behind walls may show as silhouettes.</summary>
    internal bool HasSilhouettes => _closeUps.Count == 0;

    /// <summary>
    /// Turns silhouettes off until all owners have ended their close-up. In a close-up, they would show behind every railing.
    /// </summary>
    public void SetCloseUp(object owner, bool isClose)
    {
        if (isClose)
            _closeUps.Add(owner);
        else
            _closeUps.Remove(owner);
    }

    private void ComputeMask()
    {
        int mask = BaseMask;
        foreach (var (_, rule, layers) in _overrides)
            mask = rule switch
            {
                MaskRule.Nothing => 0,
                MaskRule.Only => layers,
                MaskRule.Without => mask & ~layers,
                _ => mask | layers,
            };
        Mask = mask;
    }
}
