namespace Orrin.Client.Features.Shop;

/// <summary>How many: a number with buttons for more and less, and a pad for typing it. It is never below 1.</summary>
[Layout("FastShopPanel/BG/Num")]
public sealed class QuantityPicker : UIBase
{
    private const int Step = 10;

    private int _most = 1;
    private Action<int>? _changed;
    private Func<long>? _mostTyped;

    public int Value { get; private set; } = 1;

    /// <summary>The largest number that may be chosen.</summary>
    public int Most
    {
        get => _most;
        set
        {
            _most = Math.Max(1, value);
            Choose(Value);
        }
    }

    /// <param name="mostTyped">What can be typed at most, where that is less than what can be chosen.</param>
    public void Init(Action<int> changed, Func<long>? mostTyped = null)
    {
        (_changed, _mostTyped) = (changed, mostTyped);
        BindButton(Need<Button>("Plus"), () => Choose(Value + 1));
        BindButton(Need<Button>("Minus"), () => Choose(Value - 1));
        BindButton(Need<Button>("btnAddTen"), () => Choose(Value + Step));
        BindButton(Need<Button>("InputField"), () => NumInputPanel.ShowInputPanel(1, (int)Math.Clamp(_mostTyped?.Invoke() ?? Most, 1, Most), Choose));
    }

    /// <summary>The pad goes with the window that it types into.</summary>
    protected override void OnDisabled() => UIManager.HidePanel<NumInputPanel>();

    public void Choose(int value)
    {
        Value = Math.Clamp(value, 1, Most);
        Need<Text>("InputField/Text").Content = $"{Value}";
        _changed?.Invoke(Value);
    }
}
