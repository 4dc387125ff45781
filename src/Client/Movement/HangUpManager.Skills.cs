namespace Orrin.Client.Movement;

public static partial class HangUpManager
{
    /// <summary>Chooses the skills; null while nobody plays by himself.</summary>
    public static HangUpSkill? Skill => Unbuilt.Here<HangUpSkill?>(null);
}

/// <summary>Chooses the next skill of a role that plays by itself.</summary>
public partial class HangUpSkill
{
    /// <summary>Begins its combination anew.</summary>
    /// <param name="initSkill">The skills may have changed.</param>
    public void Reset(bool initSkill) => Unbuilt.Here();
}
