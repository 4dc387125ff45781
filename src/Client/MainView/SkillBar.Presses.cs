/*
 * Turns pointer events, clicks and keys into calls on Keys, by two routes. The basic attack and
 * the leap are held: OnSkillPointDown stores the button in _heldButton, OnFrame repeats the press
 * while it is set, and SetPressState(false) clears it. The other buttons are clicked, and
 * PressSkill checks locks and special cases before it passes the key on. The keyboard key of the
 * basic attack is read in OnFrame and leaves _heldButton alone.
 */
using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.Features.Nations;
using Orrin.Client.Movement;
using Orrin.Client.Movement.Keys;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Engine.Platform;
using Orrin.Engine.Tweens;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.MainView;

// Handles presses on the skill bar. Basic attacks and sprints continue while their button is held.
public partial class SkillBar
{
    private const float HeldScale = 1.1f;
    private const double ScaleSeconds = 0.1;

    private static readonly GameKey s_basicAttack = new("Strike", "strikes, and goes on while it is held", Key.F);
    private static readonly GameKey s_skill1 = new("Skill1", "the first skill", Key.D1);
    private static readonly GameKey s_skill2 = new("Skill2", "the second skill", Key.D2);
    private static readonly GameKey s_skill3 = new("Skill3", "the third skill", Key.D3);
    private static readonly GameKey s_skill4 = new("Skill4", "the fourth skill", Key.D4);
    private static readonly GameKey s_drink = new("Drink", "drinks a potion", Key.D5);
    private static readonly GameKey s_dodge = new("Dodge", "dodges", Key.Q);
    private static readonly GameKey s_mark = new("MarkSkill", "the skill of your mark", Key.D6);
    private static readonly GameKey s_office = new("Office", "the skill of your office", Key.D7);
    private static readonly GameKey s_partner = new("PartnerSkill", "the skill of your partner", Key.D8);
    private static readonly GameKey s_target = new("Target", "takes the next enemy for the target", Key.Tab);

    private Node? _heldButton;

    public override void OnPointerDown(PointerEvent pointer) => OnSkillPointDown(pointer);

    public override void OnPointerUp(PointerEvent pointer) => OnSkillPointerUp(pointer);

    public override void OnPointerExit(PointerEvent pointer) => OnSkillPointerUp(pointer);

    public override void OnCancel(PointerEvent pointer) => OnSkillPointerUp(pointer);

    /// <summary>If the window disappears during a press, the press ends.</summary>
    protected override void OnDisabled() => SetPressState(false);

    public void OnSkillPointDown(PointerEvent pointer)
    {
        var key = Keys.GetKeyCodeByGo(pointer.Hit);
        if (key is not (CustomKeyCode.Attack1 or CustomKeyCode.Skill6))
            return;
        // A locked leap doesn't become the held button, so OnFrame has nothing to repeat.
        if (key == CustomKeyCode.Skill6 && Keys.GetLockState(key) == VirtualKeyLock.Lock)
        {
            ShowLockedTip();
            return;
        }

        _heldButton = pointer.Hit;
        OnClickAttackBtnTween(_heldButton, true);
    }

    /// <summary>Ends the press when the pointer is released or leaves the button.</summary>
    public void OnSkillPointerUp(PointerEvent pointer)
    {
        if (_heldButton == null)
            return;
        // Must come before SetPressState, which forgets the button and with it the reason to
        // report the release.
        if (Keys.GetKeyCodeByGo(_heldButton) == CustomKeyCode.Skill6)
            Keys.OnKeyQinggong(BtnEventType.Up);
        FindRoadTool.BreakAutoMove();
        Role?.BreakFollowConvoy();
        SetPressState(false);
    }

    /// <summary>False ends a held press without a leap.</summary>
    public void SetPressState(bool state)
    {
        // A press starts in OnSkillPointDown, so true changes nothing here, and a second call with
        // false finds no button and returns.
        if (state || _heldButton == null)
            return;
        if (Keys.GetKeyCodeByGo(_heldButton) == CustomKeyCode.Skill6 && Role is { isQinggongShowtime: false } role)
            role.StopSprint();
        OnClickAttackBtnTween(_heldButton, false);
        _heldButton = null;
    }

    /// <summary>Uses the skill of the role's office. In some battles, a king first chooses a building.</summary>
    public void OnOfficialSkillDown()
    {
        // During the cooldown the king's window stays closed too, so no building is chosen for a
        // skill that can't start yet.
        if (SkillControl.GetSkillCD(Keys.GetSkillNameByKeyCode(CustomKeyCode.Skill10)) > 0)
            return;
        if (Role?.mOfficial == Officials.King && OfficialSkillSelectPanel.Buildings is { Count: > 0 } buildings)
            UIManager.CreatePanel<OfficialSkillSelectPanel>(window => window.Show(buildings));
        else
            Keys.OnKeyDown(CustomKeyCode.Skill10);
    }

    /// <param name="index">The id of the building that the king has chosen.</param>
    public void PlayOfficialSkill(int index)
    {
        // Stored first, so that the building is known when the key press is handled.
        if (Role is { } role)
            role.Get<Skills>().battleFlag = index;
        Keys.OnKeyDown(CustomKeyCode.Skill10);
    }

    private static void OnClickAttackBtnTween(Node? button, bool pressed)
    {
        if (button != null)
            button.TweenScale(pressed ? HeldScale : 1, ScaleSeconds);
    }

    private static void ShowLockedTip() => SystemText.ShowNoneSystemText(TextManager.GetSysString("SkillIsLocked"), true);

    private void OnSceneChanged(bool isNewScene)
    {
        if (isNewScene)
            SetPressState(false);
    }

    private void PressSkill(CustomKeyCode key)
    {
        // The order of the cases matters: Skill10 and Skill8 are taken out before the lock check,
        // and Skill9 is excluded from it, so those three don't show the locked tip here. A locked
        // Skill1 shows the tip, and an unlocked one goes on to the default case.
        switch (key)
        {
            case CustomKeyCode.Skill10:
                OnOfficialSkillDown();
                break;
            case CustomKeyCode.Skill8:
                if (_mark == null || Role is not { markSkinID.Length: > 0 })
                    break;
                // Comes before the key press because it returns early when a skill is playing or a
                // cooldown runs, which the press itself may bring about.
                OnMarkSkillDown();
                Keys.OnKeyDown(key);
                break;
            case not CustomKeyCode.Skill9 when Keys.GetLockState(key) != VirtualKeyLock.UnLock:
                ShowLockedTip();
                break;
            default:
                // In the guide battle, a dodge or a potion first cancels the matching stop in
                // FirstBattle; the key press follows in either case.
                if (key == CustomKeyCode.Skill5 && GameSceneManager.bInBattleGuideScene())
                    Role?.Get<FirstBattle>().CancelWarningSkillStop();
                else if (key == CustomKeyCode.Skill7 && GameSceneManager.bInBattleGuideScene())
                    FirstBattle.CancelControlHpStop();
                Keys.OnKeyDown(key);
                break;
        }
    }

    /// <summary>Activates the node that the role's mark follows, a second before the mark's effect time ends.</summary>
    private void OnMarkSkillDown()
    {
        // No timer starts without a mark or a role, or while a skill plays, a leap is under way or
        // the mark's skill cools down.
        if (_mark is not { } mark || Role is not { IsPlaySkill: false } role || role.mDynamicUnit?.yMoveControl?.CheckQingGonging() == true
            || SkillControl.GetSkillCD(role.Get<Skills>().MarkSkillID) > 0)
            return;
        // The role is read again on each call, as it may have changed since the press. A remaining
        // value of 2 does nothing, and 1 activates the node.
        TimerManager.AddTimerCount(mark.id, mark.EffectTime, (remaining, _) =>
        {
            if (remaining <= 1)
                BindActive(Role?.mVisualTrans.OrNull()?.FindBelow("MarkNode"), true);
        });
    }

    /// <summary>
    /// Each node named here must have a Button, since the result isn't checked. The basic attack
    /// isn't in the table: it repeats while held, so OnFrame reads its key.
    /// </summary>
    private void BindKeys()
    {
        (GameKey Key, string Button)[] keys =
        [
            (s_skill1, "skill01"), (s_skill2, "skill02"), (s_skill3, "skill03"), (s_skill4, "skill04"), (s_drink, "skill06"),
            (s_dodge, "shanbi"),
            (s_target, "ChangeTargetBtn"), (s_mark, "skill07"), (s_partner, "skill08"), (s_office, "skill09"),
        ];
        foreach (var (key, button) in keys)
            BindKey(key, Need(button).GetComponent<Button>()!);
    }

    protected override void OnFrame()
    {
        // WasPressed also catches a tap that is over before IsHeld is read. The attack needs a
        // visible button, no running sequence and no main window on top.
        if ((s_basicAttack.IsHeld || s_basicAttack.WasPressed) && Need("pg").ActiveInTree && !SequenceControl.isTotlePlaying
            && !UIManager.IsCoveredByMainWindow)
            Keys.OnKeyPress(CustomKeyCode.Attack1);
        if (_heldButton == null)
            return;
        // A running sequence ends the press for good; when it is over, the player has to press
        // again.
        if (SequenceControl.isTotlePlaying)
            SetPressState(false);
        else if (Keys.GetKeyCodeByGo(_heldButton) == CustomKeyCode.Skill6)
            Keys.OnKeyQinggong(BtnEventType.Press);
        else
            Keys.OnKeyPress(CustomKeyCode.Attack1);
    }
}
