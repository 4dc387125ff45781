/*
 * Keeps the bindings between the keys of the skill bar, their buttons and their skill infos, and
 * answers lookups in both directions. Both binding methods also fill _uiMap, from which the code
 * for key presses reads a key's skill and cooldown. A button is bound before its key's info, since
 * OnKeyCodeBinding looks the button up to give it a display.
 */
using Orrin.Client.Movement.Keys;

namespace Orrin.Client.Combat;

/// <summary>The keys of the skill bar, with their buttons and skills.</summary>
public sealed partial class VirtualKeyControl
{
    private readonly OrderedDictionary<Node, CustomKeyCode> _goMap = [];
    private readonly OrderedDictionary<CustomKeyCode, VirtualKeyInfo> _keyCodeMap = [];

    public void OnKeyBinding(CustomKeyCode key, Node? button)
    {
        if (button == null)
            return;
        // The button is the dictionary key, so binding it again replaces its key code, while one
        // key code can belong to several buttons.
        _goMap[button] = key;
        if (button.GetComponent<FreezeUI>() is { } display)
            _uiMap[key] = display;
    }

    public void OnKeyCodeBinding(CustomKeyCode key, VirtualKeyInfo? info)
    {
        if (info == null)
            return;
        _keyCodeMap[key] = info;
        // A display returned here replaces the one from OnKeyBinding; on null the earlier one
        // stays.
        if (FreezeUI.AddFreezeUI(GetGoByKeyCode(key), info.mSkillID) is { } display)
            _uiMap[key] = display;
    }

    public void ClearDic()
    {
        _goMap.Clear();
        _uiMap.Clear();
        _keyCodeMap.Clear();
    }

    /// <summary>
    /// Without a match FirstOrDefault gives an empty pair, whose Key is null.
    /// </summary>
    [LiveResult]
    public Node? GetGoByKeyCode(CustomKeyCode key) => _goMap.FirstOrDefault(bound => bound.Value == key && bound.Key != null).Key;

    public CustomKeyCode GetKeyCodeByGo(Node? button) =>
        button != null && _goMap.TryGetValue(button, out var key) ? key : CustomKeyCode.None;

    /// <summary>The skill of a key; empty without one.</summary>
    public string GetSkillNameByKeyCode(CustomKeyCode key) => _keyCodeMap.GetValueOrDefault(key)?.mSkillID ?? "";

    /// <summary>The first key that casts a skill.</summary>
    public CustomKeyCode GetKeyCodeBySkillName(string skill)
    {
        // An empty skill name matches nothing, so a key without a skill isn't returned for it.
        foreach (var (key, info) in _keyCodeMap)
            if (skill.Length > 0 && info.mSkillID == skill)
                return key;
        return CustomKeyCode.None;
    }

    [LiveResult]
    public Node? GetGoBySkillName(string skill) => GetGoByKeyCode(GetKeyCodeBySkillName(skill));

    public VirtualKeyLock GetSkillLockStateByKeyCode(CustomKeyCode key) => _keyCodeMap.GetValueOrDefault(key)?.mLock ?? VirtualKeyLock.None;

    public VirtualKeyLock GetLockState(CustomKeyCode key) => GetSkillLockStateByKeyCode(key);

    public void LockSkillCode(CustomKeyCode key) => SetLock(key, VirtualKeyLock.Lock);

    public void UnLockSkillCode(CustomKeyCode key) => SetLock(key, VirtualKeyLock.UnLock);

    public void UnLockSkillCodeByID(string skill) => UnLockSkillCode(GetKeyCodeBySkillName(skill));

    /// <summary>
    /// A key without an info is left alone, so unlocking an unbound key does nothing.
    /// </summary>
    private void SetLock(CustomKeyCode key, VirtualKeyLock state)
    {
        if (_keyCodeMap.TryGetValue(key, out var info))
            info.mLock = state;
    }
}
