/*
 * Draws the asura battle from the data that AsuraBattle holds and turns clicks into walks, quest
 * submissions and purchases. OnSubOpen draws everything once and subscribes; afterwards ShowAll
 * redraws the sides, supplies and beast, while ShowFight, RefreshAsuraTask, OnUpdateSilver and
 * ShowOffers each follow their own source. The buffs for sale are a sub-window that holds the
 * joystick while open, so it must be closed through CloseBuffPanel. The last own score is kept
 * between updates in order to report losses.
 */
using Orrin.Client.App;
using Orrin.Client.Combat;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Rankings;
using Orrin.Client.Features.Shop;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Client.MainView.PlayerMainPanel;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// The main window in the asura battle: both nations at the top, the supplies, the beast and the role's own results at the left, and buffs
/// for sale.
/// </summary>
public sealed class AsuraBattlePanel() : BattleBase<AsuraBattle>(MainMode.AsuraBattle, EnumLeftFunc.AsuraBattle)
{
    private NodeCopies? _offers;
    /// <summary>
    /// The score last shown. ShowFight compares the next one with it to find how much was lost.
    /// </summary>
    private int _curAsuraScore;

    protected override string HelpKey => "AsuraBattle_Help";

    protected override string LeaveQuestion => "AusraQuitTips";

    /// <summary>Whether the role belongs to nation 1, whose configuration keys begin with "JH" or end with 1.</summary>
    private static bool IsOfRivers => Role?.Nation == 1;

    protected internal override void OnInit()
    {
        _offers = new(Need("AsuraOffer"));
        BindButton(Need<Button>("AsuraBuff"), OpenBuffPanel);
        // The rank is read at the click, not when the button is bound, so the window opens with
        // the current one.
        BindButton(Need<Button>("AsuraRewards"), () => RankRewardPanel.Show(RankRewardType.Asura, Battle.Rank));
        BindButton(Need<Button>("AsuraLow"), () => GoForSupplies("L"));
        BindButton(Need<Button>("AsuraHigh"), () => GoForSupplies("H"));
        BindButton(Need<Button>("AsuraBeast"), () => Go(IsOfRivers ? "AsuraBossPos1" : "AsuraBossPos2"));
        BindButton(Need<Button>("AsuraQuest"), SubmitTask);
        BindButton(Need<Button>("AddSilver"),
            static () => UIManager.CreatePanel<ExchangePanel>(static window => window.Exchange(CapitalType.CAPITAL_TRADE_SILVER, 0, null)));
        foreach (string close in (string[])["AsuraBuffs/CloseBuffs2", "AsuraBuffs/Frame/CloseBuffs"])
            BindButton(Need<Button>(close), CloseBuffPanel, ButtonAniType.none);
    }

    protected override bool TakeFirstVisit()
    {
        bool isFirst = Config.GetAsuraBattle();
        Config.SaveAsuraBattle(true);
        return isFirst;
    }

    protected override void OnSubOpen(CRoleObject role)
    {
        // Cleared so that a score from an earlier battle can't be taken for the starting point of
        // this one.
        _curAsuraScore = 0;
        Show(Need("BattleSides"));
        ShowAll(Battle);
        // Passing false stores the present score without announcing a loss.
        ShowFight(Battle.asuraFightRecordData.GetCurItem(), hasChanged: false);
        Battle.ScoreChanged.Add(this, ShowAll);
        Battle.StateChanged.Add(this, _ => ShowAll(Battle));
        Battle.asuraFightRecordData.OnRecordValueChange.Add(this, change => ShowFight(change.Item, change.HasChanged));
        // This property decides bCanCollect, and with it whether the supply buttons offer
        // collecting or handing in.
        Observe(role, ObjPropDefine.AsuraCollectScore, () => ShowAll(Battle));
        role.Get<QuestLog>().taskRecordData.Changed.Add(this, _ => RefreshAsuraTask());
        // The direct calls here and for the silver below fill the labels without waiting for a
        // change.
        RefreshAsuraTask();
        role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_TRADE_SILVER).Add(this, OnUpdateSilver);
        OnUpdateSilver(role.Get<Purse>().moneyData.GetMoneyValueByType(CapitalType.CAPITAL_TRADE_SILVER));
        var buffs = Instance.Get<BufferDataView>()!;
        buffs.mBuffAdd.Add(this, _ => ShowOffers());
        // The ended buff is named because the buff data may still contain it at this moment, and
        // its offer has to become available again.
        buffs.mBuffRemove.Add(this, ended => ShowOffers(ended.bufferID));
    }

    /// <summary>
    /// Goes through CloseBuffPanel rather than just hiding the node, so that the joystick is freed
    /// when the battle window closes with the buffs open.
    /// </summary>
    protected override void OnSubClose() => CloseBuffPanel();

    /// <summary>
    /// Returns true when the request was used up by closing the buffs; false means there was
    /// nothing open here to close.
    /// </summary>
    protected internal override bool TryClose()
    {
        if (!Need("AsuraBuffs").Active)
            return false;
        CloseBuffPanel();
        return true;
    }

    /// <summary>
    /// The argument is the name of a configuration entry that holds the position as text, not the
    /// position itself.
    /// </summary>
    private static void Go(string constant) =>
        Walks.PathFinding(UtilTools.ParseVector3(GameConfigManager.GetStrVal(constant)), fights: false, SupplyDistance);

    /// <summary>Walks to the supplies. A role that already carries some walks to where it hands them in.</summary>
    private void GoForSupplies(string kind) =>
        Go(Battle.bCanCollect ? $"{(IsOfRivers ? "JH" : "CT")}material{kind}" : IsOfRivers ? "AsuraTaskPos1" : "AsuraTaskPos2");

    private void ShowAll(AsuraBattle battle)
    {
        foreach (var side in battle.dicAsuraBattle.Values)
        {
            // The kills come from the ranking data, which starts at zero and is replaced only when
            // a ranking message arrives. Until then the count stays blank instead of showing 0.
            int kills = side.nation == 1 ? battle.AsuraRankInfo.nation1Kill : battle.AsuraRankInfo.nation2Kill;
            ShowSide(side.nation, Camps.GetCampName(side.nation), side.totalScore, kills > 0 ? $"{kills}" : "", "sword");
        }
        Need<Text>("AsuraRank").Content = battle.Rank > 0
            ? UtilTools.FormatWith(TextManager.GetUIString("PlunderBattle_Rank"), battle.Rank)
            : "";
        // Before the server has sent this nation's state, an empty stock in the first state stands
        // in, so the supplies can still be drawn.
        ShowSupplies(battle.GetAsuraInfo(Role?.Nation ?? 0) ?? new(0, 0, AsuraCollectState.NATION_COLLECT_START, 0, 0, 0));
        ShowBeast(battle);
        Need("AsuraBuff/New").Active = battle.OffersBuffs;
    }

    private void ShowSupplies(AsuraBattleInfo own)
    {
        // This and the lookups below use the numeric order of the states, so inserting or
        // reordering states changes what is shown.
        bool isFull = own.state >= AsuraCollectState.NATION_COLLECT_FIGHT;
        // Progress counts up to 100 and the slider to 1, so 45 becomes 0.45.
        Need<Slider>("AsuraStock/Life").Value = own.collectProgress / 100f;
        // The state's own name is the text key, so renaming an enum member also needs a renamed
        // text.
        string state = TextManager.GetUIString($"{own.state}")!;
        Need<Text>("AsuraStock/State").Content = own.state == AsuraCollectState.NATION_COLLECT_START ? state
            : state + TextManager.GetUIString($"Buff_ShuraPVP_00{(int)own.state}");
        int[] steps = [.. GameConfigManager.GetStrVal("AsuraStep").Split(',').Select(UtilTools.IntParse)];
        // The entry after the current state's is the next threshold. With steps 0,30,60,100, state
        // number 1 and progress 45, the label names 60 - 45 = 15 as missing. The length check
        // leaves it blank when the list has no further entry.
        Need<Text>("AsuraStock/Next").Content = isFull || steps.Length <= (int)own.state + 1 ? ""
            : UtilTools.FormatWith(TextManager.GetUIString("AsuraStepTip"), steps[(int)own.state + 1] - own.collectProgress,
                TextManager.GetUIString($"{own.state + 1}"));
        string label = TextManager.GetUIString(Battle.bCanCollect ? "AsuraGoCollect" : "AsuraGoTask")!;
        // The number picks the score entry, and one more picks the name: AsuraLow uses
        // PrefixFlagSprite2, AsuraHigh uses PrefixFlagSprite3.
        foreach (var (button, number) in ((string, int)[])[("AsuraLow", 1), ("AsuraHigh", 2)])
        {
            Need<Text>($"{button}/State").Content = UtilTools.FormatWith(label, TextManager.GetNameString($"PrefixFlagSprite{number + 1}"));
            // L and H here depend on the stock, not on the button: AsuraLow shows AsuraScoreH1
            // until the stock is full and AsuraScoreL1 after that.
            Need<Text>($"{button}/Value").Content = Battle.bCanCollect
                ? $"+{GameConfigManager.GetStrVal($"AsuraScore{(isFull ? 'L' : 'H')}{number}")}"
                : "";
        }
    }

    /// <summary>The beast only comes in the first half of the battle.</summary>
    private void ShowBeast(AsuraBattle battle)
    {
        // False both when no data has come yet and when health is 0; the state text below tells
        // these cases apart.
        bool isAlive = battle.Beast is { Health: > 0 };
        Need<Button>("AsuraBeast").Usable = isAlive;
        Need("AsuraBeast/Life").Active = isAlive;
        Need<Slider>("AsuraBeast/Life").Value = (battle.Beast?.Health ?? 0) / 100f;
        // Without data, 1200 seconds left means the beast is still to come, and 600 means it is
        // gone. Data with health 0 means gone, however much time is left.
        Need<Text>("AsuraBeast/State").Content = TextManager.GetUIString(isAlive ? "AsuraBattle_BeastHere"
            : battle.Beast == null && battle.SecondsLeft >= AsuraBattle.BeastSeconds ? "PracticeBossNotRefresh" : "AsuraBattle_BeastGone")!;
        Need<Text>("AsuraBeast/Wounds").Content = battle.Beast is { } damage && isAlive
            ? $"{LabelTool.BattleRed(UtilTools.ConvertNumber(damage.Nation1))} : {LabelTool.BattleBlue(UtilTools.ConvertNumber(damage.Nation2))}"
            : "";
    }

    private void ShowFight(AsuraFightRecordItem item, bool hasChanged)
    {
        // With no records there is no result to show, so the label and the stored score stay as
        // they are.
        if (Battle.asuraFightRecordData.GetAllData().Count == 0)
            return;
        // Must come before the assignment below, which overwrites the old score. A fall from 50 to
        // 35 reports 15; a rise reports nothing.
        if (hasChanged && item.score < _curAsuraScore)
            SystemText.ShowNoneSystemText(
                UtilTools.FormatWith(TextManager.GetUIString("AsuraScoreDec"), _curAsuraScore - item.score), isSystem: true);
        _curAsuraScore = item.score;
        Need<Text>("AsuraScore").Content = UtilTools.FormatWith(TextManager.GetUIString("AsuraBattle_Own"), item.score,
            $"{item.kill}/{item.dead}/{item.assist}");
    }

    /// <summary>The weekly quest for the nation, if the role has it.</summary>
    private void RefreshAsuraTask()
    {
        var quests = Role?.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_WEEK_CAMP);
        // The pattern needs at least one quest, so a missing role, a null list and an empty list
        // all hide the button.
        Need("AsuraQuest").Active = quests is [_, ..];
        if (quests is [var quest, ..])
            Need<Text>("AsuraQuest/Text").Content = UtilTools.FormatWith(TextManager.GetUIString("AsuraBattle_Quest"),
                quest.curProgress, quest.totalProgress);
    }

    private static void SubmitTask()
    {
        if (Role?.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_WEEK_CAMP) is not [var quest, ..])
            return;
        // Both values are text and are parsed first. With 7 of 10 done the player is told that 3
        // are missing; at 0 or below the quest is submitted.
        int need = UtilTools.IntParse(quest.totalProgress) - UtilTools.IntParse(quest.curProgress);
        if (need < 1)
            QuestLog.OnLogicSubmitTask(quest.taskNo);
        else
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("Need_to_Kill"), need), isSystem: true);
    }

    private void OnUpdateSilver(long value) => Need<Text>("Silver").Content = $"{value:N0}";

    private void OpenBuffPanel()
    {
        // Both are cleared together: ShowAll copies OffersBuffs to the marker, so clearing just
        // the marker would bring it back at the next redraw.
        Battle.OffersBuffs = Need("AsuraBuff/New").Active = false;
        // Filled before it becomes visible, so the player doesn't see the offers from the last
        // time it was open.
        ShowOffers();
        Need("AsuraBuffs").Active = true;
        // CloseBuffPanel releases this hold, with the same owner.
        UIManager.HoldJoystick(this);
    }

    /// <summary>
    /// Also runs from OnSubClose when the buffs were never opened, so everything in it has to work
    /// without a preceding OpenBuffPanel.
    /// </summary>
    private void CloseBuffPanel()
    {
        Need("AsuraBuffs").Active = false;
        UIManager.FreeJoystick(this);
    }

    /// <summary>The configuration has the id, the currency and the price of each buff.</summary>
    /// <param name="endedBuff">A buff that is just being removed.</param>
    private void ShowOffers(string endedBuff = "")
    {
        // Offers are separated by commas and their fields by colons, as in "someBuff:1:500". An
        // entry without exactly three fields is left out.
        string[][] offers = [.. GameConfigManager.GetStrVal("AsuraBuffs").Split(',')
            .Select(static offer => offer.Split(':'))
            .Where(static offer => offer.Length == 3)];
        _offers!.Show(offers, (row, offer) =>
        {
            string buff = offer[0];
            int kind = UtilTools.IntParse(offer[1]), cost = UtilTools.IntParse(offer[2]);
            // A currency outside these three has no name here, and its price appears as a bare
            // number.
            string currency = kind switch { 0 => "CapitalCopper", 1 => "CapitalSilver", 7 => "CapitalTradeSilver", _ => "" };
            // An active buff shows its mark in place of the buy button, so it can't be bought
            // again from this row while it lasts.
            bool isActive = buff != endedBuff && Instance.Get<BufferDataView>()!.IsContainerDebuff(buff);
            row.Find("Name")!.GetComponent<Text>()!.Content = TextManager.GetUIString(buff)!;
            row.Find("Desc")!.GetComponent<Text>()!.Content = TextManager.GetUIString($"{buff}_des")!;
            row.Find("Has")!.Active = isActive;
            row.Find("Buy")!.Active = !isActive;
            row.Find("Buy/Text")!.GetComponent<Text>()!.Content = currency.Length == 0 ? $"{cost:N0}"
                : $"{cost:N0} {TextManager.GetNameString(currency)}";
            BindButton(row.Find("Buy")!.GetComponent<Button>(), () => Buy((CapitalType)kind, cost, buff), coolTime: 1);
        });
    }

    /// <summary>After an exchange that covers the price, the purchase follows by itself.</summary>
    private static void Buy(CapitalType kind, int cost, string buff)
    {
        // A true result buys at once. Otherwise the purchase is left to the callback handed over
        // here. Without a role the result is null, which isn't true, so nothing is sent.
        if (Role?.Get<Purse>()
            .HaveEnoughMoney(kind, cost, jumpTo: true, () => AsuraBattle.OnLogicAsuraBuyBuff(buff), showTip: true) == true)
            AsuraBattle.OnLogicAsuraBuyBuff(buff);
    }
}
