/*
 * Forwards reads, writes and appends to a list, so that callers needn't test for null themselves.
 * Each method goes through the null-conditional operator: with a list, the index and value are
 * handed on unchanged and the list alone decides about ranges and conversions. With null nothing
 * is touched: the getters still return without throwing, the setters answer false, and the Add
 * methods do nothing. No state is kept here, so values must be appended to the list before an
 * index can refer to them.
 */
namespace Orrin.Framework.Values;

/// <summary>Reads and changes a <see cref="VarList"/> that may be null.</summary>
public static class VarListHelper
{
    /// <summary>
    /// The conditional call yields a nullable type, so a null list ends as VT_NONE.
    /// </summary>
    public static VarType GetType(VarList? pValues, int index) => pValues?.GetType(index) ?? VarType.VT_NONE;

    public static bool GetBool(VarList? pValues, int index, bool defValue = false) => pValues?.GetBool(index, defValue) ?? false;
    /// <summary>
    /// The default serves twice: the list receives it for its own use, and it is the result when
    /// there is no list. GetInt32(null, 3, 7) gives 7.
    /// </summary>
    public static int GetInt32(VarList? pValues, int index, int defValue = 0) => pValues?.GetInt32(index, defValue) ?? defValue;
    public static long GetInt64(VarList? pValues, int index, long defValue = 0) => pValues?.GetInt64(index, defValue) ?? defValue;
    public static float GetFloat(VarList? pValues, int index, float defValue = 0) => pValues?.GetFloat(index, defValue) ?? defValue;
    public static double GetDouble(VarList? pValues, int index, double defValue = 0) => pValues?.GetDouble(index, defValue) ?? defValue;
    /// <summary>
    /// A string is a reference, so the fallback replaces a null returned by the list as well as a
    /// missing list.
    /// </summary>
    public static string GetString(VarList? pValues, int index, string defValue = "") => pValues?.GetString(index, defValue) ?? defValue;
    public static string GetWideStr(VarList? pValues, int index, string defValue = "") => pValues?.GetWideStr(index, defValue) ?? "";
    public static ObjectID GetObject(VarList? pValues, int index, ObjectID defValue = default)
        => pValues?.GetObject(index, defValue) ?? defValue;
    public static byte[]? GetUserData(VarList? pValues, int index, byte[]? defValue = null) => pValues?.GetUserData(index, defValue);

    /// <summary>
    /// False can mean that the list refused the value or that there was no list; a caller can't
    /// tell which.
    /// </summary>
    public static bool SetBool(VarList? pValues, int index, bool value) => pValues?.SetBool(index, value) ?? false;
    public static bool SetInt32(VarList? pValues, int index, int value) => pValues?.SetInt(index, value) ?? false;
    public static bool SetInt64(VarList? pValues, int index, long value) => pValues?.SetInt64(index, value) ?? false;
    public static bool SetFloat(VarList? pValues, int index, float value) => pValues?.SetFloat(index, value) ?? false;
    public static bool SetDouble(VarList? pValues, int index, double value) => pValues?.SetDouble(index, value) ?? false;
    public static bool SetString(VarList? pValues, int index, string value) => pValues?.SetString(index, value) ?? false;
    public static bool SetWideStr(VarList? pValues, int index, string value) => pValues?.SetWideStr(index, value) ?? false;
    public static bool SetObject(VarList? pValues, int index, ObjectID value) => pValues?.SetObject(index, value) ?? false;
    public static bool SetUserData(VarList? pValues, int index, byte[]? value) => pValues?.SetUserData(index, value) ?? false;

    /// <summary>
    /// Nothing is returned, so a value added to a null list is dropped without a sign to the
    /// caller.
    /// </summary>
    public static void AddBool(VarList? pValues, bool value) => pValues?.AddBool(value);
    public static void AddInt(VarList? pValues, int value) => pValues?.AddInt(value);
    public static void AddInt64(VarList? pValues, long value) => pValues?.AddInt64(value);
    public static void AddFloat(VarList? pValues, float value) => pValues?.AddFloat(value);
    public static void AddDouble(VarList? pValues, double value) => pValues?.AddDouble(value);
    public static void AddString(VarList? pValues, string value) => pValues?.AddString(value);
    public static void AddWideStr(VarList? pValues, string value) => pValues?.AddWideStr(value);
    public static void AddObject(VarList? pValues, ObjectID value) => pValues?.AddObject(value);
    public static void AddUserData(VarList? pValues, byte[]? value) => pValues?.AddUserData(value);
    /// <summary>
    /// Hands on the array with start and size, so the list itself must deal with a range that
    /// doesn't fit.
    /// </summary>
    public static void AddUserData(VarList? pValues, byte[] value, int start, int size) => pValues?.AddUserData(value, start, size);
}
