using System.Linq;
using Orrin.Client.Features.Rankings;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine;

namespace Orrin.Client.Tests.Rankings;

public sealed class RankingTests : ServedRole
{
    [Fact]
    public void TheBetterOneStandsAboveThePlayer()
    {
        using var other = Meet("Lan");
        Serve(player =>
        {
            player.Set("FunctionState", -1L);
            player.World.Players.First(one => one.Name == "Lan").Set("Level", 300);
        });
        UIManager.CreatePanel<RankPanel>();
        Settle();
        Until(() => TextOf("MyRankText") is { Length: > 0 } own && own != "1");
        Node? first = null;
        Until(() =>
        {
            Settle();
            return (first = NodeOf(nameof(RankPanel))!.FindBelow("Who")?.FindBelow("Title1")) != null;
        });
        Assert.Equal("Lan", first!.GetComponent<Orrin.Engine.Windows.Text>()!.Content);
    }

    [Fact]
    public void EachQuestionAboutAListHearsItsOwnAnswer()
    {
        Serve(static player =>
        {
            player.Set("Nation", 1);
            player.World.Role("Quill")!.Set("Nation", 2);
        });
        var ranks = Role.Get<RankLists>();
        List<RankRow>? all = null, rivers = null, partners = null;
        ranks.QueryRankProp(RankDefine.PLAYER_LEVEL_RANK, 1, 50, rows =>
        {
            all = rows;
            ranks.QueryRankProp(RankDefine.PET_RANK, 1, 50, found => partners = found);
        });
        ranks.QueryRankProp(RankDefine.PLAYER_LEVEL_RANK, 1, 50, rows => rivers = rows, "player_nation", 1);
        Until(() => partners != null && rivers != null);

        Assert.Contains(all!, static row => row.nation != 1);
        Assert.All(rivers!, static row => Assert.Equal(1, row.nation));
        Assert.Equal(Enumerable.Range(1, rivers!.Count), rivers.Select(static row => row.localNum));
    }

    private static string TextOf(string node) =>
        NodeOf(nameof(RankPanel))!.FindBelow(node)!.GetComponent<Orrin.Engine.Windows.Text>()!.Content;
}
