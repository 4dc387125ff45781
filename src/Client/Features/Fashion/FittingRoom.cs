using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Features.Fashion;

/// <summary>
/// Shows the player's role in the world: the main camera moves in front of it and can orbit it, the role turns to where there is light and
/// space, and other characters and effects are hidden. It sits on the camera's rig. When it is destroyed, the usual view returns.
/// </summary>
internal sealed class FittingRoom : Component
{
    private const int HiddenLayers = GameLayer.Mask_NPC | GameLayer.Mask_Monster | GameLayer.Mask_Effect;
    private const float FogStart = 50;
    private const float FogEnd = 400;
    private const int Vanguard = 1;
    private const int Slayer = 3;

    /// <summary>In degrees; narrow, so that faces aren't distorted.</summary>
    private const float FieldOfView = 30;
    private const string ChangeEffect = "EUI_FashionRenovate";

    /// <summary>The share of the remaining angle by which the role turns in each step.</summary>
    private const float TurnShare = 0.14f;

    /// <summary>How much free space there should be in front of the role, so that nothing hides the role.</summary>
    private const float FreeDistance = 5;

    /// <summary>Angles between the role's heading and the sun. The first ones are the best: one half of the face is brighter.</summary>
    private static readonly float[] s_sunAngles = [35, -35, 60, -60, 10, 85, -85, 115, -115, 145, -145, 180];

    /// <summary>The whole role with a margin, left of the window's list.</summary>
    private static readonly Framing s_frontFraming = new(new(3, 180, 0), new(0, 0.98f, 0), 0.34f, 4.9f);

    /// <summary>The same from halfway to the side: seen from the front, a drawn spear hides behind its own tip.</summary>
    private static readonly Framing s_sideFraming = s_frontFraming with { Angles = new(3, 135, 0) };

    private CRoleObject _role = null!;
    private TFirstPersonCameraControl _orbit = null!;
    private Camera _camera = null!;
    private Vector3 _position;
    private Quaternion _oldRotation;
    private Quaternion _targetRotation;
    private bool _wasMounted;

    /// <param name="Angles">The camera's rotation, relative to the role's heading.</param>
    /// <param name="Pivot">The point that the camera orbits, relative to the role's feet.</param>
    private readonly record struct Framing(Vector3 Angles, Vector3 Pivot, float SideOffset, float Distance);

    [LiveResult]
    private static PlayerHeadPanel? NamePlates => UIManager.GetPanelScript<PlayerHeadPanel>().OrNull();

    /// <summary>Returns null if no camera follows the role, or if the role has no unit yet.</summary>
    [LiveResult]
    public static FittingRoom? Open(CRoleObject role)
    {
        if (Instance.Get<FirstPersonCameraControl>().OrNull() is not { } follower || role.mDynamicUnit is not { } unit)
            return null;
        var room = follower.Node.AddComponent<FittingRoom>();
        room._role = role;
        room._camera = follower.Lens;
        room.InitLocalCamera(follower, unit);
        return room;
    }

    public void Close() => Destroy();

    /// <summary>Moves the camera to show the whole role.</summary>
    public void LookAtRole() =>
        SetLocateCameraPos(_role.job == Vanguard && _role.idleT == IdleType.BattleIdle ? s_sideFraming : s_frontFraming);

    /// <summary>Moves the camera to show a mount. The skin's row in the table says from where.</summary>
    public void LookAtMount(MountSkinClientTpl skin)
    {
        Vector3 position = UtilTools.ParseVector3(skin.CameraPosition), pivot = UtilTools.ParseVector3(skin.CameraCOffset);
        SetLocateCameraPos(new(UtilTools.ParseVector3(skin.CameraRotate), pivot,
            UtilTools.FloatParse(skin.CameraOffset), Vector3.Distance(position, pivot)));
    }

    /// <summary>Draws or sheathes the role's weapon.</summary>
    public void DrawWeapon(bool draws)
    {
        if (draws)
            _role.AnimatorStateChange((int)IdleType.BattleIdle, (int)RunType.BattleRun);
        else if (_role.idleT == IdleType.BattleIdle)
            _role.AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
    }

    /// <summary>Plays an animation and an effect when the role tries on a fashion.</summary>
    public void PlayChangeEffect()
    {
        if (_role.job == Slayer)
            _role.DoAction(ActionName.SlayerShow, 1.3f);
        else
            _role.DoAction(ActionName.AC_WIN, 2);
        if (_role.mFBX.OrNull() is { } body)
            EffectControl.PlayPosEffect(ChangeEffect, Vector3.Zero, GameLayer.Layer_Player, trans: body);
    }

    protected override void OnFixedStep()
    {
        if (_role.mDynamicUnit is not { } unit)
            return;
        Dismount();
        ShowMark(false);
        unit.SetRotation(Quaternion.Slerp(unit.rotation, _targetRotation, TurnShare));
        _camera.Subject = unit.position;
        if (_position == unit.position)
            return;
        _position = unit.position;
        _orbit.CalDistance();
    }

    /// <summary>The role or its scene may be gone by now.</summary>
    protected override void OnDestroyed()
    {
        if (_orbit == null)
            return;
        var follower = Node.GetComponent<FirstPersonCameraControl>();
        CameraGlide.Begin(Node, follower == null ? FieldOfView : follower.ViewField);
        _orbit.Destroy();
        _camera.Subject = null;
        _camera.EndOverride(this);
        if (follower != null)
            follower.Enabled = true;
        GameSceneManager.scene?.UpdateFog();
        PhotoMode.bStartPhotoing = false;
        NamePlates?.SetAllHIAvtive(true, true, true);
        NamePlates?.SetTargetState(true);
        _role.inFashionEditMode = false;
        ShowMark(true);

        // After a lost connection, the role's equipment is unknown.
        if (_role != ObjectManager.mRole || _role.TextOf(ObjPropDefine.PropResource).Length == 0)
            return;
        _role.Get<QuestLog>().ShowTaskArrow();
        if (_role.fightState == 0)
            DrawWeapon(false);
        ModelUIFactory.AssembleDefaultFashionsForEdit(false);
        if (!_role.mMoveState)
            _role.mDynamicUnit?.SetRotation(_oldRotation);
        _role.Get<Mounts>().DownMount(immediately: true, bForce: true);
        if (_wasMounted && _role.fightState == 0)
            _role.Get<Mounts>().UpMount();
    }

    private void InitLocalCamera(FirstPersonCameraControl follower, DynamicUnit unit)
    {
        FindRoadTool.BreakAutoMove();
        HangUpManager.CloseHangup();
        PlayerMainPanel.Get<TransferBar>()?.CancleTransferSlider(true);
        _role.StopMove();
        Dismount();
        PhotoMode.bStartPhotoing = true;
        ModelUIFactory.AssembleDefaultFashionsForEdit(true);
        NamePlates?.SetAllHIAvtive(false, false, false);
        NamePlates?.SetTargetState(false);
        _role.HideRoleArrow();
        follower.Enabled = false;
        _camera.Override(this, MaskRule.Without, HiddenLayers);
        SetFog();

        (_position, _oldRotation) = (unit.position, unit.rotation);
        _targetRotation = Angles.FromEuler(new(0, ChooseDirection(unit.position), 0));
        _orbit = Node.AddComponent<TFirstPersonCameraControl>();
        (_orbit.target, _orbit.xSpeed) = (unit, 2);
        LookAtRole();
    }

    /// <summary>The role's mark would cover the window's buttons.</summary>
    private void ShowMark(bool isShown)
    {
        if (_role.moMark != null)
            _role.moMark.Active = isShown;
    }

    /// <summary>The mount's model may arrive after the room has opened.</summary>
    private void Dismount()
    {
        if (!_role.isOnMount)
            return;
        _wasMounted = true;
        _role.Get<Mounts>().DownMount(immediately: true, bForce: false);
    }

    /// <summary>Sets a fog that starts behind the role.</summary>
    private void SetFog()
    {
        (World.Atmosphere.FogStart, World.Atmosphere.FogEnd) = (FogStart, FogEnd);
        if (_camera.Node.GetComponent<Fog>() is { } fog)
            (fog.fogStart, fog.fogEnd) = (FogStart, FogEnd);
    }

    private void SetLocateCameraPos(Framing framing)
    {
        CameraGlide.Begin(Node, FieldOfView);
        (_orbit.pointOffset, _orbit.offset, _orbit.zoomMax) = (framing.Pivot, framing.SideOffset, framing.Distance);
        _orbit.SetPose(framing.Angles + new Vector3(0, Angles.ToEuler(_targetRotation).Y, 0));
    }

    /// <summary>The role's heading in degrees: the best angle to the sun that has free space in front, or else the best one.</summary>
    private static float ChooseDirection(Vector3 position)
    {
        if (GameScene.mainScene is not { } scene)
            return 0;
        var light = scene.sunLight.OrNull()?.Node.Forward ?? -Vector3.UnitZ;
        float sun = MathF.Atan2(-light.X, -light.Z) / Angles.DegreesToRadians;
        foreach (float angle in s_sunAngles)
            if (HasFreeSpace(scene, position, sun + angle))
                return sun + angle;
        return sun + s_sunAngles[0];
    }

    private static bool HasFreeSpace(GameScene scene, Vector3 position, float direction)
    {
        var forward = Vector3.Transform(Vector3.UnitZ, Angles.FromEuler(new(0, direction, 0)));
        return scene.IsValidForWalk(position, position + (forward * FreeDistance), canMoveHeight: 1, collisionSize: 0, modelHeight: 1.8f,
            out _, out _, ignoreDynamicGrid: true);
    }
}
