/*
 * Reads the server's answer to a successful login: a fixed block of numbers, then RoleNum roles.
 * Each role is a counted list of values with a type tag before each one. LoadValues collects them
 * in the role's paraList, and SetFields then copies the leading ones to named fields by position
 * and type. A failure at any depth returns false up to Load.
 */
using Orrin.Framework.Net.Log;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

/// <summary>The login was accepted; here are the account's roles.</summary>
public sealed class MessageServerLoginSucceed : TMessageBase<MessageServerLoginSucceed>
{
    public int IsFree;
    public int Points;
    public int Year, Month, Day, Hour, Minute, Second;
    [NotLogged] public int DynamicKey;
    public int RoleNum;

    /// <summary>A new list each time: the object model keeps it.</summary>
    public List<RoleData> Roles = [];

    /// <summary>
    /// The order of the reads is the layout of the message. RoleNum has to be read before
    /// LoadRoles, which loops on it.
    /// </summary>
    public override bool Load(LoadArchive loadAr)
        => loadAr.ReadInt32(out IsFree)
        && loadAr.ReadInt32(out Points)
        && loadAr.ReadInt32(out Year)
        && loadAr.ReadInt32(out Month)
        && loadAr.ReadInt32(out Day)
        && loadAr.ReadInt32(out Hour)
        && loadAr.ReadInt32(out Minute)
        && loadAr.ReadInt32(out Second)
        && loadAr.ReadInt32(out DynamicKey)
        && loadAr.ReadInt32(out RoleNum)
        && LoadRoles(loadAr);

    /// <summary>
    /// With a RoleNum of 0 or less the list stays empty and the load succeeds. If a role fails,
    /// Roles keeps those read before it, but not the broken one.
    /// </summary>
    private bool LoadRoles(LoadArchive loadAr)
    {
        Roles = [];
        for (int i = 0; i < RoleNum; i++)
        {
            var role = new RoleData();
            if (!LoadValues(loadAr, role.paraList))
            {
                SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, "read login role data failed.");
                return false;
            }
            SetFields(role);
            Roles.Add(role);
        }
        return true;
    }

    /// <summary>
    /// Appends in the order of arrival, which SetFields relies on for its indexes. A count of 0 is
    /// valid and leaves the list empty.
    /// </summary>
    private static bool LoadValues(LoadArchive loadAr, ValueList values)
    {
        if (!loadAr.ReadUInt16(out uint count))
            return false;
        for (; count > 0; count--)
        {
            if (!LoadValue(loadAr, values))
                return false;
        }
        return true;
    }

    private static bool LoadValue(LoadArchive loadAr, ValueList values)
    {
        if (!loadAr.ReadUInt8(out uint tag))
            return false;

        switch ((VarType)tag)
        {
            // The read is part of the case: if it fails, the case doesn't match, no other one
            // does, and control reaches the return false at the end. Nothing is added then.
            case VarType.VT_BOOL when loadAr.ReadUInt8(out uint value):
                // Any byte except 0 counts as true.
                values.AddBool(value != 0);
                return true;
            case VarType.VT_INT32 when loadAr.ReadInt32(out int value):
                values.AddInt32(value);
                return true;
            case VarType.VT_INT64 when loadAr.ReadInt64(out long value):
                values.AddInt64(value);
                return true;
            case VarType.VT_F32 when loadAr.ReadFloat(out float value):
                values.AddFloat(value);
                return true;
            case VarType.VT_F64 when loadAr.ReadDouble(out double value):
                values.AddDouble(value);
                return true;
            case VarType.VT_STRING when loadAr.ReadUTF8String(out string value):
                values.AddString(value);
                return true;
            case VarType.VT_WIDESTR when loadAr.ReadWideStr(out string value):
                values.AddWideStr(value);
                return true;
            case VarType.VT_OBJECT when loadAr.ReadObject(out ObjectID value):
                values.AddObject(value);
                return true;
        }
        // Logs only a tag outside the range from VT_BOOL to VT_OBJECT. For a known tag whose value
        // couldn't be read, the message in LoadRoles is the only one.
        if (tag is < (uint)VarType.VT_BOOL or > (uint)VarType.VT_OBJECT)
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, "read login role type error.");
        return false;
    }

    /// <summary>Copies the first values to their fields. A value of an unexpected type leaves the field's default.</summary>
    private static void SetFields(RoleData role)
    {
        ValueList values = role.paraList;
        int count = values.GetCount();
        // The four fields are copied together or not at all: with three values, even those present
        // stay in paraList only.
        if (count >= 4)
        {
            role.RoleIndex = Has(0, VarType.VT_INT32) ? values.GetInt32(0) : 0;
            role.SysFlags = Has(1, VarType.VT_INT32) ? values.GetInt32(1) : 0;
            role.Name = Has(2, VarType.VT_WIDESTR) ? values.GetWideStr(2) : "";
            role.Para = Has(3, VarType.VT_WIDESTR) ? values.GetWideStr(3) : "";
        }
        if (count >= 6)
        {
            role.Deleted = Has(4, VarType.VT_INT32) ? values.GetInt32(4) : 0;
            role.DeleteTime = Has(5, VarType.VT_F64) ? values.GetDouble(5) : 0;
            role.Serverinfo = Has(6, VarType.VT_STRING) ? values.GetString(6) : null;
        }

        // Tested before each getter, because values aren't converted: a name that arrives as
        // VT_STRING instead of VT_WIDESTR gives an empty Name.
        bool Has(int index, VarType type) => values.GetType(index) == type;
    }
}
