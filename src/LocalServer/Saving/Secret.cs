using System.Security.Cryptography;
using System.Text;

namespace Orrin.LocalServer.Saving;

/// <summary>What is left of a password: enough to know it again, too little to tell it.</summary>
internal sealed record Secret(byte[] Salt, byte[] Hash)
{
    private const int Rounds = 100_000;

    public static Secret Of(string password)
    {
        byte[] salt = RandomNumberGenerator.GetBytes(16);
        return new(salt, HashOf(password, salt));
    }

    public bool Fits(string password) => CryptographicOperations.FixedTimeEquals(HashOf(password, Salt), Hash);

    private static byte[] HashOf(string password, byte[] salt)
        => Rfc2898DeriveBytes.Pbkdf2(Encoding.UTF8.GetBytes(password), salt, Rounds, HashAlgorithmName.SHA256, 32);
}
