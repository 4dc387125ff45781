/*
 * Forwards each call to the given ValueList, and skips it when the list is null, so callers need
 * no null check of their own. With a null list the setters return false and the add methods drop
 * the value. With a list, its own rules stay in force: an entry of another type still throws, and
 * the indices are those of the order in which values were added.
 */
namespace Orrin.Framework.Values;

/// <summary>Reads and changes a <see cref="ValueList"/> that may be null.</summary>
public static class ValueListHelper
{
    /// <summary>
    /// VT_NONE stands for a null list, an index outside the list and an entry that is a NullValue,
    /// so the result alone doesn't tell these apart.
    /// </summary>
    public static VarType GetType(ValueList? pValues, int index) => pValues?.GetType(index) ?? VarType.VT_NONE;

    public static bool GetBool(ValueList? pValues, int index, bool defValue = false) => pValues?.GetBool(index, defValue) ?? false;
    /// <summary>
    /// The list itself returns defValue for an index past its end; the operator after the call
    /// covers the null list. The index must not be negative, since the list's getters check only
    /// the upper bound and the indexer then throws.
    /// </summary>
    public static int GetInt32(ValueList? pValues, int index, int defValue = 0) => pValues?.GetInt32(index, defValue) ?? defValue;
    public static long GetInt64(ValueList? pValues, int index, long defValue = 0) => pValues?.GetInt64(index, defValue) ?? defValue;
    public static float GetFloat(ValueList? pValues, int index, float defValue = 0) => pValues?.GetFloat(index, defValue) ?? defValue;
    public static double GetDouble(ValueList? pValues, int index, double defValue = 0) => pValues?.GetDouble(index, defValue) ?? defValue;
    /// <summary>
    /// Reads plain and wide texts, because WideStrValue inherits GetString.
    /// </summary>
    public static string GetString(ValueList? pValues, int index, string defValue = "") => pValues?.GetString(index, defValue) ?? defValue;
    /// <summary>
    /// The entry must be a wide text, since a plain StringValue throws here.
    /// </summary>
    public static string GetWideStr(ValueList? pValues, int index, string defValue = "") => pValues?.GetWideStr(index, defValue) ?? "";
    public static ObjectID GetObject(ValueList? pValues, int index, ObjectID defValue = default)
        => pValues?.GetObject(index, defValue) ?? defValue;
    /// <summary>
    /// The result is the stored array, so writing into it changes the entry.
    /// </summary>
    public static byte[]? GetUserData(ValueList? pValues, int index, byte[]? defValue = null) => pValues?.GetUserData(index, defValue);

    /// <summary>
    /// False means that nothing was written, because the list is null or has no such index; a
    /// negative index counts as missing too. An entry of another type throws instead of returning
    /// false.
    /// </summary>
    public static bool SetBool(ValueList? pValues, int index, bool value) => pValues?.SetBool(index, value) ?? false;
    public static bool SetInt32(ValueList? pValues, int index, int value) => pValues?.SetInt(index, value) ?? false;
    public static bool SetInt64(ValueList? pValues, int index, long value) => pValues?.SetInt64(index, value) ?? false;
    public static bool SetFloat(ValueList? pValues, int index, float value) => pValues?.SetFloat(index, value) ?? false;
    public static bool SetDouble(ValueList? pValues, int index, double value) => pValues?.SetDouble(index, value) ?? false;
    /// <summary>
    /// Also works on a wide text, which keeps its type.
    /// </summary>
    public static bool SetString(ValueList? pValues, int index, string value) => pValues?.SetString(index, value) ?? false;
    public static bool SetWideStr(ValueList? pValues, int index, string value) => pValues?.SetWideStr(index, value) ?? false;
    public static bool SetObject(ValueList? pValues, int index, ObjectID value) => pValues?.SetObject(index, value) ?? false;
    /// <summary>
    /// The entry stores a copy, so later changes to the caller's array don't reach it.
    /// </summary>
    public static bool SetUserData(ValueList? pValues, int index, byte[]? value) => pValues?.SetUserData(index, value) ?? false;

    public static void AddBool(ValueList? pValues, bool value) => pValues?.AddBool(value);
    public static void AddInt32(ValueList? pValues, int value) => pValues?.AddInt32(value);
    public static void AddInt64(ValueList? pValues, long value) => pValues?.AddInt64(value);
    public static void AddFloat(ValueList? pValues, float value) => pValues?.AddFloat(value);
    public static void AddDouble(ValueList? pValues, double value) => pValues?.AddDouble(value);
    public static void AddString(ValueList? pValues, string value) => pValues?.AddString(value);
    public static void AddWideStr(ValueList? pValues, string value) => pValues?.AddWideStr(value);
    public static void AddObject(ValueList? pValues, ObjectID value) => pValues?.AddObject(value);
    public static void AddUserData(ValueList? pValues, byte[]? value) => pValues?.AddUserData(value);
    public static void AddUserData(ValueList? pValues, byte[]? value, int start, int size) => pValues?.AddUserData(value, start, size);
}
