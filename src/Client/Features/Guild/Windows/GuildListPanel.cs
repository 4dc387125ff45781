/*
 * Lists the guilds to a player who looks for one, and handles applying, searching and founding.
 * Pages are requested one by one: OnRole asks for the first, scrolling to the end for the next,
 * and AddPage collects them. A search puts its result in front of the collected pages without
 * discarding them, so clearing it needs no request. ShowGuilds draws whichever list is current and
 * keeps a guild chosen, on which the buttons act. Answers to applications come back through
 * OnApplied, which updates the entries in both lists.
 */
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Guild;

/// <summary>All guilds, page by page or found by name. The player can apply to them, or create a guild.</summary>
public sealed class GuildListPanel : PanelLogic
{
    /// <summary>
    /// The size of a full page. AddPage takes any other count as the last page, so this must match
    /// what the server sends.
    /// </summary>
    private const int PageSize = 15;
    /// <summary>
    /// How long a click on a guild waits for its answer before another is accepted.
    /// </summary>
    private const float AnswerTimeoutSeconds = 5;
    private const int LoadingTimeoutSeconds = 5;

    /// <summary>The guilds of all pages that have been loaded.</summary>
    private readonly List<GuildListUnit> _all = [];

    /// <summary>The result of the search by name, or null without a search.</summary>
    private List<GuildListUnit>? _found;

    /// <summary>
    /// The number of the page to request next, counted from 0. It rises with the request, not with
    /// the answer.
    /// </summary>
    private int _pages;

    /// <summary>The page requested last has arrived and was full, so there may be another.</summary>
    private bool _hasMore;
    /// <summary>
    /// The choice is kept by name, so it survives a change between the pages and a search result.
    /// </summary>
    private string _chosen = "";
    private int _icon;

    /// <summary>
    /// The list on screen. An empty search result counts as a search and doesn't fall back to the
    /// pages.
    /// </summary>
    private List<GuildListUnit> Shown => _found ?? _all;

    private GuildListUnit? Chosen => Shown.Find(guild => guild.guildName == _chosen);

    private static GuildLife Guild => ObjectManager.mRole!.Get<GuildLife>();

    /// <summary>
    /// The field is filled first, because the search reads its name from there, and so does the
    /// check in OnFound.
    /// </summary>
    public void Search(string name)
    {
        Need<InputField>("SearchInput").Text = name;
        Search();
    }

    protected override void OnInit()
    {
        CreateRowPool<GuildListItem>(Need("GuildListItem"));
        BindButton("CloseBtn", HideSelf);
        BindButton("BtnSearch", Search);
        Need<InputField>("SearchInput").Changed.Add(ClearSearch);
        Need<InputField>("SearchInput").Submitted.Add(_ => Search());
        // This event also comes with ordinary scrolling, so RequestPageAtEnd decides whether the
        // end is reached.
        Need<RecyclingList>("List").Moved.Add(RequestPageAtEnd);
        // A second click withdraws the application, which isn't the intention of a double click.
        BindButton("BtnApply", Apply, coolTime: 1);
        BindButton("BtnOneKey", ApplyToAll);
        BindButton("BtnContact", () =>
        {
            if (Chosen is { } guild)
                ChatModule.OpenChatForPrivate(guild.captainName);
        });
        BindButton("BtnCreate", () => Need("CreatePanel").Active = true);
        BindButton("BtnCreateClose", CloseCreation);
        BindButton("BtnConfirmCreate", Create);
        // Writes the shortened form both into the field and onto the icon when the input ends, so
        // the player sees what will be sent.
        Need<InputField>("InputShort").Ended.Add(
            text => Need<Text>("IconShort").Content = Need<InputField>("InputShort").Text = SubGuildHelpPanel.ToShortName(text));
        Need<InputField>("InputName").Limit = GameConfigManager.GetIntVal("GuildNameNum");
        BindTextFormat(Need<Text>("Price"), "GuildListPanel_Price", GameConfigManager.GetIntVal("GuildCreateCost"));
        string[] icons = GameConfigManager.GetStrVal("GuildIcons").Split(',');
        for (int i = 0; i < icons.Length; i++)
            AddIcon(i, icons[i]);
        ChooseIcon(0);
    }

    /// <summary>
    /// Starts over for this role: the answers are bound, the counters and lists emptied, and page 0
    /// requested. The buttons for applying and founding show only to a player without a guild.
    /// </summary>
    protected override void OnRole(CRoleObject role)
    {
        var guild = role.Get<GuildLife>();
        guild.guildListItemAddCallbBack.Add(this, AddPage);
        guild.searchGuildCallBack.Add(this, OnFound);
        guild.createGuildCallBack.Add(this, OnCreated);
        guild.applyJoinGuildCallBack.Add(this, answer => OnApplied(answer, isApplied: true));
        guild.applyQuitGuildCallBack.Add(this, answer => OnApplied(answer, isApplied: false));
        role.Changes(ObjPropDefine.PropGuildName).Add(this, OnGuildChanged);
        bool isFree = !role.IsJionGuild();
        foreach (string button in (string[])["BtnCreate", "BtnApply", "BtnOneKey", "BtnContact"])
            Need("Buttons").FindChild(button)!.Active = isFree;
        (_pages, _hasMore, _found) = (0, false, null);
        // Emptied before the request, or AddPage would drop the guilds of the new first page as
        // already known.
        _all.Clear();
        RequestPage();
        ShowGuilds();
    }

    protected override void OnClose(bool forceClose) => UIManager.HideUILoadingPanel(owner: this);

    /// <summary>
    /// The number is raised after it is read: the first call asks for page 0 and leaves 1.
    /// </summary>
    private void RequestPage() => GuildLife.OnLogicQueryGuildList(_pages++);

    /// <summary>Scrolling to the end of the list loads the next page, one at a time.</summary>
    private void RequestPageAtEnd(System.Numerics.Vector2 scroll)
    {
        // The position runs down to 0 at the end of the list, with a small tolerance for rounding.
        // A search result has no further pages.
        if (scroll.Y > 0.001f || _found != null || !_hasMore)
            return;
        // Cleared before the request, since further scroll events at the end would ask for more
        // pages at once. AddPage sets it again if the page is full.
        _hasMore = false;
        UIManager.OpenUILoadingPanel("", LoadingTimeoutSeconds, owner: this);
        RequestPage();
    }

    private void AddPage(List<GuildListUnit> guilds)
    {
        UIManager.HideUILoadingPanel(owner: this);
        // 15 guilds mean there may be another page, 14 or none that this was the last.
        _hasMore = guilds.Count == PageSize;
        // A guild that arrives again with a later page is dropped by name, so it isn't listed
        // twice.
        _all.AddRange(guilds.Where(guild => !_all.Exists(known => known.guildName == guild.guildName)));
        // During a search the page is only stored. It appears once the search is cleared.
        if (_found == null)
            ShowGuilds(keepsPosition: true);
    }

    /// <summary>
    /// A name of blanks counts as none and returns to the pages.
    /// </summary>
    private void Search()
    {
        string name = Need<InputField>("SearchInput").Text.Trim();
        if (name.Length > 0)
            GuildLife.OnLogicSearchGuildListByName(name);
        else
            ClearSearch("");
    }

    private void ClearSearch(string text)
    {
        // Called for each change of the field, but acts only when it becomes empty while a result
        // is shown. Typing a name leaves the list as it is until the search is sent.
        if (text.Length > 0 || _found == null)
            return;
        _found = null;
        ShowGuilds();
    }

    /// <summary>The player may have cleared the search field in the meantime.</summary>
    private void OnFound(List<GuildListUnit> guilds)
    {
        if (Need<InputField>("SearchInput").Text.Trim().Length == 0)
            return;
        // An empty result is still shown, as an empty list along with the notice.
        if (guilds.Count == 0)
            GuildLife.ShowNotice("GuildListPanel_Tips_NoResult");
        _found = guilds;
        ShowGuilds();
    }

    /// <summary>
    /// Draws the current list and makes sure that a listed guild is chosen. If the old choice isn't
    /// in the list, the first guild with room is taken, else the first of all: of 30/30 and 28/30
    /// the second.
    /// </summary>
    private void ShowGuilds(bool keepsPosition = false)
    {
        if (Chosen is null)
            _chosen = (Shown.Find(static guild => guild.num < guild.maxNum) ?? Shown.FirstOrDefault())?.guildName ?? "";
        var list = Need<RecyclingList>("List");
        // A later page only changes the number of rows, which keeps the scroll position. The first
        // page has to take the other way, because that sets the function that draws a row. The
        // function reads the current list on each call, so it also serves the rows added later.
        if (keepsPosition && _all.Count > PageSize)
            list.Renew(Shown.Count);
        else
            ShowRowsFromStart<GuildListItem>(list, Shown.Count,
                (row, index) => row.Show(Shown[index], Shown[index].guildName == _chosen, Choose));
        ShowChosen();
    }

    private void Choose(GuildListUnit guild)
    {
        _chosen = guild.guildName;
        // Draws the visible rows again, so that the mark moves from the old choice to the new.
        LoopScrollManager.RefreshData(Need<RecyclingList>("List"));
        ShowChosen();
    }

    private void ShowChosen()
    {
        var guild = Chosen;
        Need("About").Active = guild != null;
        Need<Button>("BtnContact").Usable = guild != null;
        // A full guild can't be applied to, but an application already made can still be
        // withdrawn.
        Need<Button>("BtnApply").Usable = guild != null && (guild.apply == 1 || guild.num < guild.maxNum);
        Need<Text>("Declaration").Content = guild is { declaration.Length: > 0 }
            ? Text.Escape(guild.declaration)
            : TextManager.GetUIString("GuildInfoPanel_DefaultAnounce");
        BindText("ApplyText", guild?.apply == 1 ? "GuildListPanel_CancelApplyJoin" : "GuildListPanel_ApplyJoin");
    }

    /// <summary>
    /// Applies to the chosen guild, or withdraws if an application is open. The time of the click
    /// is kept on the guild, not in the window, so waiting for one doesn't block the others.
    /// </summary>
    private void Apply()
    {
        if (!Guild.CheckQuitCD() || Chosen is not { } guild)
            return;
        float now = (float)World.Clock.RealTime;
        // After a click at second 100, one at 103 is refused and one at 105 is accepted. Zero
        // means that no answer is awaited, and OnApplied sets it back to that.
        if (guild.clickPoint > 0 && now - guild.clickPoint < AnswerTimeoutSeconds)
        {
            GuildLife.ShowNotice("GuildListPanel_Tips_ClickTime");
            return;
        }
        guild.clickPoint = now;
        if (guild.apply == 1)
            GuildLife.OnLogicCancelApplyGuildByName(guild.guildName);
        else
            GuildLife.OnLogicApplyGuildByName(guild.guildName);
    }

    private void ApplyToAll()
    {
        if (!Guild.CheckQuitCD())
            return;
        // The seconds until applying to all is allowed again. With a stored time of 1000, a wait
        // of 60 and the present at 1030, 30 are left. Zero or less sends the request.
        long left = ObjectManager.mRole!.LongOf(ObjPropDefine.OneKeyJoinTime)
            + GameConfigManager.GetIntVal("GuildOnKeyApplyCD") - UtilTools.GetTotleSeconds();
        if (left > 0)
            GuildLife.ShowNotice("GuildListPanel_Tips_TimeCD", left);
        else
            GuildLife.OnLogicRequestGuildOneKeyApply();
    }

    /// <summary>
    /// Handles the answers to applying and to withdrawing. The notice depends on which it was and
    /// whether it succeeded, and a failed application shows the server's reason if there is one.
    /// </summary>
    private void OnApplied(GuildAnswer answer, bool isApplied)
    {
        string ownGuild = ObjectManager.mRole?.IsJionGuild() == true ? ObjectManager.mRole.GuildName : "";
        GuildLife.ShowNotice((isApplied, answer.IsDone) switch
        {
            // Some guilds accept applicants automatically.
            (true, true) when ownGuild.Length > 0 => "guild_letter_accepted",
            (true, true) => "GuildListPanel_ApplySuccess",
            (true, false) => answer.Reason.Length > 0 ? answer.Reason : "GuildListPanel_ApplyFail",
            (false, true) => "GuildListPanel_CanelSuccess",
            _ => "GuildListPanel_CanelFail",
        }, ownGuild);
        // One answer can concern several guilds, with their names joined by semicolons.
        string[] names = answer.Name.Split(';', StringSplitOptions.RemoveEmptyEntries);
        // A guild can have separate entries in the pages and in the search result, so both are
        // updated. A failure ends the waiting but leaves the mark of the application unchanged.
        foreach (var guild in _all.Concat(_found ?? []).Where(guild => names.Contains(guild.guildName)))
            (guild.clickPoint, guild.apply) = (0, answer.IsDone ? isApplied ? 1 : 0 : guild.apply);
        LoopScrollManager.RefreshData(Need<RecyclingList>("List"));
        ShowChosen();
    }

    /// <summary>
    /// The index is a parameter, so each button keeps its own number. A handler made in the loop
    /// itself would share the loop variable and see its final value.
    /// </summary>
    private void AddIcon(int index, string icon)
    {
        Node choice = Need("IconChoice").Copy(Need("Icons"));
        (choice.Name, choice.Active) = ($"Icon{index}", true);
        choice.FindChild("Sprite")!.GetComponent<UISprite>()!.spriteName = icon;
        BindButton(choice.GetComponent<Button>(), () => ChooseIcon(index), ButtonAniType.none);
    }

    /// <summary>
    /// The index is what gets sent on founding, so it must follow the order of the configured
    /// icons.
    /// </summary>
    private void ChooseIcon(int index)
    {
        _icon = index;
        Need<UISprite>("IconPreview").spriteName = GuildLife.GetGuildIcon(index);
    }

    private void CloseCreation()
    {
        Need<InputField>("InputShort").Text = Need<InputField>("InputName").Text = "";
        Need<Text>("IconShort").Content = "";
        Need("CreatePanel").Active = false;
    }

    /// <summary>
    /// Checks the waiting time, the names and the gold in this order, and sends only if all pass.
    /// The first reason to refuse is the one shown. Too little gold closes the window, since the
    /// purse is asked to lead the player elsewhere.
    /// </summary>
    private void Create()
    {
        // The short name is shortened again here, so the request doesn't depend on the field
        // having ended its input.
        string name = Need<InputField>("InputName").Text.Trim(),
            shortName = SubGuildHelpPanel.ToShortName(Need<InputField>("InputShort").Text);
        if (!Guild.CheckQuitCD())
            return;
        string? refusal = name.Length == 0 || shortName.Length == 0 ? "GuildListPanel_NullGuildName"
            : name.Length > GameConfigManager.GetIntVal("GuildNameNum") ? "GuildListPanel_GuildNameWarning1"
            : FilterManager.IsContainFilterWords(shortName) ? "ui_form_guild_6"
            : null;
        if (refusal != null)
            GuildLife.ShowNotice(refusal);
        else if (ObjectManager.mRole!.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_Gold,
            GameConfigManager.GetIntVal("GuildCreateCost"), jumpTo: true, showTip: true))
            GuildLife.OnLogicCreateGuild(name, _icon, shortName);
        else
            HideSelf();
    }

    private void OnCreated(GuildAnswer answer)
    {
        // Only the notice is given here. The move to the guild's window follows from the change of
        // the guild name, in OnGuildChanged.
        if (answer.IsDone)
            GuildLife.ShowNotice("GuildListPanel_CreateSuccess", Text.Escape(answer.Name));
    }

    /// <summary>Joining a guild closes this list and opens that guild's window.</summary>
    private void OnGuildChanged(CGameObject role)
    {
        // The name also changes on leaving a guild, and then the list stays open.
        if (!IsShow() || ObjectManager.mRole?.IsJionGuild() != true)
            return;
        HideSelf();
        GuildPanel.Show();
    }
}

/// <summary>
/// One row of the list. Rows are reused for other guilds while scrolling, so Show has to set each
/// text and mark again, including those that are off.
/// </summary>
[Layout("GuildListPanel/GuildListItem")]
public sealed class GuildListItem : SubPanelLogic
{
    public void Show(GuildListUnit guild, bool isChosen, Action<GuildListUnit> choose)
    {
        Open();
        Need<Text>("Place").Content = $"{guild.rank}";
        Need<Text>("textGuildName").Content = Text.Escape(guild.guildName);
        Need<Text>("textGuildLv").Content = $"{guild.level}";
        Need<Text>("textLeaderName").Content = Text.Escape(guild.captainName);
        Need<Text>("textMemberCo").Content = $"{guild.num}/{guild.maxNum}";
        Need<Text>("textPower").Content = $"{guild.guildPower:N0}";
        Need("applyGo").Active = guild.apply == 1;
        Need("imageSelected").Active = isChosen;
        // The handler captures the guild of this call. It is bound with isClear because the same
        // row was bound before, to the guild it showed then.
        BindButton(Node.GetComponent<Button>()!, () => choose(guild), ButtonAniType.none, isClear: true);
        BindButton(Need<Button>("btnDetail"), () => GuildInfoPanel.Show(guild.guildName), isClear: true);
    }
}
