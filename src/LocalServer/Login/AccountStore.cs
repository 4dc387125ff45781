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

/// <summary>All that outlasts the server: accounts with their roles, what travellers remember, and the notes of the world.</summary>
internal sealed class AccountStore
{
    private const string Beginning = "account-";
    private const string World = "world";

    private static readonly TimeSpan s_betweenSaves = TimeSpan.FromSeconds(5);
    private static readonly TimeSpan s_soon = TimeSpan.FromSeconds(1);
    private static readonly TimeSpan s_betweenWarnings = TimeSpan.FromMinutes(1);

    private readonly GameWorld _world;
    private readonly SaveFile _saves;
    private readonly Action<string> _log;
    private readonly Dictionary<string, Account> _accounts = [];
    private readonly SemaphoreSlim _turn = new(1);
    private TimeSpan _nextWarning;
    private bool _isToSave;

    public AccountStore(GameWorld world, SaveFile saves, Action<string> log)
    {
        (_world, _saves, _log) = (world, saves, log);
        foreach (Traveller traveller in world.Rules.Get<Travellers>().GetAll())
            world.AddRole(traveller.CreateRole(world));
        saves.Read<SavedAccount>(Beginning, Restore);
        saves.Read<SavedWorld>(World, saved => saved.Restore(world, log));
        Save();
        world.Every(s_betweenSaves, SaveAgain);
    }

    /// <summary>How many clients have signed in.</summary>
    public int SignedInCount => _accounts.Values.Count(account => account.Session is not null);

    /// <summary>
    /// The account that the credentials open, made if its name is new; null when they don't fit. To try them takes a processor a while. The
    /// world goes on meanwhile, and only one is tried at a time, so that the others are there for who plays.
    /// </summary>
    public async Task<Account?> Open(Credentials credentials, CancellationToken end)
    {
        await _turn.WaitAsync(end);
        try
        {
            if (_accounts.TryGetValue(credentials.Account, out Account? known))
                return await Task.Run(() => known.Accepts(credentials), end) ? known : null;
            if (credentials.Account.Length is 0 or > ConnectionListener.MaxNameLength
                || (credentials.Password.Length == 0 && !credentials.HasLoginString))
                return null;
            Account account = await Task.Run(() => new Account(credentials, _saves.IsWritable), end);
            _accounts.Add(account.Name, account);
            return account;
        }
        finally
        {
            _turn.Release();
        }
    }

    /// <summary>To whom a role belongs; null for travellers.</summary>
    public Account? OwnerOf(Player role) => _accounts.Values.FirstOrDefault(account => account.Roles.Contains(role));

    /// <summary>Whether somebody finds none of his roles because they couldn't be read.</summary>
    public bool HasLostRoles(Account account) => account.Roles.Count == 0 && _saves.HasLostDocument(NameOf(account.Name));

    /// <summary>Gives an account a new role; false when somebody has its name.</summary>
    public bool CreateRole(Account account, NewRole choice)
    {
        // Whoever begins anew in the place of a role that he has given up may keep its name.
        Player? former = account.RoleInSlot(choice.Slot);
        if (_world.IsTaken(choice.Name) && former?.Name != choice.Name)
            return false;
        if (former is not null)
            _world.RemoveRole(former);
        _world.AddRole(Begin(account, choice));
        SaveSoon();
        return true;
    }

    /// <summary>
    /// Saves all that has changed. Much can happen to those who are away, too. An account without roles isn't worth a place.
    /// </summary>
    public void Save()
    {
        _isToSave = false;
        if (!_saves.IsWritable)
            return;
        Account[] changed =
            [.. _accounts.Values.Where(static account => account.Roles.Any(static role => role.IsOnline || role.HasChanged))];
        _saves.Write([.. changed.Select(static account => (NameOf(account.Name), (object)account.Save())), (World, SavedWorld.Of(_world))]);
        foreach (Player role in changed.SelectMany(static account => account.Roles))
            role.HasChanged = false;
    }

    /// <summary>Saves earlier than usual. All wait while that is prepared, so many who come and go are saved together.</summary>
    public void SaveSoon()
    {
        if (!_isToSave)
            _world.After(s_soon, Save);
        _isToSave = true;
    }

    private static string NameOf(string account) =>
        Beginning + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(account)))[..16];

    private bool SaveAgain()
    {
        Save();
        if (_saves.LosesChanges && ServerLoop.Now >= _nextWarning)
        {
            _nextWarning = ServerLoop.Now + s_betweenWarnings;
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
            role.Restore(Begin(account, new NewRole(role.Slot, role.Name, role.Job, role.Sex)), _log);
        _accounts.Add(account.Name, account);
        foreach (Player role in account.Roles)
            _world.AddRole(role);
    }

    private Player Begin(Account account, NewRole choice)
    {
        var role = new Player(_world, choice);
        account.Add(role);
        role.Initialize();
        return role;
    }
}
