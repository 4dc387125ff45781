namespace Orrin.Data.Protocol;

/// <summary>Whom the player fights.</summary>
public enum PkT
{
    /// <summary>Nobody.</summary>
    PT_PEACE = 0,

    /// <summary>Everybody but his guild.</summary>
    PT_GUILD = 1,

    /// <summary>The other nation.</summary>
    PT_NATION = 2,
    PT_KILL_ALL = 3,

    /// <summary>Those who have killed the innocent.</summary>
    PT_ATT_CRIME = 4,
}
