namespace Orrin.Client.Units;

/// <summary>The distance up to which an object of the scene is visible.</summary>
public enum StaticUnitType
{
    /// <summary>Depends on <see cref="GameObjectUnit.cullingFactor"/>.</summary>
    Defaul = 0,
    Small = 1,
    Medium = 2,
    Large = 3,
    NoCulling = 4,

    /// <summary>Has the same effect as <see cref="NoCulling"/>.</summary>
    PreLoadAndNoCulling = 5,
}
