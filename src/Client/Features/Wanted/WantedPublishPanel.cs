/*
 * Lets the player choose an enemy, enter an award in gold and publish a bounty. OnOpen resets the
 * choice, copies the enemy records, preselects one and fills in the smallest award; SeleceCallbeck
 * handles that first choice as well as each click on a row. LimitReward corrects an entry when the
 * input ends and keeps it in _targetReward, from which Confirm takes the amount. Confirm checks
 * the gold, then the target, then asks the player, and only the answer to that question sends the
 * request.
 */
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Wanted;

/// <summary>Sets a bounty on an enemy.</summary>
public sealed class WantedPublishPanel : PanelLogic
{
    private string _targetUid = "", _enemyName = "";
    private int _targetReward;
    /// <summary>
    /// Copied in OnOpen. The rows read it by index, so it must keep its order and length while they
    /// are on show, whatever happens to the records.
    /// </summary>
    private FriendRecordItem[] _enemyRecordItems = [];

    private static long Gold => ObjectManager.mRole?.Get<Purse>().moneyData.MGold ?? 0;

    /// <summary>Selects the target of the bounty.</summary>
    public void SeleceCallbeck(FriendRecordItem? enemy)
    {
        if (enemy == null)
            return;
        (_targetUid, _enemyName) = (enemy.id, enemy.name);
        Need<Text>("Target").Content = Text.Escape(enemy.name);
        // Shows the rows again and not just the clicked one, because the former choice has to lose
        // its mark.
        ShowRows<TargetRow>(Need<RecyclingList>("ScrollView"), _enemyRecordItems.Length,
            (row, index) => row.Show(_enemyRecordItems[index], _enemyRecordItems[index].id == _targetUid, SeleceCallbeck));
    }

    protected override void OnInit()
    {
        CreateRowPool<TargetRow>(Need("Row"));
        BindButton("CloseBtn", HideSelf);
        BindButton(Need<Button>("Confirm"), Confirm, coolTime: 0.8f);
        Need<InputField>("Input").Ended.Add(this, LimitReward);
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
        // FindIndex gives -1 for an unknown name, and Max turns that into 0, the first enemy.
        // Without any enemies ElementAtOrDefault gives null, which SeleceCallbeck ignores, so the
        // text for a missing target stays.
        int index = Math.Max(0, Array.FindIndex(_enemyRecordItems, enemy => enemy.name == named));
        SeleceCallbeck(_enemyRecordItems.ElementAtOrDefault(index));
        if (index > 0)
            Need<RecyclingList>("ScrollView").JumpTo(index);
        // Takes the same path as typed input, so the field and _targetReward agree from the start.
        LimitReward($"{Bounties.GetConfig("MinReward")}");
        role.Get<Purse>().moneyData.Changed.Add(this, _ => ShowLimits());
        ShowLimits();
    }

    protected override Button FindEnterButton() => Need<Button>("Confirm");

    protected override void OnRefresh(params object?[] showParams) => OnOpen(showParams);

    private void ShowLimits() => BindTextFormat(
        Need<Text>("Text_Des"), "WantedPublishPanel_Content", Bounties.GetConfig("MinReward"), Bounties.GetConfig("MaxReward"),
        $"{Gold:N0}");

    /// <summary>Limits the award to the allowed range, and to the player's gold.</summary>
    private void LimitReward(string text)
    {
        int minReward = Bounties.GetConfig("MinReward"), maxReward = Bounties.GetConfig("MaxReward"), reward = UtilTools.IntParse(text);
        if (reward < minReward)
            ShowFailureText("WantedPublishPanel_LessThanLimiteNum");
        else if (reward > maxReward)
            ShowFailureText("WantedPublishPanel_OutLimiteNum");
        // If the limits were 20 and 1000, an entry of 5 would become 20 and 5000 would become
        // 1000, each after its failure text. The inner Max is there because Clamp throws when the
        // upper limit is below the lower one.
        reward = Math.Clamp(reward, minReward, Math.Max(minReward, maxReward));
        if (Gold < reward)
        {
            ShowFailureText("WantedPublishPanel_YuanbaoNontEnough");
            // The gold has the last word, so the result can lie below the minimum: with 12 gold
            // and a minimum of 20 the field shows 12. The cast can't overflow, as Gold is smaller
            // than an int here.
            reward = (int)Gold;
        }

        _targetReward = reward;
        Need<InputField>("Input").Text = $"{reward}";
    }

    private void Confirm()
    {
        // A player who had too little gold when entering the award may have more by now.
        int reward = Math.Max(_targetReward, Bounties.GetConfig("MinReward"));
        if (ObjectManager.mRole?.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_Gold, reward, showTip: true) != true)
            return;
        if (_targetUid.Length == 0)
        {
            ShowFailureText("WantedPublishPanel_WithoutTarget");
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
        Need<Text>("Text_Name").Content = Text.Escape(enemy.name);
        BindText("Text_Fight", $"{enemy.power:N0}");
        Need<UISprite>("Head").spriteName = UtilTools.GetSpriteName(Math.Clamp(enemy.job, 1, 3), enemy.sex);
        Need("Select").Active = isChosen;
        BindButton(Node.GetComponent<Button>(), () => choose(enemy), isClear: true);
    }
}
