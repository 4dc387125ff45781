namespace Orrin.Engine.Animation;

public enum ParameterKind
{
    Bool,
    Int,
    Float,

    /// <summary>A bool that is reset by the transition that it triggers.</summary>
    Trigger,
}

/// <summary>The animation states of a model, their transitions and their clips.</summary>
public sealed class AnimatorController : Asset
{
    public AnimatorController() : base("")
    {
    }

    public List<AnimatorParameter> Parameters { get; set; } = [];

    public List<AnimatorLayer> Layers { get; set; } = [];

    /// <summary>The clips for the states. An animator can replace each for itself.</summary>
    public List<AnimationClip> Clips { get; set; } = [];
}

public sealed class AnimatorParameter
{
    public string Name { get; set; } = "";

    public ParameterKind Kind { get; set; }

    public float Start { get; set; }
}

public sealed class AnimatorLayer
{
    public List<AnimatorState> States { get; set; } = [];

    public List<AnimatorTransition> FromAny { get; set; } = [];

    /// <summary>The nodes that the layer moves, with everything below them. Empty stands for all.</summary>
    public List<string> Nodes { get; set; } = [];
}

/// <summary>The first state of a layer is its default.</summary>
public sealed class AnimatorState
{
    public string Name { get; set; } = "";

    public string Tag { get; set; } = "";

    /// <summary>Name of the clip. A state without one leaves the bones to the layers below.</summary>
    public string Clip { get; set; } = "";

    public float Speed { get; set; } = 1;

    /// <summary>A float parameter that multiplies the speed.</summary>
    public string SpeedParameter { get; set; } = "";

    /// <summary>Class names of <see cref="StateBehaviour"/>s.</summary>
    public List<string> Behaviours { get; set; } = [];

    public List<AnimatorTransition> Transitions { get; set; } = [];
}

public enum ConditionKind
{
    IsTrue,
    IsFalse,
    Greater,
    Less,
    Equal,
    NotEqual,
}

public sealed class AnimatorCondition
{
    private int _hash;

    public string Parameter { get; set; } = "";

    public ConditionKind Kind { get; set; }

    public float Value { get; set; }

    internal int Hash => _hash != 0 ? _hash : _hash = Animator.Hash(Parameter);
}

public sealed class AnimatorTransition
{
    private int _to;

    public string To { get; set; } = "";

    /// <summary>Seconds of the cross-fade.</summary>
    public float Duration { get; set; } = 0.15f;

    /// <summary>Fraction of the clip after which the transition may start; below 0 it may at any time.</summary>
    public float ExitTime { get; set; } = -1;

    /// <summary>All must hold.</summary>
    public List<AnimatorCondition> Conditions { get; set; } = [];

    internal int ToHash => _to != 0 ? _to : _to = Animator.Hash(To);
}
