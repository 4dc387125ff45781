/*
 * Checks when the money bar is shown, what it displays and how received money is reported, with a
 * role of the local server. The bar is created once by InitMoneyTitlePanel and then reacts to
 * other windows being opened and closed. It can be out of sight in two ways: its node is inactive
 * when no window needs it, or its opacity is 0 while a window shows the money itself.
 */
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

/// <summary>The bar with the player's money, with a role of the local server.</summary>
public sealed class MoneyBarTests : RoleFixture
{
    /// <summary>
    /// InitMoneyTitlePanel must have run before this is used, as there is no check for a missing
    /// bar.
    /// </summary>
    private static MoneyTitlePanel Bar => UIManager.GetPanelScript<MoneyTitlePanel>()!;

    /// <summary>
    /// The text has separators, so comparisons need 20,050 and not 20050. After ChangeCapitalType
    /// it holds the amount of the other currency.
    /// </summary>
    private string Copper => Bar.Node.FindChild("Root/Coin/Text")!.GetComponent<Text>()!.Content;

    [Fact]
    public void TheBarShowsTheMoneyWhileAWindowNeedsIt()
    {
        UIManager.InitMoneyTitlePanel();
        FinishLoading();
        UIManager.CreatePanel<TaskPanel>();
        UIManager.CreatePanel<MountPanel>();
        FinishLoading();
        Assert.True(Bar.Node.Active);
        Assert.Equal("20,000", Copper);
        ChangePlayer(player => Purse.Change(player, Currency.Copper, 50));
        // The change is made on the server and reaches the bar later, so it is awaited.
        WaitUntil(() => Copper == "20,050");

        // A window can show another currency. The next one shows copper again.
        Bar.ChangeCapitalType(CapitalType.CAPITAL_Gold);
        Assert.Equal("500", Copper);
        // Both windows need the bar, so it is checked only after the last of them has closed.
        UIManager.HidePanel<TaskPanel>();
        UIManager.HidePanel<MountPanel>();
        FinishLoading();
        Assert.False(Bar.Node.Active);
        UIManager.CreatePanel<TaskPanel>();
        FinishLoading();
        Assert.Equal((true, "20,050"), (Bar.Node.Active, Copper));
    }

    /// <summary>The revive window needs the bar, and the skill window shows the money itself.</summary>
    [Fact]
    public void TheBarIsHiddenWhileAWindowShowsTheMoneyItself()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 30));
        UIManager.InitMoneyTitlePanel();
        UIManager.CreatePanel<DeadPromptPanel>(static prompt => prompt.ShowKilledContent(new("0,1", 0, "", 0)));
        FinishLoading();
        Assert.True(IsVisible());
        UIManager.CreatePanel<SkillPanel>();
        FinishLoading();
        Assert.False(IsVisible());
        UIManager.HidePanel<SkillPanel>();
        FinishLoading();
        Assert.True(IsVisible());

        // Composing costs money, and its window covers the money that the bag shows.
        ChangePlayer(static player => Bag.Add(player, "Jewel20101", 3));
        UIManager.CreatePanel<CharacterMainPanel>();
        FinishLoading();
        Assert.False(IsVisible());
        UIManager.CreatePanel<ComposePanel>();
        FinishLoading();
        Assert.True(IsVisible());

        // A bar without an OpacityGroup counts as visible, because null doesn't match the pattern
        // either.
        static bool IsVisible() => Bar.Node.GetComponent<OpacityGroup>() is not { Opacity: 0 };
    }

    /// <summary>The server sends a text about ember dust, but none about bound gold.</summary>
    [Fact]
    public void ReceivedMoneyIsReportedOnce()
    {
        // The two amounts differ, so the lines of each currency can be counted by their number
        // alone.
        const string award = "CapitalSmelt:61,CapitalBindGold:31";
        LoadTexts();
        UIManager.CreatePanel<ItemPickPanel>();
        FinishLoading();
        ChangePlayer(static player => Bag.Give(player, award));
        // The client reports the award here in addition to the server's text. Each amount must
        // still end up in one line.
        Gains.ShowPickedUp(AwardManager.ConvertToList(award));
        WaitForServer();
        // The extra time lets a second line appear, which would otherwise be missed by the count.
        Wait(0.1);
        Assert.Equal((1, 1), (CountLines("61"), CountLines("31")));

        static int CountLines(string amount) => ChatModule.GetShowList(ChatType.System).Count(line => line.ShownText.Contains(amount));
    }
}
