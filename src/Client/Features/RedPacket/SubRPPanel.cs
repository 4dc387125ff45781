/*
 * Collects the value, share count and text of a new red packet and passes them to RedPackets. Show
 * reads the limits for the packet type and resets the form. The step buttons and the number pad
 * then go through the same two change methods, which clamp, store and display a number in one
 * step. Confirm checks the text first and the money second. Send runs directly when the money is
 * there, and is also handed to the purse as a callback.
 */
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.RedPacket;

/// <summary>The form for a new red packet: its value, the number of shares, and the greeting or phrase.</summary>
[Layout("RedPacketPanel/Root/RedPacketPanel")]
public sealed class SubRPPanel : SubPanelLogic
{
    /// <summary>
    /// Indexed by the number of the SendRPType, so the order has to follow that enum. A type
    /// outside 0 to 2 would throw in Show.
    /// </summary>
    private static readonly string[] s_titles =
        ["RedPacketPanel_SendRedPacketWorld", "RedPacketPanel_SendRedPacketNation", "RedPacketPanel_SendRedPacketGuild"];

    private SendRPType _type;
    private Limits _countLimits, _valueLimits;
    private int _curRPCount, _curConsumeCount;
    private bool _bNormalRP = true;

    private string Message
    {
        get => Need<InputField>("BG/ContentInputField").Text.Trim();
        set => Need<InputField>("BG/ContentInputField").Text = value;
    }

    private static string DefaultGreeting => TextManager.GetUIString("RedPacketPanel_DefaultText");

    public void Show(SendRPType type)
    {
        Open();
        _type = type;
        (_valueLimits, _countLimits) = (Limits.Read(2 * (int)type), Limits.Read(2 * (int)type + 1));
        // Both calls clamp against the limits, so these have to be read first. The form opens at
        // the minimum of each.
        OnConsumeValueChange(_valueLimits.Min);
        OnRPValueChange(_countLimits.Min);
        BindText("BG/Image/Title", TextManager.GetUIString(s_titles[(int)type]), isPath: true);
        BindTextFormat(Need<Text>("BG/PasswordTips"), "RedPacketPanel_PasswordTips", GameConfigManager.GetIntVal("PasswordRedPacketCost"));
        Message = DefaultGreeting;
        ChooseMode(isNormal: true);
    }

    protected override void OnInit()
    {
        // The handlers read the fields when they are clicked, so limits loaded by a later Show
        // apply without binding the buttons again.
        BindButton(Need<Button>("BG/CountInputField/Add"), () => OnRPValueChange(_curRPCount + _countLimits.Step));
        BindButton(Need<Button>("BG/CountInputField/Dec"), () => OnRPValueChange(_curRPCount - _countLimits.Step));
        BindButton(Need<Button>("BG/ConsumeInputField/Add"), () => OnConsumeValueChange(_curConsumeCount + _valueLimits.Step));
        BindButton(Need<Button>("BG/ConsumeInputField/Dec"), () => OnConsumeValueChange(_curConsumeCount - _valueLimits.Step));
        BindButton(Need<Button>("BG/CountInputField"),
            () => NumInputPanel.ShowInputPanel(_countLimits.Min, _countLimits.Max, OnRPValueChange, false), ButtonAniType.none);
        BindButton(Need<Button>("BG/ConsumeInputField"),
            () => NumInputPanel.ShowInputPanel(_valueLimits.Min, _valueLimits.Max, OnConsumeValueChange, false), ButtonAniType.none);
        BindButton(Need<Button>("NormalToggle"), () => ChooseMode(isNormal: true));
        BindButton(Need<Button>("PasswordToggle"), () => ChooseMode(isNormal: false));
        BindButton(Need<Button>("BG/ConfirmBtn"), Confirm);
        BindButton(Node.GetComponent<Button>(), Hide, ButtonAniType.none);
        BindButton(Need<Button>("CloseBtn"), Hide);
    }

    /// <summary>
    /// The assignment inside the text stores the clamped number, so the field and the label can't
    /// differ. With a minimum of 5 and a step of 1, lowering 5 gives 4, which is stored and shown
    /// as 5.
    /// </summary>
    private void OnRPValueChange(int value) => Need<Text>("BG/CountInputField/Text").Content = $"{_curRPCount = _countLimits.Clamp(value)}";

    private void OnConsumeValueChange(int value) =>
        Need<Text>("BG/ConsumeInputField/Text").Content = $"{_curConsumeCount = _valueLimits.Clamp(value):N0}";

    /// <summary>For a packet with a phrase, the default greeting is removed, and the player can type the phrase at once.</summary>
    private void ChooseMode(bool isNormal)
    {
        _bNormalRP = isNormal;
        Need<Button>("NormalToggle").IsChosen = isNormal;
        Need<Button>("PasswordToggle").IsChosen = !isNormal;
        Need("BG/PasswordTips").Active = !isNormal;
        // Only an empty field or the untouched greeting is replaced, so the player's own text
        // survives a change of mode. Message is trimmed, so a field with only spaces counts as
        // empty.
        if (isNormal && Message.Length == 0)
            Message = DefaultGreeting;
        else if (!isNormal && Message == DefaultGreeting)
            Message = "";
        if (!isNormal)
            Need<InputField>("BG/ContentInputField").Focus();
    }

    private void Confirm()
    {
        // The text is checked before the money, so the player is only sent to get money for a
        // packet whose text is acceptable. The gold check applies only to a packet with a phrase.
        // A shortage of gold closes the form, while a shortage of copper leaves it open.
        if (FilterManager.IsContainFilterWords(Message))
            ShowTipText("RedPacketPanel_FilterWord");
        else if (!_bNormalRP && Message.Length == 0)
            ShowTipText("RedPacketPanel_InputPassword");
        else if (ObjectManager.mRole?.Get<Purse>() is not { } purse)
            return;
        else if (!_bNormalRP
            && !purse.HaveEnoughMoney(CapitalType.CAPITAL_Gold, GameConfigManager.GetIntVal("PasswordRedPacketCost"),
                jumpTo: true, Send, showTip: true))
            Hide();
        else if (purse.HaveEnoughMoney(CapitalType.CAPITAL_COPPER, _curConsumeCount, jumpTo: true, Send, showTip: true))
            Send();
    }

    private void Send()
    {
        // The same input field serves as greeting or phrase, and the other argument stays empty.
        // The detail window tells the two kinds apart by whether the phrase is empty.
        RedPackets.OnLogicSendRedPacket(_type, _curConsumeCount, _curRPCount, _bNormalRP ? Message : "", _bNormalRP ? "" : Message);
        Hide();
    }

    /// <summary>The limits of a value, from a row of the rules.</summary>
    private readonly record struct Limits(int Min, int Max, int Step)
    {
        /// <summary>
        /// The row must hold exactly two numbers with a comma between them: "10,500" gives a
        /// minimum of 10 and a maximum of 500. A missing table, a missing row or another number of
        /// parts is logged and gives limits of 0, which hold the value at 0.
        /// </summary>
        public static Limits Read(int rule) =>
            TemplateManager.GetTemplateData<RedPacketRuleData>()?.Find(rule) is { } row && row.NumList.Split(',') is [var min, var max]
                ? new(UtilTools.IntParse(min), UtilTools.IntParse(max), row.Step)
                : LogMissing(rule);

        /// <summary>
        /// Math.Clamp throws if the minimum is above the maximum. With a minimum of 5 and a maximum
        /// of 3, the upper bound becomes 5 and the result is 5.
        /// </summary>
        public int Clamp(int value) => Math.Clamp(value, Min, Math.Max(Min, Max));

        private static Limits LogMissing(int rule)
        {
            LogSystem.LogError("RedPacketRuleData Error ", rule);
            return default;
        }
    }
}
