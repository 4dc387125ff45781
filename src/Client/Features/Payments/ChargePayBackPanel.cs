/*
 * Fills its texts and the award cell from the amount and rebate type in Payments, when the role is
 * given. Taking the gold goes through a message box, whose callback sends the request to the
 * server.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features;

/// <summary>Offers the gold that is paid back for the player's payments. It can only be taken once.</summary>
public sealed class ChargePayBackPanel : PanelLogic
{
    private const int TakeRebateMessage = 5;

    /// <summary>
    /// Kept between calls, so that Show can work on the same cell and OnClose can give it back.
    /// </summary>
    private NormalItem? _cell;

    protected override void OnInit()
    {
        BindButton(Need<Button>("CancelBtn"), HideSelf);
        BindButton(Need<Button>("TryGetBtn"), () => SystemPrompt.ShowMsgBox(
            "", UtilTools.FormatWith(TextManager.GetUIString("ChargePayBackPanel_Desc005"), $"{Payments.backGoldNums:N0}"),
            PromptType.Style.CANCEL_OK,
            static _ => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GMCC_MSG, TakeRebateMessage), owner: this));
    }

    protected override void OnRole(CRoleObject role)
    {
        NormalItem.Show(ref _cell, Need("Awards"),
            new() { itemInfo = UtilsProp.GetItemInfo("CapitalSilver", 0), num = Payments.backGoldNums });
        // The number is part of the text keys: OLD is 1 and leads to ChargePayBackPanel_Title1, so
        // each type in use needs its own texts.
        int kind = (int)Payments.payRebateType;
        Need<Text>("Desc01").Content = TextManager.GetUIString($"ChargePayBackPanel_Title{kind}");
        Need<Text>("Desc02").Content = UtilTools.FormatWith(
            TextManager.GetUIString($"ChargePayBackPanel_Desc1_{kind}"), Text.Escape(role.Name));
        Need<Text>("Desc03").Content = TextManager.GetUIString($"ChargePayBackPanel_Desc2_{kind}");
        Need<Text>("Desc04").Content = TextManager.GetUIString($"ChargePayBackPanel_Desc3_{kind}");
    }

    protected override void OnClose(bool forceClose) => NormalItem.Recycle(ref _cell);
}
