/*
 * Shows each model listed in the mark folder in a row centred on x = 0, 1.1 apart, so that three
 * models stand at -1.1, 0 and 1.1.
 */
using Orrin.Client.Units.Stages;
using Orrin.Engine.Stages;

namespace Orrin.Client.Features.Marks;

/// <summary>Everything that can float beside a role, side by side.</summary>
public sealed class MarkModelsStage : Stage
{
    public override void Build()
    {
        ModelShelf.Open();
        string[] marks = [.. ModelShelf.List("Prefabs/Mark/")];
        for (int i = 0; i < marks.Length; i++)
            ModelShelf.Show(marks[i], new((i - ((marks.Length - 1) / 2f)) * 1.1f, 0.4f, 0));
        ModelShelf.Afternoon(new(0, 1.4f, -7.5f), new(0, 0.85f, 0));
    }
}
