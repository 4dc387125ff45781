/*
 * Checks what the player is told when money is missing and what is asked before gold is spent. A
 * ServerTable fills the purse's records as the server would, the purse decides, and the results
 * are read from the windows SystemText and SystemPrompt. Those need frames to appear, so a test
 * calls ReadMessages before it looks at either.
 */
using System.Linq;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using Orrin.Client.Tests.Records;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Engine.Windows;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Tests.Role;

/// <summary>Messages and questions before the player pays.</summary>
public sealed class CostTests : PanelFixture
{
    private const string NotEnoughGold = "ui_form_nation_official_module_35";

    private readonly CRoleObject _role = new();
    private readonly ServerTable _purse;

    public CostTests()
    {
        _purse = new ServerTable(_role.Get<Purse>().moneyData);
        // Must exist before a message is read, since ReadMessages takes its node for granted.
        UIManager.CreatePanel<SystemText>();
        FinishLoading();
    }

    /// <summary>
    /// Gold makes up for missing bound gold: 30 and 20 cover 50, but 30 and 19 are one short. A
    /// need of -1 is refused for copper and accepted for bound gold. Missing honor gives no
    /// message.
    /// </summary>
    [Theory]
    [InlineData(CapitalType.CAPITAL_COPPER, 150, 0, 100, true, "")]
    [InlineData(CapitalType.CAPITAL_COPPER, 30, 0, 100, false, "ui_form_guild_20")]
    [InlineData(CapitalType.CAPITAL_COPPER, 150, 0, -1, false, "ui_form_guild_20")]
    [InlineData(CapitalType.CAPITAL_CHIVALRY, 0, 0, 1, false, "sys_shop_chivalry_not_enough")]
    [InlineData(CapitalType.CAPITAL_HONOR, 0, 0, 1, false, "")]
    [InlineData(CapitalType.CAPITAL_BIND_GOLD, 30, 20, 50, true, "")]
    [InlineData(CapitalType.CAPITAL_BIND_GOLD, 30, 19, 50, false, NotEnoughGold)]
    [InlineData(CapitalType.CAPITAL_BIND_GOLD, 30, 1, -1, true, "")]
    public void MissingMoneyIsReported(CapitalType type, int owned, int gold, int need, bool isEnough, string expected)
    {
        AddMoney(type, owned);
        AddMoney(CapitalType.CAPITAL_Gold, gold);
        Assert.Equal(isEnough, _role.Get<Purse>().HaveEnoughMoney(type, need, showTip: true));
        Assert.Equal(expected, ReadMessages());
    }

    /// <summary>
    /// Bound gold can't pay a price in gold. With 10 and 39 even the sum misses 50, so the usual
    /// message appears; from a sum of 50 on, the message says that only bound gold would make up
    /// for it.
    /// </summary>
    [Theory]
    [InlineData(10, 39, NotEnoughGold)]
    [InlineData(10, 40, "gold_only_bound")]
    [InlineData(0, 50, "gold_only_bound")]
    public void ReportsThatBoundGoldDoesNotCount(int gold, int bound, string expected)
    {
        AddMoney(CapitalType.CAPITAL_Gold, gold);
        AddMoney(CapitalType.CAPITAL_BIND_GOLD, bound);
        Assert.False(_role.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_Gold, 50, showTip: true));
        Assert.Equal(expected, ReadMessages());
    }

    /// <summary>
    /// The price is 50. Bound gold alone covers it with 80, gold alone with 60, and 30 and 40 only
    /// together, each with its own question. 30 and 10 are too little, so a message appears
    /// instead.
    /// </summary>
    [Theory]
    [InlineData(80, 0, "CostBindGoldTips")]
    [InlineData(0, 60, "CostGoldTips")]
    [InlineData(30, 40, "CostBindGoldAndGoldTips")]
    [InlineData(30, 10, NotEnoughGold)]
    public void GoldIsOnlySpentAfterAConfirmation(int bound, int gold, string question)
    {
        AddMoney(CapitalType.CAPITAL_BIND_GOLD, bound);
        AddMoney(CapitalType.CAPITAL_Gold, gold);
        int payments = 0;
        _role.Get<Purse>().CostGold(50, () => payments++);
        // Also runs the frames in which the question opens, so it has to come before the search
        // for the window.
        string messages = ReadMessages();
        if (NodeOf(nameof(SystemPrompt)) is { } box)
        {
            Assert.Equal(question, box.FindBelow("content")!.GetComponent<Text>()!.Content);
            // The payment must wait for the click and then happen once.
            Assert.Equal(0, payments);
            Click(nameof(SystemPrompt), "sure");
            Assert.Equal(1, payments);
        }
        else
        {
            Assert.Equal((question, 0), (messages, payments));
        }
    }

    /// <summary>
    /// The enum is cast because ServerTable would otherwise treat it as a string and fail. The long
    /// amount makes the third column VT_INT64.
    /// </summary>
    private void AddMoney(CapitalType type, long amount) => _purse.Add(0, (int)type, amount);

    private string ReadMessages()
    {
        FinishLoading();
        Wait(0.4);
        var tips = new List<Text>();
        // Collects all tips shown, so a second, unexpected message would change the result.
        // Without a tip it is empty.
        NodeOf(nameof(SystemText))!.Find("systemTipLocation")!.GetComponentsBelow(tips);
        return string.Join(' ', tips.Select(tip => tip.Content));
    }
}
