using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rivals;

/// <summary>Fights in the ring between enemies: who calls out whom, and the deeds that are praised afterwards.</summary>
public sealed class Challenges : RoleFeature
{
    /// <summary>The cool-down between two praises.</summary>
    public const int PraiseRest = 215;

    private const int Accepts = 1;
    private const int Refuses = 0;
    private const float NearStone = 4;

    /// <summary>So soon after he has accepted he is in the ring, or nothing came of it: the other one was busy.</summary>
    private const double UntilRing = 10;

    private double _busyUntil, _begins, _ends;

    /// <summary>The role has been called out and has yet to answer, or it fights. Meanwhile nobody else can call it out.</summary>
    public bool isInChallenge => World.Current.Clock.RealTime < _busyUntil;

    /// <summary>Seconds until the fight begins, and until it ends; 0 for none. Servers may tell them while the ring still loads.</summary>
    public (int ToBegin, int ToEnd) Rests => (SecondsTo(_begins), SecondsTo(_ends));

    /// <summary>The deeds on the stone, the most praised first.</summary>
    public List<ArenaListInfo> arenaListInfos { get; private set; } = [];

    /// <summary>Tells how many seconds it takes until the fight begins.</summary>
    public Listeners<int> Ready { get; } = new();

    /// <summary>Tells how many seconds it lasts.</summary>
    public Listeners<int> Begun { get; } = new();

    /// <summary>Tells whether the player has won, and whether it was he who had called the other out.</summary>
    public Listeners<(bool IsWon, bool IsAvenger)> Ended { get; } = new();

    public Listeners<List<ArenaListInfo>> ListCame { get; } = new();

    /// <summary>Tells that the player has praised a deed.</summary>
    public Listeners<Challenges> Praised { get; } = new();

    public static RevengeArenaConfig? RevengeArenaConfig => TemplateManager.GetTemplateData<RevengeArenaConfigData>()?.Find(1);

    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA, OnReceiveEnemyChallengeMsg);

    public static void RequestChallenge(string name) => Ask(RevengeArenaC2SMsg.RRM_REQUEST_CHALLENGE, WideStr.Make(name));

    public static void RequestList() => Ask(RevengeArenaC2SMsg.RRM_REQUEST_ARENA_INFO);

    public static void SayGood(string deed) => Ask(RevengeArenaC2SMsg.RRM_ARENA_SAY_GOOD, deed);

    /// <summary>Gives the fight up, or leaves when it is over.</summary>
    public static void Leave() => Ask(RevengeArenaC2SMsg.RRM_ARENA_EXIT_CHALLENGE);

    /// <param name="answer">1 takes the challenge up. Only the first answer counts.</param>
    public void ReplyChallenge(int answer)
    {
        _busyUntil = answer == Accepts ? World.Current.Clock.RealTime + UntilRing : 0;
        Ask(RevengeArenaC2SMsg.RRM_ARENA_ANSWER_CHALLENGE, answer);
    }

    /// <summary>Shows a challenge, to be taken up or declined. Who is busy declines at once.</summary>
    /// <param name="killTime">When the player has killed the one who calls.</param>
    /// <param name="when">After a fight, unless the player himself asks to see it.</param>
    public void OnReceiveChallenge(int milliseconds, string challenger, long killTime, Speech when = Speech.Award)
    {
        if (Role.IntOf(ObjPropDefine.CurAction, 0) != 0)
        {
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("EnemyChallengePanel_InActivity"));
            ReplyChallenge(Refuses);
            return;
        }

        double end = _busyUntil = World.Current.Clock.RealTime + (milliseconds / 1000.0);
        Interruptions.Ask(when, Show, isStillTrue: () => World.Current.Clock.RealTime < end);

        void Show()
        {
            UIManager.HideAllPanelAboveNormal(false);
            UIManager.CreatePanel<EnemyChallengePanel>(
                window => window.ReveiveChallenge((int)((end - World.Current.Clock.RealTime) * 1000), challenger, killTime));
        }
    }

    /// <summary>Walks to the stone where the deeds stand.</summary>
    public static void GotoSayGood()
    {
        HangUpManager.CloseHangup();
        if (RevengeArenaConfig is { } stone)
            FindRoadTool.FindPath(stone.targetScene, stone.targetPos, NearStone,
                static () => UIManager.CreatePanel<SayGoodPanel>(), null, 0, false);
    }

    private static void Ask(RevengeArenaC2SMsg about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, [(int)about, .. values]);

    private void OnReceiveEnemyChallengeMsg(MessageValues read)
    {
        switch ((RevengeArenaS2CMsg)read.Int())
        {
            case RevengeArenaS2CMsg.RAS_FIGHT_READY:
                _busyUntil = double.MaxValue;
                OnFightReady(read);
                break;
            case RevengeArenaS2CMsg.RAS_FIGHT_START:
                _busyUntil = double.MaxValue;
                int length = read.Int() / 1000;
                _ends = World.Current.Clock.RealTime + length;
                Begun.Raise(length);
                break;
            case RevengeArenaS2CMsg.RAS_FIGHT_END:
                (_busyUntil, _begins, _ends) = (0, 0, 0);
                bool isWon = read.WideText() == Role.Name;
                GameSceneManager.lastResult = isWon ? 1 : 0;
                Ended.Raise((isWon, read.Skip().WideText() == Role.Name));
                break;
            case RevengeArenaS2CMsg.RAS_REV_ARENA_LIST:
                arenaListInfos = [.. read.List(() => ReadDeed(read)).OrderByDescending(static deed => deed.sayGoodCount)];
                ListCame.Raise(arenaListInfos);
                break;
            case RevengeArenaS2CMsg.RAS_REV_SAY_GOOD:
                var (item, count) = TemplateUtilTools.ParseKeyNumber(read.Text());
                SystemText.ShowMsgTips(
                    UtilTools.FormatWith(TextManager.GetUIString("SayGoodPanel_Success"), count, UtilTools.GetItemColorNameById(item)),
                    PromptType.Style.OK);
                RequestList();
                Praised.Raise(this);
                break;
            case RevengeArenaS2CMsg.RAS_REQUEST_CHALLENGE when !isInChallenge:
                OnReceiveChallenge(read.Int(), read.WideText(), read.Long());
                break;
            case RevengeArenaS2CMsg.RAS_REQUEST_REVENGE_SUC:
                UIManager.GetPanelScript<EnemyChallengePanel>().OrNull()?.OnChallenge();
                break;
        }
    }

    /// <summary>Both are shown in a film before they fight.</summary>
    private void OnFightReady(MessageValues read)
    {
        int seconds = read.Int() / 1000;
        RoleModel avenger = ReadFighter(read), enemy = ReadFighter(read);
        Role.Get<FilmGuest>().beHeadModel = avenger.name == Role.Name ? enemy : avenger;
        (_begins, _ends) = (World.Current.Clock.RealTime + seconds, 0);
        Ready.Raise(seconds);
    }

    private static int SecondsTo(double moment) => Math.Max(0, (int)Math.Ceiling(moment - World.Current.Clock.RealTime));

    private static RoleModel ReadFighter(MessageValues read) => new()
    {
        name = read.WideText(), gender = read.Int(), modelId = read.Text(), clothModel = read.Text(), weapenModel = read.Text(),
    };

    private static ArenaListInfo ReadDeed(MessageValues read)
    {
        var (id, name, level, job, sex) = (read.Text(), read.Text(), read.Int(), read.Int(), read.Int());
        var (enemy, enemyLevel, enemyJob, enemySex) = (read.Text(), read.Int(), read.Int(), read.Int());
        RoleModel look =
            new() { name = enemy, gender = enemySex, modelId = read.Text(), clothModel = read.Text(), weapenModel = read.Text() };
        return new(id, name, level, job, sex, enemy, enemyLevel, enemyJob, enemySex, read.Int(), look);
    }
}

/// <summary>Who has beaten whom, and how often others have praised it.</summary>
public sealed record ArenaListInfo(
    string ID, string mName, int mLevel, int mJob, int mGender, string eName, int eLevel, int eJob, int eGender,
    int sayGoodCount, RoleModel eRoleModel);
