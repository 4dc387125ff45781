using Orrin.Client.Resources;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.GuildBuildingState;
using static Orrin.Data.Tables.GuildBuildingType;

namespace Orrin.Client.Features.Guild;

/// <summary>One building: what its next level takes, how the work goes on, and who has asked for it.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.BuildInfo, IsOver = true, At = "SubPanels/BuildInfoPanel")]
public sealed class GuildBuildInfoItem : GuildPage
{
    private GuildBuildingType _type = BUILD_BUILDING_TYPE_JU_YI_TING;
    private List<string> _petitioners = [];

    protected override bool LeadsToBuildings => true;

    private GuildBuildUnit Building => Guild.GetGuildBuildInfo(_type) ?? new(_type);

    private static bool IsMember => ObjectManager.mRole?.IsJionGuild() == true;

    public void Show(GuildBuildingType type)
    {
        _type = type;
        _petitioners = [];
        if (IsMember)
            GuildLife.OnLogicRequestGuildPetition(GuildLife.GetPettionTypeByBuildType(type));
        Redraw();
    }

    protected override void OnInit()
    {
        BindClosing();
        PoolRows<GuildMemberItem>(Need("GuildMemberItem"));
        BindButton("BtnPettion", () =>
        {
            Need("Member").Active = true;
            GuildLife.OnLogicQueryGuildMember();
        });
        BindButton("CloseMember", () => Need("Member").Active = false);
        BindButton("BtnAccelerate", () => GuildPanel.OpenPage<SubGuildHelpPanel>(page => page.ShowHelpers(_type)));
        BindButton("BtnLink", FollowLink);
        BindButton("BtnLevelUp", Work);
        BindButton("BtnOperate", Mend);
    }

    protected override void OnRole(CRoleObject role)
    {
        var guild = role.Get<GuildLife>();
        guild.guildBuildInfoCallBack.Add(this, _ => Redraw());
        guild.guildNumInfoCallBack.Add(this, _ => Redraw());
        role.Changes(ObjPropDefine.PropGuildPosition).Add(this, _ => Redraw());

        // Whoever asked for that level has it.
        guild.guildBuildLevelUpCallback.Add(this, _ => Show(_type));
        guild.guildPettionCallback.Add(this, names =>
        {
            _petitioners = names;
            Redraw();
        });
        guild.guildMemberInfoCallBack.Add(this, ShowPetitioners);
        Show(_type);
    }

    protected override void OnHide()
    {
        Need("Member").Active = false;
        LoopScrollManager.Clear(Need<RecyclingList>("Members"));
    }

    private void ShowPetitioners(List<GuildMemberUnit> members)
    {
        if (!IsOpened)
            return;
        GuildMemberUnit[] shown = [.. members.Where(member => _petitioners.Contains(member.name))];
        StartRows<GuildMemberItem>(Need<RecyclingList>("Members"), shown.Length, (row, index) => row.Show(shown[index], static _ => { }));
    }

    private void Redraw()
    {
        if (!IsOpened)
            return;
        var building = Building;
        BindImage("Picture", $"{ResourceDefine.GuildIconPath}Guild_Build_{building.Tpl?.BuildIcon ?? (int)_type}");
        BindText("Name", GuildLife.GetGuildBuildName(_type));
        BindTextFormat(Need<Text>("Level"), "GuildInfoPanel_GuildBossExp", building.buildLevel);
        BindText("Desc", building.IsHighest ? "GuildBuildUpgradeCode4" : $"Building_introduce_{building.Tpl?.Desc}");
        ShowLink();
        ShowNeeds(building);
        ShowState(building);
    }

    private void ShowLink()
    {
        Need("BtnLink").Active = _type == BUILD_BUILDING_TYPE_SHU_YUAN || _type == BUILD_BUILDING_TYPE_SHANG_DIAN;
        BindText("LinkText", $"GuildBuildLink{(int)_type}");
    }

    private void ShowNeeds(GuildBuildUnit building)
    {
        Need("Needs").Active = !building.IsHighest;
        if (building.Tpl is not { } row)
            return;
        int hall = Guild.LevelOf(BUILD_BUILDING_TYPE_JU_YI_TING);
        Need<Text>("NeedHall").Content = UtilTools.BuildConsumeStringRed(hall, row.CheckGuildJuYiTingBuildLv);
        Need<Text>("NeedProsperity").Content = UtilTools.BuildConsumeStringRed(Guild.guildInfo.guildProsperity, row.CheckGuildFanRongDu);
        Need<Text>("NeedCapital").Content = UtilTools.BuildConsumeStringRed(Guild.guildInfo.guildCapital, row.CheckGuildCapital);
    }

    private void ShowState(GuildBuildUnit building)
    {
        bool isIdle = building.buildState == GUILD_BUILDING_STATE_CAN_LEVELUP,
            grows = building.buildState == GUILD_BUILDING_STATE_LEVELUPING;
        var code = building.CheckCanUpgrade();
        Need("Progress").Active = !isIdle;
        Need("BtnAccelerate").Active = grows;
        Need("Petition").Active = isIdle && IsMember && !building.IsHighest;
        Need<Text>("Petitioners").Content = $"{_petitioners.Count}";
        Need<Button>("BtnPettion").Usable = _petitioners.Count > 0;
        Need("BtnLevelUp").Active = !building.IsHighest && IsMember;
        BindText("LevelUpText",
            grows ? "GuildBuildStop" : !isIdle ? "GuildBuildContinue" : Guild.IsOfficer ? "GuildBuildStart" : "GuildBuildAsk");
        Need("BtnOperate").Active = isIdle && !building.IsHighest && GoalOf(code).Length > 0;
        BindText("OperateText", GoalOf(code));
        BindText("State", building.IsHighest ? "RolePanel_TipMax" : grows ? "GuildBuilding" : !isIdle ? "GuildBuildPaused" : code switch
        {
            GuildBuildUpgradeCode.CanUpgrade => "GuildBuildCan",
            GuildBuildUpgradeCode.MainBuildLess => "GuildBuildUpgradeCode1",
            GuildBuildUpgradeCode.ProsperityLess => "GuildBuildUpgradeCode2",
            GuildBuildUpgradeCode.CaptialLess => "GuildBuildUpgradeCode3",
            _ => "",
        });
        Need<Slider>("Bar").Value = building.ShareLeft;
        if (grows)
            CountDown.Until(Need<Text>("Left"), building.Ends, left =>
            {
                Need<Slider>("Bar").Value = building.ShareLeft;
                return UtilTools.ConvertSecsToHours(left);
            });
        else
        {
            CountDown.Stop(Need<Text>("Left"));
            Need<Text>("Left").Content = UtilTools.ConvertSecsToHours(building.SecondsLeft);
        }
    }

    /// <summary>What the button is called that leads to where the guild gets what is missing.</summary>
    private string GoalOf(GuildBuildUpgradeCode code) => code switch
    {
        GuildBuildUpgradeCode.MainBuildLess when _type != BUILD_BUILDING_TYPE_JU_YI_TING => "GuildBuildGo_1",
        GuildBuildUpgradeCode.CaptialLess => "GuildBuildGo_2",
        GuildBuildUpgradeCode.ProsperityLess => "GuildBuildGo_3",
        _ => "",
    };

    private void Mend()
    {
        var code = Building.CheckCanUpgrade();
        if (code == GuildBuildUpgradeCode.MainBuildLess)
        {
            Show(BUILD_BUILDING_TYPE_JU_YI_TING);
            return;
        }
        Hide();
        if (code == GuildBuildUpgradeCode.CaptialLess)
            GuildPanel.OpenPage<SubGuildDonatePanel>();
        else
            GuildPanel.Show(GuildPanel.SubUIType.ActivityAndWelfare);
    }

    private void FollowLink()
    {
        Hide();
        if (_type == BUILD_BUILDING_TYPE_SHU_YUAN)
            GuildPanel.Show(GuildPanel.SubUIType.SKill);
        else
            GuildPanel.Show(GuildPanel.SubUIType.Shop);
    }

    private void Work()
    {
        var building = Building;
        if (!Guild.IsOfficer)
        {
            if (building.buildState == GUILD_BUILDING_STATE_CAN_LEVELUP)
                Ask(TextManager.GetUIString($"GuildBuildCallMaster{(int)_type}"), Petition);
            else
                GuildLife.Tell("GuildPositionLow");
        }
        else if (building.buildState == GUILD_BUILDING_STATE_LEVELUPING)
            Stop(building);
        else if (Guild.BTreatureBuild)
            Ask(TextManager.GetString("GuildTreatureBuildTip2"), () => Begin(withTreasure: true), () => Guild.BTreatureBuild = false);
        else
            Begin(withTreasure: false);
    }

    private void Petition()
    {
        GuildLife.OnLogicGuildAddPetition(GuildLife.GetPettionTypeByBuildType(_type));
        GuildLife.OnLogicRequestGuildPetition(GuildLife.GetPettionTypeByBuildType(_type));
        GuildLife.Tell("Team_CallInfoAddSuccess");
    }

    private void Begin(bool withTreasure)
    {
        Guild.BTreatureBuild = false;
        GuildLife.OnLogicGuildBuildLevelUp(_type, bUse: withTreasure);
    }

    private void Stop(GuildBuildUnit building)
    {
        if (building.bUserTreasure == 1)
            Ask(TextManager.GetUIString("GuildCostMBTip"), () => GuildLife.OnLogicGuildBuildLevelUp(_type, stops: true));
        else
            GuildLife.OnLogicGuildBuildLevelUp(_type, stops: true);
    }
}
