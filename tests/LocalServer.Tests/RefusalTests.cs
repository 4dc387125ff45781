/*
 * Sends requests that the server should refuse and compares the notices that come back with the
 * expected reasons. The constructor registers a callback that gathers notice names in _notices,
 * and NoticesFor clears that list, sends one request and returns what arrived. One test puts the
 * player into a state that blocks all listed exits for the same reason; the other takes away what
 * the requests need, and also covers requests that must stay without a notice.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>A refused request of the player shows its reason once.</summary>
public sealed class RefusalTests : ServerFixture
{
    private const string Partner = "Pet001";

    /// <summary>
    /// Requests that would take the player to another scene. Each state of the first test runs
    /// through the whole list, so a new entry must be refused for the same reason in all four
    /// states.
    /// </summary>
    private static readonly PlayerRequest[] s_exits =
    [
        new(CustomHeader.CLIENT_CUSTOMMSG_MAP, 1, 12),
        new(CustomHeader.CLIENT_CUSTOMMSG_QUERY_SCENE, (int)SecretSecondMsg.SECRET_SCENE_IN, 511),
        new(CustomHeader.CLIENT_CUSTOMMSG_PRACTICE_SCENE, (int)CS_PracticeSecret.CS_PRACTICE_SCENE_ENTER),
        new(CustomHeader.CLIENT_CUSTOMMSG_WORLD_TOWER, (int)C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_START_CHALLENGE, 1),
        new(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_IN, 11),
        new(CustomHeader.CLIENT_CUSTOMMSG_PRISONER, (int)PrisonerC2SMsg.PRISONER_SWITCH_POS),
        new(CustomHeader.CLIENT_CUSTOMMSG_GUILD_STATION, (int)CS_GUILD_STATION.CS_GUILD_STATION_ENTRY),
    ];

    private readonly List<string> _notices = [];

    public RefusalTests() => OnMessage(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, values =>
    {
        // The name of a notice directly follows the value for its type, wherever that stands among
        // the values. Messages without this type, or with an empty last value, are ignored.
        if (values[^1] != "" && Array.IndexOf(values, $"{(int)TIPSTYPE.TIPSTYPE_SYSFUNCTION_PROMPT_MESSAGE}") is >= 0 and var type)
            _notices.Add(values[type + 1]);
    });

    private sealed record PlayerRequest(CustomHeader Message, params object[] Values);

    [Theory]
    [InlineData("fight", "sys_info_map_string4")]
    [InlineData("dungeon 511", "sys_busy")]
    [InlineData("jail 60", "jail_not_here")]
    [InlineData("hurt 100000", "sys_dead")]
    public void AllExitsNameTheReasonOfARefusal(string state, string reason)
    {
        // A low level or a missing guild is a reason for refusal of its own, as the other test
        // shows. Both are ruled out here, so that just the state under test can explain the
        // notice.
        Execute("level 60");
        Execute("guild");
        Change(static player => player.GoTo(player.World.FirstScene));
        EnterScene();

        // Entering a scene revives the player, so the server must handle that first.
        WaitForServer();
        // A fight is started by hand: a beast that spawns beside the player deals one point of
        // damage. The other states are console commands.
        if (state == "fight")
            Change(static player => player.TakeDamage(1, (Monster)player.World.Spawn("beast_boar", player.Scene!, player.Position)));
        else
            Execute(state);
        // Each text pairs a request with its notices, so a failure shows which exit was wrong. A
        // notice that appears twice gives "sys_dead, sys_dead" and doesn't match either.
        Assert.Equal(s_exits.Select(exit => $"{exit.Message}: {reason}"), s_exits.Select(NoticesFor));
    }

    [Fact]
    public void RefusalsNameWhatIsMissing()
    {
        const int bag = DataViewRecordNameDefine.VIEWPORT_ITEM_BOX, equipment = DataViewRecordNameDefine.RoleEquipDataViewId;
        (int weapon, string chest) = Read(static player =>
        {
            // Picks the next of three careers, so that it differs from the player's own: career 1
            // gives Equip2101001, and career 3 wraps around to Equip1101001.
            string weaponOfOtherCareer = $"Equip{(player.Career % 3) + 1}101001", chest = "Item8020005";
            Bag.Add(player, weaponOfOtherCareer, 1);
            Bag.Add(player, chest, 1);
            Item Find(string id) => player.Container(bag).Items.First(item => Bag.IdOf(item) == id);
            // The weapon is addressed by its slot and the chest by its unique id, as the requests
            // below expect. Moving items in the bag between here and the requests would make the
            // slot stale.
            return (Find(weaponOfOtherCareer).Slot, Find(chest).Get("UniqueID", ""));
        });
        (PlayerRequest PlayerRequest, string Reason)[] requests =
        [
            (new(CustomHeader.CLIENT_CUSTOMMSG_MAP, 1, 1010), "sys_info_tool_box_027"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_WORLD_TOWER, (int)C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_START_CHALLENGE, 1), "sys_too_young"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_IN, 11), "sys_too_young"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_GUILD_STATION, (int)CS_GUILD_STATION.CS_GUILD_STATION_ENTRY), "ChatPanel_NoGuild"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_EXCHANGE_CAPITAL, 1, 5), "ui_form_nation_official_module_35"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_EXCHANGE_CAPITAL, 3, 5), "sys_secret_scene_22"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_SHOP, (int)ActivitType.CS_SHOP_BUY_PLUS_ITEM, "Item2020002", 1),
                "ui_form_nation_official_module_35"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_PET, (int)CSPartnerMsg.PET_VISIT, 0, Partner), "sys_too_few"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_PET, (int)CSPartnerMsg.PET_AWAKEN, Partner), "sys_too_few"),
            (new(CustomHeader.CLIENT_CUSTOMSG_CHANGE_NAME, (int)ChangeNameCustomMsg.CHANGE_NAME_CUSTOMMSG_BEGIN_CHANGE, "Wen"),
                "sys_too_few"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_PRACTICE_SCENE, (int)CS_PracticeSecret.CS_PRACTICE_SCENE_ENTER), "sys_too_young"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, (int)ArenaC2SMsg.ARENA_C2S_CHALLENGE_SOMEONE, "Quill"), "sys_too_young"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, (int)C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CONFIRM_ESCORT, 1), "sys_too_young"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, (int)C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_ON), "escort_none"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_GUILD_FLAG, (int)GuildFlagC2SMsg.GF_C2S_MSG_IS_ATTACK_FLAG, 1), "sys_too_young"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_GUILD_FLAG, (int)GuildFlagC2SMsg.GF_C2S_MSG_OCCUPY_FLAG, 1, 0), "ChatPanel_NoGuild"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_DONATE, 1), "ChatPanel_NoGuild"),

            (new(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)PackageUpdateType.TOOL_BOX_SUBMSG_MOVEITEM, bag, weapon, equipment, 1),
                "sys_other_career"),
            (new(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, (int)PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM, chest, 1, bag), "sys_too_few"),

            // A window may show items that are gone meanwhile.
            (new(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, (int)PackageUpdateType.TOOL_BOX_SUBMSG_SELL, "sold", 1), "sys_in_vain"),

            // Only automatic requests are refused without a notice.
            (new(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_MEMBER_LIST), ""),
            (new(CustomHeader.CLIENT_CUSTOMMSG_SKILL_UPGRADE, (int)CustomSkillSetupMsg.C2S_ESKILL_UPGRADE_MULTI, "11101"), ""),
            (new(CustomHeader.CLIENT_CUSTOMMSG_USE_FLYING_SKILL, 0, 0, 0, 0f), ""),

            // Entering a zone ends the search for a team, even if there was none.
            (new(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Match, 0, 11), ""),

            // Only the receiver gets a private message.
            (new(CustomHeader.CLIENT_CUSTOMMSG_CHAT, 0, 0, "Hello", "Quill"), ""),
        ];
        // Runs before the first request is sent, since the array above only describes them. The
        // player gets the partner that both pet requests name, and each currency is lowered by its
        // own balance to zero, so that what costs money is refused.
        Change(static player =>
        {
            Features.Partners.Partners.GivePartner(player, Partner);
            foreach (Currency currency in Enum.GetValues<Currency>())
                Purse.Change(player, currency, -Purse.BalanceOf(player, currency));
        });
        // The requests go out one after another while Assert.Equal walks through the second
        // sequence. They share one player, so an entry that changes the player's state affects
        // those after it.
        Assert.Equal(requests.Select(static request => $"{request.PlayerRequest.Message}: {request.Reason}"),
            requests.Select(request => NoticesFor(request.PlayerRequest)));
    }

    /// <summary>Sends a request. Returns its name with all notices that it causes.</summary>
    private string NoticesFor(PlayerRequest request)
    {
        // The notice that the player is dead isn't repeated at once, unless an allowed request comes in between.
        Send(CustomHeader.CLIENT_CUSTOMMSG_GET_SERVERTIME);
        // Waits before clearing, so that late notices of earlier steps can't be counted for this
        // request.
        WaitForServer();
        _notices.Clear();
        Send(request.Message, request.Values);
        // Without this second wait the list would be read before the answer has arrived, and an
        // expected silence would pass unproven.
        WaitForServer();
        // Several notices are joined with commas, and none leaves nothing after the colon, which
        // is what an empty reason expects.
        return $"{request.Message}: {string.Join(", ", _notices)}";
    }
}
