/*
 * Keeps an NPC's fields, unit and plate in step with the properties that the server sends.
 * RegistPropsChange runs the whole handler table, and OnPropChangeCallBack passes it the name of a
 * single changed property, both after the base class has had its turn. Handlers get no value but
 * read the current one, so the same code serves the first reading and later changes. Script,
 * master and role may become known in any order, so RegisterPet is called at several points and
 * tests all its conditions again. ChooseModel settles which model the NPC uses and can dress an
 * existing unit anew.
 */
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Partners;
using Orrin.Client.Movement;
using Orrin.Client.Resources;
using Orrin.Client.Units;

namespace Orrin.Client.Objects;

/// <summary>The properties of NPCs.</summary>
public partial class CNpcObject
{
    /// <summary>The number of lines that the server can request from an NPC.</summary>
    private const int SpecialLineCount = 3;

    /// <summary>
    /// One table serves all NPCs: the lambdas are static and receive the object as an argument, so
    /// nothing is captured per NPC. A property that needs a reaction gets an entry here. Handlers
    /// that touch the plate use a null check, since an NPC may have none.
    /// </summary>
    private static readonly PropertyHandlers<CNpcObject> s_handlers = new(
        (ObjPropDefine.PropScript, static (it, _) => it.OnPropScriptChange()),
        (ObjPropDefine.PropMaster, static (it, _) => it.OnPropMasterChange()),
        (ObjPropDefine.PropOwnSkills, static (it, _) => it.Read(ObjPropDefine.PropOwnSkills, ref it.mstrSkillName)),
        (ObjPropDefine.PropBornState, static (it, _) => it.OnPropBornStateChange()),
        (ObjPropDefine.PropMasterName, static (it, _) => it.mPlayerHeadPanel?.RefreshName(it.mstrIdent)),
        (ObjPropDefine.PropMapGridID, static (it, _) => it.OnPropMapGridIDChange()),
        (ObjPropDefine.PropConvoyPlayer, static (it, _) => it.mPlayerHeadPanel?.RefreshName(it.mstrIdent)),
        (ObjPropDefine.PropSpyDamageValue, static (it, _) => it.SpyDamageValueChangeCallBack()),
        (ObjPropDefine.PropIsFighting, static (it, _) => it.OnPropIsFightingChange()),
        (ObjPropDefine.PropWorshipValue, static (it, _) => it.Read(ObjPropDefine.PropWorshipValue, ref it.beWorshipNum)),
        (ObjPropDefine.PropWorshipType, static (it, _) => it.worshipType = (EmWorshipType)it.IntOf(ObjPropDefine.PropWorshipType, 0)),
        (ObjPropDefine.PropIsTalk, static (it, _) => it.OnPropIsTalkChange()),
        (ObjPropDefine.PropTruePrisoner, static (it, _) => it.OnPropTruePrisonerChange()),
        (ObjPropDefine.PropBuildingRes, static (it, _) => it.BattleBuildingResChangeCallBack()),
        (ObjPropDefine.WorkState, static (it, name) => it.OnWorkStateChanged(name)));

    /// <summary>The name of its behaviour, such as <see cref="ObjPropDefine.ScriptPetNpc"/>.</summary>
    public string mstrScript = "";

    /// <summary>The object id of its master.</summary>
    public string mstrMaster = "";
    /// <summary>
    /// The text of PropOwnSkills, stored as read.
    /// </summary>
    public string mstrSkillName = "";

    /// <summary>1 while it spawns.</summary>
    public int miBornState;

    /// <summary>The cells that it blocks, a row of <see cref="MapCollisionData"/>.</summary>
    public int miMapGridID;
    public int beWorshipNum;
    /// <summary>
    /// The initial value lasts until the handler first runs; that sets PropWorshipType, or 0 if the
    /// property is absent.
    /// </summary>
    public EmWorshipType worshipType = EmWorshipType.EM_WORSHIP_TYPE_ARENA;

    /// <summary>The number of its work animation.</summary>
    public int workState;

    protected override void RegistPropsChange()
    {
        base.RegistPropsChange();
        s_handlers.CallAll(this);
    }

    protected override void OnPropChangeCallBack(string propName)
    {
        base.OnPropChangeCallBack(propName);
        s_handlers.Call(this, propName);
    }

    protected override void OnPropNationChange(string propName)
    {
        base.OnPropNationChange(propName);
        // Tests the server's script, while the altar test below goes by the script of the table
        // row.
        if (mstrScript == ObjPropDefine.ScriptBattleNpc)
            BlockEnemies(CampManager.SceneAttackType.SCENE_ATTACK_NATION);
        if (mNpcInfo?.Script == ObjPropDefine.ScriptAltarNpcBoss)
            ChangeColorObj(serverID);
    }

    protected override void OnPropCampChange(string propName)
    {
        base.OnPropCampChange(propName);
        if (mstrScript == ObjPropDefine.ScriptBattleNpc)
            BlockEnemies(CampManager.SceneAttackType.SCENE_ATTACK_CAMP);
    }

    /// <summary>NPCs don't ride on carts.</summary>
    protected override void OnLinkNpc(string propName) { }

    /// <summary>
    /// Sets the model that the server names, or else the one of the tables. The names of partners' models come without their folder.
    /// </summary>
    internal void ChooseModel()
    {
        // True only if the row has the partner script and mstrMaster is already the role's id.
        if (bIsPetAndOfRole(this))
            ObjectManager.mRole!.Get<Companions>().SetMyPartner(this);
        // Read from the property and not from mstrScript, so the choice doesn't depend on whether
        // OnPropScriptChange has run.
        string script = TextOf(ObjPropDefine.PropScript);
        string model = TextOf(ObjPropDefine.PropResource);
        // The server's name wins, then the row's Resource, then a lookup by PropConfig. The folder
        // is added only to a name from the server: for a partner, "abc" becomes RoleModelPath +
        // "abc", but a name from the tables is used as it stands.
        if (model.Length == 0)
            model = mNpcInfo is { Resource.Length: > 0 } row ? row.Resource : NPCManager.GetObjectResouce(TextOf(ObjPropDefine.PropConfig));
        else if (script == ObjPropDefine.ScriptPetNpc)
            model = ResourceDefine.RoleModelPath + model;

        // Also replaces this NPC's row if its Resource differs, so that mNpcInfo.Resource and
        // mstrModel agree.
        SetResource(model);
        bool changes = script is ObjPropDefine.ScriptPetNpc or ObjPropDefine.ScriptTrapNpc
            or ObjPropDefine.ScriptBattleNpc or ObjPropDefine.ScriptPuppetNpc;
        // NPCs with these scripts can change their model while they exist. Without a unit there is
        // nothing to dress, and only the name is kept.
        if (changes && mDynamicUnit is { } unit)
            ModelLoader.AssembleBaseFBX(unit.ins, this, mDataObject);
    }

    private void OnPropScriptChange()
    {
        // Must come first, as the rest of the method decides by the new mstrScript.
        Read(ObjPropDefine.PropScript, ref mstrScript);
        bool isPet = mstrScript == ObjPropDefine.ScriptPetNpc;
        // InitYMoveControl copies isPartner into canSwim, so this flag also decides whether the
        // NPC can swim.
        if (mDynamicUnit is { } unit)
            unit.isPartner = isPet;
        if (isPet)
            RegisterPet();
        if (isPet || mstrScript == ObjPropDefine.ScriptConvoyNpc)
            ObjectManager.AddOrRemoveObjForAttack(this, false);
        RefreshPlate();
    }

    private void OnPropMasterChange()
    {
        var master = IdOf(ObjPropDefine.PropMaster);
        // A null id leaves the former master in place; this handler doesn't empty mstrMaster.
        if (!master.IsNull())
            mstrMaster = master.ToString();
        RegisterPet();
        // A trap stays hidden while mstrMaster is empty, so the arrival of the master is what can
        // reveal it. The call has to follow the assignment above.
        PlayTrapNpc();
    }

    /// <summary>Registers the player's own partner with the role.</summary>
    private void RegisterPet()
    {
        // Harmless to call early or repeatedly: it does nothing until the partner script, the
        // master and the role are all known.
        if (!bIsPetAndOfRole(this))
            return;
        ObjectManager.mRole!.Get<Companions>().mPartner = this;
        if (mDynamicUnit is { } unit)
            unit.isMainPartner = true;
    }

    private void OnPropMapGridIDChange()
    {
        // The current id is the fallback, so an absent property counts as no change and ends at
        // the next test.
        int id = IntOf(ObjPropDefine.PropMapGridID, miMapGridID);
        if (id == miMapGridID)
            return;
        miMapGridID = id;
        if (mDynamicUnit is not { } unit)
            return;
        // The order matters: the old cells are released while unit.grids still holds them, then
        // the grids are replaced, then the new cells are blocked. Going from row 3 to row 7,
        // replacing the grids first would lose the cells of row 3 and leave them blocked. An id
        // without a row gives null grids.
        unit.SetCustomCollision(false);
        unit.grids = MapCollisionManager.GetMapCollisionInfo(id)?.mapCollision is { } cells ? TemplateUtilTools.ParseInts(cells) : null;
        unit.SetCustomCollision(true);
    }

    private void OnPropIsTalkChange()
    {
        // Zero and negative numbers say nothing. Others wrap to the indices 0 to 2: 1 gives 1, 2
        // gives 2, 3 gives 0 and 4 gives 1. NPCs that talk in turns have no cNpcTalk and stay
        // silent here.
        if (IntOf(ObjPropDefine.PropIsTalk, 0) is > 0 and var line)
            cNpcTalk?.ShowTalk(line % SpecialLineCount);
    }
}
