using Orrin.Client.Resources;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Login;

public sealed partial class LoginStageLoader
{
    private const string CameraPath = "Animation/CameraAnim/";
    private const float ViewAngle = 60;
    private const float SecondsToTint = 3;

    private static readonly int s_in = Animator.Hash("In");
    private static readonly int s_career = Animator.Hash("Career");
    private static readonly int s_sex = Animator.Hash("Sex");
    private static readonly int s_changeCareer = Animator.Hash("ChangeCareer");
    private static readonly string[] s_greening = ["Vururodidi/Transparent/Cutout/MulitLerpDiffuse", "Vururodidi/MulitLerpDiffuse"];

    /// <summary>Carries the camera, which can shake on it.</summary>
    private Node? _cameraParent;
    private Node? _borrowedRig;
    private bool _isGreen;

    /// <summary>How green the leaves are now.</summary>
    private float _green;
    private Tween? _greening;

    [LiveResult]
    private static Camera? Eye => World.Current.FindByTag("MainCamera").OrNull()?.GetComponent<Camera>();

    [LiveResult]
    private LoginHour? Hour => _uiModel?.oRoot.OrNull()?.GetComponent<LoginHour>();

    /// <summary>Drifts through the valley behind the login window.</summary>
    public void CameraAnimation()
    {
        if (!IsLoaded)
            return;
        ResetCamera();
        Hour?.ShowsRoles = false;
        if (_cameraParent == null)
            return;
        var player = _cameraParent.AddComponent<ClipPlayer>();
        ResourceManagerEx.LoadRes(CameraPath + "denglu_01", loaded =>
        {
            if (player != null && loaded[0] is AnimationClip clip)
                player.Play(clip);
        }, LoadedWeight.High, TYPERES.ETE_ANIM);
    }

    /// <summary>Gives the camera to the choice of a role; then the callback may show one.</summary>
    public void CameraAnimatorChooseRole(Action? callback) => PutController("chooserole_cam", nameof(ChooseRolePanel), callback);

    /// <summary>Gives the camera to the making of a role; then the callback may show one.</summary>
    public void CameraAnimatorCreateRole(Action? callback) => PutController("creatrole_cam", nameof(CreateRolePanel), callback);

    /// <summary>Lets the leaves of the valley turn green, and some of them fly.</summary>
    public void ToGreen()
    {
        Tint(true, SecondsToTint);
        LoadSceneEffects(snow: false);
    }

    /// <summary>Lets them be as they were.</summary>
    public void ToWhite()
    {
        Tint(false, SecondsToTint);
        EndSceneEffects();
    }

    public void ToGreenImmediately() => Tint(true, 0);

    public void ToWhiteImmediately() => Tint(false, 0);

    public void ShakeMainCamera()
    {
        if (Params is { speed: > 0 } shake)
            Eye?.Node.TweenShake(shake.numberOfShakes * Math.Tau / shake.speed, shake.shakeAmount * shake.distance, shake.numberOfShakes);
    }

    private void PutController(string name, string panel, Action? callback)
    {
        ResetCamera();
        Hour?.ShowsRoles = true;
        ResourceManagerEx.LoadRes(CameraPath + name, loaded =>
        {
            if (this == null || UIManager.GetPanelScript(panel) == null)
                return;
            if (loaded[0] is AnimatorController controller && _cameraParent != null)
                _cameraParent.AddComponent<Animator>().Controller = controller;
            callback?.Invoke();
        }, LoadedWeight.High, TYPERES.ETE_ANIMCON);
    }

    /// <summary>Back to where the scene wants to be seen from.</summary>
    private void ResetCamera()
    {
        FreeCamera();
        if (Eye is not { } eye)
            return;
        _cameraParent = new Node("LoginCamera");
        eye.FieldOfView = ViewAngle;
        var rig = eye.Node.Parent.OrNull() ?? eye.Node;
        rig.SetParent(_cameraParent, keepWorldPlacement: false);
        rig.ResetLocal();
        _borrowedRig = rig;
        if (_scene != null)
            (_cameraParent.Position, _cameraParent.LocalEulerAngles) =
                (_scene.terrainConfig.cameraPosition, _scene.terrainConfig.cameraLocalEulerAngles);
    }

    /// <summary>Gives the camera back to the game.</summary>
    private void FreeCamera()
    {
        if (_cameraParent == null)
            return;
        if (_borrowedRig != null)
            _borrowedRig.Parent = null;
        Eye?.Node.ResetLocal();
        _cameraParent.Destroy();
    }

    private void SetHour()
    {
        if (_scene != null)
            Hour?.Begin(_scene, FindMaterials(_scene, "Vururodidi/Water"));
    }

    private void Tint(bool toGreen, float seconds)
    {
        float wanted = toGreen ? 1 : 0;
        if (_scene == null || (_isGreen == toGreen && (seconds > 0 || _green == wanted)))
            return;
        _isGreen = toGreen;
        var materials = FindMaterials(_scene, s_greening);
        _greening?.Stop();
        if (seconds > 0)
            _greening = Tween.Value(_green, wanted, seconds, green => SetGreen(materials, green), this);
        else
            SetGreen(materials, wanted);
    }

    private void SetGreen(HashSet<Material> materials, float green)
    {
        _green = green;
        foreach (var material in materials)
            material.Set("_Lerp", green);
    }

    /// <summary>Of the scene's fixed things, with one of these shaders.</summary>
    private static HashSet<Material> FindMaterials(Client.Scene.GameScene scene, params string[] shaders)
    {
        var materials = new HashSet<Material>();
        var renderers = new List<Renderer>();
        foreach (var unit in scene.units)
        {
            renderers.Clear();
            if (unit.isStatic)
                unit.ins.OrNull()?.GetComponentsBelow(renderers, includeInactive: true);
            foreach (var renderer in renderers)
                foreach (var material in renderer.Materials)
                    if (material != null && shaders.Contains(material.Shader.Name))
                        materials.Add(material);
        }

        return materials;
    }
}
