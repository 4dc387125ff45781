/*
 * Sells a lesson for copper or gold. Offer must set the apprentice and prices before a button is
 * used; Pay then checks the purse and sends either a request for that apprentice or, with the
 * toggle on, one for all.
 */
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Friends;

/// <summary>A master pays for a lesson of one apprentice, or of all.</summary>
[Page(typeof(FriendPanel), PageNumber.Release, IsBox = true, NodePath = "Over/MATask")]
public sealed class SubMATaskPanel : MentoringPage
{
    private string _uid = "";

    private static int Copper => GameConfigManager.GetIntVal("MACopperTask");

    private static int Gold => GameConfigManager.GetIntVal("MAGoldTask");

    public void Offer(string apprentice)
    {
        _uid = apprentice;
        // Cleared at each offer, so that a choice for all is not carried over to the next
        // apprentice.
        Need<Toggle>("Toggle").IsOn = false;
        Need<Text>("Left/Price/Text").Content = $"{Copper:N0}";
        Need<Text>("Right/Price/Text").Content = $"{Gold:N0}";
    }

    protected override void OnInit()
    {
        base.OnInit();
        BindButton(Need<Button>("Left/ReleaseBtn"), () => Pay(CapitalType.CAPITAL_COPPER, Copper));
        BindButton(Need<Button>("Right/ReleaseBtn"), () => Pay(CapitalType.CAPITAL_BIND_GOLD, Gold));
    }

    /// <summary>Missing copper can be exchanged first. If gold is missing, the friends' window closes.</summary>
    private void Pay(CapitalType currency, int price)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        bool isCopper = currency == CapitalType.CAPITAL_COPPER;
        (string apprentice, bool isForAll) = (_uid, Need<Toggle>("Toggle").IsOn);
        // Uses the apprentice and toggle state copied above, so a Send that runs later from the
        // purse still concerns what was chosen at the click.
        void Send() => _ = isForAll ? Mentoring.OnLogicMAOneKey(isCopper) : Mentoring.OnLogicMAReleaseTask(apprentice, isCopper);

        Hide();
        // Send runs here at once if the money suffices. Only copper hands Send to the purse as a
        // follow-up; for gold null is passed.
        if (role.Get<Purse>().HaveEnoughMoney(currency, price, jumpTo: true, isCopper ? Send : null, showTip: true))
            Send();
        else if (!isCopper)
            UIManager.HidePanel<FriendPanel>();
    }
}
