using System.Linq;
using System.Numerics;
using System.Threading.Tasks;
using Orrin.Packer.Scenery;

namespace Orrin.Packer.Scenes;

/// <summary>Bakes the light on the ground, and a map of where rain lands.</summary>
internal sealed class Daylight
{
    private const int SunMapSize = 4096;
    private const int SkyMapSize = 1024;
    private const int SkyLightCount = 20;

    /// <summary>
    /// The sky's light is rounded to so many steps. By day, each of them changes blue by 1 of 255. Red and green then only change where
    /// blue does, which compresses well.
    /// </summary>
    private const int SkySteps = 79;

    private const int LightmapSize = 2048;
    private const int HeightMapSize = 1024;
    private const int LampMapSize = 512;

    /// <summary>The greatest height that the rain's shader can read from the map.</summary>
    private const float MaxHeight = 128;

    /// <summary>The distance up to which a lamp lights the ground.</summary>
    private const float LampRange = 16;

    /// <summary>The share of the sky's light that remains at night, away from lamps.</summary>
    private const float Moonlight = 0.55f;

    private static readonly Vector3 s_lampColor = new(0.9f, 0.46f, 0.1f);

    private readonly Land _land;
    private readonly float _night;
    private readonly float[] _lamps = new float[LampMapSize * LampMapSize];

    /// <summary>The size of the ground's squares in the shadow maps of the sky.</summary>
    private const float CoarseStep = 6;

    private readonly List<(Vector3 A, Vector3 B, Vector3 C, int Leaf, Prop? Prop)> _triangles = [];
    private readonly ShadowMap _sun;
    private readonly (ShadowMap View, float Weight)[] _sky;

    /// <param name="night">From 0 by day to 1 at night.</param>
    public Daylight(Land land, IReadOnlyList<Thing> things, Vector3 towardsSun, float night)
    {
        (_land, _night) = (land, night);
        foreach (var thing in things)
        {
            Add(thing);
            foreach (var (position, strength) in night > 0 ? thing.Prop.Solid.Lamps : [])
                AddLamp(thing.ToWorld(position), strength * night);
        }
        _sun = new(towardsSun, SunMapSize, Land.Size);
        _sky = [.. Enumerable.Range(0, SkyLightCount).Select(MakeSkyLight)];
        Parallel.ForEach(_sky.Select(light => light.View).Prepend(_sun), view => Draw(view, view == _sun ? Land.Step : CoarseStep));
    }

    /// <summary>The lightmap: light from the sky and from lamps as colour, light from the sun as alpha.</summary>
    public byte[] Bake()
    {
        const int coarse = LightmapSize / 2;
        float[] sky = new float[coarse * coarse];
        Parallel.For(0, coarse, row =>
        {
            for (int column = 0; column < coarse; column++)
                sky[row * coarse + column] = MathF.Round(SkyLightAt(GroundAt(column, row, coarse)) * SkySteps) / SkySteps;
        });
        return Grain.Paint(LightmapSize, LightmapSize, (column, row) =>
        {
            var position = GroundAt(column, row, LightmapSize);
            float skyShare = sky[row / 2 * coarse + column / 2], sun = _sun.LightAt(position, bias: 0.25f, blurRadius: 1);
            // Shaded ground gets some blue from the sky.
            float light = 0.5f * float.Lerp(0.42f, 1.04f, skyShare) * float.Lerp(1, Moonlight, _night);
            var lamps = s_lampColor * LampLightAt(position);
            return new(light * float.Lerp(0.92f, 1, skyShare) + lamps.X, light * float.Lerp(0.96f, 1, skyShare) + lamps.Y,
                light + lamps.Z, sun);
        });
    }

    private void AddLamp(Vector3 lamp, float strength)
    {
        const float scale = LampMapSize / Land.Size;
        int reach = (int)(LampRange * scale) + 1, column = (int)((lamp.X + Land.Size / 2) * scale),
            row = (int)((lamp.Z + Land.Size / 2) * scale);
        for (int y = Math.Max(0, row - reach); y <= Math.Min(LampMapSize - 1, row + reach); y++)
            for (int x = Math.Max(0, column - reach); x <= Math.Min(LampMapSize - 1, column + reach); x++)
            {
                var position = Land.PositionOf(x, y, LampMapSize);
                float distance = Vector3.Distance(lamp, new(position.X, _land.Height(position), position.Y)) / LampRange;
                if (distance < 1)
                    _lamps[y * LampMapSize + x] += 1.4f * strength * (1 - distance) * (1 - distance);
            }
    }

    /// <summary>The light of all lamps at a position. Many lamps together don't overexpose the ground.</summary>
    private float LampLightAt(Vector3 position)
    {
        if (_night == 0)
            return 0;
        float x = Math.Clamp((position.X / Land.Size + 0.5f) * LampMapSize - 0.5f, 0, LampMapSize - 1.01f),
            y = Math.Clamp((position.Z / Land.Size + 0.5f) * LampMapSize - 0.5f, 0, LampMapSize - 1.01f);
        int index = (int)y * LampMapSize + (int)x;
        float light = float.Lerp(float.Lerp(_lamps[index], _lamps[index + 1], x % 1),
            float.Lerp(_lamps[index + LampMapSize], _lamps[index + LampMapSize + 1], x % 1), y % 1);
        return 1 - MathF.Exp(-light * 1.6f);
    }

    /// <summary>
    /// A map of where rain lands: the height of the highest surface in red and green, and in blue whether that is water. Leaves don't stop
    /// the rain.
    /// </summary>
    public byte[] BakeHeights()
    {
        var topView = new ShadowMap(Vector3.UnitY, HeightMapSize, Land.Size);
        foreach (var (a, b, c, _, prop) in _triangles)
            if (prop is null)
                topView.Draw(a, b, c);
        return Grain.Paint(HeightMapSize, HeightMapSize, (column, row) =>
        {
            float ground = _land.Height(Land.PositionOf(column, row, HeightMapSize)),
                height = MathF.Max(MathF.Max(ground, _land.Water), -topView.DepthAt(column, row));
            // Steps of three centimetres are fine enough and compress well.
            int steps = (int)Math.Clamp(height / MaxHeight * 4095, 1, 4095) << 4;
            return new((steps >> 8) / 255f, (steps & 255) / 255f, height <= _land.Water ? 1 : 0, 1);
        });
    }

    private static (ShadowMap, float) MakeSkyLight(int number)
    {
        float height = 0.15f + 0.83f * (number + 0.5f) / SkyLightCount, radius = MathF.Sqrt(1 - height * height);
        var (sine, cosine) = MathF.SinCos(number * 2.399963f);
        return (new(new(cosine * radius, height, sine * radius), SkyMapSize, Land.Size), height);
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

    private void Draw(ShadowMap view, float step)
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
            view.Draw(a, b, c, (u, v) => LeafPicture.IsOpaque(first + second * u + third * v));
        }
    }

    private float SkyLightAt(Vector3 position)
    {
        float sum = 0, totalWeight = 0;
        foreach (var (view, weight) in _sky)
        {
            sum += weight * view.LightAt(position, bias: 1.1f, blurRadius: 1);
            totalWeight += weight;
        }
        return sum / totalWeight;
    }

    private Vector3 GroundAt(int column, int row, int size)
    {
        var position = Land.PositionOf(column, row, size);
        return new(position.X, _land.Height(position) + 0.05f, position.Y);
    }
}
