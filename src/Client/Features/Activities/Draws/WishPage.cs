/*
 * Leads a wish from the button to the prize window. On opening, the page asks for the wish info,
 * then for the prize pool if it is missing, and _canWish stays false until EndWait. TryWish checks
 * the bag, Wish checks the money, and Send locks the page and sends the request; WishCallback then
 * turns the pointer to a single prize or opens the window at once. The award text waits in
 * _tempAward until ShowPrizes takes it, so that OnHide can report it if the page closes during the
 * turn.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Shop;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Tweens;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using WishAwardItemInfo = Orrin.Client.Features.Activities.Wishes.WishAwardItemInfo;

namespace Orrin.Client.Features.Activities;

/// <summary>The wishing wheel. The pointer turns to a single prize. Several prizes are shown at once.</summary>
[Page(typeof(LimitActivityPanel), Data.Protocol.MessageDefine.DynamicActType.DYNAMIC_ACT_TYPE_WISH, "Event_Wish", Order = 1,
    RedDot = Reddot.RedPointTiperManager.RedPointTippperKind.WishRedPointTipper)]
public sealed class WishPage : Page
{
    private const int PrizeCount = 12;
    private const int TenWishes = 10;
    private const int TimeoutSeconds = 10;
    private const double SpinSeconds = 3;
    private const float FullTurnsAngle = 3 * 360;
    private const float MarginAngle = 5;

    /// <summary>
    /// The effect copies made for the best prizes belong to this page, which must destroy them
    /// before it draws the pool again or hides.
    /// </summary>
    private readonly List<Node> _bestAwardEffectList = [];
    private ModelUIFactory.UIModelInfo? _uiModel;
    /// <summary>
    /// False while an answer is awaited or the pointer turns to a prize; EndWait and ShowPrizes set
    /// it.
    /// </summary>
    private bool _canWish;

    /// <summary>The prizes that are still to be shown.</summary>
    private string _tempAward = "";

    private static Wishes? State => ObjectManager.mRole?.Get<Wishes>();

    protected internal override bool IsAvailable(CRoleObject role) =>
        role.Get<Welfare>().Find(Number) != null && role.VipLevel >= GameConfigManager.GetIntVal("WishVipLevel");

    /// <summary>
    /// The pointer's angle from the top: at random within the prize's sector, but away from its borders. For position 0, which is no prize,
    /// the pointer stops just before the top.
    /// </summary>
    public static float AngleOf(int position, int count, float chance)
    {
        // With 12 prizes a sector is 30 degrees wide. Position 3 at a chance of 0.5 gives 60 + 5 +
        // 0.5 * 20 = 75, the middle of 60 to 90, and chances from 0 to 1 stay between 65 and 85.
        // Position 0 gives 0 to -5.
        float interval = 360f / count;
        return position == 0
            ? -MarginAngle * chance
            : ((position - 1) * interval) + MarginAngle + (chance * (interval - (2 * MarginAngle)));
    }

    protected override void OnInit()
    {
        // The first number is the bag slots needed, the second the type that is sent: 0 for one
        // wish, 1 for ten.
        BindButton("OneBtn", () => TryWish(1, 0));
        BindButton("TenBtn", () => TryWish(TenWishes, 1));
        BindButton("TempBagBtn", static () => UIManager.CreatePanel<TempPackagePanel>());
        BindButton("ExchangeBtn", static () => ShopPanel.Show(ShopTab.CreditShop));
        BindButton("HelpBtn", static () => UIManager.CreatePanel<HelpPromotePanel>(static help => help.ShowHelp("WishPanel_HelpText")));
    }

    protected override void OnRole(CRoleObject role)
    {
        _canWish = false;
        role.Get<FastUse>().SuppressOffers(this, isSuppressed: true);
        var wishes = role.Get<Wishes>();
        wishes.getWishInfoCallback.Add(this, RefreshWishInfoCallback);
        wishes.getWishAwardItemCallback.Add(this, RefreshWishAwardItemPool);
        wishes.wishCallback.Add(this, WishCallback);
        wishes.wishStateChangeCallback.Add(this, _ => EndWait());
        role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_WISH).Add(this, UpdateTotalScore);
        UpdateTotalScore(role.Get<Purse>().moneyData.MWish);
        Instance.Get<TempPackageDataView>()!.Changed.Add(this, _ => RefreshTempBag());
        RefreshTempBag();
        UIManager.OpenUILoadingPanel(timeDown: TimeoutSeconds, owner: this);
        Wishes.GetWishInfo();
        FeaturedModel.Show("RenderTextureModel_WishPanel", Need<RawImage>("ModelImg"),
            GameConfigManager.GetStrVal("WishShowModel") ?? "", _uiModel, info => _uiModel = info);
    }

    protected override void OnHide()
    {
        EndWait();
        Tween.Stop(Need("SelectedPointer"));
        Tween.Stop(this);
        ModelUIFactory.DestroyAndClear(ref _uiModel);
        for (int position = 1; position <= PrizeCount; position++)
            AwardCells.Recycle(Need($"Item{position:00}/MaskBg/Item"));
        _bestAwardEffectList.ForEach(static effect => effect.Destroy());
        _bestAwardEffectList.Clear();
        if (_tempAward.Length > 0)
            Gains.ShowPickedUp(AwardManager.ActivityToAward(_tempAward));
        _tempAward = "";
        if (ObjectManager.mRole is { } role)
            role.Get<FastUse>().SuppressOffers(this, isSuppressed: false);
    }

    protected override void OnClose() => OnHide();

    private void RefreshTempBag() => Need("TempBagBtn").Active = Instance.Get<TempPackageDataView>()!.mPackItems.Count > 0;

    private void UpdateTotalScore(long score) => Need<Text>("TotalScore/Num").Content = $"{score:N0}";

    private void EndWait()
    {
        UIManager.HideUILoadingPanel(owner: this);
        _canWish = true;
    }

    private void RefreshWishInfoCallback(Wishes wishes)
    {
        if (!IsOpened)
            return;
        UpdateBtnText(wishes.wishLastNum);
        // With a pool at hand the prizes are drawn at once; otherwise the pool's own callback
        // draws them and ends the wait.
        if (wishes.wishAwardItemPool is null)
            Wishes.GetWishAwardItemPool();
        else
            RefreshWishAwardItemPool(wishes);
    }

    private void UpdateBtnText(int free)
    {
        BindText("OneBtn/Text", free < 1 ? "WishPanel_OneBuy" : "WishPanel_Free");
        BindText("TenBtn/Text", "WishPanel_TenBuy");
        Need("OneBtn/redPoint").Active = free > 0;
        Need("OnceWish/Coin").Active = Need("OnceWish/Cost").Active = free < 1;
    }

    private void RefreshWishAwardItemPool(Wishes wishes)
    {
        if (!IsOpened || wishes.wishAwardItemPool is not { } awardPools)
            return;
        _bestAwardEffectList.ForEach(static effect => effect.Destroy());
        _bestAwardEffectList.Clear();
        // The page works with the nodes 01 to 12, so a prize with another index is left out.
        foreach (var prize in awardPools.Where(static prize => prize.index is >= 1 and <= PrizeCount))
            CreateWishAwardItem(prize);
        Need<Text>("OnceWish/Cost").Content = $"{wishes.wishPrize}";
        Need<Text>("TenWish/Cost").Content = $"{wishes.wishPrize * TenWishes}";
        // A pool that arrives while the pointer turns must not unlock the page; ShowPrizes does
        // that at the end of the turn.
        if (!Tween.IsRunningOn(Need("SelectedPointer")))
            EndWait();
    }

    private void CreateWishAwardItem(WishAwardItemInfo prize)
    {
        Node sector = Need($"Item{prize.index:00}");
        sector.Find("Num")!.GetComponent<Text>()!.Content = $"{prize.num}";
        AwardCells.Show(sector.FindChild("MaskBg/Item")!, AwardManager.ConvertToList($"{prize.itemId}:1"));
        if (prize.lv != Wishes.WishAwardLv.WAL_BEST)
            return;
        Node effect = Need("EUI_Unlock006").Copy(sector);
        effect.Active = true;
        _bestAwardEffectList.Add(effect);
    }

    private void TryWish(int neededSlots, int type)
    {
        if (!Instance.Get<TempPackageDataView>()!.isExistFreeItems(neededSlots))
            SystemPrompt.ShowMsgBox("TempKnapsackPanel_NoSpaceTitleText", TextManager.GetUIString("TempBag_NoEnoughSpace") ?? "");
        else if (_canWish)
            Wish(type);
        else
            SystemText.ShowMsgTips(TextManager.GetUIString("WishPanel_WaitForTime") ?? "", PromptType.Style.OK);
    }

    private void Wish(int type)
    {
        if (ObjectManager.mRole is not { } role || role.Get<Wishes>() is not { } wishes)
            return;
        // With a wishPrize of 20, ten wishes cost 200 and a single one 20, or 0 while wishLastNum
        // is above 0.
        int cost = type != 0 ? wishes.wishPrize * TenWishes : wishes.wishLastNum > 0 ? 0 : wishes.wishPrize;
        if (role.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_Gold, cost, jumpTo: true, Send, showTip: true))
            Send();

        void Send()
        {
            // Checked again here because the purse gets Send as a callback, and by then the page
            // may be closed or another wish under way.
            if (!IsOpened || !_canWish)
                return;
            UIManager.OpenUILoadingPanel(timeDown: TimeoutSeconds, owner: this);
            _canWish = false;
            // An older timer must go first, or it would end the wait for the new request too
            // early.
            Tween.Stop(this);
            Tween.Wait(TimeoutSeconds, this).OnEnd(EndWait);
            Wishes.Wish(type);
        }
    }

    private void WishCallback((string Award, int Points) wish)
    {
        if (!IsOpened || State is not { } wishes)
        {
            Gains.ShowPickedUp(AwardManager.ActivityToAward(wish.Award));
            return;
        }
        UIManager.HideUILoadingPanel(owner: this);
        // The answer is here, so the timeout must not unlock the page in the middle of the turn.
        Tween.Stop(this);
        UpdateBtnText(wishes.wishLastNum);
        _tempAward = wish.Award;
        var won = TemplateUtilTools.FormatKeyNumber(wish.Award, [','], [':']);
        // Several kinds of items, or none, leave no single place to point to, so the window opens
        // without a turn.
        if (won.Count != 1)
        {
            ShowPrizes(wish.Points, kind: 1);
            return;
        }

        var pool = wishes.wishAwardItemPool;
        // A prize that isn't in the pool gives position 0, for which the pointer stops near the
        // top and no light goes on.
        int position = pool?.Find(prize => won.ContainsKey(prize.itemId))?.index ?? 0;
        Node pointer = Need("SelectedPointer");
        // The turn counts from the present angle, which is added here so that it cancels out. With
        // the pointer at 285 and 75 wanted, the sum is 285 + 1080 + 75 = 1440, and 285 - 1440 =
        // -1155 is the same direction as -75.
        float angle = pointer.LocalEulerAngles.Z + FullTurnsAngle
            + AngleOf(position, Math.Max(1, pool?.Count ?? PrizeCount), Random.Shared.NextSingle());
        // The places count from 1, so 0 puts out the light of the previous prize.
        ShowLight(0);
        pointer.TweenTurn(new(0, 0, -angle), SpinSeconds).WithEase(Ease.CircOut).OnEnd(() =>
        {
            ShowPrizes(wish.Points, kind: 0);
            ShowLight(position);
        });
    }

    private void ShowLight(int litPosition)
    {
        for (int position = 1; position <= PrizeCount; position++)
            Need($"Selected{position:00}").Active = position == litPosition;
    }

    private void ShowPrizes(int points, int kind)
    {
        // The list must be made before the text is cleared. Clearing it keeps OnHide from
        // reporting prizes that the window already shows.
        var items = AwardManager.ConvertToList(_tempAward);
        (_tempAward, _canWish) = ("", true);
        var score = new PackDataViewBaseItem { itemInfo = UtilsProp.GetItemInfo(GameConfigManager.GetStrVal("WishItemID") ?? "", 0),
            stackNumber = points };
        LuckyRewardPanel.ShowWish([score, .. items], Wish, State?.wishPrize ?? 0, kind);
    }
}
