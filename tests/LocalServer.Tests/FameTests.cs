/*
 * Checks how achievements, titles and ranks turn a player's progress into merit, titles and wages.
 * A case sets up the player on the server, lets the feature react or sends the client's request,
 * and then reads the records and the purse. Requests for an award or a wage are sent twice, to
 * show that the second brings nothing. What they pay is compared with a balance read just before,
 * so the order of reading and requesting matters.
 */
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fame;
using Orrin.LocalServer.Features.Shared;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Achievements with their awards, titles, and ranks with their wages.</summary>
public sealed class FameTests : ServerFixture
{
    /// <summary>
    /// Kills raise this achievement. Its goal is 10, and reaching it gives title 1 at once and 20
    /// merit on request.
    /// </summary>
    private const int KillAchievement = 8;
    /// <summary>
    /// The answer that means success. A refusal is recognised by being different from it.
    /// </summary>
    private const SCPublicOfficeMsg Raised = SCPublicOfficeMsg.SC_PUBLIC_OFFICE_UPGRADE_RES_STRING_1;

    [Fact]
    public void AnAchievementIsRewardedOnceAndGivesItsTitle()
    {
        Change(static player => Achievements.Add(player, "kill", 9));
        Assert.False(Read(static player => player.Record(DataViewRecordNameDefine.TitleRecordName).Find(0, 1) >= 0));
        // Without a number one kill is added: 9 + 1 reaches the goal of 10.
        Change(static player => Achievements.Add(player, "kill"));
        Assert.True(Read(static player => player.Record(DataViewRecordNameDefine.TitleRecordName).Find(0, 1) >= 0));

        long merit = Merit();
        ServerMessages achievements = Receive(CallbackDefine.SERVER_CUSTOMMSG_ACHIEVEMENT);
        Send(CustomHeader.CLIENT_CUSTOMMSG_ACHIEVEMENT, (int)C2S_Achievement_Sub_Msg.MSG2_CS_ACHIEVEMENT_DST_REQ_AWARD, KillAchievement);
        Send(CustomHeader.CLIENT_CUSTOMMSG_ACHIEVEMENT, (int)C2S_Achievement_Sub_Msg.MSG2_CS_ACHIEVEMENT_DST_REQ_AWARD, KillAchievement);
        // Both answers must be in before the merit is read; otherwise a second payment could come
        // too late to be noticed. It would make 40 instead of 20.
        WaitUntil(() => achievements.Count(S2C_Achivement_Sub_Msg.MSG2_SC_ACHIEVEMENT_DST_REQ_AWARD) == 2);
        Assert.Equal(merit + 20, Merit());
    }

    /// <summary>The player was at 10 of 20, and the new version only wants 10.</summary>
    [Fact]
    public void AnAchievementIsReachedWhenItsGoalHasBecomeLower()
    {
        Change(static player =>
        {
            // The goal is already met by the stored 10 while the state still says unfinished. A
            // check for crossing the goal would miss the step from 10 to 20.
            player.Record(DataViewRecordNameDefine.AchievementRecordName).Put(
                KillAchievement, 10, (int)ACHIEVEMENT_STATE_TYPE.ACHIEVEMENT_STATE_TYPE_UNFINISHED, 0);
            Achievements.Add(player, "kill", 10);
        });
        Assert.True(Read(static player => player.Record(DataViewRecordNameDefine.TitleRecordName).Find(0, 1) >= 0));
    }

    [Fact]
    public void PowerReachesItsAchievementAtOnce()
    {
        const int PowerAchievement = 11;
        // Achievements.Add isn't called here: the change of equipment and title has to raise the
        // power and the achievement by itself.
        foreach (int slot in (int[])[1, 2])
            Change(player =>
            {
                player.Container(DataViewRecordNameDefine.RoleEquipDataViewId).Put(slot, [.. Bag.NewItemProperties("Equip1160001", 1, 5)]);
                Titles.Give(player, 12);
            });
        Assert.InRange(Read(static player => player.Power), 2000, 5999);
        // Column 2 holds the state, here reached with the award still unclaimed.
        Assert.Equal(ACHIEVEMENT_STATE_TYPE.ACHIEVEMENT_STATE_TYPE_CANGETREWARD, Read(static player =>
            (ACHIEVEMENT_STATE_TYPE)player.Record(DataViewRecordNameDefine.AchievementRecordName).ValueOf(PowerAchievement, 2, 0)));
    }

    [Fact]
    public void AnExpiredTitleIsAlsoRemovedFromTheNamePlate()
    {
        Change(static player => Titles.Give(player, 11, System.TimeSpan.FromHours(2)));
        Send(CustomHeader.CLIENT_CUSTOMMSG_TITLE, (int)C2S_Title_Sub_Msg.MSG2_CS_TITLE_OPERATE_USE, 11);
        // Without this wait the 0 below could also mean that the title was never worn.
        WaitUntil(() => Read(static player => player.Get(ObjPropDefine.PropCurTitle, 0)) == 11);
        Change(static player => player.World.AdvanceTo(player.World.Now.AddHours(3)));
        Assert.Equal(0, Read(static player => player.Get(ObjPropDefine.PropCurTitle, 0)));
        Assert.True(Read(static player => player.Record(DataViewRecordNameDefine.TitleRecordName).Find(0, 11) < 0));
    }

    [Fact]
    public void ChangingTheNationRemovesItsTitle()
    {
        Change(static player =>
        {
            // The nation comes first, because a later change of it could take the title away
            // again.
            player.Set(ObjPropDefine.PropNation, 1);
            Titles.Give(player, 9);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_TITLE, (int)C2S_Title_Sub_Msg.MSG2_CS_TITLE_OPERATE_USE, 9);
        WaitUntil(() => Read(static player => player.Get(ObjPropDefine.PropCurTitle, 0)) == 9);
        Change(static player => player.Set(ObjPropDefine.PropNation, 2));
        Assert.Equal(0, Read(static player => player.Get(ObjPropDefine.PropCurTitle, 0)));
        Assert.True(Read(static player => player.Record(DataViewRecordNameDefine.TitleRecordName).Find(0, 9) < 0));
    }

    [Fact]
    public void ARankCostsMeritAndPaysADailyWage()
    {
        SCPublicOfficeMsg? result = null;
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_PUBLIC_OFFICE, values => result = Enum.Parse<SCPublicOfficeMsg>(values[0]));
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 15);
            // Sets the balance to exactly 40, the price of the first rank, so nothing is left for
            // a second one.
            Purse.Change(player, Currency.Merit, 40 - Purse.BalanceOf(player, Currency.Merit));
        });
        Assert.Equal(Raised, RaiseRank());
        Assert.Equal(0, Merit());
        Assert.NotEqual(Raised, RaiseRank());
        Assert.Equal(1, Read(static player => player.Get(ObjPropDefine.PropPeerageLevel, 0)));

        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(1)));
        WaitUntil(() => Read(static player => player.Get(ObjPropDefine.PropDailyWageID, 0)) == 1);
        long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        Send(CustomHeader.CLIENT_CUSTOMMSG_PUBLIC_OFFICE, (int)CSPublicOfficeMsg.C2S_PEERAGE_SUBMSG_RECEIVE_WAGE);
        Send(CustomHeader.CLIENT_CUSTOMMSG_PUBLIC_OFFICE, (int)CSPublicOfficeMsg.C2S_PEERAGE_SUBMSG_RECEIVE_WAGE);
        Assert.NotEqual(Raised, RaiseRank());
        // One wage of 300 in spite of two requests.
        Assert.Equal(copper + 300, Read(static player => Purse.BalanceOf(player, Currency.Copper)));

        SCPublicOfficeMsg RaiseRank()
        {
            // Cleared before sending, or the wait would end at once with the previous answer.
            result = null;
            Send(CustomHeader.CLIENT_CUSTOMMSG_PUBLIC_OFFICE, (int)CSPublicOfficeMsg.C2S_PEERAGE_SUBMSG_UPGRADE);
            WaitUntil(() => result is not null);
            return result!.Value;
        }
    }

    private long Merit() => Read(static player => Purse.BalanceOf(player, Currency.Merit));
}
