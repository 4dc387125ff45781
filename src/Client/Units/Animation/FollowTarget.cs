using Orrin.Framework;

namespace Orrin.Client.Units;

/// <summary>Keeps an effect at the position of a node, and destroys it with that node.</summary>
public sealed class FollowTarget : Component
{
    [NotStored]
    public Node? mTarget { get; set; }

    protected override void OnFrame()
    {
        if (mTarget == null)
            DestroyUtils.GameDestory(Node, cacheObject: false, poolName: "");
        else
            Node.Position = mTarget.Position;
    }
}
