/*
 * Gives a new role the first entry of TaskAcceptData by adding it to two records: the running
 * quest with its state, and the NPC that belongs to it.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>A player's quests: new roles are on the first main quest.</summary>
internal sealed class Quests : IFeature
{
    private const int Doing = 1;

    public void Register(FeatureTable features) => features.OnNewRole(Begin);

    private static void Begin(Player player)
    {
        // With an empty table, the role starts without a quest.
        if (player.World.Tables.Get<TaskAcceptData>().GetAll().FirstOrDefault() is not { } first)
            return;
        player.Record(DataViewRecordNameDefine.TaskRecordId).Add(first.TaskId, Doing, "0", "1", (int)TaskStages.TASK_STAGE_ACTIVE, 0, "", "");
        player.Record(DataViewRecordNameDefine.TaskAcceptRecordName).Add(first.NpcId, first.TaskId.ToString(CultureInfo.InvariantCulture));
    }
}
