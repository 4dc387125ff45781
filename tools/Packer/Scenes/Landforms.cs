using System.Linq;
using System.Numerics;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Scenes;

/// <summary>One of the forms that make up a scene's ground. Each one changes the heights of those before it.</summary>
internal abstract class Landform
{
    /// <summary>The index of its ground texture, or -1.</summary>
    public int Texture { get; init; } = -1;

    /// <summary>Whether the form is open ground, where no woods grow.</summary>
    public bool IsOpen { get; init; }

    /// <param name="texture">The ground texture that the element names, or -1.</param>
    public static Landform Read(SceneElement element, float water, int texture)
    {
        bool isOpen = element.Text("open", "yes") == "yes";
        return element.RejectUnknown<Landform>(element.Name switch
        {
            "Rolling" => new Rolling(element),
            "Rim" => new Rim(element),
            "Slope" => new Slope(element),
            "Hill" => new Hill(element),
            "Terrace" => new Terrace(element) { Texture = texture, IsOpen = isOpen },
            "Road" => new Road(element) { Texture = texture, IsOpen = true },
            "River" => new River(element, water),
            "Lake" => new Lake(element, water),
            _ => throw element.Fault("is no landform: there are Rolling, Rim, Slope, Hill, Terrace, Road, River and Lake"),
        });
    }

    /// <summary>Returns the new height at a position, from the height before this form.</summary>
    public abstract float Shape(Vector2 position, float height);

    /// <summary>How much a terrace or a road covers a position, 0 to 1. Other forms return 0.</summary>
    public abstract float Cover(Vector2 position);

    /// <summary>Called once, with the heights before this form.</summary>
    public virtual void Prepare(Func<Vector2, float> ground)
    {
    }

    /// <summary>Soft noise from -1 to 1 with hills of the given width.</summary>
    protected static float Noise(Vector2 position, float width, float seed = 0)
    {
        var point = new Vector3(position.X / width, position.Y / width, seed);
        return Curves.Noise(point) * 0.68f + Curves.Noise(point * 2.1f + new Vector3(9)) * 0.24f
            + Curves.Noise(point * 4.3f + new Vector3(5)) * 0.08f;
    }
}

/// <summary>Waves all over the scene.</summary>
internal sealed class Rolling(SceneElement element) : Landform
{
    private readonly float _height = element.Number("height"), _width = element.Number("width", 60), _seed = element.Number("seed", 1);

    public override float Shape(Vector2 position, float height) => height + _height * Noise(position, _width, _seed);

    public override float Cover(Vector2 position) => 0;
}

/// <summary>Mountains around the scene, which hide its edge. They stay low around the element's points, where roads lead out.</summary>
internal sealed class Rim(SceneElement element) : Landform
{
    private readonly Vector2[] _passes = element.Points;
    private readonly float _innerRadius = element.Number("from"), _height = element.Number("height"), _seed = element.Number("seed", 3);

    public override float Shape(Vector2 position, float height)
    {
        // A square with round corners and an uneven edge.
        float outward = MathF.Pow(MathF.Pow(MathF.Abs(position.X), 5) + MathF.Pow(MathF.Abs(position.Y), 5), 0.2f)
            + 14 * Noise(position, 52, _seed);
        float rise = Curves.Smooth(_innerRadius, 246, outward);
        float ridge = 1 - MathF.Abs(Noise(position, 58, _seed + 7)) * 1.5f;
        foreach (var pass in _passes)
            rise *= Curves.Smooth(16, 62, Vector2.Distance(position, pass));
        // Gullies and ledges, stronger at greater heights.
        float rough = Noise(position, 17, _seed + 2) * 7 + Noise(position, 7, _seed + 4) * 2.2f;
        return height + _height * rise * (0.42f + 0.58f * ridge) + rough * rise;
    }

    public override float Cover(Vector2 position) => 0;
}

/// <summary>Ground that rises from one line to another.</summary>
internal sealed class Slope(SceneElement element) : Landform
{
    private readonly Vector2 _from = element.Point("from"), _to = element.Point("to");
    private readonly float _rise = element.Number("rise");

    public override float Shape(Vector2 position, float height)
    {
        var slope = _to - _from;
        return height + _rise * Curves.Smooth(0, 1, Vector2.Dot(position - _from, slope) / slope.LengthSquared());
    }

    public override float Cover(Vector2 position) => 0;
}

/// <summary>A round hill, or a hollow when its height is below 0.</summary>
internal sealed class Hill(SceneElement element) : Landform
{
    private readonly Vector2 _centre = element.Point("at");
    private readonly float _radius = element.Number("radius"), _height = element.Number("height"),
        _roughness = element.Number("rough", 0.25f);

    /// <summary>Roughly the height of the ledges and clefts on its upper part.</summary>
    private readonly float _cragHeight = element.Number("crags", 0);

    public override float Shape(Vector2 position, float height)
    {
        float distance = Vector2.Distance(position, _centre) / _radius + _roughness * Noise(position, _radius * 0.6f, _centre.X);
        float rise = 1 - Curves.Smooth(0, 1, distance), hill = _height * rise;
        if (_cragHeight == 0 || rise == 0)
            return height + hill;
        float ledges = MathF.Sin(hill * 0.6f + 5 * Noise(position, 14, 2)) * 0.34f;
        return height + hill + _cragHeight * (ledges + 1.6f * Noise(position, 7, 6)) * Curves.Smooth(0.3f, 0.55f, rise);
    }

    public override float Cover(Vector2 position) => 0;
}

/// <summary>Level ground: a rectangle, or an oval with "round".</summary>
internal sealed class Terrace(SceneElement element) : Landform
{
    private readonly Vector2 _centre = element.Point("at"), _halfSize = element.Point("size") / 2;
    private readonly float _angle = element.Number("turn", 0), _softWidth = element.Number("soft", 12),
        _roundness = element.Number("round", 0);
    private float _height = element.Number("height", float.NaN);

    public override void Prepare(Func<Vector2, float> ground)
    {
        if (float.IsNaN(_height))
            _height = ground(_centre);
    }

    public override float Shape(Vector2 position, float height) =>
        float.Lerp(height, _height, 1 - Curves.Smooth(0, _softWidth, DistanceTo(position)));

    public override float Cover(Vector2 position) => 1 - Curves.Smooth(-1.5f, 1.5f, DistanceTo(position) + 1.6f * Noise(position, 6));

    private float DistanceTo(Vector2 position)
    {
        var local = Vector2.Abs(Vector2.Transform(position - _centre, Matrix3x2.CreateRotation(_angle * Engine.Angles.DegreesToRadians)));
        if (_roundness > 0)
            return ((local / _halfSize).Length() - 1) * Math.Min(_halfSize.X, _halfSize.Y);
        var outside = Vector2.Max(local - _halfSize, Vector2.Zero);
        return outside.Length() + Math.Min(Math.Max(local.X - _halfSize.X, local.Y - _halfSize.Y), 0);
    }
}

/// <summary>A road: level across its width, smooth along its length.</summary>
internal sealed class Road(SceneElement element) : Landform
{
    private readonly SmoothPath _path = new(element.Points);
    private readonly float _halfWidth = element.Number("width", 5) / 2, _softWidth = element.Number("soft", 9),
        _smoothingLength = element.Number("level", 24);
    private float[] _heights = [];

    public override void Prepare(Func<Vector2, float> ground)
    {
        float[] heights = [.. _path.Points.Select(ground)];
        // Smoothed over some length in both directions.
        int reach = Math.Max(1, (int)(_smoothingLength / _path.Length * heights.Length));
        _heights = [.. heights.Select((_, i) => heights[Math.Max(0, i - reach)..Math.Min(heights.Length, i + reach + 1)].Average())];
    }

    public override float Shape(Vector2 position, float height)
    {
        if (!_path.MayBeWithin(_halfWidth + _softWidth, position))
            return height;
        var (distance, pathPosition) = _path.Nearest(position);
        if (distance > _halfWidth + _softWidth)
            return height;
        int index = Math.Min((int)pathPosition, _heights.Length - 2);
        float roadHeight = float.Lerp(_heights[index], _heights[index + 1], pathPosition - index);
        return float.Lerp(roadHeight, height, Curves.Smooth(_halfWidth, _halfWidth + _softWidth, distance));
    }

    public override float Cover(Vector2 position)
    {
        if (!_path.MayBeWithin(_halfWidth + 2, position))
            return 0;
        float distance = _path.Nearest(position).Distance;
        return 1 - Curves.Smooth(_halfWidth - 1.2f, _halfWidth + 0.8f, distance + 1.1f * Noise(position, 7));
    }
}

/// <summary>Running water in a bed, with banks that slope down to it.</summary>
internal sealed class River(SceneElement element, float water) : Landform
{
    private readonly SmoothPath _path = new(element.Points);
    private readonly float _halfWidth = element.Number("width") / 2, _depth = element.Number("depth", 2.4f),
        _bankWidth = element.Number("bank", 16), _shoreHeight = element.Number("shore", 1.1f), _waviness = element.Number("wild", 2.2f);

    /// <summary>The share of the bed's width that has the full depth.</summary>
    private readonly float _flatShare = element.Number("flat", 0.35f);

    public override float Shape(Vector2 position, float height)
    {
        if (!_path.MayBeWithin(_halfWidth + _bankWidth + _waviness, position))
            return height;
        float distance = _path.Nearest(position).Distance + _waviness * Noise(position, 24);
        if (distance > _halfWidth + _bankWidth)
            return height;
        float bank = float.Lerp(
            Math.Min(height, water + _shoreHeight), height, Curves.Smooth(_halfWidth + 1, _halfWidth + _bankWidth, distance));
        return float.Lerp(water - _depth, bank, Curves.Smooth(_halfWidth * _flatShare, _halfWidth + 1.6f, distance));
    }

    public override float Cover(Vector2 position) => 0;
}

/// <summary>Still water in a hollow.</summary>
internal sealed class Lake(SceneElement element, float water) : Landform
{
    private readonly Vector2 _centre = element.Point("at"), _halfSize = element.Point("size") / 2;
    private readonly float _depth = element.Number("depth", 4), _bankWidth = element.Number("bank", 18),
        _shoreHeight = element.Number("shore", 0.9f);

    public override float Shape(Vector2 position, float height)
    {
        float radius = Math.Min(_halfSize.X, _halfSize.Y);
        float distance = (((position - _centre) / _halfSize).Length() - 1) * radius + 5 * Noise(position, 34, 4);
        if (distance > _bankWidth)
            return height;
        float bank = float.Lerp(Math.Min(height, water + _shoreHeight), height, Curves.Smooth(2, _bankWidth, distance));
        return float.Lerp(water - _depth, bank, Curves.Smooth(-radius * 0.7f, 2.4f, distance));
    }

    public override float Cover(Vector2 position) => 0;
}
