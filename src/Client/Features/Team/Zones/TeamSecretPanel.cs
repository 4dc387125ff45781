/*
 * Lets the player browse team zones by family and enter, sweep or find a team for the chosen one.
 * A tab rebuilds its zone list through ShowLevelTab, which ends in Choose; Choose stores the zone
 * in _curTeamZone, marks its row and fills the details. The buttons act on that field when they
 * are clicked. Changes in the team, run and clear records call Choose again with the same zone,
 * while changes of team ID or matching only switch the team buttons.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Team.Zones;

/// <summary>The team zones. The player enters one, looks for a team, or sweeps a zone that was cleared before.</summary>
public sealed class TeamSecretPanel : PanelLogic
{
    private const int FamilyCount = 4;

    private List<Action> _tabs = [];
    /// <summary>
    /// Null while no zone is chosen. Creating a team or matching then sends zone 0, and the enter
    /// and sweep handlers do nothing.
    /// </summary>
    private TplTeamType? _curTeamZone;

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>Opens the tab of a zone's family and selects the zone.</summary>
    public void ShowZone(int id)
    {
        if (TeamAims.Find(id) is not { IsTeamZone: 1 } zone)
            return;
        // Families count from 1 and tabs from 0. The tab has to open first, because it rebuilds
        // the list and picks the recommended zone, which would otherwise replace the requested
        // one.
        _tabs[zone.SecretType - 1]();
        Choose(zone);
    }

    internal override bool AwaitsOtherPlayers => true;

    protected override void OnInit()
    {
        _tabs = BindTab([.. Enumerable.Range(1, FamilyCount)
            .Select(family => new ToggleTab { m_TabBtn = Need<Button>($"Tab0{family}"), m_ToggleAction = () => ShowLevelTab(family) })]);
        BindButton("CloseBtn", HideSelf);
        BindButton("createTeambtn", () => Following.Send(TeamPanel.SubMessageId.CreateTeam, _curTeamZone?.ID ?? 0));
        BindButton("quickMatchBtn", () => SetMatching(true));
        BindButton("cancelMatchBtn", () => SetMatching(false));
        BindButton("myTeamBtn", static () => UIManager.CreatePanel<MyTeamPanel>());
        BindButton("EnterBtn", OnClickEnterBtn);
        BindButton("SweepBtn", OnClickSweepBtn);
    }

    protected override Button FindEnterButton() => Need<Button>("EnterBtn");

    protected override void OnOpen(params object?[] showParams)
    {
        // A family without zones gets no visible tab.
        for (int family = 1; family <= FamilyCount; family++)
            Need($"Tab0{family}").Active = TeamAims.GetTeamZone(family).Count > 0;
        // The parameter can be the number of a family or of a zone.
        int linkedId = showParams is [int number, ..] ? number : 0;
        // A family number of 3 opens the tab at index 2. Any other number opens the first tab, and
        // ShowZone then moves on if it is the ID of a team zone.
        _tabs[linkedId is > 0 and <= FamilyCount ? linkedId - 1 : 0]();
        ShowZone(linkedId);
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Changes(ObjPropDefine.PropTeamID).Add(this, _ => ShowTeamButtons());
        role.Changes(ObjPropDefine.PropAutoMatch).Add(this, _ => ShowTeamButtons());
        // The handlers read _curTeamZone when they run, so they refresh whichever zone is chosen
        // by then.
        role.Get<Teams>().teamMemberRecordData.Changed.Add(this, _ => Choose(_curTeamZone));
        role.Get<Teams>().teamSecretTimesRecord.Changed.Add(this, _ => Choose(_curTeamZone));
        role.Get<Teams>().teamSecretClearRecord.Changed.Add(this, _ => Choose(_curTeamZone));
        ShowTeamButtons();
    }

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("itemsContainer"));

    /// <summary>
    /// Only sends the request. The match and cancel buttons swap when the role's PropAutoMatch
    /// changes and ShowTeamButtons runs.
    /// </summary>
    private void SetMatching(bool isOn) =>
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_AUTO_MATCH, isOn ? 1 : 0, _curTeamZone?.ID ?? 0);

    private void ShowTeamButtons()
    {
        // A team hides both matching buttons, whatever autoMatch says. Without a role both values
        // are false, which leaves creating a team and starting a match on offer.
        bool hasTeam = Role is { teamID: not 0 }, isMatching = Role?.Get<Teams>().autoMatch == 1;
        Need("myTeamBtn").Active = hasTeam;
        Need("createTeambtn").Active = !hasTeam;
        Need("quickMatchBtn").Active = !hasTeam && !isMatching;
        Need("cancelMatchBtn").Active = !hasTeam && isMatching;
    }

    private void ShowLevelTab(int family)
    {
        List<TplTeamType> zones = [.. TeamAims.GetTeamZone(family).OrderBy(static zone => zone.LimitLevel)];
        Node list = Need<ScrollView>("zoneItemContainer").Content!;
        foreach (Node old in list.Children)
            old.Destroy();
        foreach (TplTeamType zone in zones)
            AddZone(list, zone);
        // Opening a tab replaces the earlier choice. Without a role this passes null, which hides
        // the details.
        Choose(Role?.Get<TeamAims>().GetRecommendData(zones));
    }

    private void AddZone(Node list, TplTeamType zone)
    {
        // The copy is named after the zone's ID, because Choose finds the row to highlight by that
        // name.
        Node item = Need("zoneItem").Copy(list);
        (item.Name, item.Active) = ($"{zone.ID}", true);
        bool isLocked = Role?.mLevel < zone.LimitLevel;
        item.FindBelow("zoneName")!.GetComponent<Text>()!.Content = TextManager.GetUIString(zone.Name);
        item.FindBelow("Icon")!.GetComponent<UISprite>()!.spriteName = isLocked ? "lock" : zone.ZoneIcon;
        item.FindBelow("OpenDay")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(
            TextManager.GetUIString("TeamPanel_Level"), zone.LimitLevel);
        // A locked zone can still be chosen and read about; its level is checked in
        // OnClickEnterBtn.
        BindButton(item.GetComponent<Button>(), () => Choose(zone), ButtonAniType.none);
    }

    private void Choose(TplTeamType? zone)
    {
        _curTeamZone = zone;
        Need("SecretInfoPanel").Active = zone != null;
        foreach (Node item in Need<ScrollView>("zoneItemContainer").Content!.Children)
            item.GetComponent<Button>()!.IsChosen = item.Name == $"{zone?.ID}";
        if (zone != null)
            ShowZoneInfo(zone);
    }

    private void ShowZoneInfo(TplTeamType zone)
    {
        if (Role is not { } role)
            return;
        Teams teams = role.Get<Teams>();
        // In a team the recommended power is compared with the whole team's total, otherwise with
        // the player's own.
        int power = role.teamID != 0 ? teams.teamMemberRecordData.GetTeamTotalPower() : role.IntOf(ObjPropDefine.PropBattleAbility, 0);
        BindText("Picture/zoneName", TextManager.GetUIString(zone.Name));
        BindText("Desc", TextManager.GetUIString(zone.TaskTarget));
        BindText("recLevel", UtilTools.FormatWith(TextManager.GetUIString("TeamZoneRecLevel"),
            FormatRequirement(role.mLevel, zone.LimitLevel)));
        BindText("recPower", UtilTools.FormatWith(TextManager.GetUIString("TeamZoneRecPower"),
            FormatRequirement(power, zone.RecommendPower)));
        Need<UISprite>("bg01").spriteName = zone.ZoneIcon;

        TplTeamSecretTime? times = TemplateManager.GetTemplateData<TeamSecretTimesData>()?.Find(zone.SecretType);
        TeamSecretTimesRecordItem? today = teams.teamSecretTimesRecord.GetValue(zone.SecretType);
        int done = today?.normalTimes ?? 0;
        bool isNormal = TeamAims.IsNormalTeamZone(zone);
        Need("leftTimes").Active = isNormal && times != null;
        // The count can't fall below 0. With a limit of 5, 3 normal runs and no extra ones, it
        // shows 2; a missing template counts as a limit of 0.
        BindText("leftTimes", UtilTools.FormatWith(TextManager.GetUIString("TeamSecretRestTimes"),
            Math.Max(0, (times?.NomalTimes ?? 0) - done - (today?.extraTimes ?? 0))));
        Need("fare").Active = TeamAims.IsEliteTeamZone(zone);
        Need("SweepBtn").Active = isNormal && teams.teamSecretClearRecord.IsTeamSecretClear(zone.ObjectID);
        // The awards depend on the runs already done today, but the run limit is passed only for a
        // normal zone. Without a template the award list is empty.
        string awards = TemplateManager.GetTemplateData<SecretItemData>()?.Find(zone.ObjectID)?.AwardAfter(done, isNormal ? times : null)
            ?? "";
        AwardCells.Show(Need("itemsContainer"), AwardManager.ConvertToList(awards, bSort: false));
    }

    /// <summary>
    /// Meeting the requirement exactly counts as enough: level 30 for a required 30 is green, 29 is
    /// red. The text shows the required number, not the actual one.
    /// </summary>
    private static string FormatRequirement(int actual, int required) =>
        actual < required ? LabelTool.RedString($"{required:N0}") : LabelTool.GreenString($"{required:N0}");

    private void OnClickEnterBtn()
    {
        if (Role is not { } role || _curTeamZone is not { } zone)
            return;
        // The level is checked first, then the leadership. A player without a team passes the
        // second check; a team member who isn't found in the record is treated like one who
        // doesn't lead.
        if (role.mLevel < zone.LimitLevel)
            ShowTipText("TeamPanel_LimitLevel");
        else if (role.teamID != 0 && role.Get<Teams>().teamMemberRecordData.QueryMemByName(role.Name) is not { IsLeader: true })
            ShowTipText("TeamZone_EnterZone");
        else
            role.Get<TeamZones>().ShowMsgBoxUseTickt(zone, leader: true);
    }

    private void OnClickSweepBtn()
    {
        if (Role is not { } role || _curTeamZone is not { } zone)
            return;
        Teams teams = role.Get<Teams>();
        // Without a template the limit is 0, so the comparison below refuses the sweep even when
        // no run was used.
        int times = TemplateManager.GetTemplateData<TeamSecretTimesData>()?.Find(zone.SecretType)?.NomalTimes ?? 0;
        // Each refusal has its own tip, and only the first that applies is shown: being in a team,
        // a zone not yet cleared, then no runs left.
        if (role.teamID != 0)
            ShowTipText("TeamPanel_MustNotTeam");
        else if (!teams.teamSecretClearRecord.IsTeamSecretClear(zone.ObjectID))
            ShowTipText("TeamPanel_TeamZoneNotClear");
        else if (times <= teams.teamSecretTimesRecord.GetTeamSecretTimes(zone.SecretType))
            ShowTipText("TeamPanel_TimesNotEoungh");
        else
            TeamZones.OnLogicSweepTeamSecret(zone.ID);
    }
}
