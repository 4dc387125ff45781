using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>What the great fight is about.</summary>
[Page(typeof(GuildFightPanel), GuildFightPanel.SubUIType.IntroduceInfo, "GuildFight_About")]
public sealed class SubIntroduceInfoPanel : Page
{
    protected override void OnInit() => BindButton("BtnGloryAuraInfo", static () => GuildFightPanel.OpenSubUI<SubGloryAuraInfoPanel>());
}

/// <summary>What guilds and fighters get by their ranks.</summary>
[Page(typeof(GuildFightPanel), GuildFightPanel.SubUIType.CourtInfo, "GuildFight_Court")]
public sealed class SubCourtInfoPanel : Page
{
    private NodeCopies? _rows;
    private bool _ofFighters;

    protected override void OnInit()
    {
        _rows = new(Need("Reward"));
        BindButton("GuildRankBtn", () => ShowRewards(ofFighters: false));
        BindButton("PersonRankBtn", () => ShowRewards(ofFighters: true));
    }

    protected override void OnRole(CRoleObject role) => ShowRewards(_ofFighters);

    private void ShowRewards(bool ofFighters)
    {
        _ofFighters = ofFighters;
        Need("GuildRankBtn/Chosen").Active = !ofFighters;
        Need("PersonRankBtn/Chosen").Active = ofFighters;
        List<GVGRewardTpl> rows = [.. (ofFighters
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
        foreach (Node row in _rows?.All ?? [])
            Character.AwardCells.TakeBack(row.Find("Awards")!);
    }
}

/// <summary>All auras that glory brings.</summary>
[Page(typeof(GuildFightPanel), GuildFightPanel.SubUIType.GloryAuraInfo, IsOver = true)]
public sealed class SubGloryAuraInfoPanel : Page
{
    private NodeCopies? _rows;

    protected override void OnInit()
    {
        _rows = new(Need("Aura"));
        BindButton("Beside", Hide);
        BindButton("CloseAuras", Hide);
    }

    protected override void OnRole(CRoleObject role) =>
        _rows!.Show(TemplateManager.GetTemplateData<GloryAuraConfigData>()?.GetHaloList() ?? [], GloryAuras.Fill);
}

/// <summary>How an aura looks, wherever it is shown.</summary>
internal static class GloryAuras
{
    public static void Fill(Node cell, GloryAuraConfigTpl aura)
    {
        cell.Find("Icon")!.GetComponent<UISprite>()!.spriteName = aura.Path;
        cell.Find("Name")!.GetComponent<Text>()!.Content = TextManager.GetUIString(aura.Name) ?? "";
        cell.Find("Desc")!.GetComponent<Text>()!.Content = TextManager.GetUIString(aura.Desc) ?? "";
    }
}
