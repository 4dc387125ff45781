/*
 * Turns key poses into a clip with a track for each bone, further tracks for followers and, in
 * some loops, one for the height of "HeadPoint". Bake first runs the sway without recording until
 * it settles, then records a pose for each frame, and closes the gap at the end of a loop. The
 * tracks must be made after that, since they take their values from the finished poses.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Animation;

namespace Orrin.Packer.Movement;

/// <summary>Bakes key poses into an animation clip for one body.</summary>
public static class ClipBaker
{
    /// <summary>Hair and cloth settle before a clip begins.</summary>
    private const int SettlingFrames = 45;

    /// <summary>
    /// The length that a gust aims for; Bake stretches it to fit the clip. 30 frames hold 30 / 12 =
    /// 2 gusts of 15 frames each.
    /// </summary>
    private const int GustFrames = 12;

    public static AnimationClip Bake(KeyPoses keys, Poser poser)
    {
        var sway = poser.MakeSway();
        // A loop settles over whole cycles, so that recording starts at frame 0 with the gusts in
        // phase: 20 frames give (45 / 20 + 2) * 20 = 80. Other clips hold their first pose for 45
        // frames.
        int settling = keys.Loops ? (SettlingFrames / keys.Frames + 2) * keys.Frames : SettlingFrames;
        // A whole number of gusts, so that a loop closes.
        float gustPhasePerFrame = MathF.Tau * Math.Max(1, keys.Frames / GustFrames) / keys.Frames;
        for (int frame = 0; frame < settling; frame++)
            sway.Advance(poser.Pose(keys, keys.Loops ? frame % keys.Frames : 0), keys.Wind, frame * gustPhasePerFrame);

        var poses = new List<SkeletonPose>();
        // Both ends are recorded, so 30 frames make 31 poses.
        for (int frame = 0; frame <= keys.Frames; frame++)
        {
            var pose = poser.Pose(keys, frame);
            sway.Advance(pose, keys.Wind, (settling + frame) * gustPhasePerFrame);
            poses.Add(pose);
        }

        if (keys.Loops)
            CloseLoop(poses);
        // Smaller bodies take shorter steps, and more of them.
        float timeScale = keys.Speed > 0 ? poser.Scale : 1;
        List<ClipTrack> tracks = [.. MakeTracks(poses), .. MakeFollowers(poses, poser)];
        if (keys.Loops && poser.PlateHeightIn(poses) is { } height)
            tracks.Add(new() { Node = "HeadPoint", Positions = [new(0, height, 0)] });
        // Length and rate change inversely, so that the poses still fill the clip: at scale 0.5,
        // 30 walking frames last 0.5 seconds at 60 poses a second.
        return new() { Length = keys.Seconds * timeScale, Loop = keys.Loops, GroundSpeed = keys.Speed,
            PosesPerSecond = KeyPoses.FramesPerSecond / timeScale, Tracks = tracks };
    }

    /// <summary>Swinging bones end a loop almost as they began it. The difference is spread over the clip.</summary>
    private static void CloseLoop(List<SkeletonPose> poses)
    {
        var (first, last) = (poses[0], poses[^1]);
        for (int bone = 0; bone < first.Rotations.Length; bone++)
        {
            // The rotation that takes the last pose to the first. Pose i gets the share i / (count
            // - 1) of it: half in the middle, all at the end.
            var difference = Quaternion.Normalize(first.Rotations[bone] * Quaternion.Inverse(last.Rotations[bone]));
            for (int i = 1; i < poses.Count; i++)
                poses[i].Rotations[bone] = Quaternion.Normalize(
                    Quaternion.Slerp(Quaternion.Identity, difference, i / (poses.Count - 1f)) * poses[i].Rotations[bone]);
        }
    }

    /// <summary>
    /// The rest offset from the bone turns with the bone; the follower's own Offset is added
    /// unturned.
    /// </summary>
    private static IEnumerable<ClipTrack> MakeFollowers(List<SkeletonPose> poses, Poser poser) =>
        poser.Followers.Select(follower => new ClipTrack
        {
            Node = follower.Node,
            Positions = [.. poses.Select(pose => pose.PositionOf(follower.Bone)
                + Vector3.Transform(follower.Position - poser.Skeleton[follower.Bone], pose.RotationOf(follower.Bone)) + follower.Offset)],
        });

    private static IEnumerable<ClipTrack> MakeTracks(List<SkeletonPose> poses)
    {
        var bones = poses[0].Skeleton.Bones;
        for (int bone = 0; bone < bones.Count; bone++)
        {
            var rotations = poses.Select(pose => pose.LocalRotation(bone)).ToArray();
            // A quaternion and its negative are the same rotation, but blending between opposite
            // signs would go the long way round.
            for (int i = 1; i < rotations.Length; i++)
                if (Quaternion.Dot(rotations[i - 1], rotations[i]) < 0)
                    rotations[i] = -rotations[i];
            // The limit is about 0.16 degrees from the first rotation. Such a bone needs only one
            // key.
            bool isStill = rotations.All(rotation => MathF.Abs(Quaternion.Dot(rotation, rotations[0])) > 0.999999f);
            yield return new()
            {
                Node = bones[bone].Name,
                Rotations = isStill ? [rotations[0]] : rotations,
                Positions = bone == 0 ? [.. poses.Select(pose => pose.Root)]
                    : poses[0].DetachedPositions.ContainsKey(bone) ? [.. poses.Select(pose => pose.DetachedPositions[bone])]
                    : [],
            };
        }
    }
}
