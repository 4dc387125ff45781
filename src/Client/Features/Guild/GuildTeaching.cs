/*
 * Runs a lesson between two guild members, from the request to the reward. OnEnter binds the
 * server's messages: a request goes to GuildTeachPanel, the prepare message keeps the partner and
 * opens GuildTeachInvitePanel, and the play message stores both names and the player's level
 * before the cutscene starts. A repeating timer then waits for the cutscenes to end and shows the
 * award. The stored names and level decide which side the player is on, so they have to last until
 * ShowGuildTeachTip has copied them and cleared them.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Friends;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Links;
using Orrin.Client.Role;
using Orrin.Client.Units;
using static Orrin.Data.Protocol.EmTeachResult;
using static Orrin.Data.Protocol.MessageDefine.SCGuildMsg;

namespace Orrin.Client.Features.Guild;

/// <summary>Lessons that members of a guild give one another.</summary>
public sealed class GuildTeaching : RoleFeature
{
    /// <summary>
    /// OnLeave cancels the wait by this name, so the timer has to be added under the same one.
    /// </summary>
    private const string CutsceneEndTimer = "GuildTeachCutscene";

    /// <summary>
    /// Text keys for the notices of ShowResult. A result without an entry shows no notice, but it
    /// can still close the waiting window.
    /// </summary>
    private static readonly Dictionary<EmTeachResult, string> s_resultTexts = new()
    {
        [EM_TEACH_RESULT_SUCCEED] = "GT24",
        [EM_TEACH_RESULT_OFFLINE] = "GT25",
        [EM_TEACH_RESULT_NO_GUILD] = "GT26",
        [EM_TEACH_RESULT_PROTECT] = "GT27",
        [EM_TEACH_RESULT_PROTECT_SELF] = "GT27",
        [EM_TEACH_RESULT_NO_PLAYER] = "GT28_0",
        [EM_TEACH_RESULT_NUM_LIMIT] = "GT29",
        [EM_TEACH_RESULT_NUM_LIMIT_SELF] = "GT30",
        [EM_TEACH_RESULT_IN_ACTIVITY] = "GT31",
        [EM_TEACH_RESULT_IN_ACTIVITY_SELF] = "GT32",
        [EM_TEACH_RESULT_LEVEL_LOWER] = "GT33",
        [EM_TEACH_RESULT_REQ_TIMEOUT] = "GT34",
        [EM_TEACH_RESULT_ENT_FAILED] = "GT35",
        [EM_TEACH_RESULT_PLAYER_DATA_ERROR] = "GT45",
        [EM_TEACH_RESULT_PLAYER_REFUSE] = "GT47",
    };

    /// <summary>
    /// The value that comes with the link is ignored; OpenWindow decides by guild membership alone.
    /// </summary>
    public static readonly LinkTarget Links = new(nameof(GuildTeachPanel), static _ => OpenWindow());

    /// <summary>
    /// Teacher and learner of the current lesson, as the server names them when the cutscene
    /// starts. Both are empty between lessons.
    /// </summary>
    private string _guildTeachSendName = "";
    private string _guildTeachGetName = "";
    /// <summary>
    /// The player's own level when the cutscene starts, which picks the reward row even if he
    /// levels up meanwhile. 0 means that there is no lesson.
    /// </summary>
    private int _guildTeachLevel;
    /// <summary>
    /// The other member from the last prepare message. ShowResult compares names with it, and the
    /// cutscene takes its model from it.
    /// </summary>
    private GuildTeachUnit? _partner;

    /// <summary>Raised with the members who can teach the player, and those who can learn from the player.</summary>
    public readonly Listeners<(List<GuildTeachUnit> Teachers, List<GuildTeachUnit> Learners)> guildTeachListCallback = new();

    /// <summary>Raised when the server has sent how many lessons the player has given and taken today.</summary>
    public readonly Listeners<GuildTeaching> guildTeachCountCallback = new();

    public int GuildTeachSendTime { get; private set; }

    public int GuildTeachGetTime { get; private set; }

    /// <summary>The time to answer a request for a lesson.</summary>
    internal static int RequestSeconds => GameConfigManager.GetIntVal("GuildTeachTimeDown");

    public static int MaxLessonsGiven => GameConfigManager.GetIntVal("GuildTeachSendCount");

    public static int MaxLessonsTaken => GameConfigManager.GetIntVal("GuildTeachGetCount");

    /// <summary>
    /// Requests expire by this clock; RequestSeconds is added to it, so it counts in seconds.
    /// </summary>
    private static double Now => World.Current.Clock.RealTime;

    /// <summary>
    /// Compares names, so it holds only while a lesson is stored. After ClearGuildTeachInfo,
    /// Partner is empty too.
    /// </summary>
    private bool IsTeacher => _guildTeachSendName == Role.Name;

    private string Partner => IsTeacher ? _guildTeachGetName : _guildTeachSendName;

    public override void OnEnter()
    {
        void On(MessageDefine.SCGuildMsg message, Action<MessageValues> read) =>
            Handle(CallbackDefine.SERVER_CUSTOMMSG_GUILD, message, read);

        // Tuple items are evaluated from left to right, so the message must hold the teachers
        // first and the learners second.
        On(SC_GUILD_TEACH_LIST, message => guildTeachListCallback.Raise((ReadOtherMembers(message), ReadOtherMembers(message))));
        On(SC_GUILD_TEACH_TARGET_REQ, static message =>
        {
            // Values are taken in the order of the message: the kind has to be read before the
            // name. 1 gives BeSend, any other number BeGet.
            var kind = message.Int() == 1 ? GuildBeTeachType.BeSend : GuildBeTeachType.BeGet;
            ShowRequest(message.WideText(), kind);
        });
        On(SC_GUILD_TEACH_RSP_REQUEST, ShowResult);
        On(SC_GUILD_TEACH_RSP_PASSIVE, ShowResult);
        On(SC_GUILD_TEACH_PREPARE_PUSH, message =>
        {
            // The initializer reads name, sex, job and level in this written order. Reordering the
            // assignments would put the wrong values into the fields.
            var partner = _partner = new GuildTeachUnit { name = message.WideText(), sex = message.Int(), job = message.Int(),
                level = message.Int() };
            var self = new GuildTeachUnit { name = Role.Name, sex = Role.sex, job = Role.job, level = Role.mLevel };
            // This flag follows the partner's data, so it can't be read earlier. With 1 the player
            // learns and the partner is shown as teacher; otherwise the sides swap.
            bool learns = message.Int() == 1;
            UIManager.CreatePanel<GuildTeachInvitePanel>(
                window => window.Wait(teacher: learns ? partner : self, learner: learns ? self : partner));

            // Requests in this window that are still open are shown again later.
            UIManager.HidePanel<GuildTeachPanel>();
        });
        // The cutscene's id comes first, then the teacher's name, then the learner's.
        On(SC_GUILD_TEACH_PLAY_CG, message => PlayGuildTeachCG(message.Int(), message.WideText(), message.WideText()));
        On(SC_GUILD_TEACH_COUNT, message =>
        {
            (GuildTeachSendTime, GuildTeachGetTime) = (message.Int(), message.Int());
            // Raised after both counts are stored, so that listeners read a matching pair.
            guildTeachCountCallback.Raise(this);
        });
    }

    /// <summary>
    /// Without this the wait could end after the player has left and show an award then.
    /// </summary>
    public override void OnLeave() => TimerManager.Destroy(CutsceneEndTimer);

    /// <summary>
    /// Shows a member's request for a lesson as soon as nothing more important is going on. The time to answer starts when the request is
    /// first shown.
    /// </summary>
    /// <param name="end">When the request expires, if it has been shown before.</param>
    internal static void ShowRequest(string name, GuildBeTeachType kind, double? end = null)
    {
        // Limits how long the request may wait its turn, while the window gets a deadline counted
        // from when it opens. With 30 seconds, a request that arrives at 100 is dropped if not
        // shown by 130; shown at 120, it can be answered until 150. A given end serves as both
        // limits.
        double expiry = end ?? Now + RequestSeconds;
        Interruptions.Ask(Speech.Window,
            () => UIManager.CreatePanel<GuildTeachPanel>(window => window.AddInviteItem(name, kind, end ?? Now + RequestSeconds)),
            isStillTrue: () => Now < expiry);
    }

    private static void OpenWindow()
    {
        // Without a role the comparison with true fails, so that case also leads to the guild
        // list.
        if (ObjectManager.mRole?.IsJionGuild() == true)
        {
            UIManager.CreatePanel<GuildTeachPanel>();
            return;
        }
        GuildLife.ShowNotice("GT48");
        UIManager.CreatePanel<GuildListPanel>();
    }

    private void ShowResult(MessageValues message)
    {
        // The message holds the result, one value that is skipped, and then the name.
        var result = (EmTeachResult)message.Int();
        string name = message.Skip().WideText();
        // PROTECT and PROTECT_SELF share the text GT27 and differ in what is put into it: the
        // other member's name, or the words of GT28 for the player himself.
        if (s_resultTexts.TryGetValue(result, out string? text))
            GuildLife.ShowNotice(text, result == EM_TEACH_RESULT_PROTECT_SELF ? TextManager.GetUIString("GT28") : Text.Escape(name));

        // The refusal may come from another member than the partner for whom the player waits.
        if (result != EM_TEACH_RESULT_SUCCEED && name == _partner?.name)
            UIManager.HidePanel<GuildTeachInvitePanel>();
    }

    private void PlayGuildTeachCG(int cutscene, string senderName, string getterName)
    {
        UIManager.HidePanel<GuildTeachInvitePanel>();
        (_guildTeachSendName, _guildTeachGetName, _guildTeachLevel) = (senderName, getterName, Role.mLevel);
        // IsTeacher and Partner are worked out from the names, so the assignment above has to come
        // first.
        var mentoring = Role.Get<Mentoring>();
        (mentoring.maRelation, mentoring.maDialogName) = (IsTeacher ? CGMARelation.MASTER_ID : CGMARelation.APPRENTICE_ID, Partner);

        // The cutscene shows the partner even if that role is far away.
        if (_partner is { } partner && TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(partner.job, partner.sex) is { } model)
            Role.Get<CutsceneGuest>().beHeadModel = new RoleModel { name = partner.name, gender = partner.sex, modelId = model.Id };
        if (TemplateManager.GetTemplateData<CGData>()?.Find(cutscene) is null)
            return;
        SequenceControl.StarCG(CGMode.LocalCG, cutscene);
        // The lesson goes on by timer, since StarCG is given no callback for the end.
        WaitForCutsceneEnd();
    }

    /// <summary>The cutscene may be queued behind another one, so this waits until none plays.</summary>
    private void WaitForCutsceneEnd() => TimerManager.AddDelayTimer(CutsceneEndTimer, 0.3, _ =>
    {
        // Adds a new timer for each further look. A cutscene that ends 1.0 after the start is
        // noticed at the fourth look, at 1.2.
        if (SequenceControl.isTotlePlaying)
            WaitForCutsceneEnd();
        else
            OnTeachCGEnd();
    });

    private void OnTeachCGEnd()
    {
        // Takes the partner out again, so that a later cutscene doesn't show him.
        Role.Get<CutsceneGuest>().beHeadModel = null;
        // No award window opens without a stored level or a reward row for it, so the lesson is
        // cleared here instead.
        if (_guildTeachLevel == 0 || TemplateManager.GetTemplateData<GuildTeachRewardData>()?.GetTpl(_guildTeachLevel) is not { } row)
        {
            ClearGuildTeachInfo();
            return;
        }
        // The names and level stay stored here because ShowGuildTeachTip still needs them. The
        // partner is passed as friend only if he isn't in the friend list yet.
        TaskAwardPanel.Show(AwardManager.ConvertToList(IsTeacher ? row.SendReward : row.GetReward), TaskAwardPanel.AwardType.GuildTeach,
            friend: Role.Get<Friendships>().IsInFriendList(Partner) ? "" : Partner);
    }

    /// <summary>After a lesson, offers another one with the same partner if the daily limit allows it.</summary>
    public void ShowGuildTeachTip()
    {
        // This and the next three values are copied before the clearing, which would turn a
        // teacher into a learner without a partner. A teacher with a limit of 3 who has given 1
        // lesson has 2 left.
        int left = IsTeacher ? MaxLessonsGiven - GuildTeachSendTime : MaxLessonsTaken - GuildTeachGetTime;
        string partner = Partner;
        bool isTeacher = IsTeacher;
        bool hasLesson = _guildTeachLevel > 0;
        ClearGuildTeachInfo();
        if (hasLesson && left > 0)
            SystemPrompt.ShowMsgBox(
                TextManager.GetUIString("GT0"), UtilTools.FormatWith(TextManager.GetUIString(isTeacher ? "GT40" : "GT41"), left),
                PromptType.Style.CANCEL_OK,
                _ => UIManager.CreatePanel<GuildTeachPanel>(window => window.RequestAgain(
                    partner, isTeacher ? EmTeachType.EM_TEACH_RECIVER : EmTeachType.EM_TEACH_SENDER)));
    }

    /// <summary>
    /// Level 0 is what marks the lesson as over; ShowGuildTeachTip offers no further one then.
    /// </summary>
    private void ClearGuildTeachInfo() => (_guildTeachSendName, _guildTeachGetName, _guildTeachLevel) = ("", "", 0);

    /// <summary>
    /// Leaves out the player himself, by name. The collection expression reads the list to its end
    /// at once, left-out members included, so the next read starts right behind it.
    /// </summary>
    private List<GuildTeachUnit> ReadOtherMembers(MessageValues message) =>
        [.. message.List(() => GuildTeachUnit.Read(message)).Where(member => member.name != Role.Name)];
}
