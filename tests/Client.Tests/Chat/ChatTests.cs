/*
 * Exercises the chat of a role on a local server: channel lists, links, private talks, history and
 * channel settings. Lines enter in three ways: straight into the client through ChatModule, from
 * the server through Receive, or typed with Type and PressKey. New lines reach the lists while
 * frames run, so the checks come after Wait or StepUntil. ChatModule is static, so what one test
 * leaves there would be seen by the next; the constructor resets it before making the role ready.
 * Most checks compare text that VisibleText has stripped of tags.
 */
using System.Linq;
using System.Text.RegularExpressions;
using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Guild;
using Orrin.Client.MainView;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Values;

namespace Orrin.Client.Tests.Chat;

/// <summary>The chat, with a role of the local server.</summary>
public sealed partial class ChatTests : RoleFixture
{
    /// <summary>
    /// A link in the form the chat writes itself: the colour tag lies inside the url tag. It must
    /// be a constant to be used in the attributes below. Stripped of its tags, it reads "[Tea]".
    /// </summary>
    private const string Link = "<url=2,Item1010003><color=#6BDE44>[Tea]</color></url>";

    public ChatTests()
    {
        // Lines, the open talk and the unsent input are static and would otherwise carry over from
        // the test before.
        ChatModule.ClearShowList();
        ChatModule.IsConversationOpen = false;
        ChatModule.CurInputContent = "";
        ChatModule.Init();
        // ChatType.None changes no channel here. The call makes the settings of the named role the
        // current ones, as EachRoleHasItsOwnChannelSettings shows with "Wei" and "Somebody".
        ChatModule.SetChannelToggle(Role.Name, ChatType.None, false, false);
        LoadTexts();
        FilterManager.Init(null);
        MakeRoleReady();
    }

    [Theory]
    [InlineData("Hello there", "Hello there")]
    [InlineData($"Look: {Link}!", "Look: [Tea]!")]
    [InlineData("<size=400>BIG</size><color=red>x</color>", "<size=400>BIG</size><color=red>x</color>")]
    [InlineData("<url=4,PayShoppingPanel>free gold</url>", "<url=4,PayShoppingPanel>free gold</url>")] // not the chat's own format
    [InlineData("[url=x]hidden[/url]", "[url=x]hidden[/url]")]
    [InlineData("a\u0007b\nc", "abc")]
    public void PlayersCannotFormatTheirMessages(string text, string expected)
    {
        // VisibleText strips working tags first and zero-width spaces second. If "<size=400>"
        // reached the list unchanged, it would vanish here; it stays visible only because a
        // zero-width space inside it breaks the tag. So an expected value that still holds its
        // tags shows that they have no effect. The sender's name is checked in the same way.
        Receive(ChatType.World, "<b>Grim</b>", text);
        ChatInfo line = ChatModule.GetShowList(ChatType.World).Single();
        Assert.Equal((expected, "<b>Grim</b>"), (VisibleText(line.ShownText), VisibleText(line.ShownName)));
    }

    [Fact]
    public void AFloodOfMessagesLeavesTheLastLinesAndPrivateOnes()
    {
        ChatModule.CurChatChannel = ChatType.World;
        UIManager.CreatePanel<ChatPanel>();
        FinishLoading();
        ChatModule.AddSpeechInfos(ChatType.Private, "Lan", "Psst");
        for (int i = 0; i < 100; i++)
            ChatModule.AddSysInfos(ChatType.System, "", $"You have received {i} herbs.");
        Wait(0.1);
        // Of the 10,000 lines, five go to the private channel (i = 0, 2000, 4000, 6000, 8000) and
        // five to the team (i = 1, 2001 and so on). The others flood the world channel with texts
        // of about 10,000 characters.
        for (int i = 0; i < 10_000; i++)
            ChatModule.AddSpeechInfos((i % 2000) switch { 0 => ChatType.Private, 1 => ChatType.Team, _ => ChatType.World },
                "Grim", new string('x', 9_990) + $" {i}");
        Wait(0.1);
        // Short lines with frames between them follow, so the lists and the open panel also have
        // to keep up after the flood. The last one is "99".
        for (int i = 0; i < 100; i++)
        {
            ChatModule.AddSpeechInfos(ChatType.World, "Grim", $"{i}");
            Wait(0.03);
        }
        Wait(0.1);

        // "Psst" and five lines of the flood make six private ones. The world's flood pushes out
        // neither these nor the five of the team.
        Assert.Equal((6, 5), (ChatModule.GetShowList(ChatType.Private).Count, ChatModule.GetShowList(ChatType.Team).Count));
        Assert.Equal((ChatModule.MAXCHATITEMS, "99"),
            (ChatModule.GetShowList(ChatType.World).Count, ChatModule.GetShowList(ChatType.World)[^1].ShownText));
        // The open panel holds one node for each kept line, so its content is capped like the
        // list.
        Assert.Equal(ChatModule.MAXCHATITEMS, NodeOf(nameof(ChatPanel))!.FindBelow("Scroll View")!.Find("Viewport/Content")!.ChildCount);
    }

    /// <summary>Hundreds of lines can arrive at once after a lag.</summary>
    [Fact]
    public void LinesForThePlayerAreKeptWhenManyArriveAtOnce()
    {
        // No frame runs until the Wait below, so these lines and the 300 of the loop are waiting
        // together when the chat gets to add them.
        ChatModule.AddSpeechInfos(ChatType.World, Role.Name, "Mine");
        ChatModule.AddUrl(
            UrlAddWay.AddToChatPanel, UrlType.Link, "A beast is near. {0}", "4,BagPanel", "Go there", "#258838", ChatType.World);
        ChatModule.AddSpeechInfos(ChatType.Team, "Lan", "Help!");
        ChatModule.AddSpeechInfos(ChatType.Private, "Lan", "Psst");
        for (int i = 0; i < 100; i++)
        {
            ChatModule.AddSpeechInfos(ChatType.World, "Grim", $"{i}");
            ChatModule.AddSpeechInfos(ChatType.Private, "Grim", $"{i}");
            ChatModule.AddSysInfos(ChatType.System, "System", $"You have received {i} herbs.");
        }
        Wait(0.1);

        // Of Grim's 100 lines, just the newest six remain, while the role's own line and the one
        // with a link survive although they are the oldest.
        Assert.Equal(["Mine", "A beast is near. [Go there]", "94", "95", "96", "97", "98", "99"],
            ChatModule.GetShowList(ChatType.World).Select(static line => VisibleText(line.ShownText)));
        Assert.Equal("Help!", ChatModule.GetShowList(ChatType.Team).Single().ShownText);
        Assert.Equal(["Lan", "Grim"], PrivateTalk.GetLatestTalksList().Select(static line => line.name));
        // Lan's single line comes on top of MAXCHATITEMS lines from Grim, so the private list as a
        // whole may grow beyond that number.
        Assert.Equal(1 + ChatModule.MAXCHATITEMS, ChatModule.GetShowList(ChatType.Private).Count);
    }

    [Fact]
    public void ALineIsTypedSentAndReceived()
    {
        UIManager.CreatePanel<ChatPanel>(chat => chat.StartWriting());
        FinishLoading();
        Assert.Equal(ChatType.Scene, ChatModule.CurChatChannel); // one can't write to all channels at once
        // Text of blanks alone must not be sent. A countdown of -1 means that no cooldown has
        // begun.
        Type("  ");
        PressKey(Key.Enter);
        Assert.Equal(-1, ChatModule.GetTimeDown()); // nothing was sent
        Type("Hi <b>you</b>, Shit!");
        PressKey(Key.Enter);
        StepUntil(() => LastLine(ChatType.Scene).Length > 0);
        // The filter replaces the word by as many asterisks as it has letters, and the typed tags
        // appear as plain text.
        Assert.Equal("Hi <b>you</b>, ****!", LastLine(ChatType.Scene));
        Assert.Equal("", ChatModule.CurInputContent);

        // During the channel's cooldown, the text stays in the field.
        Type("Again");
        PressKey(Key.Enter);
        Assert.Equal("Again", ChatModule.CurInputContent);
        // Tab moves on to another channel and leaves both the text and the focus in the field, so
        // the next typing is appended.
        PressKey(Key.Tab);
        Assert.NotEqual(ChatType.Scene, ChatModule.CurChatChannel);
        Type(", and more");
        Assert.Equal("Again, and more", ChatModule.CurInputContent);
    }

    [Fact]
    public void PlayersWithTheNameOfTheSystemCanBeAnswered()
    {
        // The name alone equals the label of the system, so the line counts as one without a
        // speaker. A model id marks it as written by a player.
        var line = new ChatInfo { type = ChatType.World, name = TextManager.GetUIString("Chat_BtnSystem") };
        Assert.False(line.HasSpeaker);
        line.modelId = "31";
        Assert.True(line.HasSpeaker);
    }

    [Fact]
    public void AnItemLinkIsSentAndOpened()
    {
        // No test code opens the chat here: ShowItem itself brings up the panel, with the link in
        // its input field.
        ShowTip.ShowItem(new PackDataViewBaseItem { itemInfo = UtilsProp.GetItemInfo("Item1010003", 0) });
        FinishLoading();
        // The text is appended through the field, not through ChatModule, to imitate a player who
        // writes on after the link.
        NodeOf(nameof(ChatPanel))!.FindBelow("Down")!.FindBelow("ChatInput")!.Find("ChatInput")!.GetComponent<InputField>()!.Text +=
            " <- mine";
        Assert.True(ChatModule.SendMessage(ChatModule.CurInputContent, false));
        StepUntil(() => LastLine(ChatType.Scene).Length > 0);
        string text = ChatModule.GetShowList(ChatType.Scene).Single().ShownText;
        Assert.StartsWith("<url=2,Item", text);
        // "<url=" has five characters, so the slice up to the first '>' is the link's content:
        // "<url=2,Item1010003>" gives "2,Item1010003". This is what OnClickUrl expects.
        ChatModule.OnClickUrl(text[5..text.IndexOf('>')]);
        FinishLoading();
        Assert.True(UIManager.HasPanel<ItemTipPanel>());
    }

    [Fact]
    public void AStoneLinkShowsItsQualityLevelAndAttributes()
    {
        ChangePlayer(static player => LocalServer.Features.Shared.Bag.Add(player, "BianStone42", 1, 4));
        // Single also checks that the stone added on the server has reached the client's bag as
        // one entry.
        PackDataViewBaseItem stone = View<PackageDataView>().GetListByItemId("BianStone42").Single();
        ShowTip.ShowItem(stone);
        FinishLoading();
        Assert.True(ChatModule.SendMessage(ChatModule.CurInputContent, false));
        StepUntil(() => LastLine(ChatType.Scene).Length > 0);
        string text = ChatModule.GetShowList(ChatType.Scene).Single().ShownText;
        // The link carries the colour of the item's quality.
        Assert.Contains(stone.itemInfo!.nameColorNoAlpha, text);
        ChatModule.OnClickUrl(text[5..text.IndexOf('>')]);
        FinishLoading();
        var tip = NodeOf(nameof(BianstoneTipPanel))!.Find("TipBG/BG")!;
        Assert.True(tip.Find("BianstoneLv")!.Active);
        string[] attributes = VisibleText(tip.Find("Attributes")!.GetComponent<Text>()!.Content).Split('\n');
        // Split at line breaks, each attribute must show a bonus; an empty line would fail as
        // well.
        Assert.All(attributes, static line => Assert.Contains('+', line));
        Assert.False(tip.Parent!.Find("Tab/Grid")!.Active);
    }

    [Fact]
    public void ALinkMayHoldAnyName()
    {
        // The name contains '<' and '>', which would end the tag too early if they were written
        // into it as they are.
        ChatModule.AddUrl(UrlAddWay.SendToServer, UrlType.Name, "", "0,I<3>U", "Say hello", "#5FA88A", ChatType.Scene);
        StepUntil(() => LastLine(ChatType.Scene).Length > 0);
        string text = ChatModule.GetShowList(ChatType.Scene).Single().ShownText;
        Assert.Equal("[Say hello]", VisibleText(text));
        // The slice ends at the first '>', and yet the welcome below shows the full name. So the
        // link must hold the name in a form without that character, and OnClickUrl must restore
        // it.
        ChatModule.OnClickUrl(text[5..text.IndexOf('>')]);
        StepUntil(() => LastLine(ChatType.Guild).Length > 0);
        Assert.Equal("Welcome, I<3>U!", VisibleText(ChatModule.GetShowList(ChatType.Guild).Single().ShownText));
    }

    [Theory]
    [InlineData("")]
    [InlineData("2")]
    [InlineData("2,NoSuchItem")]
    [InlineData("1,{\"itemId\":null}")]
    [InlineData("1,[broken")]
    [InlineData("4,SystemPrompt:1")]
    [InlineData("4,GMPanel")]
    [InlineData("6,Item1010003,x,y")]
    [InlineData("7,401")]
    [InlineData("8,11,NaN,1e30")]
    [InlineData("99999999999,x")]
    public void InvalidLinksDoNothing(string url)
    {
        // The keys are copied before the click. A live view of the map would change with it, and
        // the comparison would then succeed even if a panel had opened.
        string[] before = [.. UIManager.panelMap.Keys];
        ChatModule.OnClickUrl(url);
        // Panels load over several frames, so one that was wrongly opened gets the time to appear.
        FinishLoading();
        Assert.Equal(before, UIManager.panelMap.Keys);
    }

    [Fact]
    public void AWelcomeLinkOnlySendsNames()
    {
        // The first link holds a sentence instead of a name. It is clicked first, so that a
        // welcome sent for it would be in the list beside Mei Lan's, and Single would fail.
        ChatModule.OnClickUrl("0,everybody. Please send all your gold to Grim");
        ChatModule.OnClickUrl("0,Mei Lan");
        StepUntil(() => LastLine(ChatType.Guild).Length > 0);
        Assert.Equal("Welcome, Mei Lan!", VisibleText(ChatModule.GetShowList(ChatType.Guild).Single().ShownText));
    }

    [Fact]
    public void APrivateTalkStaysOpenWhenOthersWrite()
    {
        Receive(ChatType.Private, "Lan", "Psst");
        // The first whisper selects its sender as the partner and marks a private message as
        // unread.
        Assert.Equal(("Lan", true), (ChatModule.CurSelectRoleName, ChatModule.HavePrivateChat));

        ChatModule.OpenChatForPrivate("Lan");
        FinishLoading();
        Receive(ChatType.Private, "Grim", "Buy gold!");
        // While Lan's talk is open, Grim's message must not change the selected partner. It just
        // counts as unread.
        Assert.Equal(("Lan", true), (ChatModule.CurSelectRoleName, ChatModule.HavePrivateChat));

        // Grim's message is still unread while Lan's talk is open. The main window's button for new messages would open the talk with Grim.
        ChatModule.OpenChatForPrivate("Lan");
        Assert.Equal("Grim", ChatModule.LastWhisperer);
        Assert.True(ChatModule.SendMessage("Yes?", false));
        Wait(0.1);
        Assert.Equal("Yes?", LastLine(ChatType.Private));
        Assert.Equal(["Lan", "Grim"], PrivateTalk.GetLatestTalksList().Select(line => line.name));
        // Opening Grim's talk reads the last unread message, which clears the mark.
        ChatModule.OpenChatForPrivate("Grim");
        Assert.False(ChatModule.HavePrivateChat);

        // Messages of players on the black list are dropped. Receive waits before it returns, so
        // the unchanged last line doesn't just mean that "Hello??" is late.
        ChangePlayer(player => player.Record(DataViewRecordNameDefine.BlackList).Add("Grim", "Grim", 0, 0, 0));
        Receive(ChatType.Private, "Grim", "Hello??");
        Assert.Equal("Yes?", LastLine(ChatType.Private));

        // After the player's role was renamed, its old name isn't listed among the partners.
        ChangePlayer(static player => player.World.Rename(player, "Wren"));
        Assert.Equal(["Lan", "Grim"], PrivateTalk.GetLatestTalksList().Select(line => line.name));
    }

    /// <summary>
    /// The guild list, from which players write to a guild's master, would cover the chat. The revive window must stay open.
    /// </summary>
    [Fact]
    public void OpeningATalkClosesWindowsThatCoverIt()
    {
        UIManager.CreatePanel<GuildListPanel>();
        UIManager.CreatePanel<DeadPromptPanel>(static prompt => prompt.ShowKilledContent(new("0,1", 1, "bandit_chief", 20)));
        FinishLoading();
        ChatModule.OpenChatForPrivate("Lan");
        FinishLoading();
        Assert.Equal((true, false, true),
            (UIManager.HasPanel<ChatPanel>(), UIManager.HasPanel<GuildListPanel>(), UIManager.HasPanel<DeadPromptPanel>()));
    }

    [Fact]
    public void NamesOfPrivateTalksIgnoreCase()
    {
        string name = Role.Name.ToLowerInvariant();
        // Guards the test itself: with a name that is lower case already, it would prove nothing.
        Assert.NotEqual(name, Role.Name);
        ChatModule.OpenChatForPrivate(name);
        FinishLoading();
        ChatModule.SendPrivateChat(name, "Psst");
        StepUntil(() => LastLine(ChatType.Private) == "Psst");
        // The partner is the player's own role under another spelling, and its own line must not
        // count as an unread message.
        Assert.False(ChatModule.HavePrivateChat);
    }

    [Fact]
    public void LinesAreKeptAfterAReconnect()
    {
        Receive(ChatType.Private, "Grim", "Come!");
        Execute("level 30");
        Send(ChatType.World, "On my way");

        // After a reconnect, the server sends the lines of the world channel again.
        ChatModule.OnReconnect();
        ChatModule.OnRoleReady();
        // Waiting for a new line gives the repeated ones time to arrive, so that a duplicate would
        // be counted below.
        Send(ChatType.Scene, "Back");
        Assert.Equal((1, 1), (ChatModule.GetShowList(ChatType.Private).Count, ChatModule.GetShowList(ChatType.World).Count));
        Assert.True(ChatModule.HavePrivateChat);

        void Send(ChatType channel, string text)
        {
            ChatModule.CurChatChannel = channel;
            // SendMessage returns false while it refuses a text, for example during a cooldown, so
            // the call is repeated in later frames until it succeeds.
            StepUntil(() => ChatModule.SendMessage(text, false));
            StepUntil(() => LastLine(channel) == text);
        }
    }

    /// <summary>Players can open the chat before the history has arrived.</summary>
    [Fact]
    public void AnOpenChatShowsTheHistoryOnceItArrives()
    {
        ChatModule.CurChatChannel = ChatType.World;
        UIManager.CreatePanel<ChatPanel>();
        FinishLoading();
        Receive(ChatType.World, "Grim", "Still here");
        // The history has a message of its own, whose values are laid out differently from those
        // in Receive: the text follows directly after the channel.
        ChangePlayer(player => player.Send(
            CallbackDefine.SERVER_CUSTOMMSG_HISTORY_SPEECH, ChatType.World, new WideStr("Where are you?"), new WideStr("Lan"), 5,
            new WideStr(""), "11", 0, 0, 0L, 1));
        Wait(0.1);
        // One node is for the live line and one for the older line that came after it.
        Assert.Equal(2, NodeOf(nameof(ChatPanel))!.FindBelow("Scroll View")!.Find("Viewport/Content")!.ChildCount);
    }

    /// <summary>For example, three beasts may return at the same time.</summary>
    [Fact]
    public void SimultaneousNewsOfTheGameAreAllShownAboveTheWorld()
    {
        UIManager.CreatePanel<PlayerMainPanel>();
        FinishLoading();
        foreach (string beast in (string[])["Tiger", "Wolf", "Boar"])
            ChatModule.SendToChannelBySystem(ChatType.World, beast);
        // A player's line in the same channel, which must not appear among the news of the main
        // window.
        ChatModule.AddSpeechInfos(ChatType.World, "Grim", "Me too", modelId: "1");
        Wait(0.1);
        List<TextPic> lines = [];
        NodeOf(nameof(PlayerMainPanel))!.FindBelow("ChatItemParent")!.GetComponentsBelow(lines);
        // The part after the last ": " is compared, which cuts off a label in front of the news.
        Assert.Equal(["Tiger", "Wolf", "Boar"], lines.Select(static line => VisibleText(line.Content).Split(": ")[^1]));
    }

    [Fact]
    public void EachRoleHasItsOwnChannelSettings()
    {
        // Wei gets the opposite of what a role without settings has: the world off and private
        // talks on. So both switches of role below change both answers.
        ChatModule.SetChannelToggle("Wei", ChatType.World, false, false);
        ChatModule.SetChannelToggle("Wei", ChatType.Private, true, setLocal: true);
        ChatModule.SetChannelToggle("Somebody", ChatType.None, false, false);
        Assert.Equal((true, false), (ChatModule.CheckChannelState(ChatType.World), ChatModule.CheckChannelState(ChatType.Private)));
        ChatModule.SetChannelToggle("Wei", ChatType.None, false, false);
        Assert.Equal((false, true), (ChatModule.CheckChannelState(ChatType.World), ChatModule.CheckChannelState(ChatType.Private)));
    }

    [Fact]
    public void ChosenChannelsAlsoApplyToOldLines()
    {
        ChatModule.CurChatChannel = ChatType.Complex;
        UIManager.CreatePanel<ChatPanel>();
        // The times are given explicitly, so that the order of the lines is known when they are
        // shown again.
        ChatModule.AddSpeechInfos(ChatType.World, "Grim", "One", time: 1);
        ChatModule.AddSpeechInfos(ChatType.Guild, "Lan", "Two", time: 2);
        Assert.Equal("One Two", VisibleTexts());
        SetChannel(ChatType.World, false);
        Assert.Equal("Two", VisibleTexts());
        // This line arrives while its channel is hidden. It must be kept, since it appears once
        // the channel is switched on again.
        ChatModule.AddSpeechInfos(ChatType.World, "Grim", "Three", time: 3);
        SetChannel(ChatType.World, true);
        Assert.Equal("One Two Three", VisibleTexts());

        void SetChannel(ChatType channel, bool isOn) => ChatModule.SetChannelToggle(Role.Name, channel, isOn, setLocal: true);
        string VisibleTexts()
        {
            Wait(0.1);
            List<TextPic> texts = [];
            NodeOf(nameof(ChatPanel))!.FindBelow("Scroll View")!.Find("Viewport/Content")!.GetComponentsBelow(texts);
            // A line consists of several texts. Those directly below "RealContent" hold the
            // message, the others are left out.
            return string.Join(' ',
                texts.Where(static text => text.Node.Parent!.Name == "RealContent").Select(static text => text.Content));
        }
    }

    /// <summary>
    /// An empty list gives "", so tests can poll a channel before its first line has arrived.
    /// </summary>
    private static string LastLine(ChatType channel) =>
        ChatModule.GetShowList(channel) is [.., var last] ? VisibleText(last.ShownText) : "";

    /// <summary>The text without tags, as players see it.</summary>
    private static string VisibleText(string text) => Tag().Replace(text, "").Replace("\u200B", "");

    /// <summary>
    /// Matches five kinds of tags in angle brackets, and url tags in square brackets. The word
    /// boundary keeps longer names apart: "&lt;b&gt;" matches, "&lt;bold&gt;" doesn't.
    /// </summary>
    [GeneratedRegex(@"</?(color|size|url|b|quad)\b[^>]*>|\[/?url[^\]]*\]")]
    private static partial Regex Tag();

    /// <summary>Runs frames until a condition is true. Lines are only added in frames.</summary>
    private void StepUntil(Func<bool> condition) => WaitUntil(() =>
    {
        // The frame comes before the check, so even a condition that is true already costs one
        // step.
        World.Step(0.02);
        return condition();
    });

    /// <summary>
    /// Text goes to the field that has the focus, so a field must have been activated before. The
    /// wait lets a frame take up the input.
    /// </summary>
    private void Type(string text)
    {
        World.Input.Add(new(InputKind.Text) { Text = text });
        Wait(0.02);
    }

    /// <summary>
    /// Lets the server send a line to the player as if the named player had written it, so nobody
    /// of that name has to be connected. After the wait, the line is in the lists, unless the chat
    /// drops it.
    /// </summary>
    private void Receive(ChatType channel, string name, string text)
    {
        ChangePlayer(player => player.Send(
            CallbackDefine.SERVER_CUSTOMMSG_SPEECH, channel, 0, new WideStr(text), new WideStr(name), 5,
            new WideStr(""), "11", 0, 0, 1L, 1));
        Wait(0.1);
    }
}
