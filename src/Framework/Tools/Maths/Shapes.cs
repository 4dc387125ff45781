using System.Numerics;

namespace Orrin.Framework.Tools.Maths;

/// <summary>A circle on the ground; its coordinates are the world's x and z.</summary>
public struct Cricle2D(Vector2 o, float r)
{
    public Vector2 pos = o;
    public float radius = r;

    public Cricle2D(Cricle2D c)
        : this(c.pos, c.radius)
    {
    }
}

/// <summary>A turned rectangle on the ground: <see cref="height"/> along its direction, <see cref="width"/> across.</summary>
public struct Rectangle2D
{
    public Vector2 pos;
    public Vector2 orient;
    public float width;
    public float height;

    /// <summary>The angle is a heading in radians: 0 is +z, a quarter turn +x.</summary>
    public Rectangle2D(Vector2 o, float fOrientAngle, float w, float h)
        : this(o, new Vector2(MathF.Sin(fOrientAngle), MathF.Cos(fOrientAngle)), w, h)
    {
    }

    public Rectangle2D(Vector2 o, Vector2 dir, float w, float h)
    {
        pos = o;
        orient = dir == Vector2.Zero ? dir : Vector2.Normalize(dir);
        width = w;
        height = h;
    }
}

/// <summary>The hit area of a skill, as a ring sector.</summary>
public struct HitRangeCylinder
{
    /// <summary>The distance of the ring's centre in front of the caster or the projectile.</summary>
    public float fDistance { get; set; }
    public int iMaxRadius { get; set; }
    public int iMinRadius { get; set; }

    /// <summary>The full opening in degrees.</summary>
    public int iAngle { get; set; }
}
