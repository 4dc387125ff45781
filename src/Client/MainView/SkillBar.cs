/*
 * Fills the buttons of the skill bar and keeps each skill's binding, lock state and picture in
 * step. s_slots joins a button, a key and an icon, while Keys holds the skill and the lock state
 * of a key. OnInit clears old bindings, and InitKeyCode makes new ones once the career is known,
 * which is why it is called from several places. Later, events from LearnedSkills and the role
 * lead to ShowLocked, ShowUnlocked or the methods for partner, mark and office. Locking and
 * unlocking find the key by the skill's name, so a skill must be bound first.
 */
using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Partners;
using Orrin.Client.Movement.Keys;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;
using Orrin.Framework.Objects;

namespace Orrin.Client.MainView;

/// <summary>The skill bar, with the skill of each button. Presses are handled in SkillBar.Presses.cs.</summary>
public sealed partial class SkillBar : MainBlock
{
    /// <summary>
    /// The place of the leap in career.skills; CheckUnLockQinggong needs a list of at least six
    /// entries to read it.
    /// </summary>
    private const int LeapSkillIndex = 5;
    private const int PotionQuest = 1501029;

    /// <summary>
    /// The order counts: InitKeyCode gives career.skills[i] to the key of entry i. From the potion
    /// on, the numbers of the keys run one ahead of the nodes: skill06 has the key Skill7 and the
    /// icon Skill6.
    /// </summary>
    private static readonly SkillSlot[] s_slots =
    [
        new("skill01", CustomKeyCode.Skill1, "Skill1"),
        new("skill02", CustomKeyCode.Skill2, "Skill2"),
        new("skill03", CustomKeyCode.Skill3, "Skill3"),
        new("skill04", CustomKeyCode.Skill4, "Skill4"),
        new("shanbi", CustomKeyCode.Skill5, "Shanbi"),
        new("Qinggong", CustomKeyCode.Skill6, "Qinggong"),
        new("pg", CustomKeyCode.Attack1, "pg"),
        new("skill06", CustomKeyCode.Skill7, "Skill6"),
        new("skill07", CustomKeyCode.Skill8, "Skill7"),
        new("skill08", CustomKeyCode.Skill9, "Skill8"),
        new("skill09", CustomKeyCode.Skill10, "Skill9"),
    ];

    private bool _isInitialized;
    /// <summary>
    /// Set by OnMarkChanged and read when the mark's skill is pressed; null without an active mark
    /// and in the guide battle.
    /// </summary>
    private Mark? _mark;
    /// <summary>
    /// The count at the last update. OnSkillPropUpdate compares it with the new one to see whether
    /// a dodge was restored.
    /// </summary>
    private int _dodges = Limits.Dodges;

    private sealed record SkillSlot(string Button, CustomKeyCode Key, string Icon);

    internal static VirtualKeyControl Keys => Instance.Get<VirtualKeyControl>()!;

    private static SkillDataView LearnedSkills => Instance.Get<SkillDataView>()!;

    /// <summary>Assigns the keys and buttons once the career is known. Further calls do nothing.</summary>
    public void InitKeyCode()
    {
        if (_isInitialized || Role is not { currentData: { } career } role)
            return;
        _isInitialized = true;
        foreach (var slot in s_slots)
        {
            Keys.OnKeyBinding(slot.Key, Need(slot.Button));
            if (Need(slot.Button).GetComponent<Button>() is { } button)
                BindButton(button, () => PressSkill(slot.Key));
        }

        // A career with six skills fills Skill1 to Skill6; skills beyond the number of slots are
        // left out.
        for (int i = 0; i < Math.Min(career.skills.Count, s_slots.Length); i++)
            Keys.OnKeyCodeBinding(s_slots[i].Key, new(career.skills[i].oldSkillID));
        // These come after the loop, which may have used the same keys: a sixth career skill lands
        // on Skill6 and a seventh on Attack1.
        Keys.OnKeyCodeBinding(CustomKeyCode.Skill6, new(CRoleObject.QingGongID));
        Keys.OnKeyCodeBinding(CustomKeyCode.Skill7, new(CRoleObject.HP_SKILL_ID));
        Keys.OnKeyCodeBinding(CustomKeyCode.Attack1, new(career.normalSkillList[0]));
        Keys.OnKeyCodeBinding(CustomKeyCode.Skill8, new(role.Get<Skills>().MarkSkillID));
        Keys.OnKeyCodeBinding(CustomKeyCode.Skill10, new(CRoleObject.CampSkill));
        foreach (var skill in career.skills)
            if (Keys.GetLockState(Keys.GetKeyCodeBySkillName(skill.oldSkillID)) == VirtualKeyLock.Lock)
                ShowLocked(skill);
        CheckUnLockQinggong();
        UnLockHpSkill();
    }

    /// <summary>
    /// The guide battle wins over both conditions, and without a role the result is true, as the
    /// pattern then matches nothing.
    /// </summary>
    private static bool CanUseSkillBar =>
        GameSceneManager.bInBattleGuideScene() || Role is not ({ bKidnap: true } or { mstrTaskResource.Length: > 0 });

    /// <summary>
    /// Shows or hides the whole skill bar. Except in the first battle, it stays hidden while the role carries a character or has another
    /// form.
    /// </summary>
    public void SetSkillBtnState(bool state) => Need("RightBottomPanel").Active = state && CanUseSkillBar;

    public void BindPGBtn(IGameSceneObject? obj) => SetSkillBtnState(true);

    /// <summary>The icon of a skill, or null.</summary>
    [LiveResult]
    public Node? GetSkillBtnByID(string skillId) =>
        Array.Find(s_slots, slot => Keys.GetSkillNameByKeyCode(slot.Key) == skillId) is { } slot ? Need(slot.Icon) : null;

    /// <summary>Shows the skill of the partner who fights beside the role.</summary>
    public void OnRoleChanged(PartnerDataViewObjectItem? info)
    {
        var slot = Need("skill08");
        string skill = GameSceneManager.bInBattleGuideScene() ? "" : Role?.Get<Companions>().GetFightPartnerAwakeSkill() ?? "";
        slot.Active = skill.Length > 0;
        if (Role is not { } role)
            return;
        // The slot can be shown without a partner: a skill with null info leaves RoleSkillID
        // empty, shows the lock and hides the icon.
        role.Get<Skills>().RoleSkillID = slot.Active && info != null ? skill : "";
        var lockButton = Need<Button>("skill08/Lock");
        lockButton.Node.Active = info == null;
        BindButton(lockButton, () => ShowFunctionPreview(FuncType.Partner));
        Need("Skill8").Active = info != null;
        if (info == null || !slot.Active)
            return;
        Need<UISprite>("Skill8").spriteName = role.Get<Companions>().GetPartnerSkillIcon(skill);
        Keys.OnKeyCodeBinding(CustomKeyCode.Skill9, new(skill));
    }

    /// <summary>Shows the skill of the role's mark.</summary>
    public void OnMarkChanged(IGameSceneObject? obj)
    {
        _mark = Role is { activeMarkID.Length: > 0 } wearer && !GameSceneManager.bInBattleGuideScene()
            ? TemplateManager.GetTemplateData<MarkData>()?.GetTemplate(wearer.activeMarkID)
            : null;
        Need("skill07").Active = _mark != null;
        if (Role is { } role)
            role.Get<Skills>().MarkSkillID = _mark?.skillId ?? "";
        // The old binding of Skill8 remains, but the slot is hidden and PressSkill stops when
        // _mark is null.
        if (_mark == null)
            return;
        Need<UISprite>("Skill7").spriteName = _mark.skillIcon;
        Keys.OnKeyCodeBinding(CustomKeyCode.Skill8, new(_mark.skillId));
    }

    /// <summary>Shows the skill of the role's office.</summary>
    public void OnNationPostChanged(IGameSceneObject? obj)
    {
        var office = Role is { mOfficial: > 0 } role
            ? TemplateManager.GetTemplateData<OfficiaSkillData>()?.Find((int)role.mOfficial)
            : null;
        Need("skill09").Active = office != null;
        if (office == null)
            return;
        Need<UISprite>("Skill9").spriteName = office.SpriteName;
        Keys.OnKeyCodeBinding(CustomKeyCode.Skill10, new($"{office.Skills}"));
    }

    /// <summary>Unlocks the button for leaps, or shows the level that will unlock it.</summary>
    public void CheckUnLockQinggong()
    {
        if (Role is not { currentData.skills: { Count: > LeapSkillIndex } skills } role)
            return;
        var leap = skills[LeapSkillIndex];
        var key = Keys.GetKeyCodeBySkillName(leap.oldSkillID);
        // Suppose unLockLv is 20. Level 19 shows the lock, and level 20 unlocks a locked button.
        // At level 21 nothing happens, as the button is open already, so the flash isn't repeated.
        // The guide battle unlocks at any level.
        bool isReady = role.mLevel >= leap.unLockLv;
        if (GameSceneManager.bInBattleGuideScene() || (isReady && Keys.GetLockState(key) == VirtualKeyLock.Lock))
            ShowUnlocked(leap);
        else if (!isReady)
            ShowLocked(leap);
    }

    protected internal override void OnInit()
    {
        Instance.Get<PackageDataView>()!.Changed.Add(this, _ => ShowPotions());
        // Must precede OnRoleChanged and InitKeyCode, whose new bindings it would otherwise clear.
        Keys.ClearDic();
        BindButton(Need<Button>("ChangeTargetBtn"), SkillControl.ChangeSkillTarget);
        BindKeys();
        OnRoleChanged(Role?.Get<Companions>().OnFightPartnerVo);
        InitKeyCode();
        // Handles the skills that are known already; the subscriptions below take care of later
        // changes.
        foreach (var skill in LearnedSkills.skillInfoDic.Values)
            UnLockSkill(skill);
        LearnedSkills.listStarting.Add(this, _ => InitKeyCode());
        LearnedSkills.skillUnLockCallBack.Add(this, UnLockSkill);
        LearnedSkills.skillRemoveCallBack.Add(this, LockSkill);
        LearnedSkills.skillModifyCallBack.Add(this, OnSkillPropUpdate);
        GameSceneManager.mSceneChanged.Add(this, OnSceneChanged);
    }

    private void ShowPotions() =>
        Need<Text>("skill06/Count").Content = SkillControl.RemainingPotions is var count and < int.MaxValue ? $"{count}" : "";

    protected internal override void OnReady(CRoleObject role)
    {
        // A press held over from before would otherwise go on with the new role.
        SetPressState(false);
        SetSkillBtnState(true);
        LearnedSkills.OnChangedScene();
        InitKeyCode();
        OnRoleChanged(role.Get<Companions>().OnFightPartnerVo);
        role.Get<Companions>().FighterChanged.Add(this, OnRoleChanged);
        Need<UISprite>("pg").spriteName = role.currentData?.NormalSpriteName;
        role.Get<QuestLog>().taskCompleteRecordData.Changed.Add(this, _ => UnLockHpSkill());
        ShowPotions();
        Observe(role, ObjPropDefine.MarkerSkinID, () => OnMarkChanged(role.mDataObject));
        Observe(role, ObjPropDefine.PropNationPost, () => OnNationPostChanged(role.mDataObject));
        Observe(role, ObjPropDefine.PropWeapon, () => BindPGBtn(role.mDataObject));
    }

    private void UnLockSkill(SkillDataViewObjectItem learned)
    {
        Keys.UnLockSkillCodeByID(learned.skillID);
        if (Role?.Get<Skills>().GetSkillInfo(learned.skillID) is { } skill)
            ShowUnlocked(skill);
        OnSkillPropUpdate(learned.skillID);
    }

    private void LockSkill(SkillDataViewObjectItem lost)
    {
        if (Keys.GetKeyCodeBySkillName(lost.skillID) == CustomKeyCode.Skill5)
            Need<Text>("shanbi/Count").Content = "";
        Keys.LockSkillCode(Keys.GetKeyCodeBySkillName(lost.skillID));
        if (Role?.Get<Skills>().GetSkillInfo(lost.skillID) is { } skill)
            ShowLocked(skill);
    }

    private void ShowUnlocked(Skill skill)
    {
        var key = Keys.GetKeyCodeBySkillName(skill.oldSkillID);
        Keys.UnLockSkillCode(key);
        // A key without a slot has its lock state changed, but there is nothing to draw.
        if (Show(key, skill.spriteName) is not { } icon)
            return;
        SetIconOpacity(icon, 1);
        BindActive(icon.Parent!.Find("UnLock"), false);
        if (icon.Parent.Find("UnLockEff") is { } flash)
            Flash(flash);
    }

    private void ShowLocked(Skill skill)
    {
        var key = Keys.GetKeyCodeBySkillName(skill.oldSkillID);
        Keys.LockSkillCode(key);
        // Each step may find nothing: without a slot or an UnLock text, the key is still locked
        // and the rest is skipped.
        var hint = Show(key, "Skill_Lock").OrNull()?.Parent!.Find("UnLock").OrNull()?.GetComponent<Text>();
        if (hint == null)
            return;
        SetIconOpacity(hint.Node, 0);
        hint.Node.Active = true;
        hint.Content = UtilTools.FormatWith(TextManager.GetString("UnLockSkill"), skill.unLockLv);
    }

    /// <summary>Skills that are still locked show as an empty ring with the level that unlocks them.</summary>
    private static void SetIconOpacity(Node sibling, float opacity)
    {
        // The ring of the leap's button is its icon, so it stays.
        if (sibling.Parent!.GetComponent<Button>() == null)
            return;
        // Opacity is set on single children and not on the button, so the text with the level can
        // stay visible when the sprites go to 0.
        foreach (var other in sibling.Parent.Children)
            if (other.Name == "Key" || other.GetComponent<UISprite>() != null)
                other.GetOrAddComponent<OpacityGroup>().Opacity = opacity;
    }

    /// <summary>
    /// Changes the picture and returns the icon's node, so that callers can reach its siblings
    /// through the parent; null if no slot has the key.
    /// </summary>
    [LiveResult]
    private Node? Show(CustomKeyCode key, string sprite)
    {
        if (Array.Find(s_slots, slot => slot.Key == key) is not { } slot)
            return null;
        var icon = Need<UISprite>(slot.Icon);
        icon.spriteName = sprite;
        return icon.Node;
    }

    /// <summary>Shows a ring that grows and fades.</summary>
    internal static void Flash(Node ring)
    {
        ring.Active = true;
        // An earlier run leaves the ring at scale 1.6 and opacity 0, so both are reset before the
        // tweens start.
        ring.LocalScale = Vector3.One;
        var opacity = ring.GetOrAddComponent<OpacityGroup>();
        opacity.Opacity = 1;
        ring.TweenScale(1.6f, 0.6);
        opacity.TweenOpacity(0, 0.6).OnEnd(() => ring.Active = false);
    }

    private void UnLockHpSkill()
    {
        // The comparison with true also covers a missing role, which gives null.
        if (Role?.Get<QuestLog>().taskCompleteRecordData.CheckTaskComplete(PotionQuest) != true)
            return;
        Need("skill06").Active = true;
        Keys.UnLockSkillCode(CustomKeyCode.Skill7);
    }

    /// <summary>Updates the number of dodges. The role can dodge several times in a row, and one is restored every few seconds.</summary>
    private void OnSkillPropUpdate(string id)
    {
        if (Keys.GetKeyCodeBySkillName(id) != CustomKeyCode.Skill5 || LearnedSkills.GetSkillById(id) is not { } dodge)
            return;
        Need<Text>("shanbi/Count").Content = $"{dodge.storageNum}";
        // Suppose Limits.Dodges is 3. The first dodge leaves 2 and starts the cooldown, as none is
        // running. A second leaves 1 and lets it run on, since 1 is not above the previous 2. When
        // one is restored, 2 is above 1 and the cooldown starts again for the next. At 3 nothing
        // is left to restore, so it isn't started.
        if (Keys.GetFreezeByKeyCode(CustomKeyCode.Skill5) is { } cooldown && dodge.storageNum < Limits.Dodges
            && (!cooldown.IsCD || dodge.storageNum > _dodges))
            cooldown.StartFn(Limits.DodgeSeconds);
        // Stored last, because the test above needs the previous count.
        _dodges = dodge.storageNum;
    }

    private void ShowFunctionPreview(FuncType function)
    {
        // The preview opens while the function's check still fails; once it passes, a click on the
        // lock does nothing.
        if (Role is { } role && !role.Get<Functions>().CheckFuncActivity(function, false))
            UIManager.CreatePanel<FuncActivityMapPanel>(true, role.Get<Functions>().GetFATByFuncType(function));
    }
}
