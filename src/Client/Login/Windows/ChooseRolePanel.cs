/*
 * Lists the account's roles in four slots, shows the chosen one on the login stage, and sends the
 * request to enter the world. OnOpen reads the roles again and preselects one; Choose then updates
 * the window and asks LoginStageLoader for the model. While that model loads, choosing, creating
 * and going back are ignored, but a press of the enter button is remembered in _isWaiting and
 * carried out by OnFrame. Enter is static and works from the given role alone, without the
 * window's state.
 */
using System.Numerics;
using Orrin.Client.App;

namespace Orrin.Client.Login;

/// <summary>Shows the account's roles. The player enters the world with one of them, or creates a new one.</summary>
public sealed class ChooseRolePanel : PanelLogic
{
    /// <summary>The maximum number of roles per account.</summary>
    internal const int ROLECOUNT = 4;

    /// <summary>The server would refuse to create a role twice, so a double click must only send one request.</summary>
    internal const float RequestCooldownSeconds = 1.5f;

    /// <summary>
    /// By slot, with deleted roles left out. The sorting makes the first value the role in the
    /// lowest slot.
    /// </summary>
    private readonly SortedDictionary<int, ChooseRoleInfo> _dicRoles = [];
    private Node _listRoleItems = null!;
    private Node _mouseControl = null!;
    /// <summary>
    /// Null from opening until Choose has run, which may be delayed by the camera's animation.
    /// </summary>
    private ChooseRoleInfo? _curChooseRoleInfo;

    /// <summary>The player has pressed the enter button, but the role is still loading.</summary>
    private bool _isWaiting;

    private static Game Game => Instance.Get<Game>()!;

    [LiveResult]
    private static LoginStageLoader? Stage => Instance.Get<LoginStageLoader>().OrNull();

    /// <summary>Nothing can be chosen while a role is loading.</summary>
    private static bool IsBusy => Stage is { IsLoadingModel: true };

    /// <summary>The chosen role while the window is open.</summary>
    public static ChooseRoleInfo? GetCurrentChooseRole() => UIManager.GetPanelScript<ChooseRolePanel>().OrNull()?._curChooseRoleInfo;

    /// <summary>The position of the download button.</summary>
    public Vector3 GetDownLoadPos() => Need("Root/BasePart/DownPanel/DownloadBtnPos").Position;

    protected override void OnInit()
    {
        _listRoleItems = Need("Root/BasePart/LeftPanel/Content");
        _mouseControl = Need("Root/MainRole/SpinWithMouse");
        BindButton(Need<Button>("Root/BasePart/DownPanel/EnterGameBtn"), EnterGame, coolTime: RequestCooldownSeconds);
        BindButton(Need<Button>("Root/BasePart/DownPanel/BackBtn"), GoBack);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        (_curChooseRoleInfo, _isWaiting) = (null, false);
        ReadRoles();
        string last = Config.GetRoleName();
        // The role with the saved name is preferred, then the lowest slot. With roles in slots 0
        // and 2, a saved name that matches neither selects slot 0. With a stage, the choice waits
        // for the camera's callback; an account without roles gets no selection.
        var first = _dicRoles.Values.FirstOrDefault(role => role.RoleName == last) ?? _dicRoles.Values.FirstOrDefault();
        if (first != null && Stage is { } stage)
            stage.CameraAnimatorChooseRole(() => Choose(first));
        else if (first != null)
            Choose(first);
        ShowDownload(true);
    }

    protected override void OnFrame()
    {
        // Carries out a remembered press once the model is loaded and a role is chosen. EnterGame
        // then clears _isWaiting, so this doesn't repeat in the next frame.
        if (_isWaiting && !IsBusy && _curChooseRoleInfo != null)
            EnterGame();
    }

    /// <summary>Enters the world with a role. If content for it is missing, that is downloaded instead.</summary>
    internal static void Enter(ChooseRoleInfo role)
    {
        if (!DLCManager.CanRoleContinueGame(role.iRoleLevel))
        {
            DLCManager.CheckAndUpdate(role.iRoleLevel);
            return;
        }

        // Saved before the request, so the name is kept even if ChooseRole returns false.
        Config.SaveRoleName(role.RoleName);
        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().StartLog(LoginLogicLog.LogType.Login_Select_role_begin,
                LoginLogicLog.Data([("RoleName", role.RoleName)]), bNoAnalytics: true);
        var login = Game.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;
        if (!login.ChooseRole(role.RoleName))
        {
            SystemPrompt.ShowMsgBox(TextManager.GetUIString("UI_Tips"), TextManager.GetString("ChooseRole_SendRoleFailed"));
            return;
        }

        // Reached only after ChooseRole has succeeded; a failed request leaves both flags as they
        // were.
        Config.isNorLogin = login.IsAutoEntrySelectedRole = true;
    }

    protected override void OnClose(bool forceClose)
    {
        Stage?.DestroyUIModel();
        ShowDownload(false);
    }

    protected override Button FindEnterButton() => Need<Button>("Root/BasePart/DownPanel/EnterGameBtn");

    protected override Button FindEscapeButton() => Need<Button>("Root/BasePart/DownPanel/BackBtn");

    private static void ShowDownload(bool isShown)
    {
        if (UIManager.GetPanelScript<DownloadPanel>() is { } download)
            download.Node.Active = isShown;
    }

    private void ReadRoles()
    {
        _dicRoles.Clear();
        var core = Game.GetCore();
        // The slot comes from RoleIndex, not from the position in the core's list. If the role
        // with index 1 is deleted, slot 1 offers to create a role while the later roles keep their
        // slots.
        for (int i = 0; i < core.GetRoleCount(); i++)
            if (core.GetRole(i) is { Deleted: 0 } role)
                _dicRoles[role.RoleIndex] = ChooseRoleInfo.From(role);
        for (int i = 0; i < ROLECOUNT; i++)
            ShowSlot(_listRoleItems.Children[i], _dicRoles.GetValueOrDefault(i));
    }

    private void ShowSlot(Node slot, ChooseRoleInfo? role)
    {
        // The slot nodes are reused each time the window opens, so an earlier selection must be
        // cleared.
        slot.FindChild("SelectedBg")!.Active = false;
        var create = slot.FindChild("CreateRole")!;
        var existing = slot.FindChild("Role")!;
        (create.Active, existing.Active) = (role == null, role != null);
        BindButton(create.GetComponent<Button>(), CreateRole, ButtonAniType.none);
        if (role == null)
            return;
        BindButton(existing.GetComponent<Button>(), () => Choose(role), ButtonAniType.none);
        BindImage(existing.FindChild("HeadIcon/headBg/icon")!.GetComponent<Image>(),
            UtilTools.GetPhotoByJobAndSex(role.RoleWork, role.RoleSex));
        // The first two icons are in the opposite order of the careers.
        existing.FindChild("HeadIcon/Job/Job1")!.Active = role.RoleWork == 2;
        existing.FindChild("HeadIcon/Job/Job2")!.Active = role.RoleWork == 1;
        existing.FindChild("HeadIcon/Job/Job3")!.Active = role.RoleWork == 3;
        existing.FindChild("HeadIcon/Job/Nation1")!.Active = role.RoleNation == 1;
        existing.FindChild("HeadIcon/Job/Nation2")!.Active = role.RoleNation == 2;
        BindTextFormat(existing.FindChild("Level/Text")!.GetComponent<Text>(), "ItemTipPanel_Level", role.iRoleLevel);
        existing.FindChild("Name/Text")!.GetComponent<Text>()!.Content = Text.Escape(role.RoleName);
    }

    private void Choose(ChooseRoleInfo role)
    {
        // Choosing the same role again would only reload its model. Roles are compared by
        // reference, which works because the slots' handlers keep the instances from ReadRoles.
        if (IsBusy || role == _curChooseRoleInfo)
            return;
        _curChooseRoleInfo = role;
        Need<Text>("Root/BasePart/DownPanel/NameBg/Text").Content = Text.Escape(role.RoleName);
        // Children are in slot order, so a role with Index 2 marks the third item.
        for (int i = 0; i < ROLECOUNT; i++)
            _listRoleItems.Children[i].FindChild("SelectedBg")!.Active = i == role.Index;
        for (int career = 1; career <= 3; career++)
            Need($"Root/BasePart/RightPanel/Career{career}").Active = career == role.RoleWork;

        // Without template data for this career and sex, the name and marks above still change,
        // but no new model is requested.
        if (TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(role.RoleWork, role.RoleSex) is { } model)
            Stage?.ChangeChooseRoleModel(role.RoleSex, role.RoleWork, _mouseControl, new()
            {
                modelId = model.Id,
                gender = role.RoleSex,
                clothModel = role.RoleModel,
                weapenModel = role.RoleWeapon,
                markId = role.activeMark,
            });
    }

    private void EnterGame()
    {
        // Assigned on every call: a press that comes too early sets it for OnFrame, and a
        // successful one clears it before entering.
        _isWaiting = IsBusy || _curChooseRoleInfo == null;
        if (_isWaiting || _curChooseRoleInfo is not { } role)
            return;
        Enter(role);
    }

    private void CreateRole()
    {
        if (IsBusy)
            return;
        HideSelf();
        UIManager.CreatePanel<CreateRolePanel>();
    }

    private void GoBack()
    {
        // Ignored while a model is loading, like the other buttons; unlike a press of the enter
        // button, it isn't remembered.
        if (IsBusy)
            return;
        Game.TerminateGame();
    }
}
