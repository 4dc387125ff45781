using Orrin.Client.Features.Social;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Client.Features.Friends.FriendPanel.FriendPanelTab;

namespace Orrin.Client.Features.Friends;

/// <summary>One of the lists of people whom the player knows, or might want to.</summary>
[Page(typeof(FriendModule), friend, "FriendPanel_MyFriend")]
[Page(typeof(FriendModule), friendApply, "FriendPanel_Title_ApplyFriend")]
[Page(typeof(FriendModule), friendRecommond, "FriendPanel_Title_SearchFriend")]
[Page(typeof(FriendModule), enemy, "FriendPanel_Enemy")]
[Page(typeof(FriendModule), nearby, "FriendPanel_Near")]
[Page(typeof(FriendModule), blackList, "FriendPanel_BlackList")]
public sealed class PeoplePage : Page
{
    private const string Rows = nameof(PeoplePage);

    private SortTitles<FriendRecordItem> _order = null!;

    private FriendPanel.FriendPanelTab List => (FriendPanel.FriendPanelTab)Number;

    protected override void OnInit()
    {
        UIManager.CreateUIPrefabPool<PersonRow>(Rows, Need("Person"));
        _order = new(this, Need("Titles"), ShowPeople)
        {
            { "ByState", static person => (person.online, person.lastTime) },
            { "ByPower", static person => person.power },
            { "ByIntimacy", static person => (person.intimacyLevel, person.intimacyExp) },
        };
    }

    protected override void OnRole(CRoleObject role)
    {
        RecordsOf(role).FriendRecordchange.Add(this, OnChange);
        if (List == nearby)
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_FriendNearby);
        else if (List == friendRecommond)
            Send(FriendMsg.CH_FriendGetCm, "");
        ShowPeople();
    }

    protected override void OnClose()
    {
        LoopScrollManager.Clear(Need<RecyclingList>("People"));
        UIManager.DestroyPrefabPool(Rows);
    }

    private static void Send(FriendMsg request, string name) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, request, WideStr.Make(name));

    private static SystemBtnItem Of(string label, Action action) => new(TextManager.GetUIString(label) ?? "", action);

    private static string RemarkOn(FriendRecordItem person)
    {
        if (person.online == 1)
            return LabelTool.GreenString(TextManager.GetUIString("FriendPanel_Title_Online"));
        double hours = Math.Max(0, UtilTools.tick - person.lastTime) / 3600.0;
        var (key, count) = hours > 24 ? ("FriendPanel_DayCount", hours / 24) : hours > 1 ? ("FriendPanel_HourCount", hours) : ("FriendPanel_minCount", hours * 60);
        return UtilTools.FormatWith(TextManager.GetUIString(key), Math.Ceiling(count));
    }

    private FriendBaseRecordData RecordsOf(CRoleObject role)
    {
        var known = role.Get<Friendships>();
        return List switch
        {
            enemy => known.enemyRecord,
            nearby => known.nearRecommendRecord,
            blackList => known.blackListRecord,
            friendApply => known.applyRecord,
            friendRecommond => known.friendRecommendRecord,
            _ => known.friendRecord,
        };
    }

    private void OnChange(FriendBaseRecordData records)
    {
        if (IsOpened && ObjectManager.mRole is { } role && records == RecordsOf(role))
            ShowPeople();
    }

    private void ShowPeople()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        FriendRecordItem[] people = [.. _order.Sort(RecordsOf(role).GetAllData().Values)];
        Need("Titles").Active = List == friend && people.Length > 1;
        Need("Nobody").Active = people.Length == 0;
        BindText("Nobody", TextManager.GetUIString($"FriendPanel_NULL_{char.ToUpperInvariant($"{List}"[0])}{$"{List}"[1..]}"));
        LoopScrollManager.Start<PersonRow>(Need<RecyclingList>("People"), people.Length, Rows, (row, index) => Fill(row, people[index]));
    }

    private void Fill(PersonRow row, FriendRecordItem person)
    {
        string name = person.name;
        row.Show(person.Card, List is friend or enemy ? RemarkOn(person) : "", List switch
        {
            friendApply => [Of("FriendPanel_Accept", () => Send(FriendMsg.CH_ConfirmAddFriend, name)), Of("FriendPanel_Refuse", () => Send(FriendMsg.CH_FriendIgnore, name))],
            nearby or friendRecommond => [Of("FriendPanel_Title_AddFriend", () => ObjectManager.mRole?.Get<Friendships>().AddFriend(name))],
            blackList => [Of("FriendPanel_Unblock", () => Send(FriendMsg.CH_DelBlackList, name))],
            _ => [],
        });
    }
}
