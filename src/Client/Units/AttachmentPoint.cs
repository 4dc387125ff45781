/*
 * Hangs nodes on a named place of a model, so that they move with it. Attach and AttachEffect
 * share AttachNode, which logs a warning and returns false for a null node.
 */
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

    /// <summary>The last node from <see cref="Attach"/>; null after it was taken off.</summary>
    [NotStored]
    public Node? mChild { get; set; }

    public bool Attach(Node? node)
    {
        if (!AttachNode(node, nameof(Attach)))
            return false;
        // Reached only on success, so a failed call keeps the previous child on record. That child
        // isn't detached here.
        mChild = node;
        return true;
    }

    /// <summary>
    /// Leaves mChild alone, so an effect doesn't displace the record of an attached node.
    /// </summary>
    public bool AttachEffect(Node? node) => AttachNode(node, nameof(AttachEffect));

    private bool AttachNode(Node? node, string operation)
    {
        if (node == null)
        {
            LogSystem.LogWarning($"[{operation}]: the node is null");
            return false;
        }

        // The node's own placement is discarded: it takes over the position, rotation and scale of
        // this point.
        node.SetParent(Node, keepWorldPlacement: false);
        node.LocalPosition = Vector3.Zero;
        node.LocalRotation = Quaternion.Identity;
        node.LocalScale = Vector3.One;
        return true;
    }
}
