using Orrin.Client.Quests;

namespace Orrin.Client.MainView;

// The list of what the player is doing.
public partial class PlayerMainPanel
{
    public void RegistBorderTaskInfo() => Unbuilt.Here();

    public void RegistDailyTaskInfo() => Unbuilt.Here();

    public void ShowMainTaskTip() => Unbuilt.Here();

    /// <summary>Begins the keys of what is no quest.</summary>
    public const string activityTipID = "ActivityTipID";

    /// <summary>What the list holds, by the number of the quest or by <see cref="activityTipID"/> and a number.</summary>
    public readonly Dictionary<string, FastTaskInfo> fastTaskInfos = [];

    public sealed class FastTaskInfo;

    public void RefreshTaskInfo(TaskRecordItem task) => Unbuilt.Here();

    public void RemoveTaskInfo(string key) => Unbuilt.Here();

    private void InitTaskUI() => Unbuilt.Here(hiding: [Need("LeftCenterPanel")]);

    private void TaskUpdate() => Unbuilt.Here();
}
