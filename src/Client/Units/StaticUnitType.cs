namespace Orrin.Client.Units;

/// <summary>How far a thing of the scene is seen.</summary>
public enum StaticUnitType
{
    /// <summary>By its own size.</summary>
    Defaul = 0,
    Small = 1,
    Medium = 2,
    Large = 3,
    NoCulling = 4,

    /// <summary>Must stand there before the scene counts as loaded.</summary>
    PreLoadAndNoCulling = 5,
}
