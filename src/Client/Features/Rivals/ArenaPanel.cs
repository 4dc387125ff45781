/*
 * Shows the player's arena rank, remaining fights, cooldown and up to three opponents, and starts
 * a challenge. OnRole subscribes to Arena and to the skill cooldowns, then sends two requests
 * whose answers fill the window through RefreshBaseInfo and RefreshChallengeObjInfo. Both end in
 * ShowCandidates, because the opponents' buttons also depend on the player's own rank. Challenge
 * leads to a purchase, to clearing the cooldown or to the fight itself, and both payments go
 * through Pay.
 */
using Orrin.Client.Combat;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Rankings;
using Orrin.Client.Features.Shop;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Orrin.Client.Units;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Rivals;

/// <summary>The arena: the player's rank and three opponents. The player can buy further fights.</summary>
public sealed class ArenaPanel : PanelLogic
{
    /// <summary>
    /// The layout needs a node for each number, Candidate1 to Candidate3, and the model scene is
    /// likewise made for three.
    /// </summary>
    private const int CandidateCount = 3;
    private const float RefreshCooldownSeconds = 3;
    private const string Soul = "CapitalBattleSoul";

    /// <summary>
    /// At most three opponents, sorted by rank. Slot 1 shows entry 0, and the models are created in
    /// the same order, so each model matches its slot.
    /// </summary>
    private List<ArenaChallengeObjInfo> _challengeObjInfoList = [];
    private ModelUIFactory.UIModelsInfo? _modelLoader;

    private static Arena? State => ObjectManager.mRole?.Get<Arena>();

    private static ArenaTpl? Config => TemplateManager.GetTemplateData<ArenaData>()?.Find(1);

    /// <summary>
    /// Without a role this is 0, the same as no cooldown.
    /// </summary>
    private static float CooldownLeft => ObjectManager.mRole?.Get<Skills>().skillCDData.GetSkillCd(Arena.FightCooldownId) ?? 0;

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("HelpBtn", static () => UIManager.CreatePanel<SystemTips>(true,
            TextManager.GetUIString("ArenaPanel_Desc001"), TextManager.GetUIString("ArenaPanel_Desc002")));
        BindButton("ReportBtn", static () => UIManager.CreatePanel<ArenaFightResultPanel>());
        BindButton("RankBtn", () =>
        {
            HideSelf();
            UIManager.CreatePanel<RankPanel>(static ranks => ranks.ShowList("arena_rank_list"));
        });
        BindButton("ShopBtn", () =>
        {
            HideSelf();
            ShopPanel.Show(ShopTab.AthleticsShop);
        });
        // The rank is read at the click. It is 0 both for a player without a rank and before the
        // server has sent the information.
        BindButton("RewardBtn", static () => RankRewardPanel.Show(RankRewardType.Arena, State?.arenaInfo?.ranking ?? 0));
        BindButton(Need<Button>("RefreshBtn"), Arena.GetChallengeObjInfos, coolTime: RefreshCooldownSeconds);
        BindButton("BuyBtn", BuyChance);
        BindButton("ClearBtn", NeedClearCD);
        BindButton("Coin", static () =>
            UIManager.CreatePanel<ItemTipPanel>(static tip => tip.RefreshTipPanel(UtilsProp.GetItemInfo(Soul, 0)!, withTip: true)));
        BindTextFormat(Need<Text>("ResetText"), "ArenaPanel_RewardReset", Config?.RankRewardTime);
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.ArenaRedPointTipper)?.SetMinePanelAction(
            isShown => Need("ReportBtn/Dot").Active = isShown);
    }

    protected override void OnRole(CRoleObject role)
    {
        // Hides the slots until opponents arrive, so that no empty or old ones can be seen.
        for (int i = 1; i <= CandidateCount; i++)
            Need($"Candidate{i}").Active = false;
        var arena = role.Get<Arena>();
        // The listeners are added before the requests go out. The cooldown is shown directly at
        // the end, since its listener reports only later changes.
        arena.getArenaInfoCallback.Add(this, RefreshBaseInfo);
        arena.getChallengeObjInfoCallback.Add(this, RefreshChallengeObjInfo);
        role.Get<Skills>().skillCDData.Changed.Add(this, OnCooldownChanged);
        Arena.GetArenaInfo();
        Arena.GetChallengeObjInfos();
        ShowCooldown();
    }

    protected override void OnClose(bool forceClose)
    {
        // The action set in OnInit refers to a node of this window, so it is removed when the
        // window closes.
        RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.ArenaRedPointTipper)?.SetMinePanelAction(null);
        ModelUIFactory.DestroyAndClear(ref _modelLoader);
    }

    private void RefreshBaseInfo(ArenaInfo info)
    {
        BindText("OwnPower", $"{info.fightPower:N0}");
        BindText("OwnRank", info.ranking > 0 ? $"{info.ranking}" : TextManager.GetUIString("ArenaPanel_NoRank"));
        BindTextFormat(Need<Text>("FreeText"), "ArenaPanel_FreeChanceNum", info.challengeNumTotel - info.challengeNumUsed);
        // The two answers may come in either order, and the player's own rank decides whether a
        // challenge button is shown.
        ShowCandidates();
    }

    private void RefreshChallengeObjInfo(List<ArenaChallengeObjInfo> candidates)
    {
        // Takes the first three as sent and only then sorts them. Ranks 40, 12, 25 and 3 become
        // 12, 25 and 40; the 3 is dropped.
        _challengeObjInfoList = [.. candidates.Take(CandidateCount).OrderBy(static candidate => candidate.ranking)];
        ShowCandidates();
        // The previous models are handed over as lastInfo, and the callback keeps the new ones so
        // that OnClose can destroy them. An empty list creates nothing.
        if (_challengeObjInfoList.Count > 0)
            ModelUIFactory.CreateUIModels("RenderTextureModelWithThree", Need<RawImage>("Models"),
                [.. _challengeObjInfoList.Select(static candidate => candidate.modelInfo)],
                lastInfo: _modelLoader, callback: info => _modelLoader = info);
    }

    private void ShowCandidates()
    {
        for (int i = 1; i <= CandidateCount; i++)
        {
            var slot = Need($"Candidate{i}");
            slot.Active = i <= _challengeObjInfoList.Count;
            if (!slot.Active)
                continue;
            var candidate = _challengeObjInfoList[i - 1];
            slot.Find("Name")!.GetComponent<Text>()!.Content = Text.Escape(candidate.name);
            slot.Find("Power")!.GetComponent<Text>()!.Content =
                $"{TextManager.GetUIString("ArenaPanel_OtherFightPower")}{candidate.fightPower:N0}";
            slot.Find("Rank")!.GetComponent<Text>()!.Content = $"{candidate.ranking}";
            var button = slot.Find("ChallengeBtn")!.GetComponent<Button>()!;
            // Hides the button on an entry with the player's own rank. Rank 0 means none and may
            // be shared, so an opponent at 0 can be challenged even by a player at 0. Until the
            // player's rank is known, the button is shown.
            button.Node.Active = candidate.ranking != State?.arenaInfo?.ranking || candidate.ranking <= 0;
            // The candidate is declared inside the loop, so each button keeps its own opponent's
            // name.
            BindButton(button, () => Challenge(candidate.name));
        }
    }

    private void Challenge(string name)
    {
        // A lack of fights comes before the cooldown, because clearing the cooldown wouldn't help
        // without a fight left. Before the information has arrived this test is passed over, but
        // ChallengeSomeone then counts 0 fights left and refuses with a message.
        if (State?.arenaInfo is { } info && info.challengeNumUsed >= info.challengeNumTotel)
            BuyChance();
        else if (CooldownLeft > 0)
            NeedClearCD();
        else
            State?.ChallengeSomeone(name);
    }

    private void OnCooldownChanged(Records.RecordChange<int, SkillCDRecordItem> news)
    {
        // The record reports the cooldowns of other skills too.
        if (news.Key == Arena.FightCooldownId)
            ShowCooldown();
    }

    private void ShowCooldown()
    {
        // Runs for a cleared cooldown as well, which hides the part at once. Otherwise the
        // countdown hides it when it ends.
        Need("RestPart").Active = CooldownLeft > 0;
        if (CooldownLeft > 0)
            CountDown.Start(Need<Text>("RestText"), CooldownLeft,
                static left => UtilTools.FormatWith(TextManager.GetUIString("ArenaPanel_ChanceCD"), UtilTools.TimeFormatWithoutHour(left)),
                () => Need("RestPart").Active = false);
    }

    private void BuyChance()
    {
        if (Config is not { } config || State?.arenaInfo is not { } info || ObjectManager.mRole is not { } role)
            return;
        // Fights above the free ones count as bought: a total of 12 with 10 free gives 2. The
        // lower bound of 0 keeps the number usable as an index below if the total is smaller than
        // the free count.
        int bought = Math.Max(0, info.challengeNumTotel - config.FreeChance), vip = role.IntOf(ObjPropDefine.PropVipLevel, 0);
        // The general limit plus the extra purchases of the VIP level, for the text of the prompt.
        int maxPurchases = config.BuyChanceLimit
            + (TemplateManager.GetTemplateData<VipRightData>()?.GetVipMaxTimes("buy_challenge_times", vip) ?? 0);
        // The price rises with the purchases made: after 2, the third entry applies. Beyond the
        // end of the array the last price stays in force, so the array needs at least one entry.
        int price = UtilTools.IntParse(config.chanceFeeArray[Math.Min(bought, config.chanceFeeArray.Length - 1)]);
        SystemPrompt.ShowMsgBox(TextManager.GetSysString("UI30108"),
            UtilTools.FormatWith(TextManager.GetSysString("ui_form_arena_buy_1"), price, bought, UtilTools.GetVipName(vip), maxPurchases),
            PromptType.Style.CANCEL_OK, _ => Pay(price, Arena.BuyChance), owner: this);
    }

    private static void NeedClearCD() => SystemPrompt.ShowMsgBox(
        TextManager.GetSysString("UI30108"), UtilTools.FormatWith(TextManager.GetSysString("ui_form_arena_buy_2"), Config?.ClearCDFee),
        PromptType.Style.CANCEL_OK,
        static _ => Pay(Config?.ClearCDFee ?? 0, Arena.ClearArenaCD));

    /// <summary>The server deducts the price. A player without enough money is led to where there is more.</summary>
    private static void Pay(int price, Action sendRequest)
    {
        // The request is sent here if the money is there; in case of a shortage the purse has it
        // as a callback. Without a role the result is null, which isn't true, and nothing is sent.
        if (ObjectManager.mRole?.Get<Purse>()
            .HaveEnoughMoney(CapitalType.CAPITAL_TRADE_SILVER, price, jumpTo: true, sendRequest, showTip: true) == true)
            sendRequest();
    }
}
