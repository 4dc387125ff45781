using System.Numerics;
using Orrin.Client.Objects.Stages;
using Orrin.Framework.Tools.Maths;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Combat.Stages;

/// <summary>The blows of the bandits' chief, one after the other, with what announces them.</summary>
public sealed class WarningsStage : FightStage
{
    private const float Between = 3.2f;

    private static readonly string[] s_blows = ["60302", "60303", "60304", "60305"];

    private CGameObject _chief = null!;
    private long _serial = 1000;

    protected override int Career => 1;

    protected override Vector3[] Places => [];

    protected override (float, Action)[] Script =>
        [(0.2f, Meet), .. s_blows.Select((blow, place) => (1 + (place * Between), (Action)(() => Strike(blow))))];

    private void Meet()
    {
        Begin();
        _chief = SampleServer.AddNpc("EliteNpc", "bandit_chief", ObjectManager.mRole!.Position + new Vector3(-4.5f, 0, 0));
    }

    private void Strike(string blow) => SampleServer.Say(CallbackDefine.SERVER_CUSTOMMSG_SKILL, ESkillStageType.SKILL_STAGE_TYPE_BEGIN,
        (int)MathUtils.SpellInt((int)ESkillStageTargetType.SKILL_STAGE_TARGET_TYPE_TARGET, 0, 0, 0), ++_serial, blow,
        SampleServer.IdOf(_chief), SampleServer.IdOf(ObjectManager.mRole!));
}
