/*
 * Turns the bytes of one client message into calls on the session, its lobby, its player or its
 * features. Handle looks up the first byte in a table, compares the session's progress with the
 * stage that the entry demands, and passes a reader placed behind that byte to the handler.
 * Handlers read their fields strictly in the order in which they were sent, so a field that isn't
 * needed must still be read or skipped. Content that can't be accepted ends in an
 * InvalidDataException or in a refusal sent to the client.
 */
using System.IO;
using Orrin.Data.Protocol;
using Orrin.Framework.Net.Messages;
using Orrin.LocalServer.Login;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Net;

/// <summary>Reads and handles the messages that clients send to the game server.</summary>
internal static class ClientMessages
{
    private const int VerificationBytes = 16;
    private const float MaxCoordinate = 4096;

    private static readonly Dictionary<GlobalClineMsgId, (Stage Stage, Action<Session, MessageReader> Handle)> s_handlers = new()
    {
        [GlobalClineMsgId.CLIENT_LOGIN] = (Stage.Connected, SignIn),

        [GlobalClineMsgId.CLIENT_CHOOSE_ROLE] = (Stage.SignedIn, ChooseRole),
        [GlobalClineMsgId.CLIENT_CREATE_ROLE] = (Stage.SignedIn, CreateRole),
        [GlobalClineMsgId.CLIENT_DELETE_ROLE] = (Stage.SignedIn, (session, message) => session.Lobby.DeleteRole(session, message.Name())),
        [GlobalClineMsgId.CLIENT_REVIVE_ROLE] =
            (Stage.SignedIn, (session, message) => session.Lobby.DeleteRole(session, message.Name(), isDeleted: false)),

        [GlobalClineMsgId.CLIENT_READY] = (Stage.Playing, (session, _) => session.Features.SceneLoaded(session.Player!)),
        [GlobalClineMsgId.CLIENT_REQUEST_MOVE] = (Stage.Playing, Move),
        [GlobalClineMsgId.CLIENT_SPEECH] = (Stage.Playing, Speak),
        [GlobalClineMsgId.CLIENT_CUSTOM] = (Stage.Playing, Custom),

        [GlobalClineMsgId.CLIENT_BEAT] = (Stage.Connected, (session, _) => session.Send(ServerMessages.Idle())),
        [GlobalClineMsgId.CLIENT_TRACERT] = (Stage.Connected, Trace),
    };

    /// <summary>
    /// The order matters, because Handle compares these values with &gt;=.
    /// </summary>
    private enum Stage
    {
        Connected,
        SignedIn,
        Playing,
    }

    /// <summary>Handles a message. False if there is no handler for it. Throws if it is invalid, or not allowed at the moment.</summary>
    public static bool Handle(Session session, byte[] message)
    {
        // The message needs at least one byte here; Connection drops empty frames before it passes
        // messages on.
        if (!s_handlers.TryGetValue((GlobalClineMsgId)message[0], out (Stage Stage, Action<Session, MessageReader> Handle) handler))
            return false;
        Stage stage = session.Player is not null ? Stage.Playing : session.Account is not null ? Stage.SignedIn : Stage.Connected;
        // SignedIn must match exactly, while the other stages are minimums. A player in the world
        // can still send CLIENT_BEAT (Playing >= Connected), but not CLIENT_CREATE_ROLE, which
        // would change roles during play.
        bool isAllowed = handler.Stage == Stage.SignedIn ? stage == Stage.SignedIn : stage >= handler.Stage;
        if (!isAllowed)
        {
            // After a lost connection, the client may send movements before it has signed in again. They must not end the new connection.
            session.IsClient = true;
            throw new InvalidDataException(
                $"it is {stage.ToString().ToLowerInvariant()}, not {handler.Stage.ToString().ToLowerInvariant()}");
        }

        var reader = new MessageReader(message);
        reader.Byte();
        handler.Handle(session, reader);
        return true;
    }

    private static void SignIn(Session session, MessageReader message)
    {
        message.Int();
        message.Skip(VerificationBytes);
        string account = message.Text();
        string password = message.Text();
        string loginString = message.Text();
        message.Int();
        message.Byte();
        for (int skipped = 0; skipped < 3; skipped++)
            message.Text();
        // The role name is the last field and is read before the lobby is called. Signing in may
        // wait for a password check, so the session keeps the task.
        session.Pending = session.Lobby.SignIn(session, new Credentials(account, password, loginString), role: message.Wide());
    }

    private static void ChooseRole(Session session, MessageReader message)
    {
        if (session.Account!.Role(message.Name()) is { } role)
            session.Play(role);
        else
            session.Refuse(EmLoginErrCode.MGS_ERR_LOAD_ROLE_FAILED);
    }

    private static void CreateRole(Session session, MessageReader message)
    {
        int slot = message.Int();
        string name = message.Name();
        // Needs two leading integers and ignores further values. Their ranges are checked later,
        // by NewRole.IsValid in the lobby.
        session.Lobby.CreateRole(session, message.Values() is [int career, int sex, ..]
            ? new NewRole(slot, name, career, sex)
            : throw new InvalidDataException("the career and the sex are missing"));
    }

    private static void Move(Session session, MessageReader message)
    {
        const int stopValueCount = 4;

        Player player = session.Player!;

        // While it loads a scene, the client may still send positions of the previous one.
        if (!player.HasLoadedScene)
            return;
        message.Byte();
        if (message.Short() == stopValueCount)
        {
            // Arguments are evaluated from left to right, which is the order of the fields. The
            // fourth value isn't a coordinate and has no limit.
            player.ReportStop(new Position(Coordinate(message), Coordinate(message), Coordinate(message), message.Float()));
        }
        else
        {
            // The fields are X and Z of the start, then X, Z and Y of the target. The start has no
            // height of its own, so it keeps the player's current Y.
            Position start = player.Position with { X = Coordinate(message), Z = Coordinate(message) };
            player.ReportMove(start, start with { X = Coordinate(message), Z = Coordinate(message), Y = Coordinate(message) });
        }
        session.Features.Moved(player);
    }

    /// <summary>Refuses positions that can't be on any map, since a player couldn't return from there.</summary>
    private static float Coordinate(MessageReader message)
        => message.Float() is var value && Math.Abs(value) < MaxCoordinate ? value
            : throw new InvalidDataException("the position is outside the map");

    /// <summary>
    /// The speaker's id comes from the session, not from the message.
    /// </summary>
    private static void Speak(Session session, MessageReader message)
        => session.Player!.Broadcast(ServerMessages.Speech(session.Player.Id, message.WideToEnd()));

    private static void Custom(Session session, MessageReader message)
    {
        message.Skip(VerificationBytes + sizeof(int));
        session.Features.HandleRequest(session.Player!, message.Values());
    }

    private static void Trace(Session session, MessageReader message)
        => session.Send(ServerMessages.Trace(message.Int(), message.Byte(), message.Int()));
}
