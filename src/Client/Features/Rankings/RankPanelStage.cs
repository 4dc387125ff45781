/*
 * Opens the ranking windows with sample data. Each stage enters a sample role, registers Answer
 * and only then creates its window, because the window may request rows as soon as it opens.
 * Answer builds its message in the layout that RankLists reads, with CellOf supplying each value.
 */
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rankings;

public sealed class RankPanelStage : PanelStage
{
    private static readonly (string Name, int Career, int Sex, int Nation, int Vip)[] s_players =
        [("Sera Wren", 1, 2, 1, 3), ("Quill", 2, 1, 2, 0), ("Wei Lan", 3, 2, 1, 1), ("<b>Odo</b> Marsh", 3, 1, 1, 0),
            ("Ines Vale", 1, 2, 2, 0), ("Tam Birch", 2, 1, 1, 0)];

    /// <summary>Answers requests for rankings with sample players.</summary>
    public static void Answer() => SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_RANKING, static request =>
    {
        int purpose = request.Skip().Int();
        string list = request.Text();
        string[] cells = RankDefine.CellsOf(list);
        // A request for a page gets all six players, whatever range or conditions it names. A
        // request for the own rank gets rank 3.
        int[] ranks = purpose == 1 ? [1, 2, 3, 4, 5, 6] : [3];
        // Seven values come before the rows, as many as RankLists skips. The width is two more
        // than the cells, for the 6 and the rank that begin each row.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_RANKING,
            [0, purpose, list, 1, 0, ranks.Length, cells.Length + 2,
                .. ranks.SelectMany(rank => (object[])[6, rank, .. cells.Select(cell => CellOf(cell, rank))])]);
    });

    protected override void Open()
    {
        SampleRole.Enter();
        Answer();
        UIManager.CreatePanel<RankPanel>();
    }

    private static object CellOf(string cell, int rank)
    {
        // Only ranks from 1 to 6 have a player.
        var (name, career, sex, nation, vip) = s_players[rank - 1];
        return cell switch
        {
            "name" or "short" => WideStr.Make(name),
            "job" => career,
            "sex" => sex,
            "nation" => nation,
            "vip" => vip,
            "silver" => 400_000L / rank,
            "long" => 60L,
            "float" => 60f / rank,
            "partner" => "Pet001",
            "cloth" or "weapon" or "model" or "uid" => "",
            "score" => 60 - rank * 5,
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
