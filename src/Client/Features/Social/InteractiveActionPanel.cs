using Orrin.Client.Combat;
using Orrin.Client.Movement;
using Orrin.Engine.Platform;

namespace Orrin.Client.Features.Social;

/// <summary>The role's gestures, such as a bow or a dance. Locked ones tell how to get them.</summary>
public sealed class InteractiveActionPanel : SubPanelLogic
{
    private const string IconKey = "ShowHeadInteractiveIcon";

    private NodeCopies _gestures = null!;

    /// <summary>Whether gestures show as icons above the heads.</summary>
    private static bool ShowsIcons
    {
        get => Preferences.GetInt(ObjectManager.mRole?.Name + IconKey) == 1;
        set => Preferences.Set(ObjectManager.mRole?.Name + IconKey, value ? 1 : 0);
    }

    /// <summary>The text key of a reason why the role can't do a gesture now; null without one.</summary>
    public static string? Hindrance(ActionAnimationTpl gesture)
    {
        if (ObjectManager.mRole is not { } role)
            return null;
        (bool Applies, string Reason)[] hindrances =
        [
            (IsLocked(gesture), $"CantInteractiveUnLocked_{gesture.actionName}"),
            (role.fightState >= 1, "CantInteractiveInFight"),
            (role.isOnMount || role.mReadyRide, "CantInteractiveInMount"),
            (role.mDynamicUnit?.yMoveControl?.CheckQingGonging() == true, "CantInteractiveInFly"),
            (role.bKidnap, "SpecialStateCantInteractive"),
            (SkillControl.GetSkillCD(gesture.actionName) > 0, "CantInteractiveInCD"),
            (FindRoadTool.isAutoMoving, "CantInteractivInFindRoad"),
        ];
        return Array.Find(hindrances, static hindrance => hindrance.Applies).Reason;
    }

    protected override void OnInit()
    {
        _gestures = new(Need("action"), Need("Gestures"));
        BindButton(Need<Button>("Action"), Hide);
        BindToggle(Need<Toggle>("NeverNotify"), static shows => ShowsIcons = shows);
    }

    protected override void OnOpen(params object?[] args)
    {
        Need<Toggle>("NeverNotify").SetSilently(ShowsIcons);
        _gestures.Show(Sorted(), Fill);
        UIManager.HoldJoystick(this);
    }

    protected override void OnHide() => UIManager.FreeJoystick(this);

    protected override void OnClose() => UIManager.FreeJoystick(this);

    /// <summary>The main window may be destroyed while this is open.</summary>
    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        UIManager.FreeJoystick(this);
    }

    private static bool IsLocked(ActionAnimationTpl gesture) => Instance.Get<SkillDataView>()!.GetSkillById(gesture.actionName) is null;

    /// <summary>The unlocked gestures, the last one of the table first, and then the locked ones.</summary>
    private static ActionAnimationTpl[] Sorted()
    {
        var all = TemplateManager.GetTemplateData<ActionAnimationData>()?.GetAll() ?? [];
        return [.. all.Where(static gesture => !IsLocked(gesture)).Reverse(), .. all.Where(IsLocked)];
    }

    private void Fill(Node cell, ActionAnimationTpl gesture)
    {
        cell.Find("Icon")!.GetComponent<UISprite>()!.spriteName = gesture.icon;
        cell.Find("Text")!.GetComponent<Text>()!.Content = TextManager.GetNameString(gesture.uiname);
        cell.Find("Locked")!.Active = IsLocked(gesture);
        BindButton(cell.GetComponent<Button>(), () =>
        {
            if (Hindrance(gesture) is { } reason)
                SystemText.ShowMsgTips(TextManager.GetUIString(reason), PromptType.Style.FAILED);
            else
                SkillControl.CastSkill(gesture.actionName);
        });
    }
}
