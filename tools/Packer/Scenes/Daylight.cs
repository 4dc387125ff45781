using System.Linq;
using System.Numerics;
using System.Threading.Tasks;
using Orrin.Packer.Scenery;

namespace Orrin.Packer.Scenes;

/// <summary>
/// Bakes the light that falls on the ground: shadows of the sun, and less light from the sky below trees and beside walls.
/// </summary>
internal sealed class Daylight
{
    private const int SunSize = 4096;
    private const int SkySize = 1024;
    private const int SkyLights = 20;

    /// <summary>Each moves blue by one of its 255 steps. Red and green then change only where blue does, which packs well.</summary>
    private const int SkySteps = 79;

    private const int Size = 2048;
    private const int HeightsSize = 1024;
    private const int LampsSize = 512;

    /// <summary>What the shader of the rain takes for the greatest height.</summary>
    private const float HighestThing = 128;

    /// <summary>How far a lamp lights the ground.</summary>
    private const float LampReach = 16;

    /// <summary>What is left of the sky's light at night, away from lamps.</summary>
    private const float Moonlight = 0.55f;

    private static readonly Vector3 s_lamp = new(0.9f, 0.46f, 0.1f);

    private readonly Land _land;
    private readonly float _night;
    private readonly float[] _lamps = new float[LampsSize * LampsSize];

    /// <summary>Light from all sides needs the ground only roughly.</summary>
    private const float CoarseGround = 6;

    private readonly List<(Vector3 A, Vector3 B, Vector3 C, int Leaf, Prop? Prop)> _triangles = [];
    private readonly SunView _sun;
    private readonly (SunView View, float Weight)[] _sky;

    /// <param name="night">From 0 by day to 1, when lamps light the ground.</param>
    public Daylight(Land land, IReadOnlyList<Thing> things, Vector3 towardsSun, float night)
    {
        (_land, _night) = (land, night);
        foreach (var thing in things)
        {
            Add(thing);
            foreach (var (place, strength) in night > 0 ? thing.Prop.Solid.Lamps : [])
                Shine(thing.ToWorld(place), strength * night);
        }
        _sun = new(towardsSun, SunSize, Land.Size);
        _sky = [.. Enumerable.Range(0, SkyLights).Select(MakeSkyLight)];
        Parallel.ForEach(_sky.Select(light => light.View).Prepend(_sun), view => Draw(view, view == _sun ? Land.Step : CoarseGround));
    }

    /// <summary>The lightmap: how much sky in its colours, how much sun in its opacity.</summary>
    public byte[] Bake()
    {
        const int coarse = Size / 2;
        float[] sky = new float[coarse * coarse];
        Parallel.For(0, coarse, row =>
        {
            for (int column = 0; column < coarse; column++)
                sky[row * coarse + column] = MathF.Round(SkyAt(GroundAt(column, row, coarse)) * SkySteps) / SkySteps;
        });
        return Grain.Paint(Size, Size, (column, row) =>
        {
            var place = GroundAt(column, row, Size);
            float open = sky[row / 2 * coarse + column / 2], sun = _sun.Reaching(place, bias: 0.25f, reach: 1);
            // Shaded ground takes on some blue of the sky.
            float light = 0.5f * float.Lerp(0.42f, 1.04f, open) * float.Lerp(1, Moonlight, _night);
            var lamps = s_lamp * LampsAt(place);
            return new(light * float.Lerp(0.92f, 1, open) + lamps.X, light * float.Lerp(0.96f, 1, open) + lamps.Y, light + lamps.Z, sun);
        });
    }

    private void Shine(Vector3 lamp, float strength)
    {
        const float scale = LampsSize / Land.Size;
        int reach = (int)(LampReach * scale) + 1, column = (int)((lamp.X + Land.Size / 2) * scale),
            row = (int)((lamp.Z + Land.Size / 2) * scale);
        for (int y = Math.Max(0, row - reach); y <= Math.Min(LampsSize - 1, row + reach); y++)
            for (int x = Math.Max(0, column - reach); x <= Math.Min(LampsSize - 1, column + reach); x++)
            {
                var place = Land.PlaceOf(x, y, LampsSize);
                float away = Vector3.Distance(lamp, new(place.X, _land.Height(place), place.Y)) / LampReach;
                if (away < 1)
                    _lamps[y * LampsSize + x] += 1.4f * strength * (1 - away) * (1 - away);
            }
    }

    /// <summary>Many lamps close together don't burn the ground out.</summary>
    private float LampsAt(Vector3 place)
    {
        if (_night == 0)
            return 0;
        float x = Math.Clamp((place.X / Land.Size + 0.5f) * LampsSize - 0.5f, 0, LampsSize - 1.01f),
            y = Math.Clamp((place.Z / Land.Size + 0.5f) * LampsSize - 0.5f, 0, LampsSize - 1.01f);
        int at = (int)y * LampsSize + (int)x;
        float light = float.Lerp(float.Lerp(_lamps[at], _lamps[at + 1], x % 1),
            float.Lerp(_lamps[at + LampsSize], _lamps[at + LampsSize + 1], x % 1), y % 1);
        return 1 - MathF.Exp(-light * 1.6f);
    }

    /// <summary>
    /// Where rain lands: the height of the highest solid thing in red and green, and in blue whether that is water. Leaves let it through.
    /// </summary>
    public byte[] BakeHeights()
    {
        var above = new SunView(Vector3.UnitY, HeightsSize, Land.Size);
        foreach (var (a, b, c, _, prop) in _triangles)
            if (prop is null)
                above.Draw(a, b, c);
        return Grain.Paint(HeightsSize, HeightsSize, (column, row) =>
        {
            float ground = _land.Height(Land.PlaceOf(column, row, HeightsSize)),
                height = MathF.Max(MathF.Max(ground, _land.Water), -above.DepthAt(column, row));
            // Three centimetres are fine enough, and pack well.
            int steps = (int)Math.Clamp(height / HighestThing * 4095, 1, 4095) << 4;
            return new((steps >> 8) / 255f, (steps & 255) / 255f, height <= _land.Water ? 1 : 0, 1);
        });
    }

    private static (SunView, float) MakeSkyLight(int number)
    {
        float height = 0.15f + 0.83f * (number + 0.5f) / SkyLights, radius = MathF.Sqrt(1 - height * height);
        var (sine, cosine) = MathF.SinCos(number * 2.399963f);
        return (new(new(cosine * radius, height, sine * radius), SkySize, Land.Size), height);
    }

    private void Add(Thing thing)
    {
        var solid = thing.Prop.Solid;
        for (int i = 0; i < solid.Craft.Count; i += 3)
            _triangles.Add((At(solid.Craft[i]), At(solid.Craft[i + 1]), At(solid.Craft[i + 2]), 0, null));
        for (int i = 0; i < solid.Leaves.Count; i += 3)
            _triangles.Add((At(solid.Leaves[i]), At(solid.Leaves[i + 1]), At(solid.Leaves[i + 2]), i, thing.Prop));
        Vector3 At(int corner) => thing.ToWorld(solid[corner]);
    }

    private void Draw(SunView view, float step)
    {
        const float half = Land.Size / 2;
        Vector3 At(float x, float z) => new(x, _land.Height(x, z), z);
        for (float x = -half; x < half; x += step)
            for (float z = -half; z < half; z += step)
            {
                Vector3 low = At(x, z), high = At(x + step, z + step);
                view.Draw(low, At(x, z + step), high);
                view.Draw(low, high, At(x + step, z));
            }
        foreach (var (a, b, c, leaf, prop) in _triangles)
        {
            if (prop is null)
            {
                view.Draw(a, b, c);
                continue;
            }
            var leaves = prop.Solid.Leaves;
            Vector2 first = prop.Solid.UvOf(leaves[leaf]), second = prop.Solid.UvOf(leaves[leaf + 1]) - first,
                third = prop.Solid.UvOf(leaves[leaf + 2]) - first;
            view.Draw(a, b, c, (u, v) => LeafPicture.IsLeaf(first + second * u + third * v));
        }
    }

    private float SkyAt(Vector3 place)
    {
        float sum = 0, all = 0;
        foreach (var (view, weight) in _sky)
        {
            sum += weight * view.Reaching(place, bias: 1.1f, reach: 1);
            all += weight;
        }
        return sum / all;
    }

    private Vector3 GroundAt(int column, int row, int size)
    {
        var place = Land.PlaceOf(column, row, size);
        return new(place.X, _land.Height(place) + 0.05f, place.Y);
    }
}
