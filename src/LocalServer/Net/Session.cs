using System.IO;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Data.Protocol;
using Orrin.Framework.Net.Messages;
using Orrin.LocalServer.Login;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Net;

/// <summary>The state of a connected client.</summary>
internal sealed class Session(Connection connection, Lobby lobby, FeatureTable features, GameWorld world, Action<string> log)
{
    private int _sentVersion;
    private TimeSpan _lastMessageTime = ServerLoop.Now;
    private TimeSpan _roleChoiceStart;

    /// <summary>The account; null while the client isn't signed in.</summary>
    public Account? Account { get; set; }

    /// <summary>The role that is being played, or null.</summary>
    public Player? Player { get; private set; }

    /// <summary>Whether the client has sent a message that only clients of the game send.</summary>
    public bool IsClient { get; set; }

    public int WrongPasswordCount { get; set; }

    /// <summary>The handling of the client's sign-in. Its next message waits until this is done.</summary>
    public Task Pending { get; set; } = Task.CompletedTask;

    /// <summary>Cancelled when the connection ends, or a few seconds later.</summary>
    public CancellationToken Ended => connection.Ended;

    public bool HasEnded { get; private set; }

    public Lobby Lobby => lobby;

    public FeatureTable Features => features;

    /// <summary>Sends a message. Before it, a client that has signed in gets new names of properties and records.</summary>
    public void Send(byte[] message)
    {
        if (Account is not null && _sentVersion != world.Descriptions.Version)
        {
            _sentVersion = world.Descriptions.Version;
            connection.Send(ServerMessages.PropertyTable(world.Descriptions));
            connection.Send(ServerMessages.RecordTable(world.Descriptions));
        }
        connection.Send(message);
    }

    public void Refuse(EmLoginErrCode reason) => Send(ServerMessages.ErrorCode((int)reason));

    /// <summary>Tells the client the reason, and ends the connection.</summary>
    public void CloseWith(EmLoginErrCode reason)
    {
        Refuse(reason);
        Close();
    }

    /// <summary>Lets a role of the account enter the world.</summary>
    public void Play(Player role)
    {
        Player = role;
        features.EnterWorld(role);
        role.EnterWorld(this);
    }

    /// <summary>Takes the role out of the world. The client shows the list of roles again.</summary>
    public void ChangeRole()
    {
        Player?.Quit();
        Player = null;
        Send(ServerMessages.ExitScene());
        LetChooseRole();
    }

    /// <summary>Sends the account's roles. From now on, the player has limited time to choose one while others wait.</summary>
    public void LetChooseRole()
    {
        _roleChoiceStart = ServerLoop.Now;
        Send(ServerMessages.LoginSucceed(Account!, world.Now));
    }

    /// <summary>
    /// Handles a message. The task is done when the handling is. An invalid message is logged and ignored. If the first message isn't one
    /// that only clients send, the connection is ended: a web page could make a browser send messages too, but always with the head of a
    /// web request in front.
    /// </summary>
    public Task Receive(byte[] message)
    {
        _lastMessageTime = ServerLoop.Now;
        if (HasEnded)
            return Task.CompletedTask;
        try
        {
            IsClient |= ClientMessages.Handle(this, message);
        }
        catch (InvalidDataException error)
        {
            log($"{Name} sent a message {(GlobalClineMsgId)message[0]} that is invalid: {error.Message}");
        }
        if (!IsClient)
            Close();
        return Pending;
    }

    /// <summary>Takes the role out of the world, and signs the client out.</summary>
    public void End()
    {
        if (HasEnded)
            return;
        HasEnded = true;
        Player?.Quit();
        Player = null;
        lobby.Leave(this);
        Account = null;
    }

    /// <summary>Ends the connection after everything has been sent, or after a few seconds.</summary>
    public void Close()
    {
        End();
        connection.Close();
    }

    /// <summary>
    /// Ends the connection if the client of a player has been silent for too long, or if the player takes too long to choose a role while
    /// others wait.
    /// </summary>
    public void CloseIfIdle()
    {
        if (Player is not null
            ? ServerLoop.Now > _lastMessageTime + ConnectionListener.IdleTimeout
            : Account is not null && lobby.IsFull && ServerLoop.Now > _roleChoiceStart + ConnectionListener.RoleChoiceTimeout)
            Close();
    }

    public void Trust() => connection.Trust();

    public void Abort() => connection.Abort();

    private string Name => Player?.Name ?? Account?.Name ?? "A client";
}
