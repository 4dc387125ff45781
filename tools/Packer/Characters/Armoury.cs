using System.Numerics;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Characters;

/// <summary>Weapons. They are made in the space of the hand that holds them, so they fit everybody: the grip lies along z, the blade points forwards.</summary>
public static class Armoury
{
    /// <summary>Where the fist closes, as seen from the right wrist.</summary>
    private static readonly Vector3 s_grip = new(0.05f, -0.082f, 0);

    public static IEnumerable<(Skeleton Skeleton, ModelBuilder Model)> Make(string career)
    {
        var (skeleton, model) = Begin("R");
        Sabre(model, Skins.To(skeleton, Joints.Hand("R")));
        return [(skeleton, model)];
    }

    private static (Skeleton Skeleton, ModelBuilder Model) Begin(string side)
    {
        var skeleton = new Skeleton();
        skeleton.Add(Joints.Hand(side), null, Vector3.Zero);
        return (skeleton, new());
    }

    private static void Sabre(ModelBuilder model, Skin skin)
    {
        Ring At(float z, float wide, float thick, float bend = 0) => new(s_grip + new Vector3(0, bend, z), thick, wide, wide);
        var grip = new Loft(Vector3.UnitY, [At(-0.1f, 0.012f, 0.012f), At(-0.09f, 0.017f, 0.014f), At(0.06f, 0.015f, 0.012f)], Vector3.UnitZ);
        model.Add(new(grip.Point, 6, 2) { RowStops = grip.Rows(), Paint = Paints.Plain(Paints.Leather), Skin = skin });
        var blade = new Loft(Vector3.UnitY, [At(0.07f, 0.02f, 0.004f), At(0.4f, 0.022f, 0.004f, 0.01f), At(0.72f, 0.024f, 0.003f, 0.04f), At(0.86f, 0.002f, 0.001f, 0.075f)], Vector3.UnitZ);
        model.Add(new(blade.Point, 4, 4) { RowStops = blade.Rows(), Paint = Paints.Plain(Paints.Steel), Skin = skin });
    }
}
