using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Dungeons;

/// <summary>
/// The dungeons for a single player: which are open, their drops, the progress in the current one, and requests to the server. Also the
/// day's kills and gains in the night cities.
/// </summary>
public sealed partial class SecretScenes : RoleFeature
{
    /// <summary>The first value of a SECRET_SCENE_NPC_QUANTITY message that brings the remaining time.</summary>
    private const int ShowsTime = 1;

    public readonly CloneSceneRecordData cloneSceneRecordData = new();
    public readonly SecretDailyDropRecordData secretDailyDropRecordData = new();
    public readonly KillMonsterNumRecordData killMonsterNumRecordData = new();
    public readonly DcDropData dcDropRecordData = new();
    public readonly DropLimitData dropLimitRecordData = new();

    private double _endTime;
    private double _waveEndTime;

    /// <summary>The daily dungeons by the kind of their scene, in the table's order.</summary>
    public static readonly OrderedDictionary<SceneMode, List<SecretItemTpl>> m_dailyZones = [];

    /// <summary>The chapters, in the table's order.</summary>
    public static readonly List<int> m_secretCloneChapters = [];

    /// <summary>Raised when the remaining time or waves have changed.</summary>
    public Listeners<SecretScenes> ProgressChanged { get; } = new();

    /// <summary>Raised with the server's message that brings the result of a run.</summary>
    public Listeners<ValueList> Ended { get; } = new();

    /// <summary>Null until the server has sent it, and again once the countdown to the result has begun.</summary>
    public double? SecondsLeft => _endTime > 0 ? Math.Max(0, _endTime - Now) : null;

    /// <summary>Seconds left for the present wave, or 0.</summary>
    public double WaveSecondsLeft => Math.Max(0, _waveEndTime - Now);

    /// <summary>The number of waves left, including the present one.</summary>
    public int WavesLeft { get; private set; }

    public int secretIndex => Role.IntOf(ObjPropDefine.SecretIndex, 0);

    public int Coins => Role.IntOf(ObjPropDefine.CloneCoin, 0);

    private static double Now => World.Current.Clock.RealTime;

    private static IReadOnlyList<SecretItemTpl> Rows => TemplateManager.GetTemplateData<SecretItemData>()?.GetAll() ?? [];

    public override void OnEnter()
    {
        Mirror(cloneSceneRecordData);
        Mirror(secretDailyDropRecordData);
        Mirror(killMonsterNumRecordData);
        Mirror(dcDropRecordData);
        Mirror(dropLimitRecordData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE, OnLogicSecretScene);
        InitLocalSecretData();
    }

    public override void OnReady() => InitSecretPass(GameSceneManager.sceneID);

    /// <summary>Sorts the dungeons into chapters and daily dungeons.</summary>
    public static void InitLocalSecretData()
    {
        m_dailyZones.Clear();
        foreach (var row in Rows)
        {
            var mode = GetSceneMode(row);
            if (mode is SceneMode.ScreenSecret or SceneMode.GuardSecret && row.CloneCatalog == (int)CloneCatalog.MIXED
                && !m_secretCloneChapters.Contains(row.MixedCloneChapter))
                m_secretCloneChapters.Add(row.MixedCloneChapter);
            if (mode is not (SceneMode.AwardSecret or SceneMode.MoneySecret or SceneMode.ItemSecret
                or SceneMode.Swordsman or SceneMode.Meridian))
                continue;
            if (!m_dailyZones.TryGetValue(mode, out var levels))
                m_dailyZones.Add(mode, levels = []);
            levels.Add(row);
        }
    }

    public SecretItemTpl? GetDataBySceneID(int sceneId) => TemplateManager.GetTemplateData<SecretItemData>()?.GetTplDataBySceneID(sceneId);

    public SecretType GetCurSecretType() => GetDataBySceneID(GameSceneManager.sceneID)?.Type ?? SecretType.NONE;

    /// <summary>The kind of a dungeon's scene; NONE for other scenes.</summary>
    public SecretSubType CheckIsOpenMode(int sceneId) => (SecretSubType)(GetDataBySceneID(sceneId)?.SubType ?? (int)SecretSubType.NONE);

    /// <summary>Whether the player is in a dungeon for a single player.</summary>
    public bool CheckCloseCamera() => GetCurSecretType() != SecretType.NONE;

    public static List<SecretItemTpl> GetSecretListByChaper(int chapter) =>
        [.. Rows
            .Where(row => row.CloneCatalog == (int)CloneCatalog.MIXED && row.MixedCloneChapter == chapter && row.Type != SecretType.NONE)];

    /// <summary>The title of the quest that unlocks a dungeon; "" without one, or once the player has done it.</summary>
    public string GetUnlockingQuest(SecretItemTpl row)
    {
        int task = Role.Nation == 1 ? row.NeedTask_JH : row.NeedTask_CT;
        return !Role.Get<QuestLog>().taskCompleteRecordData.CheckTaskComplete(task)
            && TemplateManager.GetTemplateData<TaskData>()?.Find(task) is { } quest ? TaskManager.GetString(quest.Title) : "";
    }

    /// <summary>The highest of a dungeon's levels that the role has reached.</summary>
    public SecretItemTpl? FindTier(List<SecretItemTpl> levels) => levels.TakeWhile(row => row.MinLevel <= Role.mLevel).LastOrDefault();

    /// <summary>Opens the window from which the player enters the dungeon of a scene.</summary>
    public void OpenSecretPanel(int sceneId)
    {
        if (GetDataBySceneID(sceneId) is { } row)
            UIManager.CreatePanel<SecretCloneEnterPanel>(
                window => window.ShowDungeon(row, cloneSceneRecordData.QueryCloneSceneDataBySceneID(sceneId)));
    }

    /// <summary>
    /// Sweeps a dungeon: grants its awards without a run, for a coin or its price. Closes the window if the player can't pay.
    /// </summary>
    public void OnClickSweepBtn(PanelLogic panel, int mSceneId)
    {
        if (Coins > 0 || Role.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_BIND_GOLD, CoinPrice, jumpTo: true, showTip: true))
            OnLogicRequestSecretSweep(mSceneId);
        else
            panel.HideSelf();
    }

    /// <summary>The price for sweeping a daily dungeon, in trade silver; 0 with the permanent card.</summary>
    public int DailySweepPrice => Role.IntOf(ObjPropDefine.ForeverCardState, 0) > 0 ? 0 : GameConfigManager.GetIntVal("DailyZoneSweep");

    /// <summary>Sweeps a daily dungeon once, or for all runs left. Offers an exchange if the player has too little silver.</summary>
    public void SweepDaily(int id, bool sweepsAll = false)
    {
        int times = sweepsAll ? cloneSceneRecordData.QueryCloneSceneDataByID(id)?.lastTimes ?? 0 : 1;
        if (Role.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_TRADE_SILVER, DailySweepPrice * times,
            jumpTo: true, Sweep, showTip: true))
            Sweep();

        void Sweep()
        {
            if (sweepsAll)
                OnLogicRequestAutoDailySecretSweep(id);
            else
                OnLogicRequestDailySecretSweep(id);
        }
    }

    /// <summary>The price of the next coin, in gold.</summary>
    public int CoinPrice
    {
        get
        {
            string[] prices = GameConfigManager.GetStrVal("SecretBuyCoin").Split(',');
            return UtilTools.IntParse(prices[Math.Clamp(Role.IntOf(ObjPropDefine.CloneCoinBuyTimes, 0), 0, prices.Length - 1)]);
        }
    }

    public static void OnLogicRequestSecretSceneEnter(int id) => Send(SecretSecondMsg.SECRET_SCENE_IN, id);

    public static void OnLogicRequestSecretQuit() => Send(SecretSecondMsg.SECRET_SCENE_OUT);

    public static void OnLogicRequestMonsterCount() => Send(SecretSecondMsg.SECRET_SCENE_NPC_QUANTITY);

    public static void OnLogicRequestSecretSweep(int id) => Send(SecretSecondMsg.SECRET_SCENE_SWEEP, id);

    public static void OnLogicRequestSecretGetAward(int id) => Send(SecretSecondMsg.SECRET_SCENE_GET_AWARD, id);

    public static void OnLogicRequestSecretShowResult() => Send(SecretSecondMsg.SECRET_SCENE_SHOW_RESULT);

    public static void OnLogicRequestSecretEndNow() => Send(SecretSecondMsg.SECRET_SCENE_END_NOW);

    public static void OnLogicRequestSecretBuyCoin() => Send(SecretSecondMsg.SECRET_SCENE_BUY_CLONE_COIN);

    /// <param name="milliseconds">The time for which monsters shouldn't attack.</param>
    public static void OnLogicRequestDelayMonster(int milliseconds) =>
        Send(SecretSecondMsg.SECRET_SCENE_SET_PLAY_CG_TIME, milliseconds + 500);

    public static void OnLogicRequestSkipCG() => Send(SecretSecondMsg.SECRET_SCENE_PLAY_CG_JUMP);

    public static void OnLogicRequestDailySecretSweep(int id) => Send(SecretSecondMsg.SECRET_SCENE_SWEEP_DAILY, id);

    public static void OnLogicRequestAutoDailySecretSweep(params ReadOnlySpan<int> ids) =>
        Send(SecretSecondMsg.SECRET_SCENE_SWEEP_ALL_DAILY, ids);

    public static void OnLogicRestartSecret(int id) => Send(SecretSecondMsg.SECRET_SCENE_IN_AGAIN, id);

    internal static SceneMode GetSceneMode(SecretItemTpl row) =>
        GameSceneManager.GetSceneType(TemplateManager.GetTemplateData<SceneClientData>()?.Find(row.SceneID)?.script ?? "");

    private static void Send(SecretSecondMsg message, params ReadOnlySpan<int> values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_QUERY_SCENE, [message, .. values.ToArray().Cast<object>()]);

    private void InitSecretPass(int sceneID)
    {
        if (CheckIsOpenMode(sceneID) == SecretSubType.SCREEN)
            SecretPassControl.SetInfo(Role, sceneID);
    }

    private void OnLogicSecretScene(MessageValues message)
    {
        switch ((SecretSecondMsg)message.Int())
        {
            case SecretSecondMsg.SECRET_SCENE_NPC_QUANTITY when message.Int() == ShowsTime:
                _endTime = Now + message.Int();
                ProgressChanged.Raise(this);
                break;
            case SecretSecondMsg.SECRET_SCENE_STEP_LIFE_TIME:
                _waveEndTime = Now + (message.Int() / 1000);
                ProgressChanged.Raise(this);
                break;
            case SecretSecondMsg.SECRET_SCENE_LIFE_STEP_TIMES:
                (WavesLeft, _waveEndTime) = (message.Int(), 0);
                ProgressChanged.Raise(this);
                break;
            case SecretSecondMsg.SECRET_SCENE_COUNT_DOWN:
                var (kind, seconds) = (message.Int(), message.Int());
                _endTime = 0;
                HangUpManager.CloseHangup();
                ItemPickUp.TakeAll();
                ProgressChanged.Raise(this);
                if (!UIManager.HasPanel<SecretCountDownPanel>())
                    UIManager.CreatePanel<SecretCountDownPanel>(window => window.StartCountDown(kind, seconds));
                break;
            case SecretSecondMsg.SECRET_SCENE_SCORE_INFO or SecretSecondMsg.SECRET_SCENE_TREASURE_SHOW:
                Ended.Raise(message.All.Clone());
                break;
            case SecretSecondMsg.SECRET_SCENE_SWEEP:
                var swept = message.All.Clone();
                UIManager.CreatePanel<SecretSweepPanel>(window => window.SetInfo(swept));
                SystemText.ShowNoneSystemText(TextManager.GetUIString("SecretCloneEnterPanel_Sweep"));
                break;
            case SecretSecondMsg.SECRET_SCENE_GET_AWARD:
                OnFirstAward(isGiven: message.Int() == 0, message.Int());
                break;
        }
    }

    private void OnFirstAward(bool isGiven, int sceneId)
    {
        if (isGiven)
        {
            cloneSceneRecordData.QueryCloneSceneDataBySceneID(sceneId)?.firstPass = 0;
            SystemText.ShowNoneSystemText(TextManager.GetUIString("SecretCloneFirstAwardPanel_Awardind"));
        }
        UIManager.HidePanel<SecretCloneFirstAwardPanel>();
    }
}
