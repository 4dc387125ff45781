using System.Linq;
using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Models;

public sealed class SkinCombiningTests : IDisposable
{
    private readonly World _world = new();

    public SkinCombiningTests() => CharacterCombineCustom.LoadMat = (_, answer) => answer([null]);

    public void Dispose()
    {
        CharacterCombineCustom.LoadMat = null;
        Instance.Clean<CharacterCombineControl>();
    }

    [Fact]
    public void MergedSkinKeepsTrianglesAndBonesOfItsParts()
    {
        var body = MakeBody();
        body.ChangeSkinMesh(SetOf("head", "Neck", "Spine"), RehandlePart.Head);
        body.ChangeSkinMesh(SetOf("wuqi", "Hand"), RehandlePart.Weapon);
        body.Combine(RoleTypeForCombine.Other, null);

        var merged = body.CombineSmr!;
        Assert.Equal([0, 1, 2, 3, 4, 5, 6, 7, 8], merged.Mesh!.Triangles);
        Assert.Equal(["Neck", "Spine", "Hand"], merged.Bones.Select(bone => bone!.Name));
        // The new head, the model's own body, the new weapon: each corner still follows the last bone of its part.
        Assert.Equal(["Spine", "Spine", "Hand"],
            new[] { 0, 3, 6 }.Select(corner => merged.Bones[merged.Mesh.BoneWeights![corner].Bone0]!.Name));
        Assert.All(body.OriSmrs, part => Assert.False(part.Enabled));
    }

    /// <summary>Sets and materials may be missing: what is there shows, and nobody is invisible.</summary>
    [Fact]
    public void BodyShowsWithoutItsSets()
    {
        var body = MakeBody();
        body.ChangeSkinMesh(null, RehandlePart.Head);
        body.ChangeSkinMesh(null, RehandlePart.Weapon);
        int finished = 0;
        body.Combine(RoleTypeForCombine.MainRole, () => finished++);
        Assert.Equal((1, 6), (finished, body.CombineSmr!.Mesh!.Positions.Length)); // own head and body, no weapon

        body.DeleteCombine(real: true);
        Assert.True(body.CombineSmr == null);
        Assert.All(body.OriSmrs, part => Assert.True(part.Enabled));
    }

    [Theory]
    [InlineData("empty")]
    [InlineData("corner")]
    [InlineData("weight")]
    [InlineData("short")]
    [InlineData("foreign")]
    public void DamagedSetLeavesTheOwnPartOn(string damage)
    {
        var set = SetOf("body", damage == "foreign" ? "Tail" : "Neck");
        var info = set.infos[0];
        switch (damage)
        {
            case "empty": set.infos.Clear(); break;
            case "corner": info.tris[2] = 3; break;
            case "weight": info.weights[0].boneIndex1 = 1; break;
            case "short": info.norms = []; break;
        }

        var body = MakeBody();
        body.ChangeSkinMesh(set, RehandlePart.Body);
        body.Combine(RoleTypeForCombine.Other, null);
        Assert.Equal(("Spine", 9), (Assert.Single(body.CombineSmr!.Bones)!.Name, body.CombineSmr.Mesh!.Positions.Length));
    }

    [Fact]
    public void CrowdIsMergedOneByOne()
    {
        new Node("control").AddComponent<CharacterCombineControl>();
        CharacterCombineCustom[] crowd = [MakeBody(), MakeBody(), MakeBody()];
        foreach (var body in crowd)
            body.Combine(RoleTypeForCombine.Other, null);
        crowd[0].Combine(RoleTypeForCombine.Other, null);
        crowd[1].Node.Destroy();
        _world.Step(0.02);
        Assert.Equal([false, true], new[] { crowd[0], crowd[2] }.Select(body => body.CombineSmr != null));
        _world.Step(0.02);
        Assert.True(crowd[0].CombineSmr != null);
    }

    private static CharacterCombineCustom MakeBody()
    {
        var body = new Node("body").AddComponent<CharacterCombineCustom>();
        foreach (string name in new[] { "Spine", "Neck", "Hand" })
        {
            body.boneNames.Add(name);
            body.bones.Add(new Node(name, body.Node));
        }

        foreach (string part in new[] { "head", "body", "wuqi" })
        {
            var renderer = new Node(part, body.Node).AddComponent<SkinnedMeshRenderer>();
            (renderer.Mesh, renderer.Bones) = (SkinPart.ToMesh(SetOf(part, "Spine").infos[0]), [body.bones[0]]);
        }

        return body;
    }

    /// <summary>A triangle on the last of its bones.</summary>
    private static SkinMeshInfoSet SetOf(string part, params string[] bones) => new()
    {
        infos =
        [
            new()
            {
                meshRendererName = part, bones = bones, bindPoses = [.. bones.Select(_ => Matrix4x4.Identity)], tris = [0, 1, 2],
                verts = new Vector3[3], norms = new Vector3[3], uvs = new Vector2[3],
                weights = [.. Enumerable.Repeat(new MineBoneWeightData { boneIndex0 = bones.Length - 1, weight0 = 1 }, 3)],
            },
        ],
    };
}
