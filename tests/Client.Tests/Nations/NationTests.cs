/*
 * Checks the dates, countdowns and server messages around nations. The first two tests are plain
 * calculations on given times. The third enters a role, sends it messages through SampleServer and
 * reads the resulting state of Officials, and Dispose leaves that role before the scene goes.
 */
using System.Linq;
using Orrin.Client.Features.Nations;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tests.Objects;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Tests.Nations;

public sealed class NationTests : IDisposable
{
    private readonly PopulatedScene _ground = new();

    public void Dispose()
    {
        SampleRole.Leave();
        _ground.Dispose();
    }

    /// <summary>
    /// 27 December 2026 is a Sunday. An hour before ten leaves 3600 seconds, but ten o'clock itself
    /// already counts towards the following week.
    /// </summary>
    [Theory]
    [InlineData("2026-12-26 10:00:00", 86_400)]
    [InlineData("2026-12-27 09:00:00", 3600)]
    [InlineData("2026-12-27 10:00:00", 7 * 86_400)]
    public void VotesAreCountedOnTheNextSundayAtTen(string now, int seconds) =>
        Assert.Equal(seconds, new ElectionCalendar(new(10, 0), new(20, 0)).SecondsToCount(DateTime.Parse(now, null)));

    /// <summary>
    /// The count runs to the next opening: at 7 it is an hour away, while at 9 today's has passed
    /// and 23 hours remain, 82,800 seconds. A range without seconds can't be read and gives 0.
    /// </summary>
    [Theory]
    [InlineData("08:00:00-22:00:00", 7, 3600)]
    [InlineData("08:00:00-22:00:00", 9, 82_800)]
    [InlineData("08:00-22:00", 7, 0)]
    public void CountsDownToTheHoursOfAnActivity(string range, int hour, int seconds) =>
        Assert.Equal(seconds, CampPanel.LeftSeconds(range, hour * 3600));

    /// <summary>
    /// Only post 3 is sent, so the other four must still be there with empty names. The text with
    /// sex and job names no weapon, which gives an empty one rather than null.
    /// </summary>
    [Fact]
    public void OfficesThatTheServerOmitsAreVacant()
    {
        var officials = SampleRole.Enter().Get<Officials>();
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_NATION_POSITION_LIST, 0,
            WideStr.Make("Hear!"), 5L, 3, WideStr.Make("Ivy"), "sex=2,job=1", 90L);
        Assert.Equal(["", "", "Ivy", "", ""], Officials.Posts.Select(post => officials.officialDic[post].name));
        var marshal = officials.officialDic[ENationOfficialType.NATION_OFFICIAL_JSh];
        Assert.Equal((2, 1, "", 90), (marshal.sex, marshal.job, marshal.weapon, marshal.cd));

        // Only the king's notice is shown, and a post whose rights are missing has none.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_NATION_OFFICIAL_MODULE,
            SCNationOfficialMsg.SC_NATION_OFFICIAL_MODULE_official_notice, 2, 0, WideStr.Make("To arms"), 1, WideStr.Make("Not shown"));
        // The values come in pairs of post and rights: 4 gets 6, and the message ends after the 3,
        // whose rights become 0.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_NATION_OFFICIAL_MODULE,
            SCNationOfficialMsg.SC_NATION_OFFICIAL_MODULE_GET_AUTHORITY, 4, 6L, 3);
        Assert.Equal(("To arms", 6, 0), (officials.Notice, officials.authorityList[ENationOfficialType.NATION_OFFICIAL_TZh],
            officials.authorityList[ENationOfficialType.NATION_OFFICIAL_JSh]));
        // This kind of entry needs a second part after the colon; without it the text is empty
        // instead of an exception.
        Assert.Equal("", officials.AnalyHistoryContent(ENationOfficialOTPLogType.NATION_OFFICIAL_OTP_LOG_official_set, "Ivy"));
        Assert.NotEqual("", officials.AnalyHistoryContent(ENationOfficialOTPLogType.NATION_OFFICIAL_OTP_LOG_official_set, "Ivy:0"));
    }
}
