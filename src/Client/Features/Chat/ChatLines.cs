/*
 * Keeps up to four recent chat lines on the main screen, with buttons that open the chat, the
 * latest whisper and the red packets. RefreshAllChatItems rebuilds the lines from the stored
 * channels when the role is ready or a channel changes. Between rebuilds, OnLineAdded filters and
 * throttles each new line before AddChat shows it. The queue _lines and the order of the nodes
 * under the parent must agree, since the oldest text is reused for the newest line.
 */
using Orrin.Client.Features.RedPacket;
using Orrin.Client.Features.Team;
using Orrin.Client.MainView;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Chat;

/// <summary>The latest chat lines on the main screen.</summary>
public sealed class ChatLines : MainBlock
{
    private const int MaxLines = 4;
    private const int EmojiSize = 20;

    private const double FadeSeconds = 0.2;

    /// <summary>
    /// Whispers are left out, as the FriendChat button announces them. Each channel listed has an
    /// icon, so Format needs no check for -1.
    /// </summary>
    private static readonly ChatType[] s_shownChannels =
        [ChatType.Country, ChatType.World, ChatType.Guild, ChatType.Team, ChatType.TeamInvite, ChatType.Scene, ChatType.Cross];

    private readonly Queue<TextPic> _lines = [];
    private bool _isHidden;
    private int _lastShownSecond = -1;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("ChatContainer/Image/BtnSystem"), static () => UIManager.CreatePanel<ChatPanel>());
        BindButton(Need<Button>("FriendChat/Btn"), static () => ChatModule.OpenChatForPrivate(ChatModule.LastWhisperer));
        BindButton(Need<Button>("RedPacket/Btn"), static () => Role?.Get<RedPackets>().RequestRedPacket(true));
        BindButton(Need<Button>("BtnWrite"), static () => UIManager.CreatePanel<ChatPanel>(static chat => chat.StartWriting()));
        ChatModule.LineAdded.Add(this, OnLineAdded);
        ChatModule.WhispersChanged.Add(this, _ => ShowFriendPrivateChat());
        ChatModule.ChannelChanged.Add(this, _ => RefreshAllChatItems());
    }

    protected internal override void OnReady(CRoleObject role)
    {
        RefreshAllChatItems();
        ShowFriendPrivateChat();
    }

    /// <summary>Hides the lines while a change of power is shown in the same place.</summary>
    protected override void OnFrame()
    {
        // Equal values mean that the lines are already in the right state, so a fade starts only
        // when the state changes.
        if (_isHidden == SystemText.IsCountingPower)
            return;
        _isHidden = !_isHidden;
        var lines = Need("ChatContainer/Image/Mask").GetOrAddComponent<OpacityGroup>();
        // Ends a fade that is still running, so that two tweens don't set the same opacity.
        Tween.Stop(lines);
        lines.TweenOpacity(_isHidden ? 0 : 1, FadeSeconds).InRealTime();
    }

    public void SetRedPacketTip(bool show) => Need("RedPacket").Active = show;

    public void RefreshAllChatItems()
    {
        while (_lines.TryDequeue(out TextPic? line))
            line.Node.Destroy();
        Need("ChatContainer/Image/Back").Active = false;
        // The channels are stored apart, so their lines are merged by time before the last four
        // are taken. The sort is stable: lines of the same second keep the order of
        // s_shownChannels.
        foreach (ChatInfo line in s_shownChannels.SelectMany(ChatModule.GetShowList).Where(IsShownHere)
            .OrderBy(static line => line.time).TakeLast(MaxLines))
            AddChat(line);
    }

    private void OnLineAdded(ChatInfo line)
    {
        // The order matters: CheckPmpAddTimer records the time, so a line that isn't shown here
        // must not reach it.
        if (IsShownHere(line) && CheckPmpAddTimer(line))
            AddChat(line);
        // Stands apart from the test above, so a teammate's words reach the team block whatever
        // that test decides.
        if (line.type == ChatType.Team)
            PlayerMainPanel.Get<TeamBlock>()?.SetMemberSpeak(line.name, ChatModule.GenerateExpressionCode(line.ShownText, EmojiSize, 1));
    }

    private static bool IsShownHere(ChatInfo line) =>
        s_shownChannels.Contains(line.type) && (line.type != ChatType.Cross || ChatModule.CheckChannelState(ChatType.Cross));

    /// <summary>Limits how often other players' lines in public channels appear. No other lines are limited.</summary>
    private bool CheckPmpAddTimer(ChatInfo line)
    {
        int second = UtilTools.GetLocalTotleSecond();
        // With a pmpChatDealy of 3 and a last line at second 100, public chatter at 102 is dropped
        // and at 103 shown. A negative difference, as after the clock has gone back, lets the line
        // through.
        if (ChatModule.IsPublicChatter(line) && second - _lastShownSecond is >= 0 and var elapsed && elapsed < SystemSetting.pmpChatDealy)
            return false;
        // Lines that aren't limited also restart the interval for public chatter.
        _lastShownSecond = second;
        return true;
    }

    private void AddChat(ChatInfo line)
    {
        Need("ChatContainer/Image/Back").Active = true;
        Node parent = Need("ChatItemParent");
        TextPic text;
        // The first four lines copy the template. After that the oldest text is reused, so its
        // click handler is not added again.
        if (_lines.Count < MaxLines)
        {
            Node item = Need("ChatItem").Copy(parent);
            item.Active = true;
            text = item.GetComponent<TextPic>()!;
            text.onHrefClick.Add(this, ChatModule.OnClickUrl);
        }
        else
        {
            text = _lines.Dequeue();
            // Moves the reused text behind its siblings, so that it appears as the newest line.
            text.Node.SiblingIndex = parent.ChildCount - 1;
        }

        _lines.Enqueue(text);
        text.Content = ChatModule.GenerateExpressionCode(Format(line), EmojiSize, 1);
    }

    private static string Format(ChatInfo line)
    {
        string tag = UtilTools.FormatWith(TextManager.GetUIString("ChatFormatExpressionCodeChannel"),
            ChatModule.GetChannelNameIndex(line.type));
        string colour = ChatModule.GetChannelColor(line.type);
        return $"{tag}{ChatModule.GenerateVipName(line.vip, line.ShownName)}: <color={colour}>{line.ShownText}</color>";
    }

    private void ShowFriendPrivateChat() => Need("FriendChat").Active = ChatModule.HavePrivateChat;
}
