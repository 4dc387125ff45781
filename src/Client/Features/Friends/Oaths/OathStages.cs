using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.Friends;

/// <summary>Two sworn friends, one of them with a cooldown after a call for help, and a free slot.</summary>
public class SubSwornPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        Befriend("Mei Lan", sex: 2, level: 17, relation: 1, "Owl");
        Befriend("Tamsin Vale", sex: 2, level: 22, relation: 1, "", cooldown: 400);
        Befriend("Sera Wren", sex: 2, level: 15, relation: 0, "");
        Befriend("Old <b>Qiu</b>", sex: 2, level: 19, relation: 0, "");
        Befriend("Captain Bo", sex: 1, level: 16, relation: 0, "");
        Show();
    }

    private protected virtual void Show() => FriendPanel.Show(FriendPanel.FriendPanelTab.sworn);

    private static void Befriend(string name, int sex, int level, int relation, string title, int cooldown = 0) => SampleServer.AddRow(
        DataViewRecordNameDefine.FriendMemRecordId, $"{name.Length}{level}", name, 40 + level, 1, 1 + (level % 3), sex, 900 * level,
        "River Guard", 1, 0L,
        level, 120, 0, 0, 0, 0, 0, relation, title, cooldown == 0 ? 0L : UtilTools.tick + cooldown, 0);
}

/// <summary>The friends who can be asked for an oath.</summary>
public sealed class RequestSwornPanelStage : SubSwornPanelStage
{
    private protected override void Show() => UIManager.CreatePanel<RequestSwornPanel>(static window => window.Show(2));
}

/// <summary>A title for a sworn friend.</summary>
public sealed class SwornAppellationStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<SwornAppellation>(static window => window.Show("Mei Lan"));
}
