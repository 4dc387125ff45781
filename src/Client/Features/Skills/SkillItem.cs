/*
 * Fills the cells for active skills and for the passive skills that belong to them. Each cell
 * receives a number when it opens, looks up its skill and keeps it in a property. Clicks go out
 * through the Clicked callback, and the mark of the chosen cell is set from outside, so the cells
 * hold no selection of their own. A cell for an unlearned active skill still has an Info, which is
 * why IsLearned must be asked separately.
 */
using Orrin.Client.Combat;
using Orrin.Client.Presentation;
using Orrin.Framework;

namespace Orrin.Client.Features;

/// <summary>An active skill of the role's career, learned or not.</summary>
[Layout("SkillPanel/Root/initiative/Cells/SkillObject01")]
public sealed class SkillItem : SubPanelLogic
{
    private const int LevelUpSound = 135;

    /// <summary>The shown skill, at its first level if it isn't learned.</summary>
    [NotStored] public SkillDataViewObjectItem? Info { get; private set; }

    /// <summary>
    /// Taken from the learned skills alone, before Info may be filled with a substitute.
    /// </summary>
    [NotStored] public bool IsLearned { get; private set; }

    [NotStored] public Action? Clicked { get; set; }

    public Node RedPoint => Need("redPoint");

    public bool IsChosen
    {
        set => Need("selectBg").Active = value;
    }

    public void PlayLevelUpEffect()
    {
        SoundControl.PlayUIAudio(LevelUpSound);
        EffectControl.PlayUIEffect("EUI_Meridians09", Need("skillIcon"));
    }

    /// <summary>
    /// Reads Clicked at the time of the click, so the callback can be set or replaced after Init.
    /// </summary>
    protected override void OnInit() => BindButton(Need<Button>("bg"), () => Clicked?.Invoke());

    /// <param name="args">The skill's index, from 1.</param>
    protected override void OnOpen(params object?[] args)
    {
        int index = (int)args[0]!;
        Info = Instance.Get<SkillDataView>()!.GetSkillByIndex(index);
        IsLearned = Info is not null;
        // GetSkillInfo counts from 0, while the argument counts from 1: cell 1 asks for row 0. The
        // new item exists only in this cell and isn't added to the learned skills.
        if (Info is null && ObjectManager.mRole?.Get<Skills>().GetSkillInfo(index - 1) is { } skill)
            Info = new() { skillID = skill.oldSkillID, level = 1, skillTpl = skill };
        if (Info?.skillTpl is not { } skillRow)
            return;
        // A bonus of 2 on level 12 reads "Lv.12 +2"; Info.level itself stays 12.
        int extra = ObjectManager.mRole!.IntOf(ObjPropDefine.IncreaseSkillLevel, 0);
        Need<Text>("skillLevel").Content = !IsLearned ? "" : $"Lv.{Info.level}{(extra > 0 ? LabelTool.GreenString($" +{extra}") : "")}";
        Need<UISprite>("skillIcon").spriteName = skillRow.spriteName;
        Need<UISprite>("skillIcon").Color = Color.White with { A = IsLearned ? 1 : 0.4f };
        Need<Text>("skillName").Content = TextManager.GetNameString(skillRow.skillName) ?? "";
        (Need("UnLock").Active, Need("UnlockImage").Active) = (!IsLearned, !IsLearned);
        Need<Text>("UnLock").Content = UtilTools.FormatWith(TextManager.GetString("UnLockSkill"), skillRow.unLockLv);
    }
}

/// <summary>A passive skill that belongs to an active one.</summary>
[Layout("SkillPanel/Root/initiative/PassiveSkillContainer/PassivitySkill1")]
public sealed class CurrentPassiveSkill : SubPanelLogic
{
    [NotStored] public PassiveSkill? Skill { get; private set; }

    [NotStored] public Action<PassiveSkill?>? Clicked { get; set; }

    public bool IsChosen
    {
        set => Need("passiveSkillSelected").Active = value;
    }

    /// <summary>
    /// Passes null if the lookup found no skill, so the handler has to accept that.
    /// </summary>
    protected override void OnInit() => BindButton(Need<Button>("bg"), () => Clicked?.Invoke(Skill));

    /// <param name="args">The skill's id.</param>
    protected override void OnOpen(params object?[] args)
    {
        Skill = ObjectManager.mRole?.Get<Skills>().GetPassivitySkill((int)args[0]!);
        if (Skill is null)
            return;
        Need<UISprite>("skillIcon").spriteName = Skill.spriteName;
        Need<Text>("skillName").Content = TextManager.GetNameString(Skill.name) ?? "";
    }
}
