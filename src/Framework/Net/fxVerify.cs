namespace Orrin.Framework.Net;

/// <summary>
/// The external library that proves to the server that messages are genuine. Verification blocks are written into <c>output</c>.
/// </summary>
public interface IVerifyLibrary
{
    /// <summary>The protocol version to log in with.</summary>
    int GetVersion();

    /// <summary>Passes on the content of the server's encode message.</summary>
    void SetEncode(VerifyKeys keys, byte[]? condition, byte[]? code);

    void GetRetEncodeVerify(VerifyKeys keys, byte[] output);
    void GetLoginVerify(VerifyKeys keys, byte[] output);
    void GetChooseRoleVerify(VerifyKeys keys, string roleName, byte[] output);
    void GetSelectVerify(VerifyKeys keys, int functionId, uint targetSerial, int serial, uint targetIdent, byte[] output);
    void GetCustomVerify(VerifyKeys keys, int serial, int argCount, ReadOnlySpan<byte> args, byte[] output);

    /// <summary>If this or <see cref="EncodePassword"/> returns false, account and password are sent unencoded.</summary>
    bool EncodeAccount(string account, out byte[] encoded);

    bool EncodePassword(string password, out byte[] encoded);
}

/// <summary>The keys for verification blocks. <see cref="Info"/> is missing until the server has sent its encode message.</summary>
public sealed record VerifyKeys(byte[]? Info = null, int DynamicKey = -1, int EncodeId = -1, int Address = -1);

/// <summary>
/// Calls the verification library. Without a library, or if the server hasn't asked for verification, every block stays as the caller made
/// it.
/// </summary>
public static class fxVerify
{
    private const int VersionWithoutLibrary = 768;

    private static bool s_bUseVerify;

    public static IVerifyLibrary? Library { get; set; }

    public static VerifyKeys Keys { get; private set; } = new();

    private static IVerifyLibrary? Active => s_bUseVerify ? Library : null;

    /// <summary>As <see cref="Active"/>, for blocks that need the server's encode message.</summary>
    private static IVerifyLibrary? ActiveWithInfo => Keys.Info == null ? null : Active;

    public static void SetVerifyUse(bool bUse) => s_bUseVerify = bUse;

    public static void SetEncode(byte[]? btInfo, int iDynamicKey, int iEncodeId, int iAddress, byte[]? btCondition, byte[]? btData)
    {
        Keys = new VerifyKeys(btInfo, iDynamicKey, iEncodeId, iAddress);
        Library?.SetEncode(Keys, btCondition, btData);
    }

    public static int GetVersion() => Active?.GetVersion() ?? VersionWithoutLibrary;

    public static void GetLoginVerify(byte[] output) => Active?.GetLoginVerify(Keys, output);

    public static void GetRetEncodeVerify(byte[] output) => ActiveWithInfo?.GetRetEncodeVerify(Keys, output);

    public static void GetChooseRoleVerify(string strRoleName, byte[] output)
        => ActiveWithInfo?.GetChooseRoleVerify(Keys, strRoleName, output);

    public static void GetSelectVerify(int nFunctionId, uint nPersistidSerial, int iCustomIndex, uint nPersistidIdent, byte[] output)
        => ActiveWithInfo?.GetSelectVerify(Keys, nFunctionId, nPersistidSerial, iCustomIndex, nPersistidIdent, output);

    public static void GetCustomVerify(int iCustomIndex, int nArgNum, ReadOnlySpan<byte> args, byte[] output)
        => ActiveWithInfo?.GetCustomVerify(Keys, iCustomIndex, nArgNum, args, output);

    public static bool EncodeAccount(string strAccount, out byte[] encoded)
    {
        encoded = [];
        return Active?.EncodeAccount(strAccount, out encoded) ?? false;
    }

    public static bool EncodePassword(string strPassword, out byte[] encoded)
    {
        encoded = [];
        return Active?.EncodePassword(strPassword, out encoded) ?? false;
    }
}
