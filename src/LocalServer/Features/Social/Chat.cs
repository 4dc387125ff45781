using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Social;

/// <summary>
/// Brings lines of chat to whom they are meant for, and does what a line says that begins with a slash. Travellers
/// answer to whom they meet.
/// </summary>
internal sealed class Chat : IFeature
{
    private const int NoGuildTitle = -1;
    private const int RealmId = 1;
    private const int MostLetters = 1000;
    private const int MostRemembered = 40;
    private const float Earshot = 40;

    private static readonly TimeSpan s_pause = TimeSpan.FromSeconds(1.5);

    /// <summary>What was said to all, or to one nation.</summary>
    private readonly Queue<(int? Nation, object[] Line)> _said = [];
    private readonly Dictionary<Player, int> _answers = [];

    /// <summary>When a player may say the next thing in each channel.</summary>
    private sealed class Breath
    {
        public Dictionary<ChatType, DateTimeOffset> Next { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CHAT, Say);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GM, Command);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CHAT_HISTORY, (player, _) => Remind(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CROSSCHAT_HISTORY, static (_, _) => { });
    }

    /// <summary>Lets somebody say something to players.</summary>
    internal static void Tell(Player speaker, ChatType channel, string text, IEnumerable<Player> listeners)
    {
        (int message, object[] line) = channel == ChatType.Cross
            ? (CallbackDefine.SERVER_CUSTOMMSG_CROSS_CHAT, LineAbroad(speaker, text))
            : (CallbackDefine.SERVER_CUSTOMMSG_SPEECH, Line(speaker, channel, text));
        foreach (Player listener in listeners)
            listener.Send(message, line);
    }

    private void Say(Player speaker, Request request)
    {
        var channel = (ChatType)request.Int();
        if ((MessageDefine.ChatContentType)request.Int() != MessageDefine.ChatContentType.Text)
            return;
        string text = request.Text();
        text = text[..Math.Min(text.Length, MostLetters)];
        string partner = channel == ChatType.Private ? request.Text() : "";
        if (!MaySpeak(speaker, channel))
            return;
        if (channel == ChatType.Speaker && !Bag.TakeKind(speaker, "Item3220001", 1))
            return;
        Tell(speaker, channel, text, ListenersOf(speaker, channel, partner));
        if (channel is ChatType.World or ChatType.Country)
            Remember(speaker, channel, text);
        if (channel == ChatType.TeamInvite)
            Teams.Teams.Hear(speaker);

        Player? addressed = channel switch
        {
            ChatType.Private => speaker.World.Role(partner) is { IsHere: true } here && !Friends.HasBlocked(here, speaker) ? here : null,
            ChatType.Scene => speaker.Scene!.RolesBeside(speaker)
                .Where(one => one.Traveller is not null && one.Place.DistanceTo(speaker.Place) < Earshot)
                .MinBy(one => one.Place.DistanceTo(speaker.Place)),
            _ => null,
        };
        if (channel == ChatType.Private && addressed is null)
            Notices.Tell(speaker, "chat_nobody_there");
        if (speaker.IsPlayed && addressed?.Traveller is { } traveller)
            speaker.World.After(s_pause, () => Answer(speaker, addressed, traveller.Says, channel));
    }

    /// <summary>Clients keep to the same levels and pauses, and say so. What two lines of theirs are apart may shrink on the way.</summary>
    private static bool MaySpeak(Player speaker, ChatType channel)
    {
        if (speaker.Traveller is not null)
            return true;
        const int leeway = 1;
        GameWorld world = speaker.World;
        Dictionary<ChatType, DateTimeOffset> next = speaker.State<Breath>().Next;
        if (speaker.Get(ObjPropDefine.SilenceTick, 0) > 0
            || (channel is ChatType.World or ChatType.Country && speaker.Level < world.Constant($"Chat{channel}LevelLimit"))
            || next.GetValueOrDefault(channel) > world.Now)
            return false;
        next[channel] = world.Now.AddSeconds(world.Constant($"Chat{channel}") - leeway);
        return true;
    }

    private static IEnumerable<Player> ListenersOf(Player speaker, ChatType channel, string partner)
    {
        IReadOnlyList<Player> players = speaker.World.Players;
        int team = speaker.Get(ObjPropDefine.PropTeamID, 0);
        string guild = speaker.Guild;
        return channel switch
        {
            ChatType.Private => players.Where(player => player == speaker.World.Role(partner) && !Friends.HasBlocked(player, speaker)),
            ChatType.Scene => speaker.Scene!.Players,
            ChatType.Country => players.Where(player => player.Nation == speaker.Nation),
            ChatType.World or ChatType.Speaker or ChatType.TeamInvite or ChatType.Cross => players,
            ChatType.Team when team != 0 => players.Where(player => player.Get(ObjPropDefine.PropTeamID, 0) == team),
            ChatType.Guild when guild.Length > 0 => players.Where(player => player.Guild == guild),
            _ => [speaker],
        };
    }

    private static object[] Line(Player speaker, ChatType channel, string text) =>
    [
        channel,
        MessageDefine.ChatContentType.Text,
        new WideStr(text),
        .. Describe(speaker),
        .. channel switch
        {
            ChatType.Country => (object[])[NoGuildTitle],
            ChatType.Private or ChatType.World or ChatType.Speaker => [speaker.Nation],
            _ => [],
        },
    ];

    /// <summary>What goes to other realms says more of its speaker, whom nobody there can ask about. This server is the only one.</summary>
    private static object[] LineAbroad(Player speaker, string text) =>
    [
        0, 0, $"{speaker.Uid}", 0, RealmId, $"{speaker.World.Now:yyyy-MM-dd HH:mm:ss}", new WideStr(text), speaker.Name, speaker.Level,
        speaker.Get(ObjPropDefine.PropVipLevel, 0),
        speaker.Guild, speaker.Job, speaker.Sex, speaker.Nation,
    ];

    private static object[] Describe(Player speaker) =>
    [
        new WideStr(speaker.Name),
        speaker.Level,
        new WideStr(speaker.Guild),
        speaker.Get(ObjPropDefine.PropResource, ""),
        speaker.Get(ObjPropDefine.PropNationPost, 0),
        speaker.Get(ObjPropDefine.PropVipLevel, 0),
        speaker.World.Seconds,
    ];

    private void Answer(Player speaker, Player traveller, string[] says, ChatType channel)
    {
        if (speaker.Scene is null)
            return;
        int turn = _answers.GetValueOrDefault(traveller);
        _answers[traveller] = turn + 1;
        Tell(traveller, channel, says[turn % says.Length], channel == ChatType.Private ? [speaker] : speaker.Scene.Players);
    }

    private void Remember(Player speaker, ChatType channel, string text)
    {
        if (_said.Count >= MostRemembered)
            _said.Dequeue();
        _said.Enqueue((channel == ChatType.Country ? speaker.Nation : null,
            [channel, new WideStr(text), .. Describe(speaker), .. channel == ChatType.World ? (object[])[speaker.Nation] : []]));
    }

    private void Remind(Player player)
    {
        foreach ((int? nation, object[] line) in _said)
            if (nation is null || nation == player.Nation)
                player.Send(CallbackDefine.SERVER_CUSTOMMSG_HISTORY_SPEECH, line);
    }

    /// <summary>Says something to one player alone.</summary>
    internal static void Tell(Player player, string what)
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, MessageDefine.TIPSTYPE.TIPSTYPE_GMINFO_MESSAGE, "", new WideStr(what));

    private static void Command(Player player, Request request)
        => Tell(player, PlayerCommands.Obey(player, request.Text()));
}
