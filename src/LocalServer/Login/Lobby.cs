using System.Linq;
using System.Threading.Tasks;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Login;

/// <summary>Signs clients in, lets them wait while the server is full, and creates and deletes their roles.</summary>
internal sealed class Lobby(GameWorld world, AccountStore accounts, int capacity, int maxQueueLength)
{
    private readonly List<QueuedClient> _queue = [];

    /// <summary>Whether clients are waiting in the queue.</summary>
    public bool IsFull => _queue.Count > 0;

    private sealed record QueuedClient(Session Session, Account Account, string Role)
    {
        public bool HasWaited { get; set; }
    }

    /// <summary>Signs a client in, at once or when there is room for it.</summary>
    /// <param name="role">The role to continue with; empty if there is none.</param>
    public async Task SignIn(Session session, Credentials credentials, string role)
    {
        if (session.Account is not null || _queue.Exists(queued => queued.Session == session))
        {
            session.Refuse(EmLoginErrCode.MGS_ERR_REPEAT_LOGIN);
            return;
        }
        if (FindTicket(credentials.LoginString) is (var ticketRole, var enter) && accounts.OwnerOf(ticketRole) is { } owner
            && owner.Name == credentials.Account)
        {
            world.Tickets.Remove(credentials.LoginString);
            ticketRole.Ticket = credentials.LoginString;
            EnterWithTicket(session, owner, ticketRole, enter);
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

        // If the account still has a session, such as after a lost connection, the new one replaces it and isn't put at the end of the
        // queue.
        int index = account.Session is not null ? 0 : _queue.FindIndex(queued => queued.Account == account);
        Session? previous = account.Session ?? (index < 0 ? null : _queue[index].Session);
        _queue.Insert(index < 0 ? _queue.Count : index, new QueuedClient(session, account, role));
        previous?.CloseWith(EmLoginErrCode.MSG_ERR_KICK_ASSEMBLY_LINE);
        Advance();
    }

    /// <summary>A ticket takes its role to a battle once. After that, it can only sign the same role in again.</summary>
    private (Player Role, Action Enter)? FindTicket(string ticket) =>
        world.Tickets.TryGetValue(ticket, out var unused) ? unused
        : ticket.Length > 0 && world.Roles.FirstOrDefault(role => role.Ticket == ticket) is { } role ? (role, static () => { })
        : null;

    private static void EnterWithTicket(Session session, Account account, Player role, Action enter)
    {
        session.Trust();
        account.Session?.Close();
        (account.Session, session.Account) = (session, account);
        enter();
        session.Play(role);
    }

    /// <summary>Signs a client out, or takes it out of the queue.</summary>
    public void Leave(Session session)
    {
        _queue.RemoveAll(queued => queued.Session == session);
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

    /// <summary>Deletes a role of the account, or restores a deleted one.</summary>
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
            QueuedClient next = _queue[0];
            _queue.RemoveAt(0);
            Admit(next);
        }
        if (_queue.Count > maxQueueLength)
        {
            // When this client has left, the others get their positions.
            _queue[^1].Session.CloseWith(EmLoginErrCode.MGS_ERR_QUEUE_FULL);
            return;
        }
        foreach ((int index, QueuedClient queued) in _queue.Index())
        {
            queued.HasWaited = true;
            queued.Session.Send(ServerMessages.Queue(index + 1));
        }
    }

    private void Admit(QueuedClient queued)
    {
        (Session session, Account account, string roleName) = queued;
        if (queued.HasWaited)
            session.Send(ServerMessages.Queue(0));
        account.Session = session;
        session.Account = account;
        foreach (Player owned in account.Roles)
            owned.Ticket = "";
        if (account.Role(roleName) is { } role)
        {
            session.Play(role);
            return;
        }
        session.LetChooseRole();
        if (accounts.HasLostRoles(account))
            session.Refuse(EmLoginErrCode.MGS_ERR_GET_ROLES_FAILED);
    }
}
