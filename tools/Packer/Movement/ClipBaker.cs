using System.Linq;
using System.Numerics;
using Orrin.Engine.Animation;

namespace Orrin.Packer.Movement;

/// <summary>Turns key poses into a clip for one body.</summary>
public static class ClipBaker
{
    /// <summary>Hair and cloth settle before a clip begins.</summary>
    private const int SettlingFrames = 45;

    private const int FramesOfGust = 12;

    public static AnimationClip Bake(KeyPoses keys, Poser poser)
    {
        var sway = poser.MakeSway();
        int settling = keys.Loops ? (SettlingFrames / keys.Frames + 2) * keys.Frames : SettlingFrames;
        // A whole number of gusts, so that a loop closes.
        float gust = MathF.Tau * Math.Max(1, keys.Frames / FramesOfGust) / keys.Frames;
        for (int frame = 0; frame < settling; frame++)
            sway.Follow(poser.Pose(keys, keys.Loops ? frame % keys.Frames : 0), keys.Wind, frame * gust);

        var poses = new List<SkeletonPose>();
        for (int frame = 0; frame <= keys.Frames; frame++)
        {
            var pose = poser.Pose(keys, frame);
            sway.Follow(pose, keys.Wind, (settling + frame) * gust);
            poses.Add(pose);
        }

        if (keys.Loops)
            CloseLoop(poses);
        // Smaller ones take shorter steps, and more of them.
        float pace = keys.Speed > 0 ? poser.Scale : 1;
        List<ClipTrack> tracks = [.. MakeTracks(poses), .. MakeFollowers(poses, poser)];
        if (keys.Loops && poser.PlateHeightIn(poses) is { } height)
            tracks.Add(new() { Node = "HeadPoint", Positions = [new(0, height, 0)] });
        return new() { Length = keys.Seconds * pace, Loop = keys.Loops, GroundSpeed = keys.Speed,
            PosesPerSecond = KeyPoses.FramesPerSecond / pace, Tracks = tracks };
    }

    /// <summary>What sways comes round nearly, not exactly, to where it began: the rest is spread over the clip.</summary>
    private static void CloseLoop(List<SkeletonPose> poses)
    {
        var (first, last) = (poses[0], poses[^1]);
        for (int bone = 0; bone < first.Turns.Length; bone++)
        {
            var missing = Quaternion.Normalize(first.Turns[bone] * Quaternion.Inverse(last.Turns[bone]));
            for (int i = 1; i < poses.Count; i++)
                poses[i].Turns[bone] = Quaternion.Normalize(
                    Quaternion.Slerp(Quaternion.Identity, missing, i / (poses.Count - 1f)) * poses[i].Turns[bone]);
        }
    }

    private static IEnumerable<ClipTrack> MakeFollowers(List<SkeletonPose> poses, Poser poser) =>
        poser.Followers.Select(follower => new ClipTrack
        {
            Node = follower.Node,
            Positions = [.. poses.Select(pose => pose.PlaceOf(follower.Bone)
                + Vector3.Transform(follower.Place - poser.Skeleton[follower.Bone], pose.TurnOf(follower.Bone)) + follower.Offset)],
        });

    private static IEnumerable<ClipTrack> MakeTracks(List<SkeletonPose> poses)
    {
        var bones = poses[0].Skeleton.Bones;
        for (int bone = 0; bone < bones.Count; bone++)
        {
            var turns = poses.Select(pose => pose.LocalTurn(bone)).ToArray();
            for (int i = 1; i < turns.Length; i++)
                if (Quaternion.Dot(turns[i - 1], turns[i]) < 0)
                    turns[i] = -turns[i];
            bool rests = turns.All(turn => MathF.Abs(Quaternion.Dot(turn, turns[0])) > 0.999999f);
            yield return new()
            {
                Node = bones[bone].Name,
                Rotations = rests ? [turns[0]] : turns,
                Positions = bone == 0 ? [.. poses.Select(pose => pose.Root)]
                    : poses[0].Moved.ContainsKey(bone) ? [.. poses.Select(pose => pose.Moved[bone])]
                    : [],
            };
        }
    }
}
