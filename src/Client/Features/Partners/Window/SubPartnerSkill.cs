/*
 * Shows the two skills of the chosen partner and requests the next level of one. _isAwakening
 * picks the skill, and Skill, Level and the next row follow from it, so it must be set before
 * Paint. The countdown runs apart from this: opening the panel or a change of points sends a
 * query, SkillPointTime passes the waited time to StartSkillPointTimer, and the timer then
 * repaints only the line with the points.
 */
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Partners;

/// <summary>The chosen partner's own skill, and the one that comes with the awakened weapon. Skill points come back with time.</summary>
[Layout("PartnerPanel/Root/PanelShow/Right/SkillPanel")]
public sealed class SubPartnerSkill : PartnerPanelLogic
{
    private const string SkillPointTimer = "SkillPointTimer";

    private bool _isAwakening;
    /// <summary>
    /// At 0, PaintPoints leaves out the time.
    /// </summary>
    private int _secondsLeft;

    private static int Points => ObjectManager.mRole?.IntOf(ObjPropDefine.PetSkillPoint, 0) ?? 0;

    /// <summary>The seconds between two skill points; 0 if none come back.</summary>
    private static int Interval => (TemplateManager.GetTemplateData<PartnerSkillPointData>()
        ?.GetSkillPointInfoByVipLevel(ObjectManager.mRole?.IntOf(ObjPropDefine.PropVipLevel, 0) ?? 0)?.timeInterval ?? 0) / 1000;

    private string Skill => _isAwakening ? Row.AwakenSkill : Row.skillArray[0];

    /// <summary>The level of the chosen skill. A partner's own skill begins at 1.</summary>
    private int Level => SkillsOfPartners.GetPartnerSkillLevel(Skill) is >= 0 and var level ? level : _isAwakening ? 0 : 1;

    /// <summary>Counts down to the next point.</summary>
    /// <param name="lassPassTime">The seconds that the player has already waited for it.</param>
    public void StartSkillPointTimer(long lassPassTime)
    {
        // The old countdown ends first, because none may follow if the points are full or the
        // interval is 0.
        TimerManager.Destroy(SkillPointTimer);
        _secondsLeft = 0;
        if (Points < Limits.PartnerSkillPoints && Interval is > 0 and var interval)
        {
            // Whole intervals are dropped: with an interval of 300 and 650 seconds waited, 650 %
            // 300 is 50, so 250 are left. After exactly 300, a full 300 begin again.
            _secondsLeft = interval - (int)(lassPassTime % interval);
            // The callback only lowers the number; another countdown needs a new call of this
            // method.
            TimerManager.AddTimerCount(SkillPointTimer, _secondsLeft, (left, _) =>
            {
                _secondsLeft = left;
                if (IsOpened)
                    PaintPoints();
            });
        }
        PaintPoints();
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("Top/ShowSkill1/SkillBtn1"), () =>
        {
            Choose(isAwakening: false);
            Window.PlaySkillAniamtion();
        });
        BindButton(Need<Button>("Top/ShowSkill2/SkillBtn2"), () => Choose(isAwakening: true));
        BindButton(Need<Button>("Bottom/CostumePart/BtnSkillLevelUp"), OnClickSkillUpBtn, ButtonAniType.none, coolTime: 0.5f);
        BindButton(Need<Button>("Bottom/BtnAwake"), () => Window.ChangeTab(PartnerPanel.SubPanelType.Awake));
    }

    protected override void OnOpen(params object?[] args)
    {
        // The listeners are added before the query, so that they are there when its answer
        // arrives.
        ObjectManager.mRole?.Get<Companions>().SkillPointTime.Add(this, StartSkillPointTimer);
        ObjectManager.mRole?.Changes(ObjPropDefine.PetSkillPoint).Add(this, OnSkillPointChanged);
        Companions.OnLogicQueryPartnerSkillPoint();
        base.OnOpen(args);
    }

    protected override void OnHide() => TimerManager.Destroy(SkillPointTimer);

    protected override void OnChoose() => _isAwakening = false;

    public override void Paint()
    {
        PaintIcon("Top/ShowSkill1", "SkillBtn1", Row.skillArray[0], !_isAwakening);
        PaintIcon("Top/ShowSkill2", "SkillBtn2", Row.AwakenSkill, _isAwakening);

        int level = Level;
        PartnerSkillTpl? next = NextOf(level);
        Need<Text>("Mid/SkilllName").Content = TextManager.GetNameString("PetSkillName" + Skill);
        // Below level 1 there is no effect to describe by level, so the skill has a separate text.
        Need<Text>("Mid/SkilllDescriptionInfo").Content = level < 1
            ? TextManager.GetSysString($"{Skill}_0Desc")
            : PartnerTexts.ShowSkillDes(Skill, level);
        Need<Text>("Mid/NextDescription").Content = next is null ? "" : PartnerTexts.ShowSkillDes(Skill, next.skillLevel);
        // No next row means the highest level. Level 0, or a next row without a required step,
        // gets a general text. Otherwise the step is named: a needStepLevel of 2 shows that 2.
        Need<Text>("Mid/SkillRequire").Content = next is null ? TextManager.GetUIString("RolePanel_Error_RoleStepMax")
            : level == 0 || next.needStepLevel == 0 ? TextManager.GetUIString("PartnerNextLevel")
            : UtilTools.FormatWith(TextManager.GetUIString("RolePanel_SkillNeedStep"), next.needStepLevel);
        // Nothing is offered for a partner that the player doesn't own. Otherwise level 0 offers
        // the awakening, a higher level with a next row offers the upgrade, and the highest level
        // offers neither.
        Need("Bottom").Active = Own is not null;
        (Need("Bottom/CostumePart").Active, Need("Bottom/BtnAwake").Active) = (level > 0 && next is not null, level == 0);
        if (next is not null)
        {
            Need<UISprite>("Bottom/CostumePart/Coin").spriteName = QuantityPicker.IconOf((CapitalType)next.consumeType);
            Need<Text>("Bottom/CostumePart/SkillConsumeNum").Content = PriceRow.TextOf((CapitalType)next.consumeType, next.consumeMN);
        }
        PaintPoints();
    }

    /// <summary>
    /// Finds the row that describes level + 1, with its price and required step; null means that
    /// the skill can't rise further.
    /// </summary>
    private PartnerSkillTpl? NextOf(int level) =>
        TemplateManager.GetTemplateData<PartnerSkillData>()?.GetSkillUpInfoByIDAndLevel(Skill, level + 1);

    /// <summary>
    /// Asks for the level of the given skill, because Level only knows the chosen one and both
    /// icons are painted. A negative level makes the picture transparent and its text empty.
    /// </summary>
    private void PaintIcon(string parent, string button, string skill, bool isChosen)
    {
        Node icon = Node.FindChild($"{parent}/{button}")!;
        int level = SkillsOfPartners.GetPartnerSkillLevel(skill);
        UISprite picture = icon.FindChild("Icon")!.GetComponent<UISprite>()!;
        picture.spriteName = PartnerTexts.GetPartnerSkillIcon(skill);
        picture.Color = Color.White.WithAlpha(level < 0 ? 0 : 1);
        icon.FindChild("Selected")!.Active = isChosen;
        icon.GetOrAddComponent<OpacityGroup>().Opacity = isChosen ? 1 : 0.55f;
        Text text = Node.FindChild($"{parent}/SkillLevelText")!.GetComponent<Text>()!;
        text.Content = level < 0 ? "" : UtilTools.FormatWith(TextManager.GetUIString("CreateRoleLv"), level);
    }

    /// <summary>
    /// The time appears only while points are missing and seconds are left; otherwise the count
    /// stands alone.
    /// </summary>
    private void PaintPoints() => Need<Text>("Bottom/CostumePart/SkillPoint").Content =
        Points >= Limits.PartnerSkillPoints || _secondsLeft == 0
            ? UtilTools.FormatWith(TextManager.GetUIString("PartnerSkillPoints"), Points, Limits.PartnerSkillPoints)
            : UtilTools.FormatWith(TextManager.GetString("RolePanel_SkillPoint_Time"), Points, Limits.PartnerSkillPoints,
                UtilTools.ConvertSecsToMinute(_secondsLeft));

    private void Choose(bool isAwakening)
    {
        _isAwakening = isAwakening;
        Paint();
    }

    /// <summary>A new or spent point may change the time until the next one.</summary>
    private void OnSkillPointChanged(CGameObject role)
    {
        // A closed panel needs no query, since OnOpen sends one.
        if (IsOpened)
            Companions.OnLogicQueryPartnerSkillPoint();
    }

    private void OnClickSkillUpBtn()
    {
        if (Own is not { } partner)
            return;
        (string id, string skill) = (Chosen.id, Skill);
        // The first check that fails decides the message. Money comes last, so it only matters
        // when points, level and step already allow the upgrade.
        if (Points < 1)
            ShowTipText("RolePanel_Error_SkillPoints");
        else if (NextOf(Level) is not { } next)
            ShowTipText("RolePanel_Error_SkillMax");
        else if (partner.stepLevel < next.needStepLevel)
            SystemText.ShowNoneSystemText(
                UtilTools.FormatWith(TextManager.GetUIString("RolePanel_Error_RoleStepMin"), next.needStepLevel), true);
        else if (ObjectManager.mRole?.Get<Purse>()
            .HaveEnoughMoney((CapitalType)next.consumeType, next.consumeMN, jumpTo: true, UpgradeSkill, showTip: true) == true)
            UpgradeSkill();

        // Uses the id and skill from the moment of the click, so that a later call through
        // HaveEnoughMoney can't upgrade another choice.
        void UpgradeSkill() => Companions.OnLogicRequestRisePartnerSkill(id, skill);
    }
}
