/*
 * Moves the login scene's camera and tints its leaves. Each flight begins with ResetCamera, which
 * hangs the camera's rig on a new parent node; a clip or controller that is loaded afterwards
 * animates that parent, while a shake moves the camera's own node. FreeCamera undoes this and has
 * to run before the parent goes. Tinting is separate: it finds the scene's leaf materials and
 * blends them from the current value, which the slow and the immediate variants share.
 */
using Orrin.Client.Resources;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Login;

public sealed partial class LoginStageLoader
{
    private const string CameraPath = "Animation/CameraAnim/";
    private const float InitialFieldOfView = 60;
    private const float TintSeconds = 3;

    private static readonly int s_in = Animator.Hash("In");
    private static readonly int s_career = Animator.Hash("Career");
    private static readonly int s_sex = Animator.Hash("Sex");
    private static readonly int s_changeCareer = Animator.Hash("ChangeCareer");
    private static readonly string[] s_leafShaders = ["Vururodidi/Transparent/Cutout/MulitLerpDiffuse", "Vururodidi/MulitLerpDiffuse"];

    /// <summary>Carries the camera, which can shake on it.</summary>
    private Node? _cameraParent;
    /// <summary>
    /// The node moved under the camera's parent: the rig above the camera, or the camera itself if
    /// it has none.
    /// </summary>
    private Node? _borrowedRig;
    /// <summary>
    /// The colour that the tint is heading for, which the leaves may not have reached yet.
    /// </summary>
    private bool _isGreen;

    /// <summary>How green the leaves are now, 0 to 1.</summary>
    private float _green;
    private Tween? _tintTween;

    [LiveResult]
    private static Camera? MainCamera => World.Current.FindByTag("MainCamera").OrNull()?.GetComponent<Camera>();

    /// <summary>
    /// Null until the role's model info has a root with this component, so callers have to accept
    /// null.
    /// </summary>
    [LiveResult]
    private LoginHour? Hour => _uiModel?.oRoot.OrNull()?.GetComponent<LoginHour>();

    /// <summary>Starts the camera's flight through the valley behind the login window.</summary>
    public void CameraAnimation()
    {
        if (!IsLoaded)
            return;
        ResetCamera();
        Hour?.ShowsRoles = false;
        if (_cameraParent == null)
            return;
        var player = _cameraParent.AddComponent<ClipPlayer>();
        // The clip arrives later. Another reset may have destroyed the parent and its player by
        // then, hence the check inside.
        ResourceManagerEx.LoadRes(CameraPath + "denglu_01", loaded =>
        {
            if (player != null && loaded[0] is AnimationClip clip)
                player.Play(clip);
        }, LoadedWeight.High, TYPERES.ETE_ANIM);
    }

    /// <summary>Starts the camera's movement to the role choice, and then calls back.</summary>
    public void CameraAnimatorChooseRole(Action? callback) => LoadCameraController("chooserole_cam", nameof(ChooseRolePanel), callback);

    /// <summary>Starts the camera's movement to the creation of a role, and then calls back.</summary>
    public void CameraAnimatorCreateRole(Action? callback) => LoadCameraController("creatrole_cam", nameof(CreateRolePanel), callback);

    /// <summary>Turns the valley's leaves green, and lets some of them fly.</summary>
    public void ToGreen()
    {
        Tint(true, TintSeconds);
        LoadSceneEffects(snow: false);
    }

    /// <summary>Reverts the leaves to their own colour, and ends the effects around the roles.</summary>
    public void ToWhite()
    {
        Tint(false, TintSeconds);
        EndSceneEffects();
    }

    public void ToGreenImmediately() => Tint(true, 0);

    public void ToWhiteImmediately() => Tint(false, 0);

    public void ShakeMainCamera()
    {
        // A speed of 0 would divide by zero. The duration is the number of shakes times a full
        // turn, divided by the speed: 3 shakes at speed 10 last about 1.9 seconds.
        if (Params is { speed: > 0 } shake)
            MainCamera?.Node.TweenShake(
                shake.numberOfShakes * Math.Tau / shake.speed, shake.shakeAmount * shake.distance, shake.numberOfShakes);
    }

    private void LoadCameraController(string name, string panel, Action? callback)
    {
        ResetCamera();
        Hour?.ShowsRoles = true;
        ResourceManagerEx.LoadRes(CameraPath + name, loaded =>
        {
            // If the panel is gone when the controller arrives, neither the movement nor the
            // callback may start. With the panel there, the callback runs even if no controller
            // was applied.
            if (this == null || UIManager.GetPanelScript(panel) == null)
                return;
            if (loaded[0] is AnimatorController controller && _cameraParent != null)
                _cameraParent.AddComponent<Animator>().Controller = controller;
            callback?.Invoke();
        }, LoadedWeight.High, TYPERES.ETE_ANIMCON);
    }

    /// <summary>Moves the camera to the scene's initial view.</summary>
    private void ResetCamera()
    {
        // Has to come first: a camera without a rig would otherwise still have the old parent,
        // which would be taken for its rig.
        FreeCamera();
        if (MainCamera is not { } camera)
            return;
        _cameraParent = new Node("LoginCamera");
        camera.FieldOfView = InitialFieldOfView;
        var rig = camera.Node.Parent.OrNull() ?? camera.Node;
        rig.SetParent(_cameraParent, keepWorldPlacement: false);
        // With the rig at the local origin, the parent's placement alone decides the view.
        rig.ResetLocal();
        _borrowedRig = rig;
        if (_scene != null)
            (_cameraParent.Position, _cameraParent.LocalEulerAngles) =
                (_scene.terrainConfig.cameraPosition, _scene.terrainConfig.cameraLocalEulerAngles);
    }

    /// <summary>Returns the camera to the game.</summary>
    private void FreeCamera()
    {
        if (_cameraParent == null)
            return;
        // Detached before the parent is destroyed, because the camera would be destroyed with it.
        if (_borrowedRig != null)
            _borrowedRig.Parent = null;
        MainCamera?.Node.ResetLocal();
        _cameraParent.Destroy();
    }

    private void ApplyTimeOfDay()
    {
        if (_scene != null)
            Hour?.Begin(_scene, FindMaterials(_scene, "Vururodidi/Water"));
    }

    private void Tint(bool toGreen, float seconds)
    {
        float target = toGreen ? 1 : 0;
        // A slow tint towards the same colour is ignored, so it doesn't restart. An immediate one
        // still goes through while the blend is unfinished: at 0.4 on the way to green, it jumps
        // to 1.
        if (_scene == null || (_isGreen == toGreen && (seconds > 0 || _green == target)))
            return;
        _isGreen = toGreen;
        var materials = FindMaterials(_scene, s_leafShaders);
        // The old tween would keep overwriting the new values. The next one starts at the current
        // value, so turning back at 0.5 goes from 0.5 to 0 in the full time.
        _tintTween?.Stop();
        if (seconds > 0)
            _tintTween = Tween.Value(_green, target, seconds, green => SetGreen(materials, green), this);
        else
            SetGreen(materials, target);
    }

    private void SetGreen(HashSet<Material> materials, float green)
    {
        // Recorded at each step, so that an interrupted tint can continue from here.
        _green = green;
        foreach (var material in materials)
            material.Set("_Lerp", green);
    }

    /// <summary>The materials of the scene's static objects that use one of these shaders.</summary>
    private static HashSet<Material> FindMaterials(Client.Scene.GameScene scene, params string[] shaders)
    {
        // A set, because renderers can share a material, which then needs only one update per
        // step.
        var materials = new HashSet<Material>();
        var renderers = new List<Renderer>();
        foreach (var unit in scene.units)
        {
            // Cleared before the static check; otherwise a moving unit would go through the
            // previous unit's renderers again.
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
