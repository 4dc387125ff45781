namespace Orrin.Data.Protocol;

/// <summary>The fight mode: whom the player chooses to attack outside the own team.</summary>
public enum PkT
{
    /// <summary>No players.</summary>
    PT_PEACE = 0,

    /// <summary>All players except the members of the player's guild.</summary>
    PT_GUILD = 1,

    /// <summary>The other nation.</summary>
    PT_NATION = 2,
    PT_KILL_ALL = 3,

    /// <summary>Criminals: players whose name is red or grey.</summary>
    PT_ATT_CRIME = 4,
}
