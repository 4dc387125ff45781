using Orrin.Client.Resources;
using Orrin.Engine.Drawing;
using Orrin.Framework;

namespace Orrin.Client.Units;

/// <summary>Whose character it is: the player's role is visible through obstacles.</summary>
public enum RoleTypeForCombine
{
    MainRole = 0,
    Other = 1,
}

/// <summary>
/// Merges head, clothes and weapon into one skinned mesh on the model's own bones. Until everything is loaded, the model keeps its previous
/// look. A part that was never replaced is the model's own.
/// </summary>
public sealed class CharacterCombineCustom : Component
{
    private static readonly Color s_behindObstaclesColor = Color.FromBytes(38, 109, 248);

    /// <summary>
    /// For each <see cref="RehandlePart"/>: a word in the names of the model's own renderers, and the suffix of the shader properties.
    /// </summary>
    private static readonly (string Renderer, string Suffix)[] s_kinds = [("head", "1"), ("body", ""), ("wuqi", "2")];

    private static readonly string[] s_textures = ["_MainTex", "_BumpMap", "_MetallicMap", "_SpecGlossMap"];
    private static readonly string[] s_values = ["_Color", "_SpecColor", "_Metallic", "_Glossiness"];
    private static readonly string[] s_valuesOfBody = ["_RimColor", "_RimPower"];

    private static readonly Material s_fallback = new("Custom/CharacterWithRimLight");

    /// <summary>The parts that replace the model's own. An empty list removes the part.</summary>
    private readonly List<SkinMeshInfo>?[] _worn = new List<SkinMeshInfo>?[s_kinds.Length];
    private readonly int[] _requests = new int[s_kinds.Length];
    private readonly Material?[] _partMaterials = new Material?[s_kinds.Length];
    private SkinnedMeshRenderer[]? _ownParts;
    private Dictionary<string, Node>? _boneTransMap;
    private Material? _combineMat;
    private Material? _overlayMat;
    private Material? _fadeMat;
    private RoleTypeForCombine _roleType;
    private Action? _callback;
    private bool _fades;

    /// <summary>Increased when a merge starts or is cancelled. Answers for an earlier merge are dropped.</summary>
    private int _mergeNumber;

    /// <summary>The names of all nodes of the original model; <see cref="bones"/> holds the nodes in the same order.</summary>
    public List<string> boneNames { get; set; } = [];

    public List<Node> bones { get; set; } = [];

    public static Action<string, AssetCallBack>? LoadMat { get; set; }

    public static Action<EngineObject?>? DestroyCache { get; set; }

    /// <summary>The merged mesh, if there is one.</summary>
    [NotStored]
    public SkinnedMeshRenderer? CombineSmr { get; private set; }

    /// <summary>The renderers of the model's own parts.</summary>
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
    /// Replaces a part; the next merge shows it. Null removes a weapon, but keeps head and body. A set that is damaged or was made for
    /// other bones is ignored.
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

    /// <summary>Registers a request for a part. The result tells whether it is still the latest one.</summary>
    internal Func<bool> StartRequest(RehandlePart part)
    {
        int request = ++_requests[(int)part];
        return () => this != null && request == _requests[(int)part];
    }

    /// <summary>Merges the current parts, in place of an earlier merge.</summary>
    public void Combine(RoleTypeForCombine type, Action? callback)
    {
        // Callbacks of a pending merge wait for this one.
        var callbacks = _callback + callback;
        DeleteCombine(real: false);
        (_roleType, _callback) = (type, callbacks);
        int mergeNumber = _mergeNumber;
        int pending = s_kinds.Length;
        for (int kind = 0; kind < s_kinds.Length; kind++)
            LoadMaterial(kind, OnMaterialLoaded);

        void OnMaterialLoaded(int kind, Material? material)
        {
            if (mergeNumber != _mergeNumber)
                return;
            _partMaterials[kind] = material;
            if (--pending > 0)
                return;
            if (Instance.Get<CharacterCombineControl>().OrNull() is { } control)
                control.AddTask(this);
            else
                CombineSkinMesh();
        }
    }

    /// <summary>Cancels a pending merge.</summary>
    /// <param name="real">Also removes the merged mesh and shows the model's own parts again.</param>
    public void DeleteCombine(bool real)
    {
        _mergeNumber++;
        _callback = null;
        Instance.Get<CharacterCombineControl>().OrNull()?.DeleteTask(this);
        if (!real)
            return;
        Array.Clear(_worn);
        for (int kind = 0; kind < _requests.Length; kind++)
            _requests[kind]++;
        _fades = false;
        DestroyMerged();
        foreach (var part in OriSmrs)
            part.Enabled = true;
    }

    /// <summary>Switches between a transparent and a solid material. The opacity is the result's "_Alpha".</summary>
    public Material? ChangeToFadeMat(bool real)
    {
        _fades = real;
        var materials = MakeMaterials();
        if (CombineSmr != null)
            CombineSmr.Materials = materials;
        return _fadeMat;
    }

    /// <summary>The nodes for a list of bone names; null for those that the model lacks.</summary>
    public Node?[] GetBones(string[] names) => Array.ConvertAll(names, FindBone);

    public bool HasWeapon() => _worn[(int)RehandlePart.Weapon] is { } worn ? worn.Count > 0 : OwnParts((int)RehandlePart.Weapon).Any();

    /// <summary>Merges the parts, once all materials are loaded.</summary>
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
        _mergeNumber++;
        DestroyMerged();
        foreach (var material in (ReadOnlySpan<Material?>)[_combineMat, _overlayMat, _fadeMat])
            material.OrNull()?.Release();
    }

    private bool Fits(SkinMeshInfo info) => info.IsWhole() && Array.TrueForAll(info.bones, name => FindBone(name) != null);

    private void Show((Mesh Mesh, Node?[] Bones) merged)
    {
        foreach (var part in OriSmrs)
            part.Enabled = false;
        DestroyMerged();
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
            // Its textures stay in use, so the asset itself can be released.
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
            return [_fadeMat = SetMaterialValues(_fadeMat, "Custom/CharacterCombineFade")];
        _combineMat = SetMaterialValues(_combineMat, "Custom/CharacterCombineWithRimLight");
        if (_roleType != RoleTypeForCombine.MainRole)
            return [_combineMat];
        if (_overlayMat == null)
        {
            _overlayMat = new Material("Custom/CharacterCombineOverlay");
            _overlayMat.Set("_TransparentColor", s_behindObstaclesColor);
        }

        return [_overlayMat, _combineMat];
    }

    /// <summary>Copies the properties of the parts' materials, each with its part's suffix.</summary>
    private Material SetMaterialValues(Material? material, string shader)
    {
        if (material == null)
            material = new Material(shader);
        for (int kind = 0; kind < s_kinds.Length; kind++)
        {
            // A part without a material is white.
            var part = _partMaterials[kind].OrNull() ?? s_fallback;
            foreach (string name in s_textures)
                material.Set(name + s_kinds[kind].Suffix, part.GetTexture(name));
            foreach (string name in s_values)
                material.Set(name + s_kinds[kind].Suffix, part.GetVector(name));
        }

        var bodyMaterial = bodyMat.OrNull() ?? s_fallback;
        foreach (string name in s_valuesOfBody)
            material.Set(name, bodyMaterial.GetVector(name));
        return material;
    }

    private void DestroyMerged()
    {
        if (CombineSmr == null)
            return;
        CombineSmr.Mesh.OrNull()?.Release();
        CombineSmr.Destroy();
        CombineSmr = null;
    }
}
