using System.Globalization;
using System.Numerics;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.RedPacket;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Ui;

public sealed partial class SystemText
{
    /// <summary>What shows together with a broadcast.</summary>
    public enum BroadcastType
    {
        Normal = 0,

        /// <summary>A red packet. The text begins with its kind and a colon.</summary>
        RedPacket = 1,
        UnKnow = 2,
    }

    /// <summary>The space that the open windows leave for running lines.</summary>
    private enum LineSpace
    {
        World,
        BesideChat,
        Corners,
    }

    private const int PulseCount = 3;
    private const double HalfPulseSeconds = 0.5;

    /// <summary>
    /// The vertical positions of the running lines in the world, and their places in the corners of the screen. Null for a line that never
    /// moves to a corner.
    /// </summary>
    private static readonly (string Band, float InWorld, Vector2? InCorner)[] s_bands =
        [("BroadcastBG", -64, new(-468, -8)), ("ImportantBroadBG", -100, new(468, -8)), ("Speaker", -136, null)];

    private const float BandHeight = 32;
    private const float WidthInWorld = 600, WidthInCorner = 320, WidthBesideChat = 530, OffsetBesideChat = 295;

    private LineSpace _lineSpace;
    private ScrollingLine _broadcasts = null!;
    private ScrollingLine _importantBroadcasts = null!;
    private Sequence? _greatBroadcast;

    /// <summary>Lets a text run across the top of the screen, after those that are waiting.</summary>
    /// <param name="mustShow">Whether the text must not be dropped when many are waiting.</param>
    public static void AddBroadcast(string? value, bool mustShow = false) => Window?._broadcasts.Add(value, mustShow);

    /// <summary>Shows news of a battle. Opens the window for it if necessary.</summary>
    /// <param name="bAddChat">Whether the news also go into the chat.</param>
    public static void ShowBattleSystemText(int type, string content, bool bAddChat = false)
    {
        if (!UIManager.HasPanel(nameof(SystemText)))
            UIManager.CreatePanel<SystemText>();
        if (type == (int)MessageDefine.TIPSTYPE.TIPSTYPE_GREAT_EVENT_BROAD_MESSAGE)
            UIManager.CallPanelFunc<SystemText>((view, _) => ((SystemText)view).AddGreatBroadText(content));
        else if (type == (int)MessageDefine.TIPSTYPE.TIPSTYPE_IMPORTANT_EVENT_BROAD_MESSAGE)
            UIManager.CallPanelFunc<SystemText>((view, _) => ((SystemText)view).AddBroadText(content));
        if (bAddChat)
            ChatModule.AddSpeechInfos(ChatType.World, TextManager.GetUIString("Chat_BtnSystem"), content);
    }

    /// <summary>Shows news of a battle, and adds a link to a place on the map to the chat.</summary>
    public static void ShowBattleSystemText(int type, string content, Vector3 pos)
    {
        string x = pos.X.ToString(CultureInfo.InvariantCulture), z = pos.Z.ToString(CultureInfo.InvariantCulture);
        ShowBattleSystemText(type, $"{content} {LabelTool.green}[{x},{z}]</color>");
        ChatModule.AddUrl(
            UrlAddWay.AddToChatPanel, UrlType.FindRoad, content + " {0}",
            $"{(int)UrlType.FindRoad},{GameSceneManager.sceneID},{x},{z}", $"{x},{z}", "#258838", ChatType.World);
    }

    public void AddBroadcastText(string? value, int type = 0) => _broadcasts.Add(value);

    /// <summary>Lets an important text run across the screen, unless a great broadcast is shown.</summary>
    public void AddImportantBroadText(string? value)
    {
        if (!Need("GreatBroadBG").Active)
            _importantBroadcasts.Add(value);
    }

    /// <summary>Shows a large pulsing text in the middle of the screen, unless there is one already.</summary>
    public void AddGreatBroadText(string? value)
    {
        Need("ImportantBroadBG").Active = false;
        if (string.IsNullOrEmpty(value) || _greatBroadcast?.IsRunning == true)
            return;
        var band = Need("GreatBroadBG");
        var text = Need<Text>("GreatBroadBG/BroadcastTip");
        var fade = text.Node.GetOrAddComponent<OpacityGroup>();
        band.Active = true;
        text.Content = value;
        fade.Opacity = 1;
        _greatBroadcast = new Sequence(text).Then(fade.TweenOpacity(0.5f, HalfPulseSeconds)).Then(fade.TweenOpacity(1, HalfPulseSeconds));
        _greatBroadcast.Loop(PulseCount).InRealTime().OnEnd(() => band.Active = false);
    }

    /// <summary>Adds a broadcast to the stack. While a window covers the world, it shows as a tip instead.</summary>
    public void AddBroadText(string? value, string effectID = "", BroadcastType type = BroadcastType.Normal)
    {
        // The first battle is a story of the past, where current news don't fit.
        if (GameSceneManager.bInBattleGuideScene())
            return;
        if (value != null && UIManager.IsWorldCovered)
        {
            AddTip(type == BroadcastType.RedPacket ? value[(value.IndexOf(':', StringComparison.Ordinal) + 1)..] : value, isSystem: false);
            return;
        }

        var stack = Need("BroadBG/Content");
        if (value == null || Take(PoolManagerUtils.PoolKey.Prefab_SystemTextBroad, stack) is not { } item)
            return;
        var icon = item.FindChild("AnounceTip/BroadcastIcon")!;
        icon.Active = type == BroadcastType.RedPacket;
        string text = type == BroadcastType.UnKnow ? "" : value;
        if (type == BroadcastType.RedPacket && value.Split(':', 2) is [var kind, var words])
        {
            text = words;
            BindButton(icon.GetOrAddComponent<Button>(), () => OpenRedPackets((SendRPType)UtilTools.IntParse(kind)));
            if (icon.GetComponent<Widget>() is { } picture)
                picture.Touchable = true;
        }

        item.FindChild("AnounceTip")!.GetComponent<Text>()!.Content = text;
        AddEffect(effectID);
        ShowFor(type switch { BroadcastType.Normal => 2, BroadcastType.RedPacket => 4, _ => 0 },
            PoolManagerUtils.PoolKey.Prefab_SystemTextBroad, stack, item);
    }

    private static void OpenRedPackets(SendRPType kind) => UIManager.CreatePanel<RedPacketPanel>(packets => packets.OpenTab(kind));

    /// <summary>Moves the running lines, so that they don't cross the title of an open window.</summary>
    protected override void OnFrame()
    {
        LineSpace lineSpace = FindLineSpace();
        if (lineSpace == _lineSpace)
            return;
        _lineSpace = lineSpace;
        Need("BroadBG").Active = lineSpace == LineSpace.World;
        foreach (var (name, inWorld, inCorner) in s_bands)
        {
            Area band = Need(name).Area!;
            (band.AnchoredPosition, float width) = lineSpace switch
            {
                LineSpace.World => (new(0, inWorld), WidthInWorld),
                LineSpace.BesideChat => (new(OffsetBesideChat, inWorld), WidthBesideChat),
                _ when inCorner is { } corner => (corner, WidthInCorner),
                _ => (new(0, BandHeight - Node.Area!.Height), WidthInWorld),
            };
            band.SizeOffset = new(width, BandHeight);
        }
    }

    private static LineSpace FindLineSpace()
    {
        // The banner of a new function is in the middle, so the lines can stay at the top.
        if (!UIManager.IsWorldCoveredExceptBy(UIManager.GetPanelScript<FuncActivityPanel>()))
            return LineSpace.World;
        return UIManager.GetPanelScript<ChatPanel>().OrNull() is { } chat && !UIManager.IsWorldCoveredExceptBy(chat)
            ? LineSpace.BesideChat : LineSpace.Corners;
    }

    private void CreateScrollingLines()
    {
        _broadcasts = new(Need("BroadcastBG"), Need<Text>("BroadcastBG/BroadcastTip"));
        _importantBroadcasts = new(Need("ImportantBroadBG"), Need<Text>("ImportantBroadBG/BroadcastTip"));
    }
}
