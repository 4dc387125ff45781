using System.Linq;
using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine;
using Orrin.Packer.Modelling;
using Orrin.Packer.Scenery;

namespace Orrin.Packer.Scenes;

/// <summary>
/// Places things on the land: single ones, rows along a path, groups, and woods wherever there is space. The same description always gives
/// the same scene.
/// </summary>
internal sealed class Furnishing(Land land, int seed)
{
    private const float MaxTreeSteepness = 0.38f;

    /// <summary>Woods that are only seen from afar also grow on slopes that nobody can climb.</summary>
    private const float MaxFarTreeSteepness = 0.56f;

    /// <summary>The width of the cells in which things are looked up by their position.</summary>
    private const int CellSize = 16;

    private readonly Random _random = new(seed);
    private readonly Dictionary<(int X, int Z), List<Thing>> _cells = [];
    private readonly List<Thing> _things = [];

    public IReadOnlyList<Thing> Things => _things;

    public void Add(SceneElement element)
    {
        switch (element.Name)
        {
            case "Put": PlaceSingle(element); break;
            case "Row": PlaceRow(element); break;
            case "Group": PlaceGroup(element); break;
            case "Woods": PlaceWoods(element); break;
            default: throw element.Fault("is unknown: there are Put, Row, Group and Woods");
        }
    }

    /// <summary>Places one thing, or one at each of several positions.</summary>
    private void PlaceSingle(SceneElement element)
    {
        string name = NameOf(element, element.Text("name"));
        var positions = element.Has("at") ? [element.Point("at")] : element.Points;
        var (turn, scale, lift) = (element.Number("turn", 0), element.Number("scale", 1), element.Number("lift", 0));
        var baseHeight = BaseHeightOf(element);
        foreach (var position in element.RejectUnknown(positions))
            AddThing(new(name, new(position.X, baseHeight(name, position, turn, scale) + lift, position.Y), turn, scale));
    }

    /// <summary>Places things side by side along a path. Without a turn, they face to its side.</summary>
    private void PlaceRow(SceneElement element)
    {
        string[] names = NamesOf(element);
        var path = new SmoothPath(element.Points);
        var (step, turn, side, scale, lift) =
            (element.Number("step"), element.Number("turn", 0), element.Number("side", 0), element.Number("scale", 1),
                element.Number("lift", 0));
        var baseHeight = BaseHeightOf(element);
        int number = 0;
        foreach (var (point, direction) in element.RejectUnknown(path.Walk(step)))
        {
            string name = names[number++ % names.Length];
            float angle = turn - MathF.Atan2(direction.Y, direction.X) / Angles.DegreesToRadians;
            var position = point + new Vector2(-direction.Y, direction.X) * side;
            AddThing(new(name, new(position.X, baseHeight(name, position, angle, scale) + lift, position.Y), angle, scale));
        }
    }

    private void PlaceGroup(SceneElement element)
    {
        string[] names = NamesOf(element);
        var (centre, radius, count) = (element.Point("at"), element.Number("radius"), (int)element.Number("count"));
        bool isWet = IsOnWater(element);
        element.RejectUnknown(true);
        for (int tries = 0; tries < 12 * count && count > 0; tries++)
        {
            var (sine, cosine) = MathF.SinCos(_random.NextSingle() * MathF.Tau);
            if (TryPlant(names[_random.Next(names.Length)],
                centre + new Vector2(cosine, sine) * radius * MathF.Sqrt(_random.NextSingle()), isWet))
                count--;
        }
    }

    /// <summary>Scatters things in patches all over a rectangle or the whole scene, between two heights and outside a circle.</summary>
    private void PlaceWoods(SceneElement element)
    {
        string[] names = NamesOf(element);
        var (centre, size) = (element.Point("at", Vector2.Zero), element.Point("size", new(Land.Size - 12)));
        var (step, cover, from, to) =
            (element.Number("step"), element.Number("cover", 0.5f), element.Number("from", 0), element.Number("to", 1000));
        float minDistance = element.Number("outside", 0);
        element.RejectUnknown(true);
        string[] trees = [.. names.Where(IsTree)];
        for (float z = -size.Y / 2; z < size.Y / 2; z += step)
            for (float x = -size.X / 2; x < size.X / 2; x += step)
            {
                var position = centre + new Vector2(x, z) + new Vector2(_random.NextSingle(), _random.NextSingle()) * step;
                float patch = Curves.Noise(new(position / 42, seed)) * 0.6f + Curves.Noise(new(position / 17, 3)) * 0.25f + 0.5f;
                string name = names[_random.Next(names.Length)];
                if (IsTree(name))
                    name = trees[(int)(GroveAt(position) * trees.Length)];
                if (patch < cover && position.Length() > minDistance
                    && land.Height(position) is var height && height >= from && height <= to)
                    TryPlant(name, position, isWet: false);
            }
    }

    private static bool IsTree(string name) => Trees.All.TryGetValue(name, out var plant) && plant.Size != StaticUnitType.Small;

    /// <summary>
    /// Selects a kind of tree, from 0 to below 1. The value is similar for neighbours, so that mostly trees of one kind stand together.
    /// </summary>
    private float GroveAt(Vector2 position)
    {
        float grove = Curves.Noise(new(position / 31, seed + 8)) + 0.3f * (Grain.Hash((int)position.X, (int)position.Y, seed) - 0.5f);
        return 1 / (1 + MathF.Exp(-7 * grove)) * 0.999f;
    }

    private bool TryPlant(string name, Vector2 position, bool isWet)
    {
        float scale = 0.82f + 0.4f * _random.NextSingle(), turn = _random.NextSingle() * 360, radius = Props.All[name].ClearRadius * scale;
        if (MathF.Abs(position.X) > Land.Size / 2 - 3 || MathF.Abs(position.Y) > Land.Size / 2 - 3)
            return false;
        float depth = land.Water - land.Height(position);
        float maxSteepness = Props.All[name].IsMerged ? MaxFarTreeSteepness : MaxTreeSteepness;
        bool fits = isWet ? depth > 0.25f : depth < -0.5f && land.Steepness(position) < maxSteepness && land.Openness(position) < 0.05f;
        if (!fits || IsOccupied(position, radius) || (Props.All[name].IsMerged && IsSeenFromNear(position)))
            return false;
        float baseHeight = isWet ? land.Water : land.Height(position) - 0.06f;
        AddThing(new(name, new(position.X, baseHeight, position.Y), turn, scale));
        return true;
    }

    /// <summary>The trees of distant woods are too coarse to stand beside a road.</summary>
    private bool IsSeenFromNear(Vector2 position) => Enumerable.Range(0, 12).Any(i =>
        land.Openness(position + new Vector2(MathF.Cos(i * 2.4f), MathF.Sin(i * 2.4f)) * (4 + i)) > 0.05f);

    private void AddThing(Thing thing)
    {
        _things.Add(thing);
        var cell = CellOf(new(thing.Position.X, thing.Position.Z));
        if (!_cells.TryGetValue(cell, out var things))
            _cells.Add(cell, things = []);
        things.Add(thing);
    }

    private bool IsOccupied(Vector2 position, float radius)
    {
        var (column, row) = CellOf(position);
        for (int x = column - 2; x <= column + 2; x++)
            for (int z = row - 2; z <= row + 2; z++)
                if (_cells.TryGetValue((x, z), out var things)
                    && things.Exists(other => Vector2.Distance(new(other.Position.X, other.Position.Z), position) < radius + other.Reach))
                    return true;
        return false;
    }

    private static (int X, int Z) CellOf(Vector2 position) =>
        ((int)MathF.Floor(position.X / CellSize), (int)MathF.Floor(position.Y / CellSize));

    /// <summary>The ground's height for a thing: for bridges the average at their ends, for others that under their middle.</summary>
    private float GroundHeightFor(string name, Vector2 position, float turn, float scale)
    {
        if (Props.All[name].Decks.FirstOrDefault(deck => deck.IsUpper) is not { } deck)
            return land.Height(position);
        var thing = new Thing(name, new(position.X, 0, position.Y), turn, scale);
        Vector3 first = thing.ToWorld(new(-deck.Area.Width / 2, 0, 0)), last = thing.ToWorld(new(deck.Area.Width / 2, 0, 0));
        return (land.Height(first.X, first.Z) + land.Height(last.X, last.Z)) / 2;
    }

    /// <summary>Returns a function for the height of things: that of the ground, of the water, or the one that the element gives.</summary>
    private Func<string, Vector2, float, float, float> BaseHeightOf(SceneElement element)
    {
        if (IsOnWater(element))
            return (_, _, _, _) => land.Water;
        float height = element.Number("height", float.NaN);
        return float.IsNaN(height) ? GroundHeightFor : (_, _, _, _) => height;
    }

    private static bool IsOnWater(SceneElement element) => element.Text("on", "ground") == "water";

    private static string[] NamesOf(SceneElement element) =>
        [.. element.Text("name").Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name => NameOf(element, name))];

    private static string NameOf(SceneElement element, string name) =>
        Props.All.ContainsKey(name) ? name
            : throw element.Fault($"can't put \"{name}\"; there are {string.Join(", ", Props.All.Keys.Order())}");
}
