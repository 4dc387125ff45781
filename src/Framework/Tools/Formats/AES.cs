using System.IO;
using System.Security.Cryptography;
using System.Text;

namespace Orrin.Framework.Tools.Formats;

/// <summary>
/// Encryption that is compatible with older tools. Don't use it for new secrets: equal texts give equal ciphertexts, and changes may go
/// unnoticed.
/// </summary>
public static class AES
{
    private const int EncryptedChunkBytes = 10_000_016;

    /// <summary>16 bytes in base64. To be set before bytes or files are encrypted or decrypted; texts don't need it.</summary>
    public static string InitializationVector { get; set; } = "";

    /// <summary>The salt of the passwords for bytes and files, in base64. To be set before use.</summary>
    public static string Salt { get; set; } = "";

    /// <summary>Encrypts a text to base64. The key must have 16, 24 or 32 bytes.</summary>
    public static string AESEncrypt(string EncryptString, string EncryptKey)
    {
        using Aes cipher = TextCipher(EncryptKey);
        return Convert.ToBase64String(cipher.EncryptEcb(Encoding.UTF8.GetBytes(EncryptString), PaddingMode.PKCS7));
    }

    public static string AESDecrypt(string DecryptString, string DecryptKey)
    {
        using Aes cipher = TextCipher(DecryptKey);
        return Encoding.UTF8.GetString(cipher.DecryptEcb(Convert.FromBase64String(DecryptString), PaddingMode.PKCS7));
    }

    /// <summary>Encrypts bytes with a password. Neither may be empty.</summary>
    public static byte[] AESEncrypt(byte[] EncryptByte, string EncryptKey)
    {
        if (EncryptByte.Length == 0)
            throw new ArgumentException("明文不得为空");
        using Aes cipher = PasswordCipher(EncryptKey);
        return cipher.EncryptCbc(EncryptByte, Convert.FromBase64String(InitializationVector));
    }

    public static byte[] AESDecrypt(byte[] DecryptByte, string DecryptKey) => Decrypt(DecryptByte, DecryptKey);

    /// <summary>Decrypts a text file that was encrypted in chunks.</summary>
    public static string GetAESByFile(string FilePath, string DecryptKey)
    {
        using FileStream file = File.OpenRead(FilePath);
        byte[] chunk = new byte[Math.Min(file.Length, EncryptedChunkBytes)];
        using var plain = new MemoryStream();
        while (file.ReadAtLeast(chunk, chunk.Length, throwOnEndOfStream: false) is > 0 and int length)
            plain.Write(Decrypt(chunk.AsSpan(0, length), DecryptKey));
        return Encoding.UTF8.GetString(plain.GetBuffer(), 0, (int)plain.Length);
    }

    private static byte[] Decrypt(ReadOnlySpan<byte> bytes, string password)
    {
        if (bytes.Length == 0)
            throw new ArgumentException("密文不得为空");
        using Aes cipher = PasswordCipher(password);
        return cipher.DecryptCbc(bytes, Convert.FromBase64String(InitializationVector));
    }

    private static Aes TextCipher(string key)
    {
        var cipher = Aes.Create();
        cipher.Key = Encoding.UTF8.GetBytes(key);
        return cipher;
    }

    private static Aes PasswordCipher(string password)
    {
        if (string.IsNullOrEmpty(password))
            throw new ArgumentException("密钥不得为空");
        using var key = new PasswordDeriveBytes(password, Convert.FromBase64String(Salt), "SHA1", iterations: 100);
        var cipher = Aes.Create();
        cipher.Key = key.GetBytes(32);
        return cipher;
    }
}
