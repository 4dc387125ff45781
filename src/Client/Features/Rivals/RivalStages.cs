/*
 * Sets up a sample server with a role, enemy rows and prepared arena answers, then opens one arena
 * or revenge window on top of it. Every stage calls SampleRivals.Enter first and only then creates
 * its panel or sends a message, so the answers are in place when a window asks. The list of
 * candidates feeds the enemy rows, the candidate answer and the form of a single player, which
 * keeps those three consistent with each other.
 */
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Rivals;

/// <summary>Sample answers of the server about the arena and enemies.</summary>
internal static class SampleRivals
{
    /// <summary>
    /// The form answer finds a candidate by name, so names have to stay distinct. One name contains
    /// markup, which becomes visible in a window that shows names without escaping them.
    /// </summary>
    private static readonly (string Name, int Career, int Sex, int Rank, string Weapon)[] s_candidates =
        [("Sera Wren", 1, 2, 12, "Equip1120001"), ("<b>Odo</b> Marsh", 3, 1, 9, "Equip3120001"), ("Ivy Sorrel", 2, 2, 14, "Equip2120001")];

    /// <summary>
    /// The answers are callbacks that build their values when a request arrives. Only the enemy
    /// rows depend on hasEnemies; the answers are registered either way.
    /// </summary>
    public static void Enter(bool hasEnemies = true)
    {
        SampleRole.Enter();
        // Level and strength are derived from the rank: rank 12 gives level 32 and 3000 + 12 * 90
        // = 4080. The form answer below repeats both formulas, so a change here belongs there too.
        foreach (var (name, career, sex, rank, _) in hasEnemies ? s_candidates : [])
            SampleServer.AddRow(DataViewRecordNameDefine.EnemyRecordID, $"{rank}", WideStr.Make(name), 20 + rank, 1, career, sex,
                3000 + (rank * 90), WideStr.Make(""), 0, 1, 1, 0L, 0);
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, ArenaC2SMsg.ARENA_C2S_QUERY_SELF_INFO,
            static _ => Say(ArenaS2CMsg.ARENA_S2C_REV_SELF_INFO, 2, 6, 17, 12_840, 350L, "arena_rank_list"));
        // After the count and a 0, SelectMany flattens 17 values per candidate into one list, so
        // three candidates give 2 + 51 values. A value added to or dropped from the inner array
        // shifts everything behind it.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, ArenaC2SMsg.ARENA_C2S_GET_CANDIDATE,
            static _ => Say(ArenaS2CMsg.ARENA_S2C_REV_CANDIDATE_INFO,
            [
                s_candidates.Length, 0, .. s_candidates.SelectMany(static candidate => (object[])
                    [candidate.Rank, $"{candidate.Rank}", 0, candidate.Name, candidate.Career, candidate.Sex, 1,
                        9000 + (candidate.Rank * 130), 30, 0, "", candidate.Weapon,
                        0, $"{candidate.Career}{candidate.Sex}", 0, 0, 0]),
            ]));
        // The leading 3 matches three groups of five values: a number, a name, two more numbers
        // and a long. Another group needs a higher count.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, ArenaC2SMsg.ARENA_C2S_REQUEST_FIGHT_RESULT,
            static _ => Say(ArenaS2CMsg.ARENA_S2C_REV_FIGHT_RESULT_DATA, 3, 0, WideStr.Make("Quill"), 21, 17, 1_766_000_000L, 1,
                WideStr.Make("<b>Odo</b> Marsh"), 17, 18, 1_765_990_000L, 1, WideStr.Make("Rook"), 17, 17, 1_765_900_000L));
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER, static request =>
        {
            string name = request.WideText();
            // An unknown name takes the looks and rank of the first candidate, while the answer
            // keeps the name that was asked for.
            var (_, career, sex, rank, weapon) = s_candidates.FirstOrDefault(candidate => candidate.Name == name, s_candidates[0]);
            // Names and values alternate. The message below sends half the length as the number of
            // pairs, here 7, so an entry without its partner would break the count.
            object[] properties = ["Name", WideStr.Make(name), "Job", career, "Sex", sex, "Level", 20 + rank, "BattleAbility",
                3000 + (rank * 90), "Resource", $"{career}{sex}", "Weapon", weapon];
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA,
                [SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER, 1, 0, 0, 0, 0, properties.Length / 2, 2, .. properties, 0, 0, 8]);
        });
        // The 2 is followed by two entries of 13 values each, the first running from "1" to 3.
        // Count and entries have to change together.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, RevengeArenaC2SMsg.RRM_REQUEST_ARENA_INFO, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA, RevengeArenaS2CMsg.RAS_REV_ARENA_LIST, 2, "1", "Ivy Sorrel",
                30, 2, 2, "Hale", 21, 3, 1, "31", "", "", 3, "2", "Rook", 33, 3, 1, "<b>Odo</b> Marsh", 22, 1, 1, "11", "", "", 7));
    }

    /// <summary>
    /// Puts the message in front of the values and sends them as one flat list. A ready array, as
    /// the candidate answer passes, is spread in the same way and not nested.
    /// </summary>
    public static void Say(ArenaS2CMsg message, params object[] values) =>
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_ARENA_MSG, [message, .. values]);
}

public sealed class ArenaPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRivals.Enter();
        UIManager.CreatePanel<ArenaPanel>();
    }
}

public sealed class ArenaFightResultPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRivals.Enter();
        UIManager.CreatePanel<ArenaFightResultPanel>();
    }
}

public sealed class ArenaOverPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRivals.Enter();
        UIManager.CreatePanel<ArenaOverPanel>(
            static window => window.Show(new(true, 1840, new() { ["CapitalBattleSoul"] = 20 }, 21, 17, 19, "CapitalBindGold:5", "")));
    }
}

/// <summary>
/// Uses the same window as ArenaOverPanelStage, but passes false first, a smaller amount of
/// CapitalBattleSoul and two empty texts.
/// </summary>
public sealed class ArenaLostStage : PanelStage
{
    protected override void Open()
    {
        SampleRivals.Enter();
        UIManager.CreatePanel<ArenaOverPanel>(
            static window => window.Show(new(false, 690, new() { ["CapitalBattleSoul"] = 8 }, 17, 17, 15, "", "")));
    }
}

public sealed class EnemyChallengePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRivals.Enter();
        UIManager.CreatePanel<EnemyChallengePanel>();
    }
}

/// <summary>Another player challenges the role.</summary>
public sealed class CalledOutStage : PanelStage
{
    protected override void Open()
    {
        SampleRivals.Enter();
        // Creates no panel itself. What appears is up to the client's handling of this message, so
        // the stage covers that path as well.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA, RevengeArenaS2CMsg.RAS_REQUEST_CHALLENGE, 30_000,
            WideStr.Make("Ivy Sorrel"), 1_766_000_000L);
    }
}

/// <summary>The window of a player without enemies.</summary>
public sealed class NoEnemiesStage : PanelStage
{
    protected override void Open()
    {
        // Opens the same panel as EnemyChallengePanelStage; the only difference is that no enemy
        // rows exist.
        SampleRivals.Enter(hasEnemies: false);
        UIManager.CreatePanel<EnemyChallengePanel>();
    }
}

public sealed class EnemyChallengeOverPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRivals.Enter();
        UIManager.CreatePanel<EnemyChallengeOverPanel>(static window => window.Show(isWon: true, isAvenger: true));
    }
}

public sealed class SayGoodPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRivals.Enter();
        UIManager.CreatePanel<SayGoodPanel>();
    }
}
