using System.Numerics;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Client.Features;

/// <summary>
/// A point of a meridian: dark while closed, pulsing while it is the next to open or lacks a stone, and bright after that. It only pulses
/// in a window that a <see cref="MeridianChannel"/> redraws in each frame.
/// </summary>
public sealed class LightPoint : Widget
{
    private const float PulseRadiansPerSecond = 2.6f;

    private PointState _state;
    private bool _isChosen;

    public enum PointState
    {
        Closed,

        /// <summary>It is the next to open, or it lacks a stone.</summary>
        Ready,
        Open,
    }

    /// <summary>Whether it is an acupoint, which has a double ring.</summary>
    public bool IsGate { get; set; }

    public PointState State
    {
        get => _state;
        set => Redraw(ref _state, value);
    }

    public bool IsChosen
    {
        get => _isChosen;
        set => Redraw(ref _isChosen, value);
    }

    protected override void Draw(Brush brush, Rect area)
    {
        float size = Math.Min(area.Width, area.Height);
        float pulse = 0.5f + (0.5f * MathF.Sin((float)World.Current.Clock.RealTime * PulseRadiansPerSecond));
        Color light = _state == PointState.Open ? Palette.GoldLight : Palette.Jade;
        float strength = _state switch { PointState.Open => 1, PointState.Ready => 0.35f + (0.45f * pulse), _ => 0.1f };

        Disc(brush, area.Centre, size * 0.3f, light with { A = 0.4f * strength }, softness: size * 0.34f);
        float radius = size * (IsGate ? 0.4f : 0.34f);
        Disc(brush, area.Centre, radius, Palette.InkDark with { A = 0.88f });
        Disc(brush, area.Centre, radius,
            (_state == PointState.Closed ? Palette.PaperDim : light) with { A = 0.3f + (0.7f * strength) }, line: IsGate ? 2.5f : 1.8f);
        if (IsGate)
            Disc(brush, area.Centre, radius + 4, light with { A = 0.35f * strength }, line: 1);
        else if (_state != PointState.Closed)
            Disc(brush, area.Centre, radius * 0.42f,
                Color.Lerp(light, Palette.Paper, 0.5f) with { A = 0.2f + (0.75f * strength) }, softness: size * 0.12f);
        if (_isChosen)
            Disc(brush, area.Centre, (size * 0.48f) + (2 * pulse), Palette.Paper with { A = 0.9f }, line: 1.5f);
    }

    private static void Disc(Brush brush, Vector2 centre, float radius, Color color, float line = 0, float softness = 0) =>
        brush.Box(new(centre.X - radius, centre.Y - radius, radius * 2, radius * 2), radius, color, line, softness);
}
