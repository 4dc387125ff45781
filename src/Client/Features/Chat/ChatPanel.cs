/*
 * Runs the chat window over state held in the static ChatModule: the current channel, whether a
 * private conversation is open, the stored lines and the draft. A channel change goes through a
 * tab's action, which Choose also runs, into OnChooseChannel; that stores the channel, then
 * updates page and controls from it. FindBlockReason decides whether a channel takes input, and
 * the mask, links, Enter and the Tab key follow it. OnInit has to come first, because it creates
 * the tab actions and the child views that the other methods use. After that, ChatModule's events
 * add lines or repaint, and OnFrame drives the countdown and the horn messages.
 */
using Orrin.Client.App;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.RedPacket;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Chat;

/// <summary>The chat window: the lines of each channel, and the input.</summary>
public sealed class ChatPanel : PanelLogic
{
    /// <summary>
    /// Real time, so the slide takes as long when the game's own clock runs at another speed.
    /// </summary>
    private const double SlideSeconds = 0.25;
    private const double SpeakerSeconds = 20;

    /// <summary>
    /// The order matters twice: an index here is also the index into _selectTab, and the Tab key
    /// walks the channels in this order. The first entry is the fallback for a channel without a
    /// tab.
    /// </summary>
    private static readonly (string Button, ChatType Channel)[] s_tabs =
    [
        ("BtnComplex", ChatType.Complex), ("BtnScene", ChatType.Scene), ("BtnWorld", ChatType.World), ("BtnCamp", ChatType.Country),
        ("BtnGuild", ChatType.Guild), ("BtnTeam", ChatType.Team), ("BtnPrivate", ChatType.Private), ("BtnTeamInvite", ChatType.TeamInvite),
        ("BtnCross", ChatType.Cross), ("BtnSystem", ChatType.System),
    ];

    /// <summary>
    /// One action per entry of s_tabs, in the same order; filled in OnInit.
    /// </summary>
    private List<Action> _selectTab = [];
    private ChatLineList _lines = null!;
    private PrivateTalk _contacts = null!;
    private HornPanel _horn = null!;
    private InputField _input = null!;
    private FirstPersonCameraControl? _camera;
    /// <summary>
    /// The real time after which the shown horn message gives way. It has meaning only while the
    /// "Speaker" node is active.
    /// </summary>
    private double _speakerEnd;
    /// <summary>
    /// The countdown value last drawn, so that ShowCooldown touches the texts only on a change.
    /// </summary>
    private int _shownCooldown;

    private static ChatType Channel => ChatModule.CurChatChannel;

    /// <summary>Players arrange teams in the chat, so invitations are shown above it.</summary>
    internal override bool AwaitsOtherPlayers => true;

    /// <summary>Opens the conversation with a player.</summary>
    public void BackToPrivateTalkView(string playerName)
    {
        // The partner and the flag are set before Choose, because Choose already draws the page.
        // With the flag still false, it would show the contacts and block the input.
        ChatModule.SetPrivateChatName(playerName);
        ChatModule.IsConversationOpen = true;
        Choose(ChatType.Private);
        _input.FocusAtEnd();
    }

    /// <summary>Replaces the text in the input by a link.</summary>
    public void AddUrl(ChatUrl link)
    {
        // The scene's channel is a sure fallback: no case of FindBlockReason names it, so its
        // input is shown. A link added while Complex is selected therefore ends up in the scene's
        // input.
        if (FindBlockReason(Channel) != null)
            Choose(ChatType.Scene);
        _input.Text = link.WarpName();
        _input.FocusAtEnd();
    }

    /// <summary>Focuses the input, in a channel where the player may write.</summary>
    public void StartWriting()
    {
        if (FindBlockReason(Channel) != null)
            Choose(ChatType.Scene);
        _input.FocusAtEnd();
    }

    protected override void OnInit()
    {
        // None has no tab, and FindBlockReason would take it for a channel with an input.
        if (Channel == ChatType.None)
            ChatModule.CurChatChannel = ChatType.Complex;
        // Each toggle action captures its own channel. Choose relies on the returned actions
        // keeping the order of s_tabs.
        _selectTab = BindTab([.. s_tabs
            .Select(tab => new ToggleTab { m_TabBtn = Need<Button>(tab.Button), m_ToggleAction = () => OnChooseChannel(tab.Channel) })]);
        // The focus hangs on the click and not on the toggle action, so a channel that code
        // selects through Choose doesn't take the focus by itself.
        foreach ((string button, _) in s_tabs)
            Need<Button>(button).Clicked.Add(this, _ => FocusInput());
        (_lines = Need("BottomBg").GetOrAddComponent<ChatLineList>()).Init();
        (_contacts = Need("PrivateTalkView").GetOrAddComponent<PrivateTalk>()).Init(BackToPrivateTalkView);
        (_horn = Need("SpeakerPanel").GetOrAddComponent<HornPanel>()).Init();
        // Read once, when the panel is set up. A platform with voice messages has to be in place
        // before that, as in VoiceStage.
        Need("VoiceBtn").Active = PlatformUtils.sdkMiddleware.Voice != null;
        InitInput();
        InitEmojis();
        BindButton("BtnClose", HideSelf);
        BindButton("BtnReturn", ShowContacts);
        BindButton("BtnOpenSpeaker", _horn.Show);
        BindButton("ChatChannelSetBtn", static () => UIManager.CreatePanel<ChatChannelSetPanel>());
        BindButton("RedPacketBtn", () =>
        {
            // Without a role nothing is requested, but the panel still closes.
            ObjectManager.mRole?.Get<RedPackets>().RequestRedPacket(true);
            HideSelf();
        });
        BindText("ChatMaskBtn/Text", TextManager.GetUIString("ChatPanelTips_GuildList"));
        BindButton("ChatMaskBtn", () =>
        {
            UIManager.CreatePanel<GuildListPanel>();
            HideSelf();
        });
    }

    protected override void OnOpen(params object?[] showParams)
    {
        // The window jumps left by its own width and slides back. With a width of 500 and a
        // resting X of 0, it starts at -500, and the target is -500 + 500 = 0.
        Area window = Need("BG").Area!;
        window.AnchoredPosition = window.AnchoredPosition with { X = window.AnchoredPosition.X - window.Width };
        window.TweenAnchoredX(window.AnchoredPosition.X + window.Width, SlideSeconds).InRealTime();
        ShiftCamera();
        ChatModule.LineAdded.Add(this, OnLineAdded);
        ChatModule.HistoryLineAdded.Add(this, Repaint);
        ChatModule.ChannelChanged.Add(this, OnChannelChanged);
        ChatModule.WhispersChanged.Add(this, OnWhispersChanged);
        ChatModule.SpeakerAdded.Add(this, OnSpeaker);
        // Choosing the current channel again draws page and controls for this opening. It also
        // clears the conversation flag, unless the channel is the private one.
        Choose(Channel);
        OnWhispersChanged("");
        ShowSpeaker();
    }

    protected override void OnRole(CRoleObject role)
    {
        // These are the properties behind the conditions in FindBlockReason. A new condition there
        // needs its property here, or the mask stays as it was until the next change of channel.
        foreach (string property in (ReadOnlySpan<string>)[ObjPropDefine.PropTeamID, ObjPropDefine.PropGuildName,
            ObjPropDefine.PropLevel, ObjPropDefine.PropNation])
            role.Changes(property).Add(this, _ => ShowControls());
        role.Get<GuildLife>().guildInfoCallBack.Add(this, _ => ShowNotice());
        role.Get<GuildLife>().guildNoticeModifyCallBack.Add(this, _ => ShowNotice());
        ShowControls();
    }

    protected override void OnClose(bool forceClose)
    {
        // The flag lives in ChatModule and would outlast the panel; cleared, the private channel
        // starts with the contacts next time.
        ChatModule.IsConversationOpen = false;
        _lines.Close();
        _contacts.Close();
        // Undoes ShiftCamera, on the same camera that it moved. If it found none, there is nothing
        // to reset.
        if (_camera != null)
            _camera.CameraOffsetPos = default;
        _camera = null;
    }

    protected override void OnFrame()
    {
        ShowCooldown();
        // A message shown at 100 s gives way in the first frame after 120 s. While none is shown,
        // the queue isn't polled, because OnSpeaker starts the next one.
        if (Need("Speaker").Active && World.Clock.RealTime > _speakerEnd)
            ShowSpeaker();
    }

    /// <summary>
    /// Escape closes the innermost window first: the horn's, then the chat.
    /// </summary>
    protected override Button? FindEscapeButton() => _horn.IsShown ? _horn.CloseButton : Need<Button>("BtnClose");

    /// <summary>
    /// Enter sends what the player has written, and focuses the input. In a channel that takes no input, it switches to the scene's
    /// channel. While the window for a horn is open, Enter presses its button.
    /// </summary>
    protected override Button? FindEnterButton() =>
        _horn.IsShown ? _horn.SendButton : Need<Button>(FindBlockReason(Channel) == null ? "BtnSend" : "BtnScene");

    /// <summary>
    /// FindIndex gives -1 for a channel without a tab, such as Speaker; Math.Max turns this into 0,
    /// the Complex tab.
    /// </summary>
    private void Choose(ChatType channel) => _selectTab[Math.Max(0, Array.FindIndex(s_tabs, tab => tab.Channel == channel))]();

    /// <summary>A click on a channel also focuses the input, if the player can write there.</summary>
    private void FocusInput()
    {
        if (FindBlockReason(Channel) == null)
            _input.FocusAtEnd();
    }

    private void OnChooseChannel(ChatType channel)
    {
        // Another channel closes the conversation; the private one keeps the flag as the caller
        // left it. BackToPrivateTalkView sets it and ShowContacts clears it before they come here.
        ChatModule.IsConversationOpen &= channel == ChatType.Private;
        // Stored before the next two calls, since both read the channel from ChatModule.
        ChatModule.CurChatChannel = channel;
        ShowPage();
        ShowControls();
        // Differs from a real countdown, so the next frame draws the value anew.
        _shownCooldown = int.MinValue;
    }

    /// <summary>Lines of the history arrive many at once, and are shown together.</summary>
    public override void Paint() => ShowPage();

    /// <summary>The private channel starts with the list of contacts; a conversation shows its lines like any channel.</summary>
    private void ShowPage()
    {
        // The contacts and the lines share the place, and exactly one of them is active.
        bool isContactList = Channel == ChatType.Private && !ChatModule.IsConversationOpen;
        Need("BottomBg").Active = !isContactList;
        Need("PrivateTalkView").Active = isContactList;
        Need("PrivateTitle").Active = Channel == ChatType.Private && !isContactList;
        ShowNotice();
        BindText("PrivateTitleTxt", UtilTools.FormatWith(TextManager.GetUIString("ChatPanle_PrivateTalkTitle"),
            Engine.Windows.Text.Escape(ChatModule.CurSelectRoleName)));
        // This happens for the list of contacts too, not only once a conversation is open.
        if (Channel == ChatType.Private)
            ChatModule.MarkWhispersRead();
        if (isContactList)
            _contacts.Refresh();
        else
            _lines.Fill(ChatModule.GetShowList(Channel).Where(BelongsToChannel));
    }

    /// <summary>Shows the guild's announcement.</summary>
    private void ShowNotice()
    {
        // No role, no announcement and an empty one all lead to the fallback text. The
        // announcement is escaped, so that tags in it are shown as text.
        string? notice = ObjectManager.mRole?.Get<GuildLife>().guildInfo.Announcement;
        Need<Text>("GuildNotice").Content = notice is { Length: > 0 }
            ? Engine.Windows.Text.Escape(notice)
            : TextManager.GetUIString("ChatPanel_GuildSilent");
    }

    private void ShowContacts()
    {
        // Cleared first, because choosing the private channel would keep an open conversation
        // open.
        ChatModule.IsConversationOpen = false;
        Choose(ChatType.Private);
    }

    private void OnLineAdded(ChatInfo line)
    {
        // Under the list of contacts, the line isn't added here. PrivateTalk listens to the same
        // event and repaints its conversations.
        bool isContactList = Channel == ChatType.Private && !ChatModule.IsConversationOpen;
        if (!isContactList && BelongsToChannel(line))
            _lines.Add(line);
    }

    /// <summary>
    /// Decides which lines the open channel shows, for the first fill and for new lines alike.
    /// Complex follows the player's channel settings, guild and team include their system lines,
    /// and a conversation takes only lines with the selected partner.
    /// </summary>
    private static bool BelongsToChannel(ChatInfo line) => Channel switch
    {
        ChatType.Complex => ChatModule.CheckChannelState(line.type),
        ChatType.Guild => line.type is ChatType.Guild or ChatType.Guild_System,
        ChatType.Team => line.type is ChatType.Team or ChatType.Team_System,
        ChatType.Private => line.type == ChatType.Private && line.IsConversationWith(ChatModule.CurSelectRoleName),
        _ => line.type == Channel,
    };

    private void OnChannelChanged(ChatType channel)
    {
        // A change reported for Complex redraws whichever channel is open; one for another channel
        // matters only while that channel is shown.
        if (channel is ChatType.Complex || channel == Channel)
            ShowPage();
    }

    /// <summary>
    /// The partner is ignored: the dot stands for whispers from anyone, which is why OnOpen can
    /// pass an empty name.
    /// </summary>
    private void OnWhispersChanged(string partner) => Need("BtnPrivate/RedPoint").Active = ChatModule.HavePrivateChat;

    private void ShiftCamera()
    {
        // Kept until OnClose, which puts the offset of this camera back. Only X changes here; the
        // other parts of the offset stay.
        _camera = Instance.Get<FirstPersonCameraControl>().OrNull();
        if (_camera != null)
            _camera.CameraOffsetPos = _camera.CameraOffsetPos with { X = -2 };
    }

    private void InitInput()
    {
        _input = Need<InputField>("ChatInput/ChatInput");
        _input.Hint = TextManager.GetUIString("ChatPanel_Hint");
        (_input.Text, _input.IsDraft) = (ChatModule.CurInputContent, true);
        // Every change goes to ChatModule, so the draft outlives the panel and is restored when
        // the input is set up again.
        _input.Changed.Add(this, static text => ChatModule.CurInputContent = text);
        _input.Submitted.Add(this, OnSubmitted);
        _input.Tabbed.Add(this, GoToNextChannel);
        BindButton(Need<Button>("BtnSend"), Send);
    }

    /// <summary>If the input is empty, Enter only removes the focus. <see cref="Send"/> would set it again.</summary>
    private void OnSubmitted(string text)
    {
        if (text.Length > 0)
            Send();
    }

    private void Send()
    {
        // A silenced player gets a tip and keeps the text. Otherwise the text is cleared only if
        // SendMessage returns true, and it is called only for a text that isn't empty, with the
        // countdown below 0. Without a role, the comparison with null is false, and the second
        // branch is tried.
        if (ObjectManager.mRole?.IntOf(ObjPropDefine.SilenceTick, 0) >= 1)
            ShowTipText("ChatSilence");
        else if (_input.Text.Length > 0 && ChatModule.GetTimeDown() < 0 && ChatModule.SendMessage(_input.Text, specialSend: false))
            _input.Text = "";
        _input.FocusAtEnd();
    }

    /// <summary>Switches to the next or previous channel in which the player can write. The private channel is skipped.</summary>
    private void GoToNextChannel(bool isBackwards)
    {
        int current = Array.FindIndex(s_tabs, static tab => tab.Channel == Channel);
        for (int i = 1; i < s_tabs.Length; i++)
        {
            // Going back adds the length minus i, which keeps the index from becoming negative.
            // From Scene (1) of 10 tabs, the steps back are (1 + 9) % 10 = 0, then 9, then 8:
            // Complex and System are blocked, so Cross is chosen.
            ChatType next = s_tabs[(current + (isBackwards ? s_tabs.Length - i : i)) % s_tabs.Length].Channel;
            if (next != ChatType.Private && FindBlockReason(next) == null)
            {
                Choose(next);
                break;
            }
        }
        _input.FocusAtEnd();
    }

    private void ShowCooldown()
    {
        // Below 0 means that the player may send; 0 still counts as waiting and keeps the mask.
        int seconds = ChatModule.GetTimeDown();
        if (seconds == _shownCooldown)
            return;
        _shownCooldown = seconds;
        Need("textSendTimeMask").Active = seconds >= 0;
        BindText("textSendTime", $"({seconds}s)");
    }

    private void ShowControls()
    {
        // A reason shows the mask, and its absence the input, never both. Without a role, only the
        // reasons that need no role can apply.
        string? reason = FindBlockReason(Channel);
        Need("ChatMaskBG").Active = reason != null;
        Need("Down/ChatInput").Active = reason == null;
        BindText("ChatMaskBG/Text", TextManager.GetUIString(reason ?? ""));
        Need("ChatChannelSetBtn").Active = Channel == ChatType.Complex;
        Need("ChatMaskBtn").Active = Channel == ChatType.Guild;
        Need("GuildInfo").Active = Channel == ChatType.Guild && ObjectManager.mRole?.IsJionGuild() == true;
    }

    /// <summary>The key of the text in place of a channel's input; null if it shows the input.</summary>
    private static string? FindBlockReason(ChatType channel) => (channel, ObjectManager.mRole) switch
    {
        (ChatType.Complex or ChatType.System or ChatType.TeamInvite, _) => "ChatPanel_CanNotSpeak",
        (ChatType.Private, _) => ChatModule.IsConversationOpen ? null : "ChatPanel_PrivateTalkTip",
        (ChatType.World, { } role) when role.mLevel < GameConfigManager.GetIntVal("ChatWorldLevelLimit") => "ChatPanel_NoWorldLevel",
        (ChatType.Country, { Nation: 0 }) => "ChatPanel_NoNation",
        (ChatType.Team, { teamID: 0 }) => "ChatPanel_NoTeam",
        (ChatType.Guild, { GuildName: "" }) => "ChatPanel_NoGuild",
        _ => null,
    };

    private void InitEmojis()
    {
        Node panel = Need("ChatExpressionPanel"), template = Need("ChatExpressionItem");
        foreach (string code in ChatModule.ExpressionCode)
        {
            // Each code gets its own copy of the template, made visible here. The click handler
            // below captures the code of its own round.
            Node emoji = template.Copy(Need("Faces"));
            (emoji.Name, emoji.Active) = (code, true);
            emoji.FindBelow("Face")!.GetComponent<UISprite>()!.spriteName = code;
            BindButton(emoji.GetComponent<Button>(), () =>
            {
                // The doubled braces stand for literal ones: the code E05 is appended as {E05},
                // the form in which lines hold emojis.
                _input.Text += $"{{{code}}}";
                panel.Active = false;
                _input.FocusAtEnd();
            });
        }

        BindButton("BtnExpression", () => panel.Active = !panel.Active);
    }

    private void OnSpeaker(ChatInfo line)
    {
        // While a message is shown, a new one waits in the queue, and OnFrame fetches it when the
        // time is up.
        if (!Need("Speaker").Active)
            ShowSpeaker();
    }

    /// <summary>Shows the next horn message, or hides the last one if none is waiting.</summary>
    private void ShowSpeaker()
    {
        // Takes the message out of the queue for good, so each is shown once. If none is left,
        // hiding the node also stops the check in OnFrame.
        bool hasNext = ChatModule.SpeakerChatInfo.TryDequeue(out ChatInfo? line);
        Need("Speaker").Active = hasNext;
        if (!hasNext)
            return;
        _speakerEnd = World.Clock.RealTime + SpeakerSeconds;
        Need<TextPic>("Speaker/Text").Content =
            UtilTools.FormatWith(TextManager.GetUIString("ChatFormSpeakerNoTitle"), line!.ShownName) + ": "
                + ChatModule.GenerateExpressionCode(line.ShownText, 20, 1);
    }
}
