using System.Linq;
using System.Threading.Tasks;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Login;

/// <summary>Everything before the world: accounts, the queue of a full server, roles.</summary>
internal sealed class Lobby(GameWorld world, AccountStore accounts, int capacity, int longestQueue)
{
    private readonly List<Arrival> _queue = [];

    /// <summary>Whether somebody waits for a place.</summary>
    public bool IsFull => _queue.Count > 0;

    private sealed record Arrival(Session Session, Account Account, string Role)
    {
        public bool HasWaited { get; set; }
    }

    /// <summary>Signs a client in, and straight into its role if it names one that the account has.</summary>
    public async Task SignIn(Session session, Credentials credentials, string role)
    {
        if (session.Account is not null || _queue.Exists(arrival => arrival.Session == session))
        {
            session.Refuse(EmLoginErrCode.MGS_ERR_REPEAT_LOGIN);
            return;
        }
        if (Redeem(credentials.LoginString) is (var guest, var enter) && accounts.OwnerOf(guest) is { } owner
            && owner.Name == credentials.Account)
        {
            guest.Ticket = credentials.LoginString;
            LetIn(session, owner, guest, enter);
            return;
        }

        Account? account = await accounts.Open(credentials, session.Ended);
        if (session.HasEnded)
            return;
        if (account is null)
        {
            session.Refuse(EmLoginErrCode.CAS_ERR_ACCOUNT_PSWD_NOT_MATCH);
            if (++session.WrongPasswordCount == ConnectionListener.MaxWrongPasswords)
                session.Close();
            return;
        }
        session.Trust();

        // Whoever comes back after a lost connection takes the place of the old one, in the game or in the queue, not the end of the queue.
        int place = account.Session is not null ? 0 : _queue.FindIndex(arrival => arrival.Account == account);
        Session? earlier = account.Session ?? (place < 0 ? null : _queue[place].Session);
        _queue.Insert(place < 0 ? _queue.Count : place, new Arrival(session, account, role));
        earlier?.CloseWith(EmLoginErrCode.MSG_ERR_KICK_ASSEMBLY_LINE);
        Advance();
    }

    /// <summary>A ticket leads there once. After that it only leads back, for somebody who has lost his connection there.</summary>
    private (Player Guest, Action Enter)? Redeem(string ticket) =>
        world.Tickets.Remove(ticket, out var unused) ? unused
        : ticket.Length > 0 && world.Roles.FirstOrDefault(role => role.Ticket == ticket) is { } guest ? (guest, static () => { })
        : null;

    /// <summary>Leads somebody with a ticket straight to where it says.</summary>
    private static void LetIn(Session session, Account account, Player role, Action enter)
    {
        session.Trust();
        account.Session?.Close();
        (account.Session, session.Account) = (session, account);
        enter();
        session.Play(role);
    }

    /// <summary>Forgets a client that has gone, and lets the next one in.</summary>
    public void Leave(Session session)
    {
        _queue.RemoveAll(arrival => arrival.Session == session);
        if (session.Account is { } account)
        {
            account.Session = null;
            accounts.SaveSoon();
        }
        Advance();
    }

    public void CreateRole(Session session, NewRole choice)
    {
        Account account = session.Account!;
        Player? former = account.RoleInSlot(choice.Slot);
        if (!choice.IsValid(world.Constant("CreateRoleNameLength")) || former is { IsDeleted: false })
            session.Refuse(EmLoginErrCode.MGS_ERR_CREATE_ROLE_FAILED);
        else if (!accounts.CreateRole(account, choice))
            session.Refuse(EmLoginErrCode.MGS_ERR_ROLE_DUPLICATE);
        else
            session.Send(ServerMessages.LoginSucceed(account, world.Now));
    }

    /// <summary>Deletes a role of the account, or brings a deleted one back.</summary>
    public void DeleteRole(Session session, string name, bool isDeleted = true)
    {
        Account account = session.Account!;
        if (account.Role(name, !isDeleted) is not { } role)
        {
            session.Refuse(EmLoginErrCode.MGS_ERR_DELETE_ROLE_FAILED);
            return;
        }

        role.IsDeleted = isDeleted;
        accounts.SaveSoon();
        session.Send(ServerMessages.LoginSucceed(account, world.Now));
    }

    private void Advance()
    {
        while (_queue.Count > 0 && accounts.SignedInCount < capacity)
        {
            Arrival next = _queue[0];
            _queue.RemoveAt(0);
            Admit(next);
        }
        if (_queue.Count > longestQueue)
        {
            // When he has left, the others hear their places.
            _queue[^1].Session.CloseWith(EmLoginErrCode.MGS_ERR_QUEUE_FULL);
            return;
        }
        foreach ((int index, Arrival arrival) in _queue.Index())
        {
            arrival.HasWaited = true;
            arrival.Session.Send(ServerMessages.Queue(index + 1));
        }
    }

    private void Admit(Arrival arrival)
    {
        (Session session, Account account, string roleName) = arrival;
        if (arrival.HasWaited)
            session.Send(ServerMessages.Queue(0));
        account.Session = session;
        session.Account = account;
        foreach (Player one in account.Roles)
            one.Ticket = "";
        if (account.Role(roleName) is { } role)
        {
            session.Play(role);
            return;
        }
        session.Send(ServerMessages.LoginSucceed(account, world.Now));
        if (accounts.HasLostRoles(account))
            session.Refuse(EmLoginErrCode.MGS_ERR_GET_ROLES_FAILED);
    }
}
