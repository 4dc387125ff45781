namespace Orrin.Framework.Values;

/// <summary>The types of values. Their numbers are also the tags of arguments in messages.</summary>
public enum VarType : byte
{
    VT_NONE = 0,
    VT_BOOL = 1,
    VT_INT32 = 2,
    VT_INT64 = 3,
    VT_F32 = 4,
    VT_F64 = 5,
    VT_STRING = 6,
    VT_WIDESTR = 7,
    VT_OBJECT = 8,
    VT_POINTER = 9,
    VT_DATA = 10,
    VT_COUNT = 11,
}
