using System.Numerics;
using Orrin.Client.Resources;

namespace Orrin.Client.Combat;

/// <summary>A number that jumps up above an object, falls and fades. Healing and words rise instead.</summary>
public sealed class HurtInfoItem : SubPanelLogic
{
    private const float LifetimeSeconds = 0.85f;
    private const float Gravity = 620;
    private const float JumpSpeed = 215;
    private const float RiseSpeed = 80;

    /// <summary>The scale at which a number appears. It then shrinks to its normal size.</summary>
    private const float StartScale = 1.4f;
    private const float ShrinkSeconds = 0.12f;

    /// <summary>The share of its lifetime after which it fades.</summary>
    private const float FadeStart = 0.6f;

    /// <summary>For this many seconds, further damage is added to the same number.</summary>
    private const float MergeSeconds = 0.32f;

    /// <summary>The side to which the last number moved. It alternates, to spread numbers that follow each other.</summary>
    private static int s_side = 1;

    private Text? _content;
    private OpacityGroup? _opacity;
    private string _pool = "";
    private Vector2 _start;
    private Vector2 _velocity;
    private float _elapsedSeconds;
    private float _shrinkStart;
    private bool _isRising;

    /// <summary>The object whose next damage can be added to this number; null if the number is never changed.</summary>
    public CGameObject? Owner { get; set; }

    public int Amount { get; set; }

    public bool CanMerge => Owner != null && _elapsedSeconds < MergeSeconds;

    /// <summary>Changes the text, and lets the number shrink from its start size again.</summary>
    public void SetText(string text)
    {
        _content.OrNull()?.Content = text;
        _shrinkStart = _elapsedSeconds;
    }

    public void Open(string text, Vector2 position, string pool)
    {
        _content = Node.GetComponent<Text>();
        _opacity = Node.GetOrAddComponent<OpacityGroup>();
        (_pool, _start, _elapsedSeconds, _shrinkStart, _isRising) = (pool, position, 0, 0, pool.Contains("ADD") || pool.Contains("Miss"));
        _velocity = _isRising
            ? new(0, RiseSpeed)
            : new((s_side = -s_side) * (20 + Random.Shared.NextSingle() * 40), JumpSpeed * (0.85f + Random.Shared.NextSingle() * 0.3f));
        if (_content != null)
            _content.Content = text;
        Node.Active = true;
        Move();
    }

    protected override void OnFrame()
    {
        _elapsedSeconds += (float)World.Clock.FrameTime;
        if (_elapsedSeconds < LifetimeSeconds)
            Move();
        else
            ReturnToPool();
    }

    private void ReturnToPool()
    {
        Owner = null;
        PoolManagerUtils.PushPrefab(_pool, Node);
    }

    private void Move()
    {
        if (Node.Area is not { } area)
            return;
        float fall = _isRising ? 0 : Gravity * _elapsedSeconds * _elapsedSeconds / 2;
        area.AnchoredPosition = _start + _velocity * _elapsedSeconds - new Vector2(0, fall);
        Node.LocalScale = new(float.Lerp(StartScale, 1, Math.Min((_elapsedSeconds - _shrinkStart) / ShrinkSeconds, 1)));
        _opacity!.Opacity = Math.Clamp((1 - _elapsedSeconds / LifetimeSeconds) / (1 - FadeStart), 0, 1);
    }
}
