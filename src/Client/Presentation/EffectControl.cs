using System.Numerics;
using Orrin.Client.Objects;
using Orrin.Client.Resources;
using Orrin.Engine;

namespace Orrin.Client.Presentation;

/// <summary>The effects of the scene and their budget.</summary>
public static class EffectControl
{
    /// <summary>Gives a running effect back to its cache; other nodes stay as they are.</summary>
    public static void DestroyEffect(Node? node) => Unbuilt.Here();

    /// <summary>Loads an effect that the caller places himself; the answer is its node.</summary>
    /// <param name="ignore">Also when no more effects may run.</param>
    public static void LoadEffectAsset(string strEffectName, AssetCallBack callBack, bool ignore) => Unbuilt.Here();

    /// <summary>Shows an effect at a place, or below a node.</summary>
    /// <param name="destroyTime">In seconds; below 0 it stays.</param>
    public static void PlayPosEffect(string strEffectName, Vector3 vpos, int layer, Action<Node>? call, Node? trans, float destroyTime) => Unbuilt.Here();

    /// <summary>Hangs an effect of a leap on a body. The answer is its node and the given number.</summary>
    public static void PlayQinggongEffect(string strEffectName, CGameObject? obj, int index, Action<Node?, int> callback) => Unbuilt.Here();

    /// <summary>Ends all effects that have a name.</summary>
    public static void Clear() => Unbuilt.Here();
}
