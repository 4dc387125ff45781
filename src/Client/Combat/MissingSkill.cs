namespace Orrin.Client.Combat;

/// <summary>Logs missing data of a skill, each problem once. The fight goes on without the data.</summary>
internal static class MissingSkill
{
    private static readonly HashSet<(string, string)> s_logged = [];

    public static void Log(string name, string problem)
    {
        if (s_logged.Add((name, problem)))
            LogSystem.LogWarning($"Skill \"{name}\" {problem}.");
    }
}
