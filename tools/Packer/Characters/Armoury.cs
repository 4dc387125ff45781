/*
 * Builds weapons around a fist: z runs along the grip and the blade, y is the blade's height and x
 * its thickness. Armoury chooses colours and measures, and WeaponMaker turns them into meshes
 * bound to one grip joint. A maker given only a side has its own skeleton with the fist at the
 * origin, and Finish hands over the result. One given a tailor adds to that person's mesh, at the
 * grip joint, which must exist by then. Shapes add _fist to their positions, so the same code
 * serves both.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Modelling;
using Orrin.Packer.Movement;

namespace Orrin.Packer.Characters;

/// <summary>
/// Weapon models. Their origin is the centre of the fist, so they fit everybody. The grip lies along z, the blade points forwards.
/// </summary>
public static class Armoury
{
    /// <summary>
    /// Any career other than the first two gets the pair of sabres, so an unknown name is no error.
    /// The left one is shortened to 0.72.
    /// </summary>
    public static IEnumerable<(Skeleton Skeleton, ModelBuilder Model)> Make(string career) => career switch
    {
        "Vanguard" => [Spear(Paints.Hex(0x6A2B26), Paints.Hex(0xB5332C), Paints.Gold)],
        "Recluse" => [Fan(Paints.Hex(0xE2DCCB), Paints.Hex(0x3C5F66), Paints.Hex(0x4A3428))],
        _ => [Sabre("R", Paints.Hex(0x9B2F2F), Paints.Gold), Sabre("L", Paints.Hex(0x9B2F2F), Paints.Gold, 0.72f)],
    };

    /// <summary>The spear goes across the back, the fan into the sash, and the sabres cross with their hilts over the shoulders.</summary>
    public static Sling SlingOf(string career) => career switch
    {
        "Vanguard" => new(new(-0.08f, -0.04f, -0.165f), 48),
        "Recluse" => new(new(0.02f, -0.2f, -0.16f), 14),
        _ => new(new(0.17f, 0.22f, -0.15f), 218),
    };

    /// <summary>Adds a weapon to a person's own mesh.</summary>
    public static void AddToHand(Tailor tailor, string side, Action<WeaponMaker> make) => make(new(tailor, side));

    /// <param name="tassel">The horse hair below the blade.</param>
    public static (Skeleton Skeleton, ModelBuilder Model) Spear(Color shaft, Color tassel, Color metal, float length = 1)
    {
        var maker = new WeaponMaker("R");
        // Length moves only the front end; the butt stays 0.78 behind the fist. The dark band of
        // the grip, 0.35 to 0.47, fits length 1, where the fist is 0.78 / 1.88, about 0.41, along
        // the shaft.
        float back = -0.78f, tip = 1.12f * length;
        maker.Rod(6, Paints.Plain(shaft).Band(0.02f, 0.05f, metal).Band(0.35f, 0.47f, shaft.Times(0.6f)),
            (back, 0.004f), (back + 0.01f, 0.017f), (0, 0.0145f), (tip - 0.02f, 0.0135f));
        maker.Rod(7, Paints.Cloth(tassel, 0.2f).Fade(tassel.Times(0.5f), 0, 1),
            (tip + 0.03f, 0.016f), (tip - 0.02f, 0.036f), (tip - 0.08f, 0.046f), (tip - 0.14f, 0.024f));
        maker.Rod(6, Paints.Plain(metal), (tip + 0.0f, 0.013f), (tip + 0.02f, 0.022f), (tip + 0.05f, 0.017f), (tip + 0.06f, 0.008f));
        // Starts 0.02 inside the collar, which ends at tip + 0.06, so no gap shows between them.
        maker.Blade(metal, (tip + 0.04f, 0.012f, 0), (tip + 0.1f, 0.036f, 0), (tip + 0.2f, 0.03f, 0), (tip + 0.34f, 0.001f, 0));
        return maker.Finish();
    }

    public static (Skeleton Skeleton, ModelBuilder Model) Sabre(string side, Color wrap, Color metal, float length = 1)
    {
        var maker = new WeaponMaker(side);
        // V * 7 + U winds a spiral of seven turns. U gains 1 on the way round, a full period of
        // the sine, so the wire meets itself without a step.
        maker.Rod(6, Paints.Plain(wrap).Over(spot => Paints.Edge(MathF.Sin((spot.V * 7 + spot.U) * MathF.Tau) - 0.7f, 0.2f), metal),
            (-0.105f, 0.004f), (-0.1f, 0.018f), (-0.085f, 0.0145f), (0.05f, 0.0135f));
        maker.Rod(8, Paints.Plain(metal), (0.046f, 0.01f), (0.05f, 0.034f), (0.058f, 0.036f), (0.064f, 0.01f));
        // Length scales the way forwards but not the bend or the root at the guard. At 0.72 the
        // blade ends at 0.62 and still rises by 0.1, so it is more curved.
        maker.Blade(metal, (0.056f, 0.019f, 0), (0.25f * length, 0.02f, 0.004f), (0.5f * length, 0.024f, 0.02f),
            (0.72f * length, 0.026f, 0.05f), (0.86f * length, 0.001f, 0.1f));
        return maker.Finish();
    }

    public static (Skeleton Skeleton, ModelBuilder Model) Sword(Color wrap, Color metal, float length = 1)
    {
        var maker = new WeaponMaker("R");
        maker.Sword(wrap, metal, length);
        return maker.Finish();
    }

    /// <summary>A folding fan, opened, with a picture on it.</summary>
    public static (Skeleton Skeleton, ModelBuilder Model) Fan(Color paper, Color ink, Color ribs)
    {
        const float reach = 0.34f, openRadians = 2.3f;
        var maker = new WeaponMaker("R");
        // U runs across the fan and V from the pivot to the rim. Hills, sun, ribs and border are
        // mixed in this order, so the wood stays on top of the picture.
        Paint picture = spot =>
        {
            var color = Paints.Mix(paper, ink,
                0.75f * Paints.Edge(0.42f + 0.16f * MathF.Sin(spot.U * 9) + 0.08f * MathF.Sin(spot.U * 23) - spot.V, 0.03f) * Curves.Smooth(
                    0.2f, 0.5f, spot.V));
            color = Paints.Mix(color, Paints.Hex(0xB8443A),
                Paints.Edge(0.055f - new Vector2((spot.U - 0.7f) * 1.6f, spot.V - 0.78f).Length(), 0.01f));
            color = Paints.Mix(color, ribs, Paints.Edge(0.3f - spot.V, 0.01f) * Paints.Edge(MathF.Cos(spot.U * 11 * MathF.Tau), 0.3f));
            return Paints.Mix(color, ribs, Paints.Edge(Math.Max(spot.V - 0.975f, 0.02f - Math.Min(spot.U, 1 - spot.U)), 0.004f));
        };
        // It opens forwards, in the plane of the palm.
        foreach (float facing in new[] { 1f, -1f })
            maker.Sheet((u, v) =>
            {
                float angle = (u - 0.5f) * openRadians, fold = 0.004f * (u * 22 % 2 > 1 ? 1 : -1) * v;
                // Both sheets turn round a pivot 0.02 behind the fist. Facing moves each 0.0015
                // from the middle, so the two sides don't lie in the same place.
                return new(fold + facing * 0.0015f, MathF.Sin(angle) * reach * v, -0.02f + MathF.Cos(angle) * reach * v);
            }, 11, 2, picture, new(facing, 0, 0));
        maker.Rod(5, Paints.Plain(ribs), (-0.05f, 0.004f), (-0.045f, 0.01f), (0.06f, 0.008f));
        return maker.Finish();
    }
}

/// <summary>Makes one weapon out of rods, blades and sheets around the fist.</summary>
public sealed class WeaponMaker
{
    private readonly Skeleton _skeleton;
    private readonly ModelBuilder _model;
    private readonly Skin _skin;
    /// <summary>
    /// Zero for a weapon on its own; otherwise the place of the person's grip joint.
    /// </summary>
    private readonly Vector3 _fist;

    public WeaponMaker(string side)
    {
        (_skeleton, _model) = (new(), new());
        _skeleton.Add(Joints.Grip(side), null, Vector3.Zero);
        _skin = Skins.To(_skeleton, Joints.Grip(side));
    }

    /// <summary>Adds the weapon to a person's own mesh.</summary>
    public WeaponMaker(Tailor tailor, string side)
    {
        (_skeleton, _model, _fist) = (tailor.Skeleton, tailor.Model, tailor.Skeleton[Joints.Grip(side)]);
        _skin = Skins.To(_skeleton, Joints.Grip(side));
    }

    public (Skeleton Skeleton, ModelBuilder Model) Finish() => (_skeleton, _model);

    /// <summary>A round rod along the grip.</summary>
    public void Rod(int columns, Paint paint, params (float Forward, float Radius)[] rings)
    {
        var loft = new Loft(Vector3.UnitY, rings.Select(ring => new Ring(_fist + new Vector3(0, 0, ring.Forward), ring.Radius)));
        _model.Add(new(loft.Point, columns, 1) { RowStops = loft.Rows(), Paint = paint, Skin = _skin });
    }

    /// <summary>A flat blade with a ridge in the middle and bright edges.</summary>
    /// <param name="rings">How far forward, half the height, and how far it bends up.</param>
    public void Blade(Color metal, params (float Forward, float HalfHeight, float Bend)[] rings)
    {
        // The thickness is at most 0.0045 and no more than the half height, so the blade narrows
        // to a point in both directions.
        var loft = new Loft(Vector3.UnitY, rings.Select(ring => new Ring(_fist + new Vector3(0, ring.Bend, ring.Forward),
            Math.Min(0.0045f, ring.HalfHeight), ring.HalfHeight, ring.HalfHeight)), Vector3.UnitZ);
        // With four columns the corners lie at quarters of U. The absolute value is 0.25 at U 0
        // and 0.5, the bright edges, and 0 at the darker ridges between them.
        Paint steel = spot => Paints.Mix(Paints.Hex(0x8B97A3), Paints.Hex(0xE6ECEF),
            0.75f * Curves.Smooth(0.1f, 0.24f, MathF.Abs(spot.U % 0.5f - 0.25f)) + 0.2f * MathF.Sin(spot.V * 20 + spot.U * 9));
        _model.Add(new(loft.Point, 4, 1) { RowStops = loft.Rows(), Paint = steel.Band(0, 0.06f, metal), Skin = _skin });
    }

    /// <summary>A spear with an axe's blade.</summary>
    public void Halberd(Color shaft, Color tassel, Color metal)
    {
        Rod(6, Paints.Plain(shaft), (-0.8f, 0.004f), (-0.79f, 0.016f), (1.1f, 0.013f));
        Rod(6, Paints.Cloth(tassel, 0.2f), (1.04f, 0.016f), (0.98f, 0.036f), (0.9f, 0.02f));
        Blade(metal, (1.08f, 0.014f, 0), (1.14f, 0.03f, 0), (1.34f, 0.001f, 0));
        // Two sheets make the axe's head. They are 0.006 apart at the shaft and meet at v = 1 in
        // the cutting edge, which is 0.24 long against 0.08 at the root.
        foreach (float facing in new[] { -1f, 1f })
            Sheet((u, v) => new(facing * 0.003f * (1 - v), 0.012f + 0.13f * v, 1.1f + (u - 0.5f) * (0.08f + 0.16f * v * v) - 0.02f * v),
                3, 2, Paints.Plain(metal).Fade(Paints.Hex(0xE6ECEF), 0.6f, 0.9f), new(facing, 0, 0));
    }

    public void Sword(Color wrap, Color metal, float length = 1)
    {
        Rod(6, Paints.Plain(wrap), (-0.12f, 0.004f), (-0.112f, 0.02f), (-0.09f, 0.012f), (0.05f, 0.0135f));
        Guard(metal);
        // Only the blade takes the length. The guard at 0.055 hides the seam between the grip's
        // end at 0.05 and the blade's start at 0.056.
        Blade(metal, (0.056f, 0.018f, 0), (0.45f * length, 0.016f, 0), (0.8f * length, 0.013f, 0), (0.9f * length, 0.001f, 0));
    }

    /// <summary>A broad, heavy blade.</summary>
    public void Cleaver(Color wrap, Color metal)
    {
        Rod(5, Paints.Plain(wrap), (-0.1f, 0.004f), (-0.095f, 0.019f), (0.05f, 0.0145f));
        Blade(metal, (0.05f, 0.022f, 0), (0.2f, 0.036f, 0.01f), (0.5f, 0.05f, 0.025f), (0.6f, 0.042f, 0.04f), (0.68f, 0.001f, 0.075f));
    }

    /// <summary>The crossguard between grip and blade.</summary>
    public void Guard(Color metal)
    {
        var from = _fist + new Vector3(0, 0, 0.055f);
        // The arms run along y, and their ends lie 0.012 in front of the middle, so the guard
        // curves towards the blade.
        var loft = new Loft(Vector3.UnitZ,
            [new(from + new Vector3(0, -0.05f, 0.012f), 0.002f), new(from + new Vector3(0, -0.042f, 0.008f), 0.009f), new(from, 0.013f),
                new(from + new Vector3(0, 0.042f, 0.008f), 0.009f), new(from + new Vector3(0, 0.05f, 0.012f), 0.002f)]);
        _model.Add(new(loft.Point, 5, 1) { RowStops = loft.Rows(), Paint = Paints.Plain(metal), Skin = _skin });
    }

    /// <summary>
    /// The shape gives places relative to the fist. A sheet has one facing, so the fan and the
    /// halberd each add a second one that faces the other way.
    /// </summary>
    public void Sheet(Func<float, float, Vector3> shape, int columns, int rows, Paint paint, Vector3 facing) =>
        _model.Add(new((u, v) => _fist + shape(u, v), columns, rows) { Paint = paint, Skin = _skin, Facing = facing, BlocksLight = false });
}
