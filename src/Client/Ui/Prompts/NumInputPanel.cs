using System.Numerics;
using Orrin.Engine.Platform;

namespace Orrin.Client.Ui;

/// <summary>A pad for typing a number. It reports each new value to the code that has opened it.</summary>
public sealed class NumInputPanel : PanelLogic
{
    private const float CentreFromEdge = 174;

    /// <summary>Null before the first input. Without any, the number stays the same.</summary>
    private int? _current;
    private int _min;
    private int _max;
    private Action<int>? _action;

    /// <summary>Opens the pad at an edge of the screen.</summary>
    /// <param name="_action">Called with each new value. The maximum is applied at once, the minimum when the player confirms.</param>
    /// <param name="firstDigit">A digit that the player has already typed.</param>
    [OpenWith]
    public static void ShowInputPanel(int min, int max, Action<int>? _action, bool isright = true, int? firstDigit = null) =>
        UIManager.CreatePanel<NumInputPanel>(pad =>
        {
            (pad._current, pad._min, pad._max, pad._action) = (null, min, max, _action);
            pad.Need<Text>("Number").Content = "";
            var anchor = new Vector2(isright ? 1 : 0, 0.5f);
            var box = pad.Need("BG").Area!;
            box.SetAnchors(anchor, anchor);
            box.AnchoredPosition = new(isright ? -CentreFromEdge : CentreFromEdge, 0);
            if (firstDigit is { } digit)
                pad.Type(digit);
        });

    internal static bool WasTyped(int digit) =>
        World.Current.Input.WasPressed(Key.D0 + digit) || World.Current.Input.WasPressed(digit == 0 ? Key.Pad0 : Key.Pad1 + digit - 1);

    protected override void OnInit()
    {
        for (int i = 0; i <= 9; i++)
        {
            int digit = i;
            BindButton($"{i}", () => Type(digit));
        }

        BindButton("Max", () => SetValue(_max));
        BindButton("Del", Delete);
        BindButton("Commit", Commit);
        BindButton("closeBtn", HideSelf);
        BindButton("CloseBtn", HideSelf);
    }

    /// <summary>Closes the pad with its owner. The digits of the keyboard click those of the pad.</summary>
    protected override void OnFrame()
    {
        if (_action?.Target is Component owner && owner.OrNull()?.Node.ActiveInTree != true)
        {
            HideSelf();
            return;
        }

        for (int digit = 0; digit <= 9; digit++)
            if (WasTyped(digit))
                TryClick(Need<Button>($"{digit}"));
        if (World.Input.WasPressed(Key.Backspace))
            TryClick(Need<Button>("Del"));
    }

    protected override void OnClose(bool forceClose) => _action = null;

    private static void ShowLimit(string key, int limit) =>
        SystemText.ShowMsgTips(UtilTools.FormatWith(TextManager.GetSysString(key), limit), PromptType.Style.OK);

    private void Type(int digit)
    {
        long value = (_current ?? 0) * 10L + digit;
        if (value > _max)
            ShowLimit("str_over_max", _max);
        SetValue((int)Math.Min(value, _max));
    }

    private void Delete()
    {
        if (_current is > 0 and var typed)
            SetValue(typed / 10);
    }

    private void Commit()
    {
        if (_current < _min && _action != null)
        {
            _action(_min);
            ShowLimit("str_over_min", _min);
        }

        HideSelf();
    }

    private void SetValue(int value)
    {
        _current = value;
        // The pad may cover the field for the number.
        Need<Text>("Number").Content = $"{value:N0}";
        _action?.Invoke(value);
    }
}
