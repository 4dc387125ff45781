/*
 * Opens scene 1002 and announces six statues through a flat list of values: first their count,
 * then nine values for each statue in a fixed order.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Scene.Stages;

/// <summary>The statues of the best players in the court of Herongate's pagoda, set up by a message like the server's.</summary>
public sealed class StatuesStage() : PlaceStage(1002, new(100, 66))
{
    private static readonly (string Model, float X, float Z)[] s_statues =
        [("11", 91, 70), ("22", 97, 70), ("31", 103, 70), ("12", 109, 70), ("21", 91, 60), ("32", 109, 60)];

    protected override void Open()
    {
        Look(new(100, 2.6f, 52), new(100, 1.6f, 70), view: 60);
        var statues = new ValueList();
        // This count must match the number of passes through the loop below.
        statues.AddInt32(s_statues.Length);
        foreach (var (index, (model, x, z)) in s_statues.Index())
        {
            statues.AddString("");
            statues.AddObject(new(1, (uint)index));
            statues.AddString(model);
            statues.AddString("");
            statues.AddString("");
            statues.AddFloat(x);
            // The table holds just x and z, so the height comes from the ground there.
            statues.AddFloat(OnGround(new(x, 0, z)).Y);
            statues.AddFloat(z);
            statues.AddFloat(MathF.PI);
        }
        SpecialCullingManager.AddForceVisualObj(0, statues, null);
    }
}
