namespace Orrin.Client.Units;

/// <summary>What a dressed body is put together from. The names are part of those of the sets.</summary>
public enum RehandlePart
{
    Head = 0,
    Body = 1,
    Weapon = 2,
}
