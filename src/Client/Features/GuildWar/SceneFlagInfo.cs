namespace Orrin.Client.Features.GuildWar;

/// <summary>A guild's flag in a night city.</summary>
public sealed class SceneFlagInfo
{
    public int id;
    public string guildName = "";
    public int flagType;
}

/// <summary>One of the two flags of the player's guild.</summary>
public sealed class GuildFlagInfo
{
    private double _cooldownEnd;
    private double _nextBox;

    /// <summary>The id of its position, or 0 if it isn't placed.</summary>
    public int id;
    public int flagType;

    /// <summary>The remaining health, from 0 to 1.</summary>
    public float hp;

    /// <summary>Seconds until it can be planted again.</summary>
    public int coolDowm { get => SecondsUntil(_cooldownEnd); init => _cooldownEnd = Now + value; }

    /// <summary>Seconds until the player can get the next box from it.</summary>
    public int time { get => SecondsUntil(_nextBox); init => _nextBox = Now + value; }

    /// <summary>Null if it isn't placed.</summary>
    public TplNightCityPoint? Point => TemplateManager.GetTemplateData<NightCityPointData>()?.Find(id);

    private static double Now => World.Current.Clock.RealTime;

    private static int SecondsUntil(double end) => Math.Max(0, (int)Math.Ceiling(end - Now));
}
