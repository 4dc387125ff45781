using System.Numerics;
using Orrin.Engine;
using static Orrin.Packer.Scenery.Grain;

namespace Orrin.Packer.Scenery;

/// <summary>A roof over a rectangle: steeper at the ridge than at the eaves, with corners that turn up.</summary>
/// <param name="Width">From eave to eave, along the ridge.</param>
/// <param name="Depth">From eave to eave, across the ridge.</param>
/// <param name="Rise">From the eaves to the ridge.</param>
/// <param name="Ridge">Length of the ridge; 0 for a pyramid.</param>
internal sealed record Roof(float Width, float Depth, float Rise, float Ridge)
{
    private const float Thickness = 0.16f;

    public Color Color { get; init; } = Rgb(0x5E7480);

    public Color RidgeColor { get; init; } = Rgb(0x8D958F);

    public Color FinialColor { get; init; } = Rgb(0xC99A4A);

    public Strip Cover { get; init; } = Strip.Roof;

    /// <summary>How far the corners turn up.</summary>
    public float Lift { get; init; } = 0.7f;

    /// <summary>The roof with its eaves at height 0.</summary>
    public void Build(Solid solid)
    {
        float slope = MathF.Sqrt(Depth * Depth / 4 + Rise * Rise);
        for (int side = 0; side < 4; side++)
        {
            int slopeSide = side;
            float length = side % 2 == 0 ? Width : Depth;
            solid.Sheet((u, v) => Surface(slopeSide, u, v), 10, Math.Max(4, (int)slope), Cover, Color, new(length, slope));
            // The underside and the edge are seen from below.
            solid.Sheet((u, v) => Surface(slopeSide, 1 - u, v) - new Vector3(0, Thickness, 0), 8, 3, Strip.Planks, Rgb(0x7A4A38),
                new(length, 1));
            solid.Sheet((u, v) => Surface(slopeSide, u, 0) - new Vector3(0, Thickness * (1 - v), 0), 10, 1, Strip.Plain,
                RidgeColor.Bright(0.8f), new(length, Thickness));
            if (Cover != Strip.Thatch)
                Hip(solid, slopeSide);
        }
        if (Cover == Strip.Thatch)
            solid.Tube([(new(-Ridge / 2 - 0.2f, Rise, 0), 0.2f), (new(Ridge / 2 + 0.2f, Rise, 0), 0.2f)],
                6, Strip.Thatch, Color.Bright(0.9f));
        else if (Ridge > 0)
            MainRidge(solid);
        else
            Finial(solid);
    }

    /// <summary>A point of one of the four slopes: front, right, back and left; v runs up.</summary>
    private Vector3 Surface(int side, float u, float v)
    {
        float along = u * 2 - 1;
        bool isLong = side % 2 == 0;
        var (halfLength, across) = isLong ? (Width / 2, Depth / 2) : (Depth / 2, Width / 2);
        float ridge = isLong ? Ridge / 2 : 0, top = isLong ? 0 : Ridge / 2;
        // Eaves swing a little outwards to the corners, too.
        float corner = MathF.Pow(MathF.Abs(along), 4) * (1 - v) * (1 - v);
        var point = new Vector2(along * float.Lerp(halfLength, ridge, v), -float.Lerp(across, top, v)) * (1 + 0.035f * corner);
        float y = Rise * (0.62f * v + 0.38f * v * v * v) + Lift * corner * corner;
        return side switch
        {
            0 => new(point.X, y, point.Y),
            1 => new(-point.Y, y, point.X),
            2 => new(-point.X, y, -point.Y),
            _ => new(point.Y, y, -point.X),
        };
    }

    private void Hip(Solid solid, int side)
    {
        var rings = new (Vector3, float)[7];
        float radius = Math.Min(0.13f, Width * 0.018f);
        for (int i = 0; i < rings.Length; i++)
            rings[i] = (Surface(side, 1, i / 6f * 0.98f) + new Vector3(0, 0.5f * radius, 0), i == 0 ? 0.5f * radius : radius);
        solid.Tube(rings, 5, Strip.Plain, RidgeColor);
    }

    private void MainRidge(Solid solid)
    {
        float halfLength = Ridge / 2 + 0.25f;
        solid.Sheet((u, v) => RidgeAt(u * 2 - 1, halfLength) + new Vector3(0, 0.42f * v - 0.1f, -0.11f), 8, 1,
            Strip.Plain, RidgeColor, new(Ridge, 0.5f));
        solid.Sheet((u, v) => RidgeAt(1 - u * 2, halfLength) + new Vector3(0, 0.42f * v - 0.1f, 0.11f), 8, 1,
            Strip.Plain, RidgeColor, new(Ridge, 0.5f));
        solid.Sheet((u, v) => RidgeAt(u * 2 - 1, halfLength) + new Vector3(0, 0.32f, v * 0.3f - 0.15f), 8, 1, Strip.Plain,
            RidgeColor.Bright(1.1f), new(Ridge, 0.3f));
        foreach (int end in (ReadOnlySpan<int>)[-1, 1])
            solid.Tube([(new(end * halfLength, Rise - 0.1f, 0), 0.2f), (new(end * (halfLength + 0.12f), Rise + 0.45f, 0), 0.15f),
                (new(end * (halfLength - 0.05f), Rise + 0.85f, 0), 0.03f)], 6, Strip.Plain, RidgeColor.Bright(1.05f));
    }

    private Vector3 RidgeAt(float along, float halfLength) => new(along * halfLength, Rise + 0.22f * MathF.Pow(MathF.Abs(along), 3), 0);

    private void Finial(Solid solid) => solid.At(new(0, Rise, 0), 0, () => solid.Tube(
        [
            (new(0, -0.15f, 0), 0.34f), (new(0, 0.12f, 0), 0.3f), (new(0, 0.2f, 0), 0.14f), (new(0, 0.42f, 0), 0.24f),
            (new(0, 0.62f, 0), 0.14f), (new(0, 1, 0), 0.02f),
        ], 8, Strip.Plain, FinialColor), scale: Math.Min(1, Width / 6));
}
