using System.Numerics;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Presentation;

/// <summary>
/// The effects of the scene, by the names of their table. They come later than they are asked for, or not at all: all together may only be
/// so heavy, except those of the player's role and of great enemies.
/// </summary>
public static partial class EffectControl
{
    private const string EffectTag = "Effect";
    private const int LeastFlight = 1;
    private const float FlightForMetre = 0.125f;

    private static readonly Dictionary<Node, EffectInfo> s_dictCastEffects = [];

    /// <summary>
    /// What the effects that play now weigh together. Those whose particles are all gone weigh nothing, whoever still holds them.
    /// </summary>
    public static int miEffectWeight
    {
        get
        {
            int weight = 0;
            foreach (var (effect, row) in s_dictCastEffects)
                if (effect != null && !HasPlayed(effect))
                    weight += row.iWeight;
            return weight;
        }
    }

    /// <summary>Plays an effect on an object, where its row puts it.</summary>
    /// <param name="fendTime">Seconds; up to 0, until somebody ends it or, when nobody holds it, until all of its
    /// particles have gone.</param>
    /// <param name="deg">Turns it, in degrees; 0 leaves it with the object.</param>
    /// <param name="callBack">Gets the effect once it plays.</param>
    public static bool PlayEffect(string strEffectName, CGameObject? cObj, float fendTime, float scaleV, float deg, Action<Node>? callBack)
    {
        // In a crowd most are refused, which should cost nothing.
        if (FindAllowed(strEffectName, bIgnore(cObj)) is { } allowed)
            PlayOn(allowed, cObj, fendTime, scaleV, deg, callBack);
        return true;
    }

    /// <summary>Lets an effect fly to an object that may run away.</summary>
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
            flight.time = Math.Max(LeastFlight, (int)Vector3.Distance(pos, target.Position) * FlightForMetre);
        });
        return true;
    }

    /// <summary>Plays an effect below a node.</summary>
    public static void PlayEffect(string effectName, Node? trf, Action<Node>? callBack) => Load(effectName, ignore: true, (effect, _) =>
    {
        if (trf == null)
        {
            DestroyEffect(effect);
            return;
        }

        Mark(effect, GameLayer.Layer_Effect);
        effect.AttachTo(trf);
        HandOver(effect, callBack);
    });

    /// <summary>Plays an effect once on a node of a window, in front of what the window shows.</summary>
    public static void PlayUIEffect(string effectName, Node place) => Load(effectName, ignore: true, (effect, _) =>
    {
        if (place == null)
        {
            DestroyEffect(effect);
            return;
        }

        Mark(effect, GameLayer.Layer_UIEffect);
        effect.AttachTo(place);
        var depth = effect.GetOrAddComponent<UIDepth>();
        (depth.isMatchOrder, depth.MatchCanvas) = (true, place.GetComponentAbove<Canvas>());
        depth.Reset();
        HandOver(effect, null);
    });

    /// <summary>Plays an effect at a point of a model; an empty name plays none.</summary>
    public static void PlayAttachPointEffect(
        string strEffectName, Node? trans, AttachmentPoint.Slot slotInfo, Action<Node>? callBack = null, CGameObject? cObj = null) =>
        Load(strEffectName, ignore: true, (effect, row) =>
        {
            Mark(effect, GameLayer.Layer_Effect);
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

    /// <summary>Plays an effect somewhere in the world.</summary>
    /// <param name="layer">−1 for that of effects.</param>
    /// <param name="trans">Where it sits, instead.</param>
    /// <param name="destroyTime">Seconds; 0 lasts until somebody ends it.</param>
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
            Mark(effect, layer == -1 ? GameLayer.Layer_Effect : layer);
            EndAfter(effect, destroyTime);
            HandOver(effect, call);
        });
    }

    /// <summary>Hangs the effect of a leap on a body. The callback gets it with the given number.</summary>
    public static void PlayQinggongEffect(string strEffectName, CGameObject? obj, int index, Action<Node, int>? callback)
    {
        if (obj == null)
            return;
        Load(strEffectName, ignore: true, (effect, row) =>
        {
            Mark(effect, GameLayer.Layer_Effect);
            effect.Name = row.strName;
            GetAttactPoint(row.parentT, obj.mVisualTrans)?.AttachEffect(effect);
            callback?.Invoke(effect, index);
        });
    }

    /// <summary>Loads an effect that the caller places himself: he gets it and its row.</summary>
    /// <param name="ignore">Beyond the budget.</param>
    public static void LoadEffectAsset(string strEffectName, AssetCallBack callBack, bool ignore) =>
        Load(strEffectName, ignore, (effect, row) => callBack(effect, row));

    /// <summary>The row of an effect, or null.</summary>
    public static EffectInfo? GetEffectInfo(string strEffect) =>
        strEffect.Length == 0 ? null : TemplateManager.GetTemplateData<EffectsData>()?.GetTemplate(strEffect);

    /// <summary>The first effect of that name that plays now, or null.</summary>
    public static Node? GetEffectObj(string effectName) =>
        s_dictCastEffects.FirstOrDefault(effect => effect.Value.strName == effectName && effect.Key != null).Key;

    /// <summary>Whose effects show whatever the budget says.</summary>
    public static bool bIgnore(CGameObject? cobj) => cobj is not null && (cobj == ObjectManager.mRole || CNpcObject.bReviveNpc(cobj)
        || CNpcObject.bCheckBoss(cobj) || CNpcObject.bCheckElite(cobj)
        || (cobj as CNpcObject)?.mNpcInfo?.Script is "BIStageNpc" or "WorldBossNpc");

    /// <summary>Gives a playing effect back to its pool, and its object forgets it. Other nodes stay as they are.</summary>
    public static void DestroyEffect(Node? node)
    {
        if (node == null || !s_dictCastEffects.Remove(node, out var row))
            return;
        EffectLoader.CollectObject(row.strEffectPath, node);
        Forget(node);
    }

    /// <inheritdoc cref="DestroyEffect(Node)"/>
    public static void DestroyEffect(Node? node, CGameObject? cObj) => DestroyEffect(node);

    /// <summary>Forgets where models hold their effects.</summary>
    public static void Clear() => s_transAttachPoint.Clear();

    /// <summary>
    /// What blows show has mostly been shown before. It then comes at once, and without a callback that would cost memory.
    /// </summary>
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
        Mark(effect, GameLayer.Layer_Effect);
        effect.Name = row.strName;
        EndAfter(effect, fendTime);
        if (AttachEffectToObject(row, cObj, effect, row.parentT, scaleV, deg))
            HandOver(effect, callBack);
    }

    /// <summary>The row of an effect; null when there is none, or no room for it in the budget.</summary>
    private static EffectInfo? FindAllowed(string name, bool ignore) =>
        GetEffectInfo(name) is { } row && (ignore || miEffectWeight + row.iWeight <= SystemSetting.effectWeight) ? row : null;

    private static void Load(string name, bool ignore, Action<Node, EffectInfo> place)
    {
        if (FindAllowed(name, ignore) is { } row)
            Load(row, place);
    }

    private static void Load(EffectInfo row, Action<Node, EffectInfo> place) => EffectLoader.GetEffectObj(row.strEffectPath, effect =>
    {
        if (effect != null)
            place(Begin(effect, row), row);
    });

    private static Node Begin(Node effect, EffectInfo row)
    {
        foreach (var known in s_dictCastEffects.Keys)
            if (known == null)
                s_dictCastEffects.Remove(known!);
        // One from the pool may have a time from its last use, or somebody to follow, and another size.
        if (effect.GetComponent<DestroyForTime>() is { } timed)
            timed.Enabled = false;
        if (effect.GetComponent<FollowTarget>() is { } follower)
            follower.Enabled = false;
        effect.GetOrAddComponent<OneShot>().EndsByItself = false;
        effect.LocalScale = new(row.fScale);
        effect.Active = true;
        s_dictCastEffects[effect] = row;
        return effect;
    }

    private static void Mark(Node effect, int layer)
    {
        effect.SetTagRecusively(EffectTag);
        effect.SetLayerRecursively(layer);
    }

    /// <summary>An effect that nobody takes over gives itself back once it has played.</summary>
    private static void HandOver(Node effect, Action<Node>? taker)
    {
        if (taker is null)
            effect.GetOrAddComponent<OneShot>().EndsByItself = true;
        else
            taker(effect);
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
