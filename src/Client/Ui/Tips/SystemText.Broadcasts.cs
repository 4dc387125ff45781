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
    /// <summary>What a broadcast in the stack brings along.</summary>
    public enum BroadcastType
    {
        Normal = 0,

        /// <summary>Its text begins with the kind of packet and a colon.</summary>
        RedPacket = 1,
        UnKnow = 2,
    }

    /// <summary>What open windows leave to lines that run.</summary>
    private enum Room
    {
        World,
        BesideChat,
        Corners,
    }

    private const int Pulses = 3;
    private const double HalfPulse = 0.5;

    /// <summary>
    /// Where lines run: below one another in the world, also beside the chat, and in the corners above another open window, or below it.
    /// </summary>
    private static readonly (string Band, float InWorld, Vector2? InCorner)[] s_bands =
        [("BroadcastBG", -64, new(-468, -8)), ("ImportantBroadBG", -100, new(468, -8)), ("Speaker", -136, null)];

    private const float BandHeight = 32;
    private const float WidthInWorld = 600, WidthInCorner = 320, WidthBesideChat = 530, BesideChat = 295;

    private Room _room;
    private ScrollingLine _broadcasts = null!;
    private ScrollingLine _importantBroadcasts = null!;
    private Sequence? _greatBroadcast;

    /// <summary>Sends a line across the top of the screen, after those that wait.</summary>
    /// <param name="stays">Of other lines the oldest give way when many wait.</param>
    public static void AddBroadcast(string? value, bool stays = false) => Window?._broadcasts.Add(value, stays);

    /// <summary>Tells everybody of a battle, also when the window has to open first.</summary>
    /// <param name="bAddChat">As a line of the chat, too.</param>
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

    /// <summary>The same with a place on the map, to which a link in the chat leads.</summary>
    public static void ShowBattleSystemText(int type, string content, Vector3 pos)
    {
        string x = pos.X.ToString(CultureInfo.InvariantCulture), z = pos.Z.ToString(CultureInfo.InvariantCulture);
        ShowBattleSystemText(type, $"{content} {LabelTool.green}[{x},{z}]</color>");
        ChatModule.AddUrl(
            UrlAddWay.AddToChatPanel, UrlType.FindRoad, content + " {0}",
            $"{(int)UrlType.FindRoad},{GameSceneManager.sceneID},{x},{z}", $"{x},{z}", "#258838", ChatType.World);
    }

    public void AddBroadcastText(string? value, int type = 0) => _broadcasts.Add(value);

    /// <summary>Sends a line with pictures, unless a great broadcast shows.</summary>
    public void AddImportantBroadText(string? value)
    {
        if (!Need("GreatBroadBG").Active)
            _importantBroadcasts.Add(value);
    }

    /// <summary>Lets a text pulse in the middle of the screen, unless one does already.</summary>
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
        _greatBroadcast = new Sequence(text).Then(fade.TweenOpacity(0.5f, HalfPulse)).Then(fade.TweenOpacity(1, HalfPulse));
        _greatBroadcast.Loop(Pulses).InRealTime().OnEnd(() => band.Active = false);
    }

    /// <summary>Adds a broadcast to the stack, with an effect or a red packet.</summary>
    public void AddBroadText(string? value, string effectID = "", BroadcastType type = BroadcastType.Normal)
    {
        // The news of the day have no place in an old story.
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

    /// <summary>Nothing that merely passes by crosses the title of a window that the player reads.</summary>
    protected override void OnFrame()
    {
        Room room = FindRoom();
        if (room == _room)
            return;
        _room = room;
        Need("BroadBG").Active = room == Room.World;
        foreach (var (name, inWorld, inCorner) in s_bands)
        {
            Area band = Need(name).Area!;
            (band.AnchoredPosition, float width) = room switch
            {
                Room.World => (new(0, inWorld), WidthInWorld),
                Room.BesideChat => (new(BesideChat, inWorld), WidthBesideChat),
                _ when inCorner is { } corner => (corner, WidthInCorner),
                _ => (new(0, BandHeight - Node.Area!.Height), WidthInWorld),
            };
            band.SizeOffset = new(width, BandHeight);
        }
    }

    private static Room FindRoom()
    {
        // The banner of a new function leaves the top free.
        if (!UIManager.IsWorldCoveredBeside(UIManager.GetPanelScript<FuncActivityPanel>()))
            return Room.World;
        return UIManager.GetPanelScript<ChatPanel>().OrNull() is { } chat && !UIManager.IsWorldCoveredBeside(chat)
            ? Room.BesideChat : Room.Corners;
    }

    private void StartLines()
    {
        _broadcasts = new(Need("BroadcastBG"), Need<Text>("BroadcastBG/BroadcastTip"));
        _importantBroadcasts = new(Need("ImportantBroadBG"), Need<Text>("ImportantBroadBG/BroadcastTip"));
    }
}
