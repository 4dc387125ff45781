using System.Globalization;
using Orrin.Engine.Platform;
using static Orrin.Client.Features.Money.MoneyRecordData;

namespace Orrin.Client.Features.Money;

/// <summary>
/// How many: a number with buttons for more and less, and a pad for typing it. Whoever names a price has the picker show what so many cost,
/// red where the player hasn't got that much. Windows include Common/Quantity.xml for it, and Common/Cost.xml for the price.
/// </summary>
[Layout("Common/Quantity")]
public sealed class QuantityPicker : UIBase
{
    private const int Step = 10;

    private (CapitalType Currency, long Each)[] _prices = [];
    private Action<int>? _changed;
    private Func<long>? _mostTyped;
    private Node[] _costs = [];
    private int? _first;

    public int Value { get; private set; } = 1;

    public int Least { get; private set; } = 1;

    /// <summary>The largest number that may be chosen; at 0 there is nothing to choose.</summary>
    public int Most { get; private set; } = 1;

    /// <summary>Whether there is something to choose, and the player has what it costs.</summary>
    public bool CanPay => Value > 0 && Array.TrueForAll(_prices, price => Total(price) <= OwnedOf(price.Currency));

    /// <param name="changed">Hears each choice.</param>
    /// <param name="mostTyped">What can be typed at most, where that is less than what can be chosen.</param>
    public void Init(Action<int> changed, Func<long>? mostTyped = null)
    {
        (_changed, _mostTyped) = (changed, mostTyped);
        BindButton(Need<Button>("Plus"), () => Choose(Value + 1L));
        BindButton(Need<Button>("Minus"), () => Choose(Value - 1L));
        BindButton(Need<Button>("btnAddTen"), () => Choose((long)Value + Step));
        BindButton(Need<Button>("btnSubTen"), () => Choose((long)Value - Step));
        BindButton(Need<Button>("InputField"),
            () => NumInputPanel.ShowInputPanel(
                Least, (int)Math.Clamp(_mostTyped?.Invoke() ?? Most, Least, Most), Type, !IsAtRight, _first));
    }

    /// <summary>Sets what may be chosen. 0 to 0 leaves nothing.</summary>
    public void SetRange(int least, int most)
    {
        (Least, Most) = (Math.Min(least, most), most);
        foreach (var button in Node.Children)
            if (button.GetComponent<Button>() is { } control)
                control.Usable = most > 0;
        Choose(Value);
    }

    /// <summary>Shows the button "All", which chooses so many.</summary>
    public void OfferAll(Func<int> count)
    {
        Need("btnAll").Active = true;
        BindButton(Need<Button>("btnAll"), () => Choose(count()));
    }

    /// <summary>Shows what the chosen number costs, in one or two currencies, also while the player's money changes.</summary>
    /// <param name="place">An include of Common/Cost.xml.</param>
    public void SetPrices(Node place, params (CapitalType Currency, long Each)[] prices)
    {
        for (int i = 0; i < place.ChildCount; i++)
            place.GetChild(i).Active = i < prices.Length;
        SetPrices([.. place.Children], prices);
    }

    /// <summary>The same in places of the window's own, one for each price.</summary>
    public void SetPrices(Node[] places, params (CapitalType Currency, long Each)[] prices)
    {
        (_costs, _prices) = (places, prices);
        foreach (var (place, price) in places.Zip(prices))
            place.Find("Icon")!.GetComponent<UISprite>()!.spriteName = IconOf(price.Currency);

        foreach (CapitalType currency in (ReadOnlySpan<CapitalType>)[CapitalType.CAPITAL_Gold,
            .. prices.Select(static price => price.Currency)])
            ObjectManager.mRole?.Get<Purse>().moneyData.Amounts(currency).Add(this, OnMoney);
        ShowCost();
    }

    /// <summary>Chooses a number, or the nearest that may be.</summary>
    public void Choose(long value)
    {
        Value = (int)Math.Clamp(value, Least, Most);
        Need<Text>("InputField/Text").Content = $"{Value}";
        ShowCost();
        _changed?.Invoke(Value);
    }

    /// <summary>Whoever begins to type means this number: the pad opens, and has the first digit.</summary>
    protected override void OnFrame()
    {
        for (int digit = 0; digit <= 9; digit++)
        {
            if (!NumInputPanel.WasTyped(digit) || Node.GetComponentAbove<PanelLogic>() is not { IsLive: true } window)
                continue;
            _first = digit;
            window.TryClick(Need<Button>("InputField"));
            _first = null;
        }
    }

    /// <summary>There the pad would lie over the number and its price.</summary>
    private bool IsAtRight => Node.Area!.ToScreen(new(Node.Area.Rect.X, 0)).X > Screen.Width / 2;

    private static long OwnedOf(CapitalType currency) => ObjectManager.mRole?.Get<Purse>().moneyData.SpendableOf(currency) ?? 0;

    internal static string IconOf(CapitalType currency) =>
        currency is CapitalType.CAPITAL_Gold or CapitalType.CAPITAL_BIND_GOLD ? "buff_yuanbao" : Purse.GetCapitalIcon(currency);

    private long Total((CapitalType Currency, long Each) price) => Value * price.Each;

    private void Type(int value) => Choose(value);

    private void OnMoney(long amount)
    {
        ShowCost();
        _changed?.Invoke(Value);
    }

    private void ShowCost()
    {
        foreach (var (place, price) in _costs.Zip(_prices))
        {
            string total = Total(price).ToString("N0", CultureInfo.InvariantCulture);
            place.Find("Num")!.GetComponent<Text>()!.Content = Total(price) > OwnedOf(price.Currency) ? LabelTool.RedString(total) : total;
        }
    }
}
