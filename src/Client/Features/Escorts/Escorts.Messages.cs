/*
 * Turns the server's escort messages into windows, timers, chat lines and the state of the role's
 * escort. OnEscortServerMsgReceive reads the kind of message and passes the rest to a short branch
 * or a method. ShowTime stores the quest id that Guide uses; OnCartWaits and OnCartReached switch
 * the quest's click between the way to the cart and the task, and ShowEnd clears this state. A
 * plea goes through ShowPlea, Plead and ConfirmRelease, which hand on the time left in
 * liberateTime.
 */
using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Team;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Scene;
using static Orrin.Client.Quests.TaskAwardPanel.AwardType;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.S2C_Escort_Sub_Msg;

namespace Orrin.Client.Features;

public sealed partial class Escorts
{
    private const string CoinItemId = "Item2080002";
    private const string ChestItemId = "Item_yaqiu_baoxiang";
    /// <summary>
    /// Plea and Attack are compared with the first value of the messages that start and end an
    /// event.
    /// </summary>
    private const int Plea = (int)EscortActivity.ESCORT_EVENT_TYPE_RELEASE;
    private const int Attack = (int)EscortActivity.ESCORT_EVENT_TYPE_ATTACKED;
    /// <summary>
    /// When this time runs out, the call counts as accepted.
    /// </summary>
    private const int CallAnswerSeconds = 10;

    /// <summary>
    /// The camera beside the cart: its offset and its angles. It sees the prisoner's face between two bars of the cage, and the driver.
    /// </summary>
    private static readonly Vector3 s_cameraOffset = new(3, 2.4f, -3.2f), s_cameraAngles = new(14.5f, 280, 0);

    /// <summary>The question whether the player comes along with the leader's cart.</summary>
    private static Interruptions.Request? s_teamQuestion;

    /// <summary>The prisoner's plea, until it is shown.</summary>
    private static Interruptions.Request? s_plea;

    /// <summary>The award for each end of an escort: its title, and the delay in seconds until it shows.</summary>
    private static readonly Dictionary<EscortStates, (TaskAwardPanel.AwardType Title, float Delay)> s_ends = new()
    {
        [EscortStates.ESCORT_STATE_LOSE] = (escortOverTime, 0), [EscortStates.ESCORT_STATE_ROB] = (escortBeDestory, 3),
        [EscortStates.ESCORT_STATE_FREE] = (escortFree, 2), [EscortStates.ESCORT_STATE_SUCCESS] = (escortSuccess, 0),
    };

    private void OnEscortServerMsgReceive(MessageValues message)
    {
        // Values are taken from the message one after another, and C# evaluates arguments and
        // tuples from left to right. The order of the reads is therefore the order of the
        // protocol: moving one or leaving one out shifts those that follow.
        switch ((S2C_Escort_Sub_Msg)message.Int())
        {
            case S2C_ESCORT_SUB_MSG_SELECT_ESCORT:
                // EscortPanel receives this in OnEscortDataReceive and fills its tabs.
                escortCountCallBack.Raise(new(message.Int(), message.Int(), message.Int(), message.Int(), message.List(message.Int)));
                break;
            case S2C_ESCORT_SUB_MSG_ESCORT_TIME:
                ShowTime(message.Int() / 1000, (TaskType.Type)message.Int());
                break;
            case S2C_ESCORT_SUB_MSG_FIND_ESCORT_NPC:
                OnCartWaits(message);
                break;
            case S2C_ESCORT_SUB_MSG_FIND_ESCORT_NPC_END:
                OnCartReached();
                break;
            case S2C_ESCORT_SUB_MSG_EVENT_START:
                // All three values are read before the kind is tested. The time comes in
                // milliseconds, so 90_000 gives 90 seconds.
                var (kind, seconds, isShown) = (message.Int(), message.Int() / 1000, message.Int() == 1);
                if (kind == Plea)
                    ShowPlea(seconds, isShown);
                else if (kind == Attack)
                    OnAttackedStart(seconds, isShown);
                break;
            // The guard itself reads the kind. The end of another event matches no case and does
            // nothing.
            case S2C_ESCORT_SUB_MSG_EVENT_END when message.Int() == Attack:
                // 0 seconds stands for the end of the attack; OnAttackedStart raises the same
                // event with its duration.
                Attacked.Raise(0);
                break;
            case S2C_ESCORT_SUB_MSG_SHOW_REWARD:
                ShowEnd(message);
                break;
            case S2C_ESCORT_SUB_MSG_SHOW_REWARD_ROB:
                // The share comes before the award's name in the message, but AwardOf takes it
                // second, so it has to be read beforehand.
                float share = message.Float();
                if (AwardOf(message.Text(), share) is { Count: > 0 } loot)
                    TaskAwardPanel.Show(loot, escortRub);
                break;
            case S2C_ESCORT_SUB_MSG_SHOW_HELP_RESULT:
                ShowHelp(message);
                break;
            case S2C_ESCORT_SUB_MSG_COLOR_IMPROVE:
                var (oldQuality, newQuality) = (message.Int(), message.Int());
                UIManager.CreatePanel<EscortLevelUpPanel>(window => window.Draw(oldQuality, newQuality));
                break;
            case S2C_ESCORT_SUB_MSG_ESCORT_INFO:
                string chances = $"{message.Int()}/{message.Int()}";
                // Updates the window only if it exists; this message doesn't open it.
                UIManager.GetPanelScript<EscortPanel>().OrNull()?.SetChance(chances);
                break;
            case S2C_ESCORT_SUB_MSG_HAVE_RELEASE_TASK:
                SequenceControl.StarCG(CGMode.LocalCG, CutsceneOfScene("EscortLiberateCG_"));
                break;
            case S2C_ESCORT_SUB_MSG_TEAM_ESCORT_INVITE:
                CallForTeam(message.Text());
                break;
            case S2C_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM:
                // An older question is ended before its reference is replaced, since it couldn't
                // be ended through the field afterwards. The condition ties the new one to a role
                // that is in a team.
                s_teamQuestion?.End();
                s_teamQuestion = Interruptions.Open<GroupEscortPanel>(Speech.Award, static window => window.ShowMember(),
                    static () => ObjectManager.mRole is { teamID: not 0 });
                break;
            case S2C_ESCORT_SUB_MSG_TEAM_KICK:
                AddRefuseName(message.Text());
                break;
            case S2C_ESCORT_SUB_MSG_SHOW_TRANSMIT:
                OfferTransfer();
                break;
            case S2C_ESCORT_SUB_MSG_SHOW_SUBMIT_ESCORT:
                // A cart id that Find doesn't know opens no window.
                var (row, members, percent) = (Find(message.Int()), message.Int(), message.Float());
                if (row != null)
                    UIManager.CreatePanel<GroupEscortRewardPanel>(window => window.Show(row, members, percent));
                break;
            // The call is ignored while EscortNpc is set. Otherwise both the button and the end of
            // the time limit lead to EscortClimb(true), so only cancelling declines.
            case S2C_ESCORT_SUB_MSG_CALL_RESPONSE when EscortNpc is null:
                SystemPrompt.ShowMsgBox("", TextManager.GetString("Escort_response"), PromptType.Style.CANCEL_OK, _ => EscortClimb(true),
                    sureText: "NoticePanel_NoticeBtn", limitTimeToSure: CallAnswerSeconds, limitTimeCallBack: () => EscortClimb(true));
                break;
            case S2C_ESCORT_SUB_MSG_PROS_TIPS:
                AnnounceAttack(message);
                break;
            case S2C_ESCORT_SUB_MSG_NOTICE:
                AnnounceDeparture(message);
                break;
            case S2C_ESCORT_SUB_MSG_SHOW_ESCORT:
                var escort = ReadPosition(message);
                UIManager.CreatePanel<MapPanel>(map => map.Get<EscortMarks>().ShowSingleEscortPos(escort.nation, escort.x, escort.z));
                break;
            case S2C_ESCORT_SUB_MSG_SCAN:
                // The inner reader takes one whole number and two floats for each entry of the
                // list.
                Found.Raise(message.List(() => ReadPosition(message)));
                break;
            case S2C_ESCORT_SUB_MSG_SCAN_CD:
                // The three cooldowns share CountDown and differ in the timer's name and in who
                // shows the seconds left.
                CountDown(ScanTimer, message, ScanCooldown.Raise);
                break;
            case S2C_ESCORT_SUB_MSG_SPEED_UP_CD:
                CountDown(SpeedUpTimer, message, static left => PlayerMainPanel.Get<EscortButtons>()?.SetSpeedUpBtnCD(left));
                break;
            case S2C_ESCORT_SUB_MSG_CALL_CD:
                CountDown(CallTimer, message, static left => PlayerMainPanel.Get<EscortButtons>()?.SetEscortCallBtnCD(left));
                break;
        }
    }

    /// <summary>The server gives milliseconds.</summary>
    private static void CountDown(string timer, MessageValues message, Action<int> show) =>
        TimerManager.AddTimerCount(timer, message.Int() / 1000, (left, _) => show(left));

    private static EscortScanInfo ReadPosition(MessageValues message) => new(message.Int(), message.Float(), message.Float());

    /// <summary>
    /// The scene's id is part of the setting's name: in scene 12, "EscortLiberateCG_" becomes
    /// "EscortLiberateCG_12".
    /// </summary>
    private static int CutsceneOfScene(string constant) => GameConfigManager.GetIntVal($"{constant}{GameSceneManager.sceneID}");

    /// <summary>The server asks a question, starts a minigame, or ends a question.</summary>
    private void OnShowAnswerPandel(MessageValues message)
    {
        int step = message.Int();
        // Quiz reads the rest of the message itself, so nothing more may be taken from it here.
        if (step == (int)Answer_C2S_SubMsg.ANSWER_S2C_SUBMSG_RESOPND)
            Role.Get<Quiz>().OnAnswer(message);
        // The escort goes on only if End returns true.
        if (step == (int)Answer_C2S_SubMsg.ANSWER_S2C_SUBMSG_STOP && Role.Get<Quiz>().End())
            continue_to_escort();
    }

    private void ShowTime(int seconds, TaskType.Type kind)
    {
        // Only the first task of this kind gets the countdown. Without one, the message has no
        // effect.
        if (Role.Get<QuestLog>().taskRecordData.GetTaskList(kind) is not [var first, ..])
            return;
        // Guide finds the quest through this id, so only the two escort kinds set it. The
        // countdown below starts for other kinds too.
        if (first.Template?.CriteriaType is TaskType.SubType.CRITERIA_TYPE_ESCORT or TaskType.SubType.CRITERIA_TYPE_ESCORT_EVENT_TRIGER)
            currentEscortTaskId = first.taskNo;
        PlayerMainPanel.Get<QuestTracker>()?.AddCountDownInfo($"{first.taskNo}", seconds);
    }

    private void OnCartWaits(MessageValues message)
    {
        // A role that is already linked to an NPC is not guided, and the stored position stays as
        // it was.
        if (!Role.IdOf(ObjPropDefine.PropLinkNpc).IsNull())
            return;
        (escortNPCScene, float x, float z) = (message.Int(), message.Float(), message.Float());
        // Scene and position are stored before the test for an escort, so they are kept even when
        // EscortID is 0. The message has no height, which is set to 0.
        escortNPCPos = new(x, 0, z);
        if (EscortID == 0)
            return;
        if (Role.mPlayerMainPanel.OrNull() is { } window)
        {
            window.climbEscortBtn.Active = true;
            PlayerMainPanel.Get<SkillBar>()?.SetSkillBtnState(true);
        }
        // A click on the quest passes true, while the automatic start below passes false.
        Guide(() => OnFindEscortNPCClick(true));
        // StartEscort in EscortPanel sets this flag, so a new escort sends the role to its cart
        // without a click.
        if (followConvoy)
            OnFindEscortNPCClick(false);
    }

    /// <summary>The server asks again after a change of scene.</summary>
    private void OfferTransfer()
    {
        // The scene is remembered so that the question is dropped after another change of scene,
        // as well as at the end of the escort. It has no time limit of its own.
        int scene = GameSceneManager.sceneID;
        SystemPrompt.ShowPlayerQuestion("cart", TextManager.GetString("EscortPanel_Transmit"),
            static () => SendRequest(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TRANSMIT),
            answerSeconds: double.PositiveInfinity, isNeeded: () => EscortID != 0 && GameSceneManager.sceneID == scene);
    }

    private void OnCartReached()
    {
        // Cleared so that a later message about a waiting cart doesn't send the role off by
        // itself.
        followConvoy = false;
        if (Role.mPlayerMainPanel.OrNull() is { } window)
            window.climbEscortBtn.Active = false;
        Guide(OnTaskClick);
    }

    /// <summary>
    /// The key is the id that ShowTime stored; ShowEnd sets it back to 0.
    /// </summary>
    private void Guide(Action onClick) =>
        PlayerMainPanel.Get<QuestTracker>()?.ChangeTaskGuideAction($"{currentEscortTaskId}", onClick, isrevert: false);

    /// <summary>
    /// The prisoner on the cart asks to be freed. Without an answer in time, the player declines. The server may ask again meanwhile.
    /// </summary>
    private void ShowPlea(int seconds, bool isSpoken)
    {
        // Once the box is open, a repeated request is dropped, so the running count isn't
        // restarted.
        if (CountDownPrompt.IsAsking)
            return;
        FindRoadTool.BreakAutoMove();
        liberateTime = seconds;
        // The new plea replaces an earlier one that may still be waiting.
        s_plea?.End();
        // Counts while the plea waits or is spoken, and keeps liberateTime current for the box. Of
        // 30 seconds, a plea that takes 8 leaves 22 for the answer. If the time runs out before
        // the plea is over, it is declined here.
        TimerManager.AddTimerCount(LiberateTimer, seconds, (left, _) =>
        {
            liberateTime = left;
            if (left <= 0 && s_plea is { IsOver: false })
                LiberateConfirm(false);
        });
        s_plea = Interruptions.Ask(Speech.Window, () =>
        {
            // If the plea isn't to be spoken, or the cart's object isn't found, the box opens
            // without the dialogue.
            if (isSpoken && ObjectManager.FindObject(Role.IdOf("EscortNpc").ToString()) is CNpcObject { mNpcInfo: { } cart })
                Plead(cart);
            else
                ConfirmRelease();
        }, isStillTrue: static () => ObjectManager.mRole?.Get<Escorts>().EscortID != 0);
    }

    private void Plead(NpcClientTpl cart)
    {
        // The setting holds several pleas separated by commas. The bound of Next is exclusive, so
        // the index stays inside the array.
        string[] pleas = GameConfigManager.GetStrVal("liberateDialog").Split(',');
        DialogControl.StartCommonDialog(pleas[Random.Shared.Next(pleas.Length)], cart.ID, s_cameraOffset, s_cameraAngles, ConfirmRelease);
    }

    private void ConfirmRelease()
    {
        // The box gets the remaining seconds as its own limit. If the timer kept running, it could
        // decline while the box is still open.
        TimerManager.Destroy(LiberateTimer);
        CountDownPrompt.ShowMsgBox(
            TextManager.GetString("EscortPanel_Liberate"), TextManager.GetString("EscortPanel_LiberateText"), liberateTime,
            style: PromptType.Style.CANCEL_OK,
            funOk: _ => LiberateConfirm(true), funCancel: _ => LiberateConfirm(false));
    }

    private void OnAttackedStart(int seconds, bool isShown)
    {
        // The cutscene needs both the flag and a cart, and depends on whether it is the orange
        // one. Attacked is raised in either case.
        if (isShown && Cart is { } cart)
            SequenceControl.StarCG(CGMode.LocalCG,
                CutsceneOfScene(cart.EscortColor == Orange ? "MultipleEscortAttactedCG_" : "SingleEscortAttactedCG_"));
        Attacked.Raise(seconds);
    }

    private void ShowEnd(MessageValues message)
    {
        var (end, ratio, reward, coins) = ((EscortStates)message.Int(), message.Float(), message.Text(), message.Int());
        leftEscortChance = message.Int();
        // An end missing from s_ends, or an award without items, shows no window, but the state
        // below is cleared all the same. The free end has its own timer name and the other three
        // share one. leftEscortChance is a field, so the window gets the value it has when the
        // delay is over.
        if (s_ends.TryGetValue(end, out var award) && AwardOf(reward, ratio, coins) is { Count: > 0 } items)
            TimerManager.AddDelayTimer(award.Title == escortFree ? "ESCORT_STATE_FREE" : "ESCORT_STATE_ROB", award.Delay,
                _ => ShowAward(award.Title, items, leftEscortChance));
        // The clearing doesn't wait for the award's delay: the role stops and the quest tracker
        // ends the escort at once.
        FindRoadTool.BreakAutoMove();
        followConvoy = false;
        (escortNPCScene, currentEscortTaskId) = (0, 0);
        PlayerMainPanel.Get<QuestTracker>()?.EndEscort();
    }

    private static void ShowAward(TaskAwardPanel.AwardType title, List<PackDataViewBaseItem> items, int left) =>
        Interruptions.Open<EscortAwardPanel>(Speech.Award, window => window.Show(title, items, left));

    private void ShowHelp(MessageValues message)
    {
        var (isPaid, count) = (message.Int() == 1, message.Int());
        // Skip passes over one value that isn't used here.
        float ratio = message.Skip().Float();
        if (isPaid)
        {
            // The award's name is read only in this branch, as the last value needed from the
            // message.
            var items = AwardOf(message.Text(), ratio);
            ShowAward(ZhuZhenSuccess, items, count);
        }
        else
        {
            Role.BreakAutoMove();
            SystemPrompt.ShowMsgBox("", TextManager.GetString("GroupEscortPanel_MunmerFaild"));
        }
        // Runs after a failure too, so new friends are suggested in both cases.
        FastAddFriendsWithTeamMember();
    }

    /// <summary>Suggests team members as new friends, unless the player leads the team.</summary>
    private void FastAddFriendsWithTeamMember()
    {
        var (teams, friends) = (Role.Get<Teams>(), Role.Get<Friendships>());
        if (teams.MyselfIsTeamLeader())
            return;
        // Friends and players on the blacklist are left out. If nobody remains, the panel doesn't
        // open.
        List<FastAddFriendUnit> strangers = [.. teams.GetTeamMemberList()
            .Where(member => !friends.IsInFriendList(member.memName) && !friends.IsInBlackList(member.memName))
            .Select(FastAddFriendUnit.Of)];
        if (strangers.Count > 0)
            FastAddFriendPanel.Show(strangers);
    }

    private static string NationName(int nation)
    {
        string name = TextManager.GetUIString($"Nation{nation}");
        // The role's own nation is blue and others are red. Without a role the comparison fails,
        // so the name is red.
        return nation == ObjectManager.mRole?.Nation ? LabelTool.BlueString(name) : LabelTool.RedString(name);
    }

    private static void AnnounceAttack(MessageValues message)
    {
        var (nation, colour, scene, x, z) = (message.Int(), message.Int(), message.Int(), message.Float(), message.Float());
        // The casts cut off the fraction, so a position of 12.9 is shown as 12.
        ChatModule.AddSpeechInfos(ChatType.System, "", UtilTools.FormatWith(TextManager.GetString("Escort_Tips_Pos"),
            MapConfigManager.GetSceneNameInText(scene), (int)x, (int)z, NationName(nation),
            TextManager.GetString($"EscortNPC_{colour}")), time: UtilTools.GetTotleSeconds());
    }

    private static void AnnounceDeparture(MessageValues message)
    {
        var (owner, nation, colour, scene) = (message.WideText(), message.Int(), message.Int(), message.Int());
        var (x, z, cart) = (message.Float(), message.Float(), message.Identity());
        // NationName adds colour to the line, so the owner's name is escaped; otherwise markup in
        // it could change how the line looks.
        string line = UtilTools.FormatWith(TextManager.GetUIString("Escort_SingleTips_Pos"), MapConfigManager.GetSceneNameInText(scene),
            (int)x, (int)z, NationName(nation), Text.Escape(owner),
            TextManager.GetUIString($"EscortNpc_{colour}"));
        // The added {0} leaves a place for the link. Its data is separated by commas and therefore
        // written in the invariant culture: 12.5 as "12,5" would add a field. Unlike the text, the
        // data keeps the fraction.
        ChatModule.AddUrl(UrlAddWay.AddToChatPanel, UrlType.Escort, line + "{0}",
            FormattableString.Invariant($"{(int)UrlType.Escort},{scene},{x},{z},{cart}"),
            TextManager.GetUIString("ChatPanelGoUrl"), "#258838", ChatType.None);
    }

    private static void CallForTeam(string leader)
    {
        // Without a team aim for the configured id, no invitation is sent. Otherwise the leader's
        // name travels in the link's data, after the link type.
        if (TeamAims.Find(GameConfigManager.GetIntVal("EscortTeamId")) is { } aim)
            ChatModule.AddUrl(UrlAddWay.SendToServer,
                UrlType.Team, UtilTools.FormatWith(TextManager.GetUIString("TeamChat"), TextManager.GetUIString(aim.Name)) + "{0}",
                $"{(int)UrlType.Team},{leader}", TextManager.GetUIString("Team_ClickToJoin"), "#0036FF", ChatType.TeamInvite);
    }
}
