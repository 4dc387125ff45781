using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Serialization;

namespace Orrin.LocalServer.Saving;

/// <summary>What is left of a password: enough to know it again, too little to tell it.</summary>
internal sealed record PasswordHash(byte[] Salt, byte[] Hash)
{
    private const int Many = 100_000;

    /// <summary>How often it is hashed. Only what is saved can be stolen, and must take thieves long to guess.</summary>
    [JsonIgnore]
    public int Rounds { get; private init; } = Many;

    public static PasswordHash Of(string password, bool isSaved)
    {
        byte[] salt = RandomNumberGenerator.GetBytes(16);
        int rounds = isSaved ? Many : 1;
        return new(salt, HashOf(password, salt, rounds)) { Rounds = rounds };
    }

    public bool Matches(string password) => CryptographicOperations.FixedTimeEquals(HashOf(password, Salt, Rounds), Hash);

    private static byte[] HashOf(string password, byte[] salt, int rounds)
        => Rfc2898DeriveBytes.Pbkdf2(Encoding.UTF8.GetBytes(password), salt, rounds, HashAlgorithmName.SHA256, 32);
}
