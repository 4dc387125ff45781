using Orrin.Framework.Values;

namespace Orrin.Client.Scene.Stages;

/// <summary>Statues of three players before the temple, as the server announces them.</summary>
public sealed class StatuesStage() : PlaceStage(1003, new(0, Row))
{
    private const float Row = 96;

    protected override void Open()
    {
        Look(new(0, 2.2f, Row - 7), new(0, 1.4f, Row), view: 60);
        var statues = new ValueList();
        string[] models = ["11", "21", "31"];
        statues.AddInt32(models.Length);
        for (int i = 0; i < models.Length; i++)
        {
            statues.AddString("");
            statues.AddObject(new(1, (uint)i));
            statues.AddString(models[i]);
            statues.AddString("");
            statues.AddString("");
            statues.AddFloat(i * 2.4f - 2.4f);
            statues.AddFloat(Scene.eyePos.Y);
            statues.AddFloat(Row);
            statues.AddFloat(MathF.PI);
        }
        SpecialCullingManager.AddForceVisualObj(0, statues, null);
    }
}
