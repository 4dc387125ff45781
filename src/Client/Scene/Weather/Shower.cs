using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Engine.Sound;

namespace Orrin.Client.Scene.Weather;

/// <summary>Rain that draws over the land and goes again: clouds, drops, splashes and the sound of it, all of them together.</summary>
public sealed class Shower : Component
{
    private const string SoundId = "rain";

    /// <summary>From there the sound can hardly be heard.</summary>
    private const float Highest = 110;

    /// <summary>Clouds come before the first drops, and the rain can be heard from then on.</summary>
    private const float DropsFrom = 0.35f;

    private const float LightningAway = 190;

    /// <summary>Seconds from one flash to the next, or up to twice as many.</summary>
    private const double LeastPause = 14;

    private readonly List<RainLayer> _layers = [];
    private Node _sound = null!;
    private double _nextSound;
    private double _nextFlash;
    private Action? _whenOver;
    private float _part;

    /// <summary>Seconds until it rains as hard as it will, and as many until the sky is clear again.</summary>
    public float change { get; set; } = 12;

    /// <summary>How far the clouds cover the sky, 0 to 1.</summary>
    public float clouds { get; set; } = 0.85f;

    /// <summary>Lets the sky clear up, then calls back.</summary>
    public void End(Action whenOver) => _whenOver = whenOver;

    protected override void OnFirstFrame()
    {
        // It falls on the land, whoever looks at it.
        Node.SetParent(null);
        (Node.Position, Node.Rotation) = (default, Quaternion.Identity);
        Node.GetComponentsBelow(_layers);
        _sound = new Node("sound", Node);
    }

    protected override void OnFrame()
    {
        float step = (float)World.Clock.FrameTime / change;
        _part = Math.Clamp(_part + (_whenOver is null ? step : -step), 0, 1);
        World.Atmosphere.Overcast = clouds * Math.Min(1, _part / DropsFrom);
        float rain = Math.Clamp((_part - DropsFrom) / (1 - DropsFrom), 0, 1);
        foreach (var layer in _layers)
            layer.Strength = rain;
        Sound(rain);
        Flash(rain);
        if (_part == 0)
            _whenOver?.Invoke();
    }

    protected override void OnDestroyed()
    {
        World.Atmosphere.Overcast = 0;
        SoundControl.RemoveAudio(_sound);
    }

    /// <summary>Lightning far off, ahead of whoever looks, once it rains hard.</summary>
    private void Flash(float rain)
    {
        if (World.Clock.Time < _nextFlash || rain < 1 || Node.GetComponentBelow<LightningCurve>() is not { } lightning)
            return;
        if (_nextFlash > 0 && AudioListener.Active is { } eye)
        {
            var ahead = eye.Node.Forward with { Y = 0 };
            lightning.Node.Position = eye.Node.Position + (ahead * (LightningAway / ahead.Length()));
            lightning.StartLighning();
        }
        _nextFlash = World.Clock.Time + LeastPause + (Random.Shared.NextDouble() * LeastPause);
    }

    /// <summary>
    /// The sound hangs over the listener, far up while it only drizzles. It is asked for again and again, since a film silences it.
    /// </summary>
    private void Sound(float rain)
    {
        if (AudioListener.Active is { } ear)
            _sound.Position = ear.Node.Position + (Vector3.UnitY * (Highest * (1 - rain)));
        if (World.Clock.Time < _nextSound)
            return;
        _nextSound = World.Clock.Time + 1;
        SoundControl.PlayObjectAudio(_sound, SoundId, bCGAudio: false);
    }
}
