/*
 * Opens the guild's windows on sample data, with canned replies in place of a real server's.
 * `SampleGuild.Enter` creates the role, registers a reply for each request it covers and then
 * sends the first requests; a stage calls it and afterwards shows one page of `GuildPanel`. The
 * stages for the guild list and for another guild's details start from `SampleRole` instead and
 * register their own replies. In all of them the replies must be registered before the window
 * opens, because a window may send its requests as soon as it does.
 */
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Guild;

/// <summary>A sample guild with replies to the main requests of the guild's windows. By default the player is its master.</summary>
internal static class SampleGuild
{
    /// <summary>
    /// The index of a name drives that member's numbers in the member list, and the array's length
    /// is the member count in two replies. One name contains markup, which shows whether a window
    /// escapes names.
    /// </summary>
    private static readonly string[] s_names = ["Wei Lan", "Anwen", "Lio of the Reeds", "Sera Wren", "<b>Quill</b>", "Dunstan Pike",
        "Ada Fairweather", "Bastian Crow", "Celia Rush", "Doran Pike"];

    /// <summary>
    /// The position goes into the role's property, the role's field and the guild info reply, so
    /// that the three agree. Pass something other than 0 to see the windows as a lower rank.
    /// </summary>
    public static CRoleObject Enter(int position = 0)
    {
        CRoleObject role = SampleRole.Enter();
        SampleServer.Set(role, ObjPropDefine.PropGuildPosition, position);
        SampleServer.Set(role, ObjPropDefine.PropGuildShortName, "灯");
        SampleServer.Set(role, ObjPropDefine.PropGuildName, "Nine Lanterns");
        (role.mstrGuildName, role.miGuildPosition) = ("Nine Lanterns", position);
        // Log times are offsets from this moment, so the entries have the same age whenever the
        // stage is opened.
        long now = UtilTools.GetTotleSeconds();
        // Values in a reply are positional: adding, dropping or swapping one shifts what the
        // client reads after it.
        Answer(CSGuildMsg.CS_GUILD_GUILD_INFO, SCGuildMsg.SC_GUILD_GUILD_INFO,
            Wide("Nine Lanterns"), Wide("Wei Lan"), 2, s_names.Length, 25, Wide("The roof of the guest house leaks. Who has a ladder?"),
            4_310, 2, position, 3, Wide("Nine lights on the river, and a tenth for you."), 48_200, 0, 0L, 1);
        // Five groups of three values with no count in front, numbered 1 to 5 by their first
        // value.
        Answer(CSGuildMsg.CS_GUILD_GET_GUILD_NUM, SCGuildMsg.SC_GUILD_GUILD_NUM_INFO,
            1, 24_300, 0, 2, 100, 0, 3, 160, 0, 4, 45, 0, 5, 80, 0);
        // Six groups of five values, numbered 1 to 6 and again without a count. The second group,
        // for example, is 2, 1, 900, 1, 0.
        Answer(CSGuildMsg.CS_GUILD_GET_GUILD_BUILDING, SCGuildMsg.SC_GUILD_BUILDING_INFO,
            1, 2, 0, 0, 0, 2, 1, 900, 1, 0, 3, 1, 600, 2, 0, 4, 1, 0, 0, 0, 5, 2, 0, 0, 0, 6, 5, 0, 0, 0);
        Answer(CSGuildMsg.CS_GUILD_GET_RARE_TREASURE_LIST, SCGuildMsg.SC_GUILD_RARE_TREASURE_LIST, 2, 1, 2, 2, 0);
        // A count of 2, then a number and a name for each entry.
        Answer(CSGuildMsg.CS_GUILD_GET_PETITION_LIST, SCGuildMsg.SC_GUILD_GET_PETTION_LIST, 2, 0,
            Wide("Sera Wren"), 0, Wide("Dunstan Pike"));
        Answer(CSGuildMsg.CS_GUILD_GET_GUILD_SET_INFO, SCGuildMsg.SC_GUILD_SET_INFO, Wide(""), 1, 20, 100, 10_000, 0, 0, 0);
        // After two zeros and the count come eleven values per member. The last name, at index 9,
        // gets 4, its name, 2, 19, 1, 870, 5,150, 0, 81, 0, 9. The list is itself the `params`
        // array, so its elements become separate values of the message.
        Answer(CSGuildMsg.CS_GUILD_MEMBER_LIST, SCGuildMsg.SC_GUILD_MEMBER_LIST,
            [0, 0, s_names.Length, .. s_names.SelectMany((name, index) => (object[])[Math.Min(index, 4), Wide(name), 1 + index % 2,
                46 - index * 3, 1 + index % 3, 2_400 - index * 170, 18_200 - index * 1_450, index < 4 ? 1 : 0, index * 9, 0, index])]);
        Answer(CSGuildMsg.CS_GUILD_APPLY_LIST, SCGuildMsg.SC_GUILD_APPLY_LIST, 2, Wide("Tamsin Vale"), 2, 19, 3, 3_120, 1,
            Wide("Odo Marsh"), 1, 25, 3, 5_870, 0);
        // A count of 7, then type, time and text for each entry, oldest first. The texts pack
        // their arguments with commas, so a comma inside an argument would split it. The first
        // entry is 90,000 seconds, or 25 hours, old.
        Answer(CSGuildMsg.CS_GUILD_LOG, SCGuildMsg.SC_GUILD_LOG,
            7, 1, now - 90_000, Wide("Sera Wren"),
            14, now - 80_000, Wide("Lio of the Reeds,GuildInfoPanel_Memeber_Position3,GuildInfoPanel_Memeber_Position1"), 4, now - 7_000,
            Wide("1,Anwen,1,1000"), 18, now - 5_000, Wide("0,Wei Lan,2,2"), 5, now - 3_000, Wide("7,,1,800"), 18, now - 60, Wide("3,5,2"),
            21, now - 50, Wide("0,Nine Lanterns,150,GuildBonus_Gifts"));
        // Seven groups of four values, each led by its id, from 9001 to 9007.
        Answer(CSGuildMsg.CS_GUILD_GET_SKILL_LIST, SCGuildMsg.SC_GUILD_SKILL_LIST,
            9001, 2, 45, 1, 9002, 1, 0, 0, 9003, 3, 10, 2, 9004, 1, 0, 0, 9005, 1, 0, 0, 9006, 1, 0, 0, 9007, 1, 0, 0);
        // A count of 4, then four values per item: its index, its id and two numbers. Change the
        // count together with the groups.
        Answer(CSGuildMsg.CS_GUILD_SHOP_LIST, SCGuildMsg.SC_GUILD_SHOP_LIST, 4, 0, "Item1010002", 10, 10, 1, "Item2010001", 10, 7, 2,
            "Item2120007", 5, 0, 3, "Item8010003", 2, 2);
        Answer(CSGuildMsg.CS_GUILD_GET_TOMORROW_SHOP_LIST, SCGuildMsg.SS_GUILD_TOMOROW_SHOP_LIST, 4,
            "Item1010002", "Item2010001", "Item2120007", "Item8010003");
        Answer(CSGuildMsg.CS_GUILD_GET_BONUS_INFO, SCGuildMsg.SC_GUILD_BONUS_INFO, 840, 150, 2, Wide("Anwen"), 1, Wide("Sera Wren"), 3);
        Answer(CSGuildMsg.CS_GUILD_GET_WELFARE_INFO, SCGuildMsg.SC_GUILD_WELFARE_INFO, 800, 2_150);
        // These requests come last, since their replies have to be registered first. They load the
        // guild's basic data before a stage shows its page.
        GuildLife.OnLogicQueryGuildInfo();
        GuildLife.OnLogicRequestGuildNum("Nine Lanterns");
        GuildLife.OnLogicRequestGuildBuildingInfo();
        GuildLife.OnLogicRequestGuildSkills();
        return role;
    }

    /// <summary>
    /// Wraps text for messages that carry wide strings. Item ids are passed as plain strings
    /// instead. The result is an `object` so that it fits among the mixed values of a reply.
    /// </summary>
    public static object Wide(string text) => WideStr.Make(text);

    /// <summary>
    /// Puts the reply's id in front of the values and sends them on every such request. The
    /// request's own arguments are ignored, and the values are fixed when the reply is registered.
    /// </summary>
    public static void Answer(CSGuildMsg request, SCGuildMsg reply, params object[] values) =>
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_GUILD, request,
            _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD, [reply, .. values]));
}

public sealed class GuildPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show();
    }
}

public sealed class GuildMembersStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.Member);
    }
}

public sealed class GuildChronicleStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.Log);
    }
}

public sealed class GuildApplicantsStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.Apply);
    }
}

public sealed class GuildConditionsStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.ApplySet);
    }
}

public sealed class GuildDonationStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.Donate);
    }
}

public sealed class GuildTreasuresStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.Treature);
    }
}

/// <summary>
/// Requests the buildings once more, after the request in `Enter`, and gets the same canned values.
/// </summary>
public sealed class GuildBuildingStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildLife.OnLogicRequestGuildBuildingInfo();
        GuildPanel.Show(GuildPanel.SubUIType.BuildInfo);
    }
}

public sealed class GuildNoticeStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.Help);
    }
}

/// <summary>Thirty-six guilds to page through.</summary>
public sealed class GuildListPanelStage : PanelStage
{
    /// <summary>
    /// With 15 to a page, pages 0 and 1 are full, page 2 holds ranks 31 to 36 and page 3 is empty.
    /// </summary>
    private const int GuildCount = 36;
    private const int PageSize = 15;

    protected override void Open()
    {
        SampleRole.Enter();
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_GUILD_LIST, static request =>
        {
            int page = request.Int();
            // Ten values per guild, computed from its rank with integer division. Rank 36 gets 6 -
            // 5 = 1, 25 - 18 = 7 and 91,000 / 36 = 2,527; the flag is 1 for ranks 2, 7, 12 and so
            // on.
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_VIRTUALREC_ADD,
                ["guild_list", .. Enumerable.Range(1, GuildCount).Skip(page * PageSize).Take(PageSize).SelectMany(static rank => (object[])
                [
                    rank, SampleGuild.Wide($"Guild number {rank}"), 6 - (rank / 7), SampleGuild.Wide("Lio of the Reeds"), 40, 25,
                    25 - (rank / 2), rank % 5 == 2 ? 1 : 0, SampleGuild.Wide("We drink tea and win wars, in this order."), 91_000 / rank,
                ])]);
        });
        UIManager.CreatePanel<GuildListPanel>();
    }
}

public sealed class GuildInfoPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        SampleGuild.Answer(CSGuildMsg.CS_GUILD_GET_GUILD_SYSMBOL, SCGuildMsg.SC_GUILD_GUILD_SYSMBOL, 2, SampleGuild.Wide("河"));
        // The reply doesn't look at the requested name, so keep the name in it equal to the one
        // passed to `Show` below.
        SampleGuild.Answer(CSGuildMsg.CS_GUILD_GET_OTHER_GUILD_INFO, SCGuildMsg.SC_GUILD_OTHER_GUILD_INFO,
            SampleGuild.Wide("River Guard"), 2, 340, 52_000, 6,
            SampleGuild.Wide("Rook"), SampleGuild.Wide(""), SampleGuild.Wide("We hold the crossings. Come when your arm is steady."), 30, 0,
            1, 1, 9, 3, 1, 3, 2, 2, 5, 4, 64_300, 1, 55, 90);
        GuildInfoPanel.Show("River Guard");
    }
}

public sealed class GuildShopStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.Shop);
    }
}

/// <summary>
/// Relies on the default position 0: `GuildPage.MayOpen` turns players who aren't officers away
/// from officers' pages.
/// </summary>
public sealed class GuildShopChoiceStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.ShopSelect);
    }
}

public sealed class GuildAcademyStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.SKill);
    }
}

public sealed class GuildBonusStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.Bonu);
    }
}

public sealed class GuildBonusIncomeStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.BonuList);
    }
}

public sealed class GuildSalaryStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.Salary);
    }
}

public sealed class GuildActivitiesStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.ActivityAndWelfare);
    }
}

public sealed class GuildWelfareStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        GuildPanel.Show(GuildPanel.SubUIType.Welfare);
    }
}
