/*
 * Lets the player browse the VIP levels and claim or buy what belongs to each. Two levels must be
 * kept apart: the one the role has, which drives the progress bar, and _showVipLevel, which drives
 * the rights, the gift, the parcel and the requests. Browsing and changes of the role's properties
 * both end in ShowVipInfo, which draws everything again. The buttons only send requests, and the
 * result shows once a property changes.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Shop;

/// <summary>Shows the VIP levels one by one. Each has a gift, and a parcel for gold.</summary>
public sealed class VIPRightPanel : PanelLogic
{
    private NodeCopies _rights = null!;
    /// <summary>
    /// The level being browsed, from 1 to MaxLevel. Level 0 has a rule but no page.
    /// </summary>
    private int _showVipLevel = 1;

    /// <summary>
    /// The position in this list is used as the level, so the table must be sorted by level and
    /// start with level 0.
    /// </summary>
    private static IReadOnlyList<VIPRule> Rules => TemplateManager.GetTemplateData<VipRuleData>()!.GetAll();

    /// <summary>
    /// With 11 rules the highest level is 10. At least two rules are needed, because Math.Clamp
    /// throws when its upper bound is below 1.
    /// </summary>
    private static int MaxLevel => Rules.Count - 1;

    protected override void OnInit()
    {
        _rights = new(Need("VipPrivileges"), Need("rightItemContainer"));
        BindButton(Need<Button>("CloseBtn"), HideSelf);
        BindButton(Need<Button>("gotBtn"), () =>
        {
            UIManager.CreatePanel<PayPanel>();
            HideSelf();
        });
        // The left arrow goes up a level and the right one down. ShowVipRight hides them by the
        // same rule, so change both places together.
        BindButton(Need<Button>("LeftSlip"), () => ChangeLevel(1));
        BindButton(Need<Button>("RightSlip"), () => ChangeLevel(-1));
        // The level is read at the click, so the request is for the level on screen at that
        // moment.
        BindButton(Need<Button>("GetBtn"),
            () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_PICK_VIP_GIFT, _showVipLevel),
            coolTime: 1);
        BindButton(Need<Button>("BuyBtn"),
            () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_BUY_VIP_ITEM, _showVipLevel), coolTime: 1);
    }

    protected override void OnRole(CRoleObject role)
    {
        // Starts at the role's own level; a player with level 0 sees level 1.
        _showVipLevel = Math.Clamp(role.VipLevel, 1, MaxLevel);
        foreach (string property in (ReadOnlySpan<string>)[ObjPropDefine.PropVipLevel, ObjPropDefine.PropTotalPay,
            ObjPropDefine.PropBoughtVipItem, ObjPropDefine.PropPickedVipItem])
            role.Changes(property).Add(this, _ => ShowVipInfo());
        ShowVipInfo();
    }

    protected override void OnClose(bool forceClose)
    {
        AwardCells.Recycle(Need("vipGetItemContainer"));
        AwardCells.Recycle(Need("vipBuyItemContainer"));
    }

    private void ChangeLevel(int step)
    {
        _showVipLevel = Math.Clamp(_showVipLevel + step, 1, MaxLevel);
        ShowVipInfo();
    }

    private void ShowVipInfo()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        // The sum needed for the next level, or for the top level once it is reached, so the index
        // never passes the end. With 46 paid and 100 required, 54 remain, the bar stands at 0.46
        // and the text reads 46/100.
        int ownLevel = Math.Clamp(role.VipLevel, 0, MaxLevel), paid = role.Get<Payments>().TotalPay,
            required = Rules[Math.Min(ownLevel + 1, MaxLevel)].UnlockPay;
        bool isLast = ownLevel >= MaxLevel;
        Need<Text>("CurrentVipLevel").Content = $"{ownLevel}";
        (Need("PayDesc").Active, Need("NextVipLevel").Active, Need("MaxLevel").Active) = (!isLast, !isLast, isLast);
        BindTextFormat(Need<Text>("PayDesc"), "VIPPanel_StatusDesc", Math.Max(0, required - paid));
        Need<Text>("NextVipLevel").Content = $"{ownLevel + 1}";
        // The check for 0 prevents a division by zero, and the cast keeps the fraction that
        // dividing whole numbers would drop.
        Need<Slider>("Slider").Value = isLast || required <= 0 ? 1 : Math.Min(1, (float)paid / required);
        Need<Text>("progressValue").Content = isLast ? $"{required}/{required}" : $"{paid}/{required}";
        BindTextFormat(Need<Text>("vipRight"), "VIPPanel_Right", $"VIP{_showVipLevel}");
        ShowVipRight();
        ShowVipGetItems(role.VipLevel, role.Get<Payments>());
    }

    private void ShowVipRight()
    {
        // The rights are separated by commas. One like "key:5" puts 5 into the text of that key;
        // one without exactly one colon is looked up as a whole.
        _rights.Show(Rules[_showVipLevel].VipDesc.Split(',', StringSplitOptions.RemoveEmptyEntries),
            static (node, right) => node.Find("VipRightDesc")!.GetComponent<Text>()!.Content =
                right.Split(':') is [var key, var value]
                    ? UtilTools.FormatWith(TextManager.GetUIString(key), UtilTools.FloatParse(value))
                    : TextManager.GetUIString(right));
        (Need("RightSlip").Active, Need("LeftSlip").Active) = (_showVipLevel > 1, _showVipLevel < MaxLevel);
    }

    private void ShowVipGetItems(int ownLevel, Payments payments)
    {
        // Both masks hold one bit per level. The shift comes before the &, so a mask of 2 means
        // that level 1 is done and level 2 isn't.
        bool isTaken = (payments.vipPickItem >> _showVipLevel & 1) != 0, isBought = (payments.BoughtVipItem >> _showVipLevel & 1) != 0;
        (Need("GetBtn").Active, Need("HaveGetBtn").Active, Need("BuyBtn").Active, Need("HaveBuyBtn").Active) =
            (!isTaken, isTaken, !isBought, isBought);
        // Buttons for levels above the player's own stay visible but can't be pressed.
        Need<Button>("GetBtn").Usable = Need<Button>("BuyBtn").Usable = ownLevel >= _showVipLevel;
        BindTextFormat(Need<Text>("vipGetItem"), "VIPPanel_GetItem", $"VIP{_showVipLevel}");
        BindTextFormat(Need<Text>("vipBuyItem"), "VIPPanel_BuyParcel", $"VIP{_showVipLevel}");
        Need<Text>("vipGetItemMoney").Content = $"{Rules[_showVipLevel].VipGetItemMoney}";
        AwardCells.Show(Need("vipGetItemContainer"), AwardManager.ConvertToList(Rules[_showVipLevel].Award));
        // A level may have no parcel. Its area is then hidden, and the method ends before any
        // price is read.
        TplVipItem? parcel = TemplateManager.GetTemplateData<VIPItemData>()?.Find(_showVipLevel);
        Need("Parcel").Active = parcel is not null;
        if (parcel is null)
            return;
        (Need<Text>("vipBuyItemMoneyNow").Content, Need<Text>("vipBuyItemMoney").Content) = ($"{parcel.Price}", $"{parcel.OriginalPrice}");
        // A price of 30 against 40 gives 25 percent off. Without an original price there is
        // nothing to divide by, so the label stays empty.
        string discount = parcel.OriginalPrice <= 0 ? "" : $"{100 - (100L * parcel.Price / parcel.OriginalPrice)}";
        Need<Text>("Discount").Content = discount.Length > 0
            ? UtilTools.FormatWith(TextManager.GetUIString("VipRight_Discount"), discount) : "";
        AwardCells.Show(Need("vipBuyItemContainer"), AwardManager.ConvertToList(parcel.Award));
    }
}
