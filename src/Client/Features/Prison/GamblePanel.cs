/*
 * Takes a bet on big or small, spins a die while the result is awaited, and shows the outcome. Bet
 * checks the silver and leads to Roll, which disables the buttons, starts the spin and sends the
 * guess after a delay. Jail hands the server's answer to EndEffect, which settles the die, marks
 * the winning side and later enables the bets again. The delay and the wait for an answer share
 * the name RollTimer, so destroying that timer cancels whichever is pending.
 */
using System.Numerics;
using Orrin.Client.Features.Money;
using Orrin.Client.Resources;
using Orrin.Client.Units;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Prison;

/// <summary>A dice game in jail: a correct guess of big or small shortens the sentence.</summary>
public sealed class GamblePanel : PanelLogic
{
    public const string DieModel = "M5000224";

    /// <summary>The node that is rotated, inside the model.</summary>
    public const string DieNodeName = "die";

    private const string Stage = "RenderTextureModel_Die";
    private const string RollTimer = "GambleEffect";
    private const int Big = 1, Small = 0;
    private const double RollSeconds = 1.5, ShakeSeconds = 1, SettleSeconds = 0.3, AnswerTimeoutSeconds = 5;
    private const int ShakeCount = 50;

    private int _cost;
    /// <summary>
    /// Filled by the callback in OnOpen. The game can be played before that, as the code that turns
    /// the die skips a missing one.
    /// </summary>
    private ModelUIFactory.UIModelInfo? _modelLoader;

    /// <summary>Null unless the model has loaded.</summary>
    [LiveResult]
    private Node? DieNode => _modelLoader == null || _modelLoader.oModel == null ? null : _modelLoader.oModel.FindBelow(DieNodeName);

    /// <summary>How the die is turned when this many dots face the player.</summary>
    public static Vector3 AnglesOf(int dots) => dots switch
    {
        1 => Vector3.Zero,
        2 => new(0, 90, 0),
        3 => new(90, 0, 0),
        4 => new(-90, 0, 0),
        5 => new(0, -90, 0),
        _ => new(0, 180, 0),
    };

    protected override void OnInit()
    {
        _cost = GameConfigManager.GetIntVal("GambleCost");
        Need<Text>("BigCost").Content = Need<Text>("SmallCost").Content = $"{_cost}";
        BindButton("BigBtn", () => Bet(Big));
        BindButton("SmallBtn", () => Bet(Small));
        BindButton("Mask", HideSelf, ButtonAniType.none);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        EnableBets(true);
        ModelUIFactory.CreateUIModel(Stage, Need<RawImage>("Model"), null,
            new() { modelId = DieModel, path = ResourceDefine.NPCPath, needAssemble = false }, lastInfo: _modelLoader,
            callback: info => _modelLoader = info);
    }

    protected override void OnClose(bool forceClose)
    {
        // A roll whose delay is still running is cancelled, so its guess isn't sent after the
        // window has closed.
        TimerManager.Destroy(RollTimer);
        ModelUIFactory.DestroyAndClear(ref _modelLoader);
    }

    /// <summary>Shows the server's result.</summary>
    /// <param name="result">1 for big, 0 for small.</param>
    /// <param name="desTime">The milliseconds that a correct guess takes off the sentence.</param>
    public void EndEffect(int result, int select, int desTime)
    {
        // The answer may come after the player has closed the window; then even the tip is left
        // out.
        if (!IsShow())
            return;
        TimerManager.Destroy(RollTimer);
        SystemText.ShowMsgTips(
            result == select
                ? UtilTools.FormatWith(TextManager.GetUIString("GamblePanel_Value"), UtilTools.ConvertSecsToTime(desTime / 1000))
                : TextManager.GetUIString("GamblePanel_Miss") ?? "", PromptType.Style.OK);
        // The answer names only the side, so a fitting face is drawn at random. The upper bound is
        // exclusive: small gives 1 to 3 dots, big 4 to 6.
        ShowFace(result == Small ? Random.Shared.Next(1, 4) : Random.Shared.Next(4, 7));
        var (button, mark) = result == Small ? (Need("SmallBtn"), Need("SmallWon")) : (Need("BigBtn"), Need("BigWon"));
        mark.Active = true;
        // EnableBets also hides the winning mark, so waiting for the shake keeps it visible for
        // about a second.
        button.TweenShake(ShakeSeconds, new(0, 5, 5), ShakeCount).OnEnd(() => EnableBets(true));
    }

    private void EnableBets(bool isEnabled)
    {
        // Ends the looping spin when no answer has come; otherwise the die would go on turning.
        if (isEnabled && DieNode is { } die)
            Tween.Stop(die);
        Need<Button>("BigBtn").Usable = Need<Button>("SmallBtn").Usable = isEnabled;
        Need("BigWon").Active = Need("SmallWon").Active = false;
    }

    private void ShowFace(int dots)
    {
        if (DieNode is not { } die)
            return;
        // The looping spin has to stop first, or it would compete with the turn to the final face.
        Tween.Stop(die);
        die.TweenRotation(AnglesOf(dots), SettleSeconds);
    }

    private void Bet(int side)
    {
        // Roll runs at once if the purse reports enough silver, or through the callback handed to
        // it. Without a role the result is null, which isn't true, so nothing is rolled.
        if (ObjectManager.mRole?.Get<Purse>().HaveEnoughMoney(
            MoneyRecordData.CapitalType.CAPITAL_TRADE_SILVER, _cost, jumpTo: true, () => Roll(side), showTip: true) == true)
            Roll(side);
    }

    private void Roll(int side)
    {
        // When called back by the purse, the window may already be closed or gone.
        if (this == null || !IsShow())
            return;
        EnableBets(false);
        // 1080 and 720 degrees are three and two whole turns, so each loop ends as it began.
        if (DieNode is { } die)
            die.TweenTurn(new(1080, 720, 0), RollSeconds).Loop();
        // Without an answer the buttons come back 1.5 + 5 = 6.5 seconds after the roll starts.
        TimerManager.AddDelayTimer(RollTimer, RollSeconds, _ =>
        {
            Jail.BeginGamble(side);

            // A bet that the server refuses has no answer.
            TimerManager.AddDelayTimer(RollTimer, AnswerTimeoutSeconds, _ => EnableBets(true));
        });
    }
}
