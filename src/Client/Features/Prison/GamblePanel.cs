using System.Numerics;
using Orrin.Client.Features.Money;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Prison;

/// <summary>Big or small: who guesses the die right is out a minute sooner.</summary>
public sealed class GamblePanel : PanelLogic
{
    private const string Rolling = "GambleEffect";
    private const int Big = 1, Small = 0;
    private const double RollSeconds = 1.5, ShakeSeconds = 1, Patience = 5;
    private const int Swings = 50;

    private int cost;

    protected override void OnInit()
    {
        cost = GameConfigManager.GetIntVal("GambleCost");
        Need<Text>("BigCost").Content = Need<Text>("SmallCost").Content = $"{cost}";
        BindButton("BigBtn", () => Bet(Big));
        BindButton("SmallBtn", () => Bet(Small));
        BindButton("Mask", HideSelf, ButtonAniType.none);
    }

    protected override void OnOpen(params object?[] showParams) => LetBet(true);

    protected override void OnClose(bool forceClose) => TimerManager.Destroy(Rolling);

    /// <summary>The server has rolled.</summary>
    /// <param name="result">1 for big, 0 for small.</param>
    /// <param name="desTime">Milliseconds that it takes off, if it is what the player had chosen.</param>
    public void EndEffect(int result, int select, int desTime)
    {
        if (!IsShow())
            return;
        TimerManager.Destroy(Rolling);
        SystemText.ShowMsgTips(
            result == select ? UtilTools.FormatWith(TextManager.GetUIString("GamblePanel_Value"), UtilTools.ConvertSecsToTime(desTime / 1000)) : TextManager.GetUIString("GamblePanel_Miss") ?? "", PromptType.Style.OK);
        ShowFace(result == Small ? Random.Shared.Next(1, 4) : Random.Shared.Next(4, 7));
        var (button, mark) = result == Small ? (Need("SmallBtn"), Need("SmallWon")) : (Need("BigBtn"), Need("BigWon"));
        mark.Active = true;
        button.TweenShake(ShakeSeconds, new(0, 5, 5), Swings).OnEnd(() => LetBet(true));
    }

    private void LetBet(bool may)
    {
        Need<Button>("BigBtn").Usable = Need<Button>("SmallBtn").Usable = may;
        Need("BigWon").Active = Need("SmallWon").Active = false;
    }

    private void ShowFace(int dots)
    {
        var die = Need<UISprite>("Die");
        Tween.Stop(die.Node);
        die.Node.LocalEulerAngles = Vector3.Zero;
        die.spriteName = $"dice_{dots}";
    }

    private void Bet(int side)
    {
        if (ObjectManager.mRole?.Get<Purse>().HaveEnoughMoney(MoneyRecordData.CapitalType.CAPITAL_TRADE_SILVER, cost, jumpTo: true, () => Roll(side), showTip: true) == true)
            Roll(side);
    }

    private void Roll(int side)
    {
        if (this == null || !IsShow())
            return;
        LetBet(false);
        Need("Die").TweenTurn(new(0, 0, 1080), RollSeconds);
        TimerManager.AddDelayTimer(Rolling, RollSeconds, _ =>
        {
            Jail.BeginGamble(side);

            // A bet that the server refuses has no answer.
            TimerManager.AddDelayTimer(Rolling, Patience, _ => LetBet(true));
        });
    }
}
