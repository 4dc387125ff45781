using System.Linq;
using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Storage;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Importers;

/// <summary>A model as a mesh on bones, with a name for its files.</summary>
internal sealed class SkinnedModel
{
    private readonly BuiltModel _built;
    private readonly Skeleton _skeleton;
    private readonly int[] _bones;
    private readonly float _shift;

    /// <param name="shift">Added to u, which tells the parts of merged bodies apart.</param>
    public SkinnedModel(string name, Skeleton skeleton, BuiltModel built, float shift = 0)
    {
        (Name, _skeleton, _built, _shift) = (name, skeleton, built, shift);
        _bones = [.. built.Weights
            .SelectMany(weight => new[] { weight.Bone0, weight.Bone1, weight.Bone2, weight.Bone3 }).Distinct().Order()];
    }

    /// <summary>
    /// Merges all parts of a body into one model with a single material, so that a crowd needs few draw calls. A part's kind selects
    /// its texture.
    /// </summary>
    public static SkinnedModel Merge(PackJob job, string name, Skeleton skeleton, IReadOnlyList<SkinnedModel> parts)
    {
        var (positions, uv, weights, triangles) = (new List<Vector3>(), new List<Vector2>(), new List<BoneWeight>(), new List<int>());
        foreach (var part in parts)
        {
            int first = uv.Count;
            // The origin of a weapon is the hand that holds it, that of a body is between the feet.
            positions.AddRange(part._built.Positions.Zip(part._built.Weights,
                (position, weight) => position + skeleton.Bones[Of(weight.Bone0)].Position - part._skeleton.Bones[weight.Bone0].Position));
            triangles.AddRange(part._built.Triangles.Select(index => index + first));
            weights.AddRange(part._built.Weights.Select(weight =>
                weight with { Bone0 = Of(weight.Bone0), Bone1 = Of(weight.Bone1), Bone2 = Of(weight.Bone2), Bone3 = Of(weight.Bone3) }));
            uv.AddRange(part.Uv);

            int Of(int bone) => skeleton.IndexOf(part._skeleton.Bones[bone].Name);
        }

        var merged = new SkinnedModel(name, skeleton, new BuiltModel(
            [.. positions], [.. parts.SelectMany(static part => part._built.Normals)], [.. uv],
            [.. weights], [.. triangles], []));
        merged.AddMesh(job);
        job.AddObject(merged.MaterialName, new StoredMaterial
        {
            Shader = "Custom/CharacterCombineWithRimLight",
            // Parts of the same kind use the first one's texture, such as a pair of sabres.
            Textures = parts
                .DistinctBy(static part => part._shift)
                .ToDictionary(static part => "_MainTex" + (part._shift == 0 ? "" : $"{part._shift}"),
                    part => (Texture?)job.Refer(part.PictureName, new Texture(1, 1))),
        });
        return merged;
    }

    public string Name { get; }

    /// <summary>Only the bones that vertices refer to, since their number is limited.</summary>
    public string[] Bones => [.. _bones.Select(bone => _skeleton.Bones[bone].Name)];

    private string MeshName => $"Models/{Name}.mesh";

    private string MaterialName => $"{Client.Resources.ResourceDefine.FashionMatPath}{Name}.mat";

    private string PictureName => $"{Client.Resources.ResourceDefine.FashionMatPath}{Name}.png";

    private Matrix4x4[] BindPoses => [.. _bones.Select(bone => Matrix4x4.CreateTranslation(-_skeleton.Bones[bone].Position))];

    private Vector2[] Uv => [.. _built.Uv.Select(uv => uv + new Vector2(_shift, 0))];

    public void AddMaterial(PackJob job, string shader = "Custom/CharacterWithRimLight", Dictionary<string, Vector4>? values = null)
    {
        job.Add(PictureName, _built.Picture);
        job.AddObject(MaterialName, new StoredMaterial
        {
            Shader = shader,
            Values = values ?? [],
            Textures = { ["_MainTex"] = job.Refer(PictureName, new Texture(1, 1)) }
        });
    }

    public void AddMesh(PackJob job) => job.AddObject(MeshName, new Mesh
    {
        Positions = _built.Positions,
        Normals = _built.Normals,
        Uv = Uv,
        SubMeshes = [_built.Triangles],
        BindPoses = BindPoses,
        BoneWeights = [.. _built.Weights.Select(weight => weight with
        {
            Bone0 = IndexOf(weight.Bone0),
            Bone1 = IndexOf(weight.Bone1),
            Bone2 = IndexOf(weight.Bone2),
            Bone3 = IndexOf(weight.Bone3)
        })],
    });

    public SkinMeshInfo ToSkin(string renderer) => new()
    {
        meshRendererName = renderer,
        matName = Name,
        bones = Bones,
        bindPoses = BindPoses,
        tris = _built.Triangles,
        verts = _built.Positions,
        norms = _built.Normals,
        uvs = Uv,
        weights =
        [
            .. _built.Weights.Select(weight => new MineBoneWeightData
            {
                boneIndex0 = IndexOf(weight.Bone0), boneIndex1 = IndexOf(weight.Bone1), boneIndex2 = IndexOf(weight.Bone2),
                boneIndex3 = IndexOf(weight.Bone3),
                weight0 = weight.Weight0, weight1 = weight.Weight1, weight2 = weight.Weight2, weight3 = weight.Weight3,
            }),
        ],
    };

    /// <summary>A node that shows the model on the bones of a tree.</summary>
    public NodeDraft MakeRenderer(string name, BoneTree tree) => new(name)
    {
        Components =
        {
            new(typeof(SkinnedMeshRenderer))
            {
                ["Mesh"] = new AssetPath(MeshName), ["Materials"] = new[] { new AssetPath(MaterialName) }, ["Bones"] = Bones
                    .Select(bone => tree[bone]).ToArray(),
            },
        },
    };

    private int IndexOf(int bone) => Array.IndexOf(_bones, bone);
}

/// <summary>A skeleton as nodes of a template.</summary>
internal sealed class BoneTree
{
    private readonly Dictionary<string, NodeDraft> _nodes = [];

    public BoneTree(Skeleton skeleton)
    {
        foreach (var (name, parent, position) in skeleton.Bones)
        {
            _nodes[name] = new(name) { Position = parent < 0 ? position : position - skeleton.Bones[parent].Position };
            if (parent >= 0)
                _nodes[skeleton.Bones[parent].Name].Children.Add(_nodes[name]);
        }

        Root = _nodes[skeleton.Bones[0].Name];
    }

    public NodeDraft Root { get; }

    public NodeDraft this[string name] => _nodes[name];

    /// <summary>
    /// The points for the name plate and the mark. They aren't part of the skeleton, so that they don't move with every step.
    /// </summary>
    public static NodeDraft MakePoints(float top) => new("Points")
    {
        Children = { new("HeadPoint") { Position = new(0, top, 0) }, new("MarkNode") { Position = new(0, top * 0.3f, 0) } },
    };

    public NodeDraft Add(string name, string parent, Vector3 position)
    {
        var node = new NodeDraft(name) { Position = position };
        _nodes[parent].Children.Add(node);
        return node;
    }
}
