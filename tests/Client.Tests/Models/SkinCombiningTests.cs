/*
 * Checks how CharacterCombineCustom joins the separate skin meshes of a model into one. A test
 * builds a model with CreateModel, may swap parts with ChangeSkinMesh, calls Combine and reads the
 * result from CombineSmr. Combine has finished when it returns, unless a CharacterCombineControl
 * exists, which spreads the models over frames. LoadMat and that control are shared between tests,
 * so Dispose resets both.
 */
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

    /// <summary>
    /// Answers a request for materials at once with one missing material, so that Combine has no
    /// loading to wait for.
    /// </summary>
    public SkinCombiningTests() => CharacterCombineCustom.LoadMat = (_, callback) => callback([null]);

    public void Dispose()
    {
        CharacterCombineCustom.LoadMat = null;
        Instance.Clean<CharacterCombineControl>();
    }

    [Fact]
    public void ACombinedMeshKeepsTheTrianglesAndBonesOfItsParts()
    {
        var model = CreateModel();
        model.ChangeSkinMesh(CreateSet("head", "Neck", "Spine"), RehandlePart.Head);
        model.ChangeSkinMesh(CreateSet("wuqi", "Hand"), RehandlePart.Weapon);
        model.Combine(RoleTypeForCombine.Other, null);

        var combined = model.CombineSmr!;
        // Each part brings the corners 0, 1, 2, which are shifted by the number of vertices before
        // them: 3 for the body and 6 for the weapon. Bones are merged, so Spine, used by head and
        // body, appears once.
        Assert.Equal([0, 1, 2, 3, 4, 5, 6, 7, 8], combined.Mesh!.Triangles);
        Assert.Equal(["Neck", "Spine", "Hand"], combined.Bones.Select(bone => bone!.Name));
        // The new head, the original body and the new weapon: each vertex still follows the last bone of its part.
        Assert.Equal(["Spine", "Spine", "Hand"],
            new[] { 0, 3, 6 }.Select(vertex => combined.Bones[combined.Mesh.BoneWeights![vertex].Bone0]!.Name));
        Assert.All(model.OriSmrs, part => Assert.False(part.Enabled));
    }

    /// <summary>Sets and materials may be missing.</summary>
    [Fact]
    public void TheModelIsShownWithoutItsSets()
    {
        var model = CreateModel();
        model.ChangeSkinMesh(null, RehandlePart.Head);
        model.ChangeSkinMesh(null, RehandlePart.Weapon);
        int finished = 0;
        model.Combine(RoleTypeForCombine.MainRole, () => finished++);
        Assert.Equal((1, 6), (finished, model.CombineSmr!.Mesh!.Positions.Length)); // own head and body, no weapon

        model.DeleteCombine(real: true);
        Assert.True(model.CombineSmr == null);
        Assert.All(model.OriSmrs, part => Assert.True(part.Enabled));
    }

    /// <summary>
    /// Each case breaks one rule: a set has a part, corners stay below the 3 vertices, weights
    /// refer to bones of the set, each vertex has a normal, and the model has the bone. The intact
    /// set would bring Neck, so a lone Spine proves that the original body was used, and 9 vertices
    /// that all three parts are there.
    /// </summary>
    [Theory]
    [InlineData("empty")]
    [InlineData("corner")]
    [InlineData("weight")]
    [InlineData("short")]
    [InlineData("foreign")]
    public void ADamagedSetIsReplacedByTheOriginalPart(string damage)
    {
        var set = CreateSet("body", damage == "foreign" ? "Tail" : "Neck");
        var info = set.infos[0];
        switch (damage)
        {
            case "empty": set.infos.Clear(); break;
            case "corner": info.tris[2] = 3; break;
            case "weight": info.weights[0].boneIndex1 = 1; break;
            case "short": info.norms = []; break;
        }

        var model = CreateModel();
        model.ChangeSkinMesh(set, RehandlePart.Body);
        model.Combine(RoleTypeForCombine.Other, null);
        Assert.Equal(("Spine", 9), (Assert.Single(model.CombineSmr!.Bones)!.Name, model.CombineSmr.Mesh!.Positions.Length));
    }

    [Fact]
    public void ModelsAreCombinedOnePerFrame()
    {
        new Node("control").AddComponent<CharacterCombineControl>();
        CharacterCombineCustom[] crowd = [CreateModel(), CreateModel(), CreateModel()];
        foreach (var model in crowd)
            model.Combine(RoleTypeForCombine.Other, null);
        crowd[0].Combine(RoleTypeForCombine.Other, null);
        crowd[1].Node.Destroy();
        _world.Step(0.02);
        // The second request moves the first model behind the third, and the destroyed one takes
        // up no frame. So the queue 0, 1, 2 becomes 2, 0: the third model is ready after one step
        // and the first after two.
        Assert.Equal([false, true], new[] { crowd[0], crowd[2] }.Select(model => model.CombineSmr != null));
        _world.Step(0.02);
        Assert.True(crowd[0].CombineSmr != null);
    }

    private static CharacterCombineCustom CreateModel()
    {
        var model = new Node("body").AddComponent<CharacterCombineCustom>();
        foreach (string name in new[] { "Spine", "Neck", "Hand" })
        {
            // Both lists run in parallel: the name at an index belongs to the bone at the same
            // index. Sets refer to their bones by name only.
            model.boneNames.Add(name);
            model.bones.Add(new Node(name, model.Node));
        }

        foreach (string part in new[] { "head", "body", "wuqi" })
        {
            var renderer = new Node(part, model.Node).AddComponent<SkinnedMeshRenderer>();
            (renderer.Mesh, renderer.Bones) = (SkinPart.ToMesh(CreateSet(part, "Spine").infos[0]), [model.bones[0]]);
        }

        return model;
    }

    /// <summary>A set with one triangle, which follows the last bone.</summary>
    private static SkinMeshInfoSet CreateSet(string part, params string[] bones) => new()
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
