namespace Orrin.Client.Combat;

/// <summary>Gives the blows of the player's role weight: who strikes and who is struck stand still for a moment.</summary>
internal static class Impact
{
    private const double OfStroke = 0.06;
    private const double OfSkill = 0.09;

    public static void Of(CGameObject? caster, List<CGameObject> struck, SkillInfo skill)
    {
        double pause = skill.Type == SkillT.NormalAttack ? OfStroke : OfSkill;
        caster?.mAnimator?.Hold(pause);
        foreach (var one in struck)
            one.mAnimator?.Hold(pause);
    }
}
