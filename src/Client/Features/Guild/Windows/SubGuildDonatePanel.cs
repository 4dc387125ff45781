/*
 * Offers up to three donations, one card for each template row, and allows one donation a day.
 * OnInit builds the cards, and ShowTimes enables or disables their buttons whenever the role's
 * donation counter changes. A click goes through Donate, which checks the purse before it sends
 * the request. The page doesn't count donations itself, so the buttons change only when the role
 * property does.
 */
using Orrin.Client.Features.Money;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Guild;

/// <summary>The daily donation to the guild, with a choice of three currencies.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Donate, IsBox = true, NodePath = "SubPanels/DonatePanel")]
public sealed class SubGuildDonatePanel : GuildPage
{
    private const int OfferCount = 3;
    private const int DonationsPerDay = 1;

    /// <summary>
    /// The cards are kept because ShowTimes has to reach their buttons after OnInit.
    /// </summary>
    private readonly List<(GuildDonateTpl Row, Node Card)> _cards = [];

    protected override void OnInit()
    {
        BindClosing();
        // Rows beyond the third are ignored, and a missing table leaves the page without cards.
        foreach (var row in TemplateManager.GetTemplateData<GuildDonateData>()?.GetAll().Take(OfferCount) ?? [])
        {
            Node card = Need("GuildItemDonate").Copy(Need("Content"));
            card.Active = true;
            _cards.Add((row, card));
            FillCard(row, card);
        }
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Changes(ObjPropDefine.GuildDonateTimes).Add(this, ShowTimes);
        // The subscription reports only later changes, so the present state is drawn once by hand.
        ShowTimes(role);
    }

    /// <summary>
    /// Type 0 is copper, 1 is bound gold, and every other value counts as trade silver. FillCard
    /// chooses the cost text by the same cases, so a new type must be added in both places.
    /// </summary>
    private static CapitalType CurrencyOf(GuildDonateTpl row) => row.Type switch
    {
        0 => CapitalType.CAPITAL_COPPER,
        1 => CapitalType.CAPITAL_BIND_GOLD,
        _ => CapitalType.CAPITAL_TRADE_SILVER,
    };

    private static Text TextIn(Node node, string name) => node.FindChild(name)!.GetComponent<Text>()!;

    private void FillCard(GuildDonateTpl row, Node card)
    {
        TextIn(card, "Title").Content = TextManager.GetUIString($"GuildDonateTitle{row.ID}");
        BindImage(card.FindChild("Bg")!.GetComponent<Image>(), ResourceDefine.GuildIconPath + row.DonateIcon);
        BindTextFormat(TextIn(card, "textCost"), row.Type switch
        {
            0 => "GuildInfoPanel_Donate_Tip2",
            1 => "GuildInfoPanel_Donate_Tip3",
            _ => "GuildInfoPanel_Donate_Tip4",
        }, $"{row.Cost:N0}");
        BindTextFormat(TextIn(card, "textEarn"), "GuildInfoPanel_Donate_Tip1", row.Contrib, $"{row.GuildDonate:N0}");
        BindButton(card.FindChild("btnDonate")!.GetComponent<Button>(), () => Donate(row));
    }

    private void ShowTimes(CGameObject role)
    {
        // A counter that isn't set counts as 0, which leaves 1 - 0 = 1 donation. After one
        // donation the result is 0, and the buttons of all cards go off together.
        int left = DonationsPerDay - role.IntOf(ObjPropDefine.GuildDonateTimes, 0);
        BindTextFormat(Need<Text>("Time"), "GuildInfoPanel_DonateTimes", UtilTools.BuildConsumeString(left, DonationsPerDay));
        foreach (var (_, card) in _cards)
        {
            card.FindChild("btnDonate")!.GetComponent<Button>()!.Usable = left > 0;
            TextIn(card, "DonateText").Content = TextManager.GetUIString(left > 0 ? "GuildInfoPanel_Donate" : "GuildInfoPanel_Donated");
        }
    }

    private static void Donate(GuildDonateTpl row)
    {
        void Send() => GuildLife.OnLogicGuildDonation(row.Cost);
        // Send is called here if the money is there, and also handed to the purse as a callback
        // for the case that it isn't. Without a role the comparison with true fails and nothing is
        // sent. The request carries the cost, not the row's ID.
        if (ObjectManager.mRole?.Get<Purse>().HaveEnoughMoney(CurrencyOf(row), row.Cost, jumpTo: true, Send, showTip: true) == true)
            Send();
    }
}
