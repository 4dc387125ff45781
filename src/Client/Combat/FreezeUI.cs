using Orrin.Client.Features;

namespace Orrin.Client.Combat;

/// <summary>Shows the cool-down on the button of a skill.</summary>
public sealed class FreezeUI : Component
{
    private const string ReadyFlash = "EUI_SkillCD02";

    private Text? _label;
    private Slider? _mask;
    private Image? _shade;
    private Node? _effect;
    private float _fCurCD;
    private float _fTotalCD;
    private int _shownTenths = -1;

    /// <summary>The end of the cool-down. It goes on while the button is hidden.</summary>
    private double _end;

    /// <summary>The skill of the button.</summary>
    public string mSkillID { get; private set; } = "";

    /// <summary>Another skill that the button shows for a while; empty for none.</summary>
    public string mstrCurSkillID { get; set; } = "";

    public string mstrSkillID => mstrCurSkillID.Length > 0 ? mstrCurSkillID : mSkillID;

    public int miCoolDownCategory { get; private set; } = -1;

    public bool IsCD => _fCurCD > 0;

    /// <summary>Adds the display to a button. Null if the skill is unknown.</summary>
    [LiveResult]
    public static FreezeUI? AddFreezeUI(Node? o, string strSkillID)
    {
        if (o == null || SkillControl.GetSkillInfo(strSkillID) == null)
            return null;
        var shown = o.GetOrAddComponent<FreezeUI>();
        shown.Find();
        shown.End();
        (shown.mSkillID, shown.mstrCurSkillID) = (strSkillID, "");
        shown.SynTimeCallBack();
        return shown;
    }

    /// <summary>Whether the role has learned the passive skill that changes this one.</summary>
    public static bool IsHavePassiveSkill(SkillInfo? skillInfo) =>
        skillInfo is { iPassiveSkill: not 0 } && FindPassive(skillInfo.iPassiveSkill) is { level: > 0 };

    /// <summary>Updates the cool-down of a skill after a passive skill has changed it.</summary>
    public static void PassivitySkillModifyByObj(PassiveSkill skill) => Renew(skill.id);

    /// <inheritdoc cref="PassivitySkillModifyByObj"/>
    public static void PassivitySkillModifyByInt(int id)
    {
        if (FindPassive(id) is { prevLv: 0 } or { level: 0 })
            Renew(id);
    }

    /// <summary>Starts to show a cool-down in seconds. Plain strokes have none.</summary>
    public void StartFn(float fCD)
    {
        if (SkillControl.GetSkillInfo(mSkillID) is not { Type: not SkillT.NormalAttack } || fCD <= 0)
            return;
        float total = SkillControl.GetSkillTotalCD(mstrSkillID);
        (_fCurCD, _fTotalCD, _end, Enabled) = (fCD, total > 0 ? total : fCD, SkillControl.Now + fCD, true);
        Show(true);
        Draw();
    }

    /// <summary>Reads the remaining time again.</summary>
    public void SynTimeCallBack()
    {
        miCoolDownCategory = SkillControl.GetCDCategory(mstrSkillID);
        if (SkillControl.GetSkillCD(mstrSkillID) is > 0 and var left)
            StartFn(left);
    }

    /// <summary>Shows that the skill is ready.</summary>
    public void End()
    {
        _fCurCD = _fTotalCD = 0;
        Show(false);
    }

    protected override void OnResumed()
    {
        if (IsCD)
            _end = SkillControl.Now + Math.Max(SkillControl.GetSkillCD(mstrSkillID), 0.01f);
    }

    protected override void OnFrame()
    {
        if (!IsCD)
            return;
        _fCurCD = (float)(_end - SkillControl.Now);
        if (IsCD)
        {
            Draw();
            return;
        }

        End();
        if (_effect != null)
            MainView.SkillBar.Flash(_effect);
    }

    private static PassiveSkillInfo? FindPassive(int id) =>
        ObjectManager.mRole?.Get<Skills>().passiveSkillRecordData.GetPassiveSkillInfoByID(id);

    private static void Renew(int passiveSkill)
    {
        if (SkillControl.GetSkillInfoByPSkillID(passiveSkill) is { } skill)
            AddFreezeUI(SkillControl.Keys.GetGoBySkillName(skill.ID), skill.ID);
    }

    private void Find()
    {
        _label = Node.FindBelow("label")?.GetComponent<Text>();
        _mask = Node.FindBelow("mask")?.GetComponent<Slider>();
        _shade = _mask.OrNull()?.Node.GetComponent<Image>();
        _effect = Node.FindBelow(ReadyFlash);
    }

    private void Show(bool isResting)
    {
        if (_label != null)
            _label.Node.Active = isResting;
        if (_mask != null)
            _mask.Node.Active = isResting;
    }

    private void Draw()
    {
        if (_mask != null)
            _mask.Value = (_fTotalCD - _fCurCD) / _fTotalCD;
        if (_shade != null)
            _shade.FillAmount = _fCurCD / _fTotalCD;
        int tenths = (int)MathF.Ceiling(_fCurCD * 10);
        if (_label == null || tenths == _shownTenths)
            return;
        _shownTenths = tenths;
        _label.Content = _fCurCD >= 10 ? $"{tenths / 10}" : $"{tenths / 10}.{tenths % 10}";
    }
}
