using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.MainView;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Animation;

namespace Orrin.Client.Objects;

/// <summary>The looks of special NPCs, such as objects to gather, prisoners, spies and flags.</summary>
public partial class CNpcObject
{
    private const string CollectEffect = "EModel_TaskItem";
    private const float GatheredHiddenSeconds = 2;
    private const int FishingWorkState = 6;
    private const string RodEffect = "EPublic_Fishing";
    private const string RodHand = "Bip001 R Hand";
    private const string FlagAreaNode = "EModel_Flagarea";

    /// <summary>The nodes of a flag: neutral, of the player's nation, of the other nation.</summary>
    private static readonly string[] s_flags = ["Zhanqi_bai", "Zhanqi_hong", "Zhanqi_lan"];

    private Node? _collectGameObject;
    private bool _isloading;
    private Node? _convoyPrisoner;
    private AssembleRoleForCustom? _convoyPrisonerAssem;

    /// <summary>Marks it if a quest wants it gathered.</summary>
    public void SetCollectEff()
    {
        if (mNpcInfo is not { } row || ObjectManager.mRole?.Get<QuestLog>().collectItem.Contains(row.ID) != true || _isloading)
            return;
        if (_collectGameObject != null)
        {
            _collectGameObject.Active = true;
            return;
        }
        _isloading = true;
        EffectControl.LoadEffectAsset(CollectEffect, args =>
        {
            // It may have been gathered, hidden or removed meanwhile.
            var mark = args[0] as Node;
            if (!_isloading || mark == null)
            {
                EffectControl.DestroyEffect(mark);
                return;
            }
            (_isloading, _collectGameObject, mark.Position) = (false, mark, Position);
        }, ignore: true);
    }

    /// <summary>Removes the mark of a quest that wanted it gathered.</summary>
    /// <param name="hideModel">Whether to hide the model for a moment.</param>
    public void OnCollectOver(bool hideModel)
    {
        _isloading = false;
        if (IsHiddenByStory)
            OnDestroyFBX();
        if (_collectGameObject == null)
            return;
        EffectControl.DestroyEffect(_collectGameObject);
        _collectGameObject = null;
        if (!hideModel || mFBX == null)
            return;
        mFBX.Active = false;
        TimerManager.AddDelayTimer("OnCollectOverHideModel" + mstrIdent, GatheredHiddenSeconds, _ => mFBX.OrNull()?.SetActiveSelf(true));
    }

    /// <summary>Plays an effect on its model. An empty id removes all effects.</summary>
    public void AttachBattleEff(string effId)
    {
        if (mFBX == null)
            return;
        if (effId.Length == 0)
            EffectControl.DestroyObjectEffect(this);
        else
            EffectControl.PlayAttachPointEffect(effId, mFBX, AttachmentPoint.Slot.None, null, this);
    }

    /// <summary>Registers the flag with the role, and shows its colour.</summary>
    public void AddMultiNpcObjs()
    {
        if (mFBX == null || ObjectManager.mRole is not { } role)
            return;
        role.Get<Camps>().multiObjNpcDic[serverID] = this;
        ChangeColorObj(serverID);
    }

    /// <summary>Colours a flag by the nation of this object, which is usually the flag itself.</summary>
    /// <param name="serverID">The server to which the flag belongs.</param>
    public void ChangeColorObj(int serverID)
    {
        if (ObjectManager.mRole?.Get<Camps>().multiObjNpcDic.GetValueOrDefault(serverID) is not { } flag
            || flag.mFBX.OrNull() is not { } model)
            return;
        var flagNodes = s_flags.Select(name => model.FindChild(name)).ToArray();
        if (flagNodes.Contains(null))
            return;
        for (int colour = 0; colour < flagNodes.Length; colour++)
            flagNodes[colour]!.Active = colour == GetColor();
    }

    /// <summary>Shows the level of the guild's feast.</summary>
    /// <param name="uid">The object id of the host.</param>
    public void SetDrinkNpcState(string uid, int curLevel)
    {
        if (ObjectManager.mRole is not { } role || TemplateManager.GetTemplateData<GuildDineLevelData>() is not { } levels
            || levels.GetTpl(curLevel) is not { } row || role.Get<GuildLife>().curDrinkPlayerCount < curLevel)
            return;
        mPlayerHeadPanel?.SetGuildDrinkBuff(uid, row.DineAddProp, 1);
        if (curLevel != role.Get<GuildLife>().curDrinkPlayerCount || ObjectManager.FindObject(uid) is not { } host)
            return;
        string key = levels.GetAll().LastOrDefault(level => level.NeedNumber == curLevel)?.ID switch
        {
            2 => "GuildDineEffect1",
            3 => "GuildDineEffect2",
            _ => "",
        };
        if (key.Length > 0)
            EffectControl.PlayEffect(GameConfigManager.GetStrVal(key), host, -1, 1, 0, null);
    }

    private int GetColor() => Nation is not (1 or 2) ? 0 : Nation == ObjectManager.mRole?.Nation ? 1 : 2;

    /// <summary>
    /// Shows the prisoner on a cart: with the value 1 a figure of the given career and sex, with 0 the one in the cart's own model.
    /// </summary>
    private void OnPropTruePrisonerChange()
    {
        int kind = IntOf(ObjPropDefine.PropTruePrisoner, 0);
        if (kind != 1)
            ReleasePrisoner();
        if (mFBX == null || _convoyPrisonerAssem != null)
            return;
        mFBX.Find("DefaultPrisoner").OrNull()?.SetActiveSelf(kind == 0);
        mFBX.FindRecursively("M5000136")?.SetActiveSelf(kind != 1);
        if (kind != 1)
            return;

        int prisonerCareer = IntOf(ObjPropDefine.PropPrisJob, 0), prisonerSex = IntOf(ObjPropDefine.PropPrisSex, 0);
        if (TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(prisonerCareer, prisonerSex) is not { } model)
            return;
        _convoyPrisonerAssem = new AssembleRoleForCustom
        {
            strModel = model.Id,
            path = ResourceDefine.ObjectPath,
            sex = prisonerSex,
            isUnarmed = true,
            callFunc = PlacePrisoner,
        };
        ModelLoader.LoadModelForCustom(_convoyPrisonerAssem, bCacheObject: false);
    }

    private void PlacePrisoner(AssembleRoleForCustom made)
    {
        if (made != _convoyPrisonerAssem || made.fbxObj.OrNull() is not { } prisoner
            || mFBX.OrNull()?.FindRecursively("PrisonerPoint") is not { } seat)
        {
            CacheObjects.DestoryObject(made.fbxObj);
            return;
        }
        _convoyPrisoner = prisoner;
        prisoner.AttachTo(seat);
        prisoner.SetLayerRecursively(GameLayer.Layer_Monster);
        var animation = prisoner.GetOrAddComponent<AnimatorProxy>();
        animation.RegisterAnimatorCall(() => animation.PlayAnim(ActionName.Kneel, ParameterKind.Trigger, null));
    }

    private void ReleasePrisoner()
    {
        CacheObjects.DestoryObject(_convoyPrisoner);
        (_convoyPrisoner, _convoyPrisonerAssem) = (null, null);
    }

    private void RemoveRod() => EffectControl.RemoveEffectGo(this, RodEffect, destroy: true);

    private void OnWorkStateChanged(string propName)
    {
        if (!bWorkNpc(this))
            return;
        Read(ObjPropDefine.WorkState, ref workState);
        RemoveRod();
        if (workState == FishingWorkState && mFBX.OrNull()?.FindRecursively(RodHand) is { } hand)
            EffectControl.PlayEffect(RodEffect, hand, rod => EffectControl.AddEffectGo(this, RodEffect, rod));
        var work = workState switch
        {
            1 or 2 => IdleType.Offact2,
            3 => IdleType.Offact3,
            4 => IdleType.Offact4,
            5 => IdleType.Offact7,
            FishingWorkState => IdleType.Offact6,
            7 => IdleType.Offact5,
            _ => IdleType.NormalIdle,
        };
        AnimatorStateChange((int)work, (int)RunType.NormalRun);
    }

    /// <summary>The model of a spy depends on its damage.</summary>
    private void SpyDamageValueChangeCallBack()
    {
        if (mNpcInfo is not { Script: ObjPropDefine.ScriptSpyNpc } row
            || TemplateManager.GetTemplateData<SpyNpcModelData>() is not { } models)
            return;
        string model = models.GetSpyModelPath(row.ID, IntOf(ObjPropDefine.PropSpyDamageValue, 0));
        if (model == mstrModel)
            return;
        mstrModel = model;
        if (!mbCanActive)
            return;
        DeleteObjModel();
        RebuildModel();
    }

    private void BattleBuildingResChangeCallBack()
    {
        if (mNpcInfo?.Script == ObjPropDefine.ScriptBuildingNpc)
            AttachBattleEff(TextOf(ObjPropDefine.PropBuildingRes));
    }

    /// <summary>Shows the area around the flag of the player's guild. At other flags, may ask whether to attack them.</summary>
    private void ShowFlag()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        mFBX.OrNull()?.FindRecursively(FlagAreaNode)?.SetActiveSelf(mstrGuildName == role.mstrGuildName);
        if (mstrGuildName == role.mstrGuildName || role.Get<GuildFlags>().IsAttackGuildFlag != 0
            || PlayerMainPanel.Get<GuildWarTips>() is not { flagAttackTip: false } tips)
            return;
        tips.flagAttackTip = true;
        int scene = GameSceneManager.sceneID;
        SystemPrompt.ShowPlayerQuestion("flags", TextManager.GetUIString("NightCity_FlagAttack")!, static () => GuildFlags.SetAttackMode(1),
            isNeeded: () => GameSceneManager.sceneID == scene);
    }
}
