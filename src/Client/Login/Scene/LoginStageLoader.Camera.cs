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
    private Node? cameraParent;
    private Node? borrowedRig;
    private bool isGreen;

    /// <summary>How green the leaves are now.</summary>
    private float _green;
    private Tween? _greening;

    [LiveResult]
    private static Camera? Eye => World.Current.FindByTag("MainCamera").OrNull()?.GetComponent<Camera>();

    [LiveResult]
    private LoginHour? Hour => uiModel?.oRoot.OrNull()?.GetComponent<LoginHour>();

    /// <summary>Drifts through the valley behind the login window.</summary>
    public void CameraAnimation()
    {
        if (!IsLoaded)
            return;
        ResetCamera();
        Hour?.ShowsRoles = false;
        if (cameraParent == null)
            return;
        var player = cameraParent.AddComponent<ClipPlayer>();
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
            if (loaded[0] is AnimatorController controller && cameraParent != null)
                cameraParent.AddComponent<Animator>().Controller = controller;
            callback?.Invoke();
        }, LoadedWeight.High, TYPERES.ETE_ANIMCON);
    }

    /// <summary>Back to where the scene wants to be seen from.</summary>
    private void ResetCamera()
    {
        FreeCamera();
        if (Eye is not { } eye)
            return;
        cameraParent = new Node("LoginCamera");
        eye.FieldOfView = ViewAngle;
        var rig = eye.Node.Parent.OrNull() ?? eye.Node;
        rig.SetParent(cameraParent, keepWorldPlacement: false);
        rig.ResetLocal();
        borrowedRig = rig;
        if (scene != null)
            (cameraParent.Position, cameraParent.LocalEulerAngles) =
                (scene.terrainConfig.cameraPosition, scene.terrainConfig.cameraLocalEulerAngles);
    }

    /// <summary>Gives the camera back to the game.</summary>
    private void FreeCamera()
    {
        if (cameraParent == null)
            return;
        if (borrowedRig != null)
            borrowedRig.Parent = null;
        Eye?.Node.ResetLocal();
        cameraParent.Destroy();
    }

    private void SetHour()
    {
        if (scene != null)
            Hour?.Begin(scene, FindMaterials(scene, "Vururodidi/Water"));
    }

    private void Tint(bool toGreen, float seconds)
    {
        float wanted = toGreen ? 1 : 0;
        if (scene == null || (isGreen == toGreen && (seconds > 0 || _green == wanted)))
            return;
        isGreen = toGreen;
        var materials = FindMaterials(scene, s_greening);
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
