/*
 * Builds a role from fixed values that it puts into the game core, and takes it down again. Enter
 * starts with Leave, so the role of an earlier call is gone before the session and the containers
 * are cleared. Both methods work on ObjectManager.mRole, which Enter sets before the role's own
 * callbacks run.
 */
using Orrin.Client.Combat;
using Orrin.Client.Login;
using Orrin.Client.Quests;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Role.Stages;

/// <summary>A role for stages and tests, made without a server.</summary>
public static class SampleRole
{
    /// <param name="functions">The functions that are unlocked: a bit for each <see cref="FuncType"/>.</param>
    public static CRoleObject Enter(long functions = -1)
    {
        Leave();
        Session.End();
        ObjectID id = default;
        id.Set(1, 7);
        var core = (GameCore)Instance.Get<Game>()!.GetCore();
        core.ResetGame(); // removes what another stage has put into the containers
        core.OnEntryScene(id, 0, null);
        IGameSceneObject data = core.OnAddObject(id, new OuterPost(), new OuterDest(), 0, new LoadArchive())!;
        data.SetPropString(ObjPropDefine.PropResource, "32");
        data.SetPropWideStr(ObjPropDefine.PropName, "Wei Lan");
        data.SetPropInt(ObjPropDefine.PropNation, 1);
        data.SetPropInt(ObjPropDefine.PropLevel, 46);
        // Each bit unlocks one function: the default of -1 sets all 64, while 5 sets only bits 0
        // and 2.
        data.SetPropInt64(ObjPropDefine.PropFunctionState, functions);
        CRoleObject role = new() { mDataObject = data, mstrIdent = id.ToString(), job = 3, sex = 2 };
        data.SetDataListener(role);
        ObjectManager.mRole = role;
        // The properties were set before the role was listening, so the loop below reports each of
        // them to it as a change.
        role.on_add_object();
        foreach (var (property, value) in data.GetGameProps())
            role.OnPropValueChanged(data, property, value);
        var learned = Instance.Get<SkillDataView>()!.skillInfoDic;
        learned.Clear();
        foreach (var skill in role.currentData?.skills ?? [])
            learned[skill.oldSkillID] = new() { skillID = skill.oldSkillID, level = 1, skillTpl = skill };
        return role;
    }

    /// <summary>
    /// Without a role this does nothing, so it can be called twice. The field is cleared last and
    /// still holds the role during both removal calls.
    /// </summary>
    public static void Leave()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        role.OnRemoveObjectBefore(true);
        role.OnRemoveObject();
        ObjectManager.CanBeAttackObjects.Remove(role);
        ObjectManager.mRole = null;
    }
}
