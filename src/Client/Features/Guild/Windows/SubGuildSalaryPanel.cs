/*
 * Shows the guild's costs and health and lets a member collect the daily gift. OnInit builds one
 * row per health range; OnRole fills these rows with awards, writes the fixed rules and requests
 * the costs. Later callbacks refresh the costs, the health and the state of the gift separately.
 * OnHide gives the award cells back, so each binding has to fill them again.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Guild;

/// <summary>The guild's health and upkeep, and the members' daily gift, which depends on the health.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Salary, IsBox = true, NodePath = "SubPanels/SalaryPanel")]
public sealed class SubGuildSalaryPanel : GuildPage
{
    private readonly List<(GuildHealthReward Gift, Node Row)> _bands = [];

    protected override void OnInit()
    {
        BindClosing();
        BindButton("BtnHelp", static () =>
            GuildPanel.OpenPage<SubGuildHelpPanel>(static page => page.Explain(TextManager.GetUIString("GuildSalaryHelp") ?? "")));
        BindButton(Need<Button>("btnGet"), GuildLife.OnLogicGetHealthGift, coolTime: 1);
        // If the table or its entry 0 is missing, no rows are made and the rest of the page still
        // works.
        foreach (var gift in TemplateManager.GetTemplateData<GuildHealthDegreeData>()?.GetRewardConfigs().GetValueOrDefault(0) ?? [])
        {
            Node row = Need("Band").Copy(Need("itemParent"));
            row.Active = true;
            // A range of 60 to 79 reads "60-79", while one whose ends are both 100 reads "100".
            row.FindChild("Range")!.GetComponent<Text>()!.Content = gift.min == gift.max ? $"{gift.min}" : $"{gift.min}-{gift.max}";
            _bands.Add((gift, row));
        }
    }

    protected internal override Button FindEnterButton() => Need<Button>("btnGet");

    protected override void OnRole(CRoleObject role)
    {
        var guild = role.Get<GuildLife>();
        guild.guildWelfareCallBack.Add(this, ShowCosts);
        guild.guildNumInfoCallBack.Add(this, _ => ShowHealth());
        role.Changes(ObjPropDefine.PropGuildWelfare).Add(this, ShowGift);
        foreach (var (gift, row) in _bands)
            AwardCells.Show(row.FindChild("Items")!, AwardManager.ConvertToList(string.Join(',', gift.ItemList)));
        var rules = TemplateManager.GetTemplateData<GuildHealthDegreeData>()?.GetTpl();
        Need<Text>("text1").Content = $"{rules?.NeedGuildCapital}";
        Need<Text>("text3").Content = $"+{rules?.DailyRecoverValue}";
        Need<Text>("text4").Content = $"{rules?.DailyExtraNeedGainCapital}";
        // Zeros stand in until the request at the end of this method is answered through
        // guildWelfareCallBack.
        ShowCosts((0, 0));
        ShowHealth();
        ShowGift(role);
        GuildLife.OnLogicGetGuildWelfareInfo();
    }

    protected override void OnHide() => _bands.ForEach(static band => AwardCells.Recycle(band.Row.FindChild("Items")!));

    private void ShowCosts((int Tonight, int Gained) costs) =>
        (Need<Text>("text2").Content, Need<Text>("text5").Content) = ($"{costs.Tonight}", $"{costs.Gained}");

    private void ShowHealth()
    {
        int health = Guild.guildInfo.guildHealthDegree, max = GameConfigManager.GetIntVal("GuildMaxHealthDegree");
        BindTextFormat(Need<Text>("textHealth"), "GuildFightTimesFormat", health, max);
        // The cast avoids integer division: 30 of 100 gives 0.3 and not 0. A maximum of 0 yields
        // an empty bar instead of a division by zero.
        Need<Slider>("imageSlider").Value = max > 0 ? (float)health / max : 0;
        // Both ends belong to the range, so a health of 79 marks the row 60-79.
        foreach (var (gift, row) in _bands)
            row.FindChild("Now")!.Active = gift.min <= health && health <= gift.max;
    }

    private void ShowGift(CGameObject role)
    {
        // Zero, also the default for a missing property, means the gift is still open: button and
        // red dot appear together, and "Taken" shows the opposite.
        Need("btnGet").Active = Need("btnRedPoint").Active = role.IntOf(ObjPropDefine.PropGuildWelfare, 0) == 0;
        Need("Taken").Active = !Need("btnGet").Active;
    }
}
