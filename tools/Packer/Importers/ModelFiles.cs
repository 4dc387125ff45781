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
        _bones = [.. built.Weights.SelectMany(weight => new[] { weight.Bone0, weight.Bone1, weight.Bone2, weight.Bone3 }).Distinct().Order()];
    }

    public string Name { get; }

    /// <summary>Only those that move it: bodies have room for so many.</summary>
    public string[] Bones => [.. _bones.Select(bone => _skeleton.Bones[bone].Name)];

    private string MeshName => $"Models/{Name}.mesh";

    private string MaterialName => $"{Client.Resources.ResourceDefine.FashionMatPath}{Name}.mat";

    private Matrix4x4[] BindPoses => [.. _bones.Select(bone => Matrix4x4.CreateTranslation(-_skeleton.Bones[bone].Place))];

    private Vector2[] Uv => [.. _built.Uv.Select(uv => uv + new Vector2(_shift, 0))];

    public void AddMaterial(PackJob job, string shader = "Custom/CharacterWithRimLight", Dictionary<string, Vector4>? values = null)
    {
        string picture = $"{Client.Resources.ResourceDefine.FashionMatPath}{Name}.png";
        job.Add(picture, _built.Picture);
        job.AddObject(MaterialName, new StoredMaterial { Shader = shader, Values = values ?? [], Textures = { ["_MainTex"] = job.Refer(picture, new Texture(1, 1)) } });
    }

    public void AddMesh(PackJob job) => job.AddObject(MeshName, new Mesh
    {
        Positions = _built.Positions,
        Normals = _built.Normals,
        Uv = Uv,
        SubMeshes = [_built.Triangles],
        BindPoses = BindPoses,
        BoneWeights = [.. _built.Weights.Select(weight => weight with { Bone0 = PlaceOf(weight.Bone0), Bone1 = PlaceOf(weight.Bone1), Bone2 = PlaceOf(weight.Bone2), Bone3 = PlaceOf(weight.Bone3) })],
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
                boneIndex0 = PlaceOf(weight.Bone0), boneIndex1 = PlaceOf(weight.Bone1), boneIndex2 = PlaceOf(weight.Bone2), boneIndex3 = PlaceOf(weight.Bone3),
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
                ["Mesh"] = new AssetPath(MeshName), ["Materials"] = new[] { new AssetPath(MaterialName) }, ["Bones"] = Bones.Select(bone => tree[bone]).ToArray(),
            },
        },
    };

    private int PlaceOf(int bone) => Array.IndexOf(_bones, bone);
}

/// <summary>A skeleton as nodes of a template.</summary>
internal sealed class BoneTree
{
    private readonly Dictionary<string, NodeDraft> _nodes = [];

    public BoneTree(Skeleton skeleton)
    {
        foreach (var (name, parent, place) in skeleton.Bones)
        {
            _nodes[name] = new(name) { Position = parent < 0 ? place : place - skeleton.Bones[parent].Place };
            if (parent >= 0)
                _nodes[skeleton.Bones[parent].Name].Children.Add(_nodes[name]);
        }

        Root = _nodes[skeleton.Bones[0].Name];
    }

    public NodeDraft Root { get; }

    public NodeDraft this[string name] => _nodes[name];

    /// <summary>Where plate and mark hang. They are no part of the skeleton, so that they don't bob and lean with every step.</summary>
    public static NodeDraft MakePoints(float top) => new("Points")
    {
        Children = { new("HeadPoint") { Position = new(0, top, 0) }, new("MarkNode") { Position = new(0, top * 0.3f, 0) } },
    };

    public NodeDraft Add(string name, string parent, Vector3 place)
    {
        var node = new NodeDraft(name) { Position = place };
        _nodes[parent].Children.Add(node);
        return node;
    }
}
