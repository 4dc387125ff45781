using Orrin.Engine.Animation;
using Orrin.Engine.Stages;

namespace Orrin.Client.Units.Stages;

/// <summary>Movements as a row of pictures, each a bit later than the last.</summary>
public sealed class MovementsStage : Stage
{
    private const int Moments = 9;

    private static readonly (string Hero, string Clip)[] s_rows = [("11", "RunT0"), ("22", "RunT0"), ("31", "attack1"), ("12", "attack2"), ("21", "skill1")];

    public override void Build()
    {
        ModelShelf.Open();
        ModelShelf.Afternoon(new(0, 6.5f, -13.5f), new(0, -0.4f, 1), 36);
        for (int row = 0; row < s_rows.Length; row++)
            for (int i = 0; i < Moments; i++)
                ShowMoment(s_rows[row].Hero, s_rows[row].Clip, i, row);
    }

    private static void ShowMoment(string hero, string clip, int moment, int row)
    {
        var body = ModelShelf.Show("Prefabs/MainRole/" + hero, new((moment - Moments / 2) * 1.5f, 0, row * 2.6f - 3.5f), facing: 105);
        ModelShelf.Exchange(body, "IdleT0", clip);
        var animator = body.GetComponent<Animator>()!;
        animator.WhenInitialized(() =>
        {
            animator.Play(Animator.Hash("Idle"), time: (moment + 0.01f) / Moments);
            animator.Speed = 0;
        });
    }
}
