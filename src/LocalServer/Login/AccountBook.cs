using System.Linq;
using System.Security.Cryptography;
using System.Text;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.Saving;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Login;

/// <summary>All accounts, and the names of their roles. They outlast the server.</summary>
internal sealed class AccountBook
{
    private const string File = "account-";

    private static readonly TimeSpan BetweenSaves = TimeSpan.FromSeconds(5);

    private readonly GameWorld world;
    private readonly FeatureTable features;
    private readonly SaveFolder saves;
    private readonly Dictionary<string, Account> accounts = [];
    private readonly HashSet<string> roleNames = new(StringComparer.OrdinalIgnoreCase);

    public AccountBook(GameWorld world, FeatureTable features, SaveFolder saves, Action<string> log)
    {
        (this.world, this.features, this.saves) = (world, features, saves);
        world.Rename = Rename;
        roleNames.UnionWith(world.NamesOfTravellers);
        saves.ReadAll<SavedAccount>(File, saved => Restore(saved, log));
        SaveAgain();
    }

    /// <summary>How many clients have signed in.</summary>
    public int SignedIn => accounts.Values.Count(account => account.Session is not null);

    /// <summary>The account that the credentials open, made if its name is new; null when they don't fit.</summary>
    public Account? Open(Credentials credentials)
    {
        if (accounts.TryGetValue(credentials.Account, out Account? known))
            return known.Accepts(credentials) ? known : null;
        if (credentials.Account.Length == 0 || (credentials.Password.Length == 0 && !credentials.HasLoginString))
            return null;

        var account = new Account(credentials);
        accounts.Add(account.Name, account);
        Save(account);
        return account;
    }

    /// <summary>Gives an account a new role; false when somebody has its name.</summary>
    public bool CreateRole(Account account, NewRole choice)
    {
        if (!roleNames.Add(choice.Name))
            return false;
        if (account.RoleIn(choice.Slot) is { } former)
            roleNames.Remove(former.Name);
        Begin(account, choice);
        Save(account);
        return true;
    }

    public void Save(Account account)
        => saves.Write(File + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(account.Name)))[..16], account.Save());

    /// <summary>Saves everybody who plays.</summary>
    public void SaveAll()
    {
        foreach (Account account in accounts.Values.Where(account => account.Session is not null))
            Save(account);
    }

    private bool Rename(Player role, string name)
    {
        if (!new NewRole(role.Slot, name, role.Job, role.Sex).IsSound(world.Constant("NameLength")) || !roleNames.Add(name))
            return false;
        roleNames.Remove(role.Name);
        role.Rename(name);
        return true;
    }

    private void SaveAgain()
    {
        SaveAll();
        world.After(BetweenSaves, SaveAgain);
    }

    private void Restore(SavedAccount saved, Action<string> log)
    {
        var account = new Account(saved);
        foreach (SavedRole role in saved.Roles)
            role.Restore(Begin(account, new NewRole(role.Slot, role.Name, role.Job, role.Sex)), log);
        roleNames.UnionWith(saved.Roles.Select(role => role.Name));
        accounts.Add(account.Name, account);
    }

    private Player Begin(Account account, NewRole choice)
    {
        var role = new Player(world, choice);
        account.Add(role);
        features.Begin(role);
        return role;
    }
}
