using Orrin.Engine.Animation;
using Orrin.Engine.Stages;

namespace Orrin.Client.Units.Stages;

/// <summary>Animations as rows of still frames.</summary>
public abstract class StripStage : Stage
{
    private const int Frames = 8;
    private const float ColumnWidth = 2.3f;
    private const float RowHeight = 2.1f;

    /// <summary>From top to bottom: a model below "Prefabs/" and one of its clips.</summary>
    protected abstract (string Model, string Clip)[] Rows { get; }

    public override void Build()
    {
        ModelShelf.Open();
        float height = Rows.Length * RowHeight;
        ModelShelf.Afternoon(new(0, height / 2, -19), new(0, height / 2, 0), 33);
        World.Current.Atmosphere.FogStart = 30;
        for (int row = 0; row < Rows.Length; row++)
            for (int frame = 0; frame < Frames; frame++)
            {
                var body = ModelShelf.Show("Prefabs/" + Rows[row].Model,
                    new((frame - (Frames - 1) / 2f) * ColumnWidth, height - (row + 1) * RowHeight, 0), facing: 105);
                Freeze(body, Rows[row].Clip, (frame + 0.01f) / Frames);
            }
    }

    private static void Freeze(Node body, string clip, float time)
    {
        ModelShelf.ReplaceClip(body, "IdleT0", clip);
        var animator = body.GetComponent<Animator>()!;
        animator.Play(Animator.Hash("Idle"), time: time);
        animator.Speed = 0;
    }
}

/// <summary>Walking, running, leaping, gliding and swimming.</summary>
public sealed class MovementsStage : StripStage
{
    protected override (string, string)[] Rows { get; } =
        [("MainRole/22", "JumpDown"), ("MainRole/32", "Jump1"), ("MainRole/12", "RunT6"),
            ("MainRole/31", "RunT0"), ("Npc/farmer", "RunT0")];
}

/// <summary>Attacks of all careers, a dodge, and the death.</summary>
public sealed class FightMovementsStage : StripStage
{
    protected override (string, string)[] Rows { get; } =
        [("MainRole/31", "attack1"), ("MainRole/12", "attack2"), ("MainRole/21", "skill2"),
            ("MainRole/32", "Roll"), ("MainRole/11", "Die")];
}

/// <summary>Attacks of beasts and bandits, including two with a warning.</summary>
public sealed class EnemyMovementsStage : StripStage
{
    protected override (string, string)[] Rows { get; } =
        [("Npc/wolf", "attack1"), ("Npc/tiger", "attack2"), ("Npc/tiger", "attack3"), ("Npc/bandit", "attack1"), ("Npc/bandit", "skill1")];
}
