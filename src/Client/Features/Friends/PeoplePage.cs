/*
 * Serves several player lists with one class; the page's Number, read through List, decides which.
 * OnRole subscribes to the records, requests the lists that need it and shows the matching bar,
 * then ShowPlayers draws. PlayersOf picks the source and order, Fill gives each row its text and
 * buttons, and MenuFor builds its menu. _players holds what was drawn last; the rows and AddAll
 * read it, so it is replaced before the rows are shown.
 */
using Orrin.Client.Combat;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Rankings;
using Orrin.Client.Features.Rivals;
using Orrin.Client.Features.Social;
using Orrin.Client.Features.Wanted;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Role;
using static Orrin.Client.Features.Friends.FriendPanel.FriendPanelTab;
using static Orrin.Client.Features.Social.SystemBtnItem;

namespace Orrin.Client.Features.Friends;

/// <summary>One of the lists of players: friends, requests, enemies and others. Some have their own buttons above them.</summary>
[Page(typeof(FriendModule), friend, "FriendPanel_MyFriend")]
[Page(typeof(FriendModule), friendApply, "FriendPanel_Title_ApplyFriend")]
[Page(typeof(FriendModule), friendRecommond, "FriendPanel_Title_SearchFriend")]
[Page(typeof(FriendModule), ancounter, "FriendPanel_Encounter")]
[Page(typeof(FriendModule), enemy, "FriendPanel_Enemy")]
[Page(typeof(FriendModule), nearby, "FriendPanel_Near")]
[Page(typeof(FriendModule), blackList, "FriendPanel_BlackList")]
public sealed class PeoplePage : Page
{
    private const int ChallengeCooldownId = 214;
    private const int ChallengeByName = 1;
    private const float ReloadCooldownSeconds = 5;

    /// <summary>
    /// Made in OnInit, which must run before ShowPlayers, since the friend list is sorted through
    /// it.
    /// </summary>
    private SortTitles<FriendRecordItem> _order = null!;
    private FriendRecordItem[] _players = [];

    private FriendPanel.FriendPanelTab List => (FriendPanel.FriendPanelTab)Number;

    private RecyclingList People => Need<RecyclingList>("People");

    protected override void OnInit()
    {
        CreateRowPool<FriendItem>(Need("Person"));
        // Tuple keys compare from left to right. Online friends all get 0 as their second key, so
        // lastTime orders only those who are offline.
        _order = new(this, Need("Titles/Sort"), People, ShowPlayers)
        {
            { "ByState", static person => (person.online, person.online == 1 ? 0 : person.lastTime) },
            { "ByPower", static person => person.power },
            { "ByIntimacy", static person => (person.intimacyLevel, person.intimacyExp) },
        };
        BindButton(Need<Button>("GiftHistoryBtn"), FriendPanel.ShowGiftHistory);
        BindButton(Need<Button>("BtnFriendReward"), ShowAward);
        BindButton(Need<Button>("BtnBlessList"), static () => UIManager.CreatePanel<BlessListPanel>());
        BindButton(Need<Button>("BtnCallFriendHelp"),
            static () => ObjectManager.mRole?.Get<HelpCalls>().OnCallFriendHelp(), ButtonAniType.none);
        BindButton(Need<Button>("CharmRank"), static () =>
        {
            UIManager.CreatePanel<RankPanel>(static ranks => ranks.ShowList("player_charm_rank"));
            UIManager.HidePanel<FriendPanel>();
        });
        BindButton(Need<Button>("IntimacyHelpBtn"), static () => FriendPanel.ShowTips("FriendPanel_IntimacyHelp"));
        BindButton(Need<Button>("HatredHelpBtn"), static () => FriendPanel.ShowTips("FriendPanel_HatredHelp"));
        BindButton(Need<Button>("OneKeyAddBtn"), static () => Friendships.AnswerAll(isAccepted: true));
        BindButton(Need<Button>("OneKeyRemoveBtn"), static () => Friendships.AnswerAll(isAccepted: false));
        BindButton(Need<Button>("TestAddBtn"), AddByName);
        // Submitting the field does the same as pressing TestAddBtn.
        Need<InputField>("FriendName").Submitted.Add(_ => AddByName());
        BindButton(Need<Button>("ChangeRecommondBtn"), Friendships.RequestRecommended, coolTime: ReloadCooldownSeconds);
        BindButton(Need<Button>("OneKeyBtn"), AddAll);
    }

    protected override void OnRole(CRoleObject role)
    {
        Friendships friendships = role.Get<Friendships>();
        // Listens to all six records whatever the list, because lists depend on each other: once a
        // player enters the friend record, IsStranger turns false and the button to befriend him
        // must go from the other lists.
        foreach (var records in (FriendBaseRecordData[])
            [friendships.friendRecord, friendships.applyRecord, friendships.friendRecommendRecord, friendships.enemyRecord,
                friendships.nearRecommendRecord, friendships.blackListRecord])
            records.FriendRecordchange.Add(this, Repaint);
        friendships.revengeRecordData.Changed.Add(this, OnRevenge);
        role.Get<Skills>().skillCDData.Changed.Add(this, OnCooldown);
        // Only asks; ShowPlayers below draws what the records hold already, and later changes in
        // them repaint the page.
        RequestPlayers();
        LoopScrollManager.Clear(People);
        Need("FriendBar").Active = List == friend;
        Need("EnemyTitle").Active = List == enemy;
        Need("ApplyBar").Active = List == friendApply;
        Need("SearchBar").Active = List == friendRecommond;
        ShowCooldowns(role);
        ShowPlayers();
    }

    /// <summary>Some lists come from the server only on request.</summary>
    internal void RequestPlayers()
    {
        if (List == nearby)
            Friendships.RequestNearby();
        else if (List == friendRecommond)
            Friendships.RequestRecommended();
    }

    private static string OnlineStateOf(FriendRecordItem person)
    {
        if (person.online == 1)
            return LabelTool.GreenString(TextManager.GetUIString("FriendPanel_Title_Online"));
        // The times are in seconds. A lastTime ahead of the local tick counts as zero and not as a
        // negative time.
        double hours = Math.Max(0, UtilTools.tick - person.lastTime) / 3600.0;
        // The limits are exclusive: exactly 24 hours is still told in hours, and exactly one hour
        // as 60 minutes.
        var (key, count) = hours > 24 ? ("FriendPanel_DayCount", hours / 24)
            : hours > 1 ? ("FriendPanel_HourCount", hours)
            : ("FriendPanel_minCount", hours * 60);
        // Rounds up and shows at least 1: 90 minutes become 2 hours, 25 hours become 2 days, and
        // someone who has just left gets 1 minute.
        return UtilTools.FormatWith(TextManager.GetUIString(key), Math.Max(1, Math.Ceiling(count)));
    }

    private static IEnumerable<FriendRecordItem> PlayersOf(CRoleObject role, FriendPanel.FriendPanelTab list)
    {
        var friendships = role.Get<Friendships>();
        // Encounters come from the chat module and not from a friend record, so none of the
        // subscriptions in OnRole covers them.
        IEnumerable<FriendRecordItem> players = list switch
        {
            ancounter => ChatModule.GetEncounters(),
            enemy => friendships.enemyRecord.GetAllData().Values,
            nearby => friendships.nearRecommendRecord.GetAllData().Values,
            blackList => friendships.blackListRecord.GetAllData().Values,
            friendApply => friendships.applyRecord.GetAllData().Values,
            friendRecommond => friendships.friendRecommendRecord.GetAllData().Values,
            _ => friendships.friendRecord.GetAllData().Values,
        };
        // Friends stay unsorted here because ShowPlayers passes them to _order. For
        // recommendations false sorts before true, so players of the other sex come first. The
        // rest go by online state, then the latest lastTime, then intimacy and hatred.
        return list switch
        {
            friend => players,
            friendRecommond => players.OrderBy(person => person.sex == role.sex),
            _ => players.OrderByDescending(
                static person => (person.online, person.lastTime, person.intimacyLevel, person.intimacyExp, person.hatred)),
        };
    }

    public override void Paint() => ShowPlayers();

    private void OnRevenge(RecordChange<string, RevengePlayerRecordItem> news)
    {
        // The listener can run while the page is closed or the role is gone, and then there is
        // nothing to draw.
        if (IsOpened && ObjectManager.mRole is { } role)
            ShowCooldowns(role);
    }

    private void OnCooldown(RecordChange<int, SkillCDRecordItem> news)
    {
        if (IsOpened && ObjectManager.mRole is { } role)
            ShowCooldowns(role);
    }

    /// <summary>
    /// Draws the wait for the call for help, the revenge awards left and the wait for a challenge.
    /// It runs on opening and after each change of revenge or cooldown data, so every part must
    /// also reset what an earlier run showed.
    /// </summary>
    private void ShowCooldowns(CRoleObject role)
    {
        var cooldowns = role.Get<Skills>().skillCDData;
        float call = cooldowns.GetSkillCd(HelpCalls.FriendCooldownId), challenge = cooldowns.GetSkillCd(ChallengeCooldownId);
        Need("TimeDown").Active = call > 0;
        // The text hides itself when the time is up, without waiting for another change in the
        // data.
        if (call > 0)
            CountDown.Start(Need<Text>("TimeDown"), call, UtilTools.ConvertSecsToTime, () => Need("TimeDown").Active = false);

        int max = GameConfigManager.GetIntVal("RevengeAwardTimes");
        // With a limit of 5, two records show 3/5; seven would give -2 and are held at 0/5.
        BindTextFormat(Need<Text>("enemyLeftTimes"), "FriendPanel_EnemyChallengTime",
            $"{Math.Clamp(max - role.Get<Friendships>().revengeRecordData.GetAllData().Count, 0, max)}/{max}");
        // An earlier countdown is stopped first, or it could write over the text set next.
        CountDown.Stop(Need<Text>("challengeTime"));
        BindText("challengeTime", "DailyZonePanel_NoFinish");
        // Below one second it returns to the text shown without a cooldown, so the end needs no
        // callback.
        if (challenge > 0)
            CountDown.Start(Need<Text>("challengeTime"), challenge, static left => left < 1
                ? TextManager.GetUIString("DailyZonePanel_NoFinish")
                : UtilTools.FormatWith(TextManager.GetUIString("FriendPanel_EnemyChallengCoolDown"), UtilTools.ConvertSecsToTime(left)));
    }

    /// <summary>Keeps the scroll position while players come and go.</summary>
    private void ShowPlayers()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        // Copied into an array so that the count and the row indexes below refer to the same
        // players even if the records change.
        _players = [.. List == friend ? _order.Sort(PlayersOf(role, friend)) : PlayersOf(role, List)];
        Need("Titles").Active = List == friend;
        // One player needs no sorting, so the control appears from two on.
        Need("Sort").Active = _players.Length > 1;
        BindTextFormat(Need<Text>("Count"), "FriendPanel_Count", _players.Length, GameConfigManager.GetStrVal("TotalFriendCount"));
        BindTextFormat(Need<Text>("enemyNum"), "FriendPanel_EnemyChallengNum", _players.Length);
        Need<Button>("OneKeyAddBtn").Usable = Need<Button>("OneKeyRemoveBtn").Usable = Need<Button>("OneKeyBtn").Usable =
            _players.Length > 0;
        Need("Nobody").Active = _players.Length == 0;
        // Builds the text key from the name of the enum member with its first letter raised:
        // blackList gives FriendPanel_NULL_BlackList. Renaming a tab therefore also changes the
        // key that is looked up.
        BindText("Nobody", $"FriendPanel_NULL_{char.ToUpperInvariant($"{List}"[0])}{$"{List}"[1..]}");
        ShowRows<FriendItem>(People, _players.Length, (row, index) => Fill(row, _players[index]));
    }

    private void Fill(FriendItem row, FriendRecordItem person)
    {
        // Kept in a local so that the menu built later uses the list for which the row was filled.
        var list = List;
        // The guard covers all three lists of strangers: a player there who is already a friend
        // falls through to the empty case and gets no button.
        row.Show(person.Card, list switch
        {
            friend => OnlineStateOf(person),
            enemy => UtilTools.FormatWith(TextManager.GetUIString("FriendPanel_Title_Hatred"), person.hatred),
            _ => "",
        }, list switch
        {
            friend => [Of("FriendPanel_Title_Gift", () => FriendPanel.SendGift(person))],
            friendApply => [Of("FriendPanel_Accept", () => Friendships.Answer(person, isAccepted: true)),
                Of("FriendPanel_Refuse", () => Friendships.Answer(person, isAccepted: false))],
            nearby or friendRecommond or ancounter when IsStranger(person) =>
                [Of("FriendPanel_Befriend", () => ObjectManager.mRole?.Get<Friendships>().AddFriend(person.name))],
            blackList => [Of("FriendPanel_Unblock", () => Friendships.Unblock(person))],
            _ => [],
        });
        row.ShowIntimacy(list == friend ? person : null);
        // Marks an enemy on whom revenge was taken; that record is keyed by name, so the id would
        // not match.
        row.Mark(list == enemy && ObjectManager.mRole?.Get<Friendships>().revengeRecordData.HasKey(person.name) == true);
        // The entries are made when the menu asks for them, so level, functions and friendship are
        // checked then and not when the row was drawn.
        row.SetMenu(person.Card, () => [.. MenuFor(list, person)]);
    }

    /// <summary>
    /// Without a role the result is null, which does not equal false, so nobody counts as a
    /// stranger and no button to add is offered.
    /// </summary>
    private static bool IsStranger(FriendRecordItem person) => ObjectManager.mRole?.Get<Friendships>().IsInFriendList(person.name) == false;

    private static IEnumerable<SystemBtnItem> MenuFor(FriendPanel.FriendPanelTab list, FriendRecordItem person)
    {
        string name = person.name;
        if (ObjectManager.mRole is not { } role)
            yield break;
        yield return Of("GuildInfoPanel_MemberSee", () => ThirdRolePanel.Show(name));
        // Someone on the blacklist can only be viewed or removed; leaving here keeps the private
        // chat below out of the menu.
        if (list == blackList)
        {
            yield return Of("FriendPanel_Title_Remove", () => Friendships.Unblock(person));
            yield break;
        }

        yield return Leaving("GuildInfoPanel_MemberChat", () => ChatModule.OpenChatForPrivate(name));
        switch (list)
        {
            case friend:
                yield return Of("FriendPanel_Title_Gift", () => FriendPanel.SendGift(person));
                yield return Of("FriendPanel_Title_DeleteFriend", () => Friendships.DeleteFriend(name));
                yield return Of("FriendPanel_Title_BlackList", () => role.Get<Friendships>().AddBlackList(name));
                break;
            case enemy:
                // Each of these two entries has its own condition: the challenge needs its
                // function to be active, the wanted notice a role at or above the configured
                // level.
                if (role.Get<Functions>().CheckFuncActivity(FuncType.EnemyChallenge, false))
                    yield return Leaving("EnemyChallengePanel_Title",
                        () => UIManager.CreatePanel<EnemyChallengePanel>(true, ChallengeByName, name));
                if (role.mLevel >= GameConfigManager.GetIntVal("PlayerWantedLevel"))
                    yield return Leaving("WantedPanel_Button_PublishWanted", () => UIManager.CreatePanel<WantedPublishPanel>(true, name));
                yield return Of("FriendPanel_Title_Remove", () => Friendships.DeleteEnemy(name));
                yield return Of("FriendPanel_Title_BlackList", () => role.Get<Friendships>().AddBlackList(name));
                break;
            case nearby or friendRecommond or ancounter when IsStranger(person):
                yield return Of("FriendPanel_Title_AddFriend", () => role.Get<Friendships>().AddFriend(name));
                break;
        }
    }

    /// <summary>An entry that opens another window and closes this one.</summary>
    private static SystemBtnItem Leaving(string label, Action open) => Of(label, () =>
    {
        open();
        UIManager.HidePanel<FriendPanel>();
    });

    private void AddByName()
    {
        var name = Need<InputField>("FriendName");
        // A name of spaces alone counts as empty; the field is then left as it is and cleared only
        // after a name has been passed on.
        if (name.Text.Trim().Length == 0)
        {
            ShowTipText("GuildInfoPanel_Err_WordLess");
            return;
        }
        ObjectManager.mRole?.Get<Friendships>().AddFriend(name.Text.Trim());
        name.Text = "";
    }

    private void AddAll()
    {
        // The button is off for an empty list, but _players is checked here too, so no empty
        // request goes out.
        if (_players.Length == 0)
            return;
        // Adds everyone drawn last, by name, and only then asks for new recommendations, which may
        // replace these players.
        Friendships.OnLogicOneKeAdd(_players.Select(static person => person.name));
        Friendships.RequestRecommended();
    }

    /// <summary>Shows the award for the closest friend, even after it has been taken.</summary>
    private static void ShowAward()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        int level = role.Get<Friendships>().friendRecord.GetMaxIntimacyLevel();
        // Level 0 means that no friendship has reached an award, so a message replaces the panel.
        if (level == 0)
        {
            ShowFailureText("FriendPanel_NoReward");
            return;
        }

        // Only 1 counts as taken; the fallback of -1 leaves the award open.
        bool isTaken = role.IntOf(ObjPropDefine.DailyIntimacyAward, -1) == 1;
        // A taken award is passed without an action, so the panel can show it but has nothing to
        // claim.
        RankRewardPanel.Show(RankRewardType.FriendShip, level, isTaken ? null : static () => Friendships.OnLogicIntimacyGetAward());
    }
}
