using System.Numerics;
using System.Runtime.InteropServices;

namespace Orrin.Engine;

/// <summary>Position, rotation and scale of a node in the world.</summary>
public readonly record struct Placement(Vector3 Position, Quaternion Rotation, Vector3 Scale);

public sealed partial class Node
{
    private Vector3 _position;
    private Quaternion _rotation = Quaternion.Identity;
    private Vector3 _scale = Vector3.One;
    private Matrix4x4 _worldMatrix;
    private bool _matrixValid;

    public Vector3 LocalPosition
    {
        get
        {
            SettleArea();
            return _position;
        }
        set
        {
            World.Steps.BeforeWrite(this);
            _position = value;
            NoteMove();
        }
    }

    /// <summary>A rotation of four zeros means none. Stored data may contain it.</summary>
    public Quaternion LocalRotation
    {
        get => _rotation;
        set
        {
            World.Steps.BeforeWrite(this);
            _rotation = value == default ? Quaternion.Identity : value;
            NoteMove();
        }
    }

    public Vector3 LocalScale
    {
        get => _scale;
        set
        {
            _scale = value;
            NoteMove();
        }
    }

    /// <summary>See <see cref="Angles"/>.</summary>
    public Vector3 LocalEulerAngles
    {
        get => Angles.ToEuler(_rotation);
        set => LocalRotation = Angles.FromEuler(value);
    }

    public Vector3 Position
    {
        get => _parent is null ? LocalPosition : WorldMatrix.Translation;
        set => LocalPosition = _parent?.ToLocalPoint(value) ?? value;
    }

    public Quaternion Rotation
    {
        get => _parent is null ? _rotation : _parent.Rotation * _rotation;
        set => LocalRotation = _parent is null ? value : Quaternion.Inverse(_parent.Rotation) * value;
    }

    public Vector3 EulerAngles
    {
        get => Angles.ToEuler(Rotation);
        set => Rotation = Angles.FromEuler(value);
    }

    /// <summary>The product of the scales of this node and all above it.</summary>
    public Vector3 WorldScale => _parent is null ? _scale : _parent.WorldScale * _scale;

    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);

    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    /// <summary>Converts local points to world points. Points are row vectors.</summary>
    public ref readonly Matrix4x4 WorldMatrix
    {
        get
        {
            SettleArea();
            if (!_matrixValid)
                ComputeMatrix();
            return ref _worldMatrix;
        }
    }

    /// <summary>Converts local points to points of the parent.</summary>
    internal Matrix4x4 LocalMatrix
    {
        get
        {
            SettleArea();
            var matrix = Matrix4x4.CreateFromQuaternion(_rotation);
            if (_scale != Vector3.One)
                matrix = Matrix4x4.CreateScale(_scale) * matrix;
            matrix.Translation = _position;
            return matrix;
        }
    }

    /// <summary>
    /// Changes whenever <see cref="WorldMatrix"/> does, so that results can be kept until then. It is only up to date after the matrix was
    /// read.
    /// </summary>
    public int PoseVersion { get; private set; }

    public Placement WorldPlacement
    {
        get => new(Position, Rotation, WorldScale);
        set
        {
            Position = value.Position;
            Rotation = value.Rotation;
            var above = _parent?.WorldScale ?? Vector3.One;
            LocalScale = new Vector3(Ratio(value.Scale.X, above.X), Ratio(value.Scale.Y, above.Y), Ratio(value.Scale.Z, above.Z));
        }
    }

    public Vector3 ToWorldPoint(Vector3 local) => Vector3.Transform(local, WorldMatrix);

    public Vector3 ToLocalPoint(Vector3 world) =>
        Matrix4x4.Invert(WorldMatrix, out var inverse) ? Vector3.Transform(world, inverse) : Vector3.Zero;

    public void LookAt(Vector3 target) => Rotation = Angles.LookAlong(target - Position);

    /// <summary>Gives the node the position, rotation and scale of its parent.</summary>
    public void ResetLocal()
    {
        LocalPosition = Vector3.Zero;
        LocalRotation = Quaternion.Identity;
        LocalScale = Vector3.One;
    }

    /// <summary>The index in the list of nodes that the last fixed step has moved, or -1.</summary>
    internal int StepMove { get; set; } = -1;

    /// <summary>Sets a pose for <see cref="StepBlend"/>, which isn't told of this change.</summary>
    internal void ShowPose(Vector3 position, Quaternion rotation)
    {
        _position = position;
        _rotation = rotation;
        NoteMove();
    }

    private static float Ratio(float wanted, float above) => above == 0 ? 0 : wanted / above;

    private void ComputeMatrix()
    {
        _worldMatrix = LocalMatrix;
        if (_parent is not null)
            _worldMatrix *= _parent.WorldMatrix;
        _matrixValid = true;
        PoseVersion++;
    }

    private void NoteMove()
    {
        World.MoveCount++;
        InvalidateMatrix();
        if (IsPainted)
            RedrawWindow();
    }

    private void InvalidateMatrix()
    {
        if (!_matrixValid)
            return;
        _matrixValid = false;
        foreach (var child in CollectionsMarshal.AsSpan(_children))
            child.InvalidateMatrix();
    }
}
