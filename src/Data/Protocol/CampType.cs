namespace Orrin.Data.Protocol;

/// <summary>The two nations.</summary>
public enum CampType
{
    None = 0,
    JIANG = 1,
    CHAO = 2,
}
