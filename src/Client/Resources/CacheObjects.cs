using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine.Assets;

namespace Orrin.Client.Resources;

/// <summary>A loaded asset with the number of its uses.</summary>
public sealed class CacheInfo(string name, object asset)
{
    public string strFileName { get; } = name;

    /// <summary>Null after the last use has ended.</summary>
    public object? o { get; private set; } = asset;

    public int UseTimes { get; private set; }

    public void AddUseTime() => UseTimes++;

    public void DelUseTime() => UseTimes--;

    public void ZeroClear() => UseTimes = 0;

    public void Release() => o = null;
}

/// <summary>
/// Keeps loaded assets and counts the uses of most of them. <see cref="PopCache"/> ends a use, and so does
/// <see cref="DestoryObject"/> for an instance. After the last use, the asset is released and no longer keeps its bundles open. Pooled
/// instances are in CacheObjects.Pools.cs.
/// </summary>
public static partial class CacheObjects
{
    private const int MaxDestroyedBeforeRelease = 450;

    private static readonly Dictionary<string, CacheInfo> s_permanentAssets = [];
    private static readonly Dictionary<string, CacheInfo> s_assetsByName = [];
    private static readonly Dictionary<object, CacheInfo> s_assetsByObject = new(ReferenceEqualityComparer.Instance);
    private static readonly Dictionary<EngineObject, CacheInfo> s_assetsByInstance = [];
    private static int s_destroyedCount;

    /// <summary>Keeps an asset that was just loaded. False for null and for texts, which aren't kept.</summary>
    public static bool PushCache(string strName, object? o)
    {
        if (o is null or TextAsset)
            return false;
        if (BundleManager.GetAssetInfo(strName) is { mbCommon: true })
        {
            PushForeverCache(strName, o);
            return true;
        }

        if (!s_assetsByName.TryGetValue(strName, out var info))
        {
            s_assetsByName.Add(strName, info = new CacheInfo(strName, o));
            if (!s_assetsByObject.TryAdd(o, info))
                LogSystem.Log("has the Same cache", strName);
        }

        info.AddUseTime();
        return true;
    }

    /// <summary>Keeps an asset for the whole run.</summary>
    public static void PushForeverCache(string strName, object? o)
    {
        strName = strName.ToLowerInvariant();
        if (o == null || s_permanentAssets.ContainsKey(strName))
            return;
        s_assetsByName.Remove(strName);
        s_assetsByObject.Remove(o);
        s_permanentAssets.Add(strName, new CacheInfo(strName, o));
    }

    /// <summary>The entry of a loaded asset, or null. The entry of a destroyed asset is removed, unless it is permanent.</summary>
    public static CacheInfo? GetObjectCacheInfo(string strName)
    {
        if (!s_assetsByName.TryGetValue(strName, out var info))
            return s_permanentAssets.GetValueOrDefault(strName);
        if (info.o is not EngineObject { IsDestroyed: true })
            return info;
        PopCache(info.o, true);
        return null;
    }

    /// <summary>Ends one use of an asset, or all.</summary>
    public static void PopCache(object? o, bool isDestroy)
    {
        if (o == null || !s_assetsByObject.TryGetValue(o, out var info))
            return;
        if (isDestroy)
            info.ZeroClear();
        else
            info.DelUseTime();
        if (info.UseTimes > 0)
            return;

        // Its memory is released when nothing refers to it any more. Pooled nodes may refer to it for a long time.
        s_assetsByObject.Remove(o);
        BundleManager.OnCacheDestroy(o);
        info.Release();
        s_assetsByName.Remove(info.strFileName);
    }

    [LiveResult]
    public static Node? Instantiate(object? o) => Instantiate(o, Vector3.Zero, Quaternion.Identity);

    /// <summary>
    /// An active copy of a template at a position; null if the object isn't a template. Destroy it with <see cref="DestoryObject"/>, which
    /// also ends one use of the template. Only loading the template adds a use, so load it once for each copy.
    /// </summary>
    [LiveResult]
    public static Node? Instantiate(object? o, Vector3 postion, Quaternion rotation)
    {
        if (o is not Node template || template == null)
            return null;
        var copy = template.Copy();
        copy.Position = postion;
        copy.Rotation = rotation;
        if (s_assetsByObject.TryGetValue(template, out var info))
            s_assetsByInstance.Add(copy, info);
        copy.Active = true;
        return copy;
    }

    /// <summary>Destroys an instance. This ends its use of an asset, and those of all instances below it.</summary>
    public static void DestoryObject(EngineObject? go)
    {
        if (go == null)
            return;
        if (go.OrNull() is Node node)
        {
            LeaveEffectLayer(node);
            DestroyObjectTree(node);
        }

        if (!DestroyCache(go))
            Destroy(go);
    }

    /// <summary>Ends the uses of templates by all instances below a node.</summary>
    public static void DestroyObjectTree(Node go)
    {
        for (int i = go.ChildCount - 1; i >= 0; i--)
        {
            var child = go.GetChild(i);
            DestroyObjectTree(child);
            RemoveCache(child);
        }
    }

    /// <summary>Ends an instance's use of its template.</summary>
    public static void RemoveCache(EngineObject go)
    {
        if (s_assetsByInstance.Remove(go, out var info))
            PopCache(info.o, false);
    }

    /// <summary>Destroys a counted instance; false for any other object.</summary>
    public static bool DestroyCache(EngineObject go)
    {
        if (!s_assetsByInstance.ContainsKey(go))
            return false;
        RemoveCache(go);
        Destroy(go);
        if (++s_destroyedCount == MaxDestroyedBeforeRelease)
            ReleaseUnused();
        return true;
    }

    private static void ReleaseUnused()
    {
        s_destroyedCount = 0;
        Bundles.CollectGarbage();
    }

    /// <summary>Removes a node from its parent.</summary>
    public static void ModelReset(Node o)
    {
        if (o.Parent != null)
            o.SetParent(null);
    }

    /// <summary>Ends all uses of all counted assets. Instances stay.</summary>
    public static void ClearAllCache()
    {
        foreach (object asset in s_assetsByObject.Keys.ToArray())
            PopCache(asset, true);
        s_assetsByName.Clear();
        s_assetsByObject.Clear();
        s_assetsByInstance.Clear();
    }

    /// <summary>Writes all counted assets with their uses to the log, whatever its filter.</summary>
    public static void Print()
    {
        foreach (var (name, info) in s_assetsByName)
            LogSystem.Output(EnumLogLevel.Log, $"{name}  {info.UseTimes}");
    }

    /// <summary>All loaded assets, with their uses unless they stay for the whole run.</summary>
    public static IEnumerable<string> Describe() =>
        s_assetsByName.Values.Select(info => $"{info.strFileName}  {info.UseTimes}").Concat(s_permanentAssets.Keys);

    private static void LeaveEffectLayer(Node node)
    {
        if (node.Layer == GameLayer.Layer_UIEffect)
            UtilTools.SetLayer(node, GameLayer.Layer_UI);
    }

    private static void Destroy(EngineObject go)
    {
        switch (go.OrNull())
        {
            case Node node:
                node.Destroy();
                break;
            case Component component:
                component.Destroy();
                break;
            case Asset asset:
                asset.Release();
                break;
        }
    }
}
