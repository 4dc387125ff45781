using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Social;

/// <summary>
/// Delivers chat lines to the players of a channel, and runs commands. Clients recognise a command by its slash, and send it without the
/// slash in a message of its own. Travellers answer players who speak to them.
/// </summary>
internal sealed class Chat : IFeature
{
    private const int NoGuildTitle = -1;
    private const int RealmId = 1;
    private const int MaxTextLength = 1000;
    private const int MaxHistory = 40;
    /// <summary>How near a traveller must be to answer a line to the scene, in metres.</summary>
    private const float HearingDistance = 40;

    private static readonly TimeSpan s_answerDelay = TimeSpan.FromSeconds(1.5);

    /// <summary>The latest lines in the channels of the world and the nations. The nation is null for the world.</summary>
    private readonly Queue<(int? Nation, object[] Line)> _history = [];
    private readonly Dictionary<Player, int> _answerCounts = [];

    /// <summary>When the player can write again in each channel.</summary>
    private sealed class ChannelCooldowns
    {
        public Dictionary<ChatType, DateTimeOffset> Next { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CHAT, Say);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GM, RunCommand);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CHAT_HISTORY, (player, _) => SendHistory(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CROSSCHAT_HISTORY, static (_, _) => { });
    }

    /// <summary>Sends a line to the listeners in the speaker's name.</summary>
    internal static void SendLine(Player speaker, ChatType channel, string text, IEnumerable<Player> listeners)
    {
        (int message, object[] line) = channel == ChatType.Cross
            ? (CallbackDefine.SERVER_CUSTOMMSG_CROSS_CHAT, CrossRealmLine(speaker, text))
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
        text = text[..Math.Min(text.Length, MaxTextLength)];
        string partner = channel == ChatType.Private ? request.Text() : "";
        if (!CanSpeak(speaker, channel))
            return;
        if (channel == ChatType.Speaker && !Bag.TakeItems(speaker, "Item3220001", 1))
            return;
        SendLine(speaker, channel, text, ListenersOf(speaker, channel, partner));
        if (channel is ChatType.World or ChatType.Country)
            AddToHistory(speaker, channel, text);
        if (channel == ChatType.TeamInvite)
            Teams.Teams.AnswerCall(speaker);

        Player? addressed = channel switch
        {
            ChatType.Private => speaker.World.Role(partner) is { CanAnswer: true } recipient && !Friends.HasBlocked(recipient, speaker)
                ? recipient : null,
            ChatType.Scene => speaker.Scene!.OtherRoles(speaker)
                .Where(role => role.Traveller is not null && role.Position.DistanceTo(speaker.Position) < HearingDistance)
                .MinBy(role => role.Position.DistanceTo(speaker.Position)),
            _ => null,
        };
        if (channel == ChatType.Private && addressed is null)
            Notices.Show(speaker, "chat_nobody_there");
        if (speaker.IsOnline && addressed?.Traveller is { } traveller)
            speaker.World.After(s_answerDelay, () => Answer(speaker, addressed, traveller.Says, channel));
    }

    /// <summary>
    /// Whether the speaker can write in the channel now. If so, its cooldown starts. Clients check this, too, and tell the player. They
    /// wait a second longer than the server demands, since two lines may arrive at a shorter interval than they were sent.
    /// </summary>
    private static bool CanSpeak(Player speaker, ChatType channel)
    {
        if (speaker.Traveller is not null)
            return true;
        const int leewaySeconds = 1;
        GameWorld world = speaker.World;
        Dictionary<ChatType, DateTimeOffset> next = speaker.State<ChannelCooldowns>().Next;
        if (speaker.Get(ObjPropDefine.SilenceTick, 0) > 0
            || (channel is ChatType.World or ChatType.Country && speaker.Level < world.Constant($"Chat{channel}LevelLimit"))
            || next.GetValueOrDefault(channel) > world.Now)
            return false;
        next[channel] = world.Now.AddSeconds(world.Constant($"Chat{channel}") - leewaySeconds);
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

    /// <summary>
    /// Lines to other realms describe the speaker in full, as players there can't look the speaker up. This server is the only realm.
    /// </summary>
    private static object[] CrossRealmLine(Player speaker, string text) =>
    [
        0, 0, $"{speaker.Uid}", 0, RealmId, $"{speaker.World.Now:yyyy-MM-dd HH:mm:ss}", new WideStr(text), speaker.Name, speaker.Level,
        speaker.Get(ObjPropDefine.PropVipLevel, 0),
        speaker.Guild, speaker.Career, speaker.Sex, speaker.Nation,
    ];

    private static object[] Describe(Player speaker) =>
    [
        new WideStr(speaker.Name),
        speaker.Level,
        new WideStr(speaker.Guild),
        speaker.Get(ObjPropDefine.PropResource, ""),
        speaker.Get(ObjPropDefine.PropNationPost, 0),
        speaker.Get(ObjPropDefine.PropVipLevel, 0),
        speaker.World.UnixTime,
    ];

    private void Answer(Player speaker, Player traveller, string[] lines, ChatType channel)
    {
        if (speaker.Scene is null)
            return;
        int count = _answerCounts.GetValueOrDefault(traveller);
        _answerCounts[traveller] = count + 1;
        SendLine(traveller, channel, lines[count % lines.Length], channel == ChatType.Private ? [speaker] : speaker.Scene.Players);
    }

    private void AddToHistory(Player speaker, ChatType channel, string text)
    {
        if (_history.Count >= MaxHistory)
            _history.Dequeue();
        _history.Enqueue((channel == ChatType.Country ? speaker.Nation : null,
            [channel, new WideStr(text), .. Describe(speaker), .. channel == ChatType.World ? (object[])[speaker.Nation] : []]));
    }

    private void SendHistory(Player player)
    {
        foreach ((int? nation, object[] line) in _history)
            if (nation is null || nation == player.Nation)
                player.Send(CallbackDefine.SERVER_CUSTOMMSG_HISTORY_SPEECH, line);
    }

    /// <summary>Shows a system message to one player.</summary>
    internal static void ShowMessage(Player player, string text)
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, MessageDefine.TIPSTYPE.TIPSTYPE_GMINFO_MESSAGE, "", new WideStr(text));

    private static void RunCommand(Player player, Request request)
        => ShowMessage(player, PlayerCommands.ExecuteChatCommand(player, request.Text()).Replace("\n", " | "));
}
