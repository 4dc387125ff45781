/*
 * Shows how many of the two treasures the guild has and lets an officer use the chosen one.
 * Replies about the guild or its treasures run Choose again with the current type, which redraws
 * the whole page and ends in ShowUse. The treasure that stops war is used at once by a request,
 * while the other one sends the officer to the guild panel with a prompt.
 */
using Orrin.Client.Role;
using static Orrin.Data.Protocol.GuildRareTreasureType;

namespace Orrin.Client.Features.Guild;

/// <summary>The guild's rare treasures. One speeds up a building's upgrade, the other protects the guild's cities from attacks.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.Treature, IsBox = true, NodePath = "SubPanels/TreaturePanel")]
public sealed class SubGuildTreasurePanel : GuildPage
{
    private GuildRareTreasureType _chosen = GUILD_RARE_TREASURE_WELKIN;

    protected override void OnInit()
    {
        BindClosing();
        BindButton("Treasure1", () => Choose(GUILD_RARE_TREASURE_WELKIN), ButtonAniType.none);
        BindButton("Treasure2", () => Choose(GUILD_RARE_TREASURE_STOPPING_WAR), ButtonAniType.none);
        BindButton("BtnUse", Use);
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<GuildLife>().guildInfoCallBack.Add(this, _ => Choose(_chosen));
        role.Get<GuildLife>().guildTreatureCallBack.Add(this, _ => Choose(_chosen));
        GuildLife.OnLogicUseGuildTreatureList();
        Choose(GUILD_RARE_TREASURE_WELKIN);
    }

    private void Choose(GuildRareTreasureType type)
    {
        if (!IsOpened)
            return;
        _chosen = type;
        Need<Text>("Count1").Content = $"{Guild.GetGuildTreasureInfo(GUILD_RARE_TREASURE_WELKIN)}";
        Need<Text>("Count2").Content = $"{Guild.GetGuildTreasureInfo(GUILD_RARE_TREASURE_STOPPING_WAR)}";
        Need("Chosen1").Active = type == GUILD_RARE_TREASURE_WELKIN;
        Need("Chosen2").Active = type == GUILD_RARE_TREASURE_STOPPING_WAR;
        BindText("Name", $"GuildTeasureName{(int)type}");
        BindText("Desc", $"GuildTeasureDesc{(int)type}");
        BindText("Produce", $"GuildTeasureProduce{(int)type}");
        ShowUse();
    }

    private void ShowUse()
    {
        var text = Need<Text>("UseText");
        // treatureTime is a point in time in seconds, on the same clock as GetTotleSeconds, so the
        // protection lasts while it lies ahead.
        bool isProtected = _chosen == GUILD_RARE_TREASURE_STOPPING_WAR && Guild.guildInfo.treatureTime > UtilTools.GetTotleSeconds();
        bool isBusy = _chosen == GUILD_RARE_TREASURE_WELKIN && Guild.CheckTwoBuilding();
        Need<Button>("BtnUse").Usable = !isProtected && !isBusy;
        // A countdown from an earlier call would go on writing over the text, for instance after a
        // switch to the other treasure.
        CountDown.Stop(text);
        text.Content = TextManager.GetUIString(isBusy ? "Text_Using" : "Text_Use");
        // Calling ShowUse at the end makes the button usable again without waiting for a reply.
        if (isProtected)
            CountDown.Until(text, Guild.guildInfo.treatureTime, onEnd: ShowUse);
    }

    private void Use()
    {
        if (!Guild.IsOfficer)
            GuildLife.ShowNotice("GuildPositionLow");
        else if (Guild.GetGuildTreasureInfo(_chosen) < 1)
            GuildLife.ShowNotice("GuildPanelNoTreasure");
        else if (_chosen == GUILD_RARE_TREASURE_STOPPING_WAR)
            GuildLife.OnLogicUseGuildTreature(_chosen);
        else
            ChooseBuilding();
    }

    private void ChooseBuilding()
    {
        // No treasure is spent here. The flag is set on the shared guild data before the guild
        // panel opens, so it already holds when that panel shows.
        Guild.BTreatureBuild = true;
        Hide();
        GuildPanel.Show();
        SystemPrompt.ShowMsgBox(TextManager.GetUIString("UI_Tips"), TextManager.GetString("GuildTreatureBuildTip1"));
    }
}
