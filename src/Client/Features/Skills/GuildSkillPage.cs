/*
 * Shows the guild's skills in a ring and lets the player learn the next level of the chosen one.
 * OnInit builds the ring once from the table; after that, Redraw updates the marks on it and
 * ShowChosen fills in the details. Changes of money, items, skill levels or the guild's list all
 * lead to Redraw, so Learn only has to send its request. The row of the current level holds the
 * price of the next one, and a missing row marks the end.
 */
using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features;

/// <summary>The skills that the player's guild teaches, in a ring, and the details of the selected one.</summary>
[Layout("SkillPanel/Root/GuildSkill")]
public sealed class GuildSkillPage : SubPanelLogic
{
    /// <summary>
    /// The limit for a skill that the guild's list doesn't contain, for instance before the list
    /// has arrived.
    /// </summary>
    private const int DefaultMaxLevel = 30;
    private const float RingRadius = 168;

    /// <summary>
    /// The ring's nodes by skill id, filled once in OnInit.
    /// </summary>
    private readonly Dictionary<int, Node> _ring = [];
    /// <summary>
    /// The id of the selected skill. It must occur in Rows, since ShowChosen looks it up with
    /// First, which throws if there is no match.
    /// </summary>
    private int _chosen;
    private NormalItem? _costItem;

    private static GuildLife Guild => ObjectManager.mRole!.Get<GuildLife>();

    private static MoneyRecordData Money => ObjectManager.mRole!.Get<Purse>().moneyData;

    private static IReadOnlyList<GuildSkillInfoTpl> Rows => TemplateManager.GetTemplateData<GuildSkillInfoData>()?.GetAll() ?? [];

    protected override void OnInit()
    {
        BindButton(Need<Button>("BtnFunc"), Learn, coolTime: 0.3f);
        BindButton(Need<Button>("AskMaster"), static () => SystemPrompt.ShowMsgBox(
            TextManager.GetUIString("UI_Tips"), TextManager.GetUIString("GuildBuildCallMaster5"), PromptType.Style.CANCEL_OK, static _ =>
            {
                GuildLife.OnLogicGuildAddPetition(GuildPetitionType.GUILD_PETITION_TYPE_SHU_YUAN);
                ShowTipText("Team_CallInfoAddSuccess");
            }));
        // Item counts can change while the page is hidden; Redraw returns early then.
        Instance.Get<PackageDataView>()!.Changed.Add(this, _ => Redraw());
        // Spreads the skills evenly over a full turn: with four rows they stand at 0, 90, 180 and
        // 270 degrees.
        for (int i = 0; i < Rows.Count; i++)
            AddToRing(Rows[i], MathF.Tau * i / Rows.Count);
    }

    protected override void OnOpen(params object?[] args)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        Guild.guildSkillListCallBack.Add(this, OnSkillList);
        role.Get<Skills>().passiveSkillRecordData.guildSkillUpgrade.Add(this, _ => Redraw());
        Money.Amounts(CapitalType.CAPITAL_COPPER).Add(this, _ => Redraw());
        Money.Amounts(CapitalType.CAPITAL_GUILD_CURRENCY).Add(this, _ => Redraw());
        // The page is drawn at once from what is known, and again by OnSkillList when the guild's
        // list arrives.
        GuildLife.OnLogicRequestGuildSkills();
        Choose(Rows[0].SkillID);
    }

    protected override void OnHide() => NormalItem.Recycle(ref _costItem);

    /// <summary>
    /// The called method's name sounds like a yes or no, but its result is used as the level, with
    /// 0 for a skill not learned.
    /// </summary>
    private static int LevelOf(int skill) => ObjectManager.mRole!.Get<Skills>().passiveSkillRecordData.IsActiveGuildSkill($"{skill}");

    private static GuildSkillLevelTpl? LevelRow(int skill, int level) =>
        TemplateManager.GetTemplateData<GuildSkillLevelData>()?.GetGuildSkillLevelTpl(skill, level);

    private static int MaxLevelOf(int skill) => Guild.dicGuildSkills.GetValueOrDefault(skill)?.skillLevel ?? DefaultMaxLevel;

    /// <summary>
    /// A level without a row lies past the last one, so the text for the maximum is shown instead.
    /// </summary>
    private static string DescribeLevel(int skill, int level) =>
        LevelRow(skill, level) is { } row
            ? UtilTools.SkillDesc(row.Desc, $"{skill}_{level}")
            : TextManager.GetUIString("GuildInfoPanelSkillMax") ?? "";

    private void OnSkillList(GuildLife guild) => Redraw();

    private void AddToRing(GuildSkillInfoTpl row, float angle)
    {
        Node item = Need("GuildSkillItem").Copy(Need("Ring"));
        (item.Name, item.Active) = ($"{row.SkillID}", true);
        // Sine gives x and cosine y, so the first skill stands at (0, 168) and one a quarter turn
        // on at (168, 0).
        item.Area!.AnchoredPosition = new Vector2(MathF.Sin(angle), MathF.Cos(angle)) * RingRadius;
        item.FindChild("SkillIcon")!.GetComponent<UISprite>()!.spriteName = row.Icon;
        BindButton(item.FindChild("Item")!.GetComponent<Button>(), () => Choose(row.SkillID));
        _ring[row.SkillID] = item;
    }

    private void Choose(int skill)
    {
        _chosen = skill;
        Redraw();
    }

    private void Redraw()
    {
        // The subscriptions can call this while the page is hidden or without a role, and the code
        // below needs both.
        if (!Node.ActiveInTree || ObjectManager.mRole is null)
            return;
        foreach (var (skill, item) in _ring)
        {
            bool isOpen = Guild.CheckSkillUnLock(skill);
            item.FindChild("Lock")!.Active = !isOpen;
            item.FindChild("Select")!.Active = skill == _chosen;
            item.FindChild("redPoint")!.Active = GuildSkillRedPointTipper.CanLearn(ObjectManager.mRole, skill);
            // The level is left blank for locked skills and for those at 0.
            item.FindChild("Level")!.GetComponent<Text>()!.Content = isOpen && LevelOf(skill) is > 0 and var level ? $"Lv.{level}" : "";
        }
        ShowChosen();
    }

    private void ShowChosen()
    {
        bool isOpen = Guild.CheckSkillUnLock(_chosen);
        // A locked skill counts as level 0 here, whatever level the player has in it.
        int level = isOpen ? LevelOf(_chosen) : 0;
        GuildSkillInfoTpl row = Rows.First(row => row.SkillID == _chosen);
        // At level 3, the price comes from row 3 and the next description from row 4. A row for
        // level 0 is therefore needed to show the price of the first level.
        GuildSkillLevelTpl? current = LevelRow(_chosen, level), next = LevelRow(_chosen, level + 1);
        Need<UISprite>("ChosenIcon").spriteName = row.Icon;
        Need<Text>("SkillName").Content = TextManager.GetNameString($"{_chosen}_Name") ?? "";
        BindTextFormat(Need<Text>("SkillLeveLimit"), "GuildSkillLimit", MaxLevelOf(_chosen));
        Need<Text>("SkillLevel").Content = $"Lv.{level}";
        Need<Text>("NextLevel").Content = next is null ? TextManager.GetUIString("GuildInfoPanelSkillMax") ?? "" : $"Lv.{level + 1}";
        Need<Text>("CurSkillDesc").Content = level == 0 ? TextManager.GetUIString("SkillPanel_NotActive") ?? ""
            : DescribeLevel(_chosen, level);
        Need<Text>("NextSkillDesc").Content = DescribeLevel(_chosen, level + 1);

        string academy = UtilTools.FormatWith(TextManager.GetUIString("CityLevelText"), row.UnLockGuildLevel);
        Need<Text>("Cost1").Content = isOpen ? academy : LabelTool.RedString(academy);
        // A dash stands where there is nothing left to buy or no row to take the price from.
        Need<Text>("Cost2").Content = next is null || current is null ? "–" : UtilTools.BuildConsumeString(Money.MCopper, current.Consume1);
        Need<Text>("Cost3").Content = next is null || current is null ? "–"
            : UtilTools.BuildConsumeString(Money.MGuildContribute, current.Consume);
        // A locked skill offers the request to the guild's master instead of the learn button. An
        // open skill at its last level shows neither.
        Need("BtnFunc").Active = next is not null && isOpen;
        Need("AskMaster").Active = !isOpen;
        ShowItemCost(isOpen && next is not null ? current?.ConsumeItem ?? "" : "");
    }

    private void ShowItemCost(string cost)
    {
        // The price has the form "id:count". An empty text splits into one part and so shows no
        // item, as does an unknown id; a cell left from the skill shown before is given back.
        if (cost.Split(':') is not [var id, var count] || UtilsProp.GetItemInfo(id, 0) is not { } info)
        {
            NormalItem.Recycle(ref _costItem);
            return;
        }
        int needed = TemplateUtilTools.IntParse(count);
        bool isEnough = Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(id) >= needed;
        NormalItem.Show(ref _costItem, Need("CostItem"),
            new() { itemInfo = info, needCount = needed, showLink = true, bEnough = isEnough });
    }

    private void Learn()
    {
        // Read again at the click, so the price fits the level the player has now.
        int level = LevelOf(_chosen);
        if (LevelRow(_chosen, level) is not { } now)
            return;
        Purse purse = ObjectManager.mRole!.Get<Purse>();
        // The checks run in order: limit, item, copper, guild currency. Each && stops at the first
        // thing lacking, so the player is pointed to one shortage at a time. A row without an item
        // price passes the item check.
        if (MaxLevelOf(_chosen) <= level)
            ShowTipText("GuildMaxLevel");
        else if ((now.ConsumeItem.Split(':') is not [var id, var count]
            || purse.HaveEnoughItem(id, TemplateUtilTools.IntParse(count), jumpTo: true))
            && purse.HaveEnoughMoney(CapitalType.CAPITAL_COPPER, now.Consume1, jumpTo: true, showTip: true)
            && purse.HaveEnoughMoney(CapitalType.CAPITAL_GUILD_CURRENCY, now.Consume, jumpTo: true, showTip: true))
            GuildLife.OnLogicUpgradeGuildSkills(_chosen);
    }
}
