/*
 * Reads the requests that the client sends when its role becomes ready from the packet log. The
 * constructor makes the log name custom messages by their CustomHeader, and Sent turns the
 * matching lines into a number and its arguments. Tests trigger the process with MakeRoleReady and
 * then look for requests that must, or must not, be there.
 */
using System.Linq;
using System.Text.RegularExpressions;
using Orrin.Client.App;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Framework.Net.Log;

namespace Orrin.Client.Tests.Role;

/// <summary>What the client requests when the role becomes ready, and later by itself.</summary>
public sealed class ReadinessTests : RoleFixture
{
    /// <summary>
    /// The log's naming function is static and shared with other tests, so the previous one is kept
    /// here and put back by Dispose.
    /// </summary>
    private readonly Func<int, CustomMessageInfo?>? _names = PacketLog.ClientCustom;

    public ReadinessTests() => PacketLog.ClientCustom = id => new CustomMessageInfo($"{(CustomHeader)id}", IsSecret: false);

    /// <summary>The custom messages that were sent, as in "231 []".</summary>
    private List<string> Sent => [.. Packets.Select(line => Regex.Match(line, @"^-> \w+ \((\d+)\) (.*)")).Where(sent => sent.Success)
        .Select(sent => $"{sent.Groups[1]} {sent.Groups[2]}")];

    public override void Dispose()
    {
        PacketLog.ClientCustom = _names;
        base.Dispose();
    }

    [Fact]
    public void RequestsItsDataAndTheServersTime()
    {
        Config.isNorLogin = false;
        MakeRoleReady();

        string[] expected = ["239 [RPCS_REQUST_RED_PACKET_LIST]", "203 [CS_GUILD_GUILD_INFO]", "204 [MAIL_SUB_MSG_UNREAD_MAIL]",
            "107 [CS_DYNAMIC_ACT_LIST, 4]", "20 [WLM_C2S_QUERY_ADD_EXP_DATA]"];
        Assert.Equal("231 []", Sent[0]);
        Assert.All(expected, request => Assert.Single(Sent, request));

        Wait(0.6);
        WaitUntil(() => Sent.Exists(request => request.StartsWith("283 [")));
        Assert.True(UtilTools.SynTimer);

        ChangePlayer(player => player.GoTo(player.World.Scene(12)!));
        MakeRoleReady();
        // The second scene brings a new role, which asks for unread mail again, while request 231
        // is sent once in the whole session.
        Assert.Equal((1, 2), (Sent.Count(sent => sent == "231 []"), Sent.Count(sent => sent == "204 [MAIL_SUB_MSG_UNREAD_MAIL]")));
    }

    [Fact]
    public void StopsIfTheRoleLeavesInBetween()
    {
        CRoleObject role = Role;
        // The role leaves in the middle of becoming ready: the mail request is already out by
        // then, but 503 must not follow.
        CRoleObject.OnRoleReadyCallBack.Add(_ => SampleRole.Leave());
        MakeRoleReady();
        Wait(0.6);

        Assert.False(role.IsRoleReady);
        Assert.Contains("204 [MAIL_SUB_MSG_UNREAD_MAIL]", Sent);
        Assert.Empty(Sent.Intersect(["503 []"]));
    }

    [Fact]
    public void AFailedStepIsReportedAndTheOthersRun()
    {
        CRoleObject.OnRoleReadyCallBack.Add(_ => throw new InvalidOperationException("broken"));
        MakeRoleReady();

        Assert.True(Role.IsRoleReady);
        Assert.Contains("20 [WLM_C2S_QUERY_ADD_EXP_DATA]", Sent);
        Assert.Contains("broken", Assert.Single(Errors));
        Errors.Clear();
    }

    [Fact]
    public void AFullBagSmeltsWeakEquipmentOnce()
    {
        MakeRoleReady();
        ChangePlayer(player =>
        {
            // Seven pieces, named s20 to s26 after their slots, are one more than a single request
            // takes below.
            for (int slot = 20; slot < 27; slot++)
                BagOf(player).Put(slot, ("Config", "Equip1101001"), ("Amount", 1), ("ColorLevel", 0), ("UniqueID", $"s{slot}"));
        });
        Assert.Empty(Smelted());

        // With 30 items in the bag, 70 slots are locked, which leaves no free one.
        ChangePlayer(player => BagOf(player).Set("LockedSize", 100 - BagOf(player).Items.Count));
        ChangePlayer(player => BagOf(player).Remove(1));

        // The highest slots go first, six to a request, so the seventh piece needs a second one.
        // No piece is sent twice.
        Assert.Equal(["s26 s25 s24 s23 s22 s21", "s20"], Smelted());

        IEnumerable<string> Smelted() =>
            Sent.Where(sent => sent.StartsWith("303 ")).Select(sent => string.Join(' ', Regex.Matches(sent, @"s\d+")));
    }
}
