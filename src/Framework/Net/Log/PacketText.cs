/*
 * Turns messages and their values into log text for PacketLog. AppendValues writes an object's
 * public members as name=value and hands each value to AppendValue, which picks a form by the
 * runtime type. Lists, Value wrappers and objects without a form of their own lead back into these
 * methods, so nested data is written recursively. The members of a type are found by reflection
 * and kept in s_members, which later calls share.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Linq;
using System.Reflection;
using System.Text;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Log;

/// <summary>Writes messages and their values as text.</summary>
internal static class PacketText
{
    public const string Hidden = "***";

    private const int MaxListItems = 64;
    private const int MaxTextLength = 200;

    /// <summary>
    /// Filled when a type is first logged. Two threads may build the same entry at once; GetOrAdd
    /// then keeps one of them.
    /// </summary>
    private static readonly ConcurrentDictionary<Type, Member[]> s_members = new();

    private sealed record Member(string Name, bool IsSecret, Func<object, object?> Get);

    /// <summary>Appends the values of an object with their names. Data that is still to be read is left out.</summary>
    public static StringBuilder AppendValues(this StringBuilder line, object owner)
    {
        foreach (Member member in s_members.GetOrAdd(owner.GetType(), MembersOf))
        {
            line.Append(' ').Append(member.Name).Append('=');
            // The getter of a secret member isn't called, so its value can't reach the line.
            if (member.IsSecret)
                line.Append(Hidden);
            else
                line.AppendValue(member.Get(owner));
        }
        return line;
    }

    /// <summary>
    /// The first matching arm wins, so the order matters: string and byte[] are IEnumerable too,
    /// and behind that arm they would be written item by item. bool needs its own arm because it
    /// isn't IFormattable. An ObjectID becomes one 64-bit number: M_nIdent 1 and M_nSerial 2 give
    /// 4294967298.
    /// </summary>
    public static StringBuilder AppendValue(this StringBuilder line, object? value) => value switch
    {
        null => line.Append("null"),
        string text => line.Append('"').Append(text.Length > MaxTextLength ? text[..MaxTextLength] + "..." : text).Append('"'),
        byte[] bytes => line.Append(bytes.Length).Append(" bytes"),
        ObjectID id => line.Append((ulong)id.M_nIdent << 32 | id.M_nSerial),
        WideStr wide => line.AppendValue(wide.Content),
        ValueList values => line.AppendList(Enumerable.Range(0, values.GetCount()).Select(values.GetValue)),
        Value single => line.AppendValue(Payload(single)),
        IEnumerable list => line.AppendList(list),
        IFormattable plain => line.Append(plain.ToString(null, CultureInfo.InvariantCulture)),
        bool flag => line.Append(flag),
        _ => line.Append('(').AppendValues(value).Append(" )"),
    };

    /// <summary>
    /// A type without a case here is logged as null.
    /// </summary>
    private static object? Payload(Value value) => value.ValueType switch
    {
        VarType.VT_STRING => value.GetString(),
        VarType.VT_WIDESTR => value.GetWideStr(),
        VarType.VT_OBJECT => value.GetObject(),
        VarType.VT_DATA => value.GetUserData(),
        VarType.VT_BOOL => value.GetBool(),
        VarType.VT_INT32 => value.GetInt32(),
        VarType.VT_INT64 => value.GetInt64(),
        VarType.VT_F32 => value.GetFloat(),
        VarType.VT_F64 => value.GetDouble(),
        _ => null,
    };

    private static StringBuilder AppendList(this StringBuilder line, IEnumerable list)
    {
        line.Append('[');
        int count = 0;
        foreach (object? item in list)
        {
            if (count > 0)
                line.Append(", ");
            // Compares before it increments: 64 items are written, a 65th becomes "..." and ends
            // the loop, so the rest isn't enumerated.
            if (count++ == MaxListItems)
            {
                line.Append("...");
                break;
            }
            line.AppendValue(item);
        }
        return line.Append(']');
    }

    private static Member[] MembersOf(Type type)
    {
        const BindingFlags Visible = BindingFlags.Public | BindingFlags.Instance;
        IEnumerable<Member> fields = type.GetFields(Visible).Select(field => new Member(field.Name, IsSecret(field), field.GetValue));
        IEnumerable<Member> properties = type.GetProperties(Visible)
            .Where(property => property.PropertyType != typeof(LoadArchive))
            .Select(property => new Member(property.Name, IsSecret(property), property.GetValue));
        return [.. fields, .. properties];
    }

    private static bool IsSecret(MemberInfo member) => member.IsDefined(typeof(NotLoggedAttribute));
}
