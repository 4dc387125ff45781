using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Engine.Sound;

namespace Orrin.Client.Scene.Weather;

/// <summary>A shower that comes and goes, with clouds, drops, splashes and their sound.</summary>
public sealed class Shower : Component
{
    private const string SoundId = "rain";

    /// <summary>At this height above the listener the sound is silent.</summary>
    private const float MaxSoundHeight = 110;

    /// <summary>The part of the shower's progress at which the first drops fall. Until then only the clouds grow.</summary>
    private const float RainStart = 0.35f;

    private const float LightningDistance = 190;

    /// <summary>The time from one flash to the next is between this and twice as long.</summary>
    private const double MinPauseSeconds = 14;

    private readonly List<RainLayer> _layers = [];
    private Node _sound = null!;
    private double _nextSoundTime;
    private double _nextFlashTime;
    private Action? _onEnded;
    private float _progress;

    /// <summary>The seconds until the rain has its full strength, and again until the sky is clear.</summary>
    public float change { get; set; } = 12;

    /// <summary>How far the clouds cover the sky, 0 to 1.</summary>
    public float clouds { get; set; } = 0.85f;

    /// <summary>Lets the sky clear up, then calls back.</summary>
    public void End(Action onEnded) => _onEnded = onEnded;

    protected override void OnFirstFrame()
    {
        // Rain belongs to the world and not to the viewer.
        Node.SetParent(null);
        (Node.Position, Node.Rotation) = (default, Quaternion.Identity);
        Node.GetComponentsBelow(_layers);
        _sound = new Node("sound", Node);
    }

    protected override void OnFrame()
    {
        float step = (float)World.Clock.FrameTime / change;
        _progress = Math.Clamp(_progress + (_onEnded is null ? step : -step), 0, 1);
        World.Atmosphere.Overcast = clouds * Math.Min(1, _progress / RainStart);
        float rain = Math.Clamp((_progress - RainStart) / (1 - RainStart), 0, 1);
        foreach (var layer in _layers)
            layer.Strength = rain;
        UpdateSound(rain);
        UpdateLightning(rain);
        if (_progress == 0)
            _onEnded?.Invoke();
    }

    protected override void OnDestroyed()
    {
        World.Atmosphere.Overcast = 0;
        SoundControl.RemoveAudio(_sound);
    }

    /// <summary>Starts a distant lightning ahead of the viewer now and then, while it rains hard.</summary>
    private void UpdateLightning(float rain)
    {
        if (World.Clock.Time < _nextFlashTime || rain < 1 || Node.GetComponentBelow<LightningCurve>() is not { } lightning)
            return;
        if (_nextFlashTime > 0 && AudioListener.Active is { } listener)
        {
            var ahead = listener.Node.Forward with { Y = 0 };
            lightning.Node.Position = listener.Node.Position + (ahead * (LightningDistance / ahead.Length()));
            lightning.StartLighning();
        }
        _nextFlashTime = World.Clock.Time + MinPauseSeconds + (Random.Shared.NextDouble() * MinPauseSeconds);
    }

    /// <summary>
    /// The sound comes from above the listener, from far up while it only drizzles. It is requested every second, since it can't start
    /// during a cutscene.
    /// </summary>
    private void UpdateSound(float rain)
    {
        if (AudioListener.Active is { } listener)
            _sound.Position = listener.Node.Position + (Vector3.UnitY * (MaxSoundHeight * (1 - rain)));
        if (World.Clock.Time < _nextSoundTime)
            return;
        _nextSoundTime = World.Clock.Time + 1;
        SoundControl.PlayObjectAudio(_sound, SoundId, bCGAudio: false);
    }
}
