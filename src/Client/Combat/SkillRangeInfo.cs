namespace Orrin.Client.Combat;

/// <summary>The shape within which one step of a skill hits.</summary>
public partial class SkillRangeInfo;
