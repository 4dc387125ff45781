using System.Numerics;
using Orrin.Client.Login;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Objects.Stages;

/// <summary>Tells of objects as a server would, for stages and tests. The game must have entered a scene.</summary>
public static partial class SampleServer
{
    private const uint IdentityGroup = 2;

    private static uint s_serial;

    private static GameCore Core => (GameCore)Instance.Get<Game>()!.GetCore();

    /// <summary>An identity that nobody has yet.</summary>
    public static ObjectID NewId() => WithText(new(IdentityGroup, ++s_serial));

    /// <param name="model">Job and sex, as "12".</param>
    public static CPlayerObject AddPlayer(string model, Vector3 place, params (string Name, object Value)[] properties) =>
        (CPlayerObject)Add(NewId(), CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER, place,
            [(ObjPropDefine.PropResource, model), .. properties])!;

    public static CNpcObject AddNpc(string script, string config, Vector3 place, params (string Name, object Value)[] properties) =>
        (CNpcObject)Add(
            NewId(), CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC, place,
            [(ObjPropDefine.PropScript, script), (ObjPropDefine.PropConfig, config), .. properties])!;

    /// <summary>Null when the game makes nothing of it.</summary>
    public static CGameObject? Add(
        ObjectID id, CGameObject.OBJECT_TYPES_ENUM type, Vector3 place, params (string Name, object Value)[] properties)
    {
        var (x, y, z) = (place.X, place.Y, place.Z);
        var data = Core.OnAddObject(id, new() { x = x, y = y, z = z }, new() { x = x, y = y, z = z }, 0, new LoadArchive())!;
        data.SetPropInt(ObjPropDefine.PropType, (int)type);
        foreach (var (name, value) in properties)
            Set(data, name, value);
        ObjectManager.CallAddObject(id.ToString());
        return ObjectManager.FindObject(id.ToString());
    }

    /// <summary>Changes a property. As with a real server, only one that the object came with makes anything happen.</summary>
    public static void Set(CGameObject one, string name, object value) => Set(one.mDataObject!, name, value);

    public static void Walk(CGameObject one, Vector3 target, float speed)
    {
        Core.OnMoving(IdOf(one), new() { x = target.X, y = target.Y, z = target.Z, MoveSpeed = speed });
        one.OnMoving();
    }

    public static void Put(CGameObject one, Vector3 place, float facing = 0)
    {
        Core.OnLocation(IdOf(one), new() { x = place.X, y = place.Y, z = place.Z, orient = facing });
        one.OnLocation();
    }

    public static void Remove(CGameObject one)
    {
        ObjectManager.OnRemoveObjectBefore(one.mstrIdent);
        Core.OnRemoveObject(IdOf(one));
        ObjectManager.OnRemoveObject(one.mstrIdent);
    }

    public static ObjectID IdOf(CGameObject one) => WithText(ObjectID.FromString(one.mstrIdent));

    /// <summary>Only an identity that was set knows its text.</summary>
    private static ObjectID WithText(ObjectID id)
    {
        id.Set(id.M_nIdent, id.M_nSerial);
        return id;
    }

    private static void Set(IGameObject data, string name, object value)
    {
        switch (value)
        {
            case int number: data.SetPropInt(name, number); break;
            case long number: data.SetPropInt64(name, number); break;
            case float number: data.SetPropFloat(name, number); break;
            case ObjectID id: data.SetPropObject(name, id); break;
            case string text when name.EndsWith("Name"): data.SetPropWideStr(name, text); break;
            default: data.SetPropString(name, (string)value); break;
        }
    }
}
