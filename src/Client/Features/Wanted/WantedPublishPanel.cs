using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Wanted;

/// <summary>Sets a bounty on an enemy.</summary>
public sealed class WantedPublishPanel : PanelLogic
{
    private string _targetUid = "", _enemyName = "";
    private int _targetReward;
    private FriendRecordItem[] _enemyRecordItems = [];

    private static long Gold => ObjectManager.mRole?.Get<Purse>().moneyData.MGold ?? 0;

    /// <summary>Fills in who was chosen.</summary>
    public void SeleceCallbeck(FriendRecordItem? enemy)
    {
        if (enemy == null)
            return;
        (_targetUid, _enemyName) = (enemy.id, enemy.name);
        Need<Text>("Target").Content = Text.Escape(enemy.name);
        ShowRows<TargetRow>(Need<RecyclingList>("ScrollView"), _enemyRecordItems.Length,
            (row, index) => row.Show(_enemyRecordItems[index], _enemyRecordItems[index].id == _targetUid, SeleceCallbeck));
    }

    protected override void OnInit()
    {
        PoolRows<TargetRow>(Need("Row"));
        BindButton("CloseBtn", HideSelf);
        BindButton(Need<Button>("Confirm"), Confirm, coolTime: 0.8f);
        Need<InputField>("Input").Ended.Add(this, Check);
    }

    /// <param name="showParams">The name of an enemy, or nothing.</param>
    protected override void OnOpen(params object?[] showParams)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        (_targetUid, _enemyName) = ("", "");
        Need<Text>("Target").Content = TextManager.GetUIString("WantedPublishPanel_WithoutTarget");
        _enemyRecordItems = [.. role.Get<Friendships>().enemyRecord.GetAllData().Values];
        Need("Text_Null").Active = _enemyRecordItems.Length == 0;
        string named = showParams.FirstOrDefault() as string ?? "";
        int place = Math.Max(0, Array.FindIndex(_enemyRecordItems, enemy => enemy.name == named));
        SeleceCallbeck(_enemyRecordItems.ElementAtOrDefault(place));
        if (place > 0)
            Need<RecyclingList>("ScrollView").JumpTo(place);
        Check($"{Bounties.Term("MinReward")}");
        role.Get<Purse>().moneyData.Changed.Add(this, _ => ShowTerms());
        ShowTerms();
    }

    protected override Button FindEnterButton() => Need<Button>("Confirm");

    protected override void OnRefresh(params object?[] showParams) => OnOpen(showParams);

    private void ShowTerms() => BindTextFormat(
        Need<Text>("Text_Des"), "WantedPublishPanel_Content", Bounties.Term("MinReward"), Bounties.Term("MaxReward"), $"{Gold:N0}");

    /// <summary>Brings the sum back to what is allowed, and to what he has.</summary>
    private void Check(string text)
    {
        int least = Bounties.Term("MinReward"), most = Bounties.Term("MaxReward"), sum = UtilTools.IntParse(text);
        if (sum < least)
            TellFailure("WantedPublishPanel_LessThanLimiteNum");
        else if (sum > most)
            TellFailure("WantedPublishPanel_OutLimiteNum");
        sum = Math.Clamp(sum, least, Math.Max(least, most));
        if (Gold < sum)
        {
            TellFailure("WantedPublishPanel_YuanbaoNontEnough");
            sum = (int)Gold;
        }

        _targetReward = sum;
        Need<InputField>("Input").Text = $"{sum}";
    }

    private void Confirm()
    {
        // Who had too little when he chose the sum may have more by now.
        int reward = Math.Max(_targetReward, Bounties.Term("MinReward"));
        if (ObjectManager.mRole?.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_Gold, reward, showTip: true) != true)
            return;
        if (_targetUid.Length == 0)
        {
            TellFailure("WantedPublishPanel_WithoutTarget");
            return;
        }

        SystemPrompt.ShowMsgBox(
            strContent: UtilTools.FormatWith(TextManager.GetUIString("WantedPublishPanel_Checksure"), reward, Text.Escape(_enemyName)),
            style: PromptType.Style.CANCEL_OK,
            funOk: _ =>
            {
                Bounties.OnLogicWantedPublish(_targetUid, reward);
                HideSelf();
            }, owner: this);
    }
}

[Layout("WantedPublishPanel/Row")]
public sealed class TargetRow : SubPanelLogic
{
    public void Show(FriendRecordItem enemy, bool isChosen, Action<FriendRecordItem> choose)
    {
        Open();
        BindText("Text_Name", Text.Escape(enemy.name));
        BindText("Text_Fight", $"{enemy.power:N0}");
        Need<UISprite>("Head").spriteName = UtilTools.GetSpriteName(Math.Clamp(enemy.job, 1, 3), enemy.sex);
        Need("Select").Active = isChosen;
        BindButton(Node.GetComponent<Button>(), () => choose(enemy), isClear: true);
    }
}
