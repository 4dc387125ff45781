/*
 * Defines the client messages around the login, from the request for verification to the world
 * info. The caller fills the public fields, and Store writes them to the archive. The order of the
 * writes is the layout that the receiver has to expect, so it can't change on one side alone. Each
 * chain of && stops at the first write that fails and returns false. Fields marked NotLogged
 * appear in the log as *** only.
 */
using Orrin.Framework.Net.Log;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net.Messages;

public sealed class MessageClientGetVerify : TMessageBase<MessageClientGetVerify>
{
    /// <summary>
    /// There is nothing to write, which counts as success.
    /// </summary>
    public override bool Store(StoreArchive storeAr) => true;
}

/// <summary>The answer to <see cref="MessageServerSetEncode"/>.</summary>
public sealed class MessageClientRetEncode : TMessageBase<MessageClientRetEncode>
{
    [NotLogged] public byte[] Info = [];
    [NotLogged] public int Address;
    [NotLogged] public byte[] Verify = [];

    public override bool Store(StoreArchive storeAr)
        => storeAr.WriteUserDataNoLen(Info)
        && storeAr.WriteInt32(Address)
        && storeAr.WriteUserDataNoLen(Verify);
}

public sealed class MessageClientLogin : TMessageBase<MessageClientLogin>
{
    public int Version;
    [NotLogged] public byte[] Verify = [];
    public string Account = "";
    [NotLogged] public string Password = "";
    [NotLogged] public string LoginString = "0";
    public int LoginType = 1;
    /// <summary>
    /// Store casts it and writes it as a single byte, so only 0 to 255 fit.
    /// </summary>
    public int Local;
    [NotLogged] public string Device = "";

    /// <summary>The digest of the client's property table. A server that has the same table needn't send it.</summary>
    [NotLogged] public string PropMD5 = "";

    /// <summary>The same for the record tables.</summary>
    [NotLogged] public string TableMd5 = "";

    /// <summary>The role to continue with, if any.</summary>
    public string RoleName = "";

    /// <summary>Where that role was.</summary>
    public string SceneInfo = "";

    public int Platform;

    public override bool Store(StoreArchive storeAr)
        => storeAr.WriteInt32(Version)
        && storeAr.WriteUserDataNoLen(Verify)
        && StoreAccount(storeAr)
        && storeAr.WriteUTF8String(LoginString)
        && storeAr.WriteInt32(LoginType)
        && storeAr.WriteUInt8((uint)Local)
        && storeAr.WriteUTF8String(Device)
        && storeAr.WriteUTF8String(PropMD5)
        && storeAr.WriteUTF8String(TableMd5)
        && storeAr.WriteWideStr(RoleName)
        && storeAr.WriteUTF8String(SceneInfo)
        && storeAr.WriteInt32(Platform);

    private bool StoreAccount(StoreArchive storeAr)
    {
        // Both encoders run before the first write, so if one fails, nothing of the encoded pair
        // is in the archive yet.
        if (fxVerify.EncodeAccount(Account, out byte[] account) && fxVerify.EncodePassword(Password, out byte[] password))
            return storeAr.WriteUserData(account) && storeAr.WriteUserData(password);
        return storeAr.WriteUTF8String(Account) && storeAr.WriteUTF8String(Password);
    }
}

public sealed class MessageClientGetWorldInfo : TMessageBase<MessageClientGetWorldInfo>
{
    public int InfoType;
    public string? Content;

    /// <summary>
    /// Content is optional: when it is null or empty, no string is written in its place and the
    /// message ends after InfoType.
    /// </summary>
    public override bool Store(StoreArchive storeAr)
        => storeAr.WriteInt32(InfoType)
        && (string.IsNullOrEmpty(Content) || storeAr.WriteWideStr(Content));
}
