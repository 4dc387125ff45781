/*
 * Lists players who wait for an answer: in Apply mode those who want to become apprentice or
 * master, in TaskShare mode apprentices who ask for a lesson. Show sets the mode, empties the list
 * and asks the server; the reply comes through a listener on Mentoring, which fills _requests and
 * redraws. A button in a row only sends the decision, and the row goes when the server's answer
 * reaches Remove. The listeners check _curType first, since messages for both modes arrive here.
 */
using Orrin.Client.Features.Social;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Client.Features.Friends.MAApplyType;

namespace Orrin.Client.Features.Friends;

/// <summary>Requests to become the player's apprentice or master, and requests of apprentices for a lesson.</summary>
public sealed class MAPromptApplyPanel : PanelLogic
{
    private readonly List<MAApplyMemberInfo> _requests = [];
    /// <summary>
    /// Stays None until Show has run, so the listeners ignore messages that arrive earlier.
    /// </summary>
    private OpenType _curType = OpenType.None;
    private MAApplyType _curApplyType = APPLY_FOR_MASTER;

    public enum OpenType
    {
        Apply = 0,
        TaskShare = 1,
        TaskApply = 2,
        None = 3,
    }

    private RecyclingList List => Need<RecyclingList>("MainScroll");

    /// <summary>
    /// In Apply mode this is a new filtered list on each call, otherwise _requests itself. Lesson
    /// requests aren't filtered, because their applyType stays at MAX and would match no tab.
    /// </summary>
    private List<MAApplyMemberInfo> ShownRequests =>
        _curType == OpenType.Apply ? _requests.FindAll(request => request.applyType == _curApplyType) : _requests;

    [OpenWith]
    public void Show(OpenType type)
    {
        _curType = type;
        BindText("Title", type switch
        {
            OpenType.Apply => "FriendPanel_MAList",
            OpenType.TaskShare => "FriendPanel_MasterTask",
            _ => "FriendPanel_TeamTask"
        });
        Need("TabBg").Active = Need("BtnRefuse").Active = type == OpenType.Apply;
        // Old entries go before the server is asked, so a window that is shown again starts empty
        // instead of with requests of the former mode.
        _requests.Clear();
        LoopScrollManager.Clear(List);
        Refresh();
        if (type == OpenType.Apply)
            Mentoring.OnLogicMAApplyList();
        else if (type == OpenType.TaskShare)
            Mentoring.OnLogicMATaskApplyList();
    }

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton(Need<Button>("CloseBG"), HideSelf, ButtonAniType.none);
        CreateRowPool<MAPromptApplyItem>(Need("MasterItem"));
        BindButton(Need<Button>("FindMasterTab"), () => Choose(APPLY_FOR_MASTER));
        BindButton(Need<Button>("FindAppTab"), () => Choose(RECRUIT_APPRENTICE));
        // Declines the chosen kind only. The entries stay until an answer reaches OnAnswered, and
        // the copy from FindAll keeps this loop apart from changes to _requests.
        BindButton(Need<Button>("BtnRefuse"),
            () => ShownRequests.ForEach(static request => Mentoring.OnLogicAgreeMAApply(request.uid, request.applyType, agree: false)));
    }

    protected override void OnRole(CRoleObject role)
    {
        var bonds = role.Get<Mentoring>();
        bonds.OnMAApplyListOrPromptCallBack.Add(this, OnApplications);
        bonds.OnMAReciveCallBack.Add(this, OnAnswered);
        bonds.OnSynchTaskListOrPrompyCallBack.Add(this, OnTasks);
        bonds.OnMasterAgreeTaskCallBack.Add(this, OnTaskAnswered);
    }

    private void Choose(MAApplyType type)
    {
        if (_curApplyType != type)
            LoopScrollManager.Clear(List);
        _curApplyType = type;
        Refresh();
    }

    private void Refresh()
    {
        Need<Button>("FindMasterTab").IsChosen = _curApplyType == APPLY_FOR_MASTER;
        Need<Button>("FindAppTab").IsChosen = _curApplyType == RECRUIT_APPRENTICE;
        var shown = ShownRequests;
        Need("EmptyImg").Active = shown.Count == 0;
        Need<Button>("BtnRefuse").Usable = shown.Count > 0;
        ShowRows<MAPromptApplyItem>(List, shown.Count, (row, index) => row.Show(shown[index], _curType));
    }

    /// <summary>A message without a list only tells that there are requests.</summary>
    private void OnApplications(MessageValues message)
    {
        if (_curType != OpenType.Apply)
            return;
        if (message.Int() == 0)
        {
            Mentoring.OnLogicMAApplyList();
            return;
        }
        _requests.Clear();
        // Initializers run in written order and each call reads the next value, so this order is
        // the message's layout. For example, 15, 1, 3, 1, 2410, an empty guild name and 1 after
        // the uid and name give level 15, nation 1, job 3, sex 1, power 2410 and APPLY_FOR_MASTER.
        _requests.AddRange(message.Rest(() => new MAApplyMemberInfo
        {
            uid = message.Text(), name = message.WideText(), lv = message.Int(), nation = message.Int(), job = message.Int(),
            sex = message.Int(),
            fight = message.Int(), guildName = message.WideText(),
            applyType = (MAApplyType)message.Int(),
        }));
        HideNoticeIfEmpty("Master");
        // Prefers the tab of would-be apprentices if it has entries; an empty list ends on the
        // other tab.
        Choose(_requests.Exists(static request => request.applyType == APPLY_FOR_MASTER) ? APPLY_FOR_MASTER : RECRUIT_APPRENTICE);
    }

    private void OnAnswered(MessageValues message)
    {
        // The first value isn't used; the second is the uid of the player who was answered.
        if (_curType == OpenType.Apply)
            Remove(message.Skip().Text(), "Master");
    }

    private void OnTasks(MessageValues message)
    {
        if (_curType != OpenType.TaskShare)
            return;
        if (message.Int() == 0)
        {
            Mentoring.OnLogicMATaskApplyList();
            return;
        }
        _requests.Clear();
        while (message.HasMore)
        {
            var (uid, name) = (message.Text(), message.WideText());
            // The third value of each entry isn't used but has to be passed over, or it would be
            // read as the next uid.
            message.Skip();
            // The message has little more than uid and name, so level, job and the rest come from
            // the member record. A player who isn't found there gets a row with these two alone.
            _requests.Add(ObjectManager.mRole?.Get<Mentoring>().masterApprenticeReccord.GetMALocalItem(name)
                ?? new MAApplyMemberInfo { uid = uid, name = name });
        }
        HideNoticeIfEmpty("MATask");
        Refresh();
    }

    private void OnTaskAnswered(MessageValues message)
    {
        if (_curType != OpenType.TaskShare)
            return;
        // Both numbers are read in every case, so that the uid comes next. A first number other
        // than 0 closes the window; 0 then 1 turns the notice off and leaves the window open; 0
        // then another number removes just the player whose uid follows.
        bool isOver = message.Int() != 0, goesOn = message.Int() == 1;
        if (isOver || goesOn)
            PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState("MATask", false);
        if (isOver)
            HideSelf();
        else if (!goesOn)
            Remove(message.Text(), "MATask");
    }

    private void HideNoticeIfEmpty(string notice)
    {
        if (_requests.Count == 0)
            PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState(notice, false);
    }

    /// <summary>Closes the window after the last request.</summary>
    private void Remove(string uid, string notice)
    {
        if (_requests.Find(request => request.uid == uid) is { } answered)
            _requests.Remove(answered);
        HideNoticeIfEmpty(notice);
        // Counts both kinds: with one application of each kind, answering one leaves its tab empty
        // but the window open.
        if (_requests.Count > 0)
            Refresh();
        else
            HideSelf();
    }
}

/// <summary>A request with the buttons that answer it.</summary>
[Layout("Common/Person")]
public sealed class MAPromptApplyItem : PersonRow
{
    public void Show(MAApplyMemberInfo request, MAPromptApplyPanel.OpenType type)
    {
        if (type == MAPromptApplyPanel.OpenType.Apply)
        {
            // Who applies for a master wants the player in that part, so accepting gains an
            // apprentice.
            Show(request.Card, "",
                new(TextManager.GetUIString(request.applyType == APPLY_FOR_MASTER
                    ? "FriendPanel_AcceptApprentice"
                    : "FriendPanel_AcceptMaster"), () => Mentoring.OnLogicAgreeMAApply(request.uid, request.applyType, agree: true)),
                new(TextManager.GetUIString("FriendPanel_Refuse"),
                    () => Mentoring.OnLogicAgreeMAApply(request.uid, request.applyType, agree: false)));
            BindButton(Node.GetComponent<Button>(),
                () => ObjectManager.mRole?.Get<Mentoring>().ShowMASystemBtnList(request), ButtonAniType.none);
        }
        else
        {
            Show(request.Card, "",
                new SystemBtnItem(
                    TextManager.GetUIString("FriendPanel_AcceptRequest"), () => Mentoring.OnLogicMAAgreeTaskApply(request.uid)));
            // Rows are pooled, and a click action bound in Apply mode would otherwise stay and
            // open the menu for that earlier request.
            Node.GetComponent<Button>()!.Clicked.Clear();
        }
    }
}
