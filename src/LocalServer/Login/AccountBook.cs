using System.Linq;
using System.Security.Cryptography;
using System.Text;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.Saving;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Login;

/// <summary>All that outlasts the server: accounts with their roles, what travellers remember, and the notes of the world.</summary>
internal sealed class AccountBook
{
    private const string File = "account-";
    private const string World = "world";

    private static readonly TimeSpan BetweenSaves = TimeSpan.FromSeconds(5);

    private readonly GameWorld world;
    private readonly FeatureTable features;
    private readonly SaveFolder saves;
    private readonly Dictionary<string, Account> accounts = [];

    public AccountBook(GameWorld world, FeatureTable features, SaveFolder saves, Action<string> log)
    {
        (this.world, this.features, this.saves) = (world, features, saves);
        foreach (Traveller traveller in world.Rules.Get<Travellers>().GetAll())
            world.Add(traveller.CreateRole(world));
        saves.ReadAll<SavedAccount>(File, saved => Restore(saved, log));
        saves.ReadAll<SavedWorld>(World, saved => saved.Restore(world, log));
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
        if (world.IsTaken(choice.Name))
            return false;
        if (account.RoleIn(choice.Slot) is { } former)
            world.Forget(former);
        world.Add(Begin(account, choice));
        Save(account);
        return true;
    }

    public void Save(Account account)
        => saves.Write(File + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(account.Name)))[..16], account.Save());

    /// <summary>Saves everybody, since much can happen to those who are away.</summary>
    public void SaveAll()
    {
        foreach (Account account in accounts.Values)
            Save(account);
        saves.Write(World, SavedWorld.Of(world));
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
        accounts.Add(account.Name, account);
        foreach (Player role in account.Roles)
            world.Add(role);
    }

    private Player Begin(Account account, NewRole choice)
    {
        var role = new Player(world, choice);
        account.Add(role);
        features.Begin(role);
        return role;
    }
}
