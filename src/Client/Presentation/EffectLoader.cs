using Orrin.Client.Resources;
using Orrin.Engine.Drawing.Effects;

namespace Orrin.Client.Presentation;

/// <summary>Loads the templates of effects, and keeps their copies in one pool per path.</summary>
public static partial class EffectLoader
{
    private static readonly HashSet<string> s_poolKey = [];

    /// <summary>
    /// Passes an effect to the callback, at once if its pool exists. The callback isn't called if the template can't be loaded.
    /// </summary>
    public static void GetEffectObj(string strEffectUrl, Action<Node?> loadComplete)
    {
        if (TakeLoaded(strEffectUrl) is { } effect)
            loadComplete(effect);
        else
            Load(strEffectUrl, loadComplete);
    }

    /// <summary>An effect whose template is already loaded; null for others.</summary>
    [LiveResult]
    public static Node? TakeLoaded(string strEffectUrl) => PoolManagerUtils.PopPrefab(strEffectUrl).OrNull();

    private static void Load(string strEffectUrl, Action<Node?> loadComplete) => ResourceManagerEx.LoadRes(strEffectUrl, loaded =>
        {
            if (!PoolManagerUtils.HasPool(strEffectUrl))
            {
                if (CacheObjects.Instantiate(loaded[0]) is not { } template)
                    return;
                PoolManagerUtils.CreatePrefabPool(strEffectUrl, template);
                s_poolKey.Add(strEffectUrl);
            }

            loadComplete(PoolManagerUtils.PopPrefab(strEffectUrl));
        }, LoadedWeight.Low, TYPERES.ETE_PREFAB);

    /// <summary>Resets an effect and returns it to its pool, or destroys it if there is none.</summary>
    public static void CollectObject(string strEffectUrl, Node oEffect)
    {
        if (PoolManagerUtils.HasPool(strEffectUrl))
        {
            EffectReset(oEffect);
            PoolManagerUtils.PushPrefab(strEffectUrl, oEffect);
            return;
        }

        LogSystem.Log("Not Found Effect pool:", strEffectUrl);
        oEffect.Destroy();
    }

    /// <summary>Restarts an effect and all its parts.</summary>
    public static void EffectReset(Node? oEffect)
    {
        if (oEffect == null)
            return;
        oEffect.ResetLocal();
        var parts = ListPool<Component>.Get();
        oEffect.GetComponentsBelow(parts, includeInactive: true);
        foreach (Component component in parts)
            if (component.OrNull() is IEffectPart part)
                part.Restart();
        ListPool<Component>.Recycle(parts);
    }

    /// <summary>Destroys the pools.</summary>
    public static void Clear()
    {
        foreach (string path in s_poolKey)
            PoolManagerUtils.DestoryPools(path);
        s_poolKey.Clear();
    }
}
