namespace Orrin.Client.Presentation;

/// <summary>What a cutscene is requested by, such as the number of a quest. See <see cref="SequenceControl.StarCG"/>.</summary>
public enum CGMode
{
    LocalCG = 0,
    TaskCG = 1,
    Test = 2,
    Single = 3,
    SpecialCG = 4,
    SceneCG = 5,
}
