using System.Linq;
using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine;
using Orrin.Packer.Modelling;
using Orrin.Packer.Scenery;

namespace Orrin.Packer.Scenes;

/// <summary>
/// Puts things on the land: single ones, rows along a way, groups, and woods wherever there is room. The same
/// description gives the same scene.
/// </summary>
internal sealed class Furnishing(Land land, int seed)
{
    private const float SteepestForTrees = 0.38f;

    /// <summary>Woods that are only seen from afar cling to slopes that nobody climbs.</summary>
    private const float SteepestForFarTrees = 0.56f;

    /// <summary>No thing needs more room to one side.</summary>
    private const int CellSize = 16;

    private readonly Random _random = new(seed);
    private readonly Dictionary<(int X, int Z), List<Thing>> _cells = [];
    private readonly List<Thing> _things = [];

    public IReadOnlyList<Thing> Things => _things;

    public void Add(SceneElement text)
    {
        switch (text.Name)
        {
            case "Put": Put(text); break;
            case "Row": PutRow(text); break;
            case "Group": PutGroup(text); break;
            case "Woods": PutWoods(text); break;
            default: throw text.Fault("is unknown: there are Put, Row, Group and Woods");
        }
    }

    /// <summary>One thing, or one at each of several places.</summary>
    private void Put(SceneElement text)
    {
        string name = NameOf(text, text.Text("name"));
        var places = text.Has("at") ? [text.Point("at")] : text.Points;
        var (turn, scale, lift) = (text.Number("turn", 0), text.Number("scale", 1), text.Number("lift", 0));
        var foot = FootOf(text);
        foreach (var place in text.Done(places))
            Place(new(name, new(place.X, foot(name, place, turn, scale) + lift, place.Y), turn, scale));
    }

    /// <summary>Things side by side along a way, their right sides ahead.</summary>
    private void PutRow(SceneElement text)
    {
        string[] names = NamesOf(text);
        var way = new Way(text.Points);
        var (step, turn, side, scale, lift) =
            (text.Number("step"), text.Number("turn", 0), text.Number("side", 0), text.Number("scale", 1), text.Number("lift", 0));
        var foot = FootOf(text);
        int number = 0;
        foreach (var (place, direction) in text.Done(way.Walk(step)))
        {
            string name = names[number++ % names.Length];
            float own = turn - MathF.Atan2(direction.Y, direction.X) / Angles.DegreesToRadians;
            var beside = place + new Vector2(-direction.Y, direction.X) * side;
            Place(new(name, new(beside.X, foot(name, beside, own, scale) + lift, beside.Y), own, scale));
        }
    }

    private void PutGroup(SceneElement text)
    {
        string[] names = NamesOf(text);
        var (at, radius, count) = (text.Point("at"), text.Number("radius"), (int)text.Number("count"));
        bool isWet = IsOnWater(text);
        text.Done(true);
        for (int tries = 0; tries < 12 * count && count > 0; tries++)
        {
            var (sine, cosine) = MathF.SinCos(_random.NextSingle() * MathF.Tau);
            if (TryPlant(names[_random.Next(names.Length)],
                at + new Vector2(cosine, sine) * radius * MathF.Sqrt(_random.NextSingle()), isWet))
                count--;
        }
    }

    /// <summary>Trees in patches all over a rectangle, or the whole scene, between two heights and outside of a circle.</summary>
    private void PutWoods(SceneElement text)
    {
        string[] names = NamesOf(text);
        var (at, size) = (text.Point("at", Vector2.Zero), text.Point("size", new(Land.Size - 12)));
        var (step, cover, from, to) = (text.Number("step"), text.Number("cover", 0.5f), text.Number("from", 0), text.Number("to", 1000));
        float outside = text.Number("outside", 0);
        text.Done(true);
        string[] trees = [.. names.Where(IsTree)];
        for (float z = -size.Y / 2; z < size.Y / 2; z += step)
            for (float x = -size.X / 2; x < size.X / 2; x += step)
            {
                var place = at + new Vector2(x, z) + new Vector2(_random.NextSingle(), _random.NextSingle()) * step;
                float patch = Curves.Noise(new(place / 42, seed)) * 0.6f + Curves.Noise(new(place / 17, 3)) * 0.25f + 0.5f;
                string name = names[_random.Next(names.Length)];
                if (IsTree(name))
                    name = trees[(int)(GroveAt(place) * trees.Length)];
                if (patch < cover && place.Length() > outside && land.Height(place) is var height && height >= from && height <= to)
                    TryPlant(name, place, isWet: false);
            }
    }

    private static bool IsTree(string name) => Trees.All.TryGetValue(name, out var plant) && plant.Size != StaticUnitType.Small;

    /// <summary>From 0 to below 1, much the same for neighbours: trees of one kind stand together, and some stray.</summary>
    private float GroveAt(Vector2 place)
    {
        float grove = Curves.Noise(new(place / 31, seed + 8)) + 0.3f * (Grain.Hash((int)place.X, (int)place.Y, seed) - 0.5f);
        return 1 / (1 + MathF.Exp(-7 * grove)) * 0.999f;
    }

    private bool TryPlant(string name, Vector2 place, bool isWet)
    {
        float scale = 0.82f + 0.4f * _random.NextSingle(), turn = _random.NextSingle() * 360, room = Props.All[name].Reach * scale;
        if (MathF.Abs(place.X) > Land.Size / 2 - 3 || MathF.Abs(place.Y) > Land.Size / 2 - 3)
            return false;
        float deep = land.Water - land.Height(place);
        float steepest = Props.All[name].IsMerged ? SteepestForFarTrees : SteepestForTrees;
        bool fits = isWet ? deep > 0.25f : deep < -0.5f && land.Steepness(place) < steepest && land.Openness(place) < 0.05f;
        if (!fits || IsTaken(place, room) || (Props.All[name].IsMerged && IsSeenFromNear(place)))
            return false;
        float foot = isWet ? land.Water : land.Height(place) - 0.06f;
        Place(new(name, new(place.X, foot, place.Y), turn, scale));
        return true;
    }

    /// <summary>The trees of far woods are too coarse to stand beside a road.</summary>
    private bool IsSeenFromNear(Vector2 place) => Enumerable.Range(0, 12).Any(i =>
        land.Openness(place + new Vector2(MathF.Cos(i * 2.4f), MathF.Sin(i * 2.4f)) * (4 + i)) > 0.05f);

    private void Place(Thing thing)
    {
        _things.Add(thing);
        var cell = CellOf(new(thing.Place.X, thing.Place.Z));
        if (!_cells.TryGetValue(cell, out var things))
            _cells.Add(cell, things = []);
        things.Add(thing);
    }

    private bool IsTaken(Vector2 place, float room)
    {
        var (column, row) = CellOf(place);
        for (int x = column - 2; x <= column + 2; x++)
            for (int z = row - 2; z <= row + 2; z++)
                if (_cells.TryGetValue((x, z), out var things)
                    && things.Exists(other => Vector2.Distance(new(other.Place.X, other.Place.Z), place) < room + other.Reach))
                    return true;
        return false;
    }

    private static (int X, int Z) CellOf(Vector2 place) => ((int)MathF.Floor(place.X / CellSize), (int)MathF.Floor(place.Y / CellSize));

    /// <summary>Bridges lie on the ground at their ends, everything else on that under its middle.</summary>
    private float Foot(string name, Vector2 place, float turn, float scale)
    {
        if (Props.All[name].Decks.FirstOrDefault(deck => deck.IsUpper) is not { } deck)
            return land.Height(place);
        var thing = new Thing(name, new(place.X, 0, place.Y), turn, scale);
        Vector3 first = thing.ToWorld(new(-deck.Area.Width / 2, 0, 0)), last = thing.ToWorld(new(deck.Area.Width / 2, 0, 0));
        return (land.Height(first.X, first.Z) + land.Height(last.X, last.Z)) / 2;
    }

    /// <summary>Things stand on the ground, on the water, or at a height that the author gives.</summary>
    private Func<string, Vector2, float, float, float> FootOf(SceneElement text)
    {
        if (IsOnWater(text))
            return (_, _, _, _) => land.Water;
        float height = text.Number("height", float.NaN);
        return float.IsNaN(height) ? Foot : (_, _, _, _) => height;
    }

    private static bool IsOnWater(SceneElement text) => text.Text("on", "ground") == "water";

    private static string[] NamesOf(SceneElement text) =>
        [.. text.Text("name").Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name => NameOf(text, name))];

    private static string NameOf(SceneElement text, string name) =>
        Props.All.ContainsKey(name) ? name
            : throw text.Fault($"can't put \"{name}\"; there are {string.Join(", ", Props.All.Keys.Order())}");
}
