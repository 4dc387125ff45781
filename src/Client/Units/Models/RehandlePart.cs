namespace Orrin.Client.Units;

/// <summary>The parts of a character. The names are also used in the names of sets.</summary>
public enum RehandlePart
{
    Head = 0,
    Body = 1,
    Weapon = 2,
}
