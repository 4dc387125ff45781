namespace Orrin.Data.Protocol;

/// <summary>Numbers that the game shows and the server keeps to.</summary>
public static class Limits
{
    /// <summary>So many dodges a role has ready.</summary>
    public const int Dodges = 3;

    /// <summary>From this level on one may fight in the battle of the nations.</summary>
    public const int AsuraBattleLevel = 30;

    // How much one request may be about.
    public const int ComposedAtOnce = 999;
    public const int ExchangedAtOnce = 99_999;
    public const int BoughtAtOnce = 9999;
    public const int SmeltedAtOnce = 6;

    /// <summary>So many points for the skills of partners gather while nobody spends them.</summary>
    public const int PartnerSkillPoints = 10;

    private const int SecondsOfAPrice = 300;
    private const int SecondsForAGold = 5;

    /// <summary>The price for ending a partner's rest, in gold: it falls back at each full five minutes.</summary>
    /// <param name="highest">What it costs at most, by the partner's row.</param>
    public static int PriceOfRest(long seconds, int highest) => (int)Math.Max(1, Math.Min((seconds % SecondsOfAPrice / SecondsForAGold) + 1, highest));
}
