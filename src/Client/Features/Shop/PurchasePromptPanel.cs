/*
 * Asks for a quantity and hands it to a callback once the purse covers the total. Ask fills the
 * window and keeps the unit price and the callback in fields; Confirm reads them with the picker's
 * value when the player agrees. The Criminal type swaps the texts and offers the player's crime
 * value as a quantity.
 */
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Shop;

/// <summary>Lets the player choose how many to buy, and shows the price.</summary>
public sealed class PurchasePromptPanel : PanelLogic
{
    private QuantityPicker _number = null!;
    private long _price;
    private Action<int>? _onConfirm;

    public enum PurchaseT
    {
        Normal = 0,
        Criminal = 1,
    }

    /// <param name="basePrice">The price of one, in gold.</param>
    /// <param name="onConfirm">Called with the number, if the player can pay for it.</param>
    [OpenWith]
    public static void Ask(string description, int basePrice, int min, int max, PurchaseT type, Action<int> onConfirm) =>
        UIManager.CreatePanel<PurchasePromptPanel>(prompt =>
        {
            (prompt._price, prompt._onConfirm) = (basePrice, onConfirm);
            prompt.Need<Text>("desc").Content = description;
            prompt.ShowCrimeValue(type == PurchaseT.Criminal);
            prompt._number.SetPrices(prompt.Need("Cost"), (CapitalType.CAPITAL_BIND_GOLD, basePrice));
            prompt._number.SetRange(min, max);
            // Comes after the range because the picker clamps to its limits. It also runs the
            // callback from OnInit, which sets whether the sure button is usable.
            prompt._number.Choose(min);
        });

    protected override void OnInit()
    {
        _number = Need("Num").GetOrAddComponent<QuantityPicker>();
        _number.Init(count => Need<Button>("sure").Usable = count > 0);
        BindButton(Need<Button>("sure"), Confirm, coolTime: 0.3f);
        BindButton(Need<Button>("Shade"), HideSelf, ButtonAniType.none);
        BindButton(Need<Button>("CloseBtn"), HideSelf);
    }

    private void ShowCrimeValue(bool isShown)
    {
        (Need("TextBuy").Active, Need("TextPay").Active, Need("EvilValue").Active) = (!isShown, isShown, isShown);
        if (!isShown)
            return;
        BindTextFormat(Need<Text>("EvilValue"), "PKModeSelectPanel_Crime", ObjectManager.mRole?.criminalValue ?? 0);
        _number.ShowAllButton(static () => ObjectManager.mRole?.criminalValue ?? 0);
    }

    private void Confirm()
    {
        int count = _number.Value;
        // The price is a long, so the product can't overflow an int: 10 times int.MaxValue is
        // 21,474,836,470. A missing role counts as unable to pay, and the prompt then stays open.
        if (ObjectManager.mRole?.Get<Purse>()
            .HaveEnoughMoney(CapitalType.CAPITAL_BIND_GOLD, _price * count, jumpTo: true, showTip: true) != true)
            return;
        // Hidden before the callback runs, so a window that the callback opens comes after this
        // one has gone.
        HideSelf();
        _onConfirm?.Invoke(count);
    }
}
