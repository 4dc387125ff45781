using System.Linq;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.Saving;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Login;

/// <summary>What a client sends to sign in: a password, or a login string.</summary>
internal sealed record Credentials(string Account, string Password, string LoginString)
{
    public bool HasLoginString => LoginString is not ("" or "0");
}

/// <summary>An account with its roles. The first sign-in with its name creates it and sets its password.</summary>
internal sealed class Account
{
    public const int MaxRoles = 4;

    private readonly PasswordHash _passwordHash;
    private readonly bool _usesLoginString;
    private readonly SortedDictionary<int, Player> _roles = [];

    public Account(Credentials credentials, bool isSaved)
    {
        Name = credentials.Account;
        _usesLoginString = credentials.Password.Length == 0;
        _passwordHash = PasswordHash.Of(PasswordOf(credentials), isSaved);
    }

    /// <summary>A saved account, still without its roles.</summary>
    public Account(SavedAccount saved) => (Name, _passwordHash, _usesLoginString) = (saved.Name, saved.Secret, saved.UsesLoginString);

    public string Name { get; }

    /// <summary>The one client that has signed in, or null.</summary>
    public Session? Session { get; set; }

    /// <summary>Includes deleted roles, which can be restored until their slot is used again.</summary>
    public IReadOnlyCollection<Player> Roles => _roles.Values;

    public bool Accepts(Credentials credentials) => _passwordHash.Matches(PasswordOf(credentials));

    public Player? Role(string name, bool isDeleted = false) =>
        _roles.Values.FirstOrDefault(role => role.Name == name && role.IsDeleted == isDeleted);

    /// <summary>The role in this slot, deleted or not; null if it is empty.</summary>
    public Player? RoleInSlot(int slot) => _roles.GetValueOrDefault(slot);

    /// <summary>Adds a role to its slot. A deleted role there is lost.</summary>
    public void Add(Player role) => _roles[role.Slot] = role;

    public SavedAccount Save() => new(Name, _passwordHash, _usesLoginString, [.. _roles.Values.Select(SavedRole.Of)]);

    private string PasswordOf(Credentials credentials) => _usesLoginString ? credentials.LoginString : credentials.Password;
}
