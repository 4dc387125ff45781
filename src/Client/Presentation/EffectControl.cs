using System.Numerics;
using Orrin.Client.Objects;
using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Engine;

namespace Orrin.Client.Presentation;

/// <summary>The effects of the scene, by the names of their table, and their budget. Effects come later than they are asked for, or not at all.</summary>
public static partial class EffectControl
{
    /// <summary>Plays an effect on an object, where its row puts it.</summary>
    /// <param name="fendTime">Seconds; −1 until somebody ends it.</param>
    /// <param name="deg">Turns it, in degrees; 0 leaves it with the object.</param>
    /// <param name="callBack">Gets the effect once it plays.</param>
    public static bool PlayEffect(string strEffectName, CGameObject? cObj, float fendTime, float scaleV, float deg, Action<Node>? callBack) =>
        Unbuilt.Here(true);

    /// <summary>Plays an effect below a node.</summary>
    public static void PlayEffect(string effectName, Node trf, Action<Node>? callBack) => Unbuilt.Here();

    /// <summary>Plays an effect at a point of a model; an empty name plays none.</summary>
    public static void PlayAttachPointEffect(string strEffectName, Node trans, AttachmentPoint.Slot slotInfo, Action<Node>? callBack, CGameObject? cObj) =>
        Unbuilt.Here();

    /// <summary>Plays an effect somewhere in the world.</summary>
    /// <param name="layer">−1 for that of effects.</param>
    /// <param name="trans">Where it sits, instead.</param>
    /// <param name="destroyTime">Seconds; 0 lasts as long as the effect does.</param>
    public static void PlayPosEffect(
        string strEffectName, Vector3 vpos, int layer = -1, Action<Node>? call = null, Node? trans = null, float destroyTime = 0) => Unbuilt.Here();

    /// <summary>Loads an effect that the caller places himself: he gets it and its row.</summary>
    /// <param name="ignore">Beyond the budget.</param>
    public static void LoadEffectAsset(string strEffectName, AssetCallBack callBack, bool ignore) => Unbuilt.Here();

    /// <summary>Makes an effect end with an object.</summary>
    public static bool AddEffectGo(CGameObject? cObj, string strEffect, Node? go) => Unbuilt.Here(false);

    /// <summary>Takes the first effect of a name off an object, which also ends it if asked to.</summary>
    public static Node? RemoveEffectGo(CGameObject? cObj, string strEffectName, bool destroy) => Unbuilt.Here<Node?>(null);

    /// <summary>Ends all effects of an object.</summary>
    public static void DestroyObjectEffect(CGameObject? cObj) => Unbuilt.Here();

    /// <summary>Gives a running effect back to its cache; other nodes stay as they are.</summary>
    public static void DestroyEffect(Node? node) => Unbuilt.Here();

    /// <summary>Hangs an effect of a leap on a body. The answer is its node and the given number.</summary>
    public static void PlayQinggongEffect(string strEffectName, CGameObject? obj, int index, Action<Node?, int> callback) => Unbuilt.Here();

    /// <summary>Ends all effects that have a name.</summary>
    public static void Clear() => Unbuilt.Here();
}
