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

/// <summary>Townsfolk, enemies and animals in rows.</summary>
public sealed class TownsfolkStage : Stage
{
    private const int Columns = 8;
    private const float Apart = 1.9f;

    public override void Build()
    {
        ModelShelf.Open();
        ModelShelf.Afternoon(new(0, 5.5f, -14), new(0, 0.6f, 1), 38);
        int count = 0;
        foreach (string name in ModelShelf.List("Prefabs/Npc/"))
        {
            ModelShelf.Show(name, new((count % Columns - (Columns - 1) / 2f) * Apart, 0, count / Columns * 3), facing: 160);
            count++;
        }
    }
}
