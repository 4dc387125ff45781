/*
 * Runs a scene in which one elite enemy is spawned beside the player and then casts a fixed list
 * of skills at him. Each script entry pairs a time with an action. The spawn has to come first,
 * because each cast reads the chief that it stores.
 */
using System.Numerics;
using Orrin.Client.Objects.Stages;
using Orrin.Framework.Tools.Maths;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Combat.Stages;

/// <summary>The strong attacks of the bandits' chief with their warnings, and how he gasps for air after a miss.</summary>
public sealed class WarningsStage : FightStage
{
    private const float IntervalSeconds = 3.2f;

    private static readonly string[] s_skills = ["60302", "60303", "60304", "60305"];

    private CGameObject _chief = null!;
    private long _lastCast = 1000;

    protected override int Career => 1;

    protected override Vector3[] EnemyPositions => [];

    /// <summary>
    /// The four casts get the times 1, 4.2, 7.4 and 10.6, all after the spawn at 0.2.
    /// </summary>
    protected override (float, Action)[] Script =>
        [(0.2f, AddChief), .. s_skills.Select((skill, index) => (1 + (index * IntervalSeconds), (Action)(() => CastSkill(skill))))];

    private void AddChief()
    {
        Begin();
        _chief = SampleServer.AddNpc("EliteNpc", "bandit_chief", ObjectManager.mRole!.Position + new Vector3(-4.5f, 0, 0));
    }

    /// <summary>
    /// The counter is raised before it is sent, so the first cast carries 1001 and the next 1002.
    /// </summary>
    private void CastSkill(string skill) => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_BEGIN,
        (int)MathUtils.SpellInt((int)ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_TARGET, 0, 0, 0), ++_lastCast, skill,
        SampleServer.IdOf(_chief), SampleServer.IdOf(ObjectManager.mRole!));
}
