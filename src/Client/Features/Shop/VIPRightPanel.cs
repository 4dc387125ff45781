using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Shop;

/// <summary>Leafs through the VIP levels: each has a gift, and a parcel for gold.</summary>
public sealed class VIPRightPanel : PanelLogic
{
    private NodeCopies _rights = null!;
    private int _showVipLevel = 1;

    private static IReadOnlyList<VIPRule> Rules => TemplateManager.GetTemplateData<VipRuleData>()!.GetAll();

    private static int Last => Rules.Count - 1;

    protected override void OnInit()
    {
        _rights = new(Need("VipPrivileges"), Need("rightItemContainer"));
        BindButton(Need<Button>("CloseBtn"), HideSelf);
        BindButton(Need<Button>("gotBtn"), () =>
        {
            UIManager.CreatePanel<PayPanel>();
            HideSelf();
        });
        BindButton(Need<Button>("LeftSlip"), () => Leaf(1));
        BindButton(Need<Button>("RightSlip"), () => Leaf(-1));
        BindButton(Need<Button>("GetBtn"),
            () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_PICK_VIP_GIFT, _showVipLevel),
            coolTime: 1);
        BindButton(Need<Button>("BuyBtn"),
            () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_BUY_VIP_ITEM, _showVipLevel), coolTime: 1);
    }

    protected override void OnRole(CRoleObject role)
    {
        _showVipLevel = Math.Clamp(role.VipLevel, 1, Last);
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

    private void Leaf(int step)
    {
        _showVipLevel = Math.Clamp(_showVipLevel + step, 1, Last);
        ShowVipInfo();
    }

    private void ShowVipInfo()
    {
        if (ObjectManager.mRole is not { } role)
            return;
        int own = Math.Clamp(role.VipLevel, 0, Last), paid = role.Get<Payments>().TotalPay, need = Rules[Math.Min(own + 1, Last)].UnlockPay;
        bool isLast = own >= Last;
        Need<Text>("CurrentVipLevel").Content = $"{own}";
        (Need("PayDesc").Active, Need("NextVipLevel").Active, Need("MaxLevel").Active) = (!isLast, !isLast, isLast);
        BindTextFormat(Need<Text>("PayDesc"), "VIPPanel_StatusDesc", Math.Max(0, need - paid));
        Need<Text>("NextVipLevel").Content = $"{own + 1}";
        Need<Slider>("Slider").Value = isLast || need <= 0 ? 1 : Math.Min(1, (float)paid / need);
        Need<Text>("progressValue").Content = isLast ? $"{need}/{need}" : $"{paid}/{need}";
        BindTextFormat(Need<Text>("vipRight"), "VIPPanel_Right", $"VIP{_showVipLevel}");
        ShowVipRight();
        ShowVipGetItems(role.VipLevel, role.Get<Payments>());
    }

    private void ShowVipRight()
    {
        _rights.Show(Rules[_showVipLevel].VipDesc.Split(',', StringSplitOptions.RemoveEmptyEntries),
            static (node, right) => node.Find("VipRightDesc")!.GetComponent<Text>()!.Content =
                right.Split(':') is [var key, var value]
                    ? UtilTools.FormatWith(TextManager.GetUIString(key), UtilTools.FloatParse(value))
                    : TextManager.GetUIString(right));
        (Need("RightSlip").Active, Need("LeftSlip").Active) = (_showVipLevel > 1, _showVipLevel < Last);
    }

    private void ShowVipGetItems(int own, Payments payments)
    {
        bool isTaken = (payments.vipPickItem >> _showVipLevel & 1) != 0, isBought = (payments.BoughtVipItem >> _showVipLevel & 1) != 0;
        (Need("GetBtn").Active, Need("HaveGetBtn").Active, Need("BuyBtn").Active, Need("HaveBuyBtn").Active) =
            (!isTaken, isTaken, !isBought, isBought);
        Need<Button>("GetBtn").Usable = Need<Button>("BuyBtn").Usable = own >= _showVipLevel;
        BindTextFormat(Need<Text>("vipGetItem"), "VIPPanel_GetItem", $"VIP{_showVipLevel}");
        BindTextFormat(Need<Text>("vipBuyItem"), "VIPPanel_BuyParcel", $"VIP{_showVipLevel}");
        Need<Text>("vipGetItemMoney").Content = $"{Rules[_showVipLevel].VipGetItemMoney}";
        AwardCells.Show(Need("vipGetItemContainer"), AwardManager.ConvertToList(Rules[_showVipLevel].Award));
        TplVipItem? parcel = TemplateManager.GetTemplateData<VIPItemData>()?.Find(_showVipLevel);
        Need("Parcel").Active = parcel is not null;
        if (parcel is null)
            return;
        (Need<Text>("vipBuyItemMoneyNow").Content, Need<Text>("vipBuyItemMoney").Content) = ($"{parcel.Price}", $"{parcel.OriginalPrice}");
        string share = parcel.OriginalPrice <= 0 ? "" : $"{100 - (100L * parcel.Price / parcel.OriginalPrice)}";
        Need<Text>("Discount").Content = share.Length > 0 ? UtilTools.FormatWith(TextManager.GetUIString("VipRight_Discount"), share) : "";
        AwardCells.Show(Need("vipBuyItemContainer"), AwardManager.ConvertToList(parcel.Award));
    }
}
