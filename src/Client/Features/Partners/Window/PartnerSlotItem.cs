namespace Orrin.Client.Features.Partners;

/// <summary>A place for a partner, or a partner without one.</summary>
[Layout("PartnerSlotPanel/SlotItem")]
public sealed class PartnerSlotItem : SubPanelLogic
{
    /// <summary>Shows somebody, or an empty place.</summary>
    /// <param name="note">Below the portrait, unless there is a button.</param>
    /// <param name="isLocked">The place isn't open yet.</param>
    internal void Show(string partnerID, string note, bool isLocked, Action press)
    {
        Need<UISprite>("RoleIconImage").spriteName = partnerID;
        Need("Lock").Active = isLocked;
        Need("TextLevel").Active = true;
        Need<Text>("TextLevel").Content = note;
        Need("BtnFunc").Active = false;
        BindButton(Node.GetComponent<Button>(), press);
        var mask = Need("Cover/mask").GetOrAddComponent<PartnerItemMask>();
        if (partnerID.Length > 0)
            mask.StartTimeDown();
        else
            mask.ResetTimeDown();
    }

    /// <summary>Lets the player send a seated partner into the fight, or home.</summary>
    internal void OfferFight(PartnerDataViewObjectItem partner)
    {
        (Need("BtnFunc").Active, Need("TextLevel").Active) = (true, false);
        BindText(Need<Text>("BtnFunc/Text"), partner.fightState == PartnerWorkState.InFight ? "PetPanel_PetRest" : "PetPanel_PetFight");
        BindButton(Need<Button>("BtnFunc"), () => ObjectManager.mRole?.Get<Companions>().ConfirmClearCD(partner));
    }

    /// <summary>A press would take the partner off, or put one here.</summary>
    internal void SetSelectState(bool isOn) => Need("Selected").Active = isOn;
}
