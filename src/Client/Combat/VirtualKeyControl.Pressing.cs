using Orrin.Client.Movement;
using Orrin.Client.Movement.Keys;
using Orrin.Client.Role;

namespace Orrin.Client.Combat;

// What happens when a key of the skill bar is pressed.
public sealed partial class VirtualKeyControl
{
    /// <summary>A pressed key waits for the end of the pause after a skill if that is at most this many seconds away.</summary>
    private const float QueueSeconds = 0.45f;

    private readonly OrderedDictionary<CustomKeyCode, FreezeUI> _uiMap = [];

    private CustomKeyCode _queuedKey = CustomKeyCode.None;

    /// <summary>The cooldown display of a key; null if it has none.</summary>
    [LiveResult]
    public FreezeUI? GetFreezeByKeyCode(CustomKeyCode key) => _uiMap.GetValueOrDefault(key).OrNull();

    [LiveResult]
    public FreezeUI? GetFreezeByCoolDownCategory(int category) =>
        _uiMap.Values.FirstOrDefault(display => display != null && display.miCoolDownCategory == category).OrNull();

    /// <summary>Shows the cooldown of all skills in a category.</summary>
    public void FreezeKey(int category, float seconds)
    {
        foreach (var display in _uiMap.Values)
            if (display != null && display.miCoolDownCategory == category)
                display.StartFn(seconds);
    }

    /// <summary>The short pause after a skill isn't shown. Only drops the queued key.</summary>
    public void FreezePublicCDKey(float seconds, string skill) => ClearQueuedKey();

    /// <summary>Called when the server has sent its time. The cooldowns then show their remaining time.</summary>
    public void SynTimeCallBack()
    {
        foreach (var display in _uiMap.Values)
            if (display != null)
                display.SynTimeCallBack();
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
            StopAutoMovement();
    }

    /// <summary>Called every frame while the key for basic attacks is held.</summary>
    public void OnKeyPress(CustomKeyCode key)
    {
        if (SkillOf(key) is { Length: > 0 } skill)
            SkillControl.PressSkill(skill);
        StopAutoMovement();
    }

    /// <summary>Handles the button for leaps.</summary>
    public void OnKeyQinggong(BtnEventType btnEvent) => ObjectManager.mRole?.CastQinggong(btnEvent);

    internal void ClearQueuedKey() => _queuedKey = CustomKeyCode.None;

    /// <summary>Casts the skill of the queued key once the pause after the last skill is over.</summary>
    internal void CastQueuedKey()
    {
        if (_queuedKey == CustomKeyCode.None || SkillControl.GetbPublicCD() > 0)
            return;
        var key = _queuedKey;
        ClearQueuedKey();
        OnKeyDown(key);
    }

    /// <summary>Ends automatic walks, and pauses auto combat.</summary>
    private static void StopAutoMovement()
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
            if (wait <= QueueSeconds)
                _queuedKey = key;
            return false;
        }

        return SkillControl.GetSkillInfo(skill) is not { Type: SkillT.Dodge }
            || Instance.Get<SkillDataView>()!.GetSkillById(skill) is not { storageNum: <= 0 };
    }
}
