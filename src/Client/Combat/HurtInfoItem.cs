using System.Numerics;
using Orrin.Client.Resources;

namespace Orrin.Client.Combat;

/// <summary>A number that appears at a body, falls and fades. Healing and words rise instead.</summary>
public sealed class HurtInfoItem : SubPanelLogic
{
    private const float Seconds = 0.85f;
    private const float Gravity = 620;
    private const float Jump = 215;
    private const float Rise = 80;

    /// <summary>It appears too large and then shrinks to its size.</summary>
    private const float Swollen = 1.4f;
    private const float Settles = 0.12f;
    private const float Fades = 0.6f;

    /// <summary>For this many seconds, further damage is added to the same number.</summary>
    private const float Merges = 0.32f;

    /// <summary>The side to which the next number moves. It alternates, so that the numbers of a body don't cover each other.</summary>
    private static int s_side = 1;

    private Text? _content;
    private OpacityGroup? _light;
    private string _pool = "";
    private Vector2 _start;
    private Vector2 _speed;
    private float _time;
    private float _swollen;
    private bool _rises;

    /// <summary>The object at which it has appeared; null when nothing more can be added to it.</summary>
    public CGameObject? Owner { get; set; }

    public int Amount { get; set; }

    public bool TakesMore => Owner != null && _time < Merges;

    /// <summary>Changes the text and plays the first animation again.</summary>
    public void Write(string text)
    {
        _content.OrNull()?.Content = text;
        _swollen = _time;
    }

    public void Open(string text, Vector2 place, string pool)
    {
        _content = Node.GetComponent<Text>();
        _light = Node.GetOrAddComponent<OpacityGroup>();
        (_pool, _start, _time, _swollen, _rises) = (pool, place, 0, 0, pool.Contains("ADD") || pool.Contains("Miss"));
        _speed = _rises
            ? new(0, Rise)
            : new((s_side = -s_side) * (20 + Random.Shared.NextSingle() * 40), Jump * (0.85f + Random.Shared.NextSingle() * 0.3f));
        if (_content != null)
            _content.Content = text;
        Node.Active = true;
        Move();
    }

    protected override void OnFrame()
    {
        _time += (float)World.Clock.FrameTime;
        if (_time < Seconds)
            Move();
        else
            GoBack();
    }

    private void GoBack()
    {
        Owner = null;
        PoolManagerUtils.PushPrefab(_pool, Node);
    }

    private void Move()
    {
        if (Node.Area is not { } area)
            return;
        float fall = _rises ? 0 : Gravity * _time * _time / 2;
        area.AnchoredPosition = _start + _speed * _time - new Vector2(0, fall);
        Node.LocalScale = new(float.Lerp(Swollen, 1, Math.Min((_time - _swollen) / Settles, 1)));
        _light!.Opacity = Math.Clamp((1 - _time / Seconds) / (1 - Fades), 0, 1);
    }
}
