using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Combat;

/// <summary>
/// Marks the area on the ground in which a strong blow will hit. The mark fills from the caster outwards, and is full at the moment of the
/// blow.
/// </summary>
public sealed class GroundMark : Component
{
    private const int Rows = 24;
    private const int Columns = 24;
    private const float Height = 0.12f;
    private const float Edge = 0.14f;

    private static readonly Color s_danger = new(0.95f, 0.2f, 0.1f);

    /// <summary>Many people can't tell red from green, so the colours are also brighter than any ground.</summary>
    private static readonly Color s_glow = new(1, 0.48f, 0.32f), s_rim = new(1, 0.9f, 0.75f);

    private Mesh _fill = null!;
    private Mesh _area = null!;
    private Mesh _rim = null!;
    private int[] _triangles = [];
    private float _seconds = 1;
    private float _time;

    public void Show(SkillRangeInfo shape, float seconds)
    {
        (_seconds, _time) = (Math.Max(seconds, 0.1f), 0);
        (_area.Positions, _triangles) = Lay((part, across) => PointOf(shape, part, across, 0));
        (_area.Triangles, _fill.Positions, _fill.Triangles) = (_triangles, _area.Positions, []);
        (_rim.Positions, _rim.Triangles) = Lay((part, across) => Border(shape, part, across * Edge));
        foreach (var mesh in (Mesh[])[_area, _fill, _rim])
        {
            mesh.Normals = [.. Enumerable.Repeat(Vector3.UnitY, mesh.Positions.Length)];
            mesh.RecalculateBounds();
        }
    }

    protected override void OnCreated()
    {
        _area = Add("area", s_danger with { A = 0.22f });
        _fill = Add("fill", s_glow with { A = 0.45f });
        _rim = Add("rim", s_rim with { A = 0.95f });
    }

    protected override void OnFrame()
    {
        _time += (float)World.Clock.FrameTime;
        int rows = (int)Math.Min(_time / _seconds * Rows, Rows);
        if (rows * Columns * 6 is var count && count != _fill.Triangles.Length)
            _fill.Triangles = _triangles[..Math.Min(count, _triangles.Length)];
    }

    /// <summary>A point of the area, relative to the caster.</summary>
    /// <param name="part">The distance from the caster, from 0 to 1.</param>
    /// <param name="across">The position from one side to the other, or around the caster, from 0 to 1.</param>
    private static Vector3 PointOf(SkillRangeInfo shape, float part, float across, float inset)
    {
        if (shape.strHitRangeType == HitRangT.ForCircleRadius)
        {
            var (sin, cos) = MathF.SinCos(across * MathF.Tau);
            return new Vector3(sin, 0, cos) * (part * (shape.iHitRangePosCylinder - inset));
        }

        var box = shape.HitRangeRectangular;
        return new((across - 0.5f) * (box.iWidth - (2 * inset)), 0, box.fDistance + ((part - 0.5f) * (box.iHeight - (2 * inset))));
    }

    /// <summary>A point on the border. The border starts to the left of the caster.</summary>
    private static Vector3 Border(SkillRangeInfo shape, float way, float inset)
    {
        if (shape.strHitRangeType == HitRangT.ForCircleRadius)
            return PointOf(shape, 1, way, inset);
        float side = way * 4 % 1;
        return (int)(way * 4) switch
        {
            0 => PointOf(shape, side, 0, inset),
            1 => PointOf(shape, 1, side, inset),
            2 => PointOf(shape, 1 - side, 1, inset),
            _ => PointOf(shape, 0, 1 - side, inset),
        };
    }

    private Mesh Add(string name, Color color)
    {
        var layer = new Node(name, Node).AddComponent<MeshRenderer>();
        layer.Mesh = new(name);
        layer.Material = new("Vururodidi/Transparent/Diffuse") { Color = color };
        layer.CastsShadows = layer.ReceivesShadows = false;
        return layer.Mesh;
    }

    /// <summary>Makes a mesh that follows the ground.</summary>
    private (Vector3[] Points, int[] Triangles) Lay(Func<float, float, Vector3> place)
    {
        var points = new Vector3[(Rows + 1) * (Columns + 1)];
        var triangles = new List<int>();
        for (int row = 0; row <= Rows; row++)
            for (int column = 0; column <= Columns; column++)
            {
                int point = (row * (Columns + 1)) + column;
                points[point] = OnGround(place((float)row / Rows, (float)column / Columns));
                if (row < Rows && column < Columns)
                    triangles.AddRange([point, point + Columns + 1, point + 1, point + 1, point + Columns + 1, point + Columns + 2]);
            }

        return (points, [.. triangles]);
    }

    private Vector3 OnGround(Vector3 point)
    {
        if (GameScene.mainScene is not { terrainWalkableData: not null } scene)
            return point with { Y = Height };
        var place = Node.ToWorldPoint(point);
        return point with { Y = scene.SampleHeight(place, interpolation: true) + Height - Node.Position.Y };
    }
}
