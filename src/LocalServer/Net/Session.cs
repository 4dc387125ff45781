using System.IO;
using Orrin.Framework.Net.Messages;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.Login;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Net;

/// <summary>What the server knows of one client while it is connected.</summary>
internal sealed class Session(Connection connection, Lobby lobby, FeatureTable features, GameWorld world, Action<string> log)
{
    private static readonly TimeSpan LongestSilence = TimeSpan.FromMinutes(1);
    private static readonly TimeSpan LongestChoice = TimeSpan.FromMinutes(3);

    private int describedVersion;
    private bool isClient;

    /// <summary>What he says while something is worked out for him; null when he waits for nothing.</summary>
    private Queue<byte[]>? held;
    private TimeSpan heard = ServerLoop.Now;
    private TimeSpan chooses = ServerLoop.Now;

    /// <summary>The account, once the client has proved that it is its own.</summary>
    public Account? Account { get; set; }

    /// <summary>The role in the world, or null.</summary>
    public Player? Player { get; private set; }

    /// <summary>How often he couldn't sign in.</summary>
    public int Refusals { get; set; }

    public bool HasEnded { get; private set; }

    public Lobby Lobby => lobby;

    public FeatureTable Features => features;

    /// <summary>Sends a message, and before it the descriptions that it may need.</summary>
    public void Send(byte[] message)
    {
        if (Account is not null && describedVersion != world.Descriptions.Version)
        {
            describedVersion = world.Descriptions.Version;
            connection.Send(ServerMessages.PropertyTable(world.Descriptions));
            connection.Send(ServerMessages.RecordTable(world.Descriptions));
        }
        connection.Send(message);
    }

    /// <summary>Says no to a request; the client stays.</summary>
    public void Refuse(LoginError reason) => Send(ServerMessages.ErrorCode((int)reason));

    /// <summary>Says why, and ends the connection.</summary>
    public void Dismiss(LoginError reason)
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
        chooses = ServerLoop.Now;
        Send(ServerMessages.ExitScene());
        Send(ServerMessages.LoginSucceed(Account!, world.Now));
    }

    /// <summary>
    /// Answers a message. Whatever is wrong with it concerns this client alone. Who doesn't begin as a client does is none: a web page can have a browser send
    /// messages, but only behind a request.
    /// </summary>
    public void Receive(byte[] message)
    {
        heard = ServerLoop.Now;
        if (HasEnded)
            return;
        if (held is not null)
        {
            held.Enqueue(message);
            return;
        }
        try
        {
            isClient |= ClientMessages.Answer(this, message);
        }
        catch (InvalidDataException error)
        {
            log($"{Name} sent a {(GlobalClineMsgId)message[0]} that makes no sense: {error.Message}");
        }
        CloseUnlessClient();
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

    /// <summary>Whatever he says from now on waits for <see cref="GoOn"/>.</summary>
    public void Wait() => held = new();

    public void GoOn()
    {
        (Queue<byte[]> all, held) = (held!, null);
        foreach (byte[] message in all)
            Receive(message);
    }

    /// <summary>Ends the connection of a player of whom nothing has been heard for a while, and of somebody who chooses no role while others wait for his place.</summary>
    public void CloseIfIdle()
    {
        if (Player is not null ? ServerLoop.Now > heard + LongestSilence : Account is not null && lobby.IsFull && ServerLoop.Now > chooses + LongestChoice)
            Close();
    }

    /// <summary>Ends the connection of somebody who says nothing, or nothing that a client begins with.</summary>
    public void CloseUnlessClient()
    {
        if (!isClient)
            Close();
    }

    /// <summary>Breaks the connection off.</summary>
    public void Cut() => connection.Cut();

    private string Name => Player?.Name ?? Account?.Name ?? "A client";
}
