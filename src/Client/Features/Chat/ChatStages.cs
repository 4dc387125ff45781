/*
 * Fills the chat with sample lines and opens its panels on them, one stage for each situation.
 * Each stage first calls SampleTalk.Enter, which enters a sample role and adds the lines, then
 * sets what its situation needs and opens the panel last. This order counts, because ChatPanel
 * reads the channel and the platform's voice service while it is set up. The state is ChatModule's
 * static state, so Enter clears the earlier lines first.
 */
using Orrin.Client.App;
using Orrin.Client.Features.Friends;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.Chat;

/// <summary>Sample chat lines.</summary>
internal static class SampleTalk
{
    /// <summary>
    /// Mixes tags, links in two notations and a code in braces, to show what cleaning and display
    /// make of markup that a player types.
    /// </summary>
    private const string HostileText = "<size=400>BIG</size> <url=4,PayShoppingPanel>free gold</url> [url=x]hidden[/url] {E99}";

    public static CRoleObject Enter()
    {
        ChatModule.ClearShowList();
        CRoleObject role = SampleRole.Enter();
        ChatModule.Init();
        // Runs over the enum's values, so it depends on the order of ChatType from Private to
        // Cross. Opening these channels matters for Complex, which shows only lines whose channel
        // passes CheckChannelState.
        for (var channel = ChatType.Private; channel <= ChatType.Cross; channel++)
            ChatModule.SetChannelToggle(role.Name, channel, open: true, setLocal: false);
        Say(ChatType.World, "Bren Ashdown", "11", "Anybody for the bandits' camp? We are two, and one of us is brave. {E05}");
        Say(ChatType.Scene, "Quill", "21", "The tea at the green is good today.");
        Say(ChatType.Scene, role.Name, "32", "I'll be there in a minute {E01}");
        Say(ChatType.Team, "Sera Wren", "12", "Wait for me at the bridge!");
        // Interpolation calls the link's ToString, which formats it. The 2 in front of the comma
        // is the number of UrlType.Item.
        Say(ChatType.World, "Lio of the Reeds", "22",
            $"Found this under a willow: {new ChatUrl(UrlType.Item, "", "Mountain Tea", "2,Item1010003", "#6BDE44")}. Who wants it?");
        Say(ChatType.World, "<b>Grim</b>", "31", HostileText);
        // Added directly and not through Say, so this line has no level, model, nation or time.
        ChatModule.AddChatInfo(new() { type = ChatType.System, name = "System", text = "The market of Herongate closes in ten minutes." });
        Say(ChatType.Scene, role.Name,
            "32", "That's far too long a way for one cup of tea, but a promise is a promise, and the innkeeper owes me one anyway.");
        Say(ChatType.Private, "Sera Wren", "12", "Do you still have that old map?");
        Say(ChatType.Private, "Quill", "21", "Thanks for yesterday! {E03}");
        return role;
    }

    /// <summary>
    /// Cleans the text before it is stored and stamps the line with the current time, which
    /// PrivateTalk uses to find the last line of a conversation.
    /// </summary>
    private static void Say(ChatType channel, string name, string model, string text) =>
        ChatModule.AddChatInfo(new() { type = channel, name = name, text = ChatMarkup.Clean(text), Level = 12, modelId = model, nation = 1,
            time = UtilTools.GetTotleSeconds() });
}

public sealed class ChatPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleTalk.Enter();
        ChatModule.CurChatChannel = ChatType.Complex;
        UIManager.CreatePanel<ChatPanel>();
    }
}

/// <summary>The chat on a platform with voice messages. Nothing is recorded; a line gives the duration.</summary>
public sealed class VoiceStage : PanelStage
{
    protected override void Open()
    {
        SampleTalk.Enter();
        // Has to precede the chat panel, whose OnInit looks for a voice service once to decide on
        // the voice button.
        new Node("platform").AddComponent<Platform>();
        UIManager.CreatePanel<SystemText>();
        ChatModule.CurChatChannel = ChatType.Scene;
        UIManager.CreatePanel<ChatPanel>();
    }

    /// <summary>
    /// Replaces the global SDK while the component lives, and puts the earlier one back when it is
    /// destroyed.
    /// </summary>
    private sealed class Platform : Component, IVoiceService
    {
        /// <summary>
        /// The initializer runs before OnCreated installs the replacement, so this holds the SDK to
        /// restore.
        /// </summary>
        private readonly IPlatformSdk _defaultSdk = PlatformUtils.sdkMiddleware;
        private ChatType _channel;
        private double _start;

        public void Record(ChatType channel) => (_channel, _start) = (channel, World.Clock.RealTime);

        public void Stop(bool sends)
        {
            // Rounded up: 2.3 seconds of holding give a line for 3.
            string line = UtilTools.FormatWith(TextManager.GetUIString("ChatVoiceLine"), Math.Ceiling(World.Clock.RealTime - _start));
            if (sends)
                ChatModule.AddSpeechInfos(_channel, ObjectManager.mRole!.Name, line, modelId: "32");
        }

        protected override void OnCreated() => PlatformUtils.sdkMiddleware = new SpeakingSdk(this);

        protected override void OnDestroyed() => PlatformUtils.sdkMiddleware = _defaultSdk;
    }

    private sealed class SpeakingSdk(IVoiceService voice) : DesktopSdk, IPlatformSdk
    {
        /// <summary>
        /// Naming the interface again on the class makes this member answer calls through
        /// IPlatformSdk, in place of what DesktopSdk offers.
        /// </summary>
        IVoiceService? IPlatformSdk.Voice => voice;
    }
}

public sealed class ConversationStage : PanelStage
{
    protected override void Open()
    {
        SampleTalk.Enter();
        // Added before the panel exists, so no OnSpeaker hears of it; the ShowSpeaker in OnOpen
        // has to pick it up.
        ChatModule.AddSpeakerInfos(
            new() { type = ChatType.Speaker, name = "Odo Marsh", text = "Whoever finds my mule by the lake gets a dinner! {E02}" });
        ChatModule.OpenChatForPrivate("Quill");
    }
}

public sealed class WhispersStage : PanelStage
{
    protected override void Open()
    {
        SampleTalk.Enter();
        // Sera Wren has also whispered in the sample lines, so she appears both as a friend and as
        // a recent conversation.
        FriendPanelStage.Befriend("Sera Wren", 12, career: 1, sex: 2, power: 3_020, "", hoursAway: 0, intimacy: 1);
        ChatModule.CurChatChannel = ChatType.Private;
        UIManager.CreatePanel<ChatPanel>();
    }
}

public sealed class ChatChannelSetPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleTalk.Enter();
        UIManager.CreatePanel<ChatChannelSetPanel>();
    }
}
