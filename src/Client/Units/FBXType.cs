namespace Orrin.Client.Units;

/// <summary>The quality of a model.</summary>
public enum FBXType
{
    None = 0,
    LD = 1,
    HD = 2,
}
