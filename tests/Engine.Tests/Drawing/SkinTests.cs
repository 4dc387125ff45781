using System.Linq;
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Tests.Drawing;

public class SkinTests : EngineFixture
{
    /// <summary>
    /// Each vertex lies at its bone. The third one hangs on a node that is no bone, and the fourth comes before the one above it.
    /// </summary>
    [Fact]
    public void TheMeshFollowsItsBonesWhateverMovesThem()
    {
        var model = new Node("model");
        var hip = new Node("hip", model) { LocalPosition = new(1, 0, 0), LocalScale = new(2) };
        var arm = new Node("arm", hip) { LocalPosition = new(0, 1, 0) };
        var sword = new Node("sword", new Node("grip", arm) { LocalPosition = new(0, 0, 1) }) { EulerAngles = new(0, 90, 0),
            LocalPosition = new(1, 0, 0) };
        var neck = new Node("neck", hip) { LocalPosition = new(0, 2, 0) };
        var head = new Node("head", neck) { LocalPosition = new(0, 1, 0) };
        Node[] bones = [hip, arm, sword, head, neck];
        var renderer = model.AddComponent<SkinnedMeshRenderer>();
        (renderer.Bones, renderer.Mesh) = (bones, new Mesh
        {
            Positions = new Vector3[5],
            BoneWeights = [.. Enumerable.Range(0, 5).Select(static bone => new BoneWeight(bone, 0, 0, 0, 1, 0, 0, 0))],
            BindPoses = [.. Enumerable.Repeat(Matrix4x4.Identity, 5)],
        });
        AssertFollows();

        (hip.LocalRotation, arm.LocalPosition) = (Quaternion.CreateFromYawPitchRoll(1, 2, 3), new(3, 2, 1));
        AssertFollows();
        arm.SetParent(neck, keepWorldPlacement: false);
        AssertFollows();
        model.Position = new(5, 6, 7);
        AssertFollows();

        void AssertFollows()
        {
            var places = renderer.FreezePose().Positions;
            Assert.All(bones, (bone, i) => Assert.True(Vector3.Distance(bone.Position, model.ToWorldPoint(places[i])) < 0.001f,
                $"{bone.Name} {bone.Position} {places[i]}"));
        }
    }
}
