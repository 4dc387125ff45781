using System.Linq;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.Saving;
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
    public const int MaxRoles = 4;

    private readonly PasswordHash _secret;
    private readonly bool _usesLoginString;
    private readonly SortedDictionary<int, Player> _roles = [];

    public Account(Credentials credentials, bool isSaved)
    {
        Name = credentials.Account;
        _usesLoginString = credentials.Password.Length == 0;
        _secret = PasswordHash.Of(Shown(credentials), isSaved);
    }

    /// <summary>An account as it was saved, still without its roles.</summary>
    public Account(SavedAccount saved) => (Name, _secret, _usesLoginString) = (saved.Name, saved.Secret, saved.UsesLoginString);

    public string Name { get; }

    /// <summary>The one client that has signed in, or null.</summary>
    public Session? Session { get; set; }

    /// <summary>Those that were deleted too: they can come back until their place is taken.</summary>
    public IReadOnlyCollection<Player> Roles => _roles.Values;

    public bool Accepts(Credentials credentials) => _secret.Matches(Shown(credentials));

    public Player? Role(string name, bool isDeleted = false) =>
        _roles.Values.FirstOrDefault(role => role.Name == name && role.IsDeleted == isDeleted);

    /// <summary>The role in a place, deleted or not, or null.</summary>
    public Player? RoleInSlot(int slot) => _roles.GetValueOrDefault(slot);

    /// <summary>Takes the place of a deleted role for good.</summary>
    public void Add(Player role) => _roles[role.Slot] = role;

    public SavedAccount Save() => new(Name, _secret, _usesLoginString, [.. _roles.Values.Select(SavedRole.Of)]);

    private string Shown(Credentials credentials) => _usesLoginString ? credentials.LoginString : credentials.Password;
}
