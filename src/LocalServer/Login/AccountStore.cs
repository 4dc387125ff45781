using System.IO;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using System.Threading;
using System.Threading.Tasks;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.Saving;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Login;

/// <summary>Loads and saves accounts with their roles, the data of travellers, and the notes of the world.</summary>
internal sealed class AccountStore
{
    private const string AccountPrefix = "account-";
    private const string WorldDocument = "world";

    private static readonly TimeSpan s_saveInterval = TimeSpan.FromSeconds(5);
    private static readonly TimeSpan s_saveDelay = TimeSpan.FromSeconds(1);
    private static readonly TimeSpan s_warningInterval = TimeSpan.FromMinutes(1);

    private readonly GameWorld _world;
    private readonly SaveFile _saves;
    private readonly Action<string> _log;
    private readonly Dictionary<string, Account> _accounts = [];
    private readonly SemaphoreSlim _signInLock = new(1);
    private TimeSpan _nextWarning;
    private bool _isSavePlanned;

    public AccountStore(GameWorld world, SaveFile saves, Action<string> log)
    {
        (_world, _saves, _log) = (world, saves, log);
        foreach (Traveller traveller in world.Rules.Get<Travellers>().GetAll())
            world.AddRole(traveller.CreateRole(world));
        saves.Read<SavedAccount>(AccountPrefix, Restore);
        saves.Read<SavedWorld>(WorldDocument, saved => saved.Restore(world, log));
        Save();
        world.Every(s_saveInterval, SaveAndWarn);
    }

    /// <summary>How many clients are signed in.</summary>
    public int SignedInCount => _accounts.Values.Count(account => account.Session is not null);

    /// <summary>
    /// The account for these credentials, created if its name is new; null if they are wrong. Checking a password takes a processor a
    /// while. That happens outside the server's thread and for one account at a time, so that the other processors are free for players.
    /// </summary>
    public async Task<Account?> Open(Credentials credentials, CancellationToken end)
    {
        await _signInLock.WaitAsync(end);
        try
        {
            if (_accounts.TryGetValue(credentials.Account, out Account? existing))
                return await Task.Run(() => existing.Accepts(credentials), end) ? existing : null;
            if (credentials.Account.Length is 0 or > ConnectionListener.MaxNameLength
                || (credentials.Password.Length == 0 && !credentials.HasLoginString))
                return null;
            Account account = await Task.Run(() => new Account(credentials, _saves.IsWritable), end);
            _accounts.Add(account.Name, account);
            return account;
        }
        finally
        {
            _signInLock.Release();
        }
    }

    /// <summary>The account of a role; null for travellers.</summary>
    public Account? OwnerOf(Player role) => _accounts.Values.FirstOrDefault(account => account.Roles.Contains(role));

    /// <summary>Whether an account has no roles because its saved data couldn't be read.</summary>
    public bool HasLostRoles(Account account) => account.Roles.Count == 0 && _saves.HasLostDocument(NameOf(account.Name));

    /// <summary>Creates a role in an account. False if the name is taken.</summary>
    public bool CreateRole(Account account, NewRole choice)
    {
        // A role that replaces a deleted one may have the same name.
        Player? former = account.RoleInSlot(choice.Slot);
        if (_world.IsTaken(choice.Name, former))
            return false;
        if (former is not null)
            _world.RemoveRole(former);
        _world.AddRole(AddNewRole(account, choice));
        SaveSoon();
        return true;
    }

    /// <summary>Saves everything that has changed, including roles that are offline. Accounts without roles aren't saved.</summary>
    public void Save()
    {
        _isSavePlanned = false;
        if (!_saves.IsWritable)
            return;
        Account[] changed =
            [.. _accounts.Values.Where(static account => account.Roles.Any(static role => role.IsOnline || role.HasChanged))];
        _saves.Write([.. changed.Select(static account => (NameOf(account.Name), (object)account.Save())),
            (WorldDocument, SavedWorld.Of(_world))]);
        foreach (Player role in changed.SelectMany(static account => account.Roles))
            role.HasChanged = false;
    }

    /// <summary>
    /// Saves after a moment, so that several calls can share a save: the server stands still while the data is prepared.
    /// </summary>
    public void SaveSoon()
    {
        if (!_isSavePlanned)
            _world.After(s_saveDelay, Save);
        _isSavePlanned = true;
    }

    private static string NameOf(string account) =>
        AccountPrefix + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(account)))[..16];

    private bool SaveAndWarn()
    {
        Save();
        if (_saves.LosesChanges && ServerLoop.Now >= _nextWarning)
        {
            _nextWarning = ServerLoop.Now + s_warningInterval;
            foreach (Player player in _world.Players)
                Notices.Show(player, "sys_not_saved");
        }
        return true;
    }

    private void Restore(SavedAccount saved)
    {
        if (_accounts.ContainsKey(saved.Name))
            throw new InvalidDataException($"{saved.Name} is there already");
        var account = new Account(saved);
        foreach (SavedRole role in saved.Roles)
            role.Restore(AddNewRole(account, new NewRole(role.Slot, role.Name, role.Job, role.Sex)), _log);
        _accounts.Add(account.Name, account);
        foreach (Player role in account.Roles)
            _world.AddRole(role);
    }

    private Player AddNewRole(Account account, NewRole choice)
    {
        var role = new Player(_world, choice);
        account.Add(role);
        role.Initialize();
        return role;
    }
}
