using System.Numerics;

namespace Orrin.Client.Units;

/// <summary>How a body goes to a point, and how it turns.</summary>
public partial class DynamicUnit
{
    /// <summary>Tells the owner to play the walk, or to end it. Called in every step of a move.</summary>
    public Action<bool>? moveListener;

    /// <summary>A straight move is on.</summary>
    public bool moving;

    /// <summary>Of the move that is on.</summary>
    public float speed;

    public Vector3 target;

    /// <summary>The direction of the move on the ground.</summary>
    public Vector3 normalStep;

    /// <summary>How much of the way to its new direction it turns in a step.</summary>
    public float lerpRotation = 0.1f;

    /// <summary>Turns to where it goes.</summary>
    public bool bExecuteRot = true;

    public bool startMove => moving;

    public bool endMove => !moving;

    /// <summary>Goes straight to a point.</summary>
    /// <param name="bPlayMove">Shows the walk.</param>
    /// <param name="bRot">Turns to where it goes.</param>
    public void Move(Vector3 target, float speed, bool bPlayMove, bool bRot) => Unbuilt.Here();

    /// <summary>Ends a move and a path.</summary>
    public void Stop() => Unbuilt.Here();

    /// <summary>Is pushed or led to a point by the server or a blow, as far as nothing stands in the way.</summary>
    public void MoveToPos(Vector3 pos, float tSpeed) => Unbuilt.Here();

    /// <summary>Dodges forward or, with a distance below 0, back.</summary>
    public void MoveToPos(float dist, float tSpeed, bool dodge) => Unbuilt.Here();

    /// <summary>Stops, and goes on to a point half a second later.</summary>
    public void MoveToPosByPos(Vector3 pos) => Unbuilt.Here();

    /// <summary>Stands at a place where the server has put it.</summary>
    /// <param name="orient">In radians.</param>
    public void OnLocation(Vector3 target, float orient) => Unbuilt.Here();

    /// <summary>Leans with the slope. At once: stands upright again, as after a ride.</summary>
    public void UpdateRotationX(bool immediately) => Unbuilt.Here();

    /// <summary>Moves the body. In every fixed step.</summary>
    public void MoveEngine()
    {
        Unbuilt.Here();
        if (ins == null)
            return;
        ins.Position = position;
        ins.Rotation = rotation;
    }
}
