using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rivals;

/// <summary>Challenges to fights in the ring, and the list of victories that players can praise.</summary>
public sealed class Challenges : RoleFeature
{
    /// <summary>The cooldown between two praises.</summary>
    public const int PraiseCooldownId = 215;

    private const int Accepted = 1;
    private const int Refused = 0;
    private const float ArrivalDistance = 4;

    /// <summary>
    /// After a player has accepted, the server transfers them to the ring within this time. Otherwise the fight doesn't take place, for
    /// example because the challenger is busy.
    /// </summary>
    private const double TransferTimeoutSeconds = 10;

    private double _busyUntil, _startTime, _endTime;

    /// <summary>While this is true, further challenges are ignored.</summary>
    public bool isInChallenge => World.Current.Clock.RealTime < _busyUntil;

    /// <summary>
    /// Seconds until the fight begins and until it ends; 0 for none. The server may send them while the ring is still loading.
    /// </summary>
    public (int ToBegin, int ToEnd) SecondsLeft => (SecondsUntil(_startTime), SecondsUntil(_endTime));

    /// <summary>The victories on the stone, the most praised first.</summary>
    public List<ArenaListInfo> arenaListInfos { get; private set; } = [];

    /// <summary>Raised with the seconds until the fight begins.</summary>
    public Listeners<int> Ready { get; } = new();

    /// <summary>Raised with the seconds until the fight ends.</summary>
    public Listeners<int> Started { get; } = new();

    /// <summary>Raised with whether the player has won, and whether the player was the challenger.</summary>
    public Listeners<(bool IsWon, bool IsAvenger)> Ended { get; } = new();

    public Listeners<List<ArenaListInfo>> ListReceived { get; } = new();

    /// <summary>Raised when the player has praised a victory.</summary>
    public Listeners<Challenges> Praised { get; } = new();

    public static RevengeArenaConfig? RevengeArenaConfig => TemplateManager.GetTemplateData<RevengeArenaConfigData>()?.Find(1);

    public override void OnEnter() => Handle(CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA, OnReceiveEnemyChallengeMsg);

    public static void RequestChallenge(string name) => Send(RevengeArenaC2SMsg.RRM_REQUEST_CHALLENGE, WideStr.Make(name));

    public static void RequestList() => Send(RevengeArenaC2SMsg.RRM_REQUEST_ARENA_INFO);

    public static void SayGood(string victoryId) => Send(RevengeArenaC2SMsg.RRM_ARENA_SAY_GOOD, victoryId);

    /// <summary>Gives up the fight, or leaves the ring after it.</summary>
    public static void Leave() => Send(RevengeArenaC2SMsg.RRM_ARENA_EXIT_CHALLENGE);

    /// <param name="answer">1 accepts the challenge.</param>
    public void ReplyChallenge(int answer)
    {
        _busyUntil = answer == Accepted ? World.Current.Clock.RealTime + TransferTimeoutSeconds : 0;
        Send(RevengeArenaC2SMsg.RRM_ARENA_ANSWER_CHALLENGE, answer);
    }

    /// <summary>Shows a challenge, which the player can accept or refuse. It is refused at once during a duel or on a cart.</summary>
    /// <param name="killTime">When the two enemies last had a quarrel; 0 if they aren't enemies.</param>
    /// <param name="when">By default, a challenge can wait. One that the player reopens appears at once.</param>
    public void OnReceiveChallenge(int milliseconds, string challenger, long killTime, Speech when = Speech.Award)
    {
        if (Role.IntOf(ObjPropDefine.CurAction, 0) != 0)
        {
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("EnemyChallengePanel_InActivity"));
            ReplyChallenge(Refused);
            return;
        }

        double deadline = _busyUntil = World.Current.Clock.RealTime + (milliseconds / 1000.0);
        Interruptions.Ask(when, Show, isStillTrue: () => World.Current.Clock.RealTime < deadline);

        void Show()
        {
            UIManager.HideAllPanelAboveNormal(false);
            UIManager.CreatePanel<EnemyChallengePanel>(
                window => window.ReveiveChallenge((int)((deadline - World.Current.Clock.RealTime) * 1000), challenger, killTime));
        }
    }

    /// <summary>Walks to the stone that lists the victories.</summary>
    public static void GotoSayGood()
    {
        HangUpManager.CloseHangup();
        if (RevengeArenaConfig is { } stone)
            FindRoadTool.FindPath(stone.targetScene, stone.targetPos, ArrivalDistance,
                static () => UIManager.CreatePanel<SayGoodPanel>(), null, 0, false);
    }

    private static void Send(RevengeArenaC2SMsg message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, [(int)message, .. values]);

    private void OnReceiveEnemyChallengeMsg(MessageValues message)
    {
        switch ((RevengeArenaS2CMsg)message.Int())
        {
            case RevengeArenaS2CMsg.RAS_FIGHT_READY:
                _busyUntil = double.MaxValue;
                OnFightReady(message);
                break;
            case RevengeArenaS2CMsg.RAS_FIGHT_START:
                _busyUntil = double.MaxValue;
                int duration = message.Int() / 1000;
                _endTime = World.Current.Clock.RealTime + duration;
                Started.Raise(duration);
                break;
            case RevengeArenaS2CMsg.RAS_FIGHT_END:
                (_busyUntil, _startTime, _endTime) = (0, 0, 0);
                bool isWon = message.WideText() == Role.Name;
                GameSceneManager.lastResult = isWon ? 1 : 0;
                Ended.Raise((isWon, message.Skip().WideText() == Role.Name));
                break;
            case RevengeArenaS2CMsg.RAS_REV_ARENA_LIST:
                arenaListInfos = [.. message.List(() => ReadVictory(message)).OrderByDescending(static victory => victory.sayGoodCount)];
                ListReceived.Raise(arenaListInfos);
                break;
            case RevengeArenaS2CMsg.RAS_REV_SAY_GOOD:
                var (item, count) = TemplateUtilTools.ParseKeyNumber(message.Text());
                SystemText.ShowMsgTips(
                    UtilTools.FormatWith(TextManager.GetUIString("SayGoodPanel_Success"), count, UtilTools.GetItemColorNameById(item)),
                    PromptType.Style.OK);
                RequestList();
                Praised.Raise(this);
                break;
            case RevengeArenaS2CMsg.RAS_REQUEST_CHALLENGE when !isInChallenge:
                OnReceiveChallenge(message.Int(), message.WideText(), message.Long());
                break;
            case RevengeArenaS2CMsg.RAS_REQUEST_REVENGE_SUC:
                UIManager.GetPanelScript<EnemyChallengePanel>().OrNull()?.OnChallenge();
                break;
        }
    }

    /// <summary>The opponent appears in the cutscene before the fight.</summary>
    private void OnFightReady(MessageValues message)
    {
        int seconds = message.Int() / 1000;
        RoleModel avenger = ReadFighter(message), enemy = ReadFighter(message);
        Role.Get<CutsceneGuest>().beHeadModel = avenger.name == Role.Name ? enemy : avenger;
        (_startTime, _endTime) = (World.Current.Clock.RealTime + seconds, 0);
        Ready.Raise(seconds);
    }

    private static int SecondsUntil(double time) => Math.Max(0, (int)Math.Ceiling(time - World.Current.Clock.RealTime));

    private static RoleModel ReadFighter(MessageValues message) => new()
    {
        name = message.WideText(), gender = message.Int(), modelId = message.Text(), clothModel = message.Text(),
        weapenModel = message.Text(),
    };

    private static ArenaListInfo ReadVictory(MessageValues message)
    {
        var (id, name, level, career, sex) = (message.Text(), message.Text(), message.Int(), message.Int(), message.Int());
        var (enemy, enemyLevel, enemyCareer, enemySex) = (message.Text(), message.Int(), message.Int(), message.Int());
        RoleModel model =
            new() { name = enemy, gender = enemySex, modelId = message.Text(), clothModel = message.Text(), weapenModel = message.Text() };
        return new(id, name, level, career, sex, enemy, enemyLevel, enemyCareer, enemySex, message.Int(), model);
    }
}

/// <summary>A victory after a challenge, and how often players have praised it.</summary>
public sealed record ArenaListInfo(
    string ID, string mName, int mLevel, int mJob, int mGender, string eName, int eLevel, int eJob, int eGender,
    int sayGoodCount, RoleModel eRoleModel);
