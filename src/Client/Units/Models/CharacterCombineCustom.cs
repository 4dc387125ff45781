using Orrin.Client.Resources;
using Orrin.Engine.Drawing;
using Orrin.Framework;

namespace Orrin.Client.Units;

/// <summary>Whose body it is: the player's own shows through what hides it.</summary>
public enum RoleTypeForCombine
{
    MainRole = 0,
    Other = 1,
}

/// <summary>
/// Merges head, clothes and weapon of a model into one skin on the model's own bones, with one material. Until everything for that is there
/// the model shows what it wore before, and what can't be had is taken from the model itself: nobody is ever invisible.
/// </summary>
public sealed class CharacterCombineCustom : Component
{
    private static readonly Color s_overLayColor = Color.FromBytes(38, 109, 248);

    /// <summary>
    /// By <see cref="RehandlePart"/>: what the names of a model's own renderers contain, and what ends the names of shader values.
    /// </summary>
    private static readonly (string Renderer, string Suffix)[] s_kinds = [("head", "1"), ("body", ""), ("wuqi", "2")];

    private static readonly string[] s_textures = ["_MainTex", "_BumpMap", "_MetallicMap", "_SpecGlossMap"];
    private static readonly string[] s_values = ["_Color", "_SpecColor", "_Metallic", "_Glossiness"];
    private static readonly string[] s_valuesOfBody = ["_RimColor", "_RimPower"];

    private static readonly Material s_missing = new("Custom/CharacterWithRimLight");

    /// <summary>What the model wears besides its own parts. An empty list means nothing at all there.</summary>
    private readonly List<SkinMeshInfo>?[] _worn = new List<SkinMeshInfo>?[s_kinds.Length];
    private readonly int[] _orders = new int[s_kinds.Length];
    private readonly Material?[] _partMaterials = new Material?[s_kinds.Length];
    private SkinnedMeshRenderer[]? _ownParts;
    private Dictionary<string, Node>? _boneTransMap;
    private Material? _combineMat;
    private Material? _overlayMat;
    private Material? _fadeMat;
    private RoleTypeForCombine _roleType;
    private Action? _callback;
    private bool _fades;

    /// <summary>Counts the merges that were begun. Answers to earlier ones come too late.</summary>
    private int _round;

    /// <summary>Names of all nodes of the model, as it was authored; <see cref="bones"/> holds the nodes in the same order.</summary>
    public List<string> boneNames { get; set; } = [];

    public List<Node> bones { get; set; } = [];

    public static Action<string, AssetCallBack>? LoadMat { get; set; }

    public static Action<EngineObject?>? DestroyCache { get; set; }

    /// <summary>The merged skin, once there is one.</summary>
    [NotStored]
    public SkinnedMeshRenderer? CombineSmr { get; private set; }

    /// <summary>The model's own parts, one by one.</summary>
    [NotStored]
    public SkinnedMeshRenderer[] OriSmrs => _ownParts ??= FindOwnParts();

    /// <summary>The material of the clothes in the last merge; null when it was missing.</summary>
    [NotStored]
    public Material? bodyMat => _partMaterials[(int)RehandlePart.Body];

    [NotStored]
    public Material? hairMat => _partMaterials[(int)RehandlePart.Head];

    [NotStored]
    public Material? weaponMat => _partMaterials[(int)RehandlePart.Weapon];

    /// <summary>
    /// Exchanges a part. The next merge shows it. Without a set the model holds no weapon; head and body stay, as does everything for a set
    /// that is damaged or was made for other bones.
    /// </summary>
    public void ChangeSkinMesh(SkinMeshInfoSet? set, RehandlePart part)
    {
        if (set == null)
        {
            if (part == RehandlePart.Weapon)
                _worn[(int)part] = [];
        }
        else if (set.infos.Count > 0 && set.infos.TrueForAll(Fits))
        {
            _worn[(int)part] = set.infos;
        }
        else
        {
            LogSystem.LogWarning("the set ", set.setName, " doesn't fit ", Node.Name);
        }
    }

    /// <summary>Notes that a part was ordered. The answer tells later whether that is still the last order for it.</summary>
    internal Func<bool> Order(RehandlePart part)
    {
        int order = ++_orders[(int)part];
        return () => this != null && order == _orders[(int)part];
    }

    /// <summary>Merges the parts that the model has now, in place of an earlier merge.</summary>
    public void Combine(RoleTypeForCombine type, Action? callback)
    {
        // Who waits for the earlier merge gets this one.
        var waiting = _callback + callback;
        DeleteCombine(real: false);
        (_roleType, _callback) = (type, waiting);
        int round = _round;
        int awaited = s_kinds.Length;
        for (int kind = 0; kind < s_kinds.Length; kind++)
            LoadMaterial(kind, Arrive);

        void Arrive(int kind, Material? material)
        {
            if (round != _round)
                return;
            _partMaterials[kind] = material;
            if (--awaited > 0)
                return;
            if (Instance.Get<CharacterCombineControl>().OrNull() is { } control)
                control.AddTask(this);
            else
                CombineSkinMesh();
        }
    }

    /// <summary>Gives up a merge that has not come about yet.</summary>
    /// <param name="real">Also ends the merged skin, and the model wears its own parts again.</param>
    public void DeleteCombine(bool real)
    {
        _round++;
        _callback = null;
        Instance.Get<CharacterCombineControl>().OrNull()?.DeleteTask(this);
        if (!real)
            return;
        Array.Clear(_worn);
        for (int kind = 0; kind < _orders.Length; kind++)
            _orders[kind]++;
        _fades = false;
        DropMerged();
        foreach (var part in OriSmrs)
            part.Enabled = true;
    }

    /// <summary>Lets the body become transparent, or solid again. The answer's "_Alpha" says how much is left.</summary>
    public Material? ChangeToFadeMat(bool real)
    {
        _fades = real;
        var materials = MakeMaterials();
        if (CombineSmr != null)
            CombineSmr.Materials = materials;
        return _fadeMat;
    }

    /// <summary>The nodes that move a part, in its order; null for those that the model lacks.</summary>
    public Node?[] GetBones(string[] names) => Array.ConvertAll(names, FindBone);

    public bool HasWeapon() => _worn[(int)RehandlePart.Weapon] is { } worn ? worn.Count > 0 : OwnParts((int)RehandlePart.Weapon).Any();

    /// <summary>Does the merge; everything for it is there.</summary>
    internal void CombineSkinMesh()
    {
        if (Node.IsDestroyed)
            return;
        var parts = Enumerable.Range(0, s_kinds.Length).SelectMany(PartsOf).ToList();
        if (parts.Count > 0)
            Show(SkinPart.Merge(parts));
        var callback = _callback;
        _callback = null;
        callback?.Invoke();
    }

    protected override void OnDestroyed()
    {
        _round++;
        DropMerged();
        foreach (var material in (ReadOnlySpan<Material?>)[_combineMat, _overlayMat, _fadeMat])
            material.OrNull()?.Release();
    }

    private bool Fits(SkinMeshInfo info) => info.IsWhole() && Array.TrueForAll(info.bones, name => FindBone(name) != null);

    private void Show((Mesh Mesh, Node?[] Bones) merged)
    {
        foreach (var part in OriSmrs)
            part.Enabled = false;
        DropMerged();
        CombineSmr = Node.AddComponent<SkinnedMeshRenderer>();
        (CombineSmr.Mesh, CombineSmr.Bones, CombineSmr.Materials) = (merged.Mesh, merged.Bones, MakeMaterials());
    }

    private SkinnedMeshRenderer[] FindOwnParts()
    {
        var found = new List<SkinnedMeshRenderer>();
        Node.GetComponentsBelow(found, includeInactive: true);
        return [.. found];
    }

    private void LoadMaterial(int kind, Action<int, Material?> answer)
    {
        if (_worn[kind] is not [var worn, ..])
        {
            answer(kind, OwnParts(kind).FirstOrDefault().OrNull()?.Material);
            return;
        }

        (LoadMat ?? ResourceManagerEx.LoadMat)(ResourceDefine.FashionMatPath + worn.matName, loaded =>
        {
            // The body keeps its textures, so the asset itself can go.
            answer(kind, loaded[0] as Material);
            DestroyCache?.Invoke(loaded[0] as Material);
        });
    }

    private IEnumerable<SkinPart> PartsOf(int kind) => _worn[kind] is { } worn
        ? worn.Select(info => new SkinPart(SkinPart.ToMesh(info), GetBones(info.bones)))
        : OwnParts(kind).Where(part => part.Mesh != null).Select(part => new SkinPart(part.Mesh!, part.Bones));

    private IEnumerable<SkinnedMeshRenderer> OwnParts(int kind) => OriSmrs.Where(part => part.Node.Name.Contains(s_kinds[kind].Renderer));

    private Node? FindBone(string name)
    {
        if (_boneTransMap == null)
        {
            _boneTransMap = [];
            foreach (var (known, bone) in boneNames.Zip(bones))
                _boneTransMap.TryAdd(known, bone);
        }

        return _boneTransMap.GetValueOrDefault(name);
    }

    private Material?[] MakeMaterials()
    {
        if (_fades)
            return [_fadeMat = Fill(_fadeMat, "Custom/CharacterCombineFade")];
        _combineMat = Fill(_combineMat, "Custom/CharacterCombineWithRimLight");
        if (_roleType != RoleTypeForCombine.MainRole)
            return [_combineMat];
        if (_overlayMat == null)
        {
            _overlayMat = new Material("Custom/CharacterCombineOverlay");
            _overlayMat.Set("_TransparentColor", s_overLayColor);
        }

        return [_overlayMat, _combineMat];
    }

    /// <summary>Takes over what the materials of the parts have, each under names of its own.</summary>
    private Material Fill(Material? material, string shader)
    {
        if (material == null)
            material = new Material(shader);
        for (int kind = 0; kind < s_kinds.Length; kind++)
        {
            // A part whose material is missing shows white.
            var part = _partMaterials[kind].OrNull() ?? s_missing;
            foreach (string name in s_textures)
                material.Set(name + s_kinds[kind].Suffix, part.GetTexture(name));
            foreach (string name in s_values)
                material.Set(name + s_kinds[kind].Suffix, part.GetVector(name));
        }

        var body = bodyMat.OrNull() ?? s_missing;
        foreach (string name in s_valuesOfBody)
            material.Set(name, body.GetVector(name));
        return material;
    }

    private void DropMerged()
    {
        if (CombineSmr == null)
            return;
        CombineSmr.Mesh.OrNull()?.Release();
        CombineSmr.Destroy();
        CombineSmr = null;
    }
}
