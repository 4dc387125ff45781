/*
 * Keeps the accounts in memory by name and writes each one to its own file, with one more file for
 * the world. The constructor loads what can be read, saves it and starts a save pass that repeats
 * every five seconds. Sign-ins go through Open and new roles through CreateRole, and both save the
 * account at once; later changes wait for the next pass. Files that could not be read at the start
 * are tried again in Open and in each pass.
 */
using System.IO;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.Saving;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Login;

/// <summary>All that outlasts the server: accounts with their roles, what travellers remember, and the notes of the world.</summary>
internal sealed class AccountBook
{
    private const string File = "account-";
    private const string World = "world";

    private static readonly TimeSpan BetweenSaves = TimeSpan.FromSeconds(5);
    private static readonly TimeSpan BetweenWarnings = TimeSpan.FromMinutes(1);

    private readonly GameWorld world;
    private readonly SaveFolder saves;
    private readonly Dictionary<string, Account> accounts = [];
    private TimeSpan nextWarning;

    public AccountBook(GameWorld world, SaveFolder saves, Action<string> log)
    {
        (this.world, this.saves) = (world, saves);
        foreach (Traveller traveller in world.Rules.Get<Travellers>().GetAll())
            world.Add(traveller.CreateRole(world));
        saves.ReadAll<SavedAccount>(File, saved => Restore(saved, log));
        // Comes after the travellers and the readable accounts, so their roles are already in the
        // world when its notes are restored.
        saves.Read<SavedWorld>(World, saved => saved.Restore(world, log));
        SaveAll();
        world.Every(BetweenSaves, SaveAgain);
    }

    /// <summary>How many clients have signed in.</summary>
    public int SignedIn => accounts.Values.Count(account => account.Session is not null);

    /// <summary>The account that the credentials open, made if its name is new; null when they don't fit.</summary>
    public Account? Open(Credentials credentials)
    {
        // Must precede the lookup: an account whose file has become readable would otherwise look
        // like a new name.
        saves.ReadRest();
        if (accounts.TryGetValue(credentials.Account, out Account? known))
            return known.Accepts(credentials) ? known : null;
        // An unread file may hold this account with another password, so no new one is made in its
        // place. A login string of "0" counts as none.
        if (IsHeld(credentials) || credentials.Account.Length == 0 || (credentials.Password.Length == 0 && !credentials.HasLoginString))
            return null;

        var account = new Account(credentials, saves.Keeps);
        accounts.Add(account.Name, account);
        Save(account);
        return account;
    }

    /// <summary>To whom a role belongs; null for travellers.</summary>
    public Account? Of(Player role) => accounts.Values.FirstOrDefault(account => account.Roles.Contains(role));

    /// <summary>Whether another program holds the account's file, so that nobody knows yet what is in it.</summary>
    public bool IsHeld(Credentials credentials) => saves.IsUnread(FileOf(credentials.Account));

    /// <summary>Gives an account a new role; false when somebody has its name.</summary>
    public bool CreateRole(Account account, NewRole choice)
    {
        if (world.IsTaken(choice.Name))
            return false;
        // Look up the former role before Begin, which overwrites the slot; afterwards the account
        // no longer leads to it and it would stay in the world.
        if (account.RoleIn(choice.Slot) is { } former)
            world.Forget(former);
        world.Add(Begin(account, choice));
        Save(account);
        return true;
    }

    /// <summary>
    /// Writes the whole account and clears the change marks of its roles, so SaveChanges can skip
    /// it until something happens. If nothing is kept, the marks stay.
    /// </summary>
    public void Save(Account account)
    {
        if (!saves.Keeps)
            return;
        saves.Write(FileOf(account.Name), account.Save());
        foreach (Player role in account.Roles)
            role.HasChanged = false;
    }

    /// <summary>Saves everybody, whatever has happened.</summary>
    public void SaveAll()
    {
        if (!saves.Keeps)
            return;
        foreach (Account account in accounts.Values)
            Save(account);
        saves.Write(World, SavedWorld.Of(world));
    }

    /// <summary>
    /// The first 16 hex digits of the hash make a valid file name from any account name. Another
    /// formula would no longer find existing files.
    /// </summary>
    private static string FileOf(string account) => File + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(account)))[..16];

    private bool SaveAgain()
    {
        saves.ReadRest();
        if (saves.Keeps)
            SaveChanges();
        if (saves.Forgets && ServerLoop.Now >= nextWarning)
        {
            nextWarning = ServerLoop.Now + BetweenWarnings;
            foreach (Player player in world.Players)
                Notices.Tell(player, "sys_not_saved");
        }
        return true;
    }

    /// <summary>Much can happen to those who are away, too.</summary>
    private void SaveChanges()
    {
        // A role that is being played counts as changed in each pass, even without a mark.
        foreach (Account account in accounts.Values.Where(account => account.Roles.Any(static role => role.IsPlayed || role.HasChanged) || saves.Lacks(FileOf(account.Name))))
            Save(account);
        saves.Write(World, SavedWorld.Of(world));
    }

    private void Restore(SavedAccount saved, Action<string> log)
    {
        if (accounts.ContainsKey(saved.Name))
            throw new InvalidDataException($"{saved.Name} has another file");
        var account = new Account(saved);
        foreach (SavedRole role in saved.Roles)
            role.Restore(Begin(account, new NewRole(role.Slot, role.Name, role.Job, role.Sex)), log);
        // Registered only after all roles are restored, so a failure above leaves neither the
        // account nor its roles behind.
        accounts.Add(account.Name, account);
        foreach (Player role in account.Roles)
            world.Add(role);
    }

    /// <summary>
    /// Fills the account's slot but leaves adding the role to the world to the caller.
    /// </summary>
    private Player Begin(Account account, NewRole choice)
    {
        var role = new Player(world, choice);
        account.Add(role);
        role.Begin();
        return role;
    }
}
