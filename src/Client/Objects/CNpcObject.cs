using Orrin.Client.Role;
using System.Globalization;
using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Objects;

/// <summary>
/// An object that isn't a player: a monster, townsman, partner, cart, flag or trap. This file has its setup and removal.
/// </summary>
public partial class CNpcObject : CGameObject
{
    /// <summary>NPCs with this nation belong to none, and show no health before a fight.</summary>
    public const int NPC_HASNOT_NATION = 99;

    /// <summary>An NPC without a blob shadow.</summary>
    private const string ShadowlessId = "npc1402020";

    /// <summary>The distance at which the button of a statue is shown, if the button belongs to a certain scene.</summary>
    private const int StatueDistance = 8;

    /// <summary>Its row in the tables; null if there is none, or after the object was removed at once.</summary>
    public NpcClientTpl? mNpcInfo;

    /// <summary>The speed at which attacks push it.</summary>
    public float mBeReachSpeed;

    /// <summary>Its lines; null if it has none, or talks in turns with others.</summary>
    public CNpcTalk? cNpcTalk;

    /// <summary>Adds it to the NPCs that talk in turns.</summary>
    public static void AddToTalkControl(CNpcObject npc) => Instance.Get<CNpcTalkControl>().OrNull()?.AddNpcToDic(npc);

    public static void DelFormTalkControl(CNpcObject npc) => Instance.Get<CNpcTalkControl>().OrNull()?.DelNpcFromDic(npc);

    /// <summary>Whether an NPC talks in turns with others.</summary>
    public static bool CheckNpcTalkType(string id) => FindTalk(id)?.NpcType == (int)CNpcTalk.NpcTye.Control;

    public override void on_add_object()
    {
        base.on_add_object();
        if (mNpcInfo is not { } row)
            return;
        if (mDynamicUnit is { } unit)
            SetUpBody(unit, row);
        NeedRandomAssemble();
        if (ObjectManager.mRole is { } role)
            MeetRole(role);
        if (TaskAcceptData.ButtonOf(row) is { Length: > 0 } button)
            AddButton(row, button);
        StartTalk(row.ID);
    }

    internal override void MeetRole(CRoleObject role)
    {
        if (mNpcInfo is { Script: ObjPropDefine.ScriptSafeAreaNpc } row)
            role.AddSafeArea(mstrIdent, new Cricle2D(new Vector2(mDestPos.X, mDestPos.Z), row.SpringRange));
        RegisterPet();
    }

    public override void OnRemoveObjectBefore(bool bImmediatelyDelete)
    {
        if (mNpcInfo is { } row)
            CleanUp(row);
        base.OnRemoveObjectBefore(bImmediatelyDelete);
    }

    public override void OnRemoveObject()
    {
        base.OnRemoveObject();
        mNpcInfo = null;
    }

    /// <summary>While something pushes it, only further pushes are handled.</summary>
    public override void OnMoving()
    {
        if (mDynamicUnit is { } unit && (mDataObject?.GetMode() == PushMode || unit is not { moving: true, bExecuteRot: false }))
            base.OnMoving();
    }

    public override void InitYMoveControl()
    {
        base.InitYMoveControl();
        var unit = mDynamicUnit!;
        unit.canQinggong = false;
        unit.canSwim = unit.isPartner;
        if (job != 0)
            unit.InitYMoveControl(((RoleJob)job).ToString(), isRole: false);
    }

    public void NeedRandomAssemble() => RandomAssemble = bCustomNpc(this);

    /// <summary>Gives only this NPC another model than its row says.</summary>
    internal void SetResource(string model)
    {
        if (mNpcInfo != null && mNpcInfo.Resource != model)
            mNpcInfo = mNpcInfo.With(model);
        mstrModel = model;
    }

    protected override void DressAtRandom()
    {
        base.DressAtRandom();
        bool anyVip = mNpcInfo?.Resource.Contains("VIP") != false;
        bool anySex = mNpcInfo?.Resource.Contains("Sex") != false;
        _vipLevel = anyVip ? Random.Shared.Next(0, 6) : mNpcInfo!.VIP;
        sex = anySex ? Random.Shared.Next(1, 3) : mNpcInfo!.Sex;
    }

    internal static NpcTalkTpl? FindTalk(string id) =>
        TemplateManager.GetTemplateData<NpcTalkData>() is { } talks && talks.HasTemplate(id) ? talks.GetTemplate(id) : null;

    private void SetUpBody(DynamicUnit unit, NpcClientTpl row)
    {
        unit.dontComputeCollision = true;
        unit.collisionSize = row.CollideRadius;
        unit.isCollider = !Dead && (NpcType)row.NpcType is NpcType.Elite or NpcType.BOSS or NpcType.WorldBOSS or NpcType.MirrorNpc
            || row.Script is ObjPropDefine.ScriptWorshipNpc or ObjPropDefine.ScriptBuilderNpc;
        unit.moveListener = MoveState;
        unit.noNeedShadowNPC = row.Script is ObjPropDefine.ScriptDoorNpc or ObjPropDefine.ScriptSafeAreaNpc || row.ID == ShadowlessId;
        unit.noFbxNPC = row.Script == ObjPropDefine.ScriptWorshipNpc || IsContainTaskNpc(row.ID);
        if (row.Script == ObjPropDefine.ScriptEscortNpc)
            unit.dynamicUnitType = DynamicUnitType.Other;
    }

    /// <summary>Adds its button to the main window while the role is near. "5,Talk" means the button "Talk", only in scene 5.</summary>
    private void AddButton(NpcClientTpl row, string buttonName)
    {
        string currentScene = GameSceneManager.sceneID.ToString(CultureInfo.InvariantCulture);
        if (bAltarNpc(this) || bShowStreetNpc(this))
        {
            CheckPosManager.CheckNpcIsAdd(row.ID, Position, buttonName, currentScene, bAltarNpc(this), mstrIdent, row.CallBtnDis, false, 0);
            return;
        }

        string[] parts = buttonName.Split(',');
        bool namesScene = parts.Length > 1;
        string button = namesScene ? parts[1] : parts[0];
        string scene = namesScene ? Expression.Express(parts[0]).ToString("F0", CultureInfo.InvariantCulture) : currentScene;
        if (bWorshipNpc(this))
            CheckPosManager.CheckNpcIsAdd(
                mstrIdent, Position, button, scene, false, mstrIdent, namesScene ? StatueDistance : row.CallBtnDis, false, 0);
        else
            CheckPosManager.CheckNpcIsAdd(row.ID, Position, button, scene, false, mstrIdent, row.CallBtnDis, bKidnapperNpc(this), 0);
    }

    private void StartTalk(string id)
    {
        if (FindTalk(id) == null)
            return;
        if (CheckNpcTalkType(id))
        {
            AddToTalkControl(this);
            return;
        }
        cNpcTalk = new CNpcTalk(this);
        cNpcTalk.StartTalk(mstrIdent);
    }

    private void CleanUp(NpcClientTpl row)
    {
        if (row.Script is ObjPropDefine.ScriptBuildingNpc or ObjPropDefine.ScriptTrapNpc || bGuildDrinkNpc(this))
            EffectControl.DestroyObjectEffect(this);
        OnCollectOver(false);
        CheckPosManager.RemoveNpc(row.ID, mstrIdent);
        if (miMapGridID != 0)
            mDynamicUnit?.SetCustomCollision(false);
        if (row.Script == ObjPropDefine.ScriptSafeAreaNpc)
            ObjectManager.mRole?.RemoveSafeArea(mstrIdent);
        if (cNpcTalk != null)
            cNpcTalk.StopTalk(this);
        else
            DelFormTalkControl(this);
    }
}
