namespace Orrin.Data.Protocol;

/// <summary>How much clients let players ask for, and servers accept.</summary>
public static class Limits
{
    /// <summary>Pieces of one good in a purchase.</summary>
    public const int BoughtAtOnce = 9_999;

    /// <summary>Of a currency that is changed into another.</summary>
    public const int ChangedAtOnce = 99_999;

    public const int ComposedAtOnce = 999;
    public const int MeltedAtOnce = 6;

    public const int Dodges = 3;

    /// <summary>After so many seconds one dodge is back.</summary>
    public const int DodgeSeconds = 10;

    /// <summary>Of the points that raise skills of partners; more don't gather.</summary>
    public const int PartnerSkillPoints = 10;

    public const int Apprentices = 5;

    /// <summary>From this level on players hear others who call for help.</summary>
    public const int HelpersLevel = 30;

    /// <summary>Letters in what a guild says of itself to others.</summary>
    public const int GuildDeclaration = 120;

    /// <summary>Letters in what a guild tells its members.</summary>
    public const int GuildNotice = 300;
}
