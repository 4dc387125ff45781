using System.Numerics;
using Orrin.Client.Combat;

namespace Orrin.Client.Presentation;

/// <summary>What one step of a skill shows or does.</summary>
public enum EffectT
{
    Min = 0,
    PointEffect = 1,
    CylinderHit = 2,
    RectangularHit = 3,
    TeleportLocation = 4,
    IgnoreCollision = 5,
    CameraShake = 6,
    SkillDisplacement = 7,
    ZoomCamera = 8,
    PlaySound = 9,
    SkillBlink = 10,
    ShootBullet = 11,
    RotateCamera = 12,
}

/// <summary>One step of a skill's sequence of effects.</summary>
public sealed class EffectVo
{
    public EffectT type;
    public float playTime;

    /// <summary>For an effect at a point, its name.</summary>
    public string id = "";
    public SkillRangeInfo? skillRange;

    /// <summary>Their meaning depends on the type. An effect at a point has its end time in the second and its scale in the third.</summary>
    public float value1, value2, value3, value4, value5, value6;
    public Color color;

    // The camera's shake.
    public int numberOfShakes;
    public Vector3 shakeAmount;
    public Vector3 rotationAmount;
    public bool shakeUI;
}
