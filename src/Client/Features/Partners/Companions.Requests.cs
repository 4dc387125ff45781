using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using static Orrin.Data.Protocol.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Partners;

/// <summary>How to visit a partner: for one of the partner's tokens and some copper, or by card for more copper alone.</summary>
public enum PartnerVisitTypes
{
    VISIT_TYPE_NORMAL = 1,
    VISIT_TYPE_CARD = 2,
}

// Requests to the server, which checks prices and levels.
public sealed partial class Companions
{
    /// <summary>Wins a partner whose friendship is complete.</summary>
    public static bool OnLogicRequestActivePartner(string petID) => RequestImprovement(CSPartnerMsg.PET_ACTIVATE, petID);

    public static bool OnLogicRequestPartnerLevelUp(string partnerID) => SendRequest(CSPartnerMsg.PET_RISE_LEVEL, partnerID);

    public static bool OnLogicRequestPartnerStarUp(string partnerID) => RequestImprovement(CSPartnerMsg.PET_RISE_STAR, partnerID);

    public static bool OnLogicRequestPartnerStepUp(string partnerID) => RequestImprovement(CSPartnerMsg.PET_RISE_STEP, partnerID);

    /// <summary>Asks for a partner's skills. They arrive like newly learned skills.</summary>
    public static bool OnLogicQueryPartnerSkill(string partnerID) => SendRequest(CSPartnerMsg.PET_SKILL_BOX, partnerID);

    public static bool OnLogicRequestRisePartnerSkill(string partnerID, string SkillID) =>
        SendRequest(CSPartnerMsg.PET_RISE_SKILL, partnerID, SkillID);

    /// <summary>Asks how long the player has waited for the next skill point.</summary>
    public static bool OnLogicQueryPartnerSkillPoint() => SendRequest(CSPartnerMsg.PET_GET_SKILL_POINT_TIMER);

    public static bool OnLogicRequestPartnerFight(string partnerID) => SendRequest(CSPartnerMsg.PET_WORK_FIGHT, partnerID);

    public static bool OnLogicRequestPartnerRest(string partnerID) => SendRequest(CSPartnerMsg.PET_REST_FIGHT, partnerID);

    public static bool OnLogicRequestExchangeSeat(int leftIndex, int rightIndex) =>
        SendRequest(CSPartnerMsg.PET_EXCHANGE_SEAT, leftIndex, rightIndex);

    /// <summary>Pays for the end of a partner's rest.</summary>
    public static bool OnLogicRequestClearCD(string partnerID) => SendRequest(CSPartnerMsg.PET_CLEAR_CD, partnerID);

    public static bool OnLogicRequestPartnerVisit(PartnerVisitTypes type, string partnerID) =>
        SendRequest(CSPartnerMsg.PET_VISIT, (int)type, partnerID);

    /// <summary>Challenges a partner to a contest, which raises the friendship.</summary>
    public static bool OnLogicRequestPartnerJoust(string partnerID) => SendRequest(CSPartnerMsg.PET_JOUST, partnerID);

    public static bool OnLogicRequestPartnerHelpOn(int index, string partnerID) => SendRequest(CSPartnerMsg.PET_HELP_ON, index, partnerID);

    public static bool OnLogicRequestPartnerHelpOff(int index) => SendRequest(CSPartnerMsg.PET_HELP_OFF, index);

    public static bool OnLogicRequestPartnerArrayOn(string id) => SendRequest(CSPartnerMsg.PET_ARRAY_ON, id);

    public static bool OnLogicRequestPartnerArrayExChange(string id, string changeid) =>
        SendRequest(CSPartnerMsg.PET_ARRAY_EXCHANGE, id, changeid);

    public static bool OnLogicRequestPartnerArrayOff(string id) => SendRequest(CSPartnerMsg.PET_ARRAY_OFF, id);

    /// <param name="bAuto">0 lets the next partner of the battle array take over automatically.</param>
    public static bool OnLogicRequestSetAutoArrayOn(int bAuto) => SendRequest(CSPartnerMsg.PET_AUTO_WORK_SELECT, bAuto);

    public static bool OnLogicRequestPartnerAwake(string partnerID) => RequestImprovement(CSPartnerMsg.PET_AWAKEN, partnerID);

    /// <summary>Upgrades the weapon of an awakened partner.</summary>
    public static bool OnLogicRequestPartnerAwakeSkilUp(string partnerID, string skillID) =>
        RequestUpgrade(CSPartnerMsg.PET_AWAKEN_WEAPON_UPGRADE, partnerID, skillID);

    /// <summary>Upgrades the weapon by several levels at once.</summary>
    public static bool OnLogicRequestPartnerAwakeSkilUp(string partnerID, string skillID, int count) =>
        RequestUpgrade(CSPartnerMsg.PET_AWAKEN_WEAPON_UPGRADE_ONEKEY, partnerID, skillID, count);

    /// <summary>Searches for new talents of a partner.</summary>
    public static bool OnLogicRequestPartnerGraspGift(string partnerID) =>
        s_isSearchingGifts = SendRequest(CSPartnerMsg.PET_TALENT_GRASP, partnerID);

    /// <param name="result">0 keeps the found talents, 1 discards them.</param>
    public static bool OnLogicRequestPartnerLearnGiftSave(int result) => SendRequest(CSPartnerMsg.PET_TALENT_GRASP_SAVE, result);

    /// <param name="result">1 locks the talent, 0 unlocks it.</param>
    public static bool OnLogicRequestPartnerGiftEngrave(string partnerID, string giftID, int result) =>
        SendRequest(CSPartnerMsg.PET_TALENT_ENGRAVE, partnerID, giftID, result);

    public static bool OnLogicRequestPartnerLearnGift(string partnerID, string giftBookID) =>
        SendRequest(CSPartnerMsg.PET_TALENT_LEARN, partnerID, giftBookID);

    public static bool OnLoginRequestActivePartnerBond(string partnerBondID) => SendRequest(CSPartnerMsg.PET_ACTIVATE_BOND, partnerBondID);

    /// <summary>Sends a partner into the fight, or home from it. If the partner rests, offers to end the rest for gold.</summary>
    public void ConfirmClearCD(PartnerDataViewObjectItem piv)
    {
        if (piv.fightState == PartnerWorkState.InFight)
            OnLogicRequestPartnerRest(piv.partnerID);
        if (piv.fightState != PartnerWorkState.NotInFight)
            return;
        if (piv.cdRemainSeconds > 0)
        {
            OfferToEndRest(piv);
            return;
        }
        if (PartnerStateCDValue > 0)
        {
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("PartnerPause"), PartnerStateCDValue), true);
            return;
        }
        OnLogicRequestPartnerFight(piv.partnerID);
        OnLogicQueryPartnerSkill(piv.partnerID);
    }

    /// <summary>Sends the partner at the role's side home.</summary>
    public void RestCurFightPartner()
    {
        if (OnFightPartnerVo is { } fighter)
            ConfirmClearCD(fighter);
    }

    private void OfferToEndRest(PartnerDataViewObjectItem partner)
    {
        string id = partner.partnerID;
        int cost = partner.GetPetMainTpl()?.CooldownPrice(partner.cdRemainSeconds) ?? 1;
        SystemPrompt.ShowMsgBox(TextManager.GetUIString("CharacterPanel_Pet"),
            UtilTools.FormatWith(TextManager.GetSysString("UI210104"), cost), PromptType.Style.CANCEL_OK, _ =>
            {
                if (Role.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_BIND_GOLD, cost, jumpTo: true, showTip: true))
                    OnLogicRequestClearCD(id);
            });
    }

    /// <summary>Remembers the partner, since the answer doesn't contain the id.</summary>
    private static bool RequestImprovement(CSPartnerMsg request, string partnerID, params ReadOnlySpan<object> values)
    {
        s_improvingPartner = partnerID;
        return SendRequest(request, [partnerID, .. values]);
    }

    /// <summary>Remembers the weapon's level, since the answer doesn't tell by how many levels it rose.</summary>
    private static bool RequestUpgrade(CSPartnerMsg request, string partnerID, string skillID, params ReadOnlySpan<object> values)
    {
        s_previousWeaponLevel = SkillsOfPartners.GetPartnerSkillLevel(skillID);
        return RequestImprovement(request, partnerID, [skillID, .. values]);
    }

    private static bool SendRequest(CSPartnerMsg request, params ReadOnlySpan<object> values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PET, [request, .. values]);
}
