using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rankings;

public sealed class RankPanelStage : PanelStage
{
    private static readonly (string Name, int Job, int Sex, int Nation, int Vip)[] s_best =
        [("Sera Wren", 1, 2, 1, 3), ("Quill", 2, 1, 2, 0), ("Wei Lan", 3, 2, 1, 1), ("<b>Odo</b> Marsh", 3, 1, 1, 0),
            ("Ines Vale", 1, 2, 2, 0), ("Tam Birch", 2, 1, 1, 0)];

    /// <summary>The same people lead every list of players.</summary>
    public static void Answer() => SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_RANKING, static asked =>
    {
        int purpose = asked.Skip().Int();
        string list = asked.Text();
        string[] cells = RankDefine.CellsOf(list);
        int[] places = purpose == 1 ? [1, 2, 3, 4, 5, 6] : [3];
        SampleServer.Say(CallbackDefine.SERVER_CUSTOMMSG_RANKING,
            [0, purpose, list, 1, 0, places.Length, cells.Length + 2,
                .. places.SelectMany(place => (object[])[6, place, .. cells.Select(cell => CellOf(cell, place))])]);
    });

    protected override void Open()
    {
        SampleRole.Enter();
        Answer();
        UIManager.CreatePanel<RankPanel>();
    }

    private static object CellOf(string cell, int place)
    {
        var (name, job, sex, nation, vip) = s_best[place - 1];
        return cell switch
        {
            "name" or "short" => WideStr.Make(name),
            "job" => job,
            "sex" => sex,
            "nation" => nation,
            "vip" => vip,
            "silver" => 400_000L / place,
            "long" => 60L,
            "float" => 60f / place,
            "partner" => "Pet001",
            "cloth" or "weapon" or "model" or "uid" => "",
            "score" => 60 - place * 5,
            _ => 1,
        };
    }
}

public sealed class FightPowerPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        RankPanelStage.Answer();
        UIManager.CreatePanel<FightPowerPanel>();
    }
}
