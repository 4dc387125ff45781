namespace Orrin.Client.Quests;

public static partial class CheckPosManager
{
    /// <summary>A quest has reached a stage, in which it may be done at a place.</summary>
    public static void CheckIsAdd(int taskId, TaskStages stage, bool update) => Unbuilt.Here();

    public static void Remove(int taskId) => Unbuilt.Here();

    /// <summary>Looks around at once.</summary>
    public static void OnCheckRefresh() => Unbuilt.Here();
}
