using Orrin.Client.Presentation;

namespace Orrin.Client.Movement.Leaps;

/// <summary>The trails on hands and body during a leap.</summary>
internal sealed class LeapEffects
{
    private static readonly (string Key, QinggongEffectType Type)[] s_places =
        [("lefthand", QinggongEffectType.Hand), ("righthand", QinggongEffectType.Hand), ("body", QinggongEffectType.Body)];

    private readonly List<Node> _running = [];
    private readonly string[][] _names = [[], [], []];
    private QinggongEffectType _wanted;

    public void ReadNames(string job)
    {
        for (int i = 0; i < s_places.Length; i++)
            _names[i] = GameConfigManager.GetStrVal($"{job}_qinggong_{s_places[i].Key}").Split(',', StringSplitOptions.RemoveEmptyEntries);
    }

    public void Show(QinggongEffectType wanted, CGameObject? actor)
    {
        if (wanted == _wanted)
            return;
        _wanted = wanted;
        _running.ForEach(EffectControl.DestroyEffect);
        _running.Clear();
        if (actor is null)
            return;
        for (int i = 0; i < s_places.Length; i++)
        {
            if (wanted != QinggongEffectType.ALL && wanted != s_places[i].Type)
                continue;
            foreach (string name in _names[i])
                EffectControl.PlayQinggongEffect(name, actor, i, (effect, _) => Keep(effect, wanted));
        }
    }

    /// <summary>An effect may arrive when it isn't wanted any more.</summary>
    private void Keep(Node? effect, QinggongEffectType wanted)
    {
        if (effect == null)
            return;
        if (wanted == _wanted)
            _running.Add(effect);
        else
            EffectControl.DestroyEffect(effect);
    }
}
