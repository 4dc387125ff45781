using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Shop;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Tweens;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using WishAwardItemInfo = Orrin.Client.Features.Activities.Wishes.WishAwardItemInfo;

namespace Orrin.Client.Features.Activities;

/// <summary>The wishing wheel. A single wish turns the pointer to its prize; ten come all at once.</summary>
[Page(typeof(LimitActivityPanel), Data.Protocol.MessageDefine.DynamicActType.DYNAMIC_ACT_TYPE_WISH, "Event_Wish", Order = 1,
    RedDot = Reddot.RedPointTiperManager.RedPointTippperKind.WishRedPointTipper)]
public sealed class WishPage : Page
{
    private const int Places = 12;
    private const int Ten = 10;
    private const int Patience = 10;
    private const double SpinSeconds = 3;
    private const float FullTurns = 3 * 360;
    private const float Margin = 5;

    private readonly List<Node> _bestAwardEffectList = [];
    private ModelUIFactory.UIModelInfo? _uiModel;
    private bool _canWish;

    /// <summary>What was won, but hasn't been shown yet.</summary>
    private string _tempAward = "";

    private static Wishes? State => ObjectManager.mRole?.Get<Wishes>();

    protected internal override bool IsThere(CRoleObject role) =>
        role.Get<Welfare>().Find(Number) != null && role.VipLevel >= GameConfigManager.GetIntVal("WishVipLevel");

    /// <summary>
    /// How far the pointer turns from the top: to somewhere within the place, clear of its borders. Place 0 is none, just before the top.
    /// </summary>
    public static float AngleOf(int place, int count, float chance)
    {
        float interval = 360f / count;
        return place == 0 ? -Margin * chance : ((place - 1) * interval) + Margin + (chance * (interval - (2 * Margin)));
    }

    protected override void OnInit()
    {
        BindButton("OneBtn", () => Ask(1, 0));
        BindButton("TenBtn", () => Ask(Ten, 1));
        BindButton("TempBagBtn", static () => UIManager.CreatePanel<TempPackagePanel>());
        BindButton("ExchangeBtn", static () => ShopPanel.Show(ShopTab.CreditShop));
        BindButton("HelpBtn", static () => UIManager.CreatePanel<HelpPromotePanel>(static help => help.ShowHelp("WishPanel_HelpText")));
    }

    protected override void OnRole(CRoleObject role)
    {
        _canWish = false;
        role.Get<FastUse>().Hush(this, isOn: true);
        var wishes = role.Get<Wishes>();
        wishes.getWishInfoCallback.Add(this, RefreshWishInfoCallback);
        wishes.getWishAwardItemCallback.Add(this, RefreshWishAwardItemPool);
        wishes.wishCallback.Add(this, WishCallback);
        wishes.wishStateChangeCallback.Add(this, _ => EndWait());
        role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_WISH).Add(this, UpdateTotalScore);
        UpdateTotalScore(role.Get<Purse>().moneyData.MWish);
        Instance.Get<TempPackageDataView>()!.Changed.Add(this, _ => RefreshTempBag());
        RefreshTempBag();
        UIManager.OpenUILoadingPanel(timeDown: Patience, owner: this);
        Wishes.GetWishInfo();
        FeaturedModel.Show("RenderTextureModel_WishPanel", Need<RawImage>("ModelImg"),
            GameConfigManager.GetStrVal("WishShowModel") ?? "", _uiModel, info => _uiModel = info);
    }

    protected override void OnHide()
    {
        EndWait();
        Tween.Stop(Need("SelectedPointer"));
        Tween.Stop(this);
        ModelUIFactory.GiveBack(ref _uiModel);
        for (int place = 1; place <= Places; place++)
            AwardCells.TakeBack(Need($"Item{place:00}/MaskBg/Item"));
        _bestAwardEffectList.ForEach(static effect => effect.Destroy());
        _bestAwardEffectList.Clear();
        if (_tempAward.Length > 0)
            Gains.ShowPickedUp(AwardManager.ActivityToAward(_tempAward));
        _tempAward = "";
        if (ObjectManager.mRole is { } role)
            role.Get<FastUse>().Hush(this, isOn: false);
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
        foreach (var prize in awardPools.Where(static prize => prize.index is >= 1 and <= Places))
            CreateWishAwardItem(prize);
        Need<Text>("OnceWish/Cost").Content = $"{wishes.wishPrize}";
        Need<Text>("TenWish/Cost").Content = $"{wishes.wishPrize * Ten}";
        if (!Tween.IsRunningOn(Need("SelectedPointer")))
            EndWait();
    }

    private void CreateWishAwardItem(WishAwardItemInfo prize)
    {
        Node place = Need($"Item{prize.index:00}");
        place.Find("Num")!.GetComponent<Text>()!.Content = $"{prize.num}";
        AwardCells.Show(place.FindChild("MaskBg/Item")!, AwardManager.ConvertToList($"{prize.itemId}:1"));
        if (prize.lv != Wishes.WishAwardLv.WAL_BEST)
            return;
        Node effect = Need("EUI_Unlock006").Copy(place);
        effect.Active = true;
        _bestAwardEffectList.Add(effect);
    }

    private void Ask(int room, int type)
    {
        if (!Instance.Get<TempPackageDataView>()!.isExistFreeItems(room))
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
        int cost = type != 0 ? wishes.wishPrize * Ten : wishes.wishLastNum > 0 ? 0 : wishes.wishPrize;
        if (role.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_Gold, cost, jumpTo: true, Send, showTip: true))
            Send();

        void Send()
        {
            if (!IsOpened || !_canWish)
                return;
            UIManager.OpenUILoadingPanel(timeDown: Patience, owner: this);
            _canWish = false;
            Tween.Stop(this);
            Tween.Wait(Patience, this).OnEnd(EndWait);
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
        Tween.Stop(this);
        UpdateBtnText(wishes.wishLastNum);
        _tempAward = wish.Award;
        var won = TemplateUtilTools.FormatKeyNumber(wish.Award, [','], [':']);
        if (won.Count != 1)
        {
            ShowPrizes(wish.Points, kind: 1);
            return;
        }

        var pool = wishes.wishAwardItemPool;
        int place = pool?.Find(prize => won.ContainsKey(prize.itemId))?.index ?? 0;
        Node pointer = Need("SelectedPointer");
        float way = pointer.LocalEulerAngles.Z + FullTurns + AngleOf(place, Math.Max(1, pool?.Count ?? Places), Random.Shared.NextSingle());
        ShowLight(0);
        pointer.TweenTurn(new(0, 0, -way), SpinSeconds).WithEase(Ease.CircOut).OnEnd(() =>
        {
            ShowPrizes(wish.Points, kind: 0);
            ShowLight(place);
        });
    }

    private void ShowLight(int lit)
    {
        for (int place = 1; place <= Places; place++)
            Need($"Selected{place:00}").Active = place == lit;
    }

    private void ShowPrizes(int points, int kind)
    {
        var items = AwardManager.ConvertToList(_tempAward);
        (_tempAward, _canWish) = ("", true);
        var score = new PackDataViewBaseItem { itemInfo = UtilsProp.GetItemInfo(GameConfigManager.GetStrVal("WishItemID") ?? "", 0),
            stackNumber = points };
        LuckyRewardPanel.ShowWish([score, .. items], Wish, State?.wishPrize ?? 0, kind);
    }
}
