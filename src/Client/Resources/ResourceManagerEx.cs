using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Units;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Resources;

/// <summary>The priority of a request.</summary>
public enum LoadedWeight
{
    High = 0,
    Middle = 1,
    Low = 2,
}

/// <summary>
/// Loads assets by their names (without a suffix) and kinds. Preloading is in ResourceManagerEx.Preload.cs, scenes are in
/// ResourceManagerEx.Scenes.cs.
/// </summary>
public static partial class ResourceManagerEx
{
    private const string NoSuffix = ".none";

    private static readonly (string Type, TYPERES Kind, string Suffix)[] s_kinds =
    [
        ("txt", TYPERES.ETE_CONFIG_TXT, ".txt"),
        ("xml", TYPERES.ETE_CONFIG_XML, ".xml"),
        ("ini", TYPERES.ETE_CONFIG_INI, ".ini"),
        ("bytes", TYPERES.ETE_CONFIG_BYTES, ".bytes"),
        ("prefab", TYPERES.ETE_PREFAB, ".prefab"),
        ("mat", TYPERES.ETE_MAT, ".mat"),
        ("png", TYPERES.ETE_TEXTURE2D_PNG, ".png"),
        ("tga", TYPERES.ETE_TEXTURE2D_TGA, ".tga"),
        ("jpg", TYPERES.ETE_TEXTURE2D_JPG, ".jpg"),
        ("bmp", TYPERES.ETE_TEXTURE2D_BMP, ".bmp"),
        ("orrin", TYPERES.ETE_SCENE, ".orrin"),
        ("asset", TYPERES.ETE_ACTION, ".asset"),
        ("ogg", TYPERES.ETE_MUSIC_OGG, ".ogg"),
        ("wav", TYPERES.ETE_MUSIC_WAV, ".wav"),
        ("anim", TYPERES.ETE_ANIM, ".anim"),
        ("controller", TYPERES.ETE_ANIMCON, ".controller"),
        ("mp3", TYPERES.ETE_MUSIC_MP3, ".mp3"),
        ("flare", TYPERES.ETE_FLARE, ".flare"),
        ("mesh", TYPERES.ETE_MESH, ".mesh"),
        ("lua", TYPERES.ETE_LUA, ".lua"),
    ];

    private static readonly Dictionary<TYPERES, string> s_suffixes = s_kinds.ToDictionary(kind => kind.Kind, kind => kind.Suffix);
    private static readonly Dictionary<string, TYPERES> s_types = s_kinds.ToDictionary(kind => kind.Type, kind => kind.Kind);

    public static void Init()
    {
        if (Config.mbDynamicRes)
            GameObjectUnit.thridPardResourManager = LoadRes;
        CharacterCombineCustom.LoadMat = LoadMat;
    }

    public static void Release()
    {
        GameObjectUnit.thridPardResourManager = null;
        CharacterCombineCustom.LoadMat = null;
    }

    /// <summary>Drops the pending requests of the local loader. Their callbacks aren't called.</summary>
    public static void ClearLoadRes() => LocalResourceLoader.RemoveLoadingResourceList();

    /// <summary>The suffix of a kind's files; ".none" for those that have none.</summary>
    public static string GetTypeSuffix(TYPERES eType) => s_suffixes.GetValueOrDefault(eType, NoSuffix);

    /// <summary>The kind for a text such as "prefab", which is case-sensitive.</summary>
    public static TYPERES GetTypeSuffix(string? strType) => s_types.GetValueOrDefault(strType ?? "");

    /// <summary>
    /// Requests an asset. The callback gets the asset (or null) and its name in lower case, with the suffix. An empty name does nothing.
    /// </summary>
    public static void LoadRes(string? strFileName, AssetCallBack? callback, LoadedWeight weight, TYPERES assetType)
    {
        if (!string.IsNullOrEmpty(strFileName))
            ResourceManager.LoadAsset(strFileName + GetTypeSuffix(assetType), callback, weight);
    }

    /// <inheritdoc cref="LoadRes(string?, AssetCallBack?, LoadedWeight, TYPERES)"/>
    public static void LoadRes(string? strPath, string? resName, AssetCallBack? callback, LoadedWeight weight, TYPERES assetType)
    {
        if (!string.IsNullOrEmpty(strPath) && !string.IsNullOrEmpty(resName))
            LoadRes(strPath + resName, callback, weight, assetType);
    }

    /// <inheritdoc cref="ResourceManager.LoadMod"/>
    public static void LoadModel(
        string? strModel, LoadedWeight weight, bool bCacheObject, string? poolName, ModelCallBackArgs? callback, params object?[]? args)
    {
        if (!string.IsNullOrEmpty(strModel))
            ResourceManager.LoadMod(strModel + ".prefab", weight, bCacheObject, poolName, callback, args);
    }

    public static void LoadPrefab(string? strPath, AssetCallBack? callBack) =>
        LoadRes(strPath, callBack, LoadedWeight.High, TYPERES.ETE_PREFAB);

    public static void LoadMat(string? strFileName, AssetCallBack? callback) =>
        LoadRes(strFileName, callback, LoadedWeight.High, TYPERES.ETE_MAT);

    /// <summary>The callback gets the controller (or null) and <paramref name="args"/>.</summary>
    public static void LoadAnim(string? strModel, AssetCallBack? callback, object? args) =>
        Load(strModel, TYPERES.ETE_ANIMCON, LoadedWeight.Middle, "Load Anim is Error , Anim is : " + strModel,
            loaded => callback?.Invoke(loaded as AnimatorController, args));

    /// <summary>The callback gets the clip or null.</summary>
    public static void LoadAnimationClip(string? strPath, string? clipName, AssetCallBack? callBack) =>
        Load(strPath + clipName, TYPERES.ETE_ANIM, LoadedWeight.High, "Load AnimationClip is Error , AnimationClip is : " + strPath,
            loaded => callBack?.Invoke(loaded as AnimationClip));

    /// <summary>The callback gets the set of skins or null.</summary>
    public static void LoadFashionData(string? setName, AssetCallBack? callback)
    {
        string path = ResourceDefine.FashionInfoPath + setName;
        Load(path, TYPERES.ETE_ACTION, LoadedWeight.High, "Load FashionData is Error , FashionData is : " + path,
            loaded => callback?.Invoke(loaded as SkinMeshInfoSet));
    }

    /// <summary>Loads a table. The callback gets the table (or null) and the path.</summary>
    public static void LoadTemplateData(string? strPath, AssetCallBack? callback) =>
        Load(strPath, TYPERES.ETE_ACTION, LoadedWeight.High, "Load TemplateData is Error , TemplateData is : " + strPath,
            loaded => callback?.Invoke(loaded, strPath));

    /// <summary>The callback gets the texture (or null) and the index.</summary>
    public static void LoadLightMap(int index, string? lightmapPath, AssetCallBack? callback) =>
        Load(lightmapPath, TYPERES.ETE_TEXTURE2D_JPG, LoadedWeight.High, "Load LightMap is Error , LightMap is : " + lightmapPath,
            loaded => callback?.Invoke(loaded as Texture, index));

    /// <summary>The callback gets a <see cref="Splat"/>, which may lack its texture, and the index.</summary>
    public static void LoadSplatTex(
        int index, float tilingOffsetX, float tilingOffsetY, float tilingOffsetZ, float tilingOffsetW,
        string splatsPath, AssetCallBack? callback) =>
        Load(splatsPath, TYPERES.ETE_TEXTURE2D_TGA, LoadedWeight.High, "Load SplatTex is Error , SplatTex is : " + splatsPath, loaded =>
        {
            var tiling = new Vector4(tilingOffsetX, tilingOffsetY, tilingOffsetZ, tilingOffsetW);
            callback?.Invoke(new Splat { texture = loaded as Texture, key = splatsPath, tilingOffset = tiling }, index);
        });

    private static void Load(string? path, TYPERES kind, LoadedWeight weight, string errorText, Action<object?> callback) =>
        LoadRes(path, args =>
        {
            if (args[0] == null)
                LogSystem.LogError(errorText);
            callback(args[0]);
        }, weight, kind);
}
