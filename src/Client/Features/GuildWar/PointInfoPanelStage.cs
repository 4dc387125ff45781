/*
 * Opens PointInfoPanel with a sample role, where the flag's key, its id and the point's ID are all
 * 3 and so match.
 */
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.GuildWar;

public sealed class PointInfoPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter().Get<GuildFlags>().sceneFlagDic[3] = new() { id = 3, guildName = "Nine <b>Lanterns</b>" };
        UIManager.CreatePanel<PointInfoPanel>(
            static window => window.ShowPointInfo(new() { ID = 3, SceneID = 1010, Index = 3, MonsterLevel = "44–48" }));
    }
}
