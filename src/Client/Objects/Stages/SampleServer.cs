/*
 * Plays the server's part by writing straight into the game core and then telling the client about
 * it. Adding fills the core's data object first and announces it through ObjectManager afterwards,
 * while moving and placing update the core before the object's own handler runs. Removal puts the
 * core's deletion between two ObjectManager calls. Objects are matched between core and client by
 * the text of their id, so each id made here goes through WithText.
 */
using System.Numerics;
using Orrin.Client.Login;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Objects.Stages;

/// <summary>Adds, changes and removes objects as a server would, for stages and tests. The game must have entered a scene.</summary>
public static partial class SampleServer
{
    private const uint IdHighPart = 2;

    /// <summary>
    /// Raised before use, so the first id has serial 1. It isn't reset between stages, which keeps
    /// ids from repeating within a run.
    /// </summary>
    private static uint s_serial;

    private static GameCore Core => (GameCore)Instance.Get<Game>()!.GetCore();

    public static ObjectID NewId() => WithText(new(IdHighPart, ++s_serial));

    /// <param name="model">Career and sex, as "12".</param>
    public static CPlayerObject AddPlayer(string model, Vector3 position, params (string Name, object Value)[] properties) =>
        (CPlayerObject)Add(NewId(), CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER, position,
            [(ObjPropDefine.PropResource, model), .. properties])!;

    /// <summary>
    /// The caller's properties come after script and config and are set in that order, so one with
    /// the same name overwrites them.
    /// </summary>
    public static CNpcObject AddNpc(string script, string config, Vector3 position, params (string Name, object Value)[] properties) =>
        (CNpcObject)Add(
            NewId(), CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC, position,
            [(ObjPropDefine.PropScript, script), (ObjPropDefine.PropConfig, config), .. properties])!;

    /// <summary>Returns null if the game doesn't create an object for it.</summary>
    public static CGameObject? Add(
        ObjectID id, CGameObject.OBJECT_TYPES_ENUM type, Vector3 position, params (string Name, object Value)[] properties)
    {
        var (x, y, z) = (position.X, position.Y, position.Z);
        // The same position is passed for both placement arguments.
        var data = Core.OnAddObject(id, new() { x = x, y = y, z = z }, new() { x = x, y = y, z = z }, 0, new LoadArchive())!;
        data.SetPropInt(ObjPropDefine.PropType, (int)type);
        foreach (var (name, value) in properties)
            Set(data, name, value);
        // Announced only now, when the type and properties are in the data, so that code reacting
        // to the new object can read them.
        ObjectManager.CallAddObject(id.ToString());
        return ObjectManager.FindObject(id.ToString());
    }

    /// <summary>Changes a property. As with a real server, the object only reacts if it already has the property.</summary>
    public static void Set(CGameObject obj, string name, object value) => Set(obj.mDataObject!, name, value);

    public static void Move(CGameObject obj, Vector3 target, float speed)
    {
        Core.OnMoving(IdOf(obj), new() { x = target.X, y = target.Y, z = target.Z, MoveSpeed = speed });
        obj.OnMoving();
    }

    public static void SetPosition(CGameObject obj, Vector3 position, float heading = 0)
    {
        Core.OnLocation(IdOf(obj), new() { x = position.X, y = position.Y, z = position.Z, orient = heading });
        obj.OnLocation();
    }

    public static void Remove(CGameObject obj)
    {
        // The first call needs the data still in the core, and the last one comes after it has
        // gone. Keep the three in this order.
        ObjectManager.OnRemoveObjectBefore(obj.mstrIdent);
        Core.OnRemoveObject(IdOf(obj));
        ObjectManager.OnRemoveObject(obj.mstrIdent);
    }

    public static ObjectID IdOf(CGameObject obj) => WithText(ObjectID.FromString(obj.mstrIdent));

    /// <summary>An id only has a text after <c>Set</c>.</summary>
    private static ObjectID WithText(ObjectID id)
    {
        // Setting the id to its own two numbers changes no value, but produces the text that
        // ToString and the lookups in Add rely on.
        id.Set(id.M_nIdent, id.M_nSerial);
        return id;
    }

    private static void Set(IGameObject data, string name, object value)
    {
        // The runtime type picks the setter, so 5 is stored as an int and 5L as an int64. Text is
        // wide only if the property's name ends in "Name". Other types, such as a double or an
        // enum, fail at the cast to string.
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
