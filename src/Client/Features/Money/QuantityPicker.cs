using System.Globalization;
using Orrin.Engine.Platform;
using static Orrin.Client.Features.Money.MoneyRecordData;

namespace Orrin.Client.Features.Money;

/// <summary>
/// Lets the player choose a number, with buttons for more and less and a pad for typing. With a price, it also shows the total, which is
/// red if the player can't pay it. Windows include Common/Quantity.xml for it. There is also Common/Cost.xml for the price.
/// </summary>
[Layout("Common/Quantity")]
public sealed class QuantityPicker : UIBase
{
    private const int LargeStep = 10;

    private (CapitalType Currency, long UnitPrice)[] _prices = [];
    private Action<int>? _changed;
    private Func<long>? _maxTyped;
    private Node[] _priceNodes = [];
    private int? _firstDigit;

    public int Value { get; private set; } = 1;

    public int Min { get; private set; } = 1;

    /// <summary>The largest number that can be chosen; 0 if there is nothing to choose.</summary>
    public int Max { get; private set; } = 1;

    /// <summary>Whether the chosen number is above 0, and the player has what it costs.</summary>
    public bool CanPay => Value > 0 && Array.TrueForAll(_prices, price => Total(price) <= OwnedOf(price.Currency));

    /// <param name="changed">Called with each chosen number. If there is a price, also when the player's money for it changes.</param>
    /// <param name="maxTyped">The largest number that can be typed, if it is lower than the largest one that can be chosen.</param>
    public void Init(Action<int> changed, Func<long>? maxTyped = null)
    {
        (_changed, _maxTyped) = (changed, maxTyped);
        BindButton(Need<Button>("Plus"), () => Choose(Value + 1L));
        BindButton(Need<Button>("Minus"), () => Choose(Value - 1L));
        BindButton(Need<Button>("btnAddTen"), () => Choose((long)Value + LargeStep));
        BindButton(Need<Button>("btnSubTen"), () => Choose((long)Value - LargeStep));
        BindButton(Need<Button>("InputField"),
            () => NumInputPanel.ShowInputPanel(
                Min, (int)Math.Clamp(_maxTyped?.Invoke() ?? Max, Min, Max), OnTyped, !IsInRightHalf, _firstDigit));
    }

    /// <summary>Sets the range of the number. From 0 to 0, there is nothing to choose.</summary>
    public void SetRange(int min, int max)
    {
        (Min, Max) = (Math.Min(min, max), max);
        foreach (var button in Node.Children)
            if (button.GetComponent<Button>() is { } control)
                control.Usable = max > 0;
        Choose(Value);
    }

    /// <summary>Shows the button "All", which chooses the given number.</summary>
    public void ShowAllButton(Func<int> count)
    {
        Need("btnAll").Active = true;
        BindButton(Need<Button>("btnAll"), () => Choose(count()));
    }

    /// <summary>Shows what the chosen number costs, in up to two currencies.</summary>
    /// <param name="parent">An include of Common/Cost.xml.</param>
    public void SetPrices(Node parent, params (CapitalType Currency, long UnitPrice)[] prices)
    {
        for (int i = 0; i < parent.ChildCount; i++)
            parent.GetChild(i).Active = i < prices.Length;
        SetPrices([.. parent.Children], prices);
    }

    /// <summary>Shows the price in the window's own nodes, one for each currency.</summary>
    public void SetPrices(Node[] nodes, params (CapitalType Currency, long UnitPrice)[] prices)
    {
        (_priceNodes, _prices) = (nodes, prices);
        foreach (var (parent, price) in nodes.Zip(prices))
            parent.Find("Icon")!.GetComponent<UISprite>()!.spriteName = IconOf(price.Currency);

        foreach (CapitalType currency in (ReadOnlySpan<CapitalType>)[CapitalType.CAPITAL_Gold,
            .. prices.Select(static price => price.Currency)])
            ObjectManager.mRole?.Get<Purse>().moneyData.Amounts(currency).Add(this, OnMoney);
        ShowCost();
    }

    /// <summary>Chooses a number, or the nearest one in the range.</summary>
    public void Choose(long value)
    {
        Value = (int)Math.Clamp(value, Min, Max);
        Need<Text>("InputField/Text").Content = $"{Value}";
        ShowCost();
        _changed?.Invoke(Value);
    }

    /// <summary>A digit that the player types opens the pad and gets into it, if the player could click the number.</summary>
    protected override void OnFrame()
    {
        for (int digit = 0; digit <= 9; digit++)
        {
            if (!NumInputPanel.WasTyped(digit) || Node.GetComponentAbove<PanelLogic>() is not { IsLive: true } window)
                continue;
            _firstDigit = digit;
            window.TryClick(Need<Button>("InputField"));
            _firstDigit = null;
        }
    }

    /// <summary>Whether the number is in the right half of the screen, where the pad would cover it and its price.</summary>
    private bool IsInRightHalf => Node.Area!.ToScreen(new(Node.Area.Rect.X, 0)).X > Screen.Width / 2;

    private static long OwnedOf(CapitalType currency) => ObjectManager.mRole?.Get<Purse>().moneyData.SpendableOf(currency) ?? 0;

    internal static string IconOf(CapitalType currency) =>
        currency is CapitalType.CAPITAL_Gold or CapitalType.CAPITAL_BIND_GOLD ? "buff_yuanbao" : Purse.GetCapitalIcon(currency);

    private long Total((CapitalType Currency, long UnitPrice) price) => Value * price.UnitPrice;

    private void OnTyped(int value) => Choose(value);

    private void OnMoney(long amount)
    {
        ShowCost();
        _changed?.Invoke(Value);
    }

    private void ShowCost()
    {
        foreach (var (node, price) in _priceNodes.Zip(_prices))
        {
            string total = Total(price).ToString("N0", CultureInfo.InvariantCulture);
            node.Find("Num")!.GetComponent<Text>()!.Content = Total(price) > OwnedOf(price.Currency) ? LabelTool.RedString(total) : total;
        }
    }
}
