using System.Linq;
using System.Security.Cryptography;
using System.Text;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Login;

/// <summary>What a client shows to prove whose account it wants: a password, or the login string of a web sign-in.</summary>
internal sealed record Credentials(string Account, string Password, string LoginString)
{
    public bool HasLoginString => LoginString is not ("" or "0");
}

/// <summary>An account with its roles. Whoever signs in first under a name sets its secret.</summary>
internal sealed class Account
{
    public const int MostRoles = 4;

    private const int Rounds = 10_000;

    private readonly byte[] salt = RandomNumberGenerator.GetBytes(16);
    private readonly byte[] secret;
    private readonly bool byLoginString;
    private readonly SortedDictionary<int, Player> roles = [];

    public Account(Credentials credentials)
    {
        Name = credentials.Account;
        byLoginString = credentials.Password.Length == 0;
        secret = Hash(credentials);
    }

    public string Name { get; }

    /// <summary>The one client that has signed in, or null.</summary>
    public Session? Session { get; set; }

    /// <summary>Those that were deleted too: they can come back until their place is taken.</summary>
    public IReadOnlyCollection<Player> Roles => roles.Values;

    public bool Accepts(Credentials credentials) => CryptographicOperations.FixedTimeEquals(Hash(credentials), secret);

    public Player? Role(string name, bool isDeleted = false) =>
        roles.Values.FirstOrDefault(role => role.Name == name && role.IsDeleted == isDeleted);

    /// <summary>The role in a place, deleted or not, or null.</summary>
    public Player? RoleIn(int slot) => roles.GetValueOrDefault(slot);

    /// <summary>Takes the place of a deleted role for good.</summary>
    public void Add(Player role) => roles[role.Slot] = role;

    private byte[] Hash(Credentials credentials)
    {
        string shown = byLoginString ? credentials.LoginString : credentials.Password;
        return Rfc2898DeriveBytes.Pbkdf2(Encoding.UTF8.GetBytes(shown), salt, Rounds, HashAlgorithmName.SHA256, 32);
    }
}
