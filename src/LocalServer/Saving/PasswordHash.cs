using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Serialization;

namespace Orrin.LocalServer.Saving;

internal sealed record PasswordHash(byte[] Salt, byte[] Hash)
{
    private const int SavedRounds = 100_000;

    /// <summary>The number of hash rounds. Only a saved hash can be stolen, so only that one has to be slow to guess.</summary>
    [JsonIgnore]
    public int Rounds { get; private init; } = SavedRounds;

    public static PasswordHash Of(string password, bool isSaved)
    {
        byte[] salt = RandomNumberGenerator.GetBytes(16);
        int rounds = isSaved ? SavedRounds : 1;
        return new(salt, HashOf(password, salt, rounds)) { Rounds = rounds };
    }

    public bool Matches(string password) => CryptographicOperations.FixedTimeEquals(HashOf(password, Salt, Rounds), Hash);

    private static byte[] HashOf(string password, byte[] salt, int rounds)
        => Rfc2898DeriveBytes.Pbkdf2(Encoding.UTF8.GetBytes(password), salt, rounds, HashAlgorithmName.SHA256, 32);
}
