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
/// Everybody and everything that no player steers: monsters, townsfolk, pets, carts, flags, traps. This file holds how it comes and goes;
/// the others, what kinds there are, what the server tells of them, and what they show.
/// </summary>
public partial class CNpcObject : CGameObject
{
    /// <summary>The nation of those who belong to none.</summary>
    public const int NPC_HASNOT_NATION = 99;

    /// <summary>It stands in a shadow already.</summary>
    private const string ShadowlessId = "npc1402020";

    /// <summary>How near a statue one must come for its button.</summary>
    private const int StatueDistance = 8;

    /// <summary>Its row in the tables; null when there is none, and after its removal with all others.</summary>
    public NpcClientTpl? mNpcInfo;

    /// <summary>Blows throw it this fast.</summary>
    public float mBeReachSpeed;

    /// <summary>What it says by itself; null for who takes turns with others.</summary>
    public CNpcTalk? cNpcTalk;

    /// <summary>Takes its place among those who talk by turns.</summary>
    public static void AddToTalkControl(CNpcObject npc) => Instance.Get<CNpcTalkControl>().OrNull()?.AddNpcToDic(npc);

    public static void DelFormTalkControl(CNpcObject npc) => Instance.Get<CNpcTalkControl>().OrNull()?.DelNpcFromDic(npc);

    /// <summary>It talks by turns with others.</summary>
    public static bool CheckNpcTalkType(string id) => FindTalk(id)?.NpcType == (int)CNpcTalk.NpcTye.Control;

    public override void on_add_object()
    {
        base.on_add_object();
        if (mNpcInfo is not { } row)
            return;
        if (mDynamicUnit is { } unit)
            ShapeBody(unit, row);
        NeedRandomAssemble();
        if (ObjectManager.mRole is { } role)
            MeetRole(role);
        if (TaskAcceptData.ButtonOf(row) is { Length: > 0 } button)
            OfferButton(row, button);
        StartTalk(row.ID);
    }

    internal override void MeetRole(CRoleObject role)
    {
        if (mNpcInfo is { Script: ObjPropDefine.ScriptSafeAreaNpc } row)
            role.AddSafeArea(mstrIdent, new Cricle2D(new Vector2(mDestPos.X, mDestPos.Z), row.SpringRange));
        JoinMaster();
    }

    public override void OnRemoveObjectBefore(bool bImmediatelyDelete)
    {
        if (mNpcInfo is { } row)
            TakeLeave(row);
        base.OnRemoveObjectBefore(bImmediatelyDelete);
    }

    public override void OnRemoveObject()
    {
        base.OnRemoveObject();
        mNpcInfo = null;
    }

    /// <summary>While something else moves it, only a push of the server gets through.</summary>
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

    /// <summary>Those who stand for any player are dressed by chance.</summary>
    public void NeedRandomAssemble() => RandomAssemble = bCustomNpc(this);

    /// <summary>Gives this one NPC another model than its row says.</summary>
    internal void SetResource(string model)
    {
        if (mNpcInfo != null && mNpcInfo.Resource != model)
            mNpcInfo = mNpcInfo.With(model);
        mstrModel = model;
    }

    protected override void DressByChance()
    {
        base.DressByChance();
        bool anyVip = mNpcInfo?.Resource.Contains("VIP") != false;
        bool anySex = mNpcInfo?.Resource.Contains("Sex") != false;
        _vipLevel = anyVip ? Random.Shared.Next(0, 6) : mNpcInfo!.VIP;
        sex = anySex ? Random.Shared.Next(1, 3) : mNpcInfo!.Sex;
    }

    internal static NpcTalkTpl? FindTalk(string id) =>
        TemplateManager.GetTemplateData<NpcTalkData>() is { } talks && talks.HasTemplate(id) ? talks.GetTemplate(id) : null;

    private void ShapeBody(DynamicUnit unit, NpcClientTpl row)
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

    /// <summary>Lets the main window offer its button to whoever comes near. "5,Talk" offers it in scene 5 alone.</summary>
    private void OfferButton(NpcClientTpl row, string offered)
    {
        string here = GameSceneManager.sceneID.ToString(CultureInfo.InvariantCulture);
        if (bAltarNpc(this) || bShowStreetNpc(this))
        {
            CheckPosManager.CheckNpcIsAdd(row.ID, Position, offered, here, bAltarNpc(this), mstrIdent, row.CallBtnDis, false, 0);
            return;
        }

        string[] parts = offered.Split(',');
        bool namesScene = parts.Length > 1;
        string button = namesScene ? parts[1] : parts[0];
        string scene = namesScene ? Expression.Express(parts[0]).ToString("F0", CultureInfo.InvariantCulture) : here;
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

    private void TakeLeave(NpcClientTpl row)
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
