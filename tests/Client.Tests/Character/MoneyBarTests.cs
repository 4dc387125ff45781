using Orrin.Client.Features;
using Orrin.Client.Features.Shop;
using Orrin.Client.Quests;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.LocalServer.Features.Shared;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Tests.Character;

/// <summary>The bar with the player's money, with a role of the local server.</summary>
public sealed class MoneyBarTests : ServedRole
{
    private static MoneyTitlePanel Bar => UIManager.GetPanelScript<MoneyTitlePanel>()!;

    private string Copper => Bar.Node.FindChild("Root/Coin/Text")!.GetComponent<Engine.Windows.Text>()!.Content;

    [Fact]
    public void TheBarFollowsTheMoneyAsLongAsAWindowWantsIt()
    {
        UIManager.InitMoneyTitlePanel();
        Settle();
        UIManager.CreatePanel<TaskPanel>();
        UIManager.CreatePanel<MountPanel>();
        Settle();
        Assert.True(Bar.Node.Active);
        Assert.Equal("20,000", Copper);
        Serve(player => Purse.Change(player, Currency.Copper, 50));
        Until(() => Copper == "20,050");

        // The next window finds copper there again, whatever another one has shown.
        Bar.ChangeCapitalType(CapitalType.CAPITAL_Gold);
        Assert.Equal("500", Copper);
        UIManager.HidePanel<TaskPanel>();
        UIManager.HidePanel<MountPanel>();
        Settle();
        Assert.False(Bar.Node.Active);
        UIManager.CreatePanel<TaskPanel>();
        Settle();
        Assert.Equal((true, "20,050"), (Bar.Node.Active, Copper));
    }
}
