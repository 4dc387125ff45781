using Orrin.Client.Movement;
using Orrin.Client.Movement.Keys;
using Orrin.Client.Role;

namespace Orrin.Client.Combat;

// What the keys do.
public sealed partial class VirtualKeyControl
{
    /// <summary>A key that comes so shortly before skills may follow counts as soon as they may.</summary>
    private const float KeptSeconds = 0.45f;

    private readonly OrderedDictionary<CustomKeyCode, FreezeUI> _uiMap = [];

    private CustomKeyCode _kept = CustomKeyCode.None;

    /// <summary>What shows the cool-down of a key; null without one.</summary>
    [LiveResult]
    public FreezeUI? GetFreezeByKeyCode(CustomKeyCode key) => _uiMap.GetValueOrDefault(key).OrNull();

    [LiveResult]
    public FreezeUI? GetFreezeByCoolDownCategory(int category) =>
        _uiMap.Values.FirstOrDefault(shown => shown != null && shown.miCoolDownCategory == category).OrNull();

    /// <summary>Shows that the skills of a category rest.</summary>
    public void FreezeKey(int category, float seconds)
    {
        foreach (var shown in _uiMap.Values)
            if (shown != null && shown.miCoolDownCategory == category)
                shown.StartFn(seconds);
    }

    /// <summary>No skill can follow for a moment. That is too short to be shown.</summary>
    public void FreezePublicCDKey(float seconds, string skill) => Forget();

    /// <summary>The server's time is known: cool-downs show what is left of them.</summary>
    public void SynTimeCallBack()
    {
        foreach (var shown in _uiMap.Values)
            if (shown != null)
                shown.SynTimeCallBack();
    }

    /// <summary>Casts the skill of a key that was pressed.</summary>
    public void OnKeyDown(CustomKeyCode key)
    {
        string skill = SkillOf(key);
        if (skill.Length == 0)
        {
            LogSystem.Log("not find skillid by keyCode:", key);
            return;
        }

        if (!IsReady(key, skill))
            return;
        SkillControl.CastSkill(skill, SkillControl.GetSkillInfo(skill));
        if (skill != CRoleObject.HP_SKILL_ID)
            TakeOver();
    }

    /// <summary>A key that is held; comes every frame.</summary>
    public void OnKeyPress(CustomKeyCode key)
    {
        if (SkillOf(key) is { Length: > 0 } skill)
            SkillControl.PressSkill(skill);
        TakeOver();
    }

    /// <summary>The button of leaps.</summary>
    public void OnKeyQinggong(BtnEventType btnEvent) => ObjectManager.mRole?.CastQinggong(btnEvent);

    /// <summary>Forgets a key that came early.</summary>
    internal void Forget() => _kept = CustomKeyCode.None;

    /// <summary>Casts a skill whose key came a little early. In every frame.</summary>
    internal void CastKept()
    {
        if (_kept == CustomKeyCode.None || SkillControl.GetbPublicCD() > 0)
            return;
        var key = _kept;
        Forget();
        OnKeyDown(key);
    }

    /// <summary>The player acts: nothing else moves his role.</summary>
    private static void TakeOver()
    {
        FindRoadTool.BreakAutoMove();
        ObjectManager.mRole?.BreakFollowConvoy();
        HangUpManager.ArtificialSleep();
    }

    private string SkillOf(CustomKeyCode key) => GetFreezeByKeyCode(key)?.mstrSkillID ?? "";

    private bool IsReady(CustomKeyCode key, string skill)
    {
        if (SkillControl.GetSkillCD(skill) > 0)
            return false;
        if (SkillControl.GetbPublicCD() is > 0 and var wait)
        {
            if (wait <= KeptSeconds)
                _kept = key;
            return false;
        }

        return SkillControl.GetSkillInfo(skill) is not { Type: SkillT.Dodge }
            || Instance.Get<SkillDataView>()!.GetSkillById(skill) is not { storageNum: <= 0 };
    }
}
