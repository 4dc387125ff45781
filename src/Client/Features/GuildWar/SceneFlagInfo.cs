namespace Orrin.Client.Features.GuildWar;

/// <summary>A guild's flag in the scene.</summary>
public sealed class SceneFlagInfo
{
    public int id;
    public string guildName = "";
    public int flagType;
}

/// <summary>One of the two flags of the player's guild.</summary>
public sealed class GuildFlagInfo
{
    private double _cools;
    private double _box;

    /// <summary>The row of the place where it stands; 0 for nowhere.</summary>
    public int id;
    public int flagType;

    /// <summary>The share of its health that is left.</summary>
    public float hp;

    /// <summary>Seconds until it can be planted again.</summary>
    public int coolDowm { get => Left(_cools); init => _cools = Now + value; }

    /// <summary>Seconds until it brings the next box.</summary>
    public int time { get => Left(_box); init => _box = Now + value; }

    /// <summary>Null while it stands nowhere.</summary>
    public TplNightCityPoint? Point => TemplateManager.GetTemplateData<NightCityPointData>()?.Find(id);

    private static double Now => World.Current.Clock.RealTime;

    private static int Left(double end) => Math.Max(0, (int)Math.Ceiling(end - Now));
}
