using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rankings;

public sealed class RankPanelStage : PanelStage
{
    private static readonly (string Name, int Job, int Sex)[] s_best = [("Sera Wren", 1, 2), ("Quill", 2, 1), ("Wei Lan", 3, 2), ("<b>Odo</b> Marsh", 3, 1)];

    protected override void Open()
    {
        SampleRole.Enter();
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_RANKING, static asked =>
        {
            int purpose = asked.Skip().Int();
            string list = asked.Text();
            int[] places = purpose == 1 ? [1, 2, 3, 4] : [3];
            SampleServer.Say(CallbackDefine.SERVER_CUSTOMMSG_RANKING, [0, purpose, list, 1, 0, places.Length, 9, .. places.SelectMany(Row)]);
        });
        UIManager.CreatePanel<RankPanel>();
    }

    private static object[] Row(int place)
    {
        var (name, job, sex) = s_best[place - 1];
        return [4, place, WideStr.Make(name), job, sex, 1, 60 - place * 5, 0, 0];
    }
}
