/*
 * Shows the awards from the configuration and a button with two uses. IsEarned decides both its
 * label and its action, and a listener on the role's global flag keeps the label current while the
 * panel is open.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;

namespace Orrin.Client.Features;

/// <summary>The gift for the first payment. Its button takes the gift or, if there is none to take, opens the shop for gold.</summary>
public sealed class FirstPayPanel : PanelLogic
{
    /// <summary>
    /// False without a role, so the button then leads to the shop.
    /// </summary>
    private static bool IsEarned => ObjectManager.mRole?.Get<Payments>().HasFirstGift == true;

    protected override void OnInit()
    {
        BindButton(Need<Button>("CloseBtn"), HideSelf);
        BindButton(Need<Button>("RechargeBtn"), () =>
        {
            // Read again at the click, so the action follows the current flag and not the painted
            // label.
            if (IsEarned)
                Payments.OnFirstPayAward();
            else
                Purse.GotoPayShopPanel();
            HideSelf();
        });
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Changes(ObjPropDefine.PropPlayerGlobalFlag).Add(this, _ => ShowButton());
        ShowButton();
        AwardCells.Show(Need("AwardContent"), AwardManager.ConvertToList(GameConfigManager.GetStrVal("FirstPayAward") ?? ""));
    }

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("AwardContent"));

    private void ShowButton() =>
        Need<Text>("RechargeBtn/Text").Content = TextManager.GetString(IsEarned ? "AwardPanel_GetAward" : "VIPPanel_GoBtnText");
}
