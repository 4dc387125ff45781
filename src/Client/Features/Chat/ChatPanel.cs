using Orrin.Client.App;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.RedPacket;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Chat;

/// <summary>The chat: what was said in each channel, and the line in which the player writes.</summary>
public sealed class ChatPanel : PanelLogic
{
    private const double SlideSeconds = 0.25;
    private const double SpeakerSeconds = 20;

    private static readonly (string Button, ChatType Channel)[] s_tabs =
    [
        ("BtnComplex", ChatType.Complex), ("BtnScene", ChatType.Scene), ("BtnWorld", ChatType.World), ("BtnCamp", ChatType.Country),
        ("BtnGuild", ChatType.Guild), ("BtnTeam", ChatType.Team), ("BtnPrivate", ChatType.Private), ("BtnTeamInvite", ChatType.TeamInvite),
        ("BtnCross", ChatType.Cross), ("BtnSystem", ChatType.System),
    ];

    private List<Action> _choices = [];
    private ChatLineList _lines = null!;
    private PrivateTalk _talk = null!;
    private HornPanel _horn = null!;
    private InputField _input = null!;
    private FirstPersonCameraControl? _camera;
    private double _speakerEnd;
    private int _shownPause;

    private static ChatType Channel => ChatModule.CurChatChannel;

    /// <summary>Here players agree on who invites whom.</summary>
    internal override bool AwaitsOthers => true;

    /// <summary>Opens the conversation with a player.</summary>
    public void BackToPrivateTalkView(string playerName)
    {
        ChatModule.SetPrivateChatName(playerName);
        ChatModule.IsTalking = true;
        Choose(ChatType.Private);
        _input.GoOn();
    }

    /// <summary>Puts a link into what the player writes.</summary>
    public void AddUrl(ChatUrl link)
    {
        if (FindMask(Channel) != null)
            Choose(ChatType.Scene);
        _input.Text = link.WarpName();
        _input.GoOn();
    }

    /// <summary>Lets the player write at once, in a channel where he may.</summary>
    public void Write()
    {
        if (FindMask(Channel) != null)
            Choose(ChatType.Scene);
        _input.GoOn();
    }

    protected override void OnInit()
    {
        if (Channel == ChatType.None)
            ChatModule.CurChatChannel = ChatType.Complex;
        _choices = BindTab([.. s_tabs
            .Select(tab => new ToggleTab { m_TabBtn = Need<Button>(tab.Button), m_ToggleAction = () => OnChooseChannel(tab.Channel) })]);
        foreach ((string button, _) in s_tabs)
            Need<Button>(button).Clicked.Add(this, _ => WriteHere());
        (_lines = Need("BottomBg").GetOrAddComponent<ChatLineList>()).Init();
        (_talk = Need("PrivateTalkView").GetOrAddComponent<PrivateTalk>()).Init(BackToPrivateTalkView);
        (_horn = Need("SpeakerPanel").GetOrAddComponent<HornPanel>()).Init();
        Need("VoiceBtn").Active = PlatformUtils.sdkMiddleware.Voice != null;
        InitInput();
        InitFaces();
        BindButton("BtnClose", HideSelf);
        BindButton("BtnReturn", ShowContacts);
        BindButton("BtnOpenSpeaker", _horn.Show);
        BindButton("ChatChannelSetBtn", static () => UIManager.CreatePanel<ChatChannelSetPanel>());
        BindButton("RedPacketBtn", () =>
        {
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
        Area body = Need("BG").Area!;
        body.AnchoredPosition = body.AnchoredPosition with { X = body.AnchoredPosition.X - body.Width };
        body.TweenAnchoredX(body.AnchoredPosition.X + body.Width, SlideSeconds).InRealTime();
        TakeCamera();
        ChatModule.Heard.Add(this, OnHeard);
        ChatModule.Recalled.Add(this, Repaint);
        ChatModule.Emptied.Add(this, OnEmptied);
        ChatModule.PrivateNews.Add(this, OnPrivateNews);
        ChatModule.SpeakerCame.Add(this, OnSpeaker);
        Choose(Channel);
        OnPrivateNews("");
        ShowSpeaker();
    }

    protected override void OnRole(CRoleObject role)
    {
        foreach (string property in (ReadOnlySpan<string>)[ObjPropDefine.PropTeamID, ObjPropDefine.PropGuildName,
            ObjPropDefine.PropLevel, ObjPropDefine.PropNation])
            role.Changes(property).Add(this, _ => ShowMask());
        role.Get<GuildLife>().guildInfoCallBack.Add(this, _ => ShowNotice());
        role.Get<GuildLife>().guildNoticeModifyCallBack.Add(this, _ => ShowNotice());
        ShowMask();
    }

    protected override void OnClose(bool forceClose)
    {
        ChatModule.IsTalking = false;
        _lines.Close();
        _talk.Close();
        if (_camera != null)
            _camera.CameraOffsetPos = default;
        _camera = null;
    }

    protected override void OnFrame()
    {
        ShowPause();
        if (Need("Speaker").Active && World.Clock.RealTime > _speakerEnd)
            ShowSpeaker();
    }

    protected override Button? FindEscapeButton() => _horn.IsShown ? _horn.CloseButton : Need<Button>("BtnClose");

    /// <summary>Enter begins to write, and sends what is written. Where one can only listen, it leads to those nearby.</summary>
    protected override Button? FindEnterButton() =>
        _horn.IsShown ? _horn.SendButton : Need<Button>(FindMask(Channel) == null ? "BtnSend" : "BtnScene");

    private void Choose(ChatType channel) => _choices[Math.Max(0, Array.FindIndex(s_tabs, tab => tab.Channel == channel))]();

    /// <summary>Whoever clicks on a channel can write there at once.</summary>
    private void WriteHere()
    {
        if (FindMask(Channel) == null)
            _input.GoOn();
    }

    private void OnChooseChannel(ChatType channel)
    {
        ChatModule.IsTalking &= channel == ChatType.Private;
        ChatModule.CurChatChannel = channel;
        ShowPage();
        ShowMask();
        _shownPause = int.MinValue;
    }

    /// <summary>Lines of before have come, many at once.</summary>
    public override void Paint() => ShowPage();

    /// <summary>Whispers begin with those whom one talks to; a conversation is a list of lines like the others.</summary>
    private void ShowPage()
    {
        bool isChoosing = Channel == ChatType.Private && !ChatModule.IsTalking;
        Need("BottomBg").Active = !isChoosing;
        Need("PrivateTalkView").Active = isChoosing;
        Need("PrivateTitle").Active = Channel == ChatType.Private && !isChoosing;
        ShowNotice();
        BindText("PrivateTitleTxt", UtilTools.FormatWith(TextManager.GetUIString("ChatPanle_PrivateTalkTitle"),
            Engine.Windows.Text.Escape(ChatModule.CurSelectRoleName)));
        if (Channel == ChatType.Private)
            ChatModule.SeeWhispers();
        if (isChoosing)
            _talk.Refresh();
        else
            _lines.Fill(ChatModule.GetShowList(Channel).Where(Belongs));
    }

    /// <summary>What the guild's officers want all to know.</summary>
    private void ShowNotice()
    {
        string? notice = ObjectManager.mRole?.Get<GuildLife>().guildInfo.Announcement;
        Need<Text>("GuildNotice").Content = notice is { Length: > 0 }
            ? Engine.Windows.Text.Escape(notice)
            : TextManager.GetUIString("ChatPanel_GuildSilent");
    }

    private void ShowContacts()
    {
        ChatModule.IsTalking = false;
        Choose(ChatType.Private);
    }

    private void OnHeard(ChatInfo line)
    {
        bool isChoosing = Channel == ChatType.Private && !ChatModule.IsTalking;
        if (!isChoosing && Belongs(line))
            _lines.Add(line);
    }

    private static bool Belongs(ChatInfo line) => Channel switch
    {
        ChatType.Complex => ChatModule.CheckChannelState(line.type),
        ChatType.Guild => line.type is ChatType.Guild or ChatType.Guild_System,
        ChatType.Team => line.type is ChatType.Team or ChatType.Team_System,
        ChatType.Private => line.type == ChatType.Private && line.IsTalkWith(ChatModule.CurSelectRoleName),
        _ => line.type == Channel,
    };

    private void OnEmptied(ChatType channel)
    {
        if (channel is ChatType.Complex || channel == Channel)
            ShowPage();
    }

    private void OnPrivateNews(string partner) => Need("BtnPrivate/RedPoint").Active = ChatModule.HavePrivateChat;

    private void TakeCamera()
    {
        _camera = Instance.Get<FirstPersonCameraControl>().OrNull();
        if (_camera != null)
            _camera.CameraOffsetPos = _camera.CameraOffsetPos with { X = -2 };
    }

    private void InitInput()
    {
        _input = Need<InputField>("ChatInput/ChatInput");
        _input.Hint = TextManager.GetUIString("ChatPanel_Hint");
        (_input.Text, _input.IsDraft) = (ChatModule.CurInputContent, true);
        _input.Changed.Add(this, static text => ChatModule.CurInputContent = text);
        _input.Submitted.Add(this, OnSubmitted);
        _input.Tabbed.Add(this, GoToNextChannel);
        BindButton(Need<Button>("BtnSend"), Send);
    }

    /// <summary>Enter on an empty line leaves it.</summary>
    private void OnSubmitted(string text)
    {
        if (text.Length > 0)
            Send();
    }

    private void Send()
    {
        if (ObjectManager.mRole?.IntOf(ObjPropDefine.SilenceTick, 0) >= 1)
            Tell("ChatSilence");
        else if (_input.Text.Length > 0 && ChatModule.GetTimeDown() < 0 && ChatModule.SendMessage(_input.Text, specialSend: false))
            _input.Text = "";
        _input.GoOn();
    }

    /// <summary>Goes on to the next channel in which the player can write.</summary>
    private void GoToNextChannel(bool isBackwards)
    {
        int place = Array.FindIndex(s_tabs, static tab => tab.Channel == Channel);
        for (int i = 1; i < s_tabs.Length; i++)
        {
            ChatType next = s_tabs[(place + (isBackwards ? s_tabs.Length - i : i)) % s_tabs.Length].Channel;
            if (next != ChatType.Private && FindMask(next) == null)
            {
                Choose(next);
                break;
            }
        }
        _input.GoOn();
    }

    private void ShowPause()
    {
        int seconds = ChatModule.GetTimeDown();
        if (seconds == _shownPause)
            return;
        _shownPause = seconds;
        Need("textSendTimeMask").Active = seconds >= 0;
        BindText("textSendTime", $"({seconds}s)");
    }

    private void ShowMask()
    {
        string? why = FindMask(Channel);
        Need("ChatMaskBG").Active = why != null;
        Need("Down/ChatInput").Active = why == null;
        BindText("ChatMaskBG/Text", TextManager.GetUIString(why ?? ""));
        Need("ChatChannelSetBtn").Active = Channel == ChatType.Complex;
        Need("ChatMaskBtn").Active = Channel == ChatType.Guild;
        Need("GuildInfo").Active = Channel == ChatType.Guild && ObjectManager.mRole?.IsJionGuild() == true;
    }

    /// <summary>Why the player can't write in a channel; null when he can.</summary>
    private static string? FindMask(ChatType channel) => (channel, ObjectManager.mRole) switch
    {
        (ChatType.Complex or ChatType.System or ChatType.TeamInvite, _) => "ChatPanel_CanNotSpeak",
        (ChatType.Private, _) => ChatModule.IsTalking ? null : "ChatPanel_PrivateTalkTip",
        (ChatType.World, { } role) when role.mLevel < GameConfigManager.GetIntVal("ChatWorldLevelLimit") => "ChatPanel_NoWorldLevel",
        (ChatType.Country, { Nation: 0 }) => "ChatPanel_NoNation",
        (ChatType.Team, { teamID: 0 }) => "ChatPanel_NoTeam",
        (ChatType.Guild, { GuildName: "" }) => "ChatPanel_NoGuild",
        _ => null,
    };

    private void InitFaces()
    {
        Node panel = Need("ChatExpressionPanel"), template = Need("ChatExpressionItem");
        foreach (string code in ChatModule.ExpressionCode)
        {
            Node face = template.Copy(Need("Faces"));
            (face.Name, face.Active) = (code, true);
            face.FindBelow("Face")!.GetComponent<UISprite>()!.spriteName = code;
            BindButton(face.GetComponent<Button>(), () =>
            {
                _input.Text += $"{{{code}}}";
                panel.Active = false;
                _input.GoOn();
            });
        }

        BindButton("BtnExpression", () => panel.Active = !panel.Active);
    }

    private void OnSpeaker(ChatInfo line)
    {
        if (!Need("Speaker").Active)
            ShowSpeaker();
    }

    /// <summary>Each horn sounds for a while; then comes the next.</summary>
    private void ShowSpeaker()
    {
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
