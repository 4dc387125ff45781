using System.Numerics;
using Orrin.Client.Objects.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Combat.Stages;

/// <summary>
/// One of each career throws what he has across the picture, over and over: the light of a spear, a paper crane, a sabre's crescent.
/// </summary>
public sealed class ProjectilesStage : FightStage
{
    private const int Rounds = 60;
    private const float Round = 2;

    private static readonly (string Model, string Skill)[] s_throwers = [("11", "12101"), ("22", "22101"), ("31", "32301")];

    private readonly List<ObjectID> _throwers = [];

    protected override int Career => 3;

    protected override Vector3[] Places => [];

    protected override (float, Action)[] Script =>
        [(0.2f, Gather), .. Enumerable.Range(1, Rounds).Select(round => (round * Round, (Action)Throw))];

    private void Gather()
    {
        Begin();
        _throwers.Clear();
        for (int i = 0; i < s_throwers.Length; i++)
            _throwers.Add(SampleServer.IdOf(SampleServer.AddPlayer(s_throwers[i].Model,
                ObjectManager.mRole!.Position + new Vector3(-1.5f - 2 * i, 0, -4.5f))));
    }

    private void Throw()
    {
        for (int i = 0; i < s_throwers.Length; i++)
            SampleServer.Say(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_BEGIN, 0, 0L,
                s_throwers[i].Skill, _throwers[i], 0f);
    }
}
