namespace Orrin.Client.Combat;

/// <summary>A skill as the client shows it.</summary>
public partial class SkillInfo
{
    /// <summary>What it shows, a name for <see cref="PlayEffectContorl"/>.</summary>
    public string Effect = "";
}
