namespace Orrin.Client.Features.Partners;

/// <summary>A slot for a partner, or a partner without a slot.</summary>
[Layout("PartnerSlotPanel/SlotItem")]
public sealed class PartnerSlotItem : SubPanelLogic
{
    /// <summary>Shows a partner, or an empty slot.</summary>
    /// <param name="note">The text below the portrait, unless there is a button.</param>
    /// <param name="isLocked">The slot isn't open yet.</param>
    internal void Show(string partnerID, string note, bool isLocked, Action onClick)
    {
        Need<UISprite>("RoleIconImage").spriteName = partnerID;
        Need("Lock").Active = isLocked;
        Need("TextLevel").Active = true;
        Need<Text>("TextLevel").Content = note;
        Need("BtnFunc").Active = false;
        BindButton(Node.GetComponent<Button>(), onClick);
        var mask = Need("Cover/mask").GetOrAddComponent<PartnerItemMask>();
        if (partnerID.Length > 0)
            mask.StartTimeDown();
        else
            mask.ResetTimeDown();
    }

    /// <summary>Shows the button that sends the partner into the fight, or home.</summary>
    internal void ShowFightButton(PartnerDataViewObjectItem partner)
    {
        (Need("BtnFunc").Active, Need("TextLevel").Active) = (true, false);
        BindText(Need<Text>("BtnFunc/Text"), partner.fightState == PartnerWorkState.InFight ? "PetPanel_PetRest" : "PetPanel_PetFight");
        BindButton(Need<Button>("BtnFunc"), () => ObjectManager.mRole?.Get<Companions>().ConfirmClearCD(partner));
    }

    /// <summary>Highlights a slot that a click would clear.</summary>
    internal void SetSelectState(bool isOn) => Need("Selected").Active = isOn;
}
