/*
 * Supplies three pages of the great fight's panel: the rules, the awards by rank, and a box with
 * the auras, which a button on the rules page opens. The awards and aura pages copy a template
 * node in OnInit and fill the copies from the game's tables once OnRole brings the role.
 * GloryAuras.Fill does the drawing of a single aura cell.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The rules of the great fight.</summary>
[Page(typeof(GuildFightPanel), GuildFightPanel.SubUIType.IntroduceInfo, "GuildFight_About")]
public sealed class SubIntroduceInfoPanel : Page
{
    protected override void OnInit() => BindButton("BtnGloryAuraInfo", static () => GuildFightPanel.OpenSubUI<SubGloryAuraInfoPanel>());
}

/// <summary>The awards of guilds and fighters by rank.</summary>
[Page(typeof(GuildFightPanel), GuildFightPanel.SubUIType.CourtInfo, "GuildFight_Court")]
public sealed class SubCourtInfoPanel : Page
{
    private NodeCopies? _rows;
    /// <summary>
    /// Remembers the chosen list, so that a later OnRole redraws it instead of jumping back to
    /// guilds, the initial choice.
    /// </summary>
    private bool _showsFighters;

    protected override void OnInit()
    {
        _rows = new(Need("Reward"));
        BindButton("GuildRankBtn", () => ShowRewards(showsFighters: false));
        BindButton("PersonRankBtn", () => ShowRewards(showsFighters: true));
    }

    protected override void OnRole(CRoleObject role) => ShowRewards(_showsFighters);

    private void ShowRewards(bool showsFighters)
    {
        _showsFighters = showsFighters;
        Need("GuildRankBtn/Chosen").Active = !showsFighters;
        Need("PersonRankBtn/Chosen").Active = showsFighters;
        // Both tables yield the same kind of row, so one template serves both. A missing table
        // gives an empty list, not an error.
        List<GVGRewardTpl> rows = [.. (showsFighters
            ? TemplateManager.GetTemplateData<GVGPersonRewardData>()?.GetAll()
            : TemplateManager.GetTemplateData<GVGGuildRewardData>()?.GetAll()) ?? []];
        _rows!.Show(rows, static (row, reward) =>
        {
            row.Find("Name")!.GetComponent<Text>()!.Content = TextManager.GetUIString(reward.RankName) ?? "";
            Character.AwardCells.Show(row.Find("Awards")!, Character.AwardManager.ConvertToList(reward.Award));
        });
    }

    protected override void OnHide()
    {
        // Gives back the award cells when the page hides. The null check covers hiding before
        // OnInit has made the copies.
        foreach (Node row in _rows?.All ?? [])
            Character.AwardCells.Recycle(row.Find("Awards")!);
    }
}

[Page(typeof(GuildFightPanel), GuildFightPanel.SubUIType.GloryAuraInfo, IsBox = true)]
public sealed class SubGloryAuraInfoPanel : Page
{
    private NodeCopies? _rows;

    protected override void OnInit()
    {
        _rows = new(Need("Aura"));
        BindButton("Beside", Hide);
        BindButton("CloseAuras", Hide);
    }

    /// <summary>
    /// Without the table no aura rows are shown.
    /// </summary>
    protected override void OnRole(CRoleObject role) =>
        _rows!.Show(TemplateManager.GetTemplateData<GloryAuraConfigData>()?.GetHaloList() ?? [], GloryAuras.Fill);
}

/// <summary>Shows an aura in a cell.</summary>
internal static class GloryAuras
{
    /// <summary>
    /// The cell needs children named Icon, Name and Desc, as a missing one throws here. A missing
    /// text only leaves its label blank.
    /// </summary>
    public static void Fill(Node cell, GloryAuraConfigTpl aura)
    {
        cell.Find("Icon")!.GetComponent<UISprite>()!.spriteName = aura.Path;
        cell.Find("Name")!.GetComponent<Text>()!.Content = TextManager.GetUIString(aura.Name) ?? "";
        cell.Find("Desc")!.GetComponent<Text>()!.Content = TextManager.GetUIString(aura.Desc) ?? "";
    }
}
