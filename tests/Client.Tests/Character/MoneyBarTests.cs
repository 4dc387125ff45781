using System.Linq;
using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Shop;
using Orrin.Client.Quests;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Features.Shared;
using Bag = Orrin.LocalServer.Features.Shared.Bag;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Tests.Character;

/// <summary>What the player sees of his money, with a role of the local server.</summary>
public sealed class MoneyBarTests : RoleFixture
{
    private static MoneyTitlePanel Bar => UIManager.GetPanelScript<MoneyTitlePanel>()!;

    private string Copper => Bar.Node.FindChild("Root/Coin/Text")!.GetComponent<Text>()!.Content;

    [Fact]
    public void TheBarFollowsTheMoneyAsLongAsAWindowWantsIt()
    {
        UIManager.InitMoneyTitlePanel();
        FinishLoading();
        UIManager.CreatePanel<TaskPanel>();
        UIManager.CreatePanel<MountPanel>();
        FinishLoading();
        Assert.True(Bar.Node.Active);
        Assert.Equal("20,000", Copper);
        ChangePlayer(player => Purse.Change(player, Currency.Copper, 50));
        WaitUntil(() => Copper == "20,050");

        // The next window finds copper there again, whatever another one has shown.
        Bar.ChangeCapitalType(CapitalType.CAPITAL_Gold);
        Assert.Equal("500", Copper);
        UIManager.HidePanel<TaskPanel>();
        UIManager.HidePanel<MountPanel>();
        FinishLoading();
        Assert.False(Bar.Node.Active);
        UIManager.CreatePanel<TaskPanel>();
        FinishLoading();
        Assert.Equal((true, "20,050"), (Bar.Node.Active, Copper));
    }

    /// <summary>Whoever falls while he looks at his skills is told what it costs to rise.</summary>
    [Fact]
    public void OverAPageThatShowsTheMoneyItselfTheBarStaysAway()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 30));
        UIManager.InitMoneyTitlePanel();
        UIManager.CreatePanel<DeadPromptPanel>(static prompt => prompt.ShowKilledContent(new("0,1", 0, "", 0)));
        FinishLoading();
        Assert.True(IsSeen());
        UIManager.CreatePanel<SkillPanel>();
        FinishLoading();
        Assert.False(IsSeen());
        UIManager.HidePanel<SkillPanel>();
        FinishLoading();
        Assert.True(IsSeen());

        // Composing takes money, and covers that of the bag.
        ChangePlayer(static player => Bag.Add(player, "Jewel20101", 3));
        UIManager.CreatePanel<CharacterMainPanel>();
        FinishLoading();
        Assert.False(IsSeen());
        UIManager.CreatePanel<ComposePanel>();
        FinishLoading();
        Assert.True(IsSeen());

        static bool IsSeen() => Bar.Node.GetComponent<OpacityGroup>() is not { Opacity: 0 };
    }

    /// <summary>The server has words for ember dust, and none for bound gold.</summary>
    [Fact]
    public void MoneyIsToldOnce()
    {
        const string won = "CapitalSmelt:61,CapitalBindGold:31";
        LoadTexts();
        UIManager.CreatePanel<ItemPickPanel>();
        FinishLoading();
        ChangePlayer(static player => Bag.Give(player, won));
        Gains.ShowPickedUp(AwardManager.ConvertToList(won));
        WaitForServer();
        Wait(0.1);
        Assert.Equal((1, 1), (TimesTold("61"), TimesTold("31")));

        static int TimesTold(string amount) => ChatModule.GetShowList(ChatType.System).Count(line => line.ShownText.Contains(amount));
    }
}
