/*
 * Paints the friendship page for the chosen partner and sends the requests behind its buttons.
 * Paint chooses between two lower halves: visits while the friendship can still grow, and the
 * award once it is complete or the partner can be unlocked. PaintFriendship fills the upper part
 * in both cases. The click handlers check fights, level, items or copper first, then send a
 * request, and read the same configured prices as the painting methods, so the two have to stay in
 * step.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Partners;

/// <summary>The friendship with the chosen partner: how to raise it, and what it brings.</summary>
[Layout("PartnerPanel/Root/PanelShow/Right/SearchPanel")]
public sealed class SubPartnerAffection : PartnerPanelLogic
{
    /// <summary>
    /// A package number that stands for the end of the steps. PaintStep then shows a text in place
    /// of attributes.
    /// </summary>
    private const int NoNextStep = -1;
    private const float BarSeconds = 0.4f;

    private PriceRow _price = null!;

    /// <summary>
    /// Without a role no fights count as used, so the result is the full maximum.
    /// </summary>
    private static int FightsLeft =>
        GameConfigManager.GetIntVal("MaxPartnerFightTime") - (ObjectManager.mRole?.IntOf(ObjPropDefine.JoustNum, 0) ?? 0);

    /// <summary>
    /// Holds for 30 of 30 but not for 20 of 40. It also holds after the last step, where
    /// nextFriendShip is 0, so the page then shows the award.
    /// </summary>
    private bool IsComplete => Chosen.curFriendShip >= Chosen.nextFriendShip;

    protected override void OnInit()
    {
        // The row is prepared once here, before PaintVisits calls Show on it.
        _price = Need("Bottom01/Left/Price").GetOrAddComponent<PriceRow>();
        _price.Init();
        _price.Open();
        BindTextFormat(Need<Text>("Bottom01/Left/add"), "PetPanel_SearchDesc01", GameConfigManager.GetIntVal("PartnerVisitFriendValue"));
        BindButton(Need<Button>("Top/Title/ChallengeBtn"), OnClickChallengeBtn, coolTime: 0.5f);
        BindButton(Need<Button>("Bottom01/Left/SearchBtn01"), OnClickVisitBtn, coolTime: 0.3f);
        BindButton(Need<Button>("Bottom01/Right/SearchBtn02"), OnClickAcerVisitBtn, coolTime: 0.3f);
        BindButton(Need<Button>("Bottom02/RecruitBtn"), OnClickRecruitBtn, coolTime: 0.5f);
        BindButton(Need<Button>("Bottom02/StarUpBtn"), () => Companions.OnLogicRequestPartnerStarUp(Chosen.id), coolTime: 0.5f);
    }

    public override void Paint()
    {
        Need<Text>("Top/Title/Name").Content = PartnerTexts.GetPartnerColorNameStr(Chosen.id);
        Need("Top/Title/FightValueLimit").Active = Chosen.state == PartnerState.PET_STATE_LOCKING;
        BindTextFormat(Need<Text>("Top/Title/FightValueLimit"), "PartnerFightValueLimit", Row.ActLevel, Row.ActCopper);
        // A partner in state CAN_UNLOCK goes to the award whatever the friendship numbers say.
        // Exactly one of the two lower halves is active.
        bool canVisit = Chosen.state != PartnerState.PET_STATE_CAN_UNLOCK && !IsComplete;
        Need("Top/Title/ChallengeBtn").Active = canVisit;
        Need<Text>("Top/Title/ChallengeBtn/FightTime").Content = UtilTools.BuildConsumeString(FightsLeft,
            GameConfigManager.GetIntVal("MaxPartnerFightTime"));
        (Need("Bottom01").Active, Need("Bottom02").Active) = (canVisit, !canVisit);
        PaintFriendship();
        if (canVisit)
            PaintVisits();
        else
            PaintAward();
    }

    private void PaintFriendship()
    {
        // A next value of 0 marks the last step. It has to be caught before the division below;
        // the bar is then simply full.
        bool isLast = Chosen.nextFriendShip == 0;
        Need<Text>("Top/Progress/Slider/Point").Content = isLast
            ? TextManager.GetString("PartnerPanel_SliderMax")
            : $"{Chosen.curFriendShip}/{Chosen.nextFriendShip}";
        // The cast keeps the fraction: 20 of 40 gives 0.5, where whole numbers would give 0.
        BindSliderAni(Need<Slider>("Top/Progress/Slider"), isLast ? 1 : (float)Chosen.curFriendShip / Chosen.nextFriendShip, BarSeconds);

        (Need("Top/PropAdd").Active, Need("Top/Story").Active) = (Own is not null, Own is null);
        Need<Text>("Top/Story").Content = TextManager.GetNameString("Desc" + Chosen.id);
        // Steps are shown only for an own partner, since the sum below needs a star level. For
        // others the story takes this place.
        if (Own is null || TemplateManager.GetTemplateData<PartnerFriendshipData>() is not { } steps)
            return;
        // The steps are found by a total: the amount for the star level plus the present
        // friendship. If the stars account for 60 and the partner has 20, the lookup is at 80. It
        // also writes the package of the following step to next.
        int spent = TemplateManager.GetTemplateData<PartnerStarData>()?.GetCurFriendShipByStar(Chosen.id, Own.starLevel) ?? 0, next = 0;
        PartnerFriendshipTpl? step = steps.GetInfoAt(Chosen.id, spent + Chosen.curFriendShip, ref next);
        PaintStep(Need("Top/PropAdd/LastProp"), step?.MasterPackage ?? 0);
        // At the last step 0 is passed, which isn't NoNextStep, so the node is hidden if no
        // package is found for it.
        PaintStep(Need("Top/PropAdd/CurProp"), isLast ? 0 : next);
    }

    /// <summary>Shows the attributes and the power that a step of the friendship adds to the player.</summary>
    private static void PaintStep(Node node, int package)
    {
        PropPackNew? pack = Companions.GetPartnerAddPackage(package);
        // There are three cases: a package that is found shows its attributes and power,
        // NoNextStep without one shows the text for the end, and any other number without a
        // package hides the node.
        node.Active = pack is not null || package == NoNextStep;
        node.FindChild("Lines")!.GetComponent<Text>()!.Content = pack is null
            ? TextManager.GetUIString("PartnerPanel_StepMax")
            : AttributesOf(pack);
        node.FindChild("PowerText")!.GetComponent<Text>()!.Content = pack is null ? ""
            : UtilTools.FormatWith(TextManager.GetUIString("PartnerPanel_StepPower"), UtilsProp.GetBattleAbility(pack, 1));
    }

    private void PaintVisits()
    {
        _price.Show(CapitalType.CAPITAL_COPPER, GameConfigManager.GetIntVal("PartnerVisitConsume"), $"{Row.activeItemID}:1");
        int gain = GameConfigManager.GetIntVal("PartnerVisitFriendValue");
        Need("Bottom01/Right/TimeString").Active = Chosen.state == PartnerState.PET_STATE_LOCKING && gain > 0;
        // Keeps a configured gain of 0 out of the division. The sum rounds up, because a part of a
        // visit isn't possible: 20 missing at 6 a visit gives (20 + 5) / 6 = 4.
        if (gain > 0)
            BindTextFormat(Need<Text>("Bottom01/Right/TimeString"), "PartnerNeedToken",
                (Chosen.nextFriendShip - Chosen.curFriendShip + gain - 1) / gain);
        Need("Bottom01/Left/SearchBtn01/RedPoint").Active = PartnerHints.CanVisit(Chosen);
        BindTextFormat(Need<Text>("Bottom01/Right/NoTimeTips"), "PartnerCardVisit",
            GameConfigManager.GetIntVal("PartnerVisitVipConsume"), Companions.CardVisitsLeft);
        Need<Button>("Bottom01/Right/SearchBtn02").Usable = Companions.CardVisitsLeft > 0;
        Need("Bottom01/Right/SearchBtn02/RedPoint").Active = PartnerHints.CanVisitByCard(Chosen);
    }

    /// <summary>Shows what a complete friendship allows.</summary>
    private void PaintAward()
    {
        // Without a role the comparison of levels is false, so canJoin is false too. A partner who
        // isn't owned then shows the level that is needed, and neither button appears.
        bool isOwn = Own is not null, canJoin = !isOwn && ObjectManager.mRole?.mLevel >= Row.ActLevel, isLast = Chosen.nextFriendShip == 0;
        Need<Text>("Bottom02/Description").Content = isOwn ? TextManager.GetUIString(isLast ? "PartnerStarMax" : "PetPanel_SearchDesc04")
            : canJoin ? TextManager.GetUIString("PetPanel_SearchDesc03")
            : UtilTools.FormatWith(TextManager.GetUIString("PartnerLessAffectLevel"), Row.ActLevel);
        (Need("Bottom02/RecruitBtn").Active, Need("Bottom02/Consume").Active, Need("Bottom02/StarUpBtn").Active) =
            (canJoin, canJoin, isOwn && !isLast);
        Need("Bottom02/RecruitBtn/RedPoint").Active = PartnerHints.CanJoinOrGetStar(Chosen);
        // Can stay on, because the button around it is active only for an own partner with a
        // further step.
        Need("Bottom02/StarUpBtn/RedPoint").Active = true;
        BindTextFormat(Need<Text>("Bottom02/Consume/Text"), "StoneCost", PriceRow.TextOf(CapitalType.CAPITAL_COPPER, Row.ActCopper));
    }

    private void OnClickChallengeBtn()
    {
        if (FightsLeft < 1)
            ShowTipText("PartnerErrorNoFightTimeLess");
        else if (TemplateManager.GetTemplateData<PartnerJoustData>()?.Find(Chosen.id)?.LevelLimit is { } limit
            && limit > ObjectManager.mRole?.mLevel)
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("PartnerJoustLevel"), limit), true);
        else
            Companions.OnLogicRequestPartnerJoust(Chosen.id);
    }

    private void OnClickVisitBtn()
    {
        // The item is checked before the copper, and the first one missing ends the chain, so the
        // player is sent to only one place at a time.
        if (ObjectManager.mRole?.Get<Purse>() is { } purse && purse.HaveEnoughItem(Row.activeItemID, 1, jumpTo: true)
            && purse.HaveEnoughMoney(CapitalType.CAPITAL_COPPER,
                GameConfigManager.GetIntVal("PartnerVisitConsume"), jumpTo: true, showTip: true))
            Companions.OnLogicRequestPartnerVisit(PartnerVisitTypes.VISIT_TYPE_NORMAL, Chosen.id);
    }

    /// <summary>
    /// Missing copper can be exchanged first. The visit is for the partner who was chosen at the click, even if the player has chosen
    /// another one since.
    /// </summary>
    private void OnClickAcerVisitBtn()
    {
        // Copied now, because the action may run later, when Chosen can be someone else.
        string partner = Chosen.id;
        Pay(GameConfigManager.GetIntVal("PartnerVisitVipConsume"),
            () => Companions.OnLogicRequestPartnerVisit(PartnerVisitTypes.VISIT_TYPE_CARD, partner));
    }

    private void OnClickRecruitBtn()
    {
        string partner = Chosen.id;
        Pay(Row.ActCopper, () => Companions.OnLogicRequestActivePartner(partner));
    }

    /// <summary>
    /// Runs the action at once if there is enough copper. Otherwise it has been handed to
    /// HaveEnoughMoney, for use after an exchange, and must not run here. The comparison with true
    /// also covers a missing role, for which nothing happens.
    /// </summary>
    private static void Pay(int copper, Action action)
    {
        if (ObjectManager.mRole?.Get<Purse>()
            .HaveEnoughMoney(CapitalType.CAPITAL_COPPER, copper, jumpTo: true, action, showTip: true) == true)
            action();
    }
}
