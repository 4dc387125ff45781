using System.Linq;
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Packer.Modelling;

/// <summary>The bones that move a point, by index and weight. Weights needn't add up to one.</summary>
public delegate IEnumerable<(int Bone, float Weight)> Skin(Vector3 point);

/// <summary>Common ways of skinning a surface.</summary>
public static class Skins
{
    public static Skin To(Skeleton skeleton, string bone)
    {
        int index = skeleton.IndexOf(bone);
        return _ => [(index, 1)];
    }

    /// <summary>A chain of bones. Around each joint, the weight passes from one bone to the next within a distance.</summary>
    public static Skin Along(Skeleton skeleton, float softness, params string[] bones)
    {
        int[] indices = [.. bones.Select(skeleton.IndexOf)];
        Vector3[] joints = [.. bones.Select(bone => skeleton[bone])];
        return point =>
        {
            var weights = new (int, float)[indices.Length];
            float remaining = 1;
            for (int i = indices.Length - 1; i > 0; i--)
            {
                var before = Vector3.Normalize(joints[i] - joints[i - 1]);
                var after = i + 1 < joints.Length ? Vector3.Normalize(joints[i + 1] - joints[i]) : before;
                float beyond = Vector3.Dot(point - joints[i], Vector3.Normalize(before + after));
                float weight = remaining * Curves.Smooth(-softness, softness, beyond);
                weights[i] = (indices[i], weight);
                remaining -= weight;
            }

            weights[0] = (indices[0], remaining);
            return weights;
        };
    }

    /// <summary>Blends two skins. The weight of the second depends on the point.</summary>
    public static Skin Mix(Skin first, Skin second, Func<Vector3, float> weight) => point =>
    {
        float t = Math.Clamp(weight(point), 0, 1);
        return first(point)
            .Select(entry => (entry.Bone, entry.Weight * (1 - t)))
            .Concat(second(point).Select(entry => (entry.Bone, entry.Weight * t)));
    };

    /// <summary>Up to four bones: those with the highest weights, which then add up to one.</summary>
    internal static BoneWeight WeightsAt(this Skin skin, Vector3 point)
    {
        var weights = skin(point).GroupBy(entry => entry.Bone).Select(group => (Bone: group.Key, Weight: group.Sum(entry => entry.Weight)))
            .OrderByDescending(entry => entry.Weight).Where(entry => entry.Weight > 0.01f).Take(4).ToArray();
        float sum = weights.Sum(entry => entry.Weight);
        var (a, b, c, d) = (At(0), At(1), At(2), At(3));
        return new(a.Bone, b.Bone, c.Bone, d.Bone, a.Weight, b.Weight, c.Weight, d.Weight);

        (int Bone, float Weight) At(int i) => i < weights.Length ? (weights[i].Bone, weights[i].Weight / sum) : (0, 0);
    }
}
