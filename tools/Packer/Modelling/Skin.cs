using System.Linq;
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Packer.Modelling;

/// <summary>Tells which bones move a point, by index and share. Shares need not add up to one.</summary>
public delegate IEnumerable<(int Bone, float Share)> Skin(Vector3 point);

/// <summary>The usual ways of tying a surface to bones.</summary>
public static class Skins
{
    public static Skin To(Skeleton skeleton, string bone)
    {
        int index = skeleton.IndexOf(bone);
        return _ => [(index, 1)];
    }

    /// <summary>One bone hands over to the next around each joint, within a distance.</summary>
    public static Skin Along(Skeleton skeleton, float softness, params string[] bones)
    {
        int[] indices = [.. bones.Select(skeleton.IndexOf)];
        Vector3[] joints = [.. bones.Select(bone => skeleton[bone])];
        return point =>
        {
            var shares = new (int, float)[indices.Length];
            float rest = 1;
            for (int i = indices.Length - 1; i > 0; i--)
            {
                var before = Vector3.Normalize(joints[i] - joints[i - 1]);
                var after = i + 1 < joints.Length ? Vector3.Normalize(joints[i + 1] - joints[i]) : before;
                float beyond = Vector3.Dot(point - joints[i], Vector3.Normalize(before + after));
                float share = rest * Curves.Smooth(-softness, softness, beyond);
                shares[i] = (indices[i], share);
                rest -= share;
            }

            shares[0] = (indices[0], rest);
            return shares;
        };
    }

    /// <summary>Passes from one skin to another by a share that depends on the point.</summary>
    public static Skin Mix(Skin first, Skin second, Func<Vector3, float> share) => point =>
    {
        float part = Math.Clamp(share(point), 0, 1);
        return first(point)
            .Select(entry => (entry.Bone, entry.Share * (1 - part)))
            .Concat(second(point).Select(entry => (entry.Bone, entry.Share * part)));
    };

    /// <summary>The four strongest bones, adding up to one.</summary>
    internal static BoneWeight Weigh(this Skin skin, Vector3 point)
    {
        var shares = skin(point).GroupBy(entry => entry.Bone).Select(group => (Bone: group.Key, Share: group.Sum(entry => entry.Share)))
            .OrderByDescending(entry => entry.Share).Where(entry => entry.Share > 0.01f).Take(4).ToArray();
        float sum = shares.Sum(entry => entry.Share);
        var (a, b, c, d) = (At(0), At(1), At(2), At(3));
        return new(a.Bone, b.Bone, c.Bone, d.Bone, a.Share, b.Share, c.Share, d.Share);

        (int Bone, float Share) At(int i) => i < shares.Length ? (shares[i].Bone, shares[i].Share / sum) : (0, 0);
    }
}
