using System.Numerics;

namespace Orrin.Client.Units.Skeletons;

/// <summary>The rotation and position of a joint.</summary>
public sealed class JointPose
{
    public Quaternion rotation = Quaternion.Identity;
    public Vector3 translation;

    public void CopyFrom(JointPose pose) => (rotation, translation) = (pose.rotation, pose.translation);
}

/// <param name="parentIndex">-1 for a root.</param>
public sealed record SkeletonJoint(int parentIndex, Matrix4x4 inverseBindPose);

/// <summary>Joints as plain data, for skinning without nodes.</summary>
public sealed class Skeleton
{
    public List<SkeletonJoint> joints { get; } = [];

    public int numJoints => joints.Count;
}

public sealed class SkeletonPose
{
    public List<JointPose> jointPoses { get; } = [];

    public int numJointPoses => jointPoses.Count;
}

/// <summary>A skeleton with a pose in model space.</summary>
public sealed class SkeletonAnimator(Skeleton skeleton)
{
    public SkeletonPose globalPose { get; } = new();

    /// <summary>The matrix that moves a point of the bind pose with a joint.</summary>
    public Matrix4x4 GetGlobalMatrix(int joint)
    {
        var pose = globalPose.jointPoses[joint];
        return skeleton.joints[joint].inverseBindPose * Matrix4x4.CreateFromQuaternion(pose.rotation) * Matrix4x4.CreateTranslation(
            pose.translation);
    }
}
