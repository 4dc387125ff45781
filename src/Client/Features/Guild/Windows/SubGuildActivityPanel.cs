/*
 * Builds one guild page that serves two tabs, activities and welfare, with the rows of both under
 * the same parent node. OnInit copies a row for each template entry once, and the tab number later
 * decides which rows are visible. OnRole subscribes to guild, match and daily activity events,
 * which all lead to Redraw. Redraw takes nothing from the event itself: it reads the current state
 * again, so it can run at any time while the page is open.
 */
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Guild;

/// <summary>The guild's activities. The other tab leads to its gifts, shop, skills and the like.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.ActivityAndWelfare, "GuildTabTask", Order = 4, TabName = "TabTask")]
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Welfare, "GuildTabGift", Order = 3, TabName = "TabGift")]
public sealed class SubGuildActivityPanel : GuildPage
{
    private readonly Dictionary<GuildActivityMode, GuildActivityItem> _dicActivityItems = [];

    /// <summary>
    /// Both tabs use this class, so the page number tells which one is open. False means the
    /// welfare tab.
    /// </summary>
    private bool ShowsActivities => Number == (int)GuildPanel.SubUIType.ActivityAndWelfare;

    protected internal override bool IsAvailable(CRoleObject role) => role.IsJionGuild();

    protected override void OnInit()
    {
        foreach (var row in TemplateManager.GetTemplateData<GuildLocalActivityData>()?.GetAll() ?? [])
        {
            var item = Need("GuildActivityItem").Copy(Need("activityParent")).GetOrAddComponent<GuildActivityItem>();
            // The type is the key, so it has to be unique in the table: a second row with the same
            // type would take over the entry, and Redraw reaches activity items only through this
            // dictionary.
            _dicActivityItems[(GuildActivityMode)row.Type] = item;
            item.Init();
            item.SetActivity(row);
        }
        foreach (var row in TemplateManager.GetTemplateData<GuildWelfareItemData>()?.GetAll() ?? [])
            AddWelfare(row);
        BindButton("btnStation", EnterHall);
    }

    protected override void OnRole(CRoleObject role)
    {
        var guild = role.Get<GuildLife>();
        guild.guildActivityStateCallBack.Add(this, _ => Redraw());
        guild.guildInfoCallBack.Add(this, _ => Redraw());
        guild.guildNumInfoCallBack.Add(this, _ => Redraw());
        role.Get<GuildWar.GuildMatch>().GCFStatePushCallBack.Add(this, _ => Redraw());
        role.Get<Activities.DailyActivities>().activityRecordData.Changed.Add(this, _ => Redraw());
        Redraw();
    }

    protected override void OnHide()
    {
        // This also runs after the welfare tab, where Redraw doesn't call Show on the items.
        foreach (var item in _dicActivityItems.Values)
            item.Hide();
    }

    private void AddWelfare(GuildWelfareItemTpl row)
    {
        Node item = Need("GuildWelfareItem").Copy(Need("activityParent"));
        // Redraw recognises welfare rows by this prefix, so the two must change together. Type 4,
        // for example, gives "Welfare4".
        item.Name = $"Welfare{row.Type}";
        item.FindBelow("Icon")!.GetComponent<UISprite>()!.spriteName = row.Icon;
        item.FindChild("Name")!.GetComponent<Text>()!.Content = TextManager.GetUIString(row.Name) ?? "";
        item.FindChild("Desc")!.GetComponent<Text>()!.Content = TextManager.GetUIString($"GuildWelfareItem{row.Type}") ?? "";
        var page = (GuildPanel.SubUIType)row.Type;
        var button = item.FindChild("BtnFunc")!.GetComponent<Button>()!;
        BindButton(button, () =>
        {
            // Skills have a window of their own, opened at tab 2. The other types are page numbers
            // of the guild window.
            if (page == GuildPanel.SubUIType.SKill)
                UIManager.CreatePanel<SkillPanel>(static window => window.ShowTab(2));
            else
                GuildPanel.Show(page);
        });
        // Only donation and salary get a red dot, each with its own kind. The other rows stay
        // without the component.
        if (page is GuildPanel.SubUIType.Donate or GuildPanel.SubUIType.Salary)
            button.Node.AddComponent<RedDotLamp>().Kind = page == GuildPanel.SubUIType.Donate
                ? Kind.GuildNDRedPointTipper
                : Kind.GuildWelfareRedPointTipper;
    }

    /// <summary>Finished activities are sorted to the end.</summary>
    private void Redraw()
    {
        if (!IsOpened)
            return;
        Need("Health").Active = !ShowsActivities;
        Need("goTitle").Active = Need("btnStation").Active = ShowsActivities;
        // Activity rows are switched off here on both tabs, because their names lack the prefix.
        // On the activity tab, the items' own Show follows.
        foreach (Node row in Need("activityParent").Children)
            row.Active = !ShowsActivities && row.Name.StartsWith("Welfare", StringComparison.Ordinal);
        if (ShowsActivities)
        {
            foreach (var item in _dicActivityItems.Values)
                item.Show();
            // Each item moves to the last place in turn, so the whole series ends up in sorted
            // order. False sorts before true and OrderBy keeps ties in order: with A finished and
            // B and C open, the result is B, C, A.
            foreach (var item in _dicActivityItems.Values.OrderBy(static item => item.BFinish))
                item.Node.SiblingIndex = Need("activityParent").ChildCount - 1;
        }
        int health = Guild.guildInfo.guildHealthDegree, max = GameConfigManager.GetIntVal("GuildMaxHealthDegree");
        // The cast prevents integer division, so 30 of 120 gives 0.25 and not 0. A maximum of zero
        // gives an empty bar instead of a division by zero.
        Need<Slider>("imageBuildSlider").Value = max > 0 ? (float)health / max : 0;
        BindTextFormat(Need<Text>("textBuildProgress"), "GuildFightTimesFormat", health, max);
    }

    private static void EnterHall()
    {
        // The guild window closes only if the click on the station was accepted. Otherwise the
        // player stays on this page.
        if (Guild.OnClickEnterStationBtn())
            UIManager.HidePanel(UIManager.GetPanelScript<GuildPanel>());
    }
}
