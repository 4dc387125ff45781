/*
 * Plays the guild fight as one long story: sign-up, groups, the battle on the field, the victory
 * and leaving the guild. The constructor puts the player into a new guild and collects the
 * server's answers in _messages, which the test later counts and reads by message id. SendFight
 * sends the requests, and HasReceived looks for an answer after the server has caught up. The
 * steps build on each other, since counts include the answers to earlier requests and the console
 * commands move the activity on, so a step can't be moved or removed alone.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>The great fight between guilds, from the first member who signs up to the victory.</summary>
public sealed class GreatFightTests : ServerFixture
{
    private readonly ServerMessages _messages;

    public GreatFightTests()
    {
        Execute("level 45");
        Execute("money Gold 1000");
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_CREATE, new WideStr("Late Lanterns"), 0, new WideStr("龍"));
        // The server sets the guild only when it handles the request, so the constructor waits for
        // a name. The sign-up in the test needs this guild.
        WaitUntil(() => Read(static player => player.Guild.Length) > 0);
        _messages = Receive(CallbackDefine.SERVER_CUSTOMMSG_GVG_BATTLE);
    }

    [Fact]
    public void AGuildSignsUpFormsGroupsAndFights()
    {
        // The activity isn't open yet, so this sign-up must stay unanswered.
        SendFight(GVGActivityC2SMessage.GVGA_C2S_SIGN_UP, 0);
        Assert.False(HasReceived(GVGActivityS2CMessage.GVGA_S2C_SNYC_SIGH_UP));

        Execute("greatfight");
        // Three sign-ups are sent, one with 4 and two with 0, but the count checked further down
        // must be 1, so two of them must have no effect.
        SendFight(GVGActivityC2SMessage.GVGA_C2S_SIGN_UP, 4);
        SendFight(GVGActivityC2SMessage.GVGA_C2S_SIGN_UP, 0);
        SendFight(GVGActivityC2SMessage.GVGA_C2S_SIGN_UP, 0);
        WaitUntil(() => HasReceived(GVGActivityS2CMessage.GVGA_S2C_SNYC_SIGH_UP));

        Execute("greatfight");
        // Four moves and a lock are sent, but only two adjustments may come back. The wait is for
        // exactly 2, so it fails if more have arrived by the time it checks.
        SendFight(GVGActivityC2SMessage.GVGA_C2S_ADJUST_CHANGE_GROUP, new WideStr("Wei"), -1);
        SendFight(GVGActivityC2SMessage.GVGA_C2S_IS_LOCK_ADJUST, 1);
        SendFight(GVGActivityC2SMessage.GVGA_C2S_ADJUST_CHANGE_GROUP, new WideStr("Wei"), -1);
        SendFight(GVGActivityC2SMessage.GVGA_C2S_ADJUST_CHANGE_GROUP, new WideStr("Wei"), 0);
        SendFight(GVGActivityC2SMessage.GVGA_C2S_ADJUST_CHANGE_GROUP, new WideStr("Wei"), 3);
        WaitUntil(() => _messages.Count(GVGActivityS2CMessage.GVGA_S2C_SNYC_ADJUST) == 2);
        // The sign-ups are counted only here, after later requests have been answered, so that a
        // late second answer would be noticed.
        Assert.Equal(1, _messages.Count(GVGActivityS2CMessage.GVGA_S2C_SNYC_SIGH_UP));

        // Five members are called and sign up. Four of them fill the first group, and the fifth is the first of the second group.
        string[] members = ["Kell Weir", "Maud Moor", "Osric Crane", "Rowan Quarry", "Torben Gorse"];
        foreach (string name in members)
        {
            // The application is made directly on the server, because the member has no client
            // here. It must exist before the player accepts it.
            Change(player => player.World.Role(name)!
                .Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr(player.Guild)));
            Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_ACCEPT_APPLY, new WideStr(name));
        }
        // The number of names comes first, then each name: 5, "Kell Weir", and so on.
        SendFight(GVGActivityC2SMessage.GVGA_C2S_REQ_CALL_PLAYER, [members.Length, .. members.Select(static name => new WideStr(name))]);
        WaitUntil(() => _messages.Count(GVGActivityS2CMessage.GVGA_S2C_CALL_RESULT) == members.Length);
        // Groups count from 0, so the fifth member is in group 1.
        Assert.Equal(1, _messages.Last<(int, int, int, string Name, int Group)>(GVGActivityS2CMessage.GVGA_S2C_CALL_RESULT).Group);

        // Players in a fight are transferred to the field, too.
        Execute("greatfight");
        Execute("greatfight");
        WaitUntil(() =>
        {
            // This condition also acts. On each check it lets Kell Weir hit the player if
            // PropFightState is 0, so that the player is in a fight when the transfer to scene
            // 3007 comes.
            Change(static player =>
            {
                if (player.Get(ObjPropDefine.PropFightState, 0) == 0)
                    player.TakeDamage(1, player.World.Role("Kell Weir")!);
            });
            return Read(static player => player.Scene?.Number == 3007);
        });
        EnterScene();

        // A traveller who follows the player isn't there twice.
        Change(static player => player.World.Role("Torben Gorse")!.GoToPlayer(player));
        // The names found are sorted, so the array of members must stay in alphabetical order. A
        // second Torben Gorse would make six names instead of five.
        Assert.Equal(members, Read(static player => player.Scene!.Entities.OfType<Player>()
            .Where(other => other.Traveller is { Id: > 0 } && other.Get(ObjPropDefine.PropCamp, 0) == player.Get(ObjPropDefine.PropCamp, 0))
            .Select(static other => other.Name).Order().ToArray()));
        Execute("battle next");

        // A lantern gives its buff to the first player who comes near. On the map, players can point at towers, but not at trees.
        Change(static player => player.SetPosition(player.Position with { X = -44, Z = 0 }));
        WaitUntil(() => Read(static player => player.Get(ObjPropDefine.PropGVGSkillEffect, 0)) == 1);
        ServerMessages field = Receive(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_GVG_LOGIC);
        foreach (string place in (string[])["TREE-1", "BUILDING-7"])
            Send(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_GVG_LOGIC, (int)C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_MAP_CLICK, place);
        // The tree was clicked before the building, so once the building is answered, an answer to
        // the tree should be there too.
        WaitUntil(() => field.Has(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_CLICK));
        Assert.Equal(["BUILDING-7"], field.All<string>(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_CLICK));

        // Players who leave disappear from the map.
        WaitUntil(() => field.Has(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_PLAYER));
        string gone = Read(static player =>
        {
            Player soldier = player.Scene!.Entities.OfType<Player>().First(static other => other.Get(ObjPropDefine.PropCamp, 0) == 2);
            player.Scene.Remove(soldier);
            return $"{soldier.Id}";
        });
        // Each map message is a flat list with three strings per mark. The first is the id, and
        // the second is a number whose bits above the lowest 16 must be 1: 65536 >> 16 is 1, but
        // 131072 >> 16 is 2.
        WaitUntil(() => field.All<string[]>(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_PLAYER)
            .Any(map => map.Chunk(3).Any(mark => mark[0] == gone && int.Parse(mark[1]) >> 16 == 1)));

        // Dead players choose one of two auras, and keep it until they leave.
        Change(static player => player.TakeDamage(1_000_000,
            player.Scene!.Entities.OfType<Player>().First(other => other.Get(ObjPropDefine.PropCamp, 0) == 2)));
        WaitUntil(() => field.Has(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_AURA));
        (string firstAura, string secondAura) = field.Last<(string, string)>(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_AURA);
        // Both auras are requested in turn, and the property must show the first.
        Send(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_GVG_LOGIC, (int)C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_AURA, firstAura);
        Send(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_GVG_LOGIC, (int)C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_AURA, secondAura);
        WaitUntil(() => Read(static player => player.Get(ObjPropDefine.PropGVGGloryAura, "")) == firstAura);

        // Buffs and their effects end with the fight.
        Execute("heal");
        // The lantern on this side gives effect 2, which replaces the 1 from the lantern at X =
        // -44.
        Change(static player => player.SetPosition(player.Position with { X = 44, Z = 0 }));
        WaitUntil(() => Read(static player => player.Get(ObjPropDefine.PropGVGSkillEffect, 0)) == 2);
        Execute("battle end 1");
        // The effect's number and the buff's item are stored separately, so both must be gone.
        Assert.Equal((0, false), Read(static player => (player.Get(ObjPropDefine.PropGVGSkillEffect, 0),
            player.Container(DataViewRecordNameDefine.VIEWPORT_BUFFER).Items.Select(Bag.IdOf).Contains("buff_moon"))));
        SendFight(GVGActivityC2SMessage.GVGA_C2S_REQUEST_MAIN_INFO);
        WaitUntil(() => _messages.All<(int Stage, int SecondsLeft, int Fights, int Wins)>(GVGActivityS2CMessage.GVGA_S2C_MAIN_INFO_REPLY)
            .Any(static info => info.Wins == 1));

        // Players who leave the guild also leave the field.
        Execute("heal");
        // The player founded the guild, so another member becomes captain before the player quits.
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_CAPTAIN_TRANSFER, new WideStr(members[0]));
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_QUIT);
        Assert.Equal("", Read(static player => player.Guild));
        WaitUntil(() => Read(static player => player.Scene?.Number) != 3007);
        Assert.Equal("", Read(static player => player.Get(ObjPropDefine.PropGVGGloryAura, "")));
    }

    private void SendFight(GVGActivityC2SMessage message, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_GVG_BATTLE, [(int)message, .. values]);

    /// <summary>
    /// Waits for the server first. Otherwise a check that nothing was received could pass just
    /// because the answer was still on its way.
    /// </summary>
    private bool HasReceived(GVGActivityS2CMessage message)
    {
        WaitForServer();
        return _messages.Has(message);
    }
}
