using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Shop;

/// <summary>The VIP levels with their rights and gifts.</summary>
[Page(typeof(PayShoppingPanel), ShopPanelTab.VIP, "PayShopping_VIP", TabName = "VipTab", NodePath = "VIPMiddle")]
public sealed class VipPage : Page
{
    private const int FeaturedRightCount = 3;

    private static readonly Color s_missingColor = Color.FromBytes(63, 55, 71);
    private static readonly Color s_ownColor = Color.FromBytes(8, 113, 254);
    private static readonly Color s_nextColor = Color.FromBytes(37, 136, 56);

    private NodeCopies _levels = null!;
    private NodeCopies _headers = null!;
    private NodeCopies _rights = null!;
    private readonly Dictionary<Node, NodeCopies> _cells = [];
    private int _showVipLevel = 1;

    private static CRoleObject Role => ObjectManager.mRole!;

    private static IReadOnlyList<VIPRule> Rules => TemplateManager.GetTemplateData<VipRuleData>()!.GetAll();

    private static int MaxLevel => Rules.Count - 1;

    private static int OwnLevel => Math.Clamp(Role.VipLevel, 0, MaxLevel);

    protected internal override bool IsAvailable(CRoleObject role) => role.Get<Purse>().OpenCharge;

    protected override void OnInit()
    {
        _levels = new(Need("VipBtn01"), Need("vipBtnContainer"));
        _headers = new(Need("Haoxia0"), Need("vipContainer"));
        _rights = new(Need("VipRightTab"));
        BindButton(Need<Button>("gotBtn"), static () => PayShoppingPanel.Show(ShopPanelTab.Charge));
        BindButton(Need<Button>("allRightBtn"), () => ShowAll(true));
        BindButton(Need<Button>("closeAllRightBtn"), () => ShowAll(false));
        BindButton(Need<Button>("parcelBtn"), static () => UIManager.CreatePanel<VIPRightPanel>());
        BindButton(Need<Button>("GetBtn"),
            () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_PICK_VIP_GIFT, _showVipLevel),
            coolTime: 1);
        BindButton(Need<Button>("BuyBtn"), TakeDailyGift, coolTime: 1);
    }

    protected override void OnRole(CRoleObject role)
    {
        foreach (string property in (ReadOnlySpan<string>)[ObjPropDefine.PropVipExp,
            ObjPropDefine.PropVipPickedFlag, ObjPropDefine.PropPickedVipItem])
            role.Changes(property).Add(this, _ => ShowVipInfo());
        role.Changes(ObjPropDefine.PropVipLevel).Add(this, _ => ShowOwn());
        ShowAll(false);
        ShowOwn();
    }

    protected override void OnHide() => ReturnAwardCells();

    protected override void OnClose() => ReturnAwardCells();

    private void ReturnAwardCells()
    {
        AwardCells.Recycle(Need("vipGetItemContainer"));
        AwardCells.Recycle(Need("vipBuyItemContainer"));
    }

    private void TakeDailyGift()
    {
        if (_showVipLevel == Role.VipLevel)
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_PICK_VIP_DAY_AWARD);
        else
            ShowTipText("VipDayAward");
    }

    private void ShowOwn()
    {
        _showVipLevel = Math.Max(OwnLevel, 1);
        ShowVipInfo();
    }

    private void ShowVipInfo()
    {
        if (!IsOpened)
            return;
        _levels.Show([.. Enumerable.Range(1, MaxLevel)], (node, level) =>
        {
            node.Find("Text")!.GetComponent<Text>()!.Content = UtilTools.GetVipName(level);
            node.Find("redPoint")!.Active = Role.VipLevel >= level
                && (!HasTaken(level) || level == Role.VipLevel && Role.Get<Payments>().vipDayPickItem);
            var button = node.GetComponent<Button>()!;
            button.IsChosen = level == _showVipLevel;
            BindButton(button, () =>
            {
                _showVipLevel = level;
                ShowVipInfo();
            }, soundIndex: TabSound);
        });
        ShowStatus();
        ShowFeatured();
        ShowVipGetItems();
    }

    private static bool HasTaken(int level) => (Role.Get<Payments>().vipPickItem >> level & 1) != 0;

    private void ShowStatus()
    {
        int paid = Role.Get<Payments>().VipExp, target = Rules[OwnLevel < MaxLevel ? _showVipLevel : MaxLevel].UnlockPay;
        Need("VipImage").Active = OwnLevel > 0;
        Need<UISprite>("VipImage").spriteName = UtilTools.GetVipIconName(OwnLevel);
        (Need("notMaxLevel").Active, Need("MaxLevel").Active) = (OwnLevel < MaxLevel, OwnLevel >= MaxLevel);
        BindTextFormat(Need<Text>("PayDesc"), paid < target ? "VIPPanel_StatusDesc" : "VIPPanel_Reached", target - paid);
        Need<UISprite>("NextVipLevel").spriteName = UtilTools.GetVipIconName(_showVipLevel);
        Need<Slider>("Slider").Value = OwnLevel >= MaxLevel || target <= 0 ? 1 : Math.Min(1, (float)paid / target);
        Need<Text>("progressValue").Content = $"{paid}/{target}";
    }

    private void ShowFeatured()
    {
        string[] names = Entry("VIPRight_SpecialDisplayName"), descriptions = Entry("VIPRight_SpecialDisplayDesc"),
            icons = Rules[_showVipLevel].VipDesc.Split(',');
        for (int i = 0; i < FeaturedRightCount; i++)
        {
            Node block = Need("VipPrivileges").GetChild(i);
            block.Find("Main")!.GetComponent<Text>()!.Content = names.ElementAtOrDefault(i) ?? "";
            block.Find("MainDesc")!.GetComponent<Text>()!.Content = descriptions.ElementAtOrDefault(i) ?? "";
            block.Find("DiWen/Icon")!.GetComponent<UISprite>()!.spriteName = icons.ElementAtOrDefault(i) ?? "";
        }
        BindTextFormat(Need<Text>("vipRight"), "VIPPanel_Right", UtilTools.GetVipName(_showVipLevel));

        string[] Entry(string key) => TextManager.GetUIString(key).Split(';').ElementAtOrDefault(_showVipLevel - 1)?.Split(',') ?? [];
    }

    private void ShowVipGetItems()
    {
        bool isReached = Role.VipLevel >= _showVipLevel, isOwn = Role.VipLevel == _showVipLevel;
        bool isAvailable = Role.Get<Payments>().vipDayPickItem;
        (Need("GetBtn").Active, Need("HaveGetBtn").Active) = (isReached && !HasTaken(_showVipLevel), isReached && HasTaken(_showVipLevel));
        (Need("BuyBtn").Active, Need("HaveBuyBtn").Active) = (isOwn && isAvailable, isOwn && !isAvailable);
        BindTextFormat(Need<Text>("vipGetItem"), "VIPPanel_GetItem", UtilTools.GetVipName(_showVipLevel));
        BindTextFormat(Need<Text>("vipBuyItem"), "VIPPanel_BuyItem", UtilTools.GetVipName(_showVipLevel));
        AwardCells.Show(Need("vipGetItemContainer"), AwardManager.ConvertToList(Rules[_showVipLevel].Award));
        AwardCells.Show(Need("vipBuyItemContainer"), AwardManager.ConvertToList(Rules[_showVipLevel].DayAward, bSort: false));
    }

    private void ShowAll(bool isShown)
    {
        (Need("BG").Active, Need("AllRights").Active) = (!isShown, isShown);
        if (!isShown)
            return;
        _headers.Show([.. Enumerable.Range(0, MaxLevel + 1)], static (node, level) =>
        {
            var text = node.GetComponent<Text>()!;
            text.Content = UtilTools.GetVipName(level);
            text.Color = level == OwnLevel ? s_ownColor : Color.White;
        });
        _rights.Show(TemplateManager.GetTemplateData<VipRightData>()!.GetAll(), (node, right) =>
        {
            node.Find("Name")!.GetComponent<Text>()!.Content = right.Name;
            Node row = node.Find("righsConatienr")!;
            if (!_cells.TryGetValue(row, out NodeCopies? cells))
                _cells.Add(row, cells = new(row.Find("Cell")!, row));
            cells.Show([.. Enumerable.Range(0, MaxLevel + 1)], (cell, level) => ShowRight(cell, right, level));
        });
    }

    /// <summary>
    /// Shows the value of a right at a level, or whether the level has it. Improvements of the player's next level are green.
    /// </summary>
    private static void ShowRight(Node cell, TplVipRight right, int level)
    {
        float value = ValueOf(right, level);
        bool isOwn = level == OwnLevel, hasValues = right.Level == 0, isNext = level == OwnLevel + 1 && value > ValueOf(right, OwnLevel);
        var state = cell.Find("State")!.GetComponent<UISprite>()!;
        var number = cell.Find("Num")!.GetComponent<Text>()!;
        (state.Node.Active, number.Node.Active) = (!hasValues, hasValues);
        state.spriteName = value > 0 ? "fuhao03" : "fuhao02";
        state.Color = isOwn ? s_ownColor : isNext ? s_nextColor : hasValues || value > 0 ? Color.White : s_missingColor;
        number.Content = value.ToString(CultureInfo.InvariantCulture);
        number.Color = isOwn ? s_ownColor : isNext ? s_nextColor : Color.White;
        cell.Find("up")!.Active = isOwn && level < MaxLevel && ValueOf(right, level + 1) > value;
    }

    private static float ValueOf(TplVipRight right, int level)
        => right.Level != 0
            ? (level >= right.Level ? 1 : 0)
            : TemplateManager.GetTemplateData<VipRightData>()!.GetFloatVipMaxTimes(right.ID, level);
}
