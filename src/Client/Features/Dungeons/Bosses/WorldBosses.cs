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

/// <summary>What the player's role hears of the boss of the world, of those in the field who grow, and of those to practise with.</summary>
public sealed class WorldBosses : RoleFeature
{
    private const string WorldBossStartTimeDelay = nameof(WorldBossStartTimeDelay);
    private const int WorldBoss = 2;
    private const int IsHere = 1;
    private const int Elites = 4;
    private const int GrownBoss = 2;

    /// <summary>The sparring courts have no window: their row of the day leads there.</summary>
    public static readonly LinkTarget Practice = new(
        $"Activity{(int)ActivityKind.DAILY_ACTIVITY_TYPE_PRACTICE_SCENE}", static _ => OfferPractice());

    /// <summary>A boss to practise with.</summary>
    /// <param name="State">Seconds until he is back; 0 when he is there, 1 for the evening.</param>
    public readonly record struct PracticeBoss(string Id, long State);

    /// <summary>Null until the server has told of him.</summary>
    public BossInfo? curBossInfo { get; private set; }

    /// <summary>Which of his companions live.</summary>
    public bool[] monsterState { get; private set; } = [true, true, true, true];

    public IReadOnlyList<BossRankInfo> Ranks { get; private set; } = [];

    /// <summary>The player's own place and damage; 0 without any.</summary>
    public (int Rank, long Damage) Own { get; private set; }

    public IReadOnlyList<PracticeBoss> PracticeBosses { get; private set; } = [];

    // Told when the server has answered about them.
    public Listeners<WorldBosses> QueryBossBaseInfo { get; } = new();
    public Listeners<WorldBosses> QueryBossRankInfo { get; } = new();
    public Listeners<WorldBosses> QueryEliteStateInfo { get; } = new();
    public Listeners<WorldBosses> PracticeChanged { get; } = new();
    public Listeners<(string Boss, int Level)> GrowBossInfoCallBack { get; } = new();

    /// <summary>Told when the boss of the world has been beaten, or his hour is over.</summary>
    public Listeners<WorldBosses> Gone { get; } = new();

    public static bool BInWorldBossScene() => GameSceneManager.GetSceneMode() == SceneMode.WorldBoss;

    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_WORLD_BOSS_ACTIVE, OnMsgWorldBossCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_BOSS_BORN, OnMsgBossBorn);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_PRACTICE_SCENE, OnPracticeSecret);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO, read =>
        {
            if (read.Int() == GrownBoss)
                GrowBossInfoCallBack.Raise((read.Text(), read.Int()));
        });
    }

    public override void OnReady()
    {
        Ask(CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_QUERY_BASE_INFO);
        OnClientQueryBossState();
    }

    public override void OnLeave() => TimerManager.Destroy(WorldBossStartTimeDelay);

    public static void Ask(CS_WORLD_BOSS_MSG about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, [about, .. values]);

    /// <summary>Asks which bosses can be fought now.</summary>
    public static void OnClientQueryBossState() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PRACTICE_SCENE, CS_PracticeSecret.CS_PRACTICE_SCENE_QUERY_BOSS_STATE);

    /// <summary>The boss whom a state means: 0 the one who comes next, any other the one who came last.</summary>
    /// <param name="second">Of the day; each row's level is when its boss comes.</param>
    public static BossClient? GetBossClientData(int state, int second)
    {
        var rows = TemplateManager.GetTemplateData<BossClientData>()?.GetClientDataBySceneId(GameConfigManager.GetIntVal("WorldBossScene"));
        if (rows is not [var first, var last, ..] || rows.Count % 2 != 0)
            return null;
        return state == 0
            ? second >= first.Level && second < last.Level ? last : first
            : second >= last.Level ? last : second >= first.Level ? first : null;
    }

    /// <summary>Tells which court suits the role, before it goes.</summary>
    private static void OfferPractice()
    {
        if (TemplateManager.GetTemplateData<PracticeSceneRuleData>()?.GetRuleByLevel(ObjectManager.mRole?.mLevel ?? 0) is not { } rule)
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("MeridianNeedFiveLevel"));
        else
            SystemPrompt.ShowMsgBox("", UtilTools.FormatWith(TextManager.GetUIString("SecretPracticeBoss"), rule.Floor),
                PromptType.Style.CANCEL_OK,
                static _ => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PRACTICE_SCENE,
                    CS_PracticeSecret.CS_PRACTICE_SCENE_ENTER));
    }

    private void OnMsgWorldBossCallBack(MessageValues read)
    {
        switch ((SC_WORLD_BOSS_MSG)read.Int())
        {
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_OPEN:
                monsterState = [true, true, true, true];
                TimerManager.AddDelayTimer(WorldBossStartTimeDelay, 1, _ => Role.Get<TimedActivities>().ForceUpdateTimedActivity(
                    ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS, 1, TAState.Open, onClick: static () => UIManager.CreatePanel<BossPanel>()));
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_CLOSE:
                TimerManager.Destroy(WorldBossStartTimeDelay);
                TimedActivities.CancelInvitation(ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS);
                Role.Get<TimedActivities>().ForceUpdateTimedActivity(ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS, 0, TAState.Close);
                Gone.Raise(this);
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_ACTOR_AWARD:
                var (rank, damage, awards) = (read.Int(), read.Int(), read.Text());
                UIManager.CreatePanel<WorldBossSettlementPanel>(
                    window => window.ShowSettlement(rank, damage, AwardManager.ConvertToList(awards, bSort: false)));
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_BASE_INFO:
                foreach (var (scene, killer, state) in read.List(() => (read.Int(), read.WideText(), read.Int())))
                    Note(scene, killer, state);
                QueryBossBaseInfo.Raise(this);
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_START_PLAY_CG when curBossInfo is { state: IsHere, tplBoss: { CGName: > 0 } boss }:
                SequenceControl.StarCG(CGMode.LocalCG, boss.CGName);
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_HURT_RANK:
                Ranks = read.List(
                    () => new BossRankInfo { rank = read.Int(), name = read.WideText(), hitNum = read.Int(), nation = read.Int() });
                QueryBossRankInfo.Raise(this);
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_SELF_HURT_INFO:
                Own = (read.Int(), read.Int());
                QueryBossRankInfo.Raise(this);
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_LIVE_ELITE_NPC:
                monsterState = [true, true, true, true];
                read.List(read.Int).ForEach(Fall);
                QueryEliteStateInfo.Raise(this);
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ELITE_NPC_DEAD:
                Fall(read.Int());
                QueryEliteStateInfo.Raise(this);
                break;
            case SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_SHOW_ENTRY_PANEL:
                Role.Get<TimedActivities>().Invite(ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS,
                    TextManager.GetUIString("WorldBossStartTip") ?? "",
                    static () => Ask(CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT, GameConfigManager.GetIntVal("WorldBossScene")));
                break;
        }
    }

    private void Fall(int elite)
    {
        if (elite is >= 1 and <= Elites)
            monsterState[elite - 1] = false;
    }

    private void Note(int scene, string killer, int state)
    {
        if (scene == GameConfigManager.GetIntVal("WorldBossScene")
            && GetBossClientData(state, (int)UtilTools.GetLocalDataTime().TimeOfDay.TotalSeconds) is { Type: WorldBoss } boss)
            curBossInfo = new() { tplBoss = boss, killerName = killer, state = state };
    }

    private static void OnMsgBossBorn(MessageValues read)
    {
        if (TemplateManager.GetTemplateData<BossClientData>()?.Find(read.Text()) is not { } boss)
            return;
        const int ToBoss = 8;
        int scene = read.Int();
        string text = UtilTools.FormatWith(TextManager.GetSysString("ui_boss_01"),
            TextManager.GetNameString(boss.Name), boss.RecommedPower, "{0}");
        ChatModule.AddUrl(UrlAddWay.AddToChatPanel, UrlType.FindRoad, text, $"{ToBoss},{scene},{(int)boss.bossPos.X},{(int)boss.bossPos.Z}",
            TextManager.GetUIString("ChatPanelUrl_Helper") ?? "", "#0036FF", ChatType.System);
    }

    private void OnPracticeSecret(MessageValues read)
    {
        switch ((SC_PracticeSecret)read.Int())
        {
            case SC_PracticeSecret.SC_PRACTICE_SCENE_BOSS_INFO:
                var first = new PracticeBoss(read.Text(), read.Int());
                PracticeBosses = [first, .. read.List(() => new PracticeBoss(read.Text(), read.Long()))];
                PracticeChanged.Raise(this);
                break;
            case SC_PracticeSecret.SC_PRACTICE_SCENE_FLOOR_BOSS_CHANGE_STATE:
                OnClientQueryBossState();
                break;
        }
    }
}
