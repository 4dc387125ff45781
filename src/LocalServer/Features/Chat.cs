/*
 * Handles two kinds of client message. A chat message goes to Say, which reads the channel, picks
 * the listeners and sends each of them the values that Line builds. A slash command goes to
 * Command, which runs it and hands the outcome to Tell, so that only the sender sees it.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Brings lines of chat to whom they are meant for, and does what a line says that begins with a slash.</summary>
internal sealed class Chat : IFeature
{
    private const int NoGuildTitle = -1;

    /// <summary>
    /// The client's number is cast to this and sent back out in Line, so the values must stay as
    /// they are.
    /// </summary>
    private enum Channel
    {
        Private = 0,
        Country = 1,
        World = 2,
        Speaker = 6,
        Scene = 10,
    }

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CHAT, Say);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GM, Command);
    }

    private static void Say(Player speaker, Request request)
    {
        // Reads must follow the order of the request: channel, content type, text and, for a
        // private line only, the listener's name.
        var channel = (Channel)request.Int();
        if ((MessageDefine.ChatContentType)request.Int() != MessageDefine.ChatContentType.Text)
            return;
        string text = request.Text();

        // A private speaker gets no copy unless the name is their own. A number outside the enum
        // goes back to the speaker alone.
        IEnumerable<Player> listeners = channel switch
        {
            Channel.Private => Named(speaker.World, request.Text()),
            Channel.Scene => speaker.Scene!.Players,
            Channel.Country or Channel.World or Channel.Speaker => speaker.World.Players,
            _ => [speaker],
        };
        foreach (Player listener in listeners)
            listener.Send(CallbackDefine.SERVER_CUSTOMMSG_SPEECH, Line(speaker, channel, text));
    }

    /// <summary>
    /// Ten values are common to all channels. The tail differs: one fixed number for Country, the
    /// speaker's nation for Private, World and Speaker, nothing otherwise.
    /// </summary>
    private static object[] Line(Player speaker, Channel channel, string text) =>
    [
        channel,
        MessageDefine.ChatContentType.Text,
        new WideStr(text),
        new WideStr(speaker.Name),
        speaker.Get(ObjPropDefine.PropLevel, 1),
        new WideStr(speaker.Get(ObjPropDefine.PropGuildName, "")),
        speaker.Get(ObjPropDefine.PropResource, ""),
        speaker.Get(ObjPropDefine.PropNationPost, 0),
        speaker.Get(ObjPropDefine.PropVipLevel, 0),
        DateTimeOffset.UtcNow.ToUnixTimeSeconds(),
        .. channel switch
        {
            Channel.Country => (object[])[NoGuildTitle],
            Channel.Private or Channel.World or Channel.Speaker => [speaker.Get(ObjPropDefine.PropNation, 0)],
            _ => [],
        },
    ];

    private static IEnumerable<Player> Named(GameWorld world, string name) => world.Players.Where(player => player.Name == name);

    /// <summary>Says something to one player alone.</summary>
    internal static void Tell(Player player, string what)
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, MessageDefine.TIPSTYPE.TIPSTYPE_GMINFO_MESSAGE, "", new WideStr(what));

    private static void Command(Player player, Request request) => Tell(player, PlayerCommands.Execute(player, request.Text()));
}
