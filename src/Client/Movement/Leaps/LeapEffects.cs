/*
 * Plays the trails that belong to the current effect type. ReadNames fills the effect names of a
 * career, and Show must come after it to find any. Show replaces the running trails, and since
 * effects arrive through a callback, AddEffect checks them against the current type.
 */
using Orrin.Client.Presentation;

namespace Orrin.Client.Movement.Leaps;

/// <summary>Trail effects on hands and body during a leap.</summary>
internal sealed class LeapEffects
{
    private static readonly (string Key, QinggongEffectType Type)[] s_slots =
        [("lefthand", QinggongEffectType.Hand), ("righthand", QinggongEffectType.Hand), ("body", QinggongEffectType.Body)];

    private readonly List<Node> _running = [];
    /// <summary>
    /// Parallel to s_slots: the same index gives the slot and its effect names.
    /// </summary>
    private readonly string[][] _names = [[], [], []];
    private QinggongEffectType _type;

    public void ReadNames(string career)
    {
        for (int i = 0; i < s_slots.Length; i++)
            _names[i] = GameConfigManager.GetStrVal($"{career}_qinggong_{s_slots[i].Key}")
                .Split(',', StringSplitOptions.RemoveEmptyEntries);
    }

    public void Show(QinggongEffectType type, CGameObject? actor)
    {
        if (type == _type)
            return;
        // Set before any effect is requested, because AddEffect compares against it when the
        // effect arrives.
        _type = type;
        _running.ForEach(EffectControl.DestroyEffect);
        _running.Clear();
        if (actor is null)
            return;
        for (int i = 0; i < s_slots.Length; i++)
        {
            // Hand matches slots 0 and 1, Body slot 2, and None no slot, so None only clears.
            if (type != QinggongEffectType.ALL && type != s_slots[i].Type)
                continue;
            foreach (string name in _names[i])
                EffectControl.PlayQinggongEffect(name, actor, i, (effect, _) => AddEffect(effect, type));
        }
    }

    /// <summary>An effect may finish loading when it is no longer wanted.</summary>
    private void AddEffect(Node? effect, QinggongEffectType type)
    {
        if (effect == null)
            return;
        if (type == _type)
            _running.Add(effect);
        else
            EffectControl.DestroyEffect(effect);
    }
}
