/*
 * Shows one building of the guild at a time and lets the player upgrade it, ask for its upgrade or
 * go where the missing requirement can be earned. Show picks the building, and the callbacks bound
 * in OnRole lead back to Redraw, which reads the building afresh and fills the page. The chosen
 * type and the names of the petitioners are the only state kept here. What the main button does
 * depends on the player's rank and on the state of the building, and its label is chosen by the
 * same conditions.
 */
using Orrin.Client.Resources;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.GuildBuildingState;
using static Orrin.Data.Tables.GuildBuildingType;

namespace Orrin.Client.Features.Guild;

/// <summary>A building: the requirements of its next level, the progress of the upgrade, and the members who have asked for it.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.BuildInfo, IsBox = true, NodePath = "SubPanels/BuildInfoPanel")]
public sealed class GuildBuildInfoItem : GuildPage
{
    /// <summary>
    /// The building on the page. It stays set while the page is hidden, so OnRole can show it
    /// again.
    /// </summary>
    private GuildBuildingType _type = BUILD_BUILDING_TYPE_JU_YI_TING;
    /// <summary>
    /// The names of the members who asked for the upgrade of this building. Show empties the list,
    /// and the answer to its request fills it.
    /// </summary>
    private List<string> _petitioners = [];

    protected override bool LeadsToBuildings => true;

    /// <summary>
    /// A building the guild has no data for gets a new unit of that type, so the drawing code needs
    /// no null check.
    /// </summary>
    private GuildBuildUnit Building => Guild.GetGuildBuildInfo(_type) ?? new(_type);

    private static bool IsMember => ObjectManager.mRole?.IsJionGuild() == true;

    /// <summary>
    /// The names are emptied before the request, so those of the previous building aren't shown
    /// while the answer is on its way. A player without a guild sends no request and sees no
    /// petitioners.
    /// </summary>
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
        CreateRowPool<GuildMemberItem>(Need("GuildMemberItem"));
        // Opens the list still without new rows. They are filled by ShowPetitioners when the
        // members arrive.
        BindButton("BtnPettion", () =>
        {
            Need("Member").Active = true;
            GuildLife.OnLogicQueryGuildMember();
        });
        BindButton("CloseMember", () => Need("Member").Active = false);
        BindButton("BtnAccelerate", () => GuildPanel.OpenPage<SubGuildHelpPanel>(page => page.ShowSpeedUps(_type)));
        BindButton("BtnLink", FollowLink);
        BindButton("BtnLevelUp", OnLevelUpClick);
        BindButton("BtnOperate", GoToMissing);
    }

    /// <summary>
    /// Data, rank and petitions arrive at different times, so each has its own callback that draws
    /// the page again. The final Show requests the petitions, and for that reason comes after the
    /// subscriptions.
    /// </summary>
    protected override void OnRole(CRoleObject role)
    {
        var guild = role.Get<GuildLife>();
        guild.guildBuildInfoCallBack.Add(this, _ => Redraw());
        guild.guildNumInfoCallBack.Add(this, _ => Redraw());
        role.Changes(ObjPropDefine.PropGuildPosition).Add(this, _ => Redraw());

        // An upgrade of the shown building fulfils the members' requests for it.
        guild.guildBuildLevelUpCallback.Add(this, _ => Show(_type));
        guild.guildPettionCallback.Add(this, names =>
        {
            _petitioners = names;
            Redraw();
        });
        guild.guildMemberInfoCallBack.Add(this, ShowPetitioners);
        Show(_type);
    }

    /// <summary>
    /// The member box is closed as well, so the page doesn't come back with the list of an earlier
    /// building open.
    /// </summary>
    protected override void OnHide()
    {
        Need("Member").Active = false;
        LoopScrollManager.Clear(Need<RecyclingList>("Members"));
    }

    /// <summary>
    /// The reply lists members of the guild, while the petitions hold just names, so the two are
    /// matched by name. With petitioners A and C and members A, B and C, two rows appear.
    /// </summary>
    private void ShowPetitioners(List<GuildMemberUnit> members)
    {
        if (!IsOpened)
            return;
        // The rows read from this fixed array when they are drawn, so a later change of the
        // petitioners can't shift their indexes.
        GuildMemberUnit[] shown = [.. members.Where(member => _petitioners.Contains(member.name))];
        ShowRowsFromStart<GuildMemberItem>(Need<RecyclingList>("Members"), shown.Length,
            (row, index) => row.Show(shown[index], static _ => { }));
    }

    /// <summary>
    /// A hidden page is left alone, since OnRole draws again through Show. The unit is read once
    /// and handed on, so the requirements and the state describe the same data.
    /// </summary>
    private void Redraw()
    {
        if (!IsOpened)
            return;
        var building = Building;
        // Without a table row the number of the type serves as the number of the picture.
        BindImage("Picture", $"{ResourceDefine.GuildIconPath}Guild_Build_{building.Tpl?.BuildIcon ?? (int)_type}");
        BindText("Name", GuildLife.GetGuildBuildName(_type));
        BindTextFormat(Need<Text>("Level"), "GuildInfoPanel_GuildBossExp", building.buildLevel);
        BindText("Desc", building.IsMaxLevel ? "GuildBuildUpgradeCode4" : $"Building_introduce_{building.Tpl?.Desc}");
        ShowLink();
        ShowNeeds(building);
        ShowState(building);
    }

    private void ShowLink()
    {
        // Two buildings lead to another page. FollowLink relies on this: it treats any type but
        // the first as the second.
        Need("BtnLink").Active = _type == BUILD_BUILDING_TYPE_SHU_YUAN || _type == BUILD_BUILDING_TYPE_SHANG_DIAN;
        BindText("LinkText", $"GuildBuildLink{(int)_type}");
    }

    /// <summary>
    /// Writes what the guild has against what the next level requires. At the highest level the
    /// block is hidden, and without a table row the texts stay as they are.
    /// </summary>
    private void ShowNeeds(GuildBuildUnit building)
    {
        Need("Needs").Active = !building.IsMaxLevel;
        if (building.Tpl is not { } row)
            return;
        int hall = Guild.LevelOf(BUILD_BUILDING_TYPE_JU_YI_TING);
        Need<Text>("NeedHall").Content = UtilTools.BuildConsumeStringRed(hall, row.CheckGuildJuYiTingBuildLv);
        Need<Text>("NeedProsperity").Content = UtilTools.BuildConsumeStringRed(Guild.guildInfo.guildProsperity, row.CheckGuildFanRongDu);
        Need<Text>("NeedCapital").Content = UtilTools.BuildConsumeStringRed(Guild.guildInfo.guildCapital, row.CheckGuildCapital);
    }

    /// <summary>
    /// Knows three cases: idle, upgrading, and any other state, which counts as paused. The
    /// progress shows in the last two, the petitions and the help button in the first.
    /// </summary>
    private void ShowState(GuildBuildUnit building)
    {
        bool isIdle = building.buildState == GUILD_BUILDING_STATE_CAN_LEVELUP,
            isUpgrading = building.buildState == GUILD_BUILDING_STATE_LEVELUPING;
        var code = building.CheckCanUpgrade();
        Need("Progress").Active = !isIdle;
        Need("BtnAccelerate").Active = isUpgrading;
        Need("Petition").Active = isIdle && IsMember && !building.IsMaxLevel;
        Need<Text>("Petitioners").Content = $"{_petitioners.Count}";
        Need<Button>("BtnPettion").Usable = _petitioners.Count > 0;
        Need("BtnLevelUp").Active = !building.IsMaxLevel && IsMember;
        // Must agree with OnLevelUpClick. A paused upgrade reads "continue" for members of any
        // rank, though those who aren't officers get a notice on the click.
        BindText("LevelUpText",
            isUpgrading ? "GuildBuildStop" : !isIdle ? "GuildBuildContinue" : Guild.IsOfficer ? "GuildBuildStart" : "GuildBuildAsk");
        // The button shows only if there is a label for what is missing. The hall itself can't
        // lack a hall level that this button could lead to, so it gets none for that code.
        Need("BtnOperate").Active = isIdle && !building.IsMaxLevel && LabelForMissing(code).Length > 0;
        BindText("OperateText", LabelForMissing(code));
        BindText("State", building.IsMaxLevel ? "RolePanel_TipMax" : isUpgrading ? "GuildBuilding" : !isIdle ? "GuildBuildPaused"
            : code switch
            {
                GuildBuildUpgradeCode.CanUpgrade => "GuildBuildCan",
                GuildBuildUpgradeCode.MainBuildLess => "GuildBuildUpgradeCode1",
                GuildBuildUpgradeCode.ProsperityLess => "GuildBuildUpgradeCode2",
                GuildBuildUpgradeCode.CaptialLess => "GuildBuildUpgradeCode3",
                _ => "",
            });
        Need<Slider>("Bar").Value = building.ShareLeft;
        // While upgrading, the countdown also moves the bar, because its callback is what runs as
        // time passes. In the other cases it has to be stopped first, or it would write over the
        // fixed time set after it.
        if (isUpgrading)
            CountDown.Until(Need<Text>("Left"), building.FinishTime, left =>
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

    /// <summary>The label of the button that helps to get what is missing, or empty.</summary>
    private string LabelForMissing(GuildBuildUpgradeCode code) => code switch
    {
        GuildBuildUpgradeCode.MainBuildLess when _type != BUILD_BUILDING_TYPE_JU_YI_TING => "GuildBuildGo_1",
        GuildBuildUpgradeCode.CaptialLess => "GuildBuildGo_2",
        GuildBuildUpgradeCode.ProsperityLess => "GuildBuildGo_3",
        _ => "",
    };

    /// <summary>
    /// The code is worked out again at the click, as the guild's means may have changed since the
    /// last drawing. A missing hall level keeps the page open and shows the hall. Missing capital
    /// leads to the donations, and any other code to the activities.
    /// </summary>
    private void GoToMissing()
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

    /// <summary>
    /// Hiding doesn't change the type, so it can still be read afterwards.
    /// </summary>
    private void FollowLink()
    {
        Hide();
        if (_type == BUILD_BUILDING_TYPE_SHU_YUAN)
            GuildPanel.Show(GuildPanel.SubUIType.SKill);
        else
            GuildPanel.Show(GuildPanel.SubUIType.Shop);
    }

    /// <summary>
    /// Members who aren't officers can only ask for an upgrade, and only of an idle building. For
    /// officers a running upgrade is stopped, and an idle or paused one started. If the treasure
    /// flag is set, a question comes first: one answer starts with the treasure, the other clears
    /// the flag and starts nothing, so it takes another click to start without it.
    /// </summary>
    private void OnLevelUpClick()
    {
        var building = Building;
        if (!Guild.IsOfficer)
        {
            if (building.buildState == GUILD_BUILDING_STATE_CAN_LEVELUP)
                Ask(TextManager.GetUIString($"GuildBuildCallMaster{(int)_type}"), AskForUpgrade);
            else
                GuildLife.ShowNotice("GuildPositionLow");
        }
        else if (building.buildState == GUILD_BUILDING_STATE_LEVELUPING)
            StopUpgrade(building);
        else if (Guild.BTreatureBuild)
            Ask(TextManager.GetString("GuildTreatureBuildTip2"),
                () => StartUpgrade(withTreasure: true), () => Guild.BTreatureBuild = false);
        else
            StartUpgrade(withTreasure: false);
    }

    /// <summary>
    /// The petitions are requested again after the new one is sent, so that the answer can include
    /// it and the count on the page follows.
    /// </summary>
    private void AskForUpgrade()
    {
        GuildLife.OnLogicGuildAddPetition(GuildLife.GetPettionTypeByBuildType(_type));
        GuildLife.OnLogicRequestGuildPetition(GuildLife.GetPettionTypeByBuildType(_type));
        GuildLife.ShowNotice("Team_CallInfoAddSuccess");
    }

    /// <summary>
    /// The flag is cleared with either choice, so one treasure isn't offered again for the next
    /// upgrade.
    /// </summary>
    private void StartUpgrade(bool withTreasure)
    {
        Guild.BTreatureBuild = false;
        GuildLife.OnLogicGuildBuildLevelUp(_type, bUse: withTreasure);
    }

    /// <summary>
    /// Stopping uses the same request as starting, with another flag. An upgrade that used a
    /// treasure is stopped only after the player confirms.
    /// </summary>
    private void StopUpgrade(GuildBuildUnit building)
    {
        if (building.bUserTreasure == 1)
            Ask(TextManager.GetUIString("GuildCostMBTip"), () => GuildLife.OnLogicGuildBuildLevelUp(_type, stops: true));
        else
            GuildLife.OnLogicGuildBuildLevelUp(_type, stops: true);
    }
}
