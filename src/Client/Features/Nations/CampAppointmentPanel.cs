/*
 * Lets the king pick a player for one office and sends the appointment after a confirmation.
 * Appoint starts each use: it clears the window, asks for the power ranking of the nation and
 * keeps the players who hold no office yet. Search narrows that list, Choose marks a row, and
 * Apply asks for confirmation before it sends. ShowList is the one place that replaces the visible
 * rows and keeps the choice consistent with them.
 */
using Orrin.Client.Features.Rankings;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Nations;

/// <summary>The king appoints an official from the strongest players of the nation.</summary>
public sealed class CampAppointmentPanel : PanelLogic
{
    private const int MaxCandidates = 100;

    private ENationOfficialType _office;
    /// <summary>
    /// The candidates from the ranking, without the officials. Search filters this list and leaves
    /// it unchanged, so a new search can find players that the last one left out.
    /// </summary>
    private List<RankRow> _sourceList = [];
    /// <summary>
    /// The rows on display. The list asks for its rows by index into this one.
    /// </summary>
    private List<RankRow> _rankInfoList = [];
    private RankRow? _chosen;

    [OpenWith]
    public void Appoint(ENationOfficialType office)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        (_office, _chosen) = (office, null);
        Need<Text>("OfficeName").Content = role.Get<Officials>().GetOfficialName(office);
        Need<InputField>("SearchInput").Text = "";
        ShowList([]);
        // ShowList has just turned this on for the empty list. It stays off until the ranking
        // arrives, as nothing is known yet.
        Need("Nobody").Active = false;
        role.Get<RankLists>().QueryRankProp(RankDefine.PLAYER_FIGHT_POWER_RANK, 1, MaxCandidates, rows =>
        {
            // The answer can arrive after the window was destroyed or hidden.
            if (this == null || !IsShow())
                return;
            HashSet<string> holders = [.. role.Get<Officials>().officialDic.Values.Select(static official => official.name)];
            _sourceList = rows.FindAll(row => !holders.Contains(row.roleName));
            ShowList(_sourceList);
        }, "player_nation", role.Nation);
    }

    protected override void OnInit()
    {
        CreateRowPool<AppointRow>(Need("AppointRow"));
        BindButton("CloseBtn", HideSelf);
        BindButton("SearchBtn", Search);
        Need<InputField>("SearchInput").Submitted.Add(_ => Search());
        BindButton("ApplyBtn", Apply);
    }

    private void Search()
    {
        string name = Need<InputField>("SearchInput").Text.Trim();
        // An empty search brings back the full list. Otherwise a part of the name is enough, in
        // upper or lower case.
        ShowList(
            name.Length == 0 ? _sourceList : _sourceList.FindAll(row => row.roleName.Contains(name, StringComparison.OrdinalIgnoreCase)));
    }

    private void ShowList(List<RankRow> rows)
    {
        _rankInfoList = rows;
        // A player who is filtered out loses the choice, so Apply cannot appoint someone who is no
        // longer listed.
        if (_chosen != null && !rows.Contains(_chosen))
            _chosen = null;
        Need("Nobody").Active = rows.Count == 0;
        // The callback reads the fields when a row is drawn, so the refresh in Choose moves the
        // highlight without building the list again.
        ShowRowsFromStart<AppointRow>(Need<RecyclingList>("List"), rows.Count,
            (row, index) => row.Show(_rankInfoList[index], _rankInfoList[index] == _chosen, Choose));
    }

    private void Choose(RankRow row)
    {
        _chosen = row;
        LoopScrollManager.RefreshData(Need<RecyclingList>("List"));
    }

    private void Apply()
    {
        if (_chosen is not { } chosen)
        {
            ShowTipText("CampPanel_AppointTip");
            return;
        }
        // The name is escaped so that markup characters in it appear as plain text. The candidate
        // was captured at the press, so the confirmation sends the player that the message names.
        SystemPrompt.ShowMsgBox("SystemPrompt_UI00031", UtilTools.FormatWith(TextManager.GetUIString("FightPowerRankPanel_Appoint"),
            Text.Escape(chosen.roleName), Need<Text>("OfficeName").Content),
            PromptType.Style.CANCEL_OK, _ =>
            {
                Officials.OnLogicAppoint(chosen.roleName, _office);
                HideSelf();
            }, owner: this);
    }
}

/// <summary>A candidate for an office.</summary>
[Layout("CampAppointmentPanel/AppointRow")]
public sealed class AppointRow : SubPanelLogic
{
    /// <summary>
    /// Rows are reused while the list scrolls, so Show sets everything that depends on the
    /// candidate, including the click.
    /// </summary>
    public void Show(RankRow row, bool isChosen, Action<RankRow> choose)
    {
        Open();
        Need<Text>("Place").Content = $"{row.localNum}";
        Need<UISprite>("Head").spriteName = UtilTools.GetSpriteName(row.job, row.sex);
        Need<Text>("Name").Content = Text.Escape(row.roleName);
        Need<Text>("Power").Content = $"{row.score:N0}";
        Need("Chosen").Active = isChosen;
        BindButton(Node.GetComponent<Button>(), () => choose(row));
    }
}
