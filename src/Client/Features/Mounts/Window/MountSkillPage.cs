/*
 * Shows up to four skills of the mount, the details of the chosen one and the price of its next
 * level. Paint fills the slots, PaintSkill describes the chosen skill, and FindUpgrade works out
 * what the next level needs. The result is kept in _upgrade, which both the price and the button
 * use, so a press buys what was last painted. Level 0 means that the skill is locked, and its
 * first level is an unlock with its own configuration and message.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features;

/// <summary>The mount's skills, and the price of the next level.</summary>
[Layout("MountPanel/Root/Center/Info/Skill")]
public sealed class MountSkillPage : SubPanelLogic
{
    private static readonly string[] s_slots = ["Slots/Skill1", "Slots/Skill2", "Slots/Skill3", "Slots/Skill4"];

    /// <summary>
    /// The item cell of the price. It is passed by reference, reused from one paint to the next and
    /// recycled when the page hides.
    /// </summary>
    private NormalItem? _cell;
    /// <summary>
    /// The index of the chosen slot. It outlives a paint, so Paint must bring it back into range
    /// for the mount at hand.
    /// </summary>
    private int _chosen;
    /// <summary>
    /// Null if the chosen skill has no further level or no configuration for it. BuyUpgrade then
    /// does nothing.
    /// </summary>
    private SkillUpgrade? _upgrade;

    /// <summary>The next level of a skill: what it costs, and the step that the mount must have reached.</summary>
    private sealed record SkillUpgrade(string Skill, int CurrentLevel, string Item, int Count, int Copper, int Step);

    private static int MaxLevel => GameConfigManager.GetIntVal("MountMaxSkillLevel");

    public void Paint(MountDataViewObjectItem mount)
    {
        List<MountSkill> skills = TemplateManager.GetTemplateData<MountClientData>()?.GetMountClient(mount.mountId)?.skills ?? [];
        // With 3 skills an old choice of 3 becomes 2. The inner Max keeps the upper bound at 0 for
        // an empty list, where Clamp would throw on a bound of -1.
        _chosen = Math.Clamp(_chosen, 0, Math.Max(0, skills.Count - 1));
        foreach (var (index, path) in s_slots.Index())
        {
            Node slot = Node.FindChild(path)!;
            slot.Active = index < skills.Count;
            if (slot.Active)
                slot.GetOrAddComponent<MountPassiveSkill>().Show(skills[index], index == _chosen, () =>
                {
                    _chosen = index;
                    // Painting again moves the highlight and fills in the details and price of the
                    // new choice.
                    Paint(mount);
                });
        }
        // Fails only for an empty list, where index 0 has no skill.
        if (_chosen < skills.Count)
            PaintSkill(skills[_chosen], mount.stepLevel);
    }

    protected override void OnInit() => BindButton(Need<Button>("UpgradeNeedInfo/skillUpgradeBtn"), BuyUpgrade, coolTime: 0.5f);

    protected override void OnHide() => NormalItem.Recycle(ref _cell);

    private static int LevelOf(string skill) => ObjectManager.mRole?.Get<Skills>().passiveSkillRecordData.IsActiveMountSkill(skill) ?? 0;

    private void PaintSkill(MountSkill skill, int step)
    {
        int level = LevelOf(skill.SkillId);
        Need<Text>("Words/skillName").Content = TextManager.GetString(skill.SkillName) ?? "";
        // A learned skill at level 2 passes the keys ending in _2 and _3, its current and next
        // level. A locked one passes the key ending in _1 and no next level.
        Need<Text>("Words/skillDesc").Content = level > 0
            ? UtilTools.SkillDesc(skill.Desc, $"{skill.SkillId}_{level}", $"{skill.SkillId}_{level + 1}", open: true)
            : UtilTools.SkillDesc(skill.Desc, skill.SkillId + "_1", "", open: false);
        Need<Text>("Words/pvpDesc").Content = TextManager.GetUIString(skill.PVPDesc) ?? "";

        _upgrade = FindUpgrade(skill.SkillId, level);
        Need("UpgradeNeedInfo").Active = _upgrade is not null;
        // Three cases: no further level shows the maximum tip, a mount below the required step
        // shows that step in red, and otherwise the line is empty.
        Need<Text>("SkillUpgradeTip").Content = _upgrade is null ? LabelTool.GreenString(TextManager.GetUIString("MountMaxSkill"))
            : step < _upgrade.Step ? FormatRequirement(_upgrade)
            : "";
        if (_upgrade is not null)
            PaintPrice(_upgrade, isReady: step >= _upgrade.Step);
    }

    /// <summary>
    /// Finds the configuration of the next level. An unlock costs items and no copper, and needs at
    /// least step 1. A skill at level 2 looks up its name followed by "2" and needs step 3. At the
    /// maximum level, or without a configuration, the result is null.
    /// </summary>
    private static SkillUpgrade? FindUpgrade(string skill, int level)
    {
        if (level == 0)
        {
            return TemplateManager.GetTemplateData<MountSkillUnlockData>()?.GetMountSkillUnlockConfig(skill) is { } unlock
                ? new(skill, 0, unlock.itemId, unlock.needNum, 0, Math.Max(1, unlock.unlockStep)) : null;
        }
        return level < MaxLevel && TemplateManager.GetTemplateData<MountSkillConfigData>()?.GetMountSkillConfig(skill + level) is { } price
            ? new(skill, level, price.itemId, price.needNum, price.needGoldCoin, level + 1) : null;
    }

    private static string FormatRequirement(SkillUpgrade upgrade) =>
        LabelTool.RedString(TextManager.GetUIString("MountSkillTip") + upgrade.Step);

    private void PaintPrice(SkillUpgrade upgrade, bool isReady)
    {
        int owned = Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(upgrade.Item);
        NormalItem.ShowPrice(ref _cell, Need("UpgradeNeedInfo/NeedItems"), upgrade.Item, upgrade.Count);
        Need<Text>("UpgradeNeedInfo/NeeItemNumTxt").Content = UtilTools.BuildConsumeString(owned, upgrade.Count);
        Need("UpgradeNeedInfo/NeedMoneyDesc").Active = upgrade.Copper > 0;
        Need<Text>("UpgradeNeedInfo/NeedMoneyDesc/NeedMoneyNum").Content = PriceRow.TextOf(CapitalType.CAPITAL_COPPER, upgrade.Copper);
        BindText(Need<Text>("UpgradeNeedInfo/skillUpgradeBtn/Text"),
            upgrade.CurrentLevel > 0 ? "MountPanel_BtnUplevel" : "MountPanel_ActiveSkill");
        // A mount below the required step still sees the price but cannot press the button.
        Need<Button>("UpgradeNeedInfo/skillUpgradeBtn").Usable = isReady;
    }

    private void BuyUpgrade()
    {
        if (_upgrade is not { } upgrade || ObjectManager.mRole is not { } role)
            return;
        // Items are checked before copper, and an unlock ends there because it has no price in
        // copper.
        var purse = role.Get<Purse>();
        if (!purse.HaveEnoughItem(upgrade.Item, upgrade.Count, jumpTo: true))
            return;
        if (upgrade.CurrentLevel == 0)
            Mounts.OnMountSkillUnlock(upgrade.Skill);
        else if (purse.HaveEnoughMoney(CapitalType.CAPITAL_COPPER, upgrade.Copper, jumpTo: true, SendUpgrade, showTip: true))
            SendUpgrade();

        // Uses the upgrade taken at the press, so a repaint that replaces _upgrade in the meantime
        // does not change which skill is sent.
        void SendUpgrade() => Mounts.OnMountSkillUpgrade(upgrade.Skill);
    }
}
