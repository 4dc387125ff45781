using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.RedPacket;

/// <summary>The form for a red packet of the player's own: how much, for how many, and with which words.</summary>
[Layout("RedPacketPanel/Root/RedPacketPanel")]
public sealed class SubRPPanel : SubPanelLogic
{
    private static readonly string[] s_titles =
        ["RedPacketPanel_SendRedPacketWorld", "RedPacketPanel_SendRedPacketNation", "RedPacketPanel_SendRedPacketGuild"];

    private SendRPType _type;
    private Range _shares, _money;
    private int _curRPCount, _curConsumeCount;
    private bool _bNormalRP = true;

    private string Words
    {
        get => Need<InputField>("BG/ContentInputField").Text.Trim();
        set => Need<InputField>("BG/ContentInputField").Text = value;
    }

    private static string Greeting => TextManager.GetUIString("RedPacketPanel_DefaultText");

    public void Show(SendRPType type)
    {
        Open();
        _type = type;
        (_money, _shares) = (Range.Of(2 * (int)type), Range.Of(2 * (int)type + 1));
        OnConsumeValueChange(_money.Least);
        OnRPValueChange(_shares.Least);
        BindText("BG/Image/Title", TextManager.GetUIString(s_titles[(int)type]), isPath: true);
        BindTextFormat(Need<Text>("BG/PasswordTips"), "RedPacketPanel_PasswordTips", GameConfigManager.GetIntVal("PasswordRedPacketCost"));
        Words = Greeting;
        ChooseMode(isNormal: true);
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("BG/CountInputField/Add"), () => OnRPValueChange(_curRPCount + _shares.Step));
        BindButton(Need<Button>("BG/CountInputField/Dec"), () => OnRPValueChange(_curRPCount - _shares.Step));
        BindButton(Need<Button>("BG/ConsumeInputField/Add"), () => OnConsumeValueChange(_curConsumeCount + _money.Step));
        BindButton(Need<Button>("BG/ConsumeInputField/Dec"), () => OnConsumeValueChange(_curConsumeCount - _money.Step));
        BindButton(Need<Button>("BG/CountInputField"),
            () => NumInputPanel.ShowInputPanel(_shares.Least, _shares.Most, OnRPValueChange, false), ButtonAniType.none);
        BindButton(Need<Button>("BG/ConsumeInputField"),
            () => NumInputPanel.ShowInputPanel(_money.Least, _money.Most, OnConsumeValueChange, false), ButtonAniType.none);
        BindButton(Need<Button>("NormalToggle"), () => ChooseMode(isNormal: true));
        BindButton(Need<Button>("PasswordToggle"), () => ChooseMode(isNormal: false));
        BindButton(Need<Button>("BG/ConfirmBtn"), Confirm);
        BindButton(Node.GetComponent<Button>(), Hide, ButtonAniType.none);
        BindButton(Need<Button>("CloseBtn"), Hide);
    }

    private void OnRPValueChange(int value) => Need<Text>("BG/CountInputField/Text").Content = $"{_curRPCount = _shares.Fit(value)}";

    private void OnConsumeValueChange(int value) =>
        Need<Text>("BG/ConsumeInputField/Text").Content = $"{_curConsumeCount = _money.Fit(value):N0}";

    /// <summary>A greeting is no phrase, so it steps aside for one, which is typed at once.</summary>
    private void ChooseMode(bool isNormal)
    {
        _bNormalRP = isNormal;
        Need<Button>("NormalToggle").IsChosen = isNormal;
        Need<Button>("PasswordToggle").IsChosen = !isNormal;
        Need("BG/PasswordTips").Active = !isNormal;
        if (isNormal && Words.Length == 0)
            Words = Greeting;
        else if (!isNormal && Words == Greeting)
            Words = "";
        if (!isNormal)
            Need<InputField>("BG/ContentInputField").Focus();
    }

    private void Confirm()
    {
        if (FilterManager.IsContainFilterWords(Words))
            Tell("RedPacketPanel_FilterWord");
        else if (!_bNormalRP && Words.Length == 0)
            Tell("RedPacketPanel_InputPassword");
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
        RedPackets.OnLogicSendRedPacket(_type, _curConsumeCount, _curRPCount, _bNormalRP ? Words : "", _bNormalRP ? "" : Words);
        Hide();
    }

    /// <summary>What a row of the rules allows.</summary>
    private readonly record struct Range(int Least, int Most, int Step)
    {
        public static Range Of(int rule) =>
            TemplateManager.GetTemplateData<RedPacketRuleData>()?.Find(rule) is { } row && row.NumList.Split(',') is [var least, var most]
                ? new(UtilTools.IntParse(least), UtilTools.IntParse(most), row.Step)
                : Missing(rule);

        public int Fit(int value) => Math.Clamp(value, Least, Math.Max(Least, Most));

        private static Range Missing(int rule)
        {
            LogSystem.LogError("RedPacketRuleData Error ", rule);
            return default;
        }
    }
}
