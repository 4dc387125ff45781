/*
 * Draws an attack's area as three meshes that lie on the terrain: the area, a fill that grows with
 * time and a border. OnCreated makes the layers and must run before Show, which computes the
 * points of the shape and restarts the fill. OnFrame then uncovers the fill row by row. This works
 * because the fill has the same points as the area and takes the first part of its triangles,
 * which CreateMesh lists in order of depth.
 */
using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Combat;

/// <summary>Marks the area on the ground that a strong attack will hit. The mark fills from the caster outwards.</summary>
public sealed class GroundMark : Component
{
    /// <summary>
    /// Must be divisible by 4, so that the corners of a rectangular border fall exactly on rows:
    /// with 24, each side takes 6.
    /// </summary>
    private const int Rows = 24;
    private const int Columns = 24;
    private const float HeightAboveGround = 0.12f;
    private const float BorderWidth = 0.14f;

    private static readonly Color s_areaColor = new(0.95f, 0.2f, 0.1f);

    /// <summary>Many people can't tell red from green, so the colours are also bright.</summary>
    private static readonly Color s_fillColor = new(1, 0.48f, 0.32f), s_borderColor = new(1, 0.9f, 0.75f);

    private Mesh _fill = null!;
    private Mesh _area = null!;
    private Mesh _border = null!;
    private int[] _triangles = [];
    private float _fillSeconds = 1;
    private float _elapsedSeconds;

    /// <summary>
    /// The node must already be in place, because heights are sampled here and not again. The
    /// minimum of 0.1 seconds keeps OnFrame from dividing by zero.
    /// </summary>
    public void Show(SkillRangeInfo shape, float seconds)
    {
        (_fillSeconds, _elapsedSeconds) = (Math.Max(seconds, 0.1f), 0);
        (_area.Positions, _triangles) = CreateMesh((depth, across) => PointOf(shape, depth, across, 0));
        (_area.Triangles, _fill.Positions, _fill.Triangles) = (_triangles, _area.Positions, []);
        (_border.Positions, _border.Triangles) = CreateMesh((depth, across) => BorderPointOf(shape, depth, across * BorderWidth));
        foreach (var mesh in (Mesh[])[_area, _fill, _border])
        {
            mesh.Normals = [.. Enumerable.Repeat(Vector3.UnitY, mesh.Positions.Length)];
            mesh.RecalculateBounds();
        }
    }

    protected override void OnCreated()
    {
        _area = AddLayer("area", s_areaColor with { A = 0.22f });
        _fill = AddLayer("fill", s_fillColor with { A = 0.45f });
        _border = AddLayer("rim", s_borderColor with { A = 0.95f });
    }

    protected override void OnFrame()
    {
        _elapsedSeconds += (float)World.Clock.FrameTime;
        // After 0.5 of 2 seconds, 6 of the 24 rows are filled, which makes 6 * 24 * 6 = 864
        // indices.
        int rows = (int)Math.Min(_elapsedSeconds / _fillSeconds * Rows, Rows);
        // The limit keeps the slice valid before Show, while _triangles is empty.
        if (rows * Columns * 6 is var count && count != _fill.Triangles.Length)
            _fill.Triangles = _triangles[..Math.Min(count, _triangles.Length)];
    }

    /// <summary>A point of the area, relative to the caster.</summary>
    /// <param name="depth">The distance from the caster, from 0 to 1.</param>
    /// <param name="across">The position from one side to the other or around the caster, from 0 to 1.</param>
    private static Vector3 PointOf(SkillRangeInfo shape, float depth, float across, float inset)
    {
        if (shape.strHitRangeType == HitRangT.ForCircleRadius)
        {
            var (sin, cos) = MathF.SinCos(across * MathF.Tau);
            return new Vector3(sin, 0, cos) * (depth * (shape.iHitRangePosCylinder - inset));
        }

        var box = shape.HitRangeRectangular;
        // The box is centred at fDistance. The inset counts on both sides: a width of 4 with 0.14
        // reaches from -1.86 to 1.86.
        return new((across - 0.5f) * (box.iWidth - (2 * inset)), 0, box.fDistance + ((depth - 0.5f) * (box.iHeight - (2 * inset))));
    }

    /// <summary>
    /// Walks once around the edge. On a rectangle, progress 0.6 is 0.4 along side 2. Progress 1
    /// would be side 4; the limit makes it the end of side 3, which closes the border at its first
    /// point.
    /// </summary>
    private static Vector3 BorderPointOf(SkillRangeInfo shape, float progress, float inset)
    {
        if (shape.strHitRangeType == HitRangT.ForCircleRadius)
            return PointOf(shape, 1, progress, inset);
        int side = Math.Min((int)(progress * 4), 3);
        float sideProgress = (progress * 4) - side;
        return side switch
        {
            0 => PointOf(shape, sideProgress, 0, inset),
            1 => PointOf(shape, 1, sideProgress, inset),
            2 => PointOf(shape, 1 - sideProgress, 1, inset),
            _ => PointOf(shape, 0, 1 - sideProgress, inset),
        };
    }

    private Mesh AddLayer(string name, Color color)
    {
        var layer = new Node(name, Node).AddComponent<MeshRenderer>();
        layer.Mesh = new(name);
        layer.Material = new("Vururodidi/Transparent/Diffuse") { Color = color };
        layer.CastsShadows = layer.ReceivesShadows = false;
        return layer.Mesh;
    }

    /// <summary>Makes a mesh that follows the ground.</summary>
    private (Vector3[] Points, int[] Triangles) CreateMesh(Func<float, float, Vector3> pointAt)
    {
        var points = new Vector3[(Rows + 1) * (Columns + 1)];
        var triangles = new List<int>();
        for (int row = 0; row <= Rows; row++)
            for (int column = 0; column <= Columns; column++)
            {
                int point = (row * (Columns + 1)) + column;
                points[point] = PutOnGround(pointAt((float)row / Rows, (float)column / Columns));
                // Each cell gets two triangles, and the last row and column start none. Cell 0
                // gives 0, 25, 1 and 1, 25, 26.
                if (row < Rows && column < Columns)
                    triangles.AddRange([point, point + Columns + 1, point + 1, point + 1, point + Columns + 1, point + Columns + 2]);
            }

        return (points, [.. triangles]);
    }

    private Vector3 PutOnGround(Vector3 point)
    {
        if (GameScene.mainScene is not { terrainWalkableData: not null } scene)
            return point with { Y = HeightAboveGround };
        var position = Node.ToWorldPoint(point);
        // The height is sampled in the world but stored relative to the node: ground at 10.5 under
        // a node at 10 gives 0.62.
        return point with { Y = scene.SampleHeight(position, interpolation: true) + HeightAboveGround - Node.Position.Y };
    }
}
