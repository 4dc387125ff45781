namespace Orrin.Client.Combat;

/// <summary>What a skill shows, step by step.</summary>
public partial class PlayEffectInfo
{
    /// <summary>How many seconds it lasts.</summary>
    public float PlayTime;

    /// <summary>The action that the caster plays.</summary>
    public int AnimHash;
}
