/*
 * Gives the sample role three invented calls for help and then opens the panel for them. The calls
 * are added before the panel is created, so that they are already there when it opens.
 */
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.Social;

/// <summary>Three calls for help.</summary>
public sealed class HelperPanelStage : PanelStage
{
    protected override void Open()
    {
        var calls = SampleRole.Enter().Get<HelpCalls>();
        (string Name, CallTypeDefine Type, int Career, int Level)[] callers =
        [
            ("Mei Lan", CallTypeDefine.CALL_TYPE_FRIEND, 2, 44),
            ("Old Qiu", CallTypeDefine.CALL_TYPE_GUILD_OFFICE, 1, 52),
            ("Sun Yue", CallTypeDefine.CALL_TYPE_SWORN, 3, 39),
        ];
        // The three differ in name, type, career and level only.
        foreach (var (name, type, career, level) in callers)
            calls.AddHelper(new() { name = name, type = (int)type, job = career, sex = 2, level = level, sceneId = 11,
                time = (float)World.Current.Clock.RealTime });
        UIManager.CreatePanel<HelperPanel>();
    }
}
