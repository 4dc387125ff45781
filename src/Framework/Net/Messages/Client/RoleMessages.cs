/*
 * Defines the client messages that choose, create, delete and restore roles. All of them identify
 * the role by name and write it through WriteRoleName, so the field has the same size everywhere.
 * The two messages that create a role share StoreWith and differ only in the values they pass to
 * it.
 */
using Orrin.Framework.Net.Log;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

/// <summary>A field of fixed size for a name. Longer names are cut.</summary>
internal static class NameField
{
    private const int RolenameMaxLength = 32;

    /// <summary>
    /// 32 characters of two bytes each and two bytes more: 66.
    /// </summary>
    public const int SizeInBytes = RolenameMaxLength * 2 + 2;

    public static bool WriteRoleName(this StoreArchive storeAr, string name) => storeAr.WriteUnicodeLen(name, SizeInBytes);
}

/// <summary>Enters the game with a role.</summary>
public sealed class MessageClientChooseRole : TMessageBase<MessageClientChooseRole>
{
    public string RoleName = "";
    [NotLogged] public byte[] Verify = [];
    /// <summary>
    /// Sent as a single byte, so only 0 to 255 fit.
    /// </summary>
    public int ExtraData;

    public override bool Store(StoreArchive storeAr)
        => storeAr.WriteRoleName(RoleName)
        && storeAr.WriteUserDataNoLen(Verify)
        && storeAr.WriteUInt8((uint)ExtraData);
}

public class MessageClientCreateRole : TMessageBase<MessageClientCreateRole>
{
    public int Index;
    public string RoleName = "";
    public int Job;
    public int Sex;
    /// <summary>
    /// This class doesn't send Camp and Lv; MessageClientCreateRobotRole does.
    /// </summary>
    public int Camp;
    public int Lv = 1;

    public override bool Store(StoreArchive storeAr) => StoreWith(storeAr, Job, Sex);

    /// <summary>
    /// Writes the values as a counted list, each behind a type tag. The count comes from the
    /// arguments, so it can't disagree with them: 2 for Job and Sex, 4 with Lv and Camp. Values
    /// carry no names, so their order must stay as it is.
    /// </summary>
    protected bool StoreWith(StoreArchive storeAr, params ReadOnlySpan<int> values)
    {
        storeAr.WriteInt32(Index);
        storeAr.WriteRoleName(RoleName);
        storeAr.WriteUInt16((uint)values.Length);
        foreach (int value in values)
        {
            storeAr.WriteUInt8((uint)VarType.VT_INT32);
            storeAr.WriteInt32(value);
        }
        return true;
    }
}

/// <summary>Creates a role with a given level and camp, for automatic players.</summary>
public sealed class MessageClientCreateRobotRole : MessageClientCreateRole
{
    public override bool Store(StoreArchive storeAr) => StoreWith(storeAr, Job, Sex, Lv, Camp);
}

public sealed class MessageClientDeleteRole : TMessageBase<MessageClientDeleteRole>
{
    public string RoleName = "";

    public override bool Store(StoreArchive storeAr) => storeAr.WriteRoleName(RoleName);
}

/// <summary>Cancels the deletion of a role.</summary>
public sealed class MessageClientReliveRole : TMessageBase<MessageClientReliveRole>
{
    public string RoleName = "";

    public override bool Store(StoreArchive storeAr) => storeAr.WriteRoleName(RoleName);
}
