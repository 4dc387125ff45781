/*
 * Paints the weapon page of the chosen partner and sends the requests that awaken or upgrade the
 * weapon. OnInit sets up the price row and the buttons, and Paint needs that row, so it must come
 * later. Level, Next and Price are worked out anew at every read, so painting, the payment check
 * and the clicks follow the current data without a stored copy. A paid action checks its
 * conditions here first, then hands over to Companions without repainting the page itself.
 */
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;

namespace Orrin.Client.Features.Partners;

/// <summary>The weapon of the chosen partner: it is awakened first, and then upgraded.</summary>
[Layout("PartnerPanel/Root/PanelShow/Right/AwakePanel")]
public sealed class SubPartnerAwake : PartnerPanelLogic
{
    private const int LevelsAtOnce = 5;

    private PriceRow _price = null!;

    private int Level => SkillsOfPartners.GetPartnerSkillLevel(Row.AwakenWeapon);

    /// <summary>
    /// Lists the cost of the next action as item:count pairs joined by commas, the form that CanPay
    /// splits again. Items "a" and "b" with counts 2 and 5 give "a:2,b:5". Below level 1 it is the
    /// cost of awakening; once Next is null it is empty.
    /// </summary>
    private string Price => Level < 1 ? Row.AwakenItems
        : Next is { } next ? string.Join(',', next.upgradeItemID.Zip(next.upgradeItemCount, static (item, count) => $"{item}:{count}"))
        : "";

    /// <summary>
    /// Null means that there is no template for the level above the current one. Paint takes that
    /// as the last level once the weapon is awake.
    /// </summary>
    private PartnerSkillTpl? Next =>
        TemplateManager.GetTemplateData<PartnerSkillData>()?.GetSkillUpInfoByIDAndLevel(Row.AwakenWeapon, Level + 1);

    protected override void OnInit()
    {
        _price = Need("Bottom/Price").GetOrAddComponent<PriceRow>();
        _price.Init();
        _price.Open();
        BindButton(Need<Button>("WeaponBG"), ShowAwakeSkillDesc, ButtonAniType.none, coolTime: 0.2f);
        BindButton(Need<Button>("Desc"), ShowAwakeSkillDesc, ButtonAniType.none);
        BindButton(Need<Button>("Bottom/AwakeBtn"), OnClickAwakeBtn, ButtonAniType.none, coolTime: 1);
        BindButton(Need<Button>("Bottom/NoMax/1Btn"), () => Upgrade(1), coolTime: 0.3f);
        BindButton(Need<Button>("Bottom/NoMax/5Btn"), () => Upgrade(LevelsAtOnce), coolTime: 0.3f);
    }

    /// <summary>If the partner hasn't joined yet, the friendship page opens instead.</summary>
    protected override void OnChoose()
    {
        // A description left open for one partner would otherwise stay open for the next.
        Need("Desc").Active = false;
        // The tab changes just while this page is visible, so choosing a partner on another page
        // doesn't pull the player away from it.
        if (Node.ActiveInTree && Chosen.state != PartnerState.PET_STATE_ACTIVATED)
            Window.ChangeTab(PartnerPanel.SubPanelType.Affection);
    }

    public override void Paint()
    {
        string weapon = Row.AwakenWeapon;
        bool isAwake = Level > 0, isLast = isAwake && Next is null;
        Need<UISprite>("WeaponBG/Ring/Icon").spriteName = PartnerTexts.GetPartnerSkillIcon(weapon);
        // Alpha 0 makes the icon grey rather than invisible, as for the heads in
        // SubPartnerLife.ShowHead.
        Need<UISprite>("WeaponBG/Ring/Icon").Color = Color.White.WithAlpha(isAwake ? 1 : 0);
        Need<Text>("WeaponBG/ItemName").Content = TextManager.GetNameString("PetSkillName" + weapon);
        Need<Text>("WeaponBG/Level").Content = isAwake ? $"+{Level}" : "";
        BindTextFormat(Need<Text>("WeaponBG/ItemBelong"), "PartnerBelong", TextManager.GetNameString(Row.partnerName));
        BindText(Need<Text>("Desc/DescValue"), $"PetSkillName{weapon}Desc");

        (Need("LockPart").Active, Need("AwakePart").Active) = (!isAwake, isAwake);
        (Need("Bottom/AwakeBtn").Active, Need("Bottom/NoMax").Active) = (!isAwake, isAwake && !isLast);
        // The order of the cases matters: Next! is reached when the weapon is awake and not at its
        // last level, and then Next can't be null.
        Need<Text>("Bottom/Tips").Content = Own is null ? TextManager.GetUIString("PartnerErrorNotActive")
            : !isAwake ? TextManager.GetUIString("PartnerAwakeLockTips")
            : isLast ? TextManager.GetUIString("PartnerAwakeAwakeMaxTips")
            : UtilTools.FormatWith(TextManager.GetUIString("RolePanel_AwakeNeedStep"), Next!.needStepLevel);
        _price.Show(MoneyRecordData.CapitalType.CAPITAL_COPPER, 0, Price);
        Need("Bottom/AwakeBtn/RedPoint").Active = PartnerHints.CanAwaken(Own);
        bool canUpgrade = PartnerHints.CanUpgradeWeapon(Own);
        (Need("Bottom/NoMax/1Btn/RedPoint").Active, Need("Bottom/NoMax/5Btn/RedPoint").Active) = (canUpgrade, canUpgrade);
        PaintLevel("AwakePart/CurPorps", Level);
        PaintLevel("AwakePart/NextProps", Level + 1);
        Need("AwakePart/NextProps").Active = !isLast;
    }

    /// <summary>Shows the attributes that the weapon adds to the partner and to the player at a level.</summary>
    private void PaintLevel(string parent, int level)
    {
        PassiveSkillLvUpTemplate? own = TemplateManager.GetTemplateData<PassiveSkillLvUpData>()?.GetPassivitySkillGradeInfo(
            TemplateUtilTools.IntParse(Row.AwakenWeapon), level);
        // A level without a template clears the text, so nothing stays from the partner painted
        // before.
        Node.FindChild($"{parent}/Own")!.GetComponent<Text>()!.Content = own is null ? ""
            : string.Join("\n", own.attrNames.Zip(own.attrValues, static (name, value) =>
                UtilTools.FormatWith(TextManager.GetUIString("RolePanel_BondFormat2_1"), TextManager.GetUIString(name), value)));
        Node.FindChild($"{parent}/Role")!.GetComponent<Text>()!.Content = WeaponBonus(Row.AwakenWeapon, level);
    }

    /// <summary>What a partner's weapon adds to the player at a level.</summary>
    internal static string WeaponBonus(string weapon, int level)
    {
        // A missing template counts as package 0. If no attributes come out, the result is empty,
        // so the "PartnerForYou" sentence doesn't appear on its own.
        int package = TemplateManager.GetTemplateData<PartnerSkillData>()?.GetSkillUpInfoByIDAndLevel(weapon, level)?.MasterAddPck ?? 0;
        string attributes = AttributesOf(Companions.GetPartnerAddPackage(package), max: 3, separator: ", ");
        return attributes.Length == 0 ? "" : UtilTools.FormatWith(TextManager.GetUIString("PartnerForYou"), attributes);
    }

    private void ShowAwakeSkillDesc() => Need("Desc").Active = !Need("Desc").Active;

    /// <summary>
    /// Without a role the answer is no. All stops at the first item that the purse refuses, so the
    /// items after it aren't checked and can't start a jump of their own.
    /// </summary>
    private bool CanPay() => ObjectManager.mRole?.Get<Purse>() is { } purse
        && TemplateUtilTools.FormatKeyNumber(Price, [','], [':']).All(item => purse.HaveEnoughItem(item.Key, item.Value, jumpTo: true));

    private void OnClickAwakeBtn()
    {
        if (Own is null)
            ShowTipText("PartnerErrorNotActive");
        else if (CanPay())
            Companions.OnLogicRequestPartnerAwake(Chosen.id);
    }

    /// <summary>
    /// Does nothing for a partner that hasn't joined or a weapon without a next level. The step is
    /// checked before the price: with stepLevel 2 and needStepLevel 3 the player sees a message
    /// naming 3, and the purse isn't asked.
    /// </summary>
    private void Upgrade(int times)
    {
        if (Own is not { } partner || Next is not { } next)
            return;
        if (partner.stepLevel < next.needStepLevel)
            SystemText.ShowNoneSystemText(
                UtilTools.FormatWith(TextManager.GetUIString("RolePanel_Error_RoleStepMin"), next.needStepLevel), true);
        else if (!CanPay())
            return;
        else if (times == 1)
            Companions.OnLogicRequestPartnerAwakeSkilUp(Chosen.id, Row.AwakenWeapon);
        else
            Companions.OnLogicRequestPartnerAwakeSkilUp(Chosen.id, Row.AwakenWeapon, times);
    }
}
