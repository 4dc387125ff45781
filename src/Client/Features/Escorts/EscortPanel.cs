/*
 * Offers the carts of an escort in tabs by quality and starts the escort with the chosen one.
 * OnRole resets the window and requests the carts; the answer comes through escortCountCallBack to
 * OnEscortDataReceive, which fills _datas and calls Choose to draw the tab. Confirm checks tokens,
 * deposit and escorts left, and GoToYard then sends the role to the yard, where StartEscort or the
 * group window takes over. _chosen is both the tab and the index into _datas, so the carts have to
 * come in order of quality.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Team;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Links;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features;

/// <summary>Lets the player choose a cart by quality, price and awards. The role then walks to the yard, where the escort starts.</summary>
public sealed class EscortPanel : PanelLogic
{
    private const int Orange = (int)EscortColors.ESCORT_COLOR_ORANGE;
    private const int EscortTeamAim = 17;
    private const int Qualities = (int)EscortColors.ESCORT_COLOR_END;

    /// <summary>From the tip of an item, the link leads to the cart of the item's quality.</summary>
    public static readonly LinkTarget Links = new(nameof(EscortPanel), static link => UIManager.CreatePanel<EscortPanel>(window =>
    {
        if (link.ItemId.Length > 0)
            window.ShowFor(link.ItemId);
    }));

    /// <summary>
    /// While this is empty, Choose hides the facts and the confirm button.
    /// </summary>
    private List<Escort> _datas = [];
    private EscortChoice? _choice;
    private int _chosen;

    /// <summary>The link of an item's tip has chosen the cart.</summary>
    private bool _isForToken;

    /// <summary>False during the main quests in "ShowLowEscortTask". The window then only has the tab of the lowest quality.</summary>
    private bool _showOtherEscort;

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>Shows the cart of an item's quality. A token has the same quality as the cart that it pays for.</summary>
    public void ShowFor(string itemId)
    {
        // The carts may arrive after this choice. The flag makes OnEscortDataReceive keep the tab
        // instead of moving to the best cart that the player has tokens for.
        _isForToken = true;
        Choose(UtilsProp.GetItemInfo(itemId, 0)?.iColorLevel ?? 0);
    }

    public void SetChance(string change) => BindTextFormat(Need<Text>("Chance"), "GuildInfoPanel_AcessTime", change);

    public void SetChance2(string change) => BindTextFormat(Need<Text>("Chance2"), "GuildInfoPanel_AcessTime2", change);

    /// <summary>Requests the available carts and the number of escorts left today.</summary>
    public static void Request_Escort_Start() => Escorts.RequestChoice();

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("HelpBtn", static () => UIManager.CreatePanel<SystemTips>(true,
            TextManager.GetUIString("EscortPanel_Title"), TextManager.GetUIString("EscortPanel_Help")));
        BindButton("ComposeBtn", OpenCompose);
        BindButton("TeamBtn", static () =>
        {
            if (Role?.teamID is > 0)
                UIManager.CreatePanel<MyTeamPanel>();
            else
                UIManager.CreatePanel<TeamPanel>(static window => window.SelectTarget(GameConfigManager.GetIntVal("EscortTeamId")));
        });
        BindButton("ConfirmBtn", Confirm);
        for (int i = 0; i < Qualities; i++)
        {
            // Each handler needs its own copy. The loop variable is shared and would be Qualities
            // for all of them by the time a tab is clicked.
            int quality = i;
            BindToggle(Need($"Tab{i}").GetComponent<Toggle>(), isOn =>
            {
                // Choose also switches the toggle on by code. It sets _chosen before that, so this
                // test keeps the handler from calling Choose again.
                if (isOn && _chosen != quality)
                    Choose(quality);
            });
        }
    }

    protected override void OnRole(CRoleObject role)
    {
        (_isForToken, _choice) = (false, null);
        string first = role.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_MAIN) is [var main, ..]
            ? $"{main.taskNo}"
            : "";
        // Only the first main quest counts. Without one, the other tabs stay visible.
        _showOtherEscort = first.Length == 0 || !GameConfigManager.GetStrVal("ShowLowEscortTask").Split(',').Contains(first);
        for (int i = 1; i < Qualities; i++)
            Need($"Tab{i}").Active = _showOtherEscort;
        Need("TeamBtn").Active = role.Get<Functions>().CheckFuncActivity(FuncType.Escort, showTip: false);
        // Registered before the request below, so that the answer finds its receiver.
        role.Get<Escorts>().escortCountCallBack.Add(this, OnEscortDataReceive);
        // A change of copper draws the same tab again, because the deposit turns red when it
        // exceeds the money.
        role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_COPPER).Add(this, _ => Choose(_chosen));
        Choose(0);
        Request_Escort_Start();
        // Switched off while the window is open; OnClose switches it on again.
        PlayerMainPanel.Get<NpcButtons>()?.UpdateNpcBtnsTemp("CallEscort", false);
    }

    protected override void OnClose(bool forceClose)
    {
        AwardCells.Recycle(Need("Awards"));
        AwardCells.Recycle(Need("Token"));
        PlayerMainPanel.Get<NpcButtons>()?.UpdateNpcBtnsTemp("CallEscort", true);
    }

    protected override Button FindEnterButton() => Need<Button>("ConfirmBtn");

    /// <summary>Reads "id:count", for an item or a currency.</summary>
    private static (string Id, int Count) Price(string text) =>
        text.Split(':') is [var id, var count] ? (id, UtilTools.IntParse(count)) : ("", 0);

    private static int Owned(string item) => Role?.Get<Bag>().GetItemCountByItemId(item) ?? 0;

    private void OnEscortDataReceive(EscortChoice choice)
    {
        _choice = choice;
        SetChance($"{choice.Left}/{choice.Total}");
        SetChance2($"{choice.Helps}/{choice.HelpTotal}");
        _datas = [.. choice.Rows.Select(Escorts.Find).OfType<Escort>().Take(Qualities)];
        // The last match is the highest quality. With enough tokens for carts 0 and 2, best is 2;
        // with too few for any, it is -1. A cart without a token price is passed over.
        int best = _datas.FindLastIndex(static cart =>
            Price(cart.EscortToken) is { Id.Length: > 0 } token && Owned(token.Id) >= token.Count);
        // The best cart is preselected only when the higher tabs are shown and no item's link has
        // chosen. Otherwise the current tab is drawn again, now with the new data.
        Choose(_showOtherEscort && !_isForToken && best >= 0 ? best : _chosen);
    }

    private void Choose(int quality)
    {
        // Has to be set before the toggle, because the handler in OnInit compares against it.
        // Clamping keeps the tab's name valid for an item quality beyond the carts.
        _chosen = Math.Clamp(quality, 0, Qualities - 1);
        Need($"Tab{_chosen}").GetComponent<Toggle>()!.IsOn = true;
        BindText("VanName", $"EscortPanel_Name{_chosen}");
        BindText(Need<Text>("VanDesc"), $"EscortPanel_Van{_chosen}");
        var cart = _datas.ElementAtOrDefault(_chosen);
        Need("Facts").Active = Need("ConfirmBtn").Active = cart != null;
        if (cart == null || Role is not { } role)
            return;
        // Price gives an empty id and 0 for a text without exactly one colon. The row of that
        // price is then hidden.
        var (token, tokenCount) = Price(cart.EscortToken);
        Need("TokenRow").Active = token.Length > 0;
        // The icon stands for a single token; the numbers owned and needed are in the Cost text.
        AwardCells.Show(Need("Token"), token.Length == 0 ? [] : AwardManager.ConvertToList($"{token}:1"));
        BindText(Need<Text>("Cost"), UtilTools.BuildConsumeString(Owned(token), tokenCount), translate: false);
        var (money, deposit) = Price(cart.EscortDeposit);
        Need("DepositRow").Active = money.Length > 0;
        BindText(Need<Text>("Money"),
            role.Get<Purse>().moneyData.MCopper < deposit ? LabelTool.RedString($"{deposit:N0}") : $"{deposit:N0}", translate: false);
        Need("Free").Active = token.Length == 0 && money.Length == 0;
        AwardCells.Show(Need("Awards"), role.Get<Escorts>().AwardOf(cart.SucceedReward));
    }

    private void Confirm()
    {
        if (_datas.ElementAtOrDefault(_chosen) is not { } cart || Role is not { } role)
            return;
        var (token, tokenCount) = Price(cart.EscortToken);
        var (_, deposit) = Price(cart.EscortDeposit);
        // The first failed test ends the attempt: tokens, then deposit, then escorts left. A
        // missing price counts as 0 and passes. HaveEnoughMoney is asked to show its own tip, so
        // that branch only returns. Before the first answer _choice is null, which counts as no
        // escort left.
        if (Owned(token) < tokenCount)
            SystemText.ShowMsgTips(TextManager.GetString("str_escort_sysinfo_token_not_enough"), PromptType.Style.OK);
        else if (deposit > 0 && !role.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_COPPER, deposit, jumpTo: true, showTip: true))
            return;
        else if (_choice?.Left is not > 0)
            SystemText.ShowMsgTips(TextManager.GetString("str_escort_sysinfo_num_not_enough"), PromptType.Style.OK);
        else
            SystemPrompt.ShowMsgBox("", UtilTools.FormatWith(TextManager.GetString("EscortPanel_CommitEscort"),
                TextManager.GetString($"EscortNPC_{cart.EscortColor}")),
                PromptType.Style.CANCEL_OK, _ => GoToYard(cart), owner: this);
    }

    private void GoToYard(Escort cart)
    {
        if (Role is not { } role)
            return;
        // The callback uses the cart and no member of this window, which is already hidden when
        // the role arrives.
        role.Get<DailyActivities>().OnActivityPathFinding(TaskType.SubType.CRITERIA_TYPE_ESCORT, role.Nation, () =>
        {
            if (cart.EscortColor == Orange)
                UIManager.CreatePanel<GroupEscortPanel>(window => window.ShowLeader(cart));
            else
                StartEscort(cart);
        });
        // The group escort needs a team, so one is created now if the role isn't in the team
        // records.
        if (cart.EscortColor == Orange && role.Get<Teams>().teamMemberRecordData.QueryMemByName(role.Name) == null)
            Following.Send(TeamPanel.SubMessageId.CreateTeam, EscortTeamAim);
        HideSelf();
    }

    /// <summary>The role gets on the cart automatically.</summary>
    private static void StartEscort(Escort cart)
    {
        // Set before the request. When the server reports the waiting cart, OnCartWaits sends the
        // role there without a click only if this is true.
        if (Role is { } role)
            role.Get<Escorts>().followConvoy = true;
        Escorts.SendRequest(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CONFIRM_ESCORT, cart.ID);
    }

    /// <summary>Opens the window that turns several tokens into a better one.</summary>
    private void OpenCompose()
    {
        int kind = GameConfigManager.GetIntVal("EscortItemType");
        // Takes the first item of the configured kind that some compose row consumes. An item
        // without info fails the first test, so strID is read only where info exists.
        var first = Instance.Get<PackageDataView>()!.mPackItems.Values.FirstOrDefault(item => item.itemInfo?.iItemType == kind
            && TemplateManager.GetTemplateData<ItemComposeData>()?.GetAll().Any(row => row.ConsumeItem == item.itemInfo.strID) == true);
        if (first == null)
        {
            // The tip names the token of the first cart that has one.
            string token = _datas.Select(static cart => Price(cart.EscortToken).Id).FirstOrDefault(static id => id.Length > 0) ?? "";
            SystemText.ShowNoneSystemText(
                UtilTools.FormatWith(TextManager.GetUIString("RefinePanel_NeedItem"), UtilTools.GetItemColorNameById(token)),
                isSystem: true);
            return;
        }
        UIManager.CreatePanel<ComposePanel>(window => window.ShowFirst(first));
        HideSelf();
    }
}
