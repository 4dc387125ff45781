using System.Linq;
using Orrin.Client.Units.Stages;
using Orrin.Engine;
using Orrin.Engine.Stages;

namespace Orrin.Client.Presentation;

/// <summary>All effects of the world beside one another, each again and again.</summary>
public sealed class EffectsStage : Stage
{
    private const int Columns = 10;
    private const float Apart = 3.2f;
    private const float SecondsBetween = 2;

    public override void Build()
    {
        ModelShelf.Open();
        ModelShelf.Afternoon(new(0, 9, -17), new(0, 0.4f, 0), 45);
        string[] folders = ["Public", "Model", "Skill"];
        var names = folders.SelectMany(static folder => ModelShelf.List($"Prefabs/Effect/{folder}/")).ToArray();
        for (int i = 0; i < names.Length; i++)
            ModelShelf.Show(names[i], new((i % Columns - (Columns - 1) / 2f) * Apart, 0, (1.5f - i / Columns) * Apart), facing: 180).AddComponent<Again>();
    }

    private sealed class Again : Component
    {
        protected override void OnFirstFrame() => StartRoutine(Play());

        private IEnumerator<Wait?> Play()
        {
            while (true)
            {
                yield return Wait.Seconds(SecondsBetween);
                Node.Active = false;
                Node.Active = true;
            }
        }
    }
}
