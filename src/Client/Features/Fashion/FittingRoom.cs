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
/// Shows the player's role where it stands in the world: the main camera comes around to its face and can circle it, the sun falls on it,
/// and whoever else is there steps out of the picture. It sits on the camera's node. Whatever ends it, all is as before.
/// </summary>
internal sealed class FittingRoom : Component
{
    private const int Aside = GameLayer.Mask_NPC | GameLayer.Mask_Monster | GameLayer.Mask_Effect;
    private const float FogStart = 50;
    private const float FogEnd = 400;
    private const int Vanguard = 1;
    private const int SwordDancer = 3;

    /// <summary>A narrow view flatters faces.</summary>
    private const float Lens = 30;
    private const string ChangeEffect = "EUI_FashionRenovate";

    /// <summary>Of the way to its direction that the role turns in a step.</summary>
    private const float Turn = 0.14f;

    /// <summary>As much room as the role needs before it, for the camera.</summary>
    private const float Room = 5;

    /// <summary>Sideways from the sun, so that a face has a bright and a darker half: the best first.</summary>
    private static readonly float[] s_fromSun = [35, -35, 60, -60, 10, 85, -85, 115, -115, 145, -145, 180];

    /// <summary>The whole person with some air around it, left of the window's list.</summary>
    private static readonly Framing s_person = new(new(3, 180, 0), new(0, 0.98f, 0), 0.34f, 4.9f);

    /// <summary>The same from one side: a drawn spear points to where the role looks, and would hide behind its own tip.</summary>
    private static readonly Framing s_spear = s_person with { Angles = new(3, 135, 0) };

    private CRoleObject _role = null!;
    private TFirstPersonCameraControl _orbit = null!;
    private Camera _camera = null!;
    private Vector3 _place;
    private Quaternion _before;
    private Quaternion _facing;
    private bool _rode;

    /// <param name="Angles">Of the camera, as seen from the role's face.</param>
    /// <param name="Centre">Above the role's feet: what the camera circles.</param>
    /// <param name="Beside">How far the camera stands to the side.</param>
    private readonly record struct Framing(Vector3 Angles, Vector3 Centre, float Beside, float Distance);

    [LiveResult]
    private static PlayerHeadPanel? Plates => UIManager.GetPanelScript<PlayerHeadPanel>().OrNull();

    /// <summary>Null when there is no camera that follows a body.</summary>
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

    /// <summary>The camera goes to where it sees the whole role.</summary>
    public void LookAtRole() => SetLocateCameraPos(_role.job == Vanguard && _role.idleT == IdleType.BattleIdle ? s_spear : s_person);

    /// <summary>The camera steps back for a mount, as its skin asks.</summary>
    public void LookAtMount(MountSkinClientTpl skin)
    {
        Vector3 place = UtilTools.ParseVector3(skin.CameraPosition), centre = UtilTools.ParseVector3(skin.CameraCOffset);
        SetLocateCameraPos(new(UtilTools.ParseVector3(skin.CameraRotate), centre,
            UtilTools.FloatParse(skin.CameraOffset), Vector3.Distance(place, centre)));
    }

    /// <summary>The role takes its weapon into its hands, or puts it away.</summary>
    public void DrawWeapon(bool draws)
    {
        if (draws)
            _role.AnimatorStateChange((int)IdleType.BattleIdle, (int)RunType.BattleRun);
        else if (_role.idleT == IdleType.BattleIdle)
            _role.AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
    }

    /// <summary>The role shows what it has put on.</summary>
    public void PlayChangeEffect()
    {
        if (_role.job == SwordDancer)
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
        GetOff();
        ShowMark(false);
        unit.SetRotation(Quaternion.Slerp(unit.rotation, _facing, Turn));
        _camera.Subject = unit.position;
        if (_place == unit.position)
            return;
        _place = unit.position;
        _orbit.CalDistance();
    }

    /// <summary>Each step bears that the role or its scene has gone.</summary>
    protected override void OnDestroyed()
    {
        if (_orbit == null)
            return;
        var follower = Node.GetComponent<FirstPersonCameraControl>();
        CameraGlide.Begin(Node, follower == null ? Lens : follower.ViewField);
        _orbit.Destroy();
        _camera.Subject = null;
        _camera.EndOverride(this);
        if (follower != null)
            follower.Enabled = true;
        GameSceneManager.scene?.UpdateFog();
        PhotoMode.bStartPhotoing = false;
        Plates?.SetAllHIAvtive(true, true, true);
        Plates?.SetTargetState(true);
        _role.inFashionEditMode = false;
        ShowMark(true);

        // A role whose line broke has lost what it wears.
        if (_role != ObjectManager.mRole || _role.TextOf(ObjPropDefine.PropResource).Length == 0)
            return;
        _role.Get<QuestLog>().ShowTaskArrow();
        if (_role.fightState == 0)
            DrawWeapon(false);
        ModelUIFactory.AssembleDefaultFashionsForEdit(false);
        if (!_role.mMoveState)
            _role.mDynamicUnit?.SetRotation(_before);
        _role.Get<Mounts>().DownMount(immediately: true, bForce: true);
        if (_rode && _role.fightState == 0)
            _role.Get<Mounts>().UpMount();
    }

    private void InitLocalCamera(FirstPersonCameraControl follower, DynamicUnit unit)
    {
        FindRoadTool.BreakAutoMove();
        HangUpManager.CloseHangup();
        PlayerMainPanel.Get<TransferBar>()?.CancleTransferSlider(true);
        _role.StopMove();
        GetOff();
        PhotoMode.bStartPhotoing = true;
        ModelUIFactory.AssembleDefaultFashionsForEdit(true);
        Plates?.SetAllHIAvtive(false, false, false);
        Plates?.SetTargetState(false);
        _role.HideRoleArrow();
        follower.Enabled = false;
        _camera.Override(this, MaskRule.Without, Aside);
        LiftFog();

        (_place, _before) = (unit.position, unit.rotation);
        _facing = Angles.FromEuler(new(0, ChooseDirection(unit.position), 0));
        _orbit = Node.AddComponent<TFirstPersonCameraControl>();
        (_orbit.target, _orbit.xSpeed) = (unit, 2);
        LookAtRole();
    }

    /// <summary>It floats where the window's buttons are.</summary>
    private void ShowMark(bool isShown)
    {
        if (_role.moMark != null)
            _role.moMark.Active = isShown;
    }

    /// <summary>Its mount may still have been on the way when the room opened.</summary>
    private void GetOff()
    {
        if (!_role.isOnMount)
            return;
        _rode = true;
        _role.Get<Mounts>().DownMount(immediately: true, bForce: false);
    }

    /// <summary>The land behind the role stays clear.</summary>
    private void LiftFog()
    {
        (World.Atmosphere.FogStart, World.Atmosphere.FogEnd) = (FogStart, FogEnd);
        if (_camera.Node.GetComponent<Fog>() is { } fog)
            (fog.fogStart, fog.fogEnd) = (FogStart, FogEnd);
    }

    private void SetLocateCameraPos(Framing framing)
    {
        CameraGlide.Begin(Node, Lens);
        (_orbit.pointOffset, _orbit.offset, _orbit.zoomMax) = (framing.Centre, framing.Beside, framing.Distance);
        _orbit.SetPose(framing.Angles + new Vector3(0, Angles.ToEuler(_facing).Y, 0));
    }

    /// <summary>Where the role looks, in degrees: towards the light, and where nothing stands before it.</summary>
    private static float ChooseDirection(Vector3 place)
    {
        if (GameScene.mainScene is not { } scene)
            return 0;
        var light = scene.sunLight.OrNull()?.Node.Forward ?? -Vector3.UnitZ;
        float sun = MathF.Atan2(-light.X, -light.Z) / Angles.DegreesToRadians;
        foreach (float aside in s_fromSun)
            if (IsOpen(scene, place, sun + aside))
                return sun + aside;
        return sun + s_fromSun[0];
    }

    private static bool IsOpen(GameScene scene, Vector3 place, float direction)
    {
        var way = Vector3.Transform(Vector3.UnitZ, Angles.FromEuler(new(0, direction, 0)));
        return scene.IsValidForWalk(place, place + (way * Room), canMoveHeight: 1, collisionSize: 0, modelHeight: 1.8f,
            out _, out _, ignoreDynamicGrid: true);
    }
}
