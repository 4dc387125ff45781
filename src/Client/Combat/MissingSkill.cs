namespace Orrin.Client.Combat;

/// <summary>Logs missing data of a skill, once for each. The fight goes on without it.</summary>
internal static class MissingSkill
{
    private static readonly HashSet<(string, string)> s_told = [];

    public static void Tell(string name, string lack)
    {
        if (s_told.Add((name, lack)))
            LogSystem.LogWarning($"Skill \"{name}\" {lack}.");
    }
}
