using Orrin.Client.Features.RedPacket;
using Orrin.Client.Features.Team;
using Orrin.Client.MainView;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Chat;

/// <summary>The last lines of the chat, over the world.</summary>
public sealed class ChatLines : MainBlock
{
    private const int MostLines = 4;
    private const int FaceSize = 20;

    private const double FadeSeconds = 0.2;

    private static readonly ChatType[] s_channels =
        [ChatType.Country, ChatType.World, ChatType.Guild, ChatType.Team, ChatType.TeamInvite, ChatType.Scene, ChatType.Cross];

    private readonly Queue<TextPic> _lines = [];
    private bool _isAside;
    private int _lastSecond = -1;

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("ChatContainer/Image/BtnSystem"), static () => UIManager.CreatePanel<ChatPanel>());
        BindButton(Need<Button>("FriendChat/Btn"), static () => ChatModule.OpenChatForPrivate(ChatModule.LastWhisperer));
        BindButton(Need<Button>("RedPacket/Btn"), static () => Role?.Get<RedPackets>().RequestRedPacket(true));
        BindButton(Need<Button>("BtnWrite"), static () => UIManager.CreatePanel<ChatPanel>(static chat => chat.Write()));
        ChatModule.Heard.Add(this, OnHeard);
        ChatModule.PrivateNews.Add(this, _ => ShowFriendPrivateChat());
        ChatModule.Emptied.Add(this, _ => RefreshAllChatItems());
    }

    protected internal override void OnReady(CRoleObject role)
    {
        RefreshAllChatItems();
        ShowFriendPrivateChat();
    }

    /// <summary>The battle power is counted there, and neither could be read.</summary>
    protected override void OnFrame()
    {
        if (_isAside == SystemText.IsCountingPower)
            return;
        _isAside = !_isAside;
        var lines = Need("ChatContainer/Image/Mask").GetOrAddComponent<OpacityGroup>();
        Tween.Stop(lines);
        lines.TweenOpacity(_isAside ? 0 : 1, FadeSeconds).InRealTime();
    }

    public void SetRedPacketTip(bool show) => Need("RedPacket").Active = show;

    /// <summary>Shows what was said last, so that a new scene doesn't interrupt a talk.</summary>
    public void RefreshAllChatItems()
    {
        while (_lines.TryDequeue(out TextPic? line))
            line.Node.Destroy();
        Need("ChatContainer/Image/Back").Active = false;
        foreach (ChatInfo line in s_channels.SelectMany(ChatModule.GetShowList).Where(BelongsHere)
            .OrderBy(static line => line.time).TakeLast(MostLines))
            AddChat(line);
    }

    private void OnHeard(ChatInfo line)
    {
        if (BelongsHere(line) && CheckPmpAddTimer(line))
            AddChat(line);
        if (line.type == ChatType.Team)
            PlayerMainPanel.Get<TeamBlock>()?.SetMemberSpeak(line.name, ChatModule.GenerateExpressionCode(line.ShownText, FaceSize, 1));
    }

    private static bool BelongsHere(ChatInfo line) =>
        s_channels.Contains(line.type) && (line.type != ChatType.Cross || ChatModule.CheckChannelState(ChatType.Cross));

    /// <summary>Nobody can read faster than this; the player always sees his own words, and those of his team and guild.</summary>
    private bool CheckPmpAddTimer(ChatInfo line)
    {
        int second = UtilTools.GetLocalTotleSecond();
        if (!line.IsMainPlayer && ChatModule.IsForAll(line.type)
            && second - _lastSecond is >= 0 and var gone && gone < SystemSetting.pmpChatDealy)
            return false;
        _lastSecond = second;
        return true;
    }

    private void AddChat(ChatInfo line)
    {
        Need("ChatContainer/Image/Back").Active = true;
        Node parent = Need("ChatItemParent");
        TextPic text;
        if (_lines.Count < MostLines)
        {
            Node item = Need("ChatItem").Copy(parent);
            item.Active = true;
            text = item.GetComponent<TextPic>()!;
            text.onHrefClick.Add(this, ChatModule.OnClickUrl);
        }
        else
        {
            text = _lines.Dequeue();
            text.Node.SiblingIndex = parent.ChildCount - 1;
        }

        _lines.Enqueue(text);
        text.Content = ChatModule.GenerateExpressionCode(Format(line), FaceSize, 1);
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
