using System.Numerics;
using Orrin.Framework.Objects;

namespace Orrin.Client.Units.Stages;

/// <summary>
/// Players and creatures for stages and tests, as if a server had told of them. They have a body and a plate, but no scene.
/// </summary>
public static class SampleFolk
{
    private const long Health = 1000;

    private static int s_count;

    /// <param name="model">Its digits are job and sex.</param>
    public static CPlayerObject AddPlayer(string name, string model, Vector3 place, params (string Name, object Value)[] properties)
    {
        var player = new CPlayerObject { job = model[0] - '0', sex = model[1] - '0', miType = CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER };
        return Add(player, name, place, [(ObjPropDefine.PropResource, model), .. properties]);
    }

    /// <param name="model">Below "Prefabs/Npc/".</param>
    public static CNpcObject AddNpc(
        string name, string model, CNpcObject.NpcType type, string script, Vector3 place, params (string Name, object Value)[] properties)
    {
        var row = new NpcClientTpl { ID = model, Script = script, NpcType = (int)type, Resource = "Prefabs/Npc/" + model };
        return Add(new CNpcObject { mNpcInfo = row, miType = CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC }, name, place, properties);
    }

    /// <summary>Changes what the server has said of somebody. Nobody is told.</summary>
    public static void Set(CGameObject one, string name, object value)
    {
        var data = one.mDataObject!;
        _ = value switch
        {
            int number => data.SetPropInt(name, number),
            float number => data.SetPropFloat(name, number),
            _ when name.EndsWith("Name") => data.SetPropWideStr(name, (string)value),
            _ => data.SetPropString(name, (string)value),
        };
    }

    private static T Add<T>(T one, string name, Vector3 place, (string Name, object Value)[] properties) where T : CGameObject
    {
        var root = new Node("Unit_" + ++s_count) { Position = place, EulerAngles = new(0, 180, 0) };
        (one.mstrIdent, one.Name, one.mDataObject, one.mHp, one.mMaxHP) =
            ($"sample-{s_count}", name, new GameSceneObject(), Health, Health);
        (one.mVisualTrans, one.mDynamicUnit) = (root, new DynamicUnit(s_count) { ins = root });
        Set(one, ObjPropDefine.PropType, (int)one.miType);
        Set(one, ObjPropDefine.PropName, name);
        Set(one, ObjPropDefine.PropLevel, 40);
        foreach (var (property, value) in properties)
            Set(one, property, value);
        one.mDataObject.QueryPropInt(ObjPropDefine.PropLevel, out one.mLevel);
        ModelLoader.LoadModel(root, one, one.mDataObject);
        return one;
    }
}
