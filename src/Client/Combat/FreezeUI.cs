using Orrin.Client.Features;

namespace Orrin.Client.Combat;

/// <summary>Shows the cooldown on the button of a skill.</summary>
public sealed class FreezeUI : Component
{
    private const string ReadyFlash = "EUI_SkillCD02";

    private Text? _label;
    private Slider? _mask;
    private Image? _maskImage;
    private Node? _readyEffect;
    private float _remainingSeconds;
    private float _totalSeconds;
    private int _shownTenths = -1;

    /// <summary>The end of the cooldown, which continues while the button is hidden.</summary>
    private double _endTime;

    /// <summary>The skill of the button.</summary>
    public string mSkillID { get; private set; } = "";

    /// <summary>Would replace the skill of the button, but is always empty.</summary>
    public string mstrCurSkillID { get; set; } = "";

    public string mstrSkillID => mstrCurSkillID.Length > 0 ? mstrCurSkillID : mSkillID;

    public int miCoolDownCategory { get; private set; } = -1;

    public bool IsCD => _remainingSeconds > 0;

    /// <summary>Adds the display to a button. Null without a button or for an unknown skill.</summary>
    [LiveResult]
    public static FreezeUI? AddFreezeUI(Node? o, string strSkillID)
    {
        if (o == null || SkillControl.GetSkillInfo(strSkillID) == null)
            return null;
        var display = o.GetOrAddComponent<FreezeUI>();
        display.FindParts();
        display.End();
        (display.mSkillID, display.mstrCurSkillID) = (strSkillID, "");
        display.SynTimeCallBack();
        return display;
    }

    /// <summary>Whether the role has learned the passive skill that changes a skill.</summary>
    public static bool IsHavePassiveSkill(SkillInfo? skillInfo) =>
        skillInfo is { iPassiveSkill: not 0 } && FindPassive(skillInfo.iPassiveSkill) is { level: > 0 };

    /// <summary>Updates the cooldown of a skill after a passive skill has changed it.</summary>
    public static void PassivitySkillModifyByObj(PassiveSkill skill) => UpdateCooldown(skill.id);

    /// <inheritdoc cref="PassivitySkillModifyByObj"/>
    public static void PassivitySkillModifyByInt(int id)
    {
        if (FindPassive(id) is { prevLv: 0 } or { level: 0 })
            UpdateCooldown(id);
    }

    /// <summary>Starts to show a cooldown in seconds. Basic attacks have none.</summary>
    public void StartFn(float fCD)
    {
        if (SkillControl.GetSkillInfo(mSkillID) is not { Type: not SkillT.NormalAttack } || fCD <= 0)
            return;
        float total = SkillControl.GetSkillTotalCD(mstrSkillID);
        (_remainingSeconds, _totalSeconds, _endTime, Enabled) = (fCD, total > 0 ? total : fCD, SkillControl.Now + fCD, true);
        Show(true);
        Draw();
    }

    /// <summary>Shows the remaining time, if there is any.</summary>
    public void SynTimeCallBack()
    {
        miCoolDownCategory = SkillControl.GetCDCategory(mstrSkillID);
        if (SkillControl.GetSkillCD(mstrSkillID) is > 0 and var remaining)
            StartFn(remaining);
    }

    /// <summary>Shows that the skill is ready.</summary>
    public void End()
    {
        _remainingSeconds = _totalSeconds = 0;
        Show(false);
    }

    protected override void OnResumed()
    {
        if (IsCD)
            _endTime = SkillControl.Now + Math.Max(SkillControl.GetSkillCD(mstrSkillID), 0.01f);
    }

    protected override void OnFrame()
    {
        if (!IsCD)
            return;
        _remainingSeconds = (float)(_endTime - SkillControl.Now);
        if (IsCD)
        {
            Draw();
            return;
        }

        End();
        if (_readyEffect != null)
            MainView.SkillBar.Flash(_readyEffect);
    }

    private static PassiveSkillInfo? FindPassive(int id) =>
        ObjectManager.mRole?.Get<Skills>().passiveSkillRecordData.GetPassiveSkillInfoByID(id);

    private static void UpdateCooldown(int passiveSkill)
    {
        if (SkillControl.GetSkillInfoByPSkillID(passiveSkill) is { } skill)
            AddFreezeUI(SkillControl.Keys.GetGoBySkillName(skill.ID), skill.ID);
    }

    private void FindParts()
    {
        _label = Node.FindBelow("label")?.GetComponent<Text>();
        _mask = Node.FindBelow("mask")?.GetComponent<Slider>();
        _maskImage = _mask.OrNull()?.Node.GetComponent<Image>();
        _readyEffect = Node.FindBelow(ReadyFlash);
    }

    private void Show(bool isCoolingDown)
    {
        if (_label != null)
            _label.Node.Active = isCoolingDown;
        if (_mask != null)
            _mask.Node.Active = isCoolingDown;
    }

    private void Draw()
    {
        if (_mask != null)
            _mask.Value = (_totalSeconds - _remainingSeconds) / _totalSeconds;
        if (_maskImage != null)
            _maskImage.FillAmount = _remainingSeconds / _totalSeconds;
        int tenths = (int)MathF.Ceiling(_remainingSeconds * 10);
        if (_label == null || tenths == _shownTenths)
            return;
        _shownTenths = tenths;
        _label.Content = _remainingSeconds >= 10 ? $"{tenths / 10}" : $"{tenths / 10}.{tenths % 10}";
    }
}
