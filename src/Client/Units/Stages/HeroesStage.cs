using System.Linq;
using Orrin.Engine.Stages;

namespace Orrin.Client.Units.Stages;

/// <summary>All roles that players choose among, side by side.</summary>
public sealed class HeroesStage : Stage
{
    private const float Apart = 1.5f;

    public override void Build()
    {
        ModelShelf.Open();
        ModelShelf.Afternoon(new(0, 1.9f, -9), new(0, 0.95f, 0), 32);
        string[] heroes = [.. ModelShelf.List("Prefabs/MainRole/").Where(name => !name.EndsWith("_low", StringComparison.Ordinal))];
        for (int i = 0; i < heroes.Length; i++)
            ModelShelf.Show(heroes[i], new((i - (heroes.Length - 1) / 2f) * Apart, 0, 0));
    }
}
