/*
 * Records where the two ends of an edge are in the world, frame by frame, and stretches a strip of
 * triangles over these samples. OnCreated builds the triangle list once; OnLateFrame then adds and
 * drops samples and lets UpdateMesh rewrite positions and colors. The mesh holds the same two
 * arrays, so their size is fixed and the unused end of the strip is collapsed.
 */
using System.Numerics;

namespace Orrin.Engine.Drawing.Effects;

/// <summary>The trail of light behind a moving edge, such as a blade.</summary>
public sealed class Ribbon : MeshRenderer
{
    private const int MaxSampledFrames = 16;
    private const int CurvePointsPerFrame = 5;
    /// <summary>
    /// Fifteen gaps of 5 points and the closing point: 15 * 5 + 1 = 76.
    /// </summary>
    private const int MaxCurvePoints = (MaxSampledFrames - 1) * CurvePointsPerFrame + 1;

    private static readonly Material s_material = new("Effect/Ribbon");

    /// <summary>
    /// In world space, oldest first. The spare place is for a new sample, which is added before old
    /// ones are dropped.
    /// </summary>
    private readonly List<(Vector3 From, Vector3 To, double Time)> _samples = new(MaxSampledFrames + 1);
    /// <summary>
    /// Curve point i has its From end at i * 2 and its To end at i * 2 + 1.
    /// </summary>
    private readonly Vector3[] _positions = new Vector3[MaxCurvePoints * 2];
    private readonly Color[] _colors = new Color[MaxCurvePoints * 2];

    /// <summary>The ends of the edge, in the node's space. The light is brightest at the second.</summary>
    public Vector3 From { get; set; }

    public Vector3 To { get; set; } = Vector3.UnitZ;

    public Color Color { get; set; } = Color.White;

    /// <summary>
    /// How many seconds the light lasts. The trail covers at most <see cref="MaxSampledFrames"/>, even if they take less time.
    /// </summary>
    public float Lifetime { get; set; } = 0.16f;

    /// <summary>When false, the existing trail still fades out.</summary>
    public bool IsDrawn { get; set; }

    protected internal override void OnCreated()
    {
        base.OnCreated();
        Material = s_material;
        (CastsShadows, ReceivesShadows) = (false, false);
        var triangles = new int[(MaxCurvePoints - 1) * 6];
        for (int i = 0, corner = 0; i < MaxCurvePoints - 1; i++, corner += 6)
            ((int[])[i * 2, i * 2 + 1, i * 2 + 2, i * 2 + 2, i * 2 + 1, i * 2 + 3]).CopyTo(triangles, corner);
        Mesh = new Mesh("ribbon") { Positions = _positions, Colors = _colors, Triangles = triangles };
    }

    internal override bool ShowsAnything => _samples.Count > 1;

    protected internal override void OnDisabled()
    {
        base.OnDisabled();
        // IsDrawn must be set again after enabling. Samples that were kept could join the old
        // place to the new one.
        IsDrawn = false;
        _samples.Clear();
    }

    protected internal override void OnLateFrame()
    {
        if (!IsDrawn && _samples.Count == 0)
            return;
        double now = World.Clock.Time;
        // While the clock stands still, nothing is added, so no two samples share a time.
        if (IsDrawn && (_samples.Count == 0 || _samples[^1].Time < now))
            _samples.Add((Node.ToWorldPoint(From), Node.ToWorldPoint(To), now));
        // At 144 frames per second the count is the tighter limit: 16 samples span 15 / 144 = 0.10
        // s, less than the default lifetime.
        while (_samples.Count > MaxSampledFrames || (_samples.Count > 0 && now - _samples[0].Time > Lifetime))
            _samples.RemoveAt(0);
        UpdateMesh(now);
    }

    /// <summary>Puts the trail on a smooth curve through the last samples.</summary>
    private void UpdateMesh(double now)
    {
        // The samples stay put in the world while the mesh moves with the node, so each point is
        // brought back into node space.
        Matrix4x4.Invert(Node.WorldMatrix, out var toNode);
        int points = _samples.Count < 2 ? 0 : (_samples.Count - 1) * CurvePointsPerFrame + 1;
        for (int i = 0; i < MaxCurvePoints; i++)
        {
            if (i >= points)
            {
                // Unused triangles have no area.
                _positions[i * 2] = _positions[i * 2 + 1] = points > 0 ? _positions[points * 2 - 1] : default;
                continue;
            }

            // The closing point belongs to the last gap: with 3 samples, i = 10 gives index 1 and
            // progress 1, exactly the newest sample.
            int index = Math.Min(i / CurvePointsPerFrame, _samples.Count - 2);
            float progress = (i - index * CurvePointsPerFrame) / (float)CurvePointsPerFrame;
            var (a, b, c, d) =
                (_samples[Math.Max(index - 1, 0)], _samples[index], _samples[index + 1], _samples[Math.Min(index + 2, _samples.Count - 1)]);
            _positions[i * 2] = Vector3.Transform(CatmullRom(a.From, b.From, c.From, d.From, progress), toNode);
            _positions[i * 2 + 1] = Vector3.Transform(CatmullRom(a.To, b.To, c.To, d.To, progress), toNode);
            // At half the lifetime, brightness is 0.5 and the alpha factor 0.25.
            float age = (float)(now - double.Lerp(b.Time, c.Time, progress)) / Lifetime;
            float brightness = Math.Clamp(1 - age, 0, 1);
            _colors[i * 2] = Color.WithAlpha(0);
            _colors[i * 2 + 1] = Color.WithAlpha(Color.A * brightness * brightness);
        }

        // Assigning the same arrays again marks the mesh as changed and resets its bounds; writing
        // into them does neither.
        Mesh!.Positions = _positions;
        Mesh.Colors = _colors;
    }

    /// <summary>
    /// Yields from at 0 and to at 1. The slope at each is half the difference of its neighbours, so
    /// adjoining gaps meet without a kink.
    /// </summary>
    private static Vector3 CatmullRom(Vector3 before, Vector3 from, Vector3 to, Vector3 after, float progress) =>
        0.5f * (2 * from + (to - before) * progress + (2 * before - 5 * from + 4 * to - after) * progress * progress
            + (3 * from - before - 3 * to + after) * progress * progress * progress);
}
