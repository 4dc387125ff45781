using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.Resources;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Ui;

/// <summary>
/// Messages that appear on the screen for a while and need no answer: tips and banners (SystemText.Tips.cs), broadcasts, messages of
/// players, floating comments, achievements and the alarm. Any feature can call the static methods at any time. While the window isn't
/// open, most of them do nothing.
/// </summary>
public sealed partial class SystemText : PanelLogic
{
    private static readonly string[] s_initiallyHidden =
        ["FightBg", "BroadBG/Content", "Speaker", "BroadcastBG", "ImportantBroadBG", "GreatBroadBG", "SysFuncBG/Content",
            "VoiceTip", "AchievementPrefab", "Alarm"];

    private static readonly (string Pool, string Template)[] s_pools =
    [
        (PoolManagerUtils.PoolKey.Prefab_SystemTextFlow, "FlowString"), (PoolManagerUtils.PoolKey.Prefab_SystemTextTip, "systemTip"),
        (PoolManagerUtils.PoolKey.Prefab_SystemTextBarrage, "Barrage"), (PoolManagerUtils.PoolKey.Prefab_SystemTextProp, "PropChanged"),
        (PoolManagerUtils.PoolKey.Prefab_SystemTextBroad, "BroadBG/Content/BroadItem"),
        (PoolManagerUtils.PoolKey.Prefab_SystemTextFunc, "SysFuncBG/Content/BroadItem"),
    ];

    private readonly Dictionary<string, Node?> _dicEffects = [];

    [LiveResult]
    private static SystemText? Window => UIManager.GetPanelScript<SystemText>();

    /// <summary>Whether nothing covers the world, or only something that leaves the main window visible.</summary>
    private static bool IsWorldInSight => !UIManager.IsWorldCovered || UIManager.GetPanelScript<PlayerMainPanel>() is { IsInSight: true };

    /// <summary>Hides most of what is shown at the moment.</summary>
    public void Reset()
    {
        foreach (string name in s_initiallyHidden)
            Need(name).Active = false;
    }

    /// <summary>Plays an effect in front of the screen. If it was played before, it starts again.</summary>
    /// <param name="pos">The position; zero keeps the current one.</param>
    public void AddEffect(string effectID, Vector3 pos = default)
    {
        if (string.IsNullOrEmpty(effectID))
            return;
        if (_dicEffects.TryGetValue(effectID, out var loadedEffect))
        {
            if (loadedEffect != null)
                Play(loadedEffect);
            return;
        }

        _dicEffects[effectID] = null;
        var parent = Need("EffectLocation");
        UtilTools.InstantiateUIEffect(parent, effectID, Vector3.One, Vector3.Zero, UIFlag - 1, effect =>
        {
            // While the effect was loading, it may have been cancelled.
            if (effect == null || !_dicEffects.ContainsKey(effectID))
            {
                CacheObjects.DestoryObject(effect);
                return;
            }

            _dicEffects[effectID] = effect;
            Play(effect);
        });

        void Play(Node effect)
        {
            if (pos != Vector3.Zero)
                effect.LocalPosition = pos;
            effect.Active = false;
            effect.Active = true;
        }
    }

    /// <summary>Stops all effects in front of the screen.</summary>
    public void ClearEffectIDic()
    {
        foreach (var effect in _dicEffects.Values)
            CacheObjects.DestoryObject(effect);
        _dicEffects.Clear();
    }

    protected override void OnInit()
    {
        // This window is in front of most others, so only its buttons may take clicks.
        var widgets = new List<Widget>();
        Node.GetComponentsBelow(widgets, includeInactive: true);
        foreach (var widget in widgets)
            widget.Touchable = widget.Node.GetComponentAbove<Button>() != null;

        Reset();
        foreach (var (pool, template) in s_pools)
            PoolManagerUtils.CreatePrefabPool(pool, Need(template));
        CreateScrollingLines();
    }

    protected override void OnClose(bool forceClose)
    {
        ClearEffectIDic();
        foreach (var (pool, _) in s_pools)
            PoolManagerUtils.DestoryPools(pool);
    }

    /// <summary>Waits in real time, whatever the speed of the game.</summary>
    private Wait Pause(double seconds)
    {
        double end = World.Clock.RealTime + seconds;
        return Engine.Wait.Until(() => World.Clock.RealTime >= end);
    }

    /// <summary>Takes a copy from a pool and puts it below a node. Null if the window is closing.</summary>
    [LiveResult]
    private static Node? Take(string pool, Node parent)
    {
        if (PoolManagerUtils.PopPrefab(pool).OrNull() is not { } item)
            return null;
        item.AttachTo(parent);
        return item;
    }

    /// <summary>Lets a copy rise and fade as its template says, and gives it back to its pool.</summary>
    /// <param name="distanceShare">The share of the template's distance by which the copy rises.</param>
    private static void Rise(string pool, Node item, float distanceShare = 1)
    {
        MyCurve curve = item.GetOrAddComponent<MyCurve>();
        var rise = item.TweenLocalY(item.LocalPosition.Y + (curve.OffSet.Y * distanceShare), curve.time).InRealTime().OnEnd(
            () => PoolManagerUtils.PushPrefab(pool, item));
        if (curve.positionCurve.Keys.Count > 0)
            rise.WithCurve(curve.positionCurve.Evaluate);
        else
            rise.WithEase(Ease.Linear);

        var fade = item.GetOrAddComponent<OpacityGroup>();
        fade.Opacity = 1;
        fade.TweenOpacity(0, curve.time / 4).WithDelay(curve.time * 3 / 4).InRealTime();
    }

    /// <summary>Shows a copy in a stack for some seconds. When the stack is empty, it is hidden.</summary>
    private static void ShowFor(double seconds, string pool, Node stack, Node item, Action? onEnd = null)
    {
        stack.Active = true;
        Tween.Wait(seconds, item).InRealTime().OnEnd(() =>
        {
            PoolManagerUtils.PushPrefab(pool, item);
            stack.Active = stack.ChildCount > 0;
            onEnd?.Invoke();
        });
    }
}
