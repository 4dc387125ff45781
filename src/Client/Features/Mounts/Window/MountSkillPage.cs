using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features;

/// <summary>What the mount teaches its rider, and the price of the next lesson.</summary>
[Layout("MountPanel/Root/Center/Info/Skill")]
public sealed class MountSkillPage : SubPanelLogic
{
    private static readonly string[] s_slots = ["Slots/Skill1", "Slots/Skill2", "Slots/Skill3", "Slots/Skill4"];

    private NormalItem? _cell;
    private int _chosen;
    private Lesson? _lesson;

    /// <summary>The next level of a skill: what it costs, and the step that the mount must have reached.</summary>
    private sealed record Lesson(string Skill, int Level, string Item, int Count, int Copper, int Step);

    private static int MaxLevel => GameConfigManager.GetIntVal("MountMaxSkillLevel");

    public void Paint(MountDataViewObjectItem mount)
    {
        List<MountSkill> skills = TemplateManager.GetTemplateData<MountClientData>()?.GetMountClient(mount.mountId)?.skills ?? [];
        _chosen = Math.Clamp(_chosen, 0, Math.Max(0, skills.Count - 1));
        foreach (var (place, path) in s_slots.Index())
        {
            Node slot = Node.FindChild(path)!;
            slot.Active = place < skills.Count;
            if (slot.Active)
                slot.GetOrAddComponent<MountPassiveSkill>().Show(skills[place], place == _chosen, () =>
                {
                    _chosen = place;
                    Paint(mount);
                });
        }
        if (_chosen < skills.Count)
            PaintSkill(skills[_chosen], mount.stepLevel);
    }

    protected override void OnInit() => BindButton(Need<Button>("UpgradeNeedInfo/skillUpgradeBtn"), Learn, coolTime: 0.5f);

    protected override void OnHide() => NormalItem.GiveBack(ref _cell);

    private static int LevelOf(string skill) => ObjectManager.mRole?.Get<Skills>().passiveSkillRecordData.IsActiveMountSkill(skill) ?? 0;

    private void PaintSkill(MountSkill skill, int step)
    {
        int level = LevelOf(skill.SkillId);
        Need<Text>("Words/skillName").Content = TextManager.GetString(skill.SkillName) ?? "";
        Need<Text>("Words/skillDesc").Content = level > 0
            ? UtilTools.SkillDesc(skill.Desc, $"{skill.SkillId}_{level}", $"{skill.SkillId}_{level + 1}", open: true)
            : UtilTools.SkillDesc(skill.Desc, skill.SkillId + "_1", "", open: false);
        Need<Text>("Words/pvpDesc").Content = TextManager.GetUIString(skill.PVPDesc) ?? "";

        _lesson = NextOf(skill.SkillId, level);
        Need("UpgradeNeedInfo").Active = _lesson is not null;
        Need<Text>("SkillUpgradeTip").Content = _lesson is null ? LabelTool.GreenString(TextManager.GetUIString("MountMaxSkill"))
            : step < _lesson.Step ? NeedOf(_lesson)
            : "";
        if (_lesson is not null)
            PaintPrice(_lesson, isReady: step >= _lesson.Step);
    }

    private static Lesson? NextOf(string skill, int level)
    {
        if (level == 0)
        {
            return TemplateManager.GetTemplateData<MountSkillUnlockData>()?.GetMountSkillUnlockConfig(skill) is { } unlock
                ? new(skill, 0, unlock.itemId, unlock.needNum, 0, Math.Max(1, unlock.unlockStep)) : null;
        }
        return level < MaxLevel && TemplateManager.GetTemplateData<MountSkillConfigData>()?.GetMountSkillConfig(skill + level) is { } price
            ? new(skill, level, price.itemId, price.needNum, price.needGoldCoin, level + 1) : null;
    }

    private static string NeedOf(Lesson lesson) => LabelTool.RedString(TextManager.GetUIString("MountSkillTip") + lesson.Step);

    private void PaintPrice(Lesson lesson, bool isReady)
    {
        int owned = Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(lesson.Item);
        NormalItem.ShowPrice(ref _cell, Need("UpgradeNeedInfo/NeedItems"), lesson.Item, lesson.Count);
        Need<Text>("UpgradeNeedInfo/NeeItemNumTxt").Content = UtilTools.BuildConsumeString(owned, lesson.Count);
        Need("UpgradeNeedInfo/NeedMoneyDesc").Active = lesson.Copper > 0;
        Need<Text>("UpgradeNeedInfo/NeedMoneyDesc/NeedMoneyNum").Content = PriceRow.TextOf(CapitalType.CAPITAL_COPPER, lesson.Copper);
        BindText(Need<Text>("UpgradeNeedInfo/skillUpgradeBtn/Text"), lesson.Level > 0 ? "MountPanel_BtnUplevel" : "MountPanel_ActiveSkill");
        Need<Button>("UpgradeNeedInfo/skillUpgradeBtn").Usable = isReady;
    }

    private void Learn()
    {
        if (_lesson is not { } lesson || ObjectManager.mRole is not { } role)
            return;
        var purse = role.Get<Purse>();
        if (!purse.HaveEnoughItem(lesson.Item, lesson.Count, jumpTo: true))
            return;
        if (lesson.Level == 0)
            Mounts.OnMountSkillUnlock(lesson.Skill);
        else if (purse.HaveEnoughMoney(CapitalType.CAPITAL_COPPER, lesson.Copper, jumpTo: true, Practise, showTip: true))
            Practise();

        void Practise() => Mounts.OnMountSkillUpgrade(lesson.Skill);
    }
}
