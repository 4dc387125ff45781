/*
 * Shows one ranking at a time, picked from a folding menu that OnInit builds from the RankInfoData
 * table and the filters. Each choice passes through Choose into _chosen; RequestRows then empties
 * the window and asks RankLists for the player's own rank and for a page of rows. _requestCount
 * numbers these requests, so that only answers to the latest are drawn. A choice made before there
 * is a role waits in _chosen until OnRole. Subclasses can narrow the rows in FilterRows and alter
 * a cell in Fill, while RankCell draws a player, partner or guild.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Friends;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Rankings;

/// <summary>The rankings of players, partners and guilds.</summary>
public class RankPanel : PanelLogic
{
    /// <summary>The filters of the lists. Some lists only offer the first few.</summary>
    private static readonly (string Title, string Condition, int Value)[] s_filters =
    [
        ("CharacterPanel_All", "", 0), ("CampBattle_River", "nation", 1), ("CampBattle_Cour", "nation", 2),
        ("CreateRole_Career_01", "career", 1), ("CreateRole_Career_02", "career", 2), ("CreateRole_Career_03", "career", 3),
    ];

    /// <summary>Lists that are only shown while the weekly competition is open to the player.</summary>
    private static readonly string[] s_weeklyLists = ["1016", "1017"];

    private List<RankInfo> _lists = [];
    /// <summary>
    /// Null until OnInit has run, which ShowList relies on.
    /// </summary>
    private FoldingList<(string List, int Filter)>? _types;
    /// <summary>
    /// List is null until the first choice. Filter is an index into s_filters, or -1 for the
    /// heading of a list.
    /// </summary>
    private (string List, int Filter) _chosen;
    private int _requestCount;

    /// <param name="rankName">One of <see cref="RankDefine"/>.</param>
    public static void Show(string rankName) => UIManager.CreatePanel<RankPanel>(window => window.ShowList(rankName));

    /// <summary>Selects the list that the server knows by this name.</summary>
    public void ShowList(string rankName) => _types!.Choose((rankName, 0));

    protected override void OnInit()
    {
        CreateRowPool<RankCell>(Need("RankPrefab"));
        BindButton("CloseBtn", HideSelf);
        BindButton("Link", FollowLink);
        // Decided once, when the window is made. Without a role the switch compares as null ==
        // true, so the weekly lists are left out.
        _lists = [.. (TemplateManager.GetTemplateData<RankInfoData>()?.GetAll() ?? []).Where(static list => list.Show == 1
            && (!s_weeklyLists.Contains(list.ID) || ObjectManager.mRole?.Get<WeeklyScore>().weeklyScoreSwitch == true))];
        _types = new(this, Need<ScrollView>("RankTypes"), Choose);
        // A heading gets the filter -1 and its entries count from 0. SubUnits 3 offers all players
        // and the two nations; 0 is raised to 1, so the entry for all is there in any case.
        _types.Show(_lists
            .Select(static list => new FoldingEntry<(string, int)>((list.RankName, -1), TextManager.GetUIString(list.Name) ?? "",
                [.. s_filters.Take(Math.Max(list.SubUnits, 1)).Select((filter, index) =>
                    new FoldingEntry<(string, int)>((list.RankName, index), TextManager.GetUIString(filter.Title) ?? ""))])));
    }

    protected override void OnRole(CRoleObject role)
    {
        // A list chosen through Show before the role was there takes precedence over the first
        // list.
        if (_chosen.List is not null)
            RequestRows(role);
        else if (_lists is [var first, ..])
            ShowList(first.RankName);
    }

    /// <summary>
    /// Runs on the rows of an answer, whose ranks are already set, so the places shown can have
    /// gaps after filtering.
    /// </summary>
    protected virtual IEnumerable<RankRow> FilterRows(IEnumerable<RankRow> rows) => rows;

    protected virtual void Fill(RankCell cell, RankRow row) => cell.Show(_chosen.List, row);

    /// <summary>The current filter stays when the player selects another list that has it.</summary>
    private void Choose((string List, int Filter) choice)
    {
        // With (A, 2) chosen, a click on list B becomes (B, 2) if B has that entry. The menu is
        // moved silently, because a normal choice would call this method again and request twice.
        if (choice.List != _chosen.List && _chosen.Filter > 0 && _types!.ChooseSilently((choice.List, _chosen.Filter)))
            choice.Filter = _chosen.Filter;
        _chosen = choice;
        if (ObjectManager.mRole is { } role)
            RequestRows(role);
    }

    private void RequestRows(CRoleObject role)
    {
        // A name that isn't among the offered lists changes nothing in the window.
        if (_lists.Find(list => list.RankName == _chosen.List) is not { } list)
            return;
        foreach (var (column, title) in (ReadOnlySpan<(int, string)>)[(2, list.Title1), (3, list.Title2), (4, list.Title3)])
            BindText(Need("Titles").GetChild(column).GetComponent<Text>(), title);
        BindText("Link/Text", TextManager.GetUIString(list.UpBtnName));
        Need("Link").Active = list.Link.Length > 0;
        // The old rank and rows go at once, so they don't stand under the new titles until the
        // answers arrive.
        BindText("MyRankText", "");
        Need("Empty").Active = false;
        LoopScrollManager.Clear(Need<RecyclingList>("ScrollView"));

        // By the time of an answer, the player may have selected another list or filter, or closed the window.
        int request = ++_requestCount;
        // Both requests share these conditions, so the player's own rank is counted among the same
        // rows as the page.
        object[] conditions = ConditionsOf(_chosen);
        role.Get<RankLists>().QueryOwnRank(list.RankName, own =>
        {
            if (this != null && request == _requestCount)
                BindText("MyRankText", own is [var row, ..] ? $"{row.localNum}" : TextManager.GetUIString("RankPanel_NoRank"));
        }, conditions);
        // Index counts from 0 but ranks from 1, so Index 0 starts at rank 1.
        role.Get<RankLists>().QueryRankProp(list.RankName, list.Index + 1, list.Count, rows =>
        {
            if (this != null && request == _requestCount)
                Show([.. FilterRows(rows)]);
        }, conditions);
    }

    private void Show(List<RankRow> rows)
    {
        // Counted after FilterRows, so the note also appears when the answer had rows but none
        // passed.
        Need("Empty").Active = rows.Count == 0;
        ShowRowsFromStart<RankCell>(Need<RecyclingList>("ScrollView"), rows.Count, (cell, index) => Fill(cell, rows[index]));
    }

    /// <summary>
    /// The heading's -1 is treated like 0, which sets no condition. Filter 3 gives "player_career",
    /// 1. Filter 2 gives "guild_nation", 2 for a list of guilds and "player_nation", 2 for others,
    /// so the arm for guilds must stand before the general one.
    /// </summary>
    private static object[] ConditionsOf((string List, int Filter) choice) => s_filters[Math.Max(choice.Filter, 0)] switch
    {
        (_, "", _) => [],
        (_, "nation", var nation) when RankDefine.IsOfGuilds(choice.List) => ["guild_nation", nation],
        var (_, condition, value) => [$"player_{condition}", value],
    };

    private void FollowLink()
    {
        string link = _lists.Find(list => list.RankName == _chosen.List)?.Link ?? "";
        HideSelf();
        ObjectManager.mRole?.GotoLinkTarget(link);
    }
}

/// <summary>A row of a ranking: a player, a partner or a guild.</summary>
[Layout("RankPanel/RankPrefab")]
public sealed class RankCell : SubPanelLogic
{
    private static readonly string[] s_medals = ["1", "2", "3"];

    public void Show(string list, RankRow row)
    {
        Open();
        bool isPartner = list == RankDefine.PET_RANK, isGuild = RankDefine.IsOfGuilds(list), isPlayer = !isPartner && !isGuild;
        // Rank 2 shows only the medal node "2". Rank 4 matches no medal, and the number is shown
        // instead.
        foreach (string medal in s_medals)
            Node.FindChild($"Place/{medal}")!.Active = medal == $"{row.localNum}";
        Need("Place/RankText").Active = row.localNum > s_medals.Length;
        Need<Text>("Place/RankText").Content = $"{row.localNum}";

        Need("MyHeadInfo").Active = isPlayer;
        Need("PetHeadInfo").Active = isPartner;
        Need("Guild").Active = isGuild;
        Need<UISprite>("MyHeadInfo/head").spriteName = UtilTools.GetSpriteName(row.job, row.sex);
        Need<UISprite>("PetHeadInfo/head").spriteName = row.petId;
        Need<UISprite>("GuildIcon").spriteName = row.icon;
        Need<Text>("ShortName").Content = Text.Escape(row.shortName);

        string name = Text.Escape(row.roleName);
        // For a partner, the first column has the partner's name and the second has roleName. For
        // others, roleName stands first, and the second column has the guild's nation or the
        // player's career; job 2 reads "CreateRole_Career_02".
        Need<Text>("Who/Title1").Content = isPartner ? Partners.PartnerTexts.GetPartnerColorNameStr(row.petId) : name;
        Need("Vip").Active = row.VipLevel > 0;
        Need<UISprite>("Vip").spriteName = UtilTools.GetVipIconName(row.VipLevel);
        Need("NationIcon").Active = row.nation > 0;
        Need<UISprite>("NationIcon").spriteName = UtilTools.GetNationSpriteName(row.nation);
        Need<Text>("Title2").Content = isPartner ? name
            : TextManager.GetUIString(isGuild ? NationName(row.nation) : $"CreateRole_Career_0{row.job}") ?? "";
        Need<Text>("Title3").Content = list == RankDefine.PEERAGE_RANK ? Achievements.Peerage.NameOf(row.nation, row.score) : row.info;

        var friends = ObjectManager.mRole?.Get<Friendships>();
        // Without a role, friends is null and the comparison with false fails, so the button stays
        // hidden.
        SetButton("RankPanel_Befriend",
            isPlayer && row.roleName != ObjectManager.mRole?.Name && friends?.IsInFriendList(row.roleName) == false,
            () =>
            {
                friends?.AddFriend(row.roleName);
                // Hidden at once, without waiting for an answer. The next time the row is drawn,
                // the friend list decides again.
                Need("BtnFriend").Active = false;
            });
        // These windows get the plain roleName, since the escaped one is only for display.
        BindButton(Node.GetComponent<Button>(), () =>
        {
            if (isPartner)
                ThirdPartnerPanel.ShowPartner(row.roleName, row.petId);
            else if (isGuild)
                Guild.GuildInfoPanel.Show(row.roleName);
            else
                ThirdRolePanel.Show(row.roleName);
        });
    }

    /// <summary>Sets the button at the row's end.</summary>
    public void SetButton(string title, bool isVisible, Action clicked)
    {
        // Show calls this for befriending. FightPowerPanel calls it again after the base Fill, so
        // the later title and visibility win.
        Need("BtnFriend").Active = isVisible;
        BindText("BtnFriend/Text", TextManager.GetUIString(title));
        BindButton(Need<Button>("BtnFriend"), clicked);
    }

    private static string NationName(int nation) => nation == 1 ? "CampBattle_River" : "CampBattle_Cour";
}
