namespace Orrin.Data.Protocol;

/// <summary>Limits that clients and servers both apply.</summary>
public static class Limits
{
    /// <summary>Items of one kind in a purchase.</summary>
    public const int PurchaseCount = 9_999;

    /// <summary>The amount of a currency that is paid in one exchange.</summary>
    public const int ExchangeAmount = 99_999;

    public const int ComposeCount = 999;
    public const int SmeltCount = 6;

    public const int Dodges = 3;

    /// <summary>The time after which one dodge is restored.</summary>
    public const int DodgeSeconds = 10;

    /// <summary>Skill points for partners that can be saved up.</summary>
    public const int PartnerSkillPoints = 10;

    public const int Apprentices = 5;

    /// <summary>The minimum level at which players see calls for help.</summary>
    public const int HelperMinLevel = 30;

    /// <summary>Characters in a guild's public declaration.</summary>
    public const int GuildDeclarationLength = 120;

    /// <summary>Characters in a guild's notice to its members.</summary>
    public const int GuildNoticeLength = 300;
}
