namespace Orrin.Client.Features.Character;

/// <summary>The pages of the character window, except those for upgrades.</summary>
public enum CharacterTab
{
    PropertyTab = 0,
    BagTab = 1,
    InfoTab = 2,
}
