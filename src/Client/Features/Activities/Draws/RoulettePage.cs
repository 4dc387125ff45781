/*
 * Runs a draw on the prize wheel from the button to the prize window. Draw picks a free or a paid
 * turn, PlayRoulette locks the button and sends the request, and RouletteResultCallback turns the
 * answer into a queue of positions. HighLight takes one position per timer step until the queue is
 * empty, then ShowAward shows the prize, unlocks the button and carries out a reset that had to
 * wait. The flag bPlayRoulette spans this run, and _won holds the prize until it has been shown,
 * so that OnHide can still report it.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>
/// The prize wheel: a light runs along the prizes and stops at the one that was won. Prizes already won stay dark until the wheel is reset.
/// </summary>
[Page(typeof(WonderfulActivityPanel), DynamicActType.Roulette, "PlayerMainPanel_Roulette", Order = 2,
    RedDot = RedPointTiperManager.RedPointTippperKind.RouletteRedPointTipper)]
public sealed class RoulettePage : Page
{
    private const int PrizeCount = 12;
    /// <summary>
    /// StepsTo adds these turns to the winning position and subtracts the light's last one. From 12
    /// to 1 that makes 1 + 24 - 12 = 13 steps, still one full turn and a step.
    /// </summary>
    private const int MaxFullTurns = 2;

    /// <summary>The light's pace. The smaller it is, the faster the light runs.</summary>
    private const double NormalPace = 0.5;
    private const double FastPace = 0.1;

    private static readonly Dictionary<EmRouletteResult, string> s_errorKeys = new()
    {
        [EmRouletteResult.EM_ROULETTE_RESULT_NO_FREE] = "sys_roulette_no_free",
        [EmRouletteResult.EM_ROULETTE_RESULT_NO_CD] = "sys_roulette_no_cd",
        [EmRouletteResult.EM_ROULETTE_RESULT_NO_GOLD] = "sys_roulette_no_Gold",
        [EmRouletteResult.EM_ROULETTE_RESULT_NO_SPACE] = "sys_roulette_no_space",
        [EmRouletteResult.EM_ROULETTE_RESULT_NO_OPEN] = "sys_roulette_no_open",
        [EmRouletteResult.EM_ROULETTE_RESULT_NO_CONFIG] = "sys_roulette_no_config",
        [EmRouletteResult.EM_ROULETTE_RESULT_ERROR] = "sys_roulette_error",
    };

    private readonly HashSet<int> _takenPrizes = [];
    private Queue<int> _highLightQue = [];
    private double _pace = NormalPace;
    /// <summary>
    /// The position where the light last stopped, counted from 1. OnHide leaves it alone, so the
    /// next run starts there.
    /// </summary>
    private int _lastIndex = 1;
    /// <summary>
    /// Set when a reset has arrived but has not been carried out yet; ResetRoulette clears it.
    /// </summary>
    private bool _willReset;
    private bool _playRoulette;

    /// <summary>The prize at which the light will stop.</summary>
    private RouletteRewardTpl? _won;

    private static Roulette? Role => ObjectManager.mRole?.Get<Roulette>();

    /// <summary>
    /// Setting the flag also sets whether the draw button can be used, so the two can't drift
    /// apart. Write through this property and not to _playRoulette.
    /// </summary>
    private bool bPlayRoulette
    {
        get => _playRoulette;
        set => Need<Button>("OneBtn").Usable = !(_playRoulette = value);
    }

    protected internal override bool IsAvailable(CRoleObject role) =>
        role.Get<Roulette>().Wheel is { } wheel && role.mLevel >= wheel.LowerLevel;

    protected internal override bool MayOpen(CRoleObject role) => role.Get<Functions>().CheckFuncActivity(FuncType.Task, showTip: true);

    /// <summary>The light's path to the new prize, over at least one full turn, without the prizes already won.</summary>
    public static Queue<int> StepsTo(int award, int last, int count, IReadOnlySet<int> gone) =>
        new(Enumerable.Range(last + 1, Math.Max(0, award + (MaxFullTurns * PrizeCount) - last))
            .Select(step => (step - 1) % count + 1)
            .Where(position => !gone.Contains(position)));

    /// <summary>The seconds that the light stays at a prize. Its steps become slower towards the end.</summary>
    public static double IntervalAt(int left, double pace) => Math.Max(pace - (0.05 * left), 0.05) * pace;

    protected override void OnInit()
    {
        BindButton("OneBtn", Draw);
        BindButton("SkipBtn", () =>
        {
            // HighLight reads the pace anew for the next step, so the switch works in the middle
            // of a run: from then on the light stays 0.05 * 0.1 = 0.005 seconds at a prize.
            _pace = FastPace;
            Need("SkipBtn").Active = false;
        });
        BindButton("PreviewAwardBtn", RouletteHelp);
        BindButton(Need<Button>("PreviewAwardPop"), () => Need("PreviewAwardPop").Active = false, ButtonAniType.none);
        BindButton("PreviewCloseBtn", () => Need("PreviewAwardPop").Active = false);
    }

    protected override void OnRole(CRoleObject role)
    {
        // OnHide lifts this again. The two calls must stay paired, or the offers would remain
        // suppressed after the page is gone.
        role.Get<FastUse>().SuppressOffers(this, isSuppressed: true);
        (_pace, bPlayRoulette) = (NormalPace, false);
        var roulette = role.Get<Roulette>();
        roulette.rouletteResultCallback.Add(this, RouletteResultCallback);
        roulette.noUseRouletteAwardCallback.Add(this, NoUseRouletteAwardCallback);
        roulette.rouletteResetCallback.Add(this, RouletteResetCallback);
        roulette.rouletteFreeCallback.Add(this, RefreshPayPrice);
        roulette.rouletteCountDownCallback.Add(this, RefreshTimer);
        roulette.rouletteTotalNumUpdateCallback.Add(this, RefresshRouletteNum);
        roulette.rouletteLevelUpdateCallback.Add(this, RefreshLevel);
        RefreshLevel(roulette);
        Roulette.GetNoUseRouletteAward();
    }

    /// <summary>Closing the page during the animation reports the prize at once.</summary>
    protected override void OnHide()
    {
        // The steps of the light are timers on this node, so stopping them breaks the chain before
        // the queue and the prize are cleared.
        Tween.Stop(Need("HighLight"));
        Need("HighLight").Active = Need("SkipBtn").Active = Need("PreviewAwardPop").Active = false;
        _highLightQue = [];
        // ReportWon empties _won, so a second pass, as when OnClose follows OnHide, doesn't report
        // the prize twice.
        ReportWon();
        _takenPrizes.Clear();
        for (int position = 1; position <= PrizeCount; position++)
            AwardCells.Recycle(Need($"AwardItem{position:00}/ItemPoint"));
        if (ObjectManager.mRole is { } role)
            role.Get<FastUse>().SuppressOffers(this, isSuppressed: false);
    }

    protected override void OnClose() => OnHide();

    private void RefreshLevel(Roulette roulette)
    {
        if (!IsOpened)
            return;
        BindTextFormat(Need<Text>("CurrentAwardLevel"), "DailyTurntablePanel_CurrentAwardLevel", roulette.rouletteLevel);
        if (roulette.Wheel is { } wheel)
            Need<Text>("NextLevelCondition").Content = RouletteLevelUpPanel.ConditionAfter(wheel);
        RefreshAwardPool(roulette);
        RefreshPayPrice(roulette);
        RefreshTimer(roulette);
        RefresshRouletteNum(roulette);
        ResetRoulette();
    }

    private void RefreshAwardPool(Roulette roulette)
    {
        var prizes = Roulette.PrizesOf(roulette.rouletteLevel);
        for (int position = 1; position <= PrizeCount; position++)
        {
            var prize = prizes.ElementAtOrDefault(position - 1);
            AwardCells.Show(Need($"AwardItem{position:00}/ItemPoint"), prize is null ? [] : AwardManager.ConvertToList(prize.Rewards));
            Need($"AwardItem{position:00}/Tag").Active = prize?.Unusual == true;
        }
    }

    private void RefreshTimer(Roulette roulette)
    {
        if (!IsOpened || roulette.Wheel is not { } wheel)
            return;
        var time = Need<Text>("AccumulateTimes");
        // The time at which the next free turn is due, on the same clock as UtilTools.tick. A last
        // time of 1000 and a ReverTime of 600 give 1600, so at 1200 there are 400 seconds left.
        long next = roulette.rouletteLastTime + wheel.ReverTime;
        if (next > UtilTools.tick && roulette.rouletteFreeNum < wheel.MaxFreeNum && roulette.rouletteDayTotalNum < wheel.MaxTotalNuim)
        {
            CountDown.Until(time, next, static left => UtilTools.FormatWith(TextManager.GetUIString("DailyTurntablePanel_AccumulateTimes"),
                UtilTools.TimeFormatWithoutHour(left)));
            return;
        }
        // The countdown must stop first, or it would go on writing over the text that is set next.
        CountDown.Stop(time);
        BindTextFormat(time, "DailyTurntablePanel_FreeCumulateMax", roulette.rouletteFreeNum);
    }

    private void RefresshRouletteNum(Roulette roulette)
    {
        if (!IsOpened || roulette.Wheel is not { } wheel)
            return;
        if (roulette.rouletteDayTotalNum < wheel.MaxTotalNuim)
            BindTextFormat(Need<Text>("AccumulateLimitTip"), "DailyTurntablePanel_FreeNumDay",
                roulette.rouletteDayTotalNum, wheel.MaxTotalNuim);
        else
            BindTextFormat(Need<Text>("AccumulateLimitTip"), "DailyTurntablePanel_MaxFreeNum", wheel.MaxTotalNuim);
    }

    private void RefreshPayPrice(Roulette roulette)
    {
        if (!IsOpened || roulette.Wheel is not { } wheel || roulette.Cost is not var (type, price))
            return;
        int free = roulette.rouletteFreeNum;
        Need("Cost").Active = free < 1;
        Need("Free").Active = Need("OneBtn/redPoint").Active = free > 0;
        BindTextFormat(Need<Text>("Free"), "DailyTurntablePanel_OneBtnFreeText", free, wheel.MaxFreeNum);
        BindText("Cost/Text", $"{price}");
        Need("Cost/Copper").Active = type == (int)MoneyRecordData.CapitalType.CAPITAL_COPPER;
        Need("Cost/Slider").Active = type == (int)MoneyRecordData.CapitalType.CAPITAL_TRADE_SILVER;
        Need("Cost/Icon").Active = type == (int)MoneyRecordData.CapitalType.CAPITAL_Gold;
        RefreshTimer(roulette);
    }

    private void Draw()
    {
        if (ObjectManager.mRole is not { } role || role.Get<Roulette>() is not { Cost: var (type, price) } roulette)
            return;
        // Free turns are used up before the purse is asked. HaveEnoughMoney also gets the paid
        // turn as a callback; should both ways reach PlayRoulette, its flag lets one request
        // through.
        if (roulette.rouletteFreeNum > 0)
            PlayRoulette(EmRoulettePickType.Free);
        else if (role.Get<Purse>().HaveEnoughMoney((MoneyRecordData.CapitalType)type, price, jumpTo: true,
            () => PlayRoulette(EmRoulettePickType.Pay), showTip: true))
            PlayRoulette(EmRoulettePickType.Pay);
    }

    private void PlayRoulette(EmRoulettePickType type)
    {
        if (bPlayRoulette)
            return;
        // Stays set until a refused answer, the end of the light's run, a reset or the next
        // OnRole.
        bPlayRoulette = true;
        Roulette.PlayRoulette(type);
    }

    private void RouletteResultCallback((EmRouletteResult Result, int Place) answer)
    {
        var prizes = Roulette.PrizesOf(Role?.rouletteLevel ?? 0);
        // Place counts from 1. A place of 0 or one beyond the list gives null instead of an
        // exception, and an open page then treats it as a failed draw.
        _won = prizes.ElementAtOrDefault(answer.Place - 1);
        if (!IsOpened)
        {
            ReportWon();
            return;
        }
        if (answer.Result != EmRouletteResult.EM_ROULETTE_RESULT_SUCCEED || _won is null)
        {
            if (s_errorKeys.TryGetValue(answer.Result, out var errorKey))
                SystemText.ShowMsgTips(TextManager.GetSysString(errorKey) ?? "", PromptType.Style.OK);
            bPlayRoulette = false;
            return;
        }
        // With the light at 1, a win at 3 and 12 prizes, the steps 2 to 27 become the positions 2
        // to 12, then 1 to 12, then 1 to 3. Prizes already taken are dropped, which makes the path
        // shorter but keeps its order.
        _highLightQue = StepsTo(answer.Place, _lastIndex, prizes.Count, _takenPrizes);
        _lastIndex = answer.Place;
        Need("SkipBtn").Active = true;
        HighLight();
    }

    /// <summary>Reports a prize without the light.</summary>
    private void ReportWon()
    {
        if (_won is { } won)
            Gains.ShowPickedUp(AwardManager.ConvertToList(won.Rewards));
        _won = null;
    }

    private void HighLight()
    {
        Node light = Need("HighLight");
        // Counted before the position is taken out, so the last prize still has one left. At the
        // normal pace, 9 or more left give 0.05 * 0.5 = 0.025 seconds, and the last step takes
        // 0.45 * 0.5 = 0.225.
        double interval = IntervalAt(_highLightQue.Count, _pace);
        if (!_highLightQue.TryDequeue(out int position))
        {
            ShowAward();
            return;
        }
        light.Active = true;
        light.Area!.AnchoredPosition = Need($"AwardItem{position:00}").Area!.AnchoredPosition;
        Tween.Wait(interval, light).OnEnd(HighLight);
    }

    private void ShowAward()
    {
        // Read before the pace goes back to normal: after a skipped run the button returns in 0.1
        // seconds, after a normal one in 0.5.
        double delay = _pace;
        _pace = NormalPace;
        if (_won is { } won)
            TaskAwardPanel.Show(AwardManager.ConvertToList(won.Rewards), TaskAwardPanel.AwardType.activity);
        // Cleared once the window has the prize, or OnHide would report it a second time.
        _won = null;
        if (Role is { } roulette)
            NoUseRouletteAwardCallback(roulette);
        Tween.Wait(delay, Need("HighLight")).OnEnd(() =>
        {
            Need("SkipBtn").Active = bPlayRoulette = false;
            ResetRoulette();
        });
    }

    private void NoUseRouletteAwardCallback(Roulette roulette)
    {
        // At least 1, because the remainder below can't be taken by zero when the level has no
        // prizes.
        int count = Math.Max(1, Roulette.PrizesOf(roulette.rouletteLevel).Count);
        _takenPrizes.Clear();
        // Folds higher numbers back onto one wheel: with 12 prizes, 12 stays 12 and 13 becomes 1.
        _takenPrizes.UnionWith(roulette.noUseRouletteAwardList.Select(position => (position - 1) % count + 1));
        for (int position = 1; position <= PrizeCount; position++)
            Need($"MarkItem{position:00}").Active = _takenPrizes.Contains(position);
    }

    /// <summary>The message may arrive while the light is still running.</summary>
    private void RouletteResetCallback(Roulette roulette)
    {
        // Remembered in case the page is closed or the light still runs; RefreshLevel or the end
        // of ShowAward then calls ResetRoulette.
        _willReset = true;
        if (IsOpened && !bPlayRoulette)
            ResetRoulette();
    }

    private void ResetRoulette()
    {
        if (!_willReset || Role is not { } roulette)
            return;
        _willReset = bPlayRoulette = false;
        SystemText.ShowMsgTips(TextManager.GetUIString("Roulette_Reset") ?? "", PromptType.Style.OK);
        NoUseRouletteAwardCallback(roulette);
    }

    private void RouletteHelp()
    {
        if (Role is not { } roulette)
            return;
        var nextPrizes = Roulette.PrizesOf(roulette.rouletteLevel + 1);
        if (nextPrizes.Count == 0)
        {
            SystemText.ShowMsgTips(TextManager.GetUIString("Roulette_LevelMax") ?? "", PromptType.Style.OK);
            return;
        }
        // Pairs the two levels place by place, up to the shorter list and at most 12 pairs. The
        // index counts from 0, but the nodes count from 01.
        foreach (var (index, (current, next)) in Roulette.PrizesOf(roulette.rouletteLevel).Zip(nextPrizes).Take(PrizeCount).Index())
        {
            BindText($"Option{index + 1:00}/CurrentAwards", RouletteLevelUpPanel.NameOf(current), isPath: true);
            BindText($"Option{index + 1:00}/NextAwards", RouletteLevelUpPanel.NameOf(next), isPath: true);
        }
        Need("PreviewAwardPop").Active = true;
    }
}
