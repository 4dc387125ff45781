/*
 * Starts a local server and a client for each test and takes the role Wei through the battle, by
 * its lessons, by skipping it or by killing everything. The client sends what a player would send,
 * while the tests look into the world with _server.Read and alter it with _server.Change. The
 * server moves on at its own pace, so a test waits for a state with WaitUntil before it asserts or
 * takes the next step. _server and _client are fields that tests replace to play a lost connection
 * or a restart, and the save folder in _options carries roles from one server to the next.
 */
using System.IO;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fame;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>The first battle, in which new roles learn to fight, and the ways out of it.</summary>
public sealed class FirstBattleTests : IDisposable
{
    private const int BattleScene = 3001, ValleyScene = 11;

    /// <summary>Quests that tell the client which lesson to show.</summary>
    private const int PotionQuest = 309007, LeapQuest = 309015;

    /// <summary>Steps of the first guide in the valley. Players who have finished a lesson of the battle skip the first step.</summary>
    private const int WalkStep = 1, OldWeiStep = 2;

    /// <summary>
    /// The folder is created once per test instance, so tests don't see each other's roles. A
    /// second server built from the same options finds the roles that the first one saved.
    /// </summary>
    private readonly ServerOptions _options = TestServerOptions.MondayMorning with
    {
        StartsInFirstBattle = true,
        ShowsCutscenes = false,
        SaveFolder = Directory.CreateTempSubdirectory("orrin").FullName
    };
    private GameServer _server;
    private GameClient _client = new();

    /// <summary>
    /// xUnit creates an instance for each test, so each one begins with Wei online on a new server.
    /// </summary>
    public FirstBattleTests()
    {
        _server = new GameServer(_options);
        Connect("Wei");
    }

    /// <summary>
    /// The folder goes last, because the server works with it until it is disposed.
    /// </summary>
    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
        Directory.Delete(_options.SaveFolder!, recursive: true);
    }

    [Fact]
    public void PlayersHaveAllSkillsAndCannotDie()
    {
        // The first bandits show that the battle is running; before that, the checks below could
        // be too early.
        _client.WaitUntil(() => CountEnemies("tale_bandit") > 0);
        Assert.Equal((BattleScene, 5), (Scene, Skills));
        // Damage of twice the maximum would kill under ordinary rules, whatever HP the player had.
        // Here the player must be alive with full HP afterwards.
        _server.Change(static world => FindPlayer(world).TakeDamage(FindPlayer(world).MaxHP * 2, attacker: null));
        Assert.True(_server.Read(static world => FindPlayer(world) is { IsDead: false } player && player.HP == player.MaxHP));

        SendStep(StartSceneMsg.START_SCENE_SKIP_START_SCENE);
        _client.WaitUntil(() => Scene == ValleyScene);
        // No lesson was finished, so the guide begins at its first step.
        AssertBeginner(WalkStep);
    }

    /// <summary>
    /// Wei either skips the battle or leaves in the middle of it, and then Lin is created on the
    /// same account. After a skip Lin must start in scene 11, otherwise in scene 3001.
    /// </summary>
    [Theory]
    [InlineData(StartSceneMsg.START_SCENE_SKIP_START_SCENE, ValleyScene)]
    [InlineData(null, BattleScene)]
    public void TheNextRoleStartsInTheValleyOnceTheBattleWasSkipped(StartSceneMsg? message, int expected)
    {
        if (message is { } skip)
        {
            SendStep(skip);
            _client.WaitUntil(() => Scene == ValleyScene);
        }

        _client.Dispose();
        // The server notices the closed connection later, so the new login waits until Wei is
        // offline.
        _client.WaitUntil(() => _server.Read(static world => !world.Role("Wei")!.IsOnline));
        // Connect plays Wei, so the login for Lin is done by hand. Each request needs the result
        // of the one before: the list with one role, then the list with two, then the choice.
        _client = new GameClient();
        _client.Connect(_server.ListAddress);
        _client.Requester.OnLogin("Wei", "secret", "0", "device", 0);
        _client.WaitUntil(() => _client.Core.GetRoleCount() == 1);
        _client.Requester.OnCreateRole(1, "Lin", 1, 2, 0);
        _client.WaitUntil(() => _client.Core.GetRoleCount() == 2);
        _client.Requester.OnChooseRole("Lin");
        // The pattern fails both for a missing role and for a role in no scene, so the next line
        // can read the scene number.
        _client.WaitUntil(() => _server.Read(static world => world.Role("Lin") is { Scene: not null }));
        Assert.Equal(expected, _server.Read(static world => world.Role("Lin")!.Scene!.Number));
    }

    [Fact]
    public void TheLessonsEndWithTheFlightToTheValley()
    {
        // Each wave comes after the one before is dead. Waiting for the exact count keeps KillAll
        // from striking while a wave is still incomplete.
        foreach (int count in (int[])[2, 3, 5])
        {
            _client.WaitUntil(() => CountEnemies("tale_bandit") == count);
            KillAll("tale_bandit");
        }

        // The captain can be attacked once the player has dodged.
        _client.WaitUntil(() => CountEnemies("tale_captain") == 1);
        Assert.False(_server.Read(
            static world => FindPlayer(world).Scene!.Entities.OfType<Monster>().Single(static monster => monster.Row.Id == "tale_captain")
                .CanBeAttacked));
        // Stands for the client's report that the player has dodged. Until it arrives the captain
        // must stay out of reach, which the assertion above checks.
        SendStep(StartSceneMsg.START_SCENE_CANCEL_WARING_SKILL_STOP);
        _client.WaitUntil(() => _server.Read(
            static world => FindPlayer(world).Scene!.Entities.OfType<Monster>().Single(static monster => monster.Row.Id == "tale_captain")
                .CanBeAttacked));
        KillAll("tale_captain");

        // Deeds in the battle don't count for the player.
        Assert.Equal(0, _server.Read(static world => Achievements.CountOf(FindPlayer(world), "kill")));

        _client.WaitUntil(() => CountEnemies("tale_tiger") == 1);
        _server.Change(static world =>
        {
            // Bleeding from the tiger gives the later check of the buffs something to find if they
            // aren't cleared. The loss of half the HP leads to the lesson with the potion.
            Player player = FindPlayer(world);
            Buffs.Give(player, "buff_bleed", player.Scene!.Entities.OfType<Monster>()
                .Single(static monster => monster.Row.Id == "tale_tiger"));
            player.TakeDamage(player.MaxHP / 2, attacker: null);
        });
        _client.WaitUntil(() => HasQuest(PotionQuest));
        SendStep(StartSceneMsg.START_SCENE_CANCEL_CONTROL_HP_STOP);
        _client.WaitUntil(() => HasQuest(LeapQuest));

        // The flight starts where nothing is in the way.
        string[] start =
            _server.Read(static world => world.Tables.Get<QingGongConfigData>().GetDataByID("FirstFlightvanguard")!.StartPos).Split(',');
        // StartPos is text with values split by commas; the first and third are compared with X
        // and Z, and the middle one is left out.
        Assert.Equal((start[0], start[2]), _server.Read(static world =>
            ($"{FindPlayer(world).Position.X}", $"{FindPlayer(world).Position.Z}")));

        // The player no longer bleeds. Bleeding counts as a fight, in which players can't leap.
        Assert.Empty(_server.Read(static world => FindPlayer(world).Container(VIEWPORT_BUFFER).Items.ToArray()));

        // Leaps in the lesson cost no energy.
        int energy = _server.Read(static world => FindPlayer(world).Get(ObjPropDefine.PropFlyEnergy, 0));
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_USE_FLYING_SKILL, 1);
        // Without this wait, the energy could be compared before the leap was handled, and the
        // check would pass without proving anything.
        _client.WaitUntil(() => _server.Read(static world => FindPlayer(world).Get(ObjPropDefine.PropJumpSec, 0)) == 1);
        Assert.Equal((energy, 0), _server.Read(static world =>
            (FindPlayer(world).Get(ObjPropDefine.PropFlyEnergy, 0), FindPlayer(world).Get(ObjPropDefine.PropFightState, 0))));
        SendStep(StartSceneMsg.START_SCENE_FORCE_LOCATE_POS);
        _client.WaitUntil(() => Scene == ValleyScene);
        AssertBeginner(OldWeiStep);

        // In a new scene, the client restarts the guide. The skipped step stays skipped, so the guide ends after the current one.
        const int Next = 1, Restart = 2;
        // If the restart went back to step 1, a single Next would lead to step 2 and the record
        // would keep its row. It becomes empty only when the restart resumes at step 2.
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_GUIDE, Restart, 1);
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_GUIDE, Next, 1);
        _client.WaitUntil(() => _server.Read(static world => FindPlayer(world).Record(GuideRecordId).Count == 0));
    }

    [Fact]
    public void TheTigersDeathWinsTheBattle()
    {
        // Three waves of bandits, the captain and the tiger. No dodge is reported here, as KillAll
        // deals damage directly without asking CanBeAttacked.
        foreach (string kind in (string[])["tale_bandit", "tale_bandit", "tale_bandit", "tale_captain", "tale_tiger"])
        {
            _client.WaitUntil(() => CountEnemies(kind) > 0);
            KillAll(kind);
        }

        _client.WaitUntil(() => Scene == ValleyScene);
    }

    [Fact]
    public void AfterALostConnectionTheBattleContinuesOrStartsAgain()
    {
        _client.Dispose();
        _client.WaitUntil(() => _server.Read(static world => !world.Role("Wei")!.IsOnline));
        Connect("Wei");
        Assert.Equal((BattleScene, 5), (Scene, Skills));

        // The battle ends while the player is offline.
        Run battle = _server.Read(static world => FindPlayer(world).Scene!.Run!);
        // The run was stored while Wei was still in the battle, so it can be ended below without
        // going through the player's scene.
        _client.Dispose();
        _client.WaitUntil(() => _server.Read(static world => !world.Role("Wei")!.IsOnline));
        _server.Change(_ => battle.End(isWon: false));
        // A single skill left shows that the end of the battle took the lent skills from the
        // offline role. The next connection must start a new battle and lend all five again.
        _client.WaitUntil(() => Skills == 1);
        Connect("Wei");
        Assert.Equal((BattleScene, 5), (Scene, Skills));

        _client.Dispose();
        // The new server knows Wei only from the save folder, so this checks that an unfinished
        // battle starts again after a restart.
        _server.Dispose();
        _server = new GameServer(_options);
        Connect("Wei");
        _client.WaitUntil(() => CountEnemies("tale_bandit") > 0);
        Assert.Equal((BattleScene, 5), (Scene, Skills));
        SendStep(StartSceneMsg.START_SCENE_SKIP_START_SCENE);
        _client.WaitUntil(() => Scene == ValleyScene);
        AssertBeginner(WalkStep);
    }

    /// <summary>
    /// Gives 0 while the player is in no scene, so polling during a change of scenes doesn't fail.
    /// </summary>
    private int Scene => _server.Read(static world => FindPlayer(world).Scene?.Number ?? 0);

    /// <summary>How many of the career's five skills the player has.</summary>
    private int Skills => _server.Read(static world => FindPlayer(world).Container(SKILLVIEWID).Items
        .Count(static skill => skill.Get(ObjPropDefine.PropConfig, "").StartsWith("12", StringComparison.Ordinal)));

    /// <summary>
    /// The role stays in the world while its client is offline, so this also works between
    /// connections. It must have been created first.
    /// </summary>
    private static Player FindPlayer(GameWorld world) => world.Role("Wei")!;

    /// <summary>
    /// Dead monsters don't count, so the bodies of one wave can't be taken for the next.
    /// </summary>
    private int CountEnemies(string kind) =>
        _server.Read(world => FindPlayer(world).Scene?.Entities.OfType<Monster>()
            .Count(monster => monster.Row.Id == kind && !monster.IsDead) ?? 0);

    /// <summary>
    /// The array is a snapshot, as deaths may change the scene's entities during the loop. The
    /// player is the attacker, which gives the check that kills in the battle aren't counted its
    /// meaning.
    /// </summary>
    private void KillAll(string kind) => _server.Change(world =>
    {
        foreach (Monster monster in FindPlayer(world).Scene!.Entities.OfType<Monster>()
            .Where(monster => monster.Row.Id == kind && !monster.IsDead).ToArray())
            monster.TakeDamage(monster.MaxHP, FindPlayer(world));
    });

    private bool HasQuest(int quest) => _server.Read(world => FindPlayer(world).Record(TaskRecordId).Find(0, quest) >= 0);

    private void SendStep(StartSceneMsg step) => _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_STARTSCENE, (int)step);

    /// <summary>Checks that the player has the quest, the guide and the skill of a new role in the valley, and no others.</summary>
    private void AssertBeginner(int step)
    {
        // The first column of all rows is joined, so a surplus quest would show up as a longer
        // text such as "101,102" and fail.
        Assert.Equal((1, "101", "1"), (Skills, _server.Read(static world => KeysOf(FindPlayer(world).Record(TaskRecordId))),
            _server.Read(static world => KeysOf(FindPlayer(world).Record(GuideRecordId)))));
        Assert.Equal(step, _server.Read(static world => FindPlayer(world).Record(GuideRecordId).Get<int>(0, 1)));

        static string KeysOf(World.Record record) =>
            string.Join(',', Enumerable.Range(0, record.Count).Select(row => record.Get<int>(row, 0)));
    }

    /// <summary>
    /// The wait looks up Wei through FindPlayer, so the name must be Wei. Dispose the previous
    /// client first, since the field is overwritten.
    /// </summary>
    private void Connect(string name)
    {
        _client = new GameClient();
        _client.Connect(_server.ListAddress);
        _client.Play(name);
        _client.WaitUntil(() => _server.Read(static world => FindPlayer(world).IsOnline));
    }
}
