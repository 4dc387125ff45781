/*
 * Creates game characters without a server or scene by filling in their fields and data object
 * directly. AddPlayer and AddNpc prepare what is particular to their kind, and Add does the rest:
 * identity, health, node, properties and finally the model. The order in Add matters, because
 * later properties replace earlier ones and the model is loaded from the finished data.
 */
using System.Numerics;
using Orrin.Framework.Objects;

namespace Orrin.Client.Units.Stages;

/// <summary>Players and NPCs with models, for stages and tests without a scene.</summary>
public static class SampleFolk
{
    private const long Health = 1000;

    /// <summary>
    /// Shared by players and NPCs and never reset, so idents, node names and unit numbers do not
    /// repeat.
    /// </summary>
    private static int s_count;

    /// <param name="model">The digits of career and sex.</param>
    public static CPlayerObject AddPlayer(string name, string model, Vector3 position, params (string Name, object Value)[] properties)
    {
        // Turns digits into numbers: "31" gives job 3 and sex 1.
        var player = new CPlayerObject { job = model[0] - '0', sex = model[1] - '0', miType = CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER };
        return Add(player, name, position, [(ObjPropDefine.PropResource, model), .. properties]);
    }

    /// <param name="model">Below "Prefabs/Npc/".</param>
    public static CNpcObject AddNpc(
        string name, string model, CNpcObject.NpcType type, string script, Vector3 position,
        params (string Name, object Value)[] properties)
    {
        var row = new NpcClientTpl { ID = model, Script = script, NpcType = (int)type, Resource = "Prefabs/Npc/" + model };
        return Add(new CNpcObject { mNpcInfo = row, miType = CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC }, name, position, properties);
    }

    /// <summary>
    /// The value's type picks the setter, and for text the end of the property's name does. Other
    /// types, such as long or double, fail in the cast to string.
    /// </summary>
    public static void Set(CGameObject target, string name, object value)
    {
        var data = target.mDataObject!;
        _ = value switch
        {
            int number => data.SetPropInt(name, number),
            float number => data.SetPropFloat(name, number),
            _ when name.EndsWith("Name") => data.SetPropWideStr(name, (string)value),
            _ => data.SetPropString(name, (string)value),
        };
    }

    private static T Add<T>(T target, string name, Vector3 position, (string Name, object Value)[] properties) where T : CGameObject
    {
        var root = new Node("Unit_" + ++s_count) { Position = position, EulerAngles = new(0, 180, 0) };
        (target.mstrIdent, target.Name, target.mDataObject, target.mHp, target.mMaxHP) =
            ($"sample-{s_count}", name, new GameSceneObject(), Health, Health);
        (target.mVisualTrans, target.mDynamicUnit) = (root, new DynamicUnit(s_count) { ins = root });
        Set(target, ObjPropDefine.PropType, (int)target.miType);
        Set(target, ObjPropDefine.PropName, name);
        // Defaults come before the caller's properties so that these can replace them.
        Set(target, ObjPropDefine.PropLevel, 40);
        foreach (var (property, value) in properties)
            Set(target, property, value);
        // Reads the level back, so that the field agrees with whichever value was set last.
        target.mDataObject.QueryPropInt(ObjPropDefine.PropLevel, out target.mLevel);
        ModelLoader.LoadModel(root, target, target.mDataObject);
        return target;
    }
}
