using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Framework.Objects;

namespace Orrin.Client.Objects;

/// <summary>
/// An object of the scene: a player, an NPC or a thing. It has the data of the server's object and the body that shows it. This file has
/// its identity. The other files have its life, movements, properties, model, and everything that is attached to the model.
/// </summary>
public partial class CGameObject : IGameObjectDataListener
{
    /// <summary>Kinds of NPCs from this number on can't be attacked.</summary>
    public const int NPC_FUNC = 200;

    /// <summary>Not used. The NPCs of this kind are treasure boxes.</summary>
    public const int NPC_DOORNPC = 201;

    /// <summary>Not used.</summary>
    public const int NPC_SKILLNPC = 202;

    private const int EnchantingSlots = 8;
    private const int LevelsPerSoulClass = 9;

    public enum OBJECT_TYPES_ENUM
    {
        TYPE_SCENE = 1,
        TYPE_PLAYER = 2,
        TYPE_NPC = 4,
        TYPE_ITEM = 8,
        TYPE_HELPER = 16,
        TYPE_WEAKBOX = 32,
    }

    /// <summary>What a player does on an escort cart.</summary>
    public enum EscortWork
    {
        ESCORT_WORK_MAIN = 1,
        ESCORT_WORK_HELPER = 2,
    }

    public delegate void OnPropChange(string propName);

    /// <summary>The id as a text, by which the object is found.</summary>
    public string mstrIdent = "";

    /// <summary>The template of the node that contains the model.</summary>
    public string mstrRes = "";

    /// <summary>The server's object; null before the object has been set up, and after its body has been removed.</summary>
    public IGameSceneObject? mDataObject;

    public OBJECT_TYPES_ENUM miType;

    /// <summary>The number of the body in the scene.</summary>
    public int miCreateID = -1;

    /// <summary>The body in the scene; null if it has none.</summary>
    public DynamicUnit? mDynamicUnit;

    /// <summary>The node of the body; null if there is none.</summary>
    public Node? mVisualTrans;

    /// <summary>The direction in which the server last placed or turned it, in radians. Walking doesn't change it.</summary>
    public float orient;

    /// <summary>The last destination or position that it was given. The player's input doesn't change it.</summary>
    public Vector3 mDestPos;

    // Set by fights.
    public bool bHitRecover;
    public bool bFloat;
    public Vector3 atkRepelDis;
    public Vector3 telporationPos;

    private bool _joyControl = true;
    private bool _randomAssemble;

    public Vector3 Position => mVisualTrans.OrNull()?.Position ?? mDynamicUnit?.position ?? mDestPos;

    public Quaternion Rotation =>
        mVisualTrans.OrNull()?.Rotation ?? mDynamicUnit?.rotation ?? Quaternion.CreateFromYawPitchRoll(orient, 0, 0);

    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    public bool Dead => mDead == 1;

    public bool CanMove => mCantMove == 0 && !bHitRecover;

    public bool CanAttack => mCantAttack == 0;

    /// <summary>Whether the server lets it be attacked. The name says the opposite.</summary>
    public bool CantBeAttack => mCantBeAttack < 1;

    public bool CanUseSkill
    {
        get
        {
            if (mCantUseSkill == 1)
                Read(ObjPropDefine.PropCantUseSkill, ref mCantUseSkill);
            return mCantUseSkill == 0 && !bHitRecover;
        }
    }

    /// <summary>Whether it is leaping or sprinting.</summary>
    public bool bJumpFly => IntOf(ObjPropDefine.PropJumpSec, 0) > 0;

    public bool IsReachDest => mDynamicUnit != null;

    /// <summary>
    /// False while a leap, the guide or boarding a cart keeps the player from moving it. <see cref="CRoleObject.RoleJoyControl"/> also
    /// considers skills, hits and cutscenes.
    /// </summary>
    public bool JoyControl
    {
        get => _joyControl;
        set
        {
            _joyControl = value;
            if (value)
                return;
            if (this is CRoleObject role)
                role.BreakAutoMove();
            else
                StopMove();
        }
    }

    /// <summary>Whether it is dressed at random like a player.</summary>
    public virtual bool RandomAssemble
    {
        get => _randomAssemble;
        set
        {
            if (value != _randomAssemble)
                DressAtRandom();
            _randomAssemble = value;
        }
    }

    /// <summary>Limited to the highest level in the client's tables.</summary>
    public int vipLevel => GetClientVip(_vipLevel);

    /// <summary>Limits a VIP level to the highest one in the client's tables; 0 if there are none.</summary>
    public static int GetClientVip(int vip) =>
        TemplateManager.GetTemplateData<VipRuleData>()?.GetAll() is [.., var highest] ? Math.Min(vip, highest.ID) : 0;

    /// <summary>The layer on which the model of an object is drawn.</summary>
    public static int GetLayer(CGameObject? obj) => obj switch
    {
        CRoleObject => GameLayer.Layer_Player,
        CPlayerObject => GameLayer.Layer_NPC,
        _ when CNpcObject.bObjIsPet(obj) || CNpcObject.bWorkNpc(obj) => GameLayer.Layer_NPC,
        _ when CNpcObject.bWorshipNpc(obj) => GameLayer.Layer_Worship,
        _ => GameLayer.Layer_Monster,
    };

    /// <summary>The sum of the soul levels in the equipment of the player's role. Not used.</summary>
    public int GetEquipMagicLevel()
    {
        var table = TemplateManager.GetTemplateData<EnchantingData>();
        int level = 0;
        for (int slot = 1; slot <= EnchantingSlots; slot++)
        {
            string id = RoleEquipmentInfo.GetEnchantingIdByIndex(slot);
            if (table != null && table.HasTemplate(id) && table.GetTemplate(id) is { } row)
                level += (row.iSoulClass - 1) * LevelsPerSoulClass + row.iLevel;
        }
        return level;
    }

    public void SetActive(bool flag)
    {
        if (mVisualTrans != null)
            mVisualTrans.Active = flag;
    }

    public void SetAttackMove(bool move)
    {
        if (frameEvt.OrNull() is { } events)
            events.bAttackMove = move;
    }

    /// <summary>Plays a skill that the server has announced.</summary>
    public virtual void PlaySkill(string strSkillName, CGameObject? target, Vector3 pos)
    {
        if (mDynamicUnit == null || Dead)
            return;
        if (mDynamicUnit.moving)
            mDynamicUnit.Stop();
        _bPlaySkill = true;
        SkillControl.PlaySkill(strSkillName, this, target, pos);
    }

    public virtual void StopAudio()
    {
        if (mVisualTrans != null)
            SoundControl.RemoveAudio(mVisualTrans);
    }

    /// <summary>For the log.</summary>
    public override string ToString() => $"{Name} ({mstrIdent})";

    protected virtual void DressAtRandom() =>
        (job, sex, _vipLevel) = (Random.Shared.Next(1, 4), Random.Shared.Next(1, 3), Random.Shared.Next(1, 6));
}
