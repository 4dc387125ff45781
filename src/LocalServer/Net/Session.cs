using System.IO;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Data.Protocol;
using Orrin.Framework.Net.Messages;
using Orrin.LocalServer.Login;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Net;

/// <summary>What the server knows of one client while it is connected.</summary>
internal sealed class Session(Connection connection, Lobby lobby, FeatureTable features, GameWorld world, Action<string> log)
{
    private int _describedVersion;
    private TimeSpan _heard = ServerLoop.Now;
    private TimeSpan _chooses = ServerLoop.Now;

    /// <summary>The account, once the client has proved that it is its own.</summary>
    public Account? Account { get; set; }

    /// <summary>The role in the world, or null.</summary>
    public Player? Player { get; private set; }

    /// <summary>Whether it has said anything yet that only clients say.</summary>
    public bool IsClient { get; set; }

    /// <summary>How often he couldn't sign in.</summary>
    public int Guesses { get; set; }

    /// <summary>What he still waits for. Nothing that he says is heard before.</summary>
    public Task Pending { get; set; } = Task.CompletedTask;

    /// <summary>Nobody waits for answers any more.</summary>
    public CancellationToken Ended => connection.Ended;

    public bool HasEnded { get; private set; }

    public Lobby Lobby => lobby;

    public FeatureTable Features => features;

    /// <summary>Sends a message, and before it the descriptions that it may need.</summary>
    public void Send(byte[] message)
    {
        if (Account is not null && _describedVersion != world.Descriptions.Version)
        {
            _describedVersion = world.Descriptions.Version;
            connection.Send(ServerMessages.PropertyTable(world.Descriptions));
            connection.Send(ServerMessages.RecordTable(world.Descriptions));
        }
        connection.Send(message);
    }

    /// <summary>Says no to a request; the client stays.</summary>
    public void Refuse(EmLoginErrCode reason) => Send(ServerMessages.ErrorCode((int)reason));

    /// <summary>Says why, and ends the connection.</summary>
    public void Dismiss(EmLoginErrCode reason)
    {
        Refuse(reason);
        Close();
    }

    /// <summary>Brings a role of the account into the world.</summary>
    public void Play(Player role)
    {
        Player = role;
        features.Arrive(role);
        role.Join(this);
    }

    /// <summary>Takes the role out of the world and shows the account's roles again.</summary>
    public void ChangeRole()
    {
        Player?.Quit();
        Player = null;
        _chooses = ServerLoop.Now;
        Send(ServerMessages.ExitScene());
        Send(ServerMessages.LoginSucceed(Account!, world.Now));
    }

    /// <summary>
    /// Answers a message, and is done when that is. Whatever is wrong with it concerns this client alone. Who doesn't begin as a client
    /// does is none: a web page can have a browser send messages, but only behind a request.
    /// </summary>
    public Task Receive(byte[] message)
    {
        _heard = ServerLoop.Now;
        if (HasEnded)
            return Task.CompletedTask;
        try
        {
            IsClient |= ClientMessages.Answer(this, message);
        }
        catch (InvalidDataException error)
        {
            log($"{Name} sent a {(GlobalClineMsgId)message[0]} that makes no sense: {error.Message}");
        }
        if (!IsClient)
            Close();
        return Pending;
    }

    /// <summary>The client has gone, or is no longer wanted.</summary>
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

    /// <summary>Ends the connection in good order.</summary>
    public void Close()
    {
        End();
        connection.Close();
    }

    /// <summary>
    /// Ends the connection of a player of whom nothing has been heard for a while, and of somebody who chooses no role while
    /// others wait for his place.
    /// </summary>
    public void CloseIfIdle()
    {
        if (Player is not null
            ? ServerLoop.Now > _heard + Doorkeeper.LongestSilence
            : Account is not null && lobby.IsFull && ServerLoop.Now > _chooses + Doorkeeper.LongestChoice)
            Close();
    }

    /// <summary>He has shown whose account he wants, and needn't make room for strangers.</summary>
    public void Stay() => connection.Stay();

    /// <summary>Breaks the connection off.</summary>
    public void Cut() => connection.Cut();

    private string Name => Player?.Name ?? Account?.Name ?? "A client";
}
