/*
 * Plays the sounds of the current scene from points that move with the listener. The first frame
 * turns the matching table rows into places, each with a node of its own; every later frame moves
 * these nodes and starts the sounds that are near and due; the end of the component removes both
 * sounds and nodes.
 */
using System.Globalization;
using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Presentation;

namespace Orrin.Client.Scene;

/// <summary>
/// Lets the role hear what its scene sounds like, or the player what a film shows of it. Each sound comes from the point of its way that
/// is nearest to who listens.
/// </summary>
public sealed class Surroundings : Component
{
    private readonly List<Place> _places = [];

    protected override void OnFirstFrame()
    {
        // Missing tables or unknown sounds give no places. The random first delay, between 0 and
        // the row's pause, keeps the sounds from starting together.
        foreach (var row in TemplateManager.GetTemplateData<SceneSoundsData>()?.GetAll() ?? [])
            if (row.SceneId == GameSceneManager.sceneID
                && TemplateManager.GetTemplateData<SoundsData>()?.OtherSounds.GetValueOrDefault(row.Sound) is { } sound)
                _places.Add(new(row, sound, [.. row.Way.Split(',').Select(ReadPoint)], new Node(row.Id)) { Next = World.Clock.Time
                    + (Random.Shared.NextDouble() * row.Pause) });
    }

    protected override void OnFrame()
    {
        var ear = (GameOrrin.cgCamera.OrNull() ?? Node).Position;
        foreach (var place in _places)
        {
            var point = place.NearestTo(new(ear.X, ear.Z));
            // The node takes the listener's height, so only the distance across the ground counts.
            place.Node.Position = new(point.X, ear.Y, point.Y);
            bool isNear = Vector3.Distance(place.Node.Position, ear) < place.Sound.maxDistance;
            // Only loops are stopped out of range; other sounds may play to their end.
            if (place.Sound.Loop && !isNear)
                SoundControl.RemoveAudio(place.Node);
            if (!isNear || World.Clock.Time < place.Next)
                continue;
            SoundControl.PlayObjectAudio(place.Node, place.Sound.Id, bCGAudio: true);
            // A loop is requested again after a second; another sound waits 0.5 to 1.5 times its
            // pause, so 5 to 15 seconds for a pause of 10.
            place.Next = World.Clock.Time + (place.Sound.Loop ? 1 : place.Row.Pause * (0.5 + Random.Shared.NextDouble()));
        }
    }

    protected override void OnDestroyed()
    {
        foreach (var place in _places)
        {
            SoundControl.RemoveAudio(place.Node);
            if (place.Node != null)
                place.Node.Destroy();
        }
    }

    private static Vector2 ReadPoint(string text)
    {
        string[] numbers = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return new(float.Parse(numbers[0], CultureInfo.InvariantCulture), float.Parse(numbers[1], CultureInfo.InvariantCulture));
    }

    private sealed record Place(SceneSoundTpl Row, SoundTpl Sound, Vector2[] Way, Node Node)
    {
        public double Next { get; set; }

        public Vector2 NearestTo(Vector2 role)
        {
            var nearest = Way[0];
            for (int i = 1; i < Way.Length; i++)
            {
                var along = Way[i] - Way[i - 1];
                // Projects the listener onto the stretch: from (0, 0) to (10, 0), a role at (4, 3)
                // gives 40 / 100 = 0.4 and the point (4, 0). Two equal points in a row give NaN,
                // which fails the comparison below, so the nearest point stays.
                var point = Way[i - 1] + (along * Math.Clamp(Vector2.Dot(role - Way[i - 1], along) / along.LengthSquared(), 0, 1));
                if (Vector2.DistanceSquared(point, role) < Vector2.DistanceSquared(nearest, role))
                    nearest = point;
            }

            return nearest;
        }
    }
}
