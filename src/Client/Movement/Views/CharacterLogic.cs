/*
 * Saves the node's local pose on creation and restores it for each new character, so creation must
 * precede SetCharacter; after that, each frame of a drag orbits the node around the character.
 */
using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Engine.Picking;

namespace Orrin.Client.Movement.Views;

/// <summary>Turns a camera around a character while the mouse drags that. The further the drag, the faster the turn.</summary>
public sealed class CharacterLogic : Component
{
    private const int LeftButton = 0;
    private const float PickDistance = 100;

    private Node? _character;
    private Vector3 _initPos;
    private Quaternion _initRotate;
    private float? _dragStartX;

    public void SetCharacter(Node mChar)
    {
        _character = mChar;
        mChar.EulerAngles = new(0, 180, 0);
        (Node.LocalPosition, Node.LocalRotation) = (_initPos, _initRotate);
    }

    protected override void OnCreated() => (_initPos, _initRotate) = (Node.LocalPosition, Node.LocalRotation);

    protected override void OnFrame()
    {
        var input = World.Input;
        if (_character == null || Node.GetComponent<Camera>() is not { } camera)
            return;
        // A press that misses the player layer stores null, so holding the button then turns
        // nothing.
        if (input.WasButtonPressed(LeftButton))
            _dragStartX = World.Pick(camera.ScreenToRay(input.PointerPosition), GameLayer.Mask_Player, PickDistance) is null ? null
                : input.PointerPosition.X;
        if (_dragStartX is not { } start || !input.IsButtonHeld(LeftButton))
            return;
        // The distance from the start is a speed, so a resting mouse keeps turning: 100 to the
        // right gives 2 degrees in a frame of 0.02 seconds.
        var turn = Angles.FromEuler(new(0, (input.PointerPosition.X - start) * (float)World.Clock.FrameTime, 0));
        Node.Position = _character.Position + Vector3.Transform(Node.Position - _character.Position, turn);
        // The same turn as for the position keeps the character in place in the picture.
        Node.Rotation = turn * Node.Rotation;
    }
}
