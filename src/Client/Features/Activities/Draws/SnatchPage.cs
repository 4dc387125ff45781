/*
 * Shows the chests and leads a draw through its steps: Draw checks the bag, Buy checks the money,
 * LoadSnatchEff plays the model and then sends the request, and RefreshSnatchAward shows the
 * prizes. The flag _bInSnatch is set from the start of the animation until the answer, the timeout
 * or the closing of the page, and keeps a second draw from starting. The timers hang on the page
 * itself, so EndEffect can stop them together. RefreshSnatch redraws free marks and countdowns
 * from the role's records.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Reddot;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Tweens;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>Two treasure chests from which the player draws once or ten times. A model appears before the prizes.</summary>
[Page(typeof(WonderfulActivityPanel), DynamicActType.Snatch, "PlayerMainPanel_SnatchTresure", Order = 3,
    RedDot = RedPointTiperManager.RedPointTippperKind.SnatchRedPointTipper)]
public sealed class SnatchPage : Page
{
    private const double EffectSeconds = 3.5;
    private const double TimeoutSeconds = 10;

    private ModelUIFactory.UIModelInfo? _model;
    private bool _bInSnatch;

    /// <summary>The chest of the last draw, and the action that repeats the draw.</summary>
    private SnatchTresureTpl? _stTpl;
    private Action<SnatchTresureTpl>? _buyFunc;

    protected internal override bool IsAvailable(CRoleObject role) => SnatchTreasures.Chests.Count > 0;

    protected override void OnInit()
    {
        BindButton("TempBagBtn", static () => UIManager.CreatePanel<TempPackagePanel>());
        BindButton("HelpBtn", () => Need("HelpPop").Active = true);
        foreach (string pop in (string[])["HelpPop", "RewardPop"])
        {
            BindButton(Need<Button>(pop), () => Need(pop).Active = false, ButtonAniType.none);
            BindButton(Node.FindChild(pop)!.FindChild("BtnClose")!.GetComponent<Button>(), () => Need(pop).Active = false);
        }
        foreach (var chest in SnatchTreasures.Chests)
        {
            Node side = ChestNode(chest);
            BindButton(side.FindChild("OneBtn")!.GetComponent<Button>(), () => Draw(chest, 1, BuyOne));
            BindButton(side.FindChild("TenBtn")!.GetComponent<Button>(), () => Draw(chest, 10, BuyTen));
            BindButton(side.FindChild("Preview")!.GetComponent<Button>(), () => OnPreviewItem(chest));
            // The prices come from the templates and are written once here; what changes with the
            // player's draws is left to RefreshSnatch.
            side.FindChild("TenBtn/Cost")!.GetComponent<Text>()!.Content = $"{chest.TenSpendValue:N0}";
            side.FindChild("OneBtn/Cost")!.GetComponent<Text>()!.Content = $"{chest.OneSpendValue:N0}";
        }
    }

    protected override void OnRole(CRoleObject role)
    {
        _bInSnatch = false;
        role.Get<SnatchTreasures>().snatchTreasureAwardCallback.Add(this, RefreshSnatchAward);
        role.Get<SnatchTreasures>().SnatchTreasureData.OnRecordCallBackDelegate.Add(this, _ => RefreshSnatch());
        Instance.Get<TempPackageDataView>()!.Changed.Add(this, _ => RefreshTempBag());
        RefreshSnatch();
        RefreshTempBag();
    }

    protected override void OnHide()
    {
        EndEffect();
        Need("RewardPop").Active = Need("HelpPop").Active = false;
        AwardCells.Recycle(Need("PreviewItems"));
    }

    protected override void OnClose() => OnHide();

    /// <summary>
    /// Type 1 is the left chest, and a chest of another type falls to the right side.
    /// </summary>
    private Node ChestNode(SnatchTresureTpl chest) => Need(chest.Type == 1 ? "Bottom/Left" : "Bottom/Right");

    private void RefreshTempBag() => Need("TempBagBtn").Active = Instance.Get<TempPackageDataView>()!.mPackItems.Count > 0;

    private void RefreshSnatch()
    {
        if (!IsOpened || ObjectManager.mRole?.Get<SnatchTreasures>() is not { } treasures)
            return;
        foreach (var chest in SnatchTreasures.Chests)
        {
            Node side = ChestNode(chest);
            bool isFree = treasures.IsFree(chest);
            var drawn = treasures.SnatchTreasureData.GetValue(chest.Type);
            side.FindChild("OneBtn/Cost")!.Active = side.FindChild("OneBtn/Coin")!.Active = !isFree;
            side.FindChild("OneBtn/State")!.Active = side.FindChild("OneBtn/redPoint")!.Active = isFree;
            // The draws left until SuperTimes is reached, with a missing record counted as 0
            // draws: 50 - 12 gives 38.
            side.FindChild("AwardDesc")!.GetComponent<Text>()!.Content =
                $"{chest.SuperTimes - (drawn?.snatchTimes ?? 0)}{TextManager.GetUIString(chest.Type == 1 ? "SnatchTresurePanel_AwardLeftDesc" : "SnatchTresurePanel_AwardRightDesc")}";
            var time = side.FindChild("FreeTime")!.GetComponent<Text>()!;
            time.Node.Active = !isFree && chest.DailyFreeTimes > 0;
            // IsFree takes a chest with daily free draws and no record as free, so a visible text
            // has a record behind it. RefreshSnatch goes along as a callback, to check the chests
            // anew.
            if (time.Node.Active && drawn is not null)
                CountDown.Until(time, drawn.nextFreeTime, static left => UtilTools.FormatWith(
                    TextManager.GetUIString("SnatchTresurePanel_FreeTime"), UtilTools.ChangeSecsToTime(left)), RefreshSnatch);
        }
    }

    private void Draw(SnatchTresureTpl chest, int times, Action<SnatchTresureTpl> buy)
    {
        // Asks for one slot more than the number of draws: 2 for a single draw and 11 for ten.
        if (!Instance.Get<TempPackageDataView>()!.isExistFreeItems(times + 1))
            SystemPrompt.ShowMsgBox("TempKnapsackPanel_NoSpaceTitleText", TextManager.GetUIString("TempBag_NoEnoughSpace") ?? "");
        else if (!_bInSnatch)
            buy(chest);
    }

    /// <summary>
    /// The price is worked out at the moment of buying, so when this action is repeated it costs 0
    /// or the full price as the record stands then.
    /// </summary>
    private void BuyOne(SnatchTresureTpl chest) =>
        Buy(chest, ObjectManager.mRole?.Get<SnatchTreasures>().IsFree(chest) == true ? 0 : chest.OneSpendValue, isTen: false);

    private void BuyTen(SnatchTresureTpl chest) => Buy(chest, chest.TenSpendValue, isTen: true);

    private void Buy(SnatchTresureTpl chest, int price, bool isTen)
    {
        _buyFunc = isTen ? BuyTen : BuyOne;
        // The purse gets LoadSnatchEff as a callback too, so it may run later than this call. That
        // is why LoadSnatchEff checks the flag and the open page again.
        if (!_bInSnatch && ObjectManager.mRole?.Get<Purse>().HaveEnoughMoney(
            (MoneyRecordData.CapitalType)chest.SpendType, price, jumpTo: true, () => LoadSnatchEff(chest, isTen), showTip: true) == true)
            LoadSnatchEff(chest, isTen);
    }

    /// <summary>Plays the animation and only then requests the draw, so that closing the page earlier costs nothing.</summary>
    private void LoadSnatchEff(SnatchTresureTpl chest, bool isTen)
    {
        if (_bInSnatch || !IsOpened)
            return;
        (_stTpl, _bInSnatch) = (chest, true);
        Node show = Need("EffPart");
        show.Active = true;
        var picture = Need<RawImage>("EffPart/RawImage");
        // The previous model is handed over as lastInfo and the new one is kept in _model, so that
        // EndEffect can destroy it.
        ModelUIFactory.CreateUIModel("RenderTextureModel_Snatch",
            picture, null, new() { modelId = chest.Model, path = ResourceDefine.NPCPath, needAssemble = false },
            lastInfo: _model, callback: info => _model = info);
        // The request goes out after 3.5 seconds, and 10 seconds later the flag is freed. Both
        // timers belong to the page, so an answer or OnHide stops them through EndEffect.
        Tween.Wait(EffectSeconds, this).OnEnd(() =>
        {
            show.Active = false;
            if (isTen)
                SnatchTreasures.SnatchTreasureTen(chest.Type);
            else
                SnatchTreasures.SnatchTreasureOne(chest.Type);

            // A missing answer mustn't block the chests.
            Tween.Wait(TimeoutSeconds, this).OnEnd(() => _bInSnatch = false);
        });
    }

    private void EndEffect()
    {
        // Stops whichever is waiting, the request that has not been sent yet or the timeout after
        // it.
        Tween.Stop(this);
        _bInSnatch = false;
        Need("EffPart").Active = false;
        ModelUIFactory.DestroyAndClear(ref _model);
    }

    private void RefreshSnatchAward(string award)
    {
        if (!IsOpened)
        {
            // The answer can arrive after the page was closed. The draw has been made by then, so
            // its prizes are still reported.
            Gains.ShowPickedUp(AwardManager.ConvertToList(award));
            return;
        }
        EndEffect();
        // An empty award means a refused draw: the animation has ended and the chests can be used
        // again, but no prize window opens.
        if (award.Length > 0 && _buyFunc is { } again)
            LuckyRewardPanel.ShowSnatch(AwardManager.ConvertToList(award, bSort: false), again, _stTpl);
    }

    private void OnPreviewItem(SnatchTresureTpl chest)
    {
        Need("RewardPop").Active = true;
        // PreviewItems has the form "id:number,id:number". An entry without a colon passes null to
        // IntParse instead of failing on the index.
        AwardCells.Show(Need("PreviewItems"),
            chest.PreviewItems.Split(',').Select(static entry => entry.Split(':')).Select(static entry => new PackDataViewBaseItem
            {
                itemInfo = UtilsProp.GetItemInfo(entry[0], UtilTools.IntParse(entry.ElementAtOrDefault(1))),
            }));
    }
}
