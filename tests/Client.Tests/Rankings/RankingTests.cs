using System.Linq;
using Orrin.Client.Features.Rankings;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;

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
            player.World.Players.First(one => one.Name == "Lan").Set("Level", 30);
        });
        UIManager.CreatePanel<RankPanel>();
        Settle();
        Until(() => TextOf("MyRankText") == "2");
        Settle();
        Assert.Equal("Lan", TextOf("Title1"));
    }

    private static string TextOf(string node) => NodeOf(nameof(RankPanel))!.FindBelow(node)!.GetComponent<Orrin.Engine.Windows.Text>()!.Content;
}
