/*
 * Shows the soul in the selected slot and sends the player's requests to insert, feed or advance
 * it. EquipPart calls ShowSlot, and the inherited Paint then calls ShowPiece, which picks a view
 * from the current soul and fills it. The handlers of the three main actions read the soul again,
 * check the cost through RunIfAffordable and hand the request to Forge, without changing the view
 * themselves. Instead, Repaint is subscribed to changes of the bag, the copper and the passive
 * skills.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// The soul in a slot. One of four views shows the next step: insert a soul, feed it, advance it to the next class, or nothing more.
/// </summary>
[Layout("CharacterMainPanel/AllPanel/Right/EquipPanel/EnchantingBottom")]
public sealed class EnchantPage : EquipPage
{
    /// <summary>
    /// These are node names under EnchantingPart and must match the names that ShowPiece chooses
    /// from. A view missing here would not be switched on or off.
    /// </summary>
    private static readonly string[] s_views = ["NoneEnchantPart", "PerfusePart", "UpdatePart", "MaxPart"];

    protected override (Node Upgrade, Node None) Parts => (Need("EnchantingPart"), Need("NoEnchantingPart"));

    /// <summary>
    /// Read anew on each access, so it follows Slot and the records. Null means that the slot has
    /// no soul yet.
    /// </summary>
    private EnchantingInfo? Soul => RoleEquipmentInfo.GetEnchantInfo(Slot);

    /// <summary>
    /// Three parents up from EnchantingBottom lead through EquipPanel and Right to AllPanel, where
    /// Left/EnchPreview begins. Moving this page's node in the layout breaks the path.
    /// </summary>
    private EnchantPreview Preview => Node.Parent!.Parent!.Parent!.FindChild("Left/EnchPreview")!.GetOrAddComponent<EnchantPreview>();

    /// <summary>What is fed to the soul: the common soul, or the first one for the slot.</summary>
    private EnchantingInfo? Food => Need<Toggle>("EnchantingPart/PerfusePart/CostPart/Left/Toggle").IsOn
        ? Forge.CommonSoul
        : Forge.GetFirstEnchantInfo(Slot);

    protected override void OnInit()
    {
        // The toggle decides what Food returns, so the cost of feeding has to be refreshed when it
        // changes.
        BindToggle(Need<Toggle>("EnchantingPart/PerfusePart/CostPart/Left/Toggle"), _ => OnEnchToggleCallBack());
        BindButton(Need<Button>("EnchantingPart/NoneEnchantPart/EnchantBtn"), OnEnchanting, coolTime: 0.5f);
        BindButton(Need<Button>("EnchantingPart/PerfusePart/perfuseBtn"), () => OnPerfuse(bNormal: true));
        BindButton(Need<Button>("EnchantingPart/PerfusePart/fastPerfuseBtn"), () => OnPerfuse(bNormal: false), coolTime: 0.5f);
        BindButton(Need<Button>("EnchantingPart/UpdatePart/perfuseBtn"), OnUpEnchant, coolTime: 0.5f);
        BindButton(Need<Button>("EnchantingPart/EffItemPart/EffItem"), () => Need("PopUp").Active = true);
        BindButton(Need<Button>("PopUp"), () => Need("PopUp").Active = false, ButtonAniType.none);
        BindButton(Need<Button>("EnchantingPart/PreviewBtn"), TogglePreview);
        Instance.Get<PackageDataView>()!.Changed.Add(this, Repaint);
    }

    protected override void OnOpen(params object?[] args)
    {
        // These records belong to the role, so they are looked up on opening, and without a role
        // nothing is subscribed. Copper affects the price texts, and the passive skills decide
        // whether the slot's skill counts as learned.
        ObjectManager.mRole?.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_COPPER).Add(this, Repaint);
        ObjectManager.mRole?.Get<Skills>().passiveSkillRecordData.Changed.Add(this, Repaint);
    }

    protected override void OnHide()
    {
        // The base recycles the item cells that ShowCell has put into this page's nodes.
        base.OnHide();
        Need("PopUp").Active = false;
        // Otherwise the preview would stay in place of the equipment slots after the player has
        // left this page.
        Preview.Hide();
    }

    protected override void ShowPiece(PackDataViewEquipmentItem piece)
    {
        ShowHeader(piece, "EnchantingPart/ItemPart/EquipPoint", "EnchantingPart/ItemPart/ItemName", "EnchantingPart/ItemPart/Lv");
        ShowEnchantEffInfo();
        // The order of the cases matters: a soul with both an iAdvanceSoul and a strUpItem gets
        // UpdatePart, so advancing comes before feeding. With neither, it has reached the end.
        string view = Soul switch
        {
            null => "NoneEnchantPart",
            { iAdvanceSoul.Length: > 0 } => "UpdatePart",
            { strUpItem.Length: > 0 } => "PerfusePart",
            _ => "MaxPart",
        };
        // Sets the other views too, since the previous slot may have left a different one active.
        foreach (string other in s_views)
            Node.FindChild($"EnchantingPart/{other}")!.Active = other == view;
        switch (view)
        {
            case "NoneEnchantPart":
                ShowNoneEnchInfo();
                break;
            case "PerfusePart":
                ShowEnchingInfo(Soul!);
                break;
            case "UpdatePart":
                ShowUpdateEnch(Soul!);
                break;
            default:
                ShowEnchantInfo(Soul, "EnchantingPart/MaxPart/CurItem");
                break;
        }
    }

    private void TogglePreview()
    {
        if (Preview.IsOpened)
            Preview.Hide();
        else
            Preview.Open();
    }

    /// <summary>
    /// Null if the table isn't loaded or has no such soul; ShowEnchantInfo then leaves its box as
    /// it is, and the loop in OnPerfuse ends.
    /// </summary>
    private static EnchantingInfo? SoulOf(string id) => TemplateManager.GetTemplateData<EnchantingData>()?.Find(id);

    private static string PropertiesOf(EnchantingInfo soul) =>
        string.Join('\n', UtilsProp.GetEnchantBaseProperty(soul).Select(UtilsProp.GetPropNameAndValue));

    /// <summary>Shows a soul's name and attributes in a box, and its cell if the box has one.</summary>
    private void ShowEnchantInfo(EnchantingInfo? soul, string box)
    {
        Node boxNode = Node.FindChild(box)!;
        if (soul is null)
            return;
        boxNode.FindChild("textName")!.GetComponent<Text>()!.Content = UtilsProp.GetColorName(soul);
        boxNode.FindChild("Prop")!.GetComponent<Text>()!.Content = PropertiesOf(soul);
        if (boxNode.FindChild("ItemPoint") is { } point)
            ShowCell(point, new() { itemInfo = soul, num = 1, showTip = true });
    }

    /// <summary>
    /// Offers the first soul for the slot. The button appears only if the role's level and the
    /// level of the slot's box are both high enough; otherwise a tip takes its place.
    /// </summary>
    private void ShowNoneEnchInfo()
    {
        Need<UISprite>("EnchantingPart/NoneEnchantPart/CurItem/EquipEmpty").spriteName = $"EquipFrame{Slot}";
        EnchantingInfo? first = Forge.GetFirstEnchantInfo(Slot);
        ShowEnchantInfo(first, "EnchantingPart/NoneEnchantPart/NextItem");
        RefreshEnchCost(first, 1, "EnchantingPart/NoneEnchantPart/CostItem/ItemPoint", "EnchantingPart/NoneEnchantPart/CostItem/Num");
        OnEnchMoneyCallBack(GameConfigManager.GetIntVal("EnchantCost"), "EnchantingPart/NoneEnchantPart/MoneyCost/Text");
        // Without a rule or a soul the requirement is 0.
        int strength = TemplateManager.GetTemplateData<SoulPosCfgData>()?.Find(Slot)?.NeedStrLvl ?? 0, level = first?.iLimitLevel ?? 0;
        // Without a role the comparison with null is false, so the level counts as not reached.
        bool isLevelReached = ObjectManager.mRole?.mLevel >= level,
            isReady = isLevelReached && RoleEquipmentInfo.GetEquipBoxLvByIndex(Slot) >= strength;
        (Need("EnchantingPart/NoneEnchantPart/EnchantBtn").Active, Need("EnchantingPart/NoneEnchantPart/Tip").Active) = (isReady, !isReady);
        // The tip names one requirement at a time, the role's level first. If the soul needs level
        // 50 and the role has 40, it shows 50. From level 50 on, it shows the box level that the
        // slot needs.
        BindTextFormat(Need<Text>("EnchantingPart/NoneEnchantPart/Tip"),
            isLevelReached ? "EnchantPanel_NoneTip" : "EnchantPanel_LevelTip", isLevelReached ? strength : level);
    }

    private void ShowEnchingInfo(EnchantingInfo soul)
    {
        ShowEnchantInfo(soul, "EnchantingPart/PerfusePart/CurItem");
        ShowEnchantInfo(SoulOf(soul.strUpItem), "EnchantingPart/PerfusePart/NextItem");
        int points = RoleEquipmentInfo.GetEnchantingCountByIndex(Slot);
        // With 30 points of 120 the slider stands at 0.25 and the text reads 30/120. Without the
        // cast, the integer division would give 0 until the soul is full.
        BindSliderAni(Need<Slider>("EnchantingPart/PerfusePart/Slider"), (float)points / soul.iUpAmount);
        Need<Text>("EnchantingPart/PerfusePart/Slider/Exp").Content = $"{points:N0}/{soul.iUpAmount:N0}";
        // Food depends on the slot as well as on the toggle, so the cost is refreshed here even if
        // the toggle hasn't moved.
        OnEnchToggleCallBack();
        OnEnchMoneyCallBack(GameConfigManager.GetIntVal("PerfuseCost"), "EnchantingPart/PerfusePart/CostPart/MoneyCost/Text");
    }

    private void ShowUpdateEnch(EnchantingInfo soul)
    {
        ShowEnchantInfo(soul, "EnchantingPart/UpdatePart/CurItem");
        ShowEnchantInfo(SoulOf(soul.iAdvanceSoul), "EnchantingPart/UpdatePart/NextItem");
        // The cost is written as item and count, so "1001,5" means five of item 1001. Text of
        // another form leaves the item cost as it was, and OnUpEnchant then sends nothing.
        if (soul.iAdvanceItem.Split(',') is [var item, var count])
            RefreshEnchCost(UtilsProp.GetItemInfo(item, 0), TemplateUtilTools.IntParse(count),
                "EnchantingPart/UpdatePart/ItemCost/ItemPoint",
                "EnchantingPart/UpdatePart/ItemCost/Text");
        OnEnchMoneyCallBack(soul.iUpLevelCost, "EnchantingPart/UpdatePart/MoneyCost/Text");
    }

    private void OnEnchToggleCallBack()
    {
        // The toggle can call this too, so nothing is refreshed while the page is neither opened
        // nor active.
        if (IsOpened || Node.Active)
            RefreshEnchCost(Food, 1,
                "EnchantingPart/PerfusePart/CostPart/ItemCost/ItemPoint", "EnchantingPart/PerfusePart/CostPart/ItemCost/Text");
    }

    private void RefreshEnchCost(ItemInfo? item, int needed, [NodeName] string place, [NodeName(typeof(Text))] string label)
    {
        // Food and the first soul for the slot can be null. The cost row then keeps its contents.
        if (item is null)
            return;
        int owned = Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(item.strID);
        Need<Text>(label).Content = UtilTools.BuildConsumeString(owned, needed);
        ShowCell(Need(place), new() { itemInfo = item, showLink = true, bEnough = owned > 0 });
    }

    private void OnEnchMoneyCallBack(int cost, [NodeName(typeof(Text))] string label) =>
        Need<Text>(label).Content = PriceRow.TextOf(CapitalType.CAPITAL_COPPER, cost);

    private void OnEnchanting()
    {
        // The action below may run only after a purchase, when Slot may already be another one.
        // The local keeps the slot for which the button was pressed.
        int slot = Slot;
        if (Soul is not null || Forge.GetFirstEnchantInfo(slot) is not { } first)
            return;
        // Nothing is sent if there is no role by then or the bag gives no index above 0 for the
        // soul.
        RunIfAffordable(GameConfigManager.GetIntVal("EnchantCost"), first.strID, 1, () =>
        {
            // Looked up here, as the item may have moved, or was bought only now.
            if (ObjectManager.mRole?.Get<Bag>().GetIndexByItemId(first.strID) is > 0 and var index)
                Forge.OnLogicEnchanting(index, slot);
        });
    }

    /// <summary>Feeds the soul with one other, or with as many from the bag as it still needs in its class.</summary>
    private void OnPerfuse(bool bNormal)
    {
        // The slot, the food and the count are fixed here, so a later change of slot or toggle
        // doesn't alter a request that waits for the shop.
        int slot = Slot;
        if (Soul is not { } soul || Food is not { } food)
            return;
        int count = 1;
        if (!bNormal)
        {
            // Starts below zero by the points already fed, then adds the iUpAmount of the souls
            // along the strUpItem chain. With 30 points and steps of 100 and 200, 270 are missing.
            // The chain has to end in a soul without a strUpItem, or the loop would not stop.
            int missing = -RoleEquipmentInfo.GetEnchantingCountByIndex(slot);
            for (EnchantingInfo? step = soul; step is { strUpItem.Length: > 0 }; step = SoulOf(step.strUpItem))
                missing += step.iUpAmount;
            int owned = Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(food.strID);
            // For 270 missing points and food worth 50, 5.4 is rounded up to 6. With four in the
            // bag the count is 4; with none it is still 1, so that RunIfAffordable can lead to the
            // shop. The inner Max prevents a division by zero.
            count = Math.Max(1, Math.Min(owned, (int)MathF.Ceiling((float)missing / Math.Max(1, food.iSoulPoint))));
        }
        // The copper price is per soul fed: a count of 4 costs four times PerfuseCost.
        RunIfAffordable(GameConfigManager.GetIntVal("PerfuseCost") * count, food.strID, count,
            () => Forge.OnLogicPerfusion(slot, food.strID, count));
    }

    private void OnUpEnchant()
    {
        int slot = Slot;
        // Checks the soul again at the press, because it may no longer be the one that was
        // painted.
        if (Soul is { iAdvanceSoul.Length: > 0 } soul && soul.iAdvanceItem.Split(',') is [var item, var count])
            RunIfAffordable(soul.iUpLevelCost, item, TemplateUtilTools.IntParse(count), () => Forge.OnLogicUpEnchant(slot));
    }

    /// <summary>Shows the skill that the role can learn from the slot's souls, with its requirements.</summary>
    private void ShowEnchantEffInfo()
    {
        if (TemplateManager.GetTemplateData<SoulPosCfgData>()?.Find(Slot) is not { } rule || ObjectManager.mRole is not { } role)
            return;
        // The lists hold one value per job, and jobs count from 1: job 2 gets "b" from "a,b,c". A
        // job outside the list gets an empty string.
        string ForCareer(string list) => list.Split(',').ElementAtOrDefault(role.job - 1) ?? "";
        bool isLearned = role.Get<Skills>().passiveSkillRecordData.HasKey(rule.SkillOf(role.job));
        UISprite icon = Need<UISprite>("EnchantingPart/EffItemPart/EffItem");
        (icon.spriteName, icon.Color) = (ForCareer(rule.SoulSkillIcon), isLearned ? Color.White : new Color(1, 1, 1, 0.4f));
        Need<Text>("PopUp/BG/Name").Content = TextManager.GetNameString(ForCareer(rule.SoulSkillName)) ?? "";
        Need<Text>("PopUp/BG/Desc").Content = TextManager.GetNameString(ForCareer(rule.SoulSkillDesc)) ?? "";
        (Need("EnchantingPart/EffItemPart/EffPart").Active, Need("EnchantingPart/EffItemPart/Learned").Active) = (!isLearned, isLearned);
        // A learned skill has no open conditions, and EffPart is already hidden. NeedItem is split
        // at a colon, unlike iAdvanceItem: "1001:5" asks for five of item 1001.
        if (isLearned || rule.NeedItem.Split(':') is not [var id, var needed] || UtilsProp.GetItemInfo(id, 0) is not { } item)
            return;

        // Without a soul the comparison with null is false, so the skill isn't ready.
        bool isReady = Soul?.iSoulClass >= rule.NeedSoulStep,
            isEnough = role.Get<Bag>().GetItemCountByItemId(id) >= TemplateUtilTools.IntParse(needed);
        BindTextFormat(Need<Text>("EnchantingPart/EffItemPart/EffPart/Condition1"), "EnchantPanel_EffTip2",
            Mark($"{rule.NeedSoulStep}", isReady));
        BindTextFormat(Need<Text>("EnchantingPart/EffItemPart/EffPart/Condition2"), "EnchantPanel_EffTip3",
            Mark($"{UtilsProp.GetName(item)} × {needed}", isEnough));
        // Only the soul's class decides whether the button appears. Missing items change its text
        // and what it does.
        Need("EnchantingPart/EffItemPart/EffPart/Btn").Active = isReady;
        BindText(Need<Text>("EnchantingPart/EffItemPart/EffPart/Btn/Text"), isEnough ? "EnchantPanel_Active" : "EnchantPanel_Get");
        int slot = Slot;
        // Bound again on each paint that gets here, because the handler keeps the slot, item and
        // isEnough of that paint. With enough items it activates the skill; otherwise it opens the
        // item's tip.
        BindButton(Need<Button>("EnchantingPart/EffItemPart/EffPart/Btn"), () =>
        {
            if (isEnough)
                Forge.OnLogicActiveEnchEff(slot);
            else
                UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(item, withTip: true));
        });

        static string Mark(string text, bool isMet) => isMet ? LabelTool.BlueString(text) : LabelTool.RedString(text);
    }
}
