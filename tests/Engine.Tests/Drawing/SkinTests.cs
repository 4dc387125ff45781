/*
 * Tests that a skinned mesh follows its bones through changes of the hierarchy. The pose is frozen
 * after each change and compared with the bones' world positions.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Tests.Drawing;

public class SkinTests : EngineFixture
{
    /// <summary>
    /// Each vertex is at the position of its bone. The third bone's parent isn't a bone, and the fourth one comes before its parent.
    /// </summary>
    [Fact]
    public void TheMeshFollowsItsBones()
    {
        var model = new Node("model");
        var hip = new Node("hip", model) { LocalPosition = new(1, 0, 0), LocalScale = new(2) };
        var arm = new Node("arm", hip) { LocalPosition = new(0, 1, 0) };
        var sword = new Node("sword", new Node("grip", arm) { LocalPosition = new(0, 0, 1) }) { EulerAngles = new(0, 90, 0),
            LocalPosition = new(1, 0, 0) };
        var neck = new Node("neck", hip) { LocalPosition = new(0, 2, 0) };
        var head = new Node("head", neck) { LocalPosition = new(0, 1, 0) };
        // The head precedes its parent, the neck, and the sword hangs on a grip that isn't listed.
        Node[] bones = [hip, arm, sword, head, neck];
        // Vertex n is at the origin and bound to bone n alone with an identity bind pose, so it
        // lands on that bone. The head's starts at (1, 6, 0), as the hip doubles the offsets 2 and
        // 1.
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
        // The arm keeps its local values and jumps; it now also precedes its parent.
        arm.SetParent(neck, keepWorldPlacement: false);
        AssertFollows();
        model.Position = new(5, 6, 7);
        AssertFollows();

        void AssertFollows()
        {
            // The frozen positions are relative to the model.
            var positions = renderer.FreezePose().Positions;
            Assert.All(bones, (bone, i) => Assert.True(Vector3.Distance(bone.Position, model.ToWorldPoint(positions[i])) < 0.001f,
                $"{bone.Name} {bone.Position} {positions[i]}"));
        }
    }
}
