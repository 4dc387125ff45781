/*
 * Turns the sound rows of the current scene into sources once, on the first frame, and then moves
 * and plays them on every frame. Each source has its own node, which follows the listener along
 * the path, and a NextTime before which it isn't played. The nodes are created here, so they are
 * also destroyed here.
 */
using System.Globalization;
using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Presentation;

namespace Orrin.Client.Scene;

/// <summary>
/// Plays the ambient sounds of the scene. Each one comes from the point of its path that is nearest to the listener: the player's role, or
/// a cutscene's camera.
/// </summary>
public sealed class AmbientSounds : Component
{
    private readonly List<Source> _sources = [];

    protected override void OnFirstFrame()
    {
        // Rows of other scenes, or with an unknown sound, are skipped. The random first time keeps
        // the sources from all starting together.
        foreach (var row in TemplateManager.GetTemplateData<SceneSoundsData>()?.GetAll() ?? [])
            if (row.SceneId == GameSceneManager.sceneID
                && TemplateManager.GetTemplateData<SoundsData>()?.OtherSounds.GetValueOrDefault(row.Sound) is { } sound)
                _sources.Add(new(row, sound, [.. row.Way.Split(',').Select(ReadPoint)], new Node(row.Id)) { NextTime = World.Clock.Time
                    + (Random.Shared.NextDouble() * row.Pause) });
    }

    protected override void OnFrame()
    {
        var listener = (GameOrrin.cgCamera.OrNull() ?? Node).Position;
        foreach (var source in _sources)
        {
            var point = source.NearestTo(new(listener.X, listener.Z));
            // The source takes the listener's height, so only the horizontal distance counts for
            // the range.
            source.Node.Position = new(point.X, listener.Y, point.Y);
            bool isNear = Vector3.Distance(source.Node.Position, listener) < source.Sound.maxDistance;
            if (source.Sound.Loop && !isNear)
                SoundControl.RemoveAudio(source.Node);
            if (!isNear || World.Clock.Time < source.NextTime)
                continue;
            SoundControl.PlayObjectAudio(source.Node, source.Sound.Id, bCGAudio: true);
            // With a Pause of 10, a sound that doesn't loop is due again after 5 to 15. While the
            // listener is out of range NextTime stays as it is, so an overdue sound plays as soon
            // as the listener is near.
            source.NextTime = World.Clock.Time + (source.Sound.Loop ? 1 : source.Row.Pause * (0.5 + Random.Shared.NextDouble()));
        }
    }

    protected override void OnDestroyed()
    {
        foreach (var source in _sources)
        {
            SoundControl.RemoveAudio(source.Node);
            if (source.Node != null)
                source.Node.Destroy();
        }
    }

    /// <summary>
    /// Reads "3 -4.5" as x 3 and z -4.5, with a decimal point whatever the system's culture is.
    /// Fewer than two numbers throw.
    /// </summary>
    private static Vector2 ReadPoint(string text)
    {
        string[] numbers = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return new(float.Parse(numbers[0], CultureInfo.InvariantCulture), float.Parse(numbers[1], CultureInfo.InvariantCulture));
    }

    private sealed record Source(SceneSoundTpl Row, SoundTpl Sound, Vector2[] Path, Node Node)
    {
        public double NextTime { get; set; }

        public Vector2 NearestTo(Vector2 listener)
        {
            var nearest = Path[0];
            for (int i = 1; i < Path.Length; i++)
            {
                var step = Path[i] - Path[i - 1];
                // Projects the listener onto the segment and clamps to its ends. From (0, 0) to
                // (10, 0), a listener at (4, 3) gives 40 / 100 = 0.4, so (4, 0); one at (14, 3)
                // gives 1.4, clamped to 1, so (10, 0). Two equal points give NaN, which fails the
                // comparison below and leaves the nearest point unchanged.
                var point = Path[i - 1] + (step * Math.Clamp(Vector2.Dot(listener - Path[i - 1], step) / step.LengthSquared(), 0, 1));
                if (Vector2.DistanceSquared(point, listener) < Vector2.DistanceSquared(nearest, listener))
                    nearest = point;
            }

            return nearest;
        }
    }
}
