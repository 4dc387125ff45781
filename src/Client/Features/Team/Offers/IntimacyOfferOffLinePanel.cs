/*
 * Offers a tab for each OffLineType and sends the player's choice to the server. Show runs at the
 * start and after each change of the offline record, and invokes the tab that the record names.
 * _sendsChoice tells such a call from a click.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Team.Offers;

/// <summary>The player chooses what the role earns while offline.</summary>
public sealed class IntimacyOfferOffLinePanel : PanelLogic
{
    private List<Action> _tabs = [];
    private bool _sendsChoice;

    /// <summary>
    /// Each number is the value for the server and the index in _tabs, and plus one it gives the
    /// tab's name: Equip is 1 and belongs to Tab02.
    /// </summary>
    public enum OffLineType
    {
        Exp = 0,
        Equip = 1,
        Stone = 2,
    }

    protected override void OnInit()
    {
        BindButton("ClosedBtn", HideSelf);
        BindButton("Shade", HideSelf);
        _tabs = BindTab([.. Enum.GetValues<OffLineType>()
            .Select(mode => new ToggleTab { m_TabBtn = Need<Button>($"Tab0{(int)mode + 1}"), m_ToggleAction = () => Choose(mode) })]);
    }

    protected override void OnRole(CRoleObject role)
    {
        IntimacyOffers offers = role.Get<IntimacyOffers>();
        offers.intimacyOfferOffLineRecordData.Changed.Add(this, _ => Show(offers));
        Show(offers);
    }

    private void Show(IntimacyOffers offers)
    {
        BindText("CurLevel", offers.IntimacyOfferLastLevelStr);
        BindText("CurExp", offers.IntimacyOfferExpRateStr);
        // Before the first quest is done, the role earns nothing offline.
        bool hasQuest = offers.intimacyOfferOffLineRecordData.GetAllData().Count > 0;
        foreach (OffLineType mode in Enum.GetValues<OffLineType>())
            Need<Button>($"Tab0{(int)mode + 1}").Usable = hasQuest;
        // Otherwise the record's own value would go back to the server as a new choice.
        _sendsChoice = false;
        _tabs.ElementAtOrDefault(offers.intimacyOfferOffLineRecordData.GetUpgradeType())?.Invoke();
        _sendsChoice = true;
    }

    private void Choose(OffLineType mode)
    {
        BindText("Tips", TextManager.GetUIString($"IntimacyOfferOffLinePanel_Tips_{mode}"));
        if (_sendsChoice)
            IntimacyOffers.OnLogicIntimacyOfferOffLineType((int)mode);
    }
}
