namespace Orrin.Client.Combat;

public static partial class SkillControl
{
    /// <summary>Begins to follow the cool-downs of a role that has become ready.</summary>
    public static void AddEventListener() => Unbuilt.Here();

    public static void RemoveEventListener() => Unbuilt.Here();
}
