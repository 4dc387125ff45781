using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Engine.Animation;

namespace Orrin.Client.Login;

public sealed partial class LoginStageLoader
{
    private const string LeaveTimer = "CreateRoleLeaveTimerDelay";
    private const string ShowTimer = "CreateRoleShowTimerDelay";
    private const string MissedTimer = "CreateRoleMissedTimer";

    /// <summary>A body that hasn't come by then won't come; the player must be able to choose another one.</summary>
    private const double LongestLoad = 10;

    /// <summary>The careers in the names of the camera's ways, the first at 0.</summary>
    private const string CareerLetters = "pxq";

    private static readonly int s_enter = Animator.Hash("enter");
    private static readonly int s_leave = Animator.Hash("leave");

    private Node? mouseSpinGo;
    private RoleModel? roleModel;
    private int sex;
    private int career;
    private bool bChangeCareer;
    private bool bClose;

    /// <summary>A body is on its way. The windows wait for it.</summary>
    public bool IsLoadingModel { get; private set; }

    private static RoleInfoTpl? RowOf(int career, int sex) => TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(career, sex);

    /// <summary>Shows one of the account's roles.</summary>
    /// <param name="mouseSpin">Dragging over it turns the role.</param>
    public void ChangeChooseRoleModel(int sex, int career, Node mouseSpin, RoleModel roleModel)
    {
        if (uiModel?.oModel == null)
            PlaceCamera(career);
        else if (career != this.career && cameraParent.OrNull()?.GetComponent<Animator>() is { } camera)
        {
            camera.SetTrigger(Animator.Hash($"{CareerLetters[this.career - 1]}2{CareerLetters[career - 1]}"));
        }

        (this.sex, this.career, mouseSpinGo, this.roleModel) = (sex, career, mouseSpin, roleModel);
        LoadModel();
    }

    /// <summary>Shows what a new role would look like, once the one before has gone.</summary>
    /// <inheritdoc cref="ChangeChooseRoleModel"/>
    public void ChangeCreateRoleModel(int sex, int career, Node mouseSpin, RoleModel? roleModel)
    {
        bChangeCareer |= career == this.career && sex != this.sex;
        (this.sex, this.career, mouseSpinGo, this.roleModel) = (sex, career, mouseSpin, roleModel);
        SetActiveUI(false);
        if (uiModel?.oModel.OrNull() is not { } before)
        {
            LoadModel();
            return;
        }

        if (bClose)
            ToggleZoom();
        before.GetComponent<Animator>()?.CrossFade(s_leave, 0.1f);
        TimerManager.AddDelayTimer(LeaveTimer, RowOf(career, sex)?.LeaveTime ?? 0, _ => LoadModel());
    }

    /// <summary>Shows or hides the windows in front of the role.</summary>
    public void SetActiveUI(bool shown)
    {
        foreach (string window in (string[])[nameof(CreateRolePanel), nameof(ChooseRolePanel)])
            if (UIManager.GetPanelScript(window) is { } panel && panel.IsShow())
                panel.Node.Active = shown;
    }

    /// <summary>Takes the role away.</summary>
    public void DestroyUIModel()
    {
        StopRoles();
        ToWhite();
        ModelUIFactory.DestroryUIModel(uiModel, false);
        (sex, career, mouseSpinGo) = (0, 0, null);
        PoolManagerUtils.ClearDynamicUnitPool();
    }

    /// <summary>From now on the player can turn the role and come closer.</summary>
    public void AddSpinMouse()
    {
        if (mouseSpinGo == null || uiModel?.oModel == null)
            return;
        ModelUIFactory.AddSpinWithMouse(mouseSpinGo, uiModel.oModel);
        if (mouseSpinGo.GetComponent<SpinWithMouse>() is { } spin)
            spin.onPress = ToggleZoom;
    }

    private void StopRoles()
    {
        TimerManager.Destroy(LeaveTimer);
        TimerManager.Destroy(ShowTimer);
        TimerManager.Destroy(MissedTimer);
        IsLoadingModel = bClose = false;
        if (uiModel?.markObj.OrNull() is { } mark)
            mark.Destroy();
    }

    private void PlaceCamera(int career)
    {
        if (cameraParent == null || Params is not { } stage || career > stage.InfoParams.Length)
            return;
        var place = stage.InfoParams[career - 1];
        (cameraParent.Position, cameraParent.EulerAngles) = (place.CameraPosition, place.CameraRoation);
        cameraParent.GetComponent<Animator>()?.Play(Animator.Hash(CareerLetters[career - 1].ToString()));
    }

    private void LoadModel()
    {
        IsLoadingModel = true;
        TimerManager.AddDelayTimer(MissedTimer, LongestLoad, _ =>
        {
            IsLoadingModel = false;
            SetActiveUI(true);
        });
        ModelUIFactory.CreateMainRoleUIModel(sex, career, mouseSpinGo, uiModel, roleModel, OnModelLoaded);
    }

    private void OnModelLoaded(ModelUIFactory.UIModelInfo info)
    {
        if (this == null)
            return;
        uiModel = info;
        TimerManager.Destroy(MissedTimer);
        IsLoadingModel = false;
        // The one before may have called for its leaves until now. Whoever comes calls for his own.
        ToWhite();
        if (info.oModel.OrNull() is { } model)
        {
            model.Active = true;
            model.GetComponent<Animator>()?.Play(s_enter);
        }

        if (roleModel == null && cameraParent.OrNull()?.GetComponent<Animator>() is { } camera)
        {
            camera.SetInt(s_career, career);
            camera.SetInt(s_sex, sex);
            if (bChangeCareer)
                camera.SetTrigger(s_changeCareer);
            bChangeCareer = false;
        }

        TimerManager.AddDelayTimer(ShowTimer, RowOf(career, sex)?.EnterTime ?? 0, _ => SetActiveUI(true));
    }

    private void ToggleZoom()
    {
        bClose = !bClose;
        if (cameraParent.OrNull()?.GetComponent<Animator>() is { } camera)
            camera.SetBool(s_in, bClose);
    }
}
