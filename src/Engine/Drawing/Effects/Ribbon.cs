using System.Numerics;

namespace Orrin.Engine.Drawing.Effects;

/// <summary>The band of light that an edge, such as a blade, leaves behind while it moves.</summary>
public sealed class Ribbon : MeshRenderer
{
    private const int MostMoments = 16;
    private const int PiecesBetween = 5;
    private const int MostPoints = (MostMoments - 1) * PiecesBetween + 1;

    private static readonly Material s_light = new("Effect/Ribbon");

    private readonly List<(Vector3 From, Vector3 To, double Time)> _moments = new(MostMoments + 1);
    private readonly Vector3[] _places = new Vector3[MostPoints * 2];
    private readonly Color[] _colors = new Color[MostPoints * 2];

    /// <summary>The ends of the edge, in the node's space. The light is brightest at the second.</summary>
    public Vector3 From { get; set; }

    public Vector3 To { get; set; } = Vector3.UnitZ;

    public Color Color { get; set; } = Color.White;

    /// <summary>How many seconds the light lasts.</summary>
    public float Lifetime { get; set; } = 0.16f;

    /// <summary>Off, what is there still fades away.</summary>
    public bool IsDrawn { get; set; }

    protected internal override void OnCreated()
    {
        base.OnCreated();
        Material = s_light;
        (CastsShadows, ReceivesShadows) = (false, false);
        var triangles = new int[(MostPoints - 1) * 6];
        for (int i = 0, corner = 0; i < MostPoints - 1; i++, corner += 6)
            ((int[])[i * 2, i * 2 + 1, i * 2 + 2, i * 2 + 2, i * 2 + 1, i * 2 + 3]).CopyTo(triangles, corner);
        Mesh = new Mesh("ribbon") { Positions = _places, Colors = _colors, Triangles = triangles };
    }

    /// <summary>Most of the time there is no light at all.</summary>
    internal override bool ShowsAnything => _moments.Count > 1;

    protected internal override void OnDisabled()
    {
        base.OnDisabled();
        IsDrawn = false;
        _moments.Clear();
    }

    protected internal override void OnLateFrame()
    {
        if (!IsDrawn && _moments.Count == 0)
            return;
        double now = World.Clock.Time;
        if (IsDrawn && (_moments.Count == 0 || _moments[^1].Time < now))
            _moments.Add((Node.ToWorldPoint(From), Node.ToWorldPoint(To), now));
        while (_moments.Count > MostMoments || (_moments.Count > 0 && now - _moments[0].Time > Lifetime))
            _moments.RemoveAt(0);
        Shape(now);
    }

    /// <summary>Lays the band through the last moments, rounded where the edge turned.</summary>
    private void Shape(double now)
    {
        Matrix4x4.Invert(Node.WorldMatrix, out var toNode);
        int points = _moments.Count < 2 ? 0 : (_moments.Count - 1) * PiecesBetween + 1;
        for (int i = 0; i < MostPoints; i++)
        {
            if (i >= points)
            {
                // Triangles without a surface.
                _places[i * 2] = _places[i * 2 + 1] = points > 0 ? _places[points * 2 - 1] : default;
                continue;
            }

            int place = Math.Min(i / PiecesBetween, _moments.Count - 2);
            float part = (i - place * PiecesBetween) / (float)PiecesBetween;
            var (a, b, c, d) =
                (_moments[Math.Max(place - 1, 0)], _moments[place], _moments[place + 1], _moments[Math.Min(place + 2, _moments.Count - 1)]);
            _places[i * 2] = Vector3.Transform(Round(a.From, b.From, c.From, d.From, part), toNode);
            _places[i * 2 + 1] = Vector3.Transform(Round(a.To, b.To, c.To, d.To, part), toNode);
            float age = (float)(now - double.Lerp(b.Time, c.Time, part)) / Lifetime;
            float light = Math.Clamp(1 - age, 0, 1);
            _colors[i * 2] = Color.WithAlpha(0);
            _colors[i * 2 + 1] = Color.WithAlpha(Color.A * light * light);
        }

        Mesh!.Positions = _places;
        Mesh.Colors = _colors;
    }

    private static Vector3 Round(Vector3 before, Vector3 from, Vector3 to, Vector3 after, float part) =>
        0.5f * (2 * from + (to - before) * part + (2 * before - 5 * from + 4 * to - after) * part * part
            + (3 * from - before - 3 * to + after) * part * part * part);
}
