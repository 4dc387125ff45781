/*
 * Searches for masters or apprentices and lets the player answer or publish a search. Find sets
 * the direction, empties the list and asks the server, and OnList later receives the players and
 * shows them through the sort titles. _operationT holds the direction for the answer, the row
 * buttons and publishing, so Find must run before any of them. The page closes itself when a new
 * bond makes the current search pointless.
 */
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Social;
using Orrin.Client.Messages;
using Orrin.Client.Records;
using Orrin.Client.Role;
using static Orrin.Client.Features.Friends.SubMAPanel.OperationT;

namespace Orrin.Client.Features.Friends;

/// <summary>Players who look for a master or for apprentices. The player can publish a search, too.</summary>
[Page(typeof(FriendPanel), PageNumber.FindMaster, IsBox = true, NodePath = "Over/FindMaster")]
public sealed class SubFindMaster : MentoringPage
{
    /// <summary>
    /// The players of the last answer in the order received. Sorting works on a copy, and a player
    /// leaves this list once a request is sent.
    /// </summary>
    private List<MAApplyMemberInfo> _listMaMemberInfos = [];
    private SortTitles<MAApplyMemberInfo> _order = null!;
    /// <summary>
    /// Starts as FindApprentice, the enum's zero value, until Find sets it.
    /// </summary>
    private SubMAPanel.OperationT _operationT;

    private RecyclingList List => Need<RecyclingList>("Scroll View");

    /// <summary>Lists players who look for an apprentice, or for a master.</summary>
    public void Find(SubMAPanel.OperationT search)
    {
        // A missing role counts as not allowed to take an apprentice.
        if (search == FindApprentice && !(ObjectManager.mRole is { } role && SubMAPanel.CanSendApprencieRequest(role)))
        {
            ShowTipText("FriendPanel_ShiFuLevelTip1");
            // A page that has not searched yet has an empty list and the default FindApprentice,
            // so it would stay blank after the refusal. It turns to masters instead. The inner
            // call can't come back here, because this check applies only to apprentices. A page
            // that already lists masters keeps them.
            if (_listMaMemberInfos.Count == 0 && _operationT == FindApprentice)
                Find(FindMaster);
            return;
        }

        _operationT = search;
        Need<Button>("FindMasterTab").IsChosen = search == FindMaster;
        Need<Button>("FindAppTab").IsChosen = search == FindApprentice;
        BindText("Title", search == FindMaster ? "FriendPanel_GetApprenticeTitle" : "FriendPanel_MasterTitle");
        // The old players go before the request is sent, so that none of them can be answered
        // under the new direction while the reply is on its way.
        _listMaMemberInfos = [];
        LoopScrollManager.Clear(List);
        Need("NoMasterOrApprentice").Active = false;
        Mentoring.OnLogicQueryMAList((int)search);
    }

    protected override void OnInit()
    {
        base.OnInit();
        CreateRowPool<SubMAApplyItem>(Need("FriendItem"));
        // Each title sorts by the value its function returns, and a new order calls ShowPlayers
        // again.
        _order = new(this, Need("Titles"), List, ShowPlayers)
        {
            { "LvBtn", static player => player.lv },
            { "JobBtn", static player => player.job },
            { "FightPowerBtn", static player => player.fight },
        };
        BindButton(Need<Button>("FindMasterTab"), () => Find(FindMaster));
        BindButton(Need<Button>("FindAppTab"), () => Find(FindApprentice));
        BindButton(Need<Button>("recruitBtn"), PublishSearch, coolTime: 1);
    }

    protected internal override Button FindEnterButton() => Need<Button>("recruitBtn");

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Mentoring>().OnMAListCallBack.Add(this, OnList);
        role.Get<Mentoring>().SearchPublished.Add(this, OnSearchPublished);
        role.Changes(ObjPropDefine.PropMasterAprtc).Add(this, OnBond);
        role.Get<Mentoring>().masterApprenticeReccord.Changed.Add(this, OnApprentice);
        Need<InputField>("recruitContent").Text = "";
    }

    /// <summary>Closes the search for a master once the player has one.</summary>
    private void OnBond(CGameObject role)
    {
        if (IsOpened && _operationT == FindMaster && role.MasterAprtc == 1)
            Hide();
    }

    /// <summary>Closes the search for apprentices once the player can't have another.</summary>
    private void OnApprentice(RecordChange<string, MAMemberInfoItem> news)
    {
        if (IsOpened && _operationT == FindApprentice && !SubMAPanel.CanSendApprencieRequest(ObjectManager.mRole!))
            Hide();
    }

    private void OnList(MessageValues message)
    {
        if (!IsOpened)
            return;
        // The initializers run in the order written, and each reads the next value of the message.
        // Moving one, such as content before lv, would put values into the wrong fields.
        var players = message.List(() => new MAApplyMemberInfo
        {
            uid = message.Text(), name = message.WideText(), nation = message.Int(), sex = message.Int(), job = message.Int(),
            lv = message.Int(),
            content = message.WideText(), fight = message.Int(),
        });
        // The player's own published search can be in the answer and is dropped by name, before
        // the count decides whether the empty notice appears.
        players.RemoveAll(static player => player.name == ObjectManager.mRole?.Name);
        _listMaMemberInfos = players;
        BindText("NoMasterOrApprentice", _operationT == FindMaster ? "NoMaster" : "NoApprentice");
        Need("NoMasterOrApprentice").Active = players.Count == 0;
        ShowPlayers();
    }

    private void ShowPlayers()
    {
        // The rows index into this sorted array, not into the list. Removing a player from the
        // list therefore can't shift the index of a row that is already set up.
        MAApplyMemberInfo[] players = [.. _order.Sort(_listMaMemberInfos)];
        ShowRows<SubMAApplyItem>(List, players.Length, (row, index) => row.Show(players[index], _operationT, SendRequest));
    }

    private void SendRequest(MAApplyMemberInfo player)
    {
        Mentoring.OnLogicQueryAddMA((int)_operationT, player.uid);
        // The player is removed right after sending, without waiting for an answer, so the same
        // row can't be used for a second request.
        _listMaMemberInfos.Remove(player);
        ShowPlayers();
    }

    private void PublishSearch()
    {
        string text = Need<InputField>("recruitContent").Text.Trim();
        // Filtering comes before the test for empty text, so the test sees what would really be
        // sent.
        FilterManager.FilterWords(ref text);
        // The slots are checked again because the player's rank or apprentices may have changed
        // since Find.
        if (_operationT == FindApprentice && !(ObjectManager.mRole is { } role && SubMAPanel.CanSendApprencieRequest(role)))
        {
            ShowFailureText("NoApprenticeSlot");
            return;
        }
        if (text.Length == 0)
        {
            ShowFailureText("RecruitInfoIsEmpty");
            return;
        }
        Mentoring.OnLogicMAComfirmRecurit((int)_operationT, text);
    }

    /// <summary>
    /// Runs when the server has accepted a search. The direction comes with the event, so the
    /// message names the search that was published even if the tab has changed since. The input is
    /// cleared here and not on sending, which keeps the text if no confirmation comes.
    /// </summary>
    private void OnSearchPublished(SubMAPanel.OperationT search)
    {
        if (!IsOpened)
            return;
        SystemText.ShowMsgTips(
            UtilTools.FormatWith(TextManager.GetUIString("PublishRecruitInfoSuccess"),
                TextManager.GetUIString(search == FindMaster ? "FriendPanel_GetApprenticeTitle" : "FriendPanel_MasterTitle")),
            PromptType.Style.SUCCESS);
        Need<InputField>("recruitContent").Text = "";
    }
}

/// <summary>A player who looks for a master or for apprentices, with the text of the search.</summary>
[Layout("SubFindMaster/Window/MiddleList/Scroll View/FriendItem")]
public sealed class SubMAApplyItem : PersonRow
{
    public void Show(MAApplyMemberInfo player, SubMAPanel.OperationT operation, Action<MAApplyMemberInfo> sendRequest)
    {
        // The button's text depends on the direction, but both kinds call the same sendRequest,
        // which reads the direction from the page.
        Show(player.Card, "", new SystemBtnItem(
            TextManager.GetUIString(operation == FindMaster ? "MasterPanel_Learn" : "PetPanel_RecruitBtn"), () => sendRequest(player)));
        Need<Text>("Content").Content = Text.Escape(player.content);
    }
}
