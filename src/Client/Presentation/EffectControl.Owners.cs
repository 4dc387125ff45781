using System.Runtime.CompilerServices;

namespace Orrin.Client.Presentation;

/// <summary>Which object has which effects.</summary>
public static partial class EffectControl
{
    private static readonly ConditionalWeakTable<CGameObject, List<(string Name, Node Effect)>> s_effectsByObject = [];
    private static readonly ConditionalWeakTable<Node, CGameObject> s_owners = [];

    /// <summary>Makes an effect end with an object. False, and the effect ends now, if an argument is missing.</summary>
    public static bool AddEffectGo(CGameObject? cObj, string strEffect, Node? go)
    {
        if (strEffect.Length == 0 || cObj == null || go == null)
        {
            DestroyEffect(go);
            return false;
        }

        var effects = s_effectsByObject.GetOrCreateValue(cObj);
        if (!effects.Contains((strEffect, go)))
            effects.Add((strEffect, go));
        s_owners.AddOrUpdate(go, cObj);
        return true;
    }

    /// <summary>Removes the first effect of this name from an object, and ends it if requested.</summary>
    public static Node? RemoveEffectGo(CGameObject? cObj, string strEffectName, bool destroy)
    {
        var effect = GetEffectObjByEffectName(cObj, strEffectName);
        if (effect == null)
            return null;
        RemoveFromOwner(effect);
        if (destroy)
            DestroyEffect(effect);
        return effect;
    }

    /// <summary>The first effect of a name that the object has, or null.</summary>
    public static Node? GetEffectObjByEffectName(CGameObject? cObj, string strEffectName)
    {
        if (cObj is not null && s_effectsByObject.TryGetValue(cObj, out var effects))
            foreach (var (name, effect) in effects)
                if (name == strEffectName)
                    return effect;
        return null;
    }

    /// <summary>Ends all effects of an object.</summary>
    public static void DestroyObjectEffect(CGameObject? cObj)
    {
        if (cObj is null || !s_effectsByObject.TryGetValue(cObj, out var effects))
            return;
        var ended = effects.ToArray();
        effects.Clear();
        foreach (var (_, effect) in ended)
            DestroyEffect(effect);
    }

    /// <summary>Without this, an object could end an effect that has returned to its pool and plays elsewhere by now.</summary>
    private static void RemoveFromOwner(Node effect)
    {
        if (!s_owners.Remove(effect, out var owner) || !s_effectsByObject.TryGetValue(owner, out var effects))
            return;
        for (int i = effects.Count - 1; i >= 0; i--)
            if (ReferenceEquals(effects[i].Effect, effect))
                effects.RemoveAt(i);
    }
}
