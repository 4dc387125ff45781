/*
 * Shows the spying quest that the player can accept or is already doing, and lets the player pay
 * to replace it. OnRole hides the frame and requests the details; OnTaskInfoCallBack receives
 * them, picks the matching line of quests, stores _terms and _taskId, and fills the window. A paid
 * draw passes through RefreshTaskLv and RefreshSingleLv, which ask the player and check the purse
 * with those stored values before anything is sent.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Nations;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features;

/// <summary>The nation's spying quest of the day. Its stars determine the award; the player can pay for another draw.</summary>
public sealed class SpyPanel : PanelLogic
{
    private const TaskType.Type Kind = TaskType.Type.QUEST_TYPE_SPY;
    private const int MaxStars = 5;

    /// <summary>Ways to replace the quest. The best one costs more.</summary>
    private const int RandomDraw = 1, BestDraw = 2;

    /// <summary>
    /// Null until the first usable answer has arrived; the two draw buttons do nothing before that.
    /// </summary>
    private QuestLog.SpyingTerms? _terms;
    /// <summary>
    /// The number of the running quest, or 0 if there is none. It decides which line is shown and
    /// which buttons work, and is sent along with a draw.
    /// </summary>
    private int _taskId;

    /// <summary>The state of an award for the day's quests.</summary>
    public enum SpyRewardStates
    {
        SPY_REWARD_STATE_NONE = 0,
        SPY_REWARD_STATE_CAN_RECEIVE = 1,
        SPY_REWARD_STATE_RECEIVED = 2,
    }

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>
    /// Looked up again at each read, so it follows the role's nation. Empty if the template has
    /// nothing for it.
    /// </summary>
    private static TplSpyTaskInfo[] Lines =>
        TemplateManager.GetTemplateData<SpyTaskInfoData>()?.GetSpyTaskInfoByNation(Role?.Nation ?? 0) ?? [];

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("AcceptBtn", () =>
        {
            QuestLog.OnLogicAcceptTask(Kind);
            HideSelf();
            UIManager.HidePanel<ActivityPanel>();
        });
        BindButton("RefreshBtn", () => RefreshTaskLv(RandomDraw));
        BindButton("FastBtn", () => RefreshTaskLv(BestDraw));
    }

    protected override void OnRole(CRoleObject role)
    {
        // The frame stays hidden until an answer fills it, so the player doesn't see an empty
        // layout.
        Need("Frame").Active = false;
        // Added before the request below, so that the listener is in place when the answer comes.
        role.Get<QuestLog>().taskInfoCallBack.Add(this, OnTaskInfoCallBack);

        // The quest changes on most days.
        role.Changes(ObjPropDefine.SpyType).Add(this, static _ => QuestLog.OnLogicRequestDetialInfo(Kind));
        QuestLog.OnLogicRequestDetialInfo(Kind);
    }

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("Awards"));

    protected override Button FindEnterButton() => Need<Button>("AcceptBtn");

    /// <summary>The quest of a line with these stars, at the player's level.</summary>
    private static Task? GetDetailInfo(TplSpyTaskInfo line, int stars) => line.TaskID.Split(',')
        .Select(static id => TemplateManager.GetTemplateData<TaskData>()?.Find(UtilTools.IntParse(id)))
        .FirstOrDefault(task => task != null && task.AcceptLevel <= Role?.mLevel && task.MaxLevel >= Role.mLevel && task.TaskStar == stars);

    /// <summary>
    /// Each entry of the day list selects its own text: "1,3" joins the texts SpyPanel_1 and
    /// SpyPanel_3.
    /// </summary>
    private static string GetOpenDate(TplSpyTaskInfo line) =>
        UtilTools.FormatWith(TextManager.GetString("SpyPanel_OpenTip"),
            string.Join(", ", line.day.Split(',').Select(static day => TextManager.GetString($"SpyPanel_{day}"))));

    private void OnTaskInfoCallBack(QuestLog.QuestCount count)
    {
        // The callback gets counts with a type, so those for other quests are ignored, as are
        // counts without spying terms.
        if (count.Type != Kind || count.Spying is not { } terms || Role is not { } role)
            return;
        var today = (TaskType.SubType)role.IntOf(ObjPropDefine.SpyType, 0);

        // A running quest, which may be from yesterday, is shown instead of today's.
        _taskId = role.Get<QuestLog>().taskRecordData.GetTaskList(Kind) is [var running, ..] ? running.taskNo : 0;
        // Without a running quest the line must match today's type; otherwise its list must
        // contain the quest's number. The list is split first, so quest 12 doesn't match an entry
        // 123.
        if (Array.Find(Lines, line => _taskId == 0 ? line.criteriaTypeList == today : line.TaskID.Split(',').Contains($"{_taskId}"))
            is not { } line)
        {
            ShowTipText("SpyPanel_Nothing");
            HideSelf();
            return;
        }
        _terms = terms;
        Need("Frame").Active = true;
        BindImage(Need<Image>("Picture"), ResourceDefine.UITexPath + line.taskBg);
        ShowState(line, count);
        ShowQuest(line, terms.Stars);
        ShowTomorrow();
    }

    private void ShowState(TplSpyTaskInfo line, QuestLog.QuestCount count)
    {
        // A total of 0 counts as done too.
        bool isDone = count.Done >= count.Total;
        BindText("AcceptBtn/Text", _taskId == 0 ? "SpyPanel_Accept" : "SpyPanel_Doing");
        // A running quest leaves the button visible but disabled, with the text for a quest in
        // progress. Once all are done, the button gives way to NoTask.
        Need<Button>("AcceptBtn").Usable = _taskId == 0;
        Need<Button>("RefreshBtn").Usable = Need<Button>("FastBtn").Usable = _taskId == 0 && !isDone;
        Need("AcceptBtn").Active = !isDone;
        Need("NoTask").Active = isDone;
        BindText(Need<Text>("Count"), isDone
            ? TextManager.GetString("SpyPanel_MaxTip")
            : UtilTools.FormatWith(TextManager.GetUIString("SpyPanel_TodaySurplus"), count.Done, count.Total), translate: false);
        BindText(Need<Text>("OpenDays"), GetOpenDate(line), translate: false);
    }

    private void ShowQuest(TplSpyTaskInfo line, int stars)
    {
        // Three stars light up Star0 to Star2. This comes before the search for the quest, so the
        // stars are right even if none matches.
        for (int i = 0; i < MaxStars; i++)
            Need($"Star{i}").Active = i < stars;
        if (GetDetailInfo(line, stars) is not { } task)
            return;
        BindText(Need<Text>("TaskName"), TaskManager.GetString(task.Title), translate: false);
        BindText(Need<Text>("Desc"), TaskManager.GetString(task.Desc), translate: false);
        AwardCells.Show(Need("Awards"), Role?.Get<Officials>().AwardOf(task) ?? []);
    }

    private void ShowTomorrow()
    {
        // At midnight the client's clock may be a second behind the server's.
        int tomorrow = ((int)UtilTools.GetLocalDataTime().AddSeconds(1).DayOfWeek + 1) % 7;
        // Days run from 0 for Sunday to 6 for Saturday, so on a Saturday (6 + 1) % 7 gives 0. At
        // 23:59:59 on a Monday the added second makes it Tuesday, and tomorrow is 3. A line counts
        // only if it has a quest with one star at the player's level; if several do, the last one
        // is taken.
        var next = Lines.LastOrDefault(line => line.day.Split(',').Contains($"{tomorrow}") && GetDetailInfo(line, 1) != null);
        // The title can be read without a null check only because the search above has already
        // required a quest with one star.
        BindText(Need<Text>("Tomorrow"), next == null ? ""
            : UtilTools.FormatWith(TextManager.GetUIString("SpyPanel_Tomorrow"), TaskManager.GetString(GetDetailInfo(next, 1)!.Title)),
            translate: false);
    }

    /// <summary>With the highest number of stars, another confirmation comes first.</summary>
    private void RefreshTaskLv(int draw)
    {
        if (_terms is not { } terms)
            return;
        // A draw could replace a quest that already has all five stars, hence the extra question
        // before the one about the price.
        if (terms.Stars == MaxStars)
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("SpyPanel_Tip3"), PromptType.Style.CANCEL_OK,
                _ => RefreshSingleLv(terms, draw), owner: this);
        else
            RefreshSingleLv(terms, draw);
    }

    private void RefreshSingleLv(QuestLog.SpyingTerms terms, int draw)
    {
        int price = draw == BestDraw ? terms.FastPrice : terms.Price;
        string question = (CapitalType)terms.Currency == CapitalType.CAPITAL_TRADE_SILVER
            ? UtilTools.FormatWith(TextManager.GetString("SpyPanel_Tip1"), price)
            : "";
        SystemPrompt.ShowMsgBox("", question, PromptType.Style.CANCEL_OK, _ =>
        {
            // The role is read again, since it may be gone by the time the player confirms.
            if (Role is { } role
                && role.Get<Purse>().HaveEnoughMoney((CapitalType)terms.Currency, price, jumpTo: true, Draw, showTip: true))
                Draw();
        }, owner: this);

        // The price was fixed when the question appeared, but _taskId is read only when the draw
        // is sent.
        void Draw() => QuestLog.OnLogicRefreshTask(Kind, draw, Role?.IntOf(ObjPropDefine.PropCamp, 0) ?? 0, _taskId);
    }
}
