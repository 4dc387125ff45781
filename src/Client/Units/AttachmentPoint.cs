using System.Numerics;
using Orrin.Framework;

namespace Orrin.Client.Units;

/// <summary>A point of a model to which other nodes are attached.</summary>
public sealed class AttachmentPoint : Component
{
    public enum Slot
    {
        None = 0,
        SelfBody = 1,
        Head = 2,
        LeftHand = 3,
        RightHand = 4,
        Shoulders = 5,
        LeftFoot = 6,
        RightFoot = 7,
        FBX = 8,
        Weapon = 9,
        FBXBody = 10,
        DummyPoint = 11,
        LeftShoulders = 12,
        RightShoulders = 13,
    }

    public Slot slot { get; set; }

    /// <summary>The node that was attached last.</summary>
    [NotStored]
    public Node? mChild { get; set; }

    public bool Attach(Node? go)
    {
        if (!AttachNode(go, nameof(Attach)))
            return false;
        mChild = go;
        return true;
    }

    public bool AttachEffect(Node? go) => AttachNode(go, nameof(AttachEffect));

    private bool AttachNode(Node? go, string operation)
    {
        if (go == null)
        {
            LogSystem.LogWarning($"[{operation}]::go is null");
            return false;
        }

        go.SetParent(Node, keepWorldPlacement: false);
        go.LocalPosition = Vector3.Zero;
        go.LocalRotation = Quaternion.Identity;
        go.LocalScale = Vector3.One;
        return true;
    }
}
