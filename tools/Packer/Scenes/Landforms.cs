using System.Linq;
using System.Numerics;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Scenes;

/// <summary>One of the forms that make a scene's ground, each on top of those before it.</summary>
internal abstract class Landform
{
    /// <summary>Number of the ground texture that it has, or -1.</summary>
    public int Texture { get; init; } = -1;

    /// <summary>Whether no tree grows there.</summary>
    public bool IsOpen { get; init; }

    /// <param name="texture">The ground texture that the element names, or -1.</param>
    public static Landform Read(SceneElement text, float water, int texture)
    {
        bool isOpen = text.Text("open", "yes") == "yes";
        return text.Done<Landform>(text.Name switch
        {
            "Rolling" => new Rolling(text),
            "Rim" => new Rim(text),
            "Slope" => new Slope(text),
            "Hill" => new Hill(text),
            "Terrace" => new Terrace(text) { Texture = texture, IsOpen = isOpen },
            "Road" => new Road(text) { Texture = texture, IsOpen = true },
            "River" => new River(text, water),
            "Lake" => new Lake(text, water),
            _ => throw text.Fault("is no landform: there are Rolling, Rim, Slope, Hill, Terrace, Road, River and Lake"),
        });
    }

    /// <summary>The ground's height here, from what it was before.</summary>
    public abstract float Shape(Vector2 place, float height);

    /// <summary>How much of the place is covered by it, 0 to 1.</summary>
    public abstract float Cover(Vector2 place);

    /// <summary>Called once, with the ground as it was before.</summary>
    public virtual void Settle(Func<Vector2, float> ground)
    {
    }

    /// <summary>Soft noise from -1 to 1 with hills of that width.</summary>
    protected static float Noise(Vector2 place, float width, float seed = 0)
    {
        var at = new Vector3(place.X / width, place.Y / width, seed);
        return Curves.Noise(at) * 0.68f + Curves.Noise(at * 2.1f + new Vector3(9)) * 0.24f
            + Curves.Noise(at * 4.3f + new Vector3(5)) * 0.08f;
    }
}

/// <summary>Low waves everywhere.</summary>
internal sealed class Rolling(SceneElement text) : Landform
{
    private readonly float _height = text.Number("height"), _width = text.Number("width", 60), _seed = text.Number("seed", 1);

    public override float Shape(Vector2 place, float height) => height + _height * Noise(place, _width, _seed);

    public override float Cover(Vector2 place) => 0;
}

/// <summary>Mountains around the scene, which hide its end. They stay low around the places in the element, where roads lead out.</summary>
internal sealed class Rim(SceneElement text) : Landform
{
    private readonly Vector2[] _passes = text.Points;
    private readonly float _from = text.Number("from"), _height = text.Number("height"), _seed = text.Number("seed", 3);

    public override float Shape(Vector2 place, float height)
    {
        // A square with round corners and an uneven edge.
        float out_ = MathF.Pow(MathF.Pow(MathF.Abs(place.X), 5) + MathF.Pow(MathF.Abs(place.Y), 5), 0.2f) + 14 * Noise(place, 52, _seed);
        float rise = Curves.Smooth(_from, 246, out_);
        float ridge = 1 - MathF.Abs(Noise(place, 58, _seed + 7)) * 1.5f;
        foreach (var pass in _passes)
            rise *= Curves.Smooth(16, 62, Vector2.Distance(place, pass));
        // Gullies and ledges, more of them the higher one looks.
        float rough = Noise(place, 17, _seed + 2) * 7 + Noise(place, 7, _seed + 4) * 2.2f;
        return height + _height * rise * (0.42f + 0.58f * ridge) + rough * rise;
    }

    public override float Cover(Vector2 place) => 0;
}

/// <summary>Ground that rises from one line to another.</summary>
internal sealed class Slope(SceneElement text) : Landform
{
    private readonly Vector2 _from = text.Point("from"), _to = text.Point("to");
    private readonly float _rise = text.Number("rise");

    public override float Shape(Vector2 place, float height)
    {
        var way = _to - _from;
        return height + _rise * Curves.Smooth(0, 1, Vector2.Dot(place - _from, way) / way.LengthSquared());
    }

    public override float Cover(Vector2 place) => 0;
}

/// <summary>A round hill, or a hollow when its height is below 0.</summary>
internal sealed class Hill(SceneElement text) : Landform
{
    private readonly Vector2 _at = text.Point("at");
    private readonly float _radius = text.Number("radius"), _height = text.Number("height"), _rough = text.Number("rough", 0.25f);

    /// <summary>Height of the ledges and clefts in its sides.</summary>
    private readonly float _crags = text.Number("crags", 0);

    public override float Shape(Vector2 place, float height)
    {
        float away = Vector2.Distance(place, _at) / _radius + _rough * Noise(place, _radius * 0.6f, _at.X);
        float rise = 1 - Curves.Smooth(0, 1, away), hill = _height * rise;
        if (_crags == 0 || rise == 0)
            return height + hill;
        float ledges = MathF.Sin(hill * 0.6f + 5 * Noise(place, 14, 2)) * 0.34f;
        return height + hill + _crags * (ledges + 1.6f * Noise(place, 7, 6)) * Curves.Smooth(0.3f, 0.55f, rise);
    }

    public override float Cover(Vector2 place) => 0;
}

/// <summary>Level ground for houses: a rectangle, or an oval with "round".</summary>
internal sealed class Terrace(SceneElement text) : Landform
{
    private readonly Vector2 _at = text.Point("at"), _half = text.Point("size") / 2;
    private readonly float _turn = text.Number("turn", 0), _soft = text.Number("soft", 12), _round = text.Number("round", 0);
    private float _height = text.Number("height", float.NaN);

    public override void Settle(Func<Vector2, float> ground)
    {
        if (float.IsNaN(_height))
            _height = ground(_at);
    }

    public override float Shape(Vector2 place, float height) => float.Lerp(height, _height, 1 - Curves.Smooth(0, _soft, Away(place)));

    public override float Cover(Vector2 place) => 1 - Curves.Smooth(-1.5f, 1.5f, Away(place) + 1.6f * Noise(place, 6));

    private float Away(Vector2 place)
    {
        var local = Vector2.Abs(Vector2.Transform(place - _at, Matrix3x2.CreateRotation(_turn * Engine.Angles.DegreesToRadians)));
        if (_round > 0)
            return ((local / _half).Length() - 1) * Math.Min(_half.X, _half.Y);
        var outside = Vector2.Max(local - _half, Vector2.Zero);
        return outside.Length() + Math.Min(Math.Max(local.X - _half.X, local.Y - _half.Y), 0);
    }
}

/// <summary>A road: level from side to side, without steps along it.</summary>
internal sealed class Road(SceneElement text) : Landform
{
    private readonly Way _way = new(text.Points);
    private readonly float _half = text.Number("width", 5) / 2, _soft = text.Number("soft", 9), _level = text.Number("level", 24);
    private float[] _heights = [];

    public override void Settle(Func<Vector2, float> ground)
    {
        float[] own = [.. _way.Points.Select(ground)];
        // Evened out over some length, in both directions.
        int reach = Math.Max(1, (int)(_level / _way.Length * own.Length));
        _heights = [.. own.Select((_, i) => own[Math.Max(0, i - reach)..Math.Min(own.Length, i + reach + 1)].Average())];
    }

    public override float Shape(Vector2 place, float height)
    {
        if (!_way.MayBeWithin(_half + _soft, place))
            return height;
        var (distance, along) = _way.Nearest(place);
        if (distance > _half + _soft)
            return height;
        int point = Math.Min((int)along, _heights.Length - 2);
        float own = float.Lerp(_heights[point], _heights[point + 1], along - point);
        return float.Lerp(own, height, Curves.Smooth(_half, _half + _soft, distance));
    }

    public override float Cover(Vector2 place)
    {
        if (!_way.MayBeWithin(_half + 2, place))
            return 0;
        float distance = _way.Nearest(place).Distance;
        return 1 - Curves.Smooth(_half - 1.2f, _half + 0.8f, distance + 1.1f * Noise(place, 7));
    }
}

/// <summary>Running water in a bed, with banks that slope down to it.</summary>
internal sealed class River(SceneElement text, float water) : Landform
{
    private readonly Way _way = new(text.Points);
    private readonly float _half = text.Number("width") / 2, _depth = text.Number("depth", 2.4f), _bank = text.Number("bank", 16),
        _shore = text.Number("shore", 1.1f), _wild = text.Number("wild", 2.2f);

    /// <summary>The share of the bed that is as deep as its middle: nearly all of it between walls.</summary>
    private readonly float _flat = text.Number("flat", 0.35f);

    public override float Shape(Vector2 place, float height)
    {
        if (!_way.MayBeWithin(_half + _bank + _wild, place))
            return height;
        float distance = _way.Nearest(place).Distance + _wild * Noise(place, 24);
        if (distance > _half + _bank)
            return height;
        float bank = float.Lerp(Math.Min(height, water + _shore), height, Curves.Smooth(_half + 1, _half + _bank, distance));
        return float.Lerp(water - _depth, bank, Curves.Smooth(_half * _flat, _half + 1.6f, distance));
    }

    public override float Cover(Vector2 place) => 0;
}

/// <summary>Still water in a hollow.</summary>
internal sealed class Lake(SceneElement text, float water) : Landform
{
    private readonly Vector2 _at = text.Point("at"), _half = text.Point("size") / 2;
    private readonly float _depth = text.Number("depth", 4), _bank = text.Number("bank", 18), _shore = text.Number("shore", 0.9f);

    public override float Shape(Vector2 place, float height)
    {
        float small = Math.Min(_half.X, _half.Y);
        float away = (((place - _at) / _half).Length() - 1) * small + 5 * Noise(place, 34, 4);
        if (away > _bank)
            return height;
        float bank = float.Lerp(Math.Min(height, water + _shore), height, Curves.Smooth(2, _bank, away));
        return float.Lerp(water - _depth, bank, Curves.Smooth(-small * 0.7f, 2.4f, away));
    }

    public override float Cover(Vector2 place) => 0;
}
