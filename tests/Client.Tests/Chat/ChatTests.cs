using System.Linq;
using System.Text.RegularExpressions;
using Orrin.Client.Combat;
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
    private const string Link = "<url=2,Item1010003><color=#6BDE44>[Tea]</color></url>";

    public ChatTests()
    {
        ChatModule.ClearShowList();
        ChatModule.IsConversationOpen = false;
        ChatModule.CurInputContent = "";
        ChatModule.Init();
        ChatModule.SetChannelToggle(Role.Name, ChatType.None, false, false);
        LoadTexts();
        FilterManager.Init(null);
        MakeRoleReady();
    }

    [Theory]
    [InlineData("Hello there", "Hello there")]
    [InlineData($"Look: {Link}!", "Look: [Tea]!")]
    [InlineData("<size=400>BIG</size><color=red>x</color>", "<size=400>BIG</size><color=red>x</color>")]
    [InlineData("<url=4,PayShoppingPanel>free gold</url>", "<url=4,PayShoppingPanel>free gold</url>")] // not as the chat writes links
    [InlineData("[url=x]hidden[/url]", "[url=x]hidden[/url]")]
    [InlineData("a\u0007b\nc", "abc")]
    public void WhatOthersWriteShowsAsTheyWroteIt(string written, string seen)
    {
        Hear(ChatType.World, "<b>Grim</b>", written);
        ChatInfo line = ChatModule.GetShowList(ChatType.World).Single();
        Assert.Equal((seen, "<b>Grim</b>"), (Letters(line.ShownText), Letters(line.ShownName)));
    }

    [Fact]
    public void AFloodLeavesTheLastLinesAndAllForThePlayer()
    {
        ChatModule.CurChatChannel = ChatType.World;
        UIManager.CreatePanel<ChatPanel>();
        FinishLoading();
        ChatModule.AddSpeechInfos(ChatType.Private, "Lan", "Psst");
        for (int i = 0; i < 100; i++)
            ChatModule.AddSysInfos(ChatType.System, "", $"You have received {i} herbs.");
        Wait(0.1);
        for (int i = 0; i < 10_000; i++)
            ChatModule.AddSpeechInfos((i % 2000) switch { 0 => ChatType.Private, 1 => ChatType.Team, _ => ChatType.World },
                "Grim", new string('x', 9_990) + $" {i}");
        Wait(0.1);
        for (int i = 0; i < 100; i++)
        {
            ChatModule.AddSpeechInfos(ChatType.World, "Grim", $"{i}");
            Wait(0.03);
        }
        Wait(0.1);

        Assert.Equal((6, 5), (ChatModule.GetShowList(ChatType.Private).Count, ChatModule.GetShowList(ChatType.Team).Count));
        Assert.Equal((ChatModule.MAXCHATITEMS, "99"),
            (ChatModule.GetShowList(ChatType.World).Count, ChatModule.GetShowList(ChatType.World)[^1].ShownText));
        Assert.Equal(ChatModule.MAXCHATITEMS, NodeOf(nameof(ChatPanel))!.FindBelow("Scroll View")!.Find("Viewport/Content")!.ChildCount);
    }

    /// <summary>After a moment's lag hundreds of lines arrive at once.</summary>
    [Fact]
    public void NobodyPushesOutWhatIsMeantForThePlayer()
    {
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

        Assert.Equal(["Mine", "A beast is near. [Go there]", "94", "95", "96", "97", "98", "99"],
            ChatModule.GetShowList(ChatType.World).Select(static line => Letters(line.ShownText)));
        Assert.Equal("Help!", ChatModule.GetShowList(ChatType.Team).Single().ShownText);
        Assert.Equal(["Lan", "Grim"], PrivateTalk.GetLatestTalksList().Select(static line => line.name));
        Assert.Equal(1 + ChatModule.MAXCHATITEMS, ChatModule.GetShowList(ChatType.Private).Count);
    }

    [Fact]
    public void ALineIsTypedSentAndHeard()
    {
        UIManager.CreatePanel<ChatPanel>(chat => chat.StartWriting());
        FinishLoading();
        Assert.Equal(ChatType.Scene, ChatModule.CurChatChannel); // among all lines one can't write
        Type("Hi <b>you</b>, Shit!");
        PressKey(Key.Enter);
        Await(() => Said(ChatType.Scene).Length > 0);
        Assert.Equal("Hi <b>you</b>, ****!", Said(ChatType.Scene));
        Assert.Equal("", ChatModule.CurInputContent);

        // The channel rests for a while, and what was written waits.
        Type("Again");
        PressKey(Key.Enter);
        Assert.Equal("Again", ChatModule.CurInputContent);
        PressKey(Key.Tab);
        Assert.NotEqual(ChatType.Scene, ChatModule.CurChatChannel);
        Type(", and more");
        Assert.Equal("Again, and more", ChatModule.CurInputContent);
    }

    [Fact]
    public void APlayerWhoIsCalledLikeTheSystemCanBeAnswered()
    {
        var line = new ChatInfo { type = ChatType.World, name = TextManager.GetUIString("Chat_BtnSystem") };
        Assert.False(line.HasSpeaker);
        line.modelId = "31";
        Assert.True(line.HasSpeaker);
    }

    [Fact]
    public void AnItemIsLinkedAndLookedAt()
    {
        ShowTip.ShowItem(new PackDataViewBaseItem { itemInfo = UtilsProp.GetItemInfo("Item1010003", 0) });
        FinishLoading();
        NodeOf(nameof(ChatPanel))!.FindBelow("Down")!.FindBelow("ChatInput")!.Find("ChatInput")!.GetComponent<InputField>()!.Text +=
            " <- mine";
        Assert.True(ChatModule.SendMessage(ChatModule.CurInputContent, false));
        Await(() => Said(ChatType.Scene).Length > 0);
        string text = ChatModule.GetShowList(ChatType.Scene).Single().ShownText;
        Assert.StartsWith("<url=2,Item", text);
        ChatModule.OnClickUrl(text[5..text.IndexOf('>')]);
        FinishLoading();
        Assert.True(UIManager.HasPanel<ItemTipPanel>());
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
    public void ABrokenLinkDoesNothing(string url)
    {
        string[] before = [.. UIManager.panelMap.Keys];
        ChatModule.OnClickUrl(url);
        FinishLoading();
        Assert.Equal(before, UIManager.panelMap.Keys);
    }

    [Fact]
    public void AWelcomeLinkLetsThePlayerSayNothingButAName()
    {
        ChatModule.OnClickUrl("0,everybody. Please send all your gold to Grim");
        ChatModule.OnClickUrl("0,Mei Lan");
        Await(() => Said(ChatType.Guild).Length > 0);
        Assert.Equal("Welcome, Mei Lan!", Letters(ChatModule.GetShowList(ChatType.Guild).Single().ShownText));
    }

    [Fact]
    public void WhispersFindTheirListAndKeepTheirPartner()
    {
        Hear(ChatType.Private, "Lan", "Psst");
        Assert.Equal(("Lan", true), (ChatModule.CurSelectRoleName, ChatModule.HavePrivateChat));

        ChatModule.OpenChatForPrivate("Lan");
        FinishLoading();
        Hear(ChatType.Private, "Grim", "Buy gold!");
        Assert.Equal(("Lan", true), (ChatModule.CurSelectRoleName, ChatModule.HavePrivateChat));

        // The open talk takes nothing off who waits elsewhere; the button leads to him.
        ChatModule.OpenChatForPrivate("Lan");
        Assert.Equal("Grim", ChatModule.LastWhisperer);
        Assert.True(ChatModule.SendMessage("Yes?", false));
        Wait(0.1);
        Assert.Equal("Yes?", Said(ChatType.Private));
        Assert.Equal(["Lan", "Grim"], PrivateTalk.GetLatestTalksList().Select(line => line.name));
        ChatModule.OpenChatForPrivate("Grim");
        Assert.False(ChatModule.HavePrivateChat);

        ChangePlayer(player => player.Record(DataViewRecordNameDefine.BlackList).Add("Grim", "Grim", 0, 0, 0));
        Hear(ChatType.Private, "Grim", "Hello??");
        Assert.Equal("Yes?", Said(ChatType.Private));

        // Whoever takes another name hasn't whispered to himself.
        ChangePlayer(static player => player.World.Rename(player, "Wren"));
        Assert.Equal(["Lan", "Grim"], PrivateTalk.GetLatestTalksList().Select(line => line.name));
    }

    /// <summary>
    /// Who writes to a guild's master out of the list of guilds reads what he writes. Whoever answers a whisper while he lies struck down
    /// can still rise.
    /// </summary>
    [Fact]
    public void NoBoxLiesOverTheTalkThatItOpens()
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
    public void ANameInSmallLettersLeadsToTheSameTalk()
    {
        string written = Role.Name.ToLowerInvariant();
        Assert.NotEqual(written, Role.Name);
        ChatModule.OpenChatForPrivate(written);
        FinishLoading();
        ChatModule.SendPrivateChat(written, "Psst");
        Await(() => Said(ChatType.Private) == "Psst");
        Assert.False(ChatModule.HavePrivateChat);
    }

    [Fact]
    public void WhatWasSaidOutlastsALostConnection()
    {
        Hear(ChatType.Private, "Grim", "Come!");
        Execute("level 30");
        Say(ChatType.World, "On my way");

        // The server tells once more what was said to all.
        ChatModule.OnReconnect();
        ChatModule.OnRoleReady();
        Say(ChatType.Scene, "Back");
        Assert.Equal((1, 1), (ChatModule.GetShowList(ChatType.Private).Count, ChatModule.GetShowList(ChatType.World).Count));
        Assert.True(ChatModule.HavePrivateChat);

        void Say(ChatType channel, string text)
        {
            ChatModule.CurChatChannel = channel;
            Await(() => ChatModule.SendMessage(text, false));
            Await(() => Said(channel) == text);
        }
    }

    /// <summary>Who opens the chat right after he has come may be there before they are.</summary>
    [Fact]
    public void AnOpenChatShowsLinesOfBeforeThatComeOnlyNow()
    {
        ChatModule.CurChatChannel = ChatType.World;
        UIManager.CreatePanel<ChatPanel>();
        FinishLoading();
        Hear(ChatType.World, "Grim", "Still here");
        ChangePlayer(player => player.Send(
            CallbackDefine.SERVER_CUSTOMMSG_HISTORY_SPEECH, ChatType.World, new WideStr("Where are you?"), new WideStr("Lan"), 5,
            new WideStr(""), "11", 0, 0, 0L, 1));
        Wait(0.1);
        Assert.Equal(2, NodeOf(nameof(ChatPanel))!.FindBelow("Scroll View")!.Find("Viewport/Content")!.ChildCount);
    }

    /// <summary>Such as those of three beasts that are back at the same time.</summary>
    [Fact]
    public void NewsOfTheGameShowOverTheWorldHoweverManyComeAtOnce()
    {
        UIManager.CreatePanel<PlayerMainPanel>();
        FinishLoading();
        foreach (string beast in (string[])["Tiger", "Wolf", "Boar"])
            ChatModule.SendToChannelBySystem(ChatType.World, beast);
        ChatModule.AddSpeechInfos(ChatType.World, "Grim", "Me too", modelId: "1");
        Wait(0.1);
        List<TextPic> lines = [];
        NodeOf(nameof(PlayerMainPanel))!.FindBelow("ChatItemParent")!.GetComponentsBelow(lines);
        Assert.Equal(["Tiger", "Wolf", "Boar"], lines.Select(static line => Letters(line.Content).Split(": ")[^1]));
    }

    [Fact]
    public void EachRoleKeepsItsChannels()
    {
        ChatModule.SetChannelToggle("Wei", ChatType.World, false, false);
        ChatModule.SetChannelToggle("Wei", ChatType.Private, true, setLocal: true);
        ChatModule.SetChannelToggle("Somebody", ChatType.None, false, false);
        Assert.Equal((true, false), (ChatModule.CheckChannelState(ChatType.World), ChatModule.CheckChannelState(ChatType.Private)));
        ChatModule.SetChannelToggle("Wei", ChatType.None, false, false);
        Assert.Equal((false, true), (ChatModule.CheckChannelState(ChatType.World), ChatModule.CheckChannelState(ChatType.Private)));
    }

    [Fact]
    public void AmongAllLinesAreThoseOfTheChosenChannelsAlsoOldOnes()
    {
        ChatModule.CurChatChannel = ChatType.Complex;
        UIManager.CreatePanel<ChatPanel>();
        ChatModule.AddSpeechInfos(ChatType.World, "Grim", "One", time: 1);
        ChatModule.AddSpeechInfos(ChatType.Guild, "Lan", "Two", time: 2);
        Assert.Equal("One Two", Shown());
        Choose(ChatType.World, false);
        Assert.Equal("Two", Shown());
        ChatModule.AddSpeechInfos(ChatType.World, "Grim", "Three", time: 3);
        Choose(ChatType.World, true);
        Assert.Equal("One Two Three", Shown());

        void Choose(ChatType channel, bool isOn) => ChatModule.SetChannelToggle(Role.Name, channel, isOn, setLocal: true);
        string Shown()
        {
            Wait(0.1);
            List<TextPic> texts = [];
            NodeOf(nameof(ChatPanel))!.FindBelow("Scroll View")!.Find("Viewport/Content")!.GetComponentsBelow(texts);
            return string.Join(' ',
                texts.Where(static text => text.Node.Parent!.Name == "RealContent").Select(static text => text.Content));
        }
    }

    private static string Said(ChatType channel) => ChatModule.GetShowList(channel) is [.., var last] ? Letters(last.ShownText) : "";

    /// <summary>What a player would read.</summary>
    private static string Letters(string text) => Tag().Replace(text, "").Replace("\u200B", "");

    [GeneratedRegex(@"</?(color|size|url|b|quad)\b[^>]*>|\[/?url[^\]]*\]")]
    private static partial Regex Tag();

    /// <summary>Lines wait for their moment in a frame.</summary>
    private void Await(Func<bool> condition) => WaitUntil(() =>
    {
        World.Step(0.02);
        return condition();
    });

    private void Type(string text)
    {
        World.Input.Add(new(InputKind.Text) { Text = text });
        Wait(0.02);
    }

    private void Hear(ChatType channel, string name, string text)
    {
        int heard = 0;
        void Count(ChatInfo line) => heard++;
        ChatModule.LineAdded.Add(Count);
        ChangePlayer(player => player.Send(
            CallbackDefine.SERVER_CUSTOMMSG_SPEECH, channel, 0, new WideStr(text), new WideStr(name), 5,
            new WideStr(""), "11", 0, 0, 1L, 1));
        Wait(0.1);
        ChatModule.LineAdded.Remove(Count);
    }
}
