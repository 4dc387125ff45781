/*
 * Turns server messages about bosses into state that windows can read, and raises a listener list
 * after each update. OnEnter registers the handlers, and OnReady then requests the world boss and
 * the practice bosses, whose answers arrive in those handlers. Message values are read one after
 * another, so the order of the reads is the message's layout and can't be changed freely. World
 * boss messages go through OnMsgWorldBossCallBack, and practice messages through OnPracticeSecret.
 * Which world boss is meant isn't sent but worked out from its state and the time of day.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Quests.Links;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Data.Protocol.MessageDefine;
using BossInfo = Orrin.Client.Messages.MessageDefine.BossInfo;
using BossRankInfo = Orrin.Client.Messages.MessageDefine.BossRankInfo;

namespace Orrin.Client.Features.Dungeons;

/// <summary>Handles messages about the world boss, practice bosses, the stages of bosses, and field bosses that return.</summary>
public sealed class WorldBosses : RoleFeature
{
    /// <summary>
    /// Names the timer, so that the close message and OnLeave can destroy the one that the open
    /// message started.
    /// </summary>
    private const string WorldBossStartTimer = nameof(WorldBossStartTimer);
    /// <summary>
    /// SetWorldBoss ignores rows of other types.
    /// </summary>
    private const int WorldBossType = 2;

    /// <summary>The world boss's state while a wall still separates the player from it.</summary>
    private const int NearState = 1;
    /// <summary>
    /// Must equal the length of the monsterState arrays, as MarkEliteDead uses it as its bound.
    /// </summary>
    private const int EliteCount = 4;
    private const int BossStageSubMessage = 2;

    /// <summary>The sparring courts have no window, so the link in the list of activities offers to enter them.</summary>
    public static readonly LinkTarget Practice = new(
        $"Activity{(int)ActivityKind.DAILY_ACTIVITY_TYPE_PRACTICE_SCENE}", static _ => OfferPractice());

    /// <param name="State">Seconds until it respawns; 0 if it is there, 1 if it respawns in the evening.</param>
    public readonly record struct PracticeBoss(string Id, long State);

    /// <summary>The world boss; null until the server has sent it.</summary>
    public BossInfo? curBossInfo { get; private set; }

    /// <summary>Whether each of the world boss's elites is alive.</summary>
    public bool[] monsterState { get; private set; } = [true, true, true, true];

    /// <summary>
    /// Replaced as a whole by each rank message, so a list taken earlier doesn't change.
    /// </summary>
    public IReadOnlyList<BossRankInfo> Ranks { get; private set; } = [];

    /// <summary>The player's rank and damage; 0 for none.</summary>
    public (int Rank, long Damage) Own { get; private set; }

    /// <summary>
    /// Replaced as a whole before PracticeChanged is raised, in the order in which the server sent
    /// the bosses.
    /// </summary>
    public IReadOnlyList<PracticeBoss> PracticeBosses { get; private set; } = [];

    // Raised when the server has sent new data.
    public Listeners<WorldBosses> QueryBossBaseInfo { get; } = new();
    /// <summary>
    /// Raised for a change of Ranks as well as of Own, so a listener should read both.
    /// </summary>
    public Listeners<WorldBosses> QueryBossRankInfo { get; } = new();
    public Listeners<WorldBosses> QueryEliteStateInfo { get; } = new();
    public Listeners<WorldBosses> PracticeChanged { get; } = new();
    /// <summary>
    /// Carries its values itself; nothing is stored here for someone who starts listening later.
    /// </summary>
    public Listeners<(string Boss, int Level)> GrowBossInfoCallBack { get; } = new();

    /// <summary>Raised when the world boss is dead, or its event is over.</summary>
    public Listeners<WorldBosses> EventEnded { get; } = new();

    public static bool BInWorldBossScene() => GameSceneManager.GetSceneMode() == SceneMode.WorldBoss;

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_WORLD_BOSS_ACTIVE, OnMsgWorldBossCallBack);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_BOSS_BORN, OnMsgBossBorn);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_PRACTICE_SCENE, OnPracticeSecret);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO, message =>
        {
            // The first value is used up by the comparison, and the tuple then reads the boss
            // before the level.
            if (message.Int() == BossStageSubMessage)
                GrowBossInfoCallBack.Raise((message.Text(), message.Int()));
        });
    }

    /// <summary>
    /// The answers need the handlers that OnEnter registers, so it has to run before this.
    /// </summary>
    public override void OnReady()
    {
        SendRequest(CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_QUERY_BASE_INFO);
        OnClientQueryBossState();
    }

    /// <summary>
    /// The timer's callback uses the role's features and must not run once the role has left.
    /// </summary>
    public override void OnLeave() => TimerManager.Destroy(WorldBossStartTimer);

    /// <summary>
    /// Puts the sub-message in front of the values, where the server's messages carry theirs too.
    /// </summary>
    public static void SendRequest(CS_WORLD_BOSS_MSG message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, [message, .. values]);

    /// <summary>Requests the practice bosses' states. The server only answers in the sparring courts.</summary>
    public static void OnClientQueryBossState() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PRACTICE_SCENE, CS_PracticeSecret.CS_PRACTICE_SCENE_QUERY_BOSS_STATE);

    /// <summary>The world boss that comes next if the state is 0, otherwise the one that spawned last today.</summary>
    /// <param name="second">The second of the day; each row's level is the second at which its boss spawns.</param>
    public static BossClient? GetBossClientData(int state, int second)
    {
        // The comparisons below take the first two rows as the day's two spawns and need the
        // earlier one first.
        var rows = TemplateManager.GetTemplateData<BossClientData>()?.GetClientDataBySceneId(GameConfigManager.GetIntVal("WorldBossScene"));
        // Fewer than two rows, an odd number of rows or missing template data give no boss.
        if (rows is not [var first, var last, ..] || rows.Count % 2 != 0)
            return null;
        // With spawns at 43,200 and 72,000, second 50,000 gives the second row. Both 30,000 and
        // 80,000 give the first, the latter because the next spawn is tomorrow's.
        if (state == 0)
            return second >= first.Level && second < last.Level ? last : first;
        // With the same spawns, second 80,000 gives the second row, 50,000 the first, and 30,000
        // null, as nothing has spawned yet today.
        if (second >= last.Level)
            return last;
        return second >= first.Level ? first : null;
    }

    private static void OfferPractice()
    {
        // Without a role the level counts as 0. A level without a rule only gets a message, while
        // one with a rule is asked whether to enter, with that rule's floor in the question.
        if (TemplateManager.GetTemplateData<PracticeSceneRuleData>()?.GetRuleByLevel(ObjectManager.mRole?.mLevel ?? 0) is not { } rule)
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("MeridianNeedFiveLevel"));
        else
            SystemPrompt.ShowMsgBox("", UtilTools.FormatWith(TextManager.GetUIString("SecretPracticeBoss"), rule.Floor),
                PromptType.Style.CANCEL_OK,
                static _ => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PRACTICE_SCENE,
                    CS_PracticeSecret.CS_PRACTICE_SCENE_ENTER));
    }

    /// <summary>
    /// Reads the sub-message first, which leaves the message at the first value of the case.
    /// Sub-messages without a case are ignored.
    /// </summary>
    private void OnMsgWorldBossCallBack(MessageValues message)
    {
        switch ((SC_WORLD_BOSS_MSG)message.Int())
        {
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_OPEN:
                // A new event begins with all four elites alive, whatever the last one left
                // behind.
                monsterState = [true, true, true, true];
                TimerManager.AddDelayTimer(WorldBossStartTimer, 1, _ => Role.Get<TimedActivities>().ForceUpdateTimedActivity(
                    ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS, 1, TAState.Open, onClick: static () => UIManager.CreatePanel<BossPanel>()));
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_CLOSE:
                // Comes first so that a start still waiting on the timer can't open the activity
                // again after it was closed.
                TimerManager.Destroy(WorldBossStartTimer);
                TimedActivities.CancelInvitation(ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS);
                Role.Get<TimedActivities>().ForceUpdateTimedActivity(ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS, 0, TAState.Close);
                EventEnded.Raise(this);
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_ACTOR_AWARD:
                // The values are read here in message order, so the callback works with plain
                // locals and doesn't depend on when it runs.
                var (rank, damage, awards) = (message.Int(), message.Int(), message.Text());
                UIManager.CreatePanel<WorldBossSettlementPanel>(
                    window => window.ShowSettlement(rank, damage, AwardManager.ConvertToList(awards, bSort: false)));
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_BASE_INFO:
                // Each entry is offered to SetWorldBoss, which keeps only one for the world boss's
                // scene; listeners are told once, after the whole list.
                foreach (var (scene, killer, state) in message.List(() => (message.Int(), message.WideText(), message.Int())))
                    SetWorldBoss(scene, killer, state);
                QueryBossBaseInfo.Raise(this);
                break;
            // The sequence plays only while the wall is still up and the boss has one. With no
            // boss known or another state, no case matches and nothing happens.
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_START_PLAY_CG when curBossInfo is { state: NearState, tplBoss: { CGName: > 0 } boss }:
                SequenceControl.StarCG(CGMode.LocalCG, boss.CGName);
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_HURT_RANK:
                // The initializer runs its reads in the order written, so moving a property would
                // put values in the wrong places.
                Ranks = message.List(
                    () => new BossRankInfo { rank = message.Int(), name = message.WideText(), hitNum = message.Int(),
                        nation = message.Int() });
                QueryBossRankInfo.Raise(this);
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_SELF_HURT_INFO:
                Own = (message.Int(), message.Int());
                QueryBossRankInfo.Raise(this);
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_LIVE_ELITE_NPC:
                // The ids in this list are the dead ones. Starting from four living elites makes
                // the message a full state: a list with only 3 gives true, true, false, true.
                monsterState = [true, true, true, true];
                message.List(message.Int).ForEach(MarkEliteDead);
                QueryEliteStateInfo.Raise(this);
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ELITE_NPC_DEAD:
                // Changes one elite and leaves the others as they were, unlike the full list
                // above.
                MarkEliteDead(message.Int());
                QueryEliteStateInfo.Raise(this);
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_SHOW_ENTRY_PANEL:
                // Accepting the invitation asks the server for the transfer to the world boss's
                // scene.
                Role.Get<TimedActivities>().Invite(ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS,
                    TextManager.GetUIString("WorldBossStartTip") ?? "",
                    static () => SendRequest(CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT,
                        GameConfigManager.GetIntVal("WorldBossScene")));
                break;
        }
    }

    /// <summary>
    /// Elites are numbered from 1, so elite 4 is at index 3. Numbers outside 1 to 4 are ignored and
    /// can't run past the array.
    /// </summary>
    private void MarkEliteDead(int elite)
    {
        if (elite is >= 1 and <= EliteCount)
            monsterState[elite - 1] = false;
    }

    /// <summary>
    /// Leaves curBossInfo as it was if the scene is another one, no row fits the time, or the row
    /// is of another type. The time is the client's local time when the message is handled, so the
    /// same state can lead to a different boss later in the day.
    /// </summary>
    private void SetWorldBoss(int scene, string killer, int state)
    {
        if (scene == GameConfigManager.GetIntVal("WorldBossScene")
            && GetBossClientData(state, (int)UtilTools.GetLocalDataTime().TimeOfDay.TotalSeconds) is { Type: WorldBossType } boss)
            curBossInfo = new() { tplBoss = boss, killerName = killer, state = state };
    }

    private static void OnMsgBossBorn(MessageValues message)
    {
        if (TemplateManager.GetTemplateData<BossClientData>()?.Find(message.Text()) is not { } boss)
            return;
        // The scene follows the boss's id in the message, so it can only be read after it.
        int scene = message.Int();
        // Passing {0} as the last value puts a placeholder back into the finished text, which is
        // still there when AddUrl receives it.
        string text = UtilTools.FormatWith(TextManager.GetSysString("ui_boss_01"),
            TextManager.GetNameString(boss.Name), boss.RecommedPower, "{0}");
        // The link holds its type, the scene, X and Z, separated by commas. The casts cut off
        // fractions, so 120.9 becomes 120, and the height is left out.
        ChatModule.AddUrl(UrlAddWay.AddToChatPanel, UrlType.FindRoad, text,
            $"{(int)UrlType.FindRoad},{scene},{(int)boss.bossPos.X},{(int)boss.bossPos.Z}",
            TextManager.GetUIString("ChatPanelUrl_Helper") ?? "", "#0036FF", ChatType.System);
    }

    private void OnPracticeSecret(MessageValues message)
    {
        switch ((SC_PracticeSecret)message.Int())
        {
            case SC_PracticeSecret.SC_PRACTICE_SCENE_BOSS_INFO:
                // The first boss stands before the list's count and has an int as its state, while
                // those in the list have longs; it therefore needs a read of its own.
                var first = new PracticeBoss(message.Text(), message.Int());
                PracticeBosses = [first, .. message.List(() => new PracticeBoss(message.Text(), message.Long()))];
                PracticeChanged.Raise(this);
                break;
            case SC_PracticeSecret.SC_PRACTICE_SCENE_FLOOR_BOSS_CHANGE_STATE:
                // Nothing more is read from this message. The request brings a full set of states,
                // which arrives in the case above and raises PracticeChanged.
                OnClientQueryBossState();
                break;
        }
    }
}
