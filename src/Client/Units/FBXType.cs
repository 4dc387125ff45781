namespace Orrin.Client.Units;

/// <summary>How good a model is.</summary>
public enum FBXType
{
    None = 0,
    LD = 1,
    HD = 2,
}
