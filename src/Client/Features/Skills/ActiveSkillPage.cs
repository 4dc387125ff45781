/*
 * Shows the player's four active skills and trains them, singly or all at once. ShowSkills fills
 * the cells and passes the selection to Choose, which draws the skill's text, its price and its
 * passive skills. Training only sends a request; the answer comes back through OnSkillChanged,
 * which draws the page again. Money changes redraw just the price, and level changes redraw
 * everything.
 */
using System.Globalization;
using Orrin.Client.Combat;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using Orrin.Client.Reddot;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features;

/// <summary>The page of the active skills: the effect of each now and at its next level, the price, and a preview.</summary>
[Layout("SkillPanel/Root/initiative")]
public sealed class ActiveSkillPage : SubPanelLogic
{
    /// <summary>
    /// Besides counting the cells, this is the highest skill index the page accepts; learned skills
    /// beyond it are left out of training and prices.
    /// </summary>
    private const int SkillCount = 4;
    private const int PassiveSlotCount = 3;

    private readonly List<SkillItem> _cells = [];
    private readonly List<CurrentPassiveSkill> _passiveSlots = [];
    private SkillPreview _preview = null!;
    /// <summary>
    /// Counts from 1, like the skills' own index, while the lists count from 0. SelectedCell makes
    /// the conversion.
    /// </summary>
    private int _index = 1;
    /// <summary>
    /// The passive skill in the detail area, or null if the chosen skill has none. The button that
    /// leads to the passive page does nothing then.
    /// </summary>
    private PassiveSkill? _selectedPassive;

    private static SkillDataView LearnedSkills => Instance.Get<SkillDataView>()!;

    private static Skills Skills => ObjectManager.mRole!.Get<Skills>();

    private static MoneyRecordData Money => ObjectManager.mRole!.Get<Purse>().moneyData;

    private SkillItem SelectedCell => _cells[_index - 1];

    protected override void OnInit()
    {
        for (int i = 1; i <= SkillCount; i++)
        {
            // A copy for the lambda. The loop variable is shared by all rounds, so without the
            // copy every cell would choose 5.
            int index = i;
            _cells.Add(PartAt<SkillItem>($"SkillObject0{i}"));
            _cells[^1].Clicked = () => Choose(index, playsPreview: true);
        }
        for (int i = 1; i <= PassiveSlotCount; i++)
        {
            _passiveSlots.Add(PartAt<CurrentPassiveSkill>($"PassivitySkill{i}"));
            _passiveSlots[^1].Clicked = ShowPassiveSkill;
        }
        _preview = Need("ImageRoleShow").GetOrAddComponent<SkillPreview>();
        _preview.Init();
        BindButton(Need<Button>("showPassiveBtn"), () =>
        {
            if (_selectedPassive is not null)
                UIManager.GetPanelScript<SkillPanel>()?.ShowPassiveSkill(_selectedPassive);
        });
        BindButton(Need<Button>("UpGradeBtn"), Upgrade, coolTime: 0.5f);
        BindButton(Need<Button>("OneKeyUpGradeBtn"), UpgradeAll, coolTime: 0.5f);
        // Added once, so it can also fire while the page is closed; OnSkillChanged checks for
        // that.
        LearnedSkills.skillModifyCallBack.Add(this, OnSkillChanged);
    }

    protected override void OnOpen(params object?[] args)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        Money.Changed.Add(this, _ => ShowPrice());
        role.Changes(ObjPropDefine.PropLevel).Add(this, _ => ShowSkills());
        _preview.Open();
        ShowSkills();
        // Here the cell number counts from 0, unlike _index. OnHide takes the action away again,
        // so a hidden page's cells are no longer updated.
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.ActiveSkillRedPointTipper)?.SetPanelAction(
            (cell, red) => _cells[cell].RedPoint.Active = red);
    }

    protected override void OnHide()
    {
        _preview.Hide();
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.ActiveSkillRedPointTipper)?.SetPanelAction(null);
    }

    private T PartAt<T>(string node) where T : SubPanelLogic, new()
    {
        T part = Node.FindChild(node)!.GetOrAddComponent<T>();
        part.Init();
        return part;
    }

    private void ShowSkills()
    {
        if (!Node.Active || ObjectManager.mRole is null)
            return;
        // The cells must be opened before Choose, which reads the skill from the selected cell.
        for (int i = 0; i < SkillCount; i++)
            _cells[i].Open(i + 1);
        // A refresh keeps the selection and doesn't start the preview again; only a click on a
        // cell does.
        Choose(_index, playsPreview: false);
    }

    private void Choose(int index, bool playsPreview)
    {
        _index = index;
        for (int i = 0; i < SkillCount; i++)
            _cells[i].IsChosen = i == index - 1;
        // Without skill data only the selection frame moves, and the details stay as they were.
        if (SelectedCell.Info is not { skillTpl: { } skill } info)
            return;

        // Empty ids are dropped, so the first slot is filled whenever there is any passive skill.
        // Those after the third aren't shown.
        string[] passives = [.. skill.passiveSkillList.Where(static id => id.Length > 0)];
        for (int i = 0; i < PassiveSlotCount; i++)
        {
            _passiveSlots[i].Node.Active = i < passives.Length;
            if (i < passives.Length)
                _passiveSlots[i].Open(TemplateUtilTools.IntParse(passives[i]));
        }
        ShowSkill(info, skill);
        ShowPassiveSkill(_passiveSlots[0].Node.Active ? _passiveSlots[0].Skill : null);
        if (playsPreview)
            _preview.PlaySkill(info.skillID);
    }

    private void ShowSkill(SkillDataViewObjectItem info, Skill skill)
    {
        // A skill not learned yet is described as level 1, and the role's bonus is added to the
        // level. At level 5 with a bonus of 2, the text compares levels 7 and 8, while the upgrade
        // is still looked up for the skill itself.
        int level = Math.Max(1, info.level) + ObjectManager.mRole!.IntOf(ObjPropDefine.IncreaseSkillLevel, 0);
        Need<Text>("SkillName").Content = TextManager.GetNameString(skill.skillName) ?? "";
        // No upgrade row means that the skill is at its last level. The price area then gives way
        // to a notice, and no next level is described.
        bool isLastLevel = Skills.GetSkillUpGradeInfo(info) is null;
        string description = UtilTools.SkillDesc(skill.des, $"{skill.oldSkillID}_{level}",
            isLastLevel ? "" : $"{skill.oldSkillID}_{level + 1}", open: true);
        Need<Text>("SkillDes").Content = description.Length > 0 ? description : TextManager.GetUIString(skill.des) ?? "";
        (Need("Consume").Active, Need("NoConsume").Active) = (!isLastLevel, isLastLevel);
        Need<Button>("UpGradeBtn").Usable = SelectedCell.IsLearned;
        BindText(Need<Text>("UpGradeBtn/Text"), SelectedCell.IsLearned ? "LevelUp" : "SkillLocked");
        ShowPrice();
    }

    private void ShowPrice()
    {
        // With no next level there is no price to show, and the labels keep their content.
        if (!IsOpened && !Node.Active || SelectedCell.Info is null || Skills.GetSkillUpGradeInfo(SelectedCell.Info) is not { } next)
            return;
        Need<UISprite>("Consume/Coin").spriteName = QuantityPicker.IconOf((CapitalType)next.capitalType);
        Need<Text>("SkillCoin").Content = PriceRow.TextOf((CapitalType)next.capitalType, next.capitalAmount);
        var trainAllText = Need<Text>("OneKeyUpGradeBtn/Text");
        if (TotalPrice() is > 0 and var total)
            BindTextFormat(trainAllText, "SkillPanel_TrainAllFor", total.ToString("N0", CultureInfo.InvariantCulture));
        else
            BindText(trainAllText, "SkillPanel_TrainAll");
    }

    /// <summary>
    /// The price of training all skills; 0 if none can be trained, or if that takes more than one currency. Like the server, it always adds
    /// the cheapest next level, as long as the money lasts.
    /// </summary>
    private static long TotalPrice()
    {
        // A skill without a template fails the comparison and drops out. The index is the key and
        // must be unique, or ToDictionary throws.
        var levels = LearnedSkills.skillInfoDic.Values
            .Where(static skill => skill.skillTpl?.index <= SkillCount && CanTrain(skill))
            .ToDictionary(static skill => skill.skillTpl!.index, static skill => skill.level);
        // The planned spending by currency. It is handed to CanPay, so each further step is judged
        // with the earlier ones counted.
        var sums = new Dictionary<int, long>();
        // Each round collects the next level of every skill still below the role's level, drops
        // what can't be paid and takes the cheapest. With 300 coins and steps of 100 then 150 for
        // one skill and 120 for another, it takes 100 and 120; 150 no longer fits, so the sum is
        // 220. The loop ends when MinBy finds nothing and returns null.
        while (levels.Where(static skill => skill.Value < ObjectManager.mRole!.mLevel)
            .Select(static skill => Skills.UpgradeTo(skill.Key, skill.Value + 1))
            .Where(next => next != null && Skills.CanPay(next, sums.GetValueOrDefault(next.capitalType)))
            .MinBy(static next => next!.capitalAmount) is { } cheapest)
        {
            sums[cheapest.capitalType] = sums.GetValueOrDefault(cheapest.capitalType) + cheapest.capitalAmount;
            levels[cheapest.index]++;
        }

        // Sums in different currencies can't be added up, so the button then shows no price.
        return sums.Count == 1 ? sums.Values.Single() : 0;
    }

    private void ShowPassiveSkill(PassiveSkill? skill)
    {
        _selectedPassive = skill;
        Need("CurrentPassiveSkill").Active = skill is not null;
        if (skill is null)
            return;
        foreach (CurrentPassiveSkill slot in _passiveSlots)
            slot.IsChosen = slot.Skill == skill;
        // Level 0 means not learned: the text for level 1 is shown, without a next level. With a
        // maximum of 5, level 3 shows 3 and 4, and level 5 shows only itself.
        int level = Skills.passiveSkillRecordData.GetPassiveSkillInfoByID(skill.id)?.level ?? 0;
        int shownLevel = Math.Max(1, level);
        string description = UtilTools.SkillDesc(skill.des, $"{skill.id}_{shownLevel}",
            level > 0 && level < skill.maxLv ? $"{skill.id}_{shownLevel + 1}" : "", open: level > 0);
        string name = TextManager.GetNameString(skill.name) ?? "";
        Need<Text>("passiveSkillName").Content = level > 0
            ? LabelTool.OrangeString($"{name}  Lv.{level}")
            : LabelTool.GreyString($"{name}  ·  {TextManager.GetUIString("SkillPanel_NotActive")}");
        Need<Text>("passiveSkillDes").Content = description.Length > 0 ? description : TextManager.GetUIString("Activity_Des_1") ?? "";
    }

    private void Upgrade()
    {
        if (SelectedCell.Info is not { } info)
            return;
        string skill = info.skillID;
        // CanTrain must come first, because it ensures that UpgradeOf finds a row. The purse also
        // gets the request as a callback; it holds the skill's id, so a later change of selection
        // doesn't affect it.
        if (!CanTrain(info))
            ShowLevelLimit();
        else if (ObjectManager.mRole!.Get<Purse>().HaveEnoughMoney((CapitalType)UpgradeOf(info).capitalType, UpgradeOf(info).capitalAmount,
            jumpTo: true, () => Skills.OnLogicSkillUpgrade(skill), showTip: true))
            Skills.OnLogicSkillUpgrade(skill);
    }

    /// <summary>Trains all skills as long as the money lasts. If some can't be trained, a single notice says so.</summary>
    private static void UpgradeAll()
    {
        // Splits the skills by whether they can be trained. A lookup gives an empty group for a
        // missing key, so neither read below can fail.
        ILookup<bool, SkillDataViewObjectItem> skills = LearnedSkills.skillInfoDic.Values
            .Where(static skill => skill.skillTpl?.index <= SkillCount).ToLookup(CanTrain);
        if (skills[false].Any())
            ShowLevelLimit();
        // False sorts before true, so skills that can be paid come first, and the cheapest of them
        // wins. If the winner can't be paid, none can, and the purse check below deals with the
        // missing money for it.
        if (skills[true].MinBy(static skill => (!Skills.CanPay(UpgradeOf(skill)), UpgradeOf(skill).capitalAmount)) is not { } cheapest)
            return;
        if (ObjectManager.mRole!.Get<Purse>().HaveEnoughMoney(
            (CapitalType)UpgradeOf(cheapest).capitalType, UpgradeOf(cheapest).capitalAmount,
            jumpTo: true, () => Skills.OnLogicSkillUpgradeMax(cheapest.skillID), showTip: true))
        {
            foreach (SkillDataViewObjectItem skill in skills[true].Where(static skill => Skills.CanPay(UpgradeOf(skill))))
                Skills.OnLogicSkillUpgradeMax(skill.skillID);
        }
    }

    /// <summary>
    /// Only for skills that passed CanTrain; for others the row may be null.
    /// </summary>
    private static SkillLvUpTemplate UpgradeOf(SkillDataViewObjectItem skill) => Skills.GetSkillUpGradeInfo(skill)!;

    private static void ShowLevelLimit() => SystemText.ShowMsgTips(TextManager.GetSysString("sys_info_citta_001"), PromptType.Style.FAILED);

    /// <summary>
    /// A skill must be learned, below the role's level and have a further row. At role level 10, a
    /// skill at 9 can be trained and one at 10 can't.
    /// </summary>
    private static bool CanTrain(SkillDataViewObjectItem skill) =>
        skill.level > 0 && skill.level < ObjectManager.mRole!.mLevel && Skills.GetSkillUpGradeInfo(skill) is not null;

    private void OnSkillChanged(string id)
    {
        // Also keeps the index within the cells, since skills outside 1 to 4 have none on this
        // page.
        if (!IsOpened || LearnedSkills.GetSkillById(id)?.skillTpl is not { index: >= 1 and <= SkillCount } skill)
            return;
        _cells[skill.index - 1].PlayLevelUpEffect();
        ShowSkills();
    }
}
