using System.Globalization;
using Orrin.Client.Combat;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using Orrin.Client.Reddot;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features;

/// <summary>The skills that the role casts: what each does now and would do next, what that costs, and the role, who shows it.</summary>
[Layout("SkillPanel/Root/initiative")]
public sealed class ActiveSkillPage : SubPanelLogic
{
    private const int Cells = 4;
    private const int Slots = 3;

    private readonly List<SkillItem> _cells = [];
    private readonly List<CurrentPassiveSkill> _slots = [];
    private SkillPreview _preview = null!;
    private int _index = 1;
    private PassiveSkill? _passive;

    private static SkillDataView Learned => Instance.Get<SkillDataView>()!;

    private static Skills Skills => ObjectManager.mRole!.Get<Skills>();

    private static MoneyRecordData Money => ObjectManager.mRole!.Get<Purse>().moneyData;

    private SkillItem Cell => _cells[_index - 1];

    protected override void OnInit()
    {
        for (int i = 1; i <= Cells; i++)
        {
            int index = i;
            _cells.Add(PartAt<SkillItem>($"SkillObject0{i}"));
            _cells[^1].Pressed = () => Choose(index, strikes: true);
        }
        for (int i = 1; i <= Slots; i++)
        {
            _slots.Add(PartAt<CurrentPassiveSkill>($"PassivitySkill{i}"));
            _slots[^1].Pressed = ShowPassiveSkill;
        }
        _preview = Need("ImageRoleShow").GetOrAddComponent<SkillPreview>();
        _preview.Init();
        BindButton(Need<Button>("showPassiveBtn"), () =>
        {
            if (_passive is not null)
                UIManager.GetPanelScript<SkillPanel>()?.ShowPassiveSkill(_passive);
        });
        BindButton(Need<Button>("UpGradeBtn"), Upgrade, coolTime: 0.5f);
        BindButton(Need<Button>("OneKeyUpGradeBtn"), UpgradeAll, coolTime: 0.5f);
        Learned.skillModifyCallBack.Add(this, OnSkillChanged);
    }

    protected override void OnOpen(params object?[] args)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        Money.Changed.Add(this, _ => ShowPrice());
        role.Changes(ObjPropDefine.PropLevel).Add(this, _ => ShowSkills());
        _preview.Open();
        ShowSkills();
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
        for (int i = 0; i < Cells; i++)
            _cells[i].Open(i + 1);
        Choose(_index, strikes: false);
    }

    private void Choose(int index, bool strikes)
    {
        _index = index;
        for (int i = 0; i < Cells; i++)
            _cells[i].IsChosen = i == index - 1;
        if (Cell.Info is not { skillTpl: { } skill } info)
            return;

        string[] passives = [.. skill.passiveSkillList.Where(static id => id.Length > 0)];
        for (int i = 0; i < Slots; i++)
        {
            _slots[i].Node.Active = i < passives.Length;
            if (i < passives.Length)
                _slots[i].Open(TemplateUtilTools.IntParse(passives[i]));
        }
        ShowSkill(info, skill);
        ShowPassiveSkill(_slots[0].Node.Active ? _slots[0].Skill : null);
        if (strikes)
            _preview.Strike(info.skillID);
    }

    private void ShowSkill(SkillDataViewObjectItem info, Skill skill)
    {
        int level = Math.Max(1, info.level) + ObjectManager.mRole!.IntOf(ObjPropDefine.IncreaseSkillLevel, 0);
        Need<Text>("SkillName").Content = TextManager.GetNameString(skill.skillName) ?? "";
        bool isLast = Skills.GetSkillUpGradeInfo(info) is null;
        string words = UtilTools.SkillDesc(skill.des, $"{skill.oldSkillID}_{level}",
            isLast ? "" : $"{skill.oldSkillID}_{level + 1}", open: true);
        Need<Text>("SkillDes").Content = words.Length > 0 ? words : TextManager.GetUIString(skill.des) ?? "";
        (Need("Consume").Active, Need("NoConsume").Active) = (!isLast, isLast);
        Need<Button>("UpGradeBtn").Usable = Cell.IsLearned;
        BindText(Need<Text>("UpGradeBtn/Text"), Cell.IsLearned ? "LevelUp" : "SkillLocked");
        ShowPrice();
    }

    private void ShowPrice()
    {
        if (!IsOpened && !Node.Active || Cell.Info is null || Skills.GetSkillUpGradeInfo(Cell.Info) is not { } next)
            return;
        Need<UISprite>("Consume/Coin").spriteName = QuantityPicker.IconOf((CapitalType)next.capitalType);
        Need<Text>("SkillCoin").Content = PriceRow.TextOf((CapitalType)next.capitalType, next.capitalAmount);
        var all = Need<Text>("OneKeyUpGradeBtn/Text");
        if (PriceOfAll() is > 0 and var sum)
            BindTextFormat(all, "SkillPanel_TrainAllFor", sum.ToString("N0", CultureInfo.InvariantCulture));
        else
            BindText(all, "SkillPanel_TrainAll");
    }

    /// <summary>
    /// What training them all takes now; 0 for more than one currency. The server begins with the cheapest level, too, and goes on as far
    /// as the money goes.
    /// </summary>
    private static long PriceOfAll()
    {
        var levels = Learned.skillInfoDic.Values
            .Where(static skill => skill.skillTpl?.index <= Cells && CanTrain(skill))
            .ToDictionary(static skill => skill.skillTpl!.index, static skill => skill.level);
        var sums = new Dictionary<int, long>();
        while (levels.Where(static skill => skill.Value < ObjectManager.mRole!.mLevel)
            .Select(static skill => Skills.StepTo(skill.Key, skill.Value + 1))
            .Where(next => next != null && Skills.CanPay(next, sums.GetValueOrDefault(next.capitalType)))
            .MinBy(static next => next!.capitalAmount) is { } cheapest)
        {
            sums[cheapest.capitalType] = sums.GetValueOrDefault(cheapest.capitalType) + cheapest.capitalAmount;
            levels[cheapest.index]++;
        }

        return sums.Count == 1 ? sums.Values.Single() : 0;
    }

    private void ShowPassiveSkill(PassiveSkill? skill)
    {
        _passive = skill;
        Need("CurrentPassiveSkill").Active = skill is not null;
        if (skill is null)
            return;
        foreach (CurrentPassiveSkill slot in _slots)
            slot.IsChosen = slot.Skill == skill;
        int level = Skills.passiveSkillRecordData.GetPassiveSkillInfoByID(skill.id)?.level ?? 0;
        int shown = Math.Max(1, level);
        string words = UtilTools.SkillDesc(skill.des, $"{skill.id}_{shown}",
            level > 0 && level < skill.maxLv ? $"{skill.id}_{shown + 1}" : "", open: level > 0);
        string name = TextManager.GetNameString(skill.name) ?? "";
        Need<Text>("passiveSkillName").Content = level > 0
            ? LabelTool.OrangeString($"{name}  Lv.{level}")
            : LabelTool.GreyString($"{name}  ·  {TextManager.GetUIString("SkillPanel_NotActive")}");
        Need<Text>("passiveSkillDes").Content = words.Length > 0 ? words : TextManager.GetUIString("Activity_Des_1") ?? "";
    }

    private void Upgrade()
    {
        if (Cell.Info is not { } info)
            return;
        string skill = info.skillID;
        if (!CanTrain(info))
            TellLimit();
        else if (ObjectManager.mRole!.Get<Purse>().HaveEnoughMoney((CapitalType)StepOf(info).capitalType, StepOf(info).capitalAmount,
            jumpTo: true, () => Skills.OnLogicSkillUpgrade(skill), showTip: true))
            Skills.OnLogicSkillUpgrade(skill);
    }

    /// <summary>Trains each skill as far as the money goes. Those that are as high as the role are named once.</summary>
    private static void UpgradeAll()
    {
        ILookup<bool, SkillDataViewObjectItem> skills = Learned.skillInfoDic.Values
            .Where(static skill => skill.skillTpl?.index <= Cells).ToLookup(CanTrain);
        if (skills[false].Any())
            TellLimit();
        if (skills[true].MinBy(static skill => (!Skills.CanPay(StepOf(skill)), StepOf(skill).capitalAmount)) is not { } cheapest)
            return;
        if (ObjectManager.mRole!.Get<Purse>().HaveEnoughMoney((CapitalType)StepOf(cheapest).capitalType, StepOf(cheapest).capitalAmount,
            jumpTo: true, () => Skills.OnLogicSkillUpgradeMax(cheapest.skillID), showTip: true))
        {
            foreach (SkillDataViewObjectItem skill in skills[true].Where(static skill => Skills.CanPay(StepOf(skill))))
                Skills.OnLogicSkillUpgradeMax(skill.skillID);
        }
    }

    private static SkillLvUpTemplate StepOf(SkillDataViewObjectItem skill) => Skills.GetSkillUpGradeInfo(skill)!;

    private static void TellLimit() => SystemText.ShowMsgTips(TextManager.GetSysString("sys_info_citta_001"), PromptType.Style.FAILED);

    private static bool CanTrain(SkillDataViewObjectItem skill) =>
        skill.level > 0 && skill.level < ObjectManager.mRole!.mLevel && Skills.GetSkillUpGradeInfo(skill) is not null;

    private void OnSkillChanged(string id)
    {
        if (!IsOpened || Learned.GetSkillById(id)?.skillTpl is not { index: >= 1 and <= Cells } skill)
            return;
        _cells[skill.index - 1].ShowGain();
        ShowSkills();
    }
}
