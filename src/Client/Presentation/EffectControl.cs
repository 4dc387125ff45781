using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Presentation;

/// <summary>
/// Plays the effects of the effect table by name, as soon as they are loaded. Those on objects may be refused if they exceed the
/// quality's budget, except on the player's role and on important NPCs.
/// </summary>
public static partial class EffectControl
{
    private const string EffectTag = "Effect";
    private const int MinFlightSeconds = 1;
    private const float FlightSecondsPerMetre = 0.125f;

    private static readonly Dictionary<Node, EffectInfo> s_playingEffects = [];

    /// <summary>
    /// The total weight of all playing effects. An effect that is over counts nothing, even if its owner hasn't returned it yet.
    /// </summary>
    public static int miEffectWeight
    {
        get
        {
            int weight = 0;
            foreach (var (effect, row) in s_playingEffects)
                if (effect != null && !HasPlayed(effect))
                    weight += row.iWeight;
            return weight;
        }
    }

    /// <summary>Plays an effect on an object, at the attachment point in its row.</summary>
    /// <param name="fendTime">Duration in seconds; −1 or 0 sets no limit. Without a callback, the effect also ends once it has
    /// played.</param>
    /// <param name="deg">For effects that aren't attached to the model: degrees by which they are turned. 0 takes over the object's
    /// rotation.</param>
    /// <param name="callBack">Gets the effect once it plays.</param>
    public static bool PlayEffect(string strEffectName, CGameObject? cObj, float fendTime, float scaleV, float deg, Action<Node>? callBack)
    {
        // In a crowd most effects are refused, so this must be cheap.
        if (FindAllowed(strEffectName, bIgnore(cObj)) is { } allowed)
            PlayOn(allowed, cObj, fendTime, scaleV, deg, callBack);
        return true;
    }

    /// <summary>Sends an effect flying to an object that may move.</summary>
    public static bool PlayEffect(string strEffectName, Vector3 pos, CGameObject target, Action? callBack)
    {
        Load(strEffectName, ignore: true, (effect, row) =>
        {
            effect.Active = true;
            (effect.Position, effect.EulerAngles) = (pos + OffsetOf(row), new(row.OffsetRX, 0, 0));
            var flight = effect.GetOrAddComponent<BezierMove>();
            flight.Begin(pos, UtilTools.GetRandomPos(pos + new Vector3(0, 0.8f, 0), 8, 10));
            if (target.mFBX.OrNull() is not { } body)
                return;
            flight.end = body.FindBelow("Bip001 Spine1") ?? body;
            flight.callBack = callBack;
            flight.time = Math.Max(MinFlightSeconds, (int)Vector3.Distance(pos, target.Position) * FlightSecondsPerMetre);
        });
        return true;
    }

    /// <summary>Plays an effect as the child of a node.</summary>
    public static void PlayEffect(string effectName, Node? trf, Action<Node>? callBack) => Load(effectName, ignore: true, (effect, _) =>
    {
        if (trf == null)
        {
            DestroyEffect(effect);
            return;
        }

        SetTagAndLayer(effect, GameLayer.Layer_Effect);
        effect.AttachTo(trf);
        HandOver(effect, callBack);
    });

    /// <summary>Plays an effect on a node of a window, in front of what the window shows.</summary>
    public static void PlayUIEffect(string effectName, Node parent) => Load(effectName, ignore: true, (effect, _) =>
    {
        if (parent == null)
        {
            DestroyEffect(effect);
            return;
        }

        SetTagAndLayer(effect, GameLayer.Layer_UIEffect);
        effect.AttachTo(parent);
        var depth = effect.GetOrAddComponent<UIDepth>();
        (depth.isMatchOrder, depth.MatchCanvas) = (true, parent.GetComponentAbove<Canvas>());
        depth.Reset();
        HandOver(effect, null);
    });

    /// <summary>Plays an effect at a point of a model; an empty name plays none.</summary>
    public static void PlayAttachPointEffect(
        string strEffectName, Node? trans, AttachmentPoint.Slot slotInfo, Action<Node>? callBack = null, CGameObject? cObj = null) =>
        Load(strEffectName, ignore: true, (effect, row) =>
        {
            SetTagAndLayer(effect, GameLayer.Layer_Effect);
            if (GetAttactPoint(slotInfo == AttachmentPoint.Slot.None ? row.parentT : (int)slotInfo, trans) is not { } point)
            {
                DestroyEffect(effect);
                return;
            }

            point.AttachEffect(effect);
            callBack?.Invoke(effect);
            if (cObj is not null)
                AddEffectGo(cObj, strEffectName, effect);
        });

    /// <summary>Plays an effect at a position in the world.</summary>
    /// <param name="layer">−1 for the layer of effects.</param>
    /// <param name="trans">Plays the effect at this node instead.</param>
    /// <param name="destroyTime">Duration in seconds; 0 sets no limit.</param>
    public static void PlayPosEffect(
        string strEffectName, Vector3 vpos, int layer = -1, Action<Node>? call = null, Node? trans = null, float destroyTime = 0)
    {
        bool isAnchored = trans != null;
        Load(strEffectName, ignore: true, (effect, row) =>
        {
            if (isAnchored && !IsShown(trans))
            {
                DestroyEffect(effect);
                return;
            }

            if (isAnchored)
                PlaceAt(effect, row, trans!);
            else
                PlaceInWorld(effect, row, vpos);
            SetTagAndLayer(effect, layer == -1 ? GameLayer.Layer_Effect : layer);
            EndAfter(effect, destroyTime);
            HandOver(effect, call);
        });
    }

    /// <summary>Attaches the effect of a leap to a body. The callback gets the effect and the given index.</summary>
    public static void PlayQinggongEffect(string strEffectName, CGameObject? obj, int index, Action<Node, int>? callback)
    {
        if (obj == null)
            return;
        Load(strEffectName, ignore: true, (effect, row) =>
        {
            SetTagAndLayer(effect, GameLayer.Layer_Effect);
            effect.Name = row.strName;
            GetAttactPoint(row.parentT, obj.mVisualTrans)?.AttachEffect(effect);
            callback?.Invoke(effect, index);
        });
    }

    /// <summary>Loads an effect for a caller that places it. The callback gets the effect and its row.</summary>
    /// <param name="ignore">Ignores the budget.</param>
    public static void LoadEffectAsset(string strEffectName, AssetCallBack callBack, bool ignore) =>
        Load(strEffectName, ignore, (effect, row) => callBack(effect, row));

    /// <summary>The row of an effect, or null.</summary>
    public static EffectInfo? GetEffectInfo(string strEffect) =>
        strEffect.Length == 0 ? null : TemplateManager.GetTemplateData<EffectsData>()?.GetTemplate(strEffect);

    /// <summary>An effect of that name that plays now, or null.</summary>
    public static Node? GetEffectObj(string effectName) =>
        s_playingEffects.FirstOrDefault(effect => effect.Value.strName == effectName && effect.Key != null).Key;

    /// <summary>Whether the object's effects ignore the budget.</summary>
    public static bool bIgnore(CGameObject? cobj) => cobj is not null && (cobj == ObjectManager.mRole || CNpcObject.bReviveNpc(cobj)
        || CNpcObject.bCheckBoss(cobj) || CNpcObject.bCheckElite(cobj)
        || (cobj as CNpcObject)?.mNpcInfo?.Script is "BIStageNpc" or "WorldBossNpc");

    /// <summary>Returns a playing effect to its pool and removes it from its object. Other nodes are ignored.</summary>
    public static void DestroyEffect(Node? node)
    {
        if (node == null || !s_playingEffects.Remove(node, out var row))
            return;
        EffectLoader.CollectObject(row.strEffectPath, node);
        RemoveFromOwner(node);
    }

    /// <inheritdoc cref="DestroyEffect(Node)"/>
    public static void DestroyEffect(Node? node, CGameObject? cObj) => DestroyEffect(node);

    /// <summary>Clears the cached attachment points.</summary>
    public static void Clear() => s_attachmentPoints.Clear();

    /// <summary>The effects of hits have mostly been loaded before. Those play at once, and without allocating a closure.</summary>
    private static void PlayOn(EffectInfo row, CGameObject? cObj, float fendTime, float scaleV, float deg, Action<Node>? callBack)
    {
        if (EffectLoader.TakeLoaded(row.strEffectPath) is { } effect)
            ShowOn(Begin(effect, row), row, cObj, fendTime, scaleV, deg, callBack);
        else
            PlayOnceLoaded(row, cObj, fendTime, scaleV, deg, callBack);
    }

    private static void PlayOnceLoaded(
        EffectInfo allowed, CGameObject? cObj, float fendTime, float scaleV, float deg, Action<Node>? callBack) =>
        Load(allowed, (effect, row) => ShowOn(effect, row, cObj, fendTime, scaleV, deg, callBack));

    private static void ShowOn(
        Node effect, EffectInfo row, CGameObject? cObj, float fendTime, float scaleV, float deg, Action<Node>? callBack)
    {
        SetTagAndLayer(effect, GameLayer.Layer_Effect);
        effect.Name = row.strName;
        EndAfter(effect, fendTime);
        if (AttachEffectToObject(row, cObj, effect, row.parentT, scaleV, deg))
            HandOver(effect, callBack);
    }

    /// <summary>The row of an effect; null when there is none, or no room for it in the budget.</summary>
    private static EffectInfo? FindAllowed(string name, bool ignore) =>
        GetEffectInfo(name) is { } row && (ignore || miEffectWeight + row.iWeight <= SystemSetting.effectWeight) ? row : null;

    private static void Load(string name, bool ignore, Action<Node, EffectInfo> onLoaded)
    {
        if (FindAllowed(name, ignore) is { } row)
            Load(row, onLoaded);
    }

    private static void Load(EffectInfo row, Action<Node, EffectInfo> onLoaded) => EffectLoader.GetEffectObj(row.strEffectPath, effect =>
    {
        if (effect != null)
            onLoaded(Begin(effect, row), row);
    });

    private static Node Begin(Node effect, EffectInfo row)
    {
        foreach (var known in s_playingEffects.Keys)
            if (known == null)
                s_playingEffects.Remove(known!);
        // An effect from the pool may still have the timer and the target of its last use.
        if (effect.GetComponent<DestroyForTime>() is { } timed)
            timed.Enabled = false;
        if (effect.GetComponent<FollowTarget>() is { } follower)
            follower.Enabled = false;
        effect.GetOrAddComponent<OneShot>().EndsByItself = false;
        effect.LocalScale = new(row.fScale);
        effect.Active = true;
        s_playingEffects[effect] = row;
        return effect;
    }

    private static void SetTagAndLayer(Node effect, int layer)
    {
        effect.SetTagRecusively(EffectTag);
        effect.SetLayerRecursively(layer);
    }

    /// <summary>Passes the effect to the callback. Without one, it returns to its pool once it has played.</summary>
    private static void HandOver(Node effect, Action<Node>? callBack)
    {
        if (callBack is null)
            effect.GetOrAddComponent<OneShot>().EndsByItself = true;
        else
            callBack(effect);
    }

    private static bool HasPlayed(Node effect) => effect.GetComponent<OneShot>() is { HasPlayed: true };

    private static void EndAfter(Node effect, float seconds)
    {
        if (seconds <= 0)
            return;
        var timed = effect.GetOrAddComponent<DestroyForTime>();
        (timed.time, timed.Enabled) = (seconds, true);
    }
}
