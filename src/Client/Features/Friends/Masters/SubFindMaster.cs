using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Social;
using Orrin.Client.Messages;
using Orrin.Client.Records;
using Orrin.Client.Role;
using static Orrin.Client.Features.Friends.SubMAPanel.OperationT;

namespace Orrin.Client.Features.Friends;

/// <summary>Who looks for a master, and who for apprentices. The player can say so, too.</summary>
[Page(typeof(FriendPanel), Place.FindMaster, IsOver = true, At = "Over/FindMaster")]
public sealed class SubFindMaster : MentoringPage
{
    private List<MAApplyMemberInfo> _listMaMemberInfos = [];
    private SortTitles<MAApplyMemberInfo> _order = null!;
    private SubMAPanel.OperationT _operationT;

    private RecyclingList List => Need<RecyclingList>("Scroll View");

    /// <summary>Shows those whom the player looks for.</summary>
    public void Find(SubMAPanel.OperationT wanted)
    {
        if (wanted == FindApprentice && !(ObjectManager.mRole is { } role && SubMAPanel.CanSendApprencieRequest(role)))
        {
            Tell("FriendPanel_ShiFuLevelTip1");
            if (_listMaMemberInfos.Count == 0 && _operationT == FindApprentice)
                Find(FindMaster);
            return;
        }

        _operationT = wanted;
        Need<Button>("FindMasterTab").IsChosen = wanted == FindMaster;
        Need<Button>("FindAppTab").IsChosen = wanted == FindApprentice;
        BindText("Title", wanted == FindMaster ? "FriendPanel_GetApprenticeTitle" : "FriendPanel_MasterTitle");
        _listMaMemberInfos = [];
        LoopScrollManager.Clear(List);
        Need("NoMasterOrApprentice").Active = false;
        Mentoring.OnLogicQueryMAList((int)wanted);
    }

    protected override void OnInit()
    {
        base.OnInit();
        PoolRows<SubMAApplyItem>(Need("FriendItem"));
        _order = new(this, Need("Titles"), List, ShowPeople)
        {
            { "LvBtn", static one => one.lv },
            { "JobBtn", static one => one.job },
            { "FightPowerBtn", static one => one.fight },
        };
        BindButton(Need<Button>("FindMasterTab"), () => Find(FindMaster));
        BindButton(Need<Button>("FindAppTab"), () => Find(FindApprentice));
        BindButton(Need<Button>("recruitBtn"), PutUp, coolTime: 1);
    }

    protected internal override Button FindEnterButton() => Need<Button>("recruitBtn");

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Mentoring>().OnMAListCallBack.Add(this, OnList);
        role.Get<Mentoring>().Recruited.Add(this, OnHeard);
        role.Changes(ObjPropDefine.PropMasterAprtc).Add(this, OnBond);
        role.Get<Mentoring>().masterApprenticeReccord.Changed.Add(this, OnApprentice);
        Need<InputField>("recruitContent").Text = "";
    }

    /// <summary>One master is enough: whoever has found his needn't ask the others.</summary>
    private void OnBond(CGameObject role)
    {
        if (IsOpened && _operationT == FindMaster && role.MasterAprtc == 1)
            Hide();
    }

    /// <summary>Whoever has a place for no other apprentice needn't ask any more, either.</summary>
    private void OnApprentice(RecordNews<string, MAMemberInfoItem> news)
    {
        if (IsOpened && _operationT == FindApprentice && !SubMAPanel.CanSendApprencieRequest(ObjectManager.mRole!))
            Hide();
    }

    private void OnList(MessageValues read)
    {
        if (!IsOpened)
            return;
        var people = read.List(() => new MAApplyMemberInfo
        {
            uid = read.Text(), name = read.WideText(), nation = read.Int(), sex = read.Int(), job = read.Int(), lv = read.Int(),
            content = read.WideText(), fight = read.Int(),
        });
        people.RemoveAll(static one => one.name == ObjectManager.mRole?.Name);
        _listMaMemberInfos = people;
        BindText("NoMasterOrApprentice", _operationT == FindMaster ? "NoMaster" : "NoApprentice");
        Need("NoMasterOrApprentice").Active = people.Count == 0;
        ShowPeople();
    }

    private void ShowPeople()
    {
        MAApplyMemberInfo[] people = [.. _order.Sort(_listMaMemberInfos)];
        ShowRows<SubMAApplyItem>(List, people.Length, (row, index) => row.Show(people[index], _operationT, Ask));
    }

    /// <summary>Whom the player has asked, he needn't see any more.</summary>
    private void Ask(MAApplyMemberInfo one)
    {
        Mentoring.OnLogicQueryAddMA((int)_operationT, one.uid);
        _listMaMemberInfos.Remove(one);
        ShowPeople();
    }

    private void PutUp()
    {
        string words = Need<InputField>("recruitContent").Text.Trim();
        FilterManager.FilterWords(ref words);
        if (_operationT == FindApprentice && !(ObjectManager.mRole is { } role && SubMAPanel.CanSendApprencieRequest(role)))
        {
            TellFailure("NoApprenticeSlot");
            return;
        }
        if (words.Length == 0)
        {
            TellFailure("RecruitInfoIsEmpty");
            return;
        }
        Mentoring.OnLogicMAComfirmRecurit((int)_operationT, words);
    }

    private void OnHeard(SubMAPanel.OperationT wanted)
    {
        if (!IsOpened)
            return;
        SystemText.ShowMsgTips(
            UtilTools.FormatWith(TextManager.GetUIString("PublishRecruitInfoSuccess"),
                TextManager.GetUIString(wanted == FindMaster ? "FriendPanel_GetApprenticeTitle" : "FriendPanel_MasterTitle")),
            PromptType.Style.SUCCESS);
        Need<InputField>("recruitContent").Text = "";
    }
}

/// <summary>Somebody who looks for a master or for apprentices, with his own words.</summary>
[Layout("SubFindMaster/Window/MiddleList/Scroll View/FriendItem")]
public sealed class SubMAApplyItem : PersonRow
{
    public void Show(MAApplyMemberInfo one, SubMAPanel.OperationT operation, Action<MAApplyMemberInfo> ask)
    {
        Show(one.Card, "", new SystemBtnItem(
            TextManager.GetUIString(operation == FindMaster ? "MasterPanel_Learn" : "PetPanel_RecruitBtn"), () => ask(one)));
        Need<Text>("Content").Content = Text.Escape(one.content);
    }
}
