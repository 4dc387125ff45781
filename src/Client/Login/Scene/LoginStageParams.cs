using System.Numerics;

namespace Orrin.Client.Login;

/// <summary>The positions of the roles in the login scene, and how the camera shakes for them.</summary>
public sealed class LoginStageParams : Component
{
    /// <summary>By career, the first at 0.</summary>
    public LoginStageParam[] InfoParams { get; set; } = [];

    public int numberOfShakes { get; set; } = 2;

    public Vector3 shakeAmount { get; set; } = Vector3.One;

    public Vector3 rotationAmount { get; set; } = Vector3.One;

    public float distance { get; set; } = 0.1f;

    public float speed { get; set; } = 50;

    public float decay { get; set; } = 0.2f;

    public float guiShakeModifier { get; set; } = 1;

    public bool multiplyByTimeScale { get; set; } = true;
}

/// <summary>The positions of a career's role and of its camera. Rotations are Euler angles in degrees.</summary>
public sealed class LoginStageParam
{
    /// <summary>Relative to the stage.</summary>
    public Vector3 ModelPosition { get; set; }

    /// <inheritdoc cref="ModelPosition"/>
    public Vector3 ModelRotation { get; set; }

    public Vector3 CameraPosition { get; set; }

    public Vector3 CameraRoation { get; set; }
}
