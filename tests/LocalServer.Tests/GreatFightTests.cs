using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>A guild from its first fighter who signs up until the field is won.</summary>
public sealed class GreatFightTests : ServerFixture
{
    private readonly ServerMessages _news;

    public GreatFightTests()
    {
        Execute("level 45");
        Execute("money Gold 1000");
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_CREATE, new WideStr("Late Lanterns"), 0, new WideStr("龍"));
        WaitUntil(() => Read(static player => player.Guild.Length) > 0);
        _news = Receive(CallbackDefine.SERVER_CUSTOMMSG_GVG_BATTLE);
    }

    [Fact]
    public void AGuildSortsItsGroupsAndIsBroughtToTheField()
    {
        Say(GVGActivityC2SMessage.GVGA_C2S_SIGN_UP, 0);
        Assert.False(Heard(GVGActivityS2CMessage.GVGA_S2C_SNYC_SIGH_UP));

        Execute("greatfight");
        Say(GVGActivityC2SMessage.GVGA_C2S_SIGN_UP, 4);
        Say(GVGActivityC2SMessage.GVGA_C2S_SIGN_UP, 0);
        Say(GVGActivityC2SMessage.GVGA_C2S_SIGN_UP, 0);
        WaitUntil(() => Heard(GVGActivityS2CMessage.GVGA_S2C_SNYC_SIGH_UP));

        Execute("greatfight");
        Say(GVGActivityC2SMessage.GVGA_C2S_ADJUST_CHANGE_GROUP, new WideStr("Wei"), -1);
        Say(GVGActivityC2SMessage.GVGA_C2S_IS_LOCK_ADJUST, 1);
        Say(GVGActivityC2SMessage.GVGA_C2S_ADJUST_CHANGE_GROUP, new WideStr("Wei"), -1);
        Say(GVGActivityC2SMessage.GVGA_C2S_ADJUST_CHANGE_GROUP, new WideStr("Wei"), 0);
        Say(GVGActivityC2SMessage.GVGA_C2S_ADJUST_CHANGE_GROUP, new WideStr("Wei"), 3);
        WaitUntil(() => _news.Count(GVGActivityS2CMessage.GVGA_S2C_SNYC_ADJUST) == 2);
        Assert.Equal(1, _news.Count(GVGActivityS2CMessage.GVGA_S2C_SNYC_SIGH_UP));

        // Five are called, who come themselves. With four of them the first group is full, and the last one begins the second.
        string[] called = ["Kell Weir", "Maud Moor", "Osric Crane", "Rowan Quarry", "Torben Gorse"];
        foreach (string name in called)
        {
            Change(player => player.World.Role(name)!
                .Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr(player.Guild)));
            Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_ACCEPT_APPLY, new WideStr(name));
        }
        Say(GVGActivityC2SMessage.GVGA_C2S_REQ_CALL_PLAYER, [called.Length, .. called.Select(static name => new WideStr(name))]);
        WaitUntil(() => _news.Count(GVGActivityS2CMessage.GVGA_S2C_CALL_RESULT) == called.Length);
        Assert.Equal(1, _news.Last<(int, int, int, string Name, int Group)>(GVGActivityS2CMessage.GVGA_S2C_CALL_RESULT).Group);

        // Whoever hunts without a pause is fetched, too.
        Execute("greatfight");
        Execute("greatfight");
        WaitUntil(() =>
        {
            Change(static player =>
            {
                if (player.Get(ObjPropDefine.PropFightState, 0) == 0)
                    player.TakeDamage(1, player.World.Role("Kell Weir")!);
            });
            return Read(static player => player.Scene?.Number == 3007);
        });
        EnterScene();

        // Who goes with the player anyway isn't there twice.
        Change(static player => player.World.Role("Torben Gorse")!.GoToPlayer(player));
        Assert.Equal(called, Read(static player => player.Scene!.Entities.OfType<Player>()
            .Where(one => one.Traveller is { Id: > 0 } && one.Get(ObjPropDefine.PropCamp, 0) == player.Get(ObjPropDefine.PropCamp, 0))
            .Select(static one => one.Name).Order().ToArray()));
        Execute("battle next");

        // A lantern blesses whoever comes to it. A tower on the map can be pointed at, a tree can't.
        Change(static player => player.SetPosition(player.Position with { X = -44, Z = 0 }));
        WaitUntil(() => Read(static player => player.Get(ObjPropDefine.PropGVGSkillEffect, 0)) == 1);
        ServerMessages field = Receive(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_GVG_LOGIC);
        foreach (string place in (string[])["TREE-1", "BUILDING-7"])
            Send(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_GVG_LOGIC, (int)C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_MAP_CLICK, place);
        WaitUntil(() => field.Has(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_CLICK));
        Assert.Equal(["BUILDING-7"], field.All<string>(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_CLICK));

        // Who falls chooses one of two auras, and has it until he leaves.
        Change(static player => player.TakeDamage(1_000_000,
            player.Scene!.Entities.OfType<Player>().First(other => other.Get(ObjPropDefine.PropCamp, 0) == 2)));
        WaitUntil(() => field.Has(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_AURA));
        (string first, string second) = field.Last<(string, string)>(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_AURA);
        Send(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_GVG_LOGIC, (int)C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_AURA, first);
        Send(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_GVG_LOGIC, (int)C2S_GVGLogic_SubMsg.C2S_GVGLOGIC_SUBMSG_AURA, second);
        WaitUntil(() => Read(static player => player.Get(ObjPropDefine.PropGVGGloryAura, "")) == first);

        // No blessing outlasts the fight, nor does its light.
        Execute("heal");
        Change(static player => player.SetPosition(player.Position with { X = 44, Z = 0 }));
        WaitUntil(() => Read(static player => player.Get(ObjPropDefine.PropGVGSkillEffect, 0)) == 2);
        Execute("battle end 1");
        Assert.Equal((0, false), Read(static player => (player.Get(ObjPropDefine.PropGVGSkillEffect, 0),
            player.Container(DataViewRecordNameDefine.VIEWPORT_BUFFER).Items.Select(Bag.IdOf).Contains("buff_moon"))));
        Say(GVGActivityC2SMessage.GVGA_C2S_REQUEST_MAIN_INFO);
        WaitUntil(() => _news.All<(int Stage, int SecondsLeft, int Fights, int Wins)>(GVGActivityS2CMessage.GVGA_S2C_MAIN_INFO_REPLY)
            .Any(static info => info.Wins == 1));

        // Whoever leaves the guild leaves its field, too.
        Execute("heal");
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_CAPTAIN_TRANSFER, new WideStr(called[0]));
        Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_QUIT);
        Assert.Equal("", Read(static player => player.Guild));
        WaitUntil(() => Read(static player => player.Scene?.Number) != 3007);
        Assert.Equal("", Read(static player => player.Get(ObjPropDefine.PropGVGGloryAura, "")));
    }

    private void Say(GVGActivityC2SMessage what, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_GVG_BATTLE, [(int)what, .. values]);

    private bool Heard(GVGActivityS2CMessage what)
    {
        Read(static _ => 0);
        return _news.Has(what);
    }
}
