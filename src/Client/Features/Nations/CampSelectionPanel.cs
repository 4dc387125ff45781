/*
 * Runs the election window from the role's Officials, whose state decides what is shown.
 * RefreshOfficalState draws the period, hides the application button and sends two requests;
 * SetApplyBtn and ShowApplyers draw when ApplyStateChanged and ApplyersChanged are raised. The
 * rows take their candidates from _applyers and the right to vote from CanVote. Applying and
 * voting both go through a message box before anything is sent.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Nations;

/// <summary>The election of a nation's officials: first candidates apply, then players vote.</summary>
public sealed class CampSelectionPanel : PanelLogic
{
    private const int MaxVoteNum = 1;

    private List<MessageDefine.CampBattleApplyer> _applyers = [];
    private CRoleObject? _role;

    protected override void OnInit()
    {
        CreateRowPool<ApplyerRow>(Need("ApplyerRow"));
        BindButton("CloseBtn", HideSelf);
    }

    protected override void OnRole(CRoleObject role)
    {
        _role = role;
        var officials = role.Get<Officials>();
        officials.ApplyersChanged.Add(this, ShowApplyers);
        officials.ApplyStateChanged.Add(this, SetApplyBtn);
        officials.StateChanged.Add(this, RefreshOfficalState);
        role.Changes(ObjPropDefine.VoteNum).Add(this, _ => OnVoteNumCallBack());
        RefreshOfficalState(officials);
    }

    private bool CanVote => _role!.Get<Officials>().officialState == ENationOfficialState.NATION_OFFICIAL_vote && VotesLeft > 0;

    /// <summary>
    /// VoteNum counts the votes already cast, and a missing value counts as 0. With 0 cast, 1 is
    /// left; with 1 cast, 0 is left and CanVote becomes false.
    /// </summary>
    private int VotesLeft => MaxVoteNum - _role!.IntOf(ObjPropDefine.VoteNum, 0);

    private void ShowApplyers(Officials officials) => RefreshApplyers(officials.applyers);

    private void RefreshApplyers(List<MessageDefine.CampBattleApplyer> applyers)
    {
        // Stored in the field because the row callback reads _applyers and CanVote when it runs,
        // so a later refresh uses the values of that moment.
        _applyers = applyers;
        ShowRows<ApplyerRow>(Need<RecyclingList>("List"), _applyers.Count,
            (row, index) => row.Show(_applyers[index], CanVote, ShowPlayer, ConfirmVote));
    }

    /// <summary>Shows the current period, and requests the candidates and the state of the player's application.</summary>
    private void RefreshOfficalState(Officials officials)
    {
        string period = $"CampSelectionPanel_Period{(int)officials.officialState}";
        Need<Text>("Period").Content = TextManager.HasUIString(period) ? TextManager.GetUIString(period) : "";
        // Hides the button and its cost until the application state is reported, so that an offer
        // from the previous period doesn't linger.
        SetApplyBtn((false, false));
        OnVoteNumCallBack();
        Officials.OnLogicLoopupApplyState();
        Officials.OnLogicLookupApply();
    }

    private void SetApplyBtn((bool May, bool HasApplied) state)
    {
        // May alone isn't enough: in the voting period the button stays hidden even if it is true.
        // After applying, the button remains as a disabled notice and only the cost goes.
        bool isShown = state.May && _role!.Get<Officials>().officialState == ENationOfficialState.NATION_OFFICIAL_apply;
        Need("ApplyBtn").Active = isShown;
        Need("Cost").Active = isShown && !state.HasApplied;
        Need<Text>("CostNum").Content = GameConfigManager.GetStrVal("OfficialApplyCost") ?? "";
        Need<Text>("ApplyText").Content = TextManager.GetUIString(
            state.HasApplied ? "CampSelectionPanel_HasApply" : "CampSelectionPanel_Apply");
        Need<Button>("ApplyBtn").Usable = !state.HasApplied;
        BindButton(Need<Button>("ApplyBtn"), ConfirmApplication);
    }

    private void OnVoteNumCallBack()
    {
        string left = $"{VotesLeft}";
        BindTextFormat(Need<Text>("VoteNum"), "CampSelectionPanel_VoteNum",
            VotesLeft > 0 ? LabelTool.BattleBlue(left) : LabelTool.RedString(left), MaxVoteNum);
        // Refreshes the rows so that their vote buttons follow CanVote after a vote or a new
        // period.
        LoopScrollManager.RefreshData(Need<RecyclingList>("List"));
    }

    private void ConfirmApplication()
    {
        int fee = GameConfigManager.GetIntVal("OfficialApplyCost");
        SystemPrompt.ShowMsgBox("UI_Tips", UtilTools.FormatWith(TextManager.GetUIString("CampSelectionPanel_ApplyTip"), fee),
            PromptType.Style.CANCEL_OK, _ =>
            {
                // The money is checked at confirmation, not when the box opens, because the
                // balance can change in between. If it is short, no application is sent.
                if (_role!.Get<Purse>().HaveEnoughMoney(MoneyRecordData.CapitalType.CAPITAL_Gold, fee, jumpTo: true, showTip: true))
                    Officials.OnLogicApply();
            }, owner: this);
    }

    private void ShowPlayer(string name)
    {
        HideSelf();
        ThirdRolePanel.Show(name);
    }

    /// <summary>
    /// Only the text shown is escaped; the vote is sent with the raw name, since the name is what
    /// identifies the candidate.
    /// </summary>
    private void ConfirmVote(string name) => SystemPrompt.ShowMsgBox(
        "SystemPrompt_UI00031", UtilTools.FormatWith(TextManager.GetString("CampBattleSelectionPanel_VoteTip"), Text.Escape(name)),
        PromptType.Style.CANCEL_OK, _ => Officials.OnLogicVoteSelection(name), owner: this);
}

/// <summary>A candidate in the election.</summary>
[Layout("CampSelectionPanel/ApplyerRow")]
public sealed class ApplyerRow : SubPanelLogic
{
    public void Show(MessageDefine.CampBattleApplyer candidate, bool canVote, Action<string> showPlayer, Action<string> vote)
    {
        Open();
        Need<Text>("Place").Content = $"{candidate.rank}";
        Need<Text>("Name").Content = Text.Escape(candidate.name);
        Need<Text>("Votes").Content = $"{candidate.count}";
        Need<Text>("Guild").Content = Text.Escape(candidate.GuildName);
        Need("VoteBtn").Active = canVote;
        BindButton(Need<Button>("LookBtn"), () => showPlayer(candidate.name));
        BindButton(Need<Button>("VoteBtn"), () => vote(candidate.name));
    }
}
