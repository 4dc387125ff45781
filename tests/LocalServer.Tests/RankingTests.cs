/*
 * Checks the pages that the server sends for the level ranking against an order computed from all
 * roles of the world, and checks that a renamed role keeps its place in another ranking. Query
 * does the work for the first test: it sends a ranking request, waits for the callback and cuts
 * the flat list of strings into places and names.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Rankings, which clients request page by page.</summary>
public sealed class RankingTests : ServerFixture
{
    private const string LevelRanking = "player_level_rank_list";

    [Fact]
    public void RankingsIncludeOfflinePlayersAndTravellers()
    {
        Change(player =>
        {
            // Gives the two roles different levels before the expected order is read. Equal levels
            // are ordered by ascending Uid.
            player.Set(ObjPropDefine.PropLevel, 20);
            player.World.Role("Quill")!.Set(ObjPropDefine.PropLevel, 90);
        });
        (int Place, string Name)[] expected = Read(player => player.World.Roles.OrderByDescending(role => role.Level)
            .ThenBy(role => role.Uid)
            .Select((role, index) => (index + 1, role.Name)).ToArray());
        int ownRank = expected.First(static entry => entry.Name == "Wei").Place;

        Assert.Equal(expected[..3], Query(1, 1, 3));
        // The second number is the first rank, counted from one, so ranks 3 to 5 are the entries 2
        // to 4 of the array.
        Assert.Equal(expected[2..5], Query(1, 3, 3));
        Assert.Equal([(ownRank, "Wei")], Query(2, 1, 1, "player_name", new WideStr("Wei")));
        Assert.Empty(Query(2, 1, 1, "player_name", new WideStr("Nobody")));

        // The ranks among players of one career start at 1.
        int career = Read(player => player.Career);
        string[] peers = Read(player => expected
            .Where(entry => player.World.Role(entry.Name)!.Career == career)
            .Select(static entry => entry.Name).ToArray());
        Assert.Equal(peers, Query(1, 1, 50, "player_career", career).Select(static entry => entry.Name));
        // Places count within the filtered list: if Wei is at index 1 of the peers, the expected
        // place is 2, whatever the overall rank is.
        Assert.Equal([(Array.IndexOf(peers, "Wei") + 1, "Wei")],
            Query(2, 1, 1, "player_name", new WideStr("Wei"), "player_career", career));
    }

    /// <summary>On a new server, some travellers have already won challenges, and were praised for it.</summary>
    [Fact]
    public void AWinnerWithANewNameKeepsThePraises() => Assert.Equal(("Ivy Vale", 1), Read(static player =>
    {
        Player winner = player.World.Role("Ivy Sorrel")!;
        Bag.Add(winner, player.World.Tables.Get<GameConfigData>().Find("ChangeNameItemId")!.Value, 1);
        winner.Request(CustomHeader.CLIENT_CUSTOMSG_CHANGE_NAME, 1, new WideStr("Ivy Vale"));
        return (winner.Name, player.World.Features.Rankings.RankOf(winner, RankDefine.REVENGE_ARENA_RANK));
    }));

    /// <summary>
    /// Purpose 1 reads a page that starts at firstRank, and purpose 2 looks up the role named in
    /// the conditions. Conditions are pairs of a column name and a value, hence the division by
    /// two.
    /// </summary>
    private (int, string Name)[] Query(int purpose, int firstRank, int count, params object[] conditions)
    {
        string[] answer = [];
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_RANKING, values => answer = values);
        Send(CustomHeader.CLIENT_CUSTOMMSG_RANKING, [1, purpose, LevelRanking, firstRank, count, conditions.Length / 2, .. conditions]);
        WaitUntil(() => answer.Length > 0);
        // Element 6 of the answer is the number of columns per row, and the rows start at element
        // 7. Chunk throws for a size of zero, so the size is at least 1.
        return [.. answer[7..].Chunk(Math.Max(1, int.Parse(answer[6]))).Select(static row => (int.Parse(row[1]), row[2]))];
    }
}
