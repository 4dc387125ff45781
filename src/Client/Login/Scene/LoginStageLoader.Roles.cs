using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Engine.Animation;

namespace Orrin.Client.Login;

public sealed partial class LoginStageLoader
{
    private const string LeaveTimer = "CreateRoleLeaveTimerDelay";
    private const string ShowTimer = "CreateRoleShowTimerDelay";
    private const string LoadTimeoutTimer = "CreateRoleMissedTimer";

    /// <summary>After so many seconds without a model the player can choose another role.</summary>
    private const double MaxLoadSeconds = 10;

    /// <summary>The letters of the careers in the names of the camera's clips, the first career at 0.</summary>
    private const string CareerLetters = "pxq";

    private static readonly int s_enter = Animator.Hash("enter");
    private static readonly int s_leave = Animator.Hash("leave");

    private Node? _mouseSpinGo;
    private RoleModel? _roleModel;
    private int _sex;
    private int _career;
    private bool _hasSexChanged;
    private bool _isZoomedIn;

    /// <summary>Whether the player has to wait for a model.</summary>
    public bool IsLoadingModel { get; private set; }

    private static RoleInfoTpl? RowOf(int career, int sex) => TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(career, sex);

    /// <summary>Shows one of the account's roles.</summary>
    /// <param name="mouseSpin">Dragging on this node rotates the role.</param>
    public void ChangeChooseRoleModel(int sex, int career, Node mouseSpin, RoleModel roleModel)
    {
        if (_uiModel?.oModel == null)
            PlaceCamera(career);
        else if (career != _career && _cameraParent.OrNull()?.GetComponent<Animator>() is { } camera)
        {
            camera.SetTrigger(Animator.Hash($"{CareerLetters[_career - 1]}2{CareerLetters[career - 1]}"));
        }

        (_sex, _career, _mouseSpinGo, _roleModel) = (sex, career, mouseSpin, roleModel);
        LoadModel();
    }

    /// <summary>Shows a preview of a new role, after the previous one has left.</summary>
    /// <inheritdoc cref="ChangeChooseRoleModel"/>
    public void ChangeCreateRoleModel(int sex, int career, Node mouseSpin, RoleModel? roleModel)
    {
        _hasSexChanged |= career == _career && sex != _sex;
        (_sex, _career, _mouseSpinGo, _roleModel) = (sex, career, mouseSpin, roleModel);
        SetActiveUI(false);
        if (_uiModel?.oModel.OrNull() is not { } previous)
        {
            LoadModel();
            return;
        }

        if (_isZoomedIn)
            ToggleZoom();
        previous.GetComponent<Animator>()?.CrossFade(s_leave, 0.1f);
        TimerManager.AddDelayTimer(LeaveTimer, RowOf(career, sex)?.LeaveTime ?? 0, _ => LoadModel());
    }

    /// <summary>Shows or hides the windows in front of the role.</summary>
    public void SetActiveUI(bool shown)
    {
        foreach (string window in (string[])[nameof(CreateRolePanel), nameof(ChooseRolePanel)])
            if (UIManager.GetPanelScript(window) is { } panel && panel.IsShow())
                panel.Node.Active = shown;
    }

    /// <summary>Removes the role.</summary>
    public void DestroyUIModel()
    {
        StopRoles();
        ToWhite();
        ModelUIFactory.DestroryUIModel(_uiModel, false);
        (_sex, _career, _mouseSpinGo) = (0, 0, null);
        PoolManagerUtils.ClearDynamicUnitPool();
    }

    /// <summary>Lets the player rotate the role and zoom in.</summary>
    public void AddSpinMouse()
    {
        if (_mouseSpinGo == null || _uiModel?.oModel == null)
            return;
        ModelUIFactory.AddSpinWithMouse(_mouseSpinGo, _uiModel.oModel);
        if (_mouseSpinGo.GetComponent<SpinWithMouse>() is { } spin)
            spin.onPress = ToggleZoom;
    }

    private void StopRoles()
    {
        TimerManager.Destroy(LeaveTimer);
        TimerManager.Destroy(ShowTimer);
        TimerManager.Destroy(LoadTimeoutTimer);
        IsLoadingModel = _isZoomedIn = false;
        if (_uiModel?.markObj.OrNull() is { } mark)
            mark.Destroy();
    }

    private void PlaceCamera(int career)
    {
        if (_cameraParent == null || Params is not { } stage || career > stage.InfoParams.Length)
            return;
        var view = stage.InfoParams[career - 1];
        (_cameraParent.Position, _cameraParent.EulerAngles) = (view.CameraPosition, view.CameraRoation);
        _cameraParent.GetComponent<Animator>()?.Play(Animator.Hash(CareerLetters[career - 1].ToString()));
    }

    private void LoadModel()
    {
        IsLoadingModel = true;
        TimerManager.AddDelayTimer(LoadTimeoutTimer, MaxLoadSeconds, _ =>
        {
            IsLoadingModel = false;
            SetActiveUI(true);
        });
        ModelUIFactory.CreateMainRoleUIModel(_sex, _career, _mouseSpinGo, _uiModel, _roleModel, OnModelLoaded);
    }

    private void OnModelLoaded(ModelUIFactory.UIModelInfo info)
    {
        if (this == null)
            return;
        _uiModel = info;
        TimerManager.Destroy(LoadTimeoutTimer);
        IsLoadingModel = false;
        // Ends the green tint and the flying leaves that the previous role's clip started. The new role's clip may start them again.
        ToWhite();
        if (info.oModel.OrNull() is { } model)
        {
            model.Active = true;
            model.GetComponent<Animator>()?.Play(s_enter);
        }

        if (_roleModel == null && _cameraParent.OrNull()?.GetComponent<Animator>() is { } camera)
        {
            camera.SetInt(s_career, _career);
            camera.SetInt(s_sex, _sex);
            if (_hasSexChanged)
                camera.SetTrigger(s_changeCareer);
            _hasSexChanged = false;
        }

        TimerManager.AddDelayTimer(ShowTimer, RowOf(_career, _sex)?.EnterTime ?? 0, _ => SetActiveUI(true));
    }

    private void ToggleZoom()
    {
        _isZoomedIn = !_isZoomedIn;
        if (_cameraParent.OrNull()?.GetComponent<Animator>() is { } camera)
            camera.SetBool(s_in, _isZoomedIn);
    }
}
