using System.Numerics;

namespace Orrin.Engine.Animation;

/// <summary>An animation of named nodes, stored as poses at even intervals. Walks and runs play in place; code moves the model.</summary>
public sealed class AnimationClip : Asset
{
    public AnimationClip() : base("")
    {
    }

    /// <summary>Seconds.</summary>
    public float Length { get; set; }

    public bool Loop { get; set; }

    /// <summary>The speed in metres a second at which the feet of a walk or run don't slide.</summary>
    public float GroundSpeed { get; set; }

    public float PosesPerSecond { get; set; } = 30;

    public List<ClipTrack> Tracks { get; set; } = [];

    /// <summary>In order of time.</summary>
    public List<ClipEvent> Events { get; set; } = [];
}

/// <summary>The poses of one node. An empty list doesn't animate that part of the pose; a single entry applies to the whole clip.</summary>
public sealed class ClipTrack
{
    /// <summary>Name of a node anywhere below the animated one; empty for the animated node itself.</summary>
    public string Node { get; set; } = "";

    public Vector3[] Positions { get; set; } = [];

    public Quaternion[] Rotations { get; set; } = [];

    public Vector3[] Scales { get; set; } = [];
}

/// <summary>Calls a method on the components of the animated node at a time in the clip. The event itself is the argument.</summary>
public sealed class ClipEvent
{
    /// <summary>Seconds from the start of the clip.</summary>
    public float Time { get; set; }

    public string Method { get; set; } = "";

    public int Int { get; set; }

    public float Float { get; set; }

    public string Text { get; set; } = "";

    public Asset? Object { get; set; }
}
