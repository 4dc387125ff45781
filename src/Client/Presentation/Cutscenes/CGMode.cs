namespace Orrin.Client.Presentation;

/// <summary>Why a cutscene plays.</summary>
public enum CGMode
{
    LocalCG = 0,
    TaskCG = 1,
    Test = 2,
    Single = 3,
    SpecialCG = 4,
    SceneCG = 5,
}
