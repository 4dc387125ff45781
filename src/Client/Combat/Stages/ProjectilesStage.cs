/*
 * Adds three players beside the role and makes them use a skill every two seconds. Gather fills
 * _shooters in the order of s_shooterData, and ShootAll pairs the two by index.
 */
using System.Numerics;
using Orrin.Client.Objects.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Combat.Stages;

/// <summary>A player of each career shoots projectiles across the view again and again.</summary>
public sealed class ProjectilesStage : FightStage
{
    private const int Rounds = 60;
    private const float RoundSeconds = 2;

    private static readonly (string Model, string Skill)[] s_shooterData = [("11", "12101"), ("22", "22101"), ("31", "32301")];

    private readonly List<ObjectID> _shooters = [];

    protected override int Career => 3;

    protected override Vector3[] EnemyPositions => [];

    protected override (float, Action)[] Script =>
        [(0.2f, Gather), .. Enumerable.Range(1, Rounds).Select(round => (round * RoundSeconds, (Action)ShootAll))];

    private void Gather()
    {
        Begin();
        // Entries left from an earlier run would shift the pairs of shooter and skill.
        _shooters.Clear();
        for (int i = 0; i < s_shooterData.Length; i++)
            _shooters.Add(SampleServer.IdOf(SampleServer.AddPlayer(s_shooterData[i].Model,
                ObjectManager.mRole!.Position + new Vector3(-1.5f - 2 * i, 0, -4.5f))));
    }

    private void ShootAll()
    {
        // Only the start of each skill is sent, with cast number 0 for all. No hits follow, as
        // there are no enemies here.
        for (int i = 0; i < s_shooterData.Length; i++)
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_BEGIN, 0, 0L,
                s_shooterData[i].Skill, _shooters[i], 0f);
    }
}
