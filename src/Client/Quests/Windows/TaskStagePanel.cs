using Orrin.Client.Features;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Nations;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Quests;

/// <summary>
/// Slides in from the side with the description and award of a quest, which the player can accept or hand in. It also offers to call an
/// escort cart.
/// </summary>
public sealed class TaskStagePanel : PanelLogic
{
    private const double SlideSeconds = 0.4;

    private string _escortNpc = "";
    private bool _isLeaving;

    /// <param name="stage">TASK_STAGE_LOCK to accept the quest, TASK_STAGE_SUBMIT to hand it in.</param>
    /// <param name="npcId">The NPC. The role and the NPC turn to each other.</param>
    public static void Show(int taskId, TaskStages stage, string npcId = "")
    {
        if (TemplateManager.GetTemplateData<TaskData>()?.Find(taskId) is { } quest)
            UIManager.CreatePanel<TaskStagePanel>(window => window.ShowQuest(quest, stage, npcId));
        else
            LogSystem.LogError($"{taskId}Is Error");
    }

    /// <summary>Offers to call an escort cart.</summary>
    public static void ShowEscort(string npcId) => UIManager.CreatePanel<TaskStagePanel>(window => window.OfferEscort(npcId));

    /// <summary>The key that also continues the dialogue before this window.</summary>
    private readonly GameKey _confirmKey = GameKey.Find("Leap")!;

    protected override void OnInit()
    {
        BindButton("AMCloseBtn", SlideOut);
        foreach (string button in (string[])["AcceptBtn", "CompleteBtn", "EscortBtn"])
            BindKey(_confirmKey, Need<Button>(button));
    }

    protected override void OnOpen(params object?[] showParams) => SlideIn();

    /// <summary>The next quest may be shown while the window is still sliding out with the previous one.</summary>
    protected override void OnRefresh(params object?[] showParams)
    {
        if (_isLeaving)
            SlideIn();
    }

    protected override void OnClose(bool forceClose)
    {
        AwardCells.Recycle(Need("Awards"));
        SetEscortButton(true);
    }

    protected override Button? FindEnterButton() =>
        new[] { Need<Button>("AcceptBtn"), Need<Button>("CompleteBtn"), Need<Button>("EscortBtn") }
            .FirstOrDefault(static button => button.Node.Active);

    /// <summary>
    /// While the window slides, Enter and Escape are ignored. A player who clicks fast through the dialogue would otherwise open the chat
    /// or the settings.
    /// </summary>
    private bool IsSliding => !Need<OpacityGroup>("BG").Touchable;

    internal override bool TryClickEnter() => base.TryClickEnter() || IsSliding;

    internal override bool TryClickClose() => base.TryClickClose() || IsSliding;

    private static IEnumerable<PackDataViewBaseItem> AwardOf(Task quest)
    {
        if (ObjectManager.mRole is not { } role)
            return [];
        if (quest.Type is TaskType.Type.QUEST_TYPE_ESCORT or TaskType.Type.QUEST_TYPE_KIDNAP)
            return WithoutExtraItems(quest.Type == TaskType.Type.QUEST_TYPE_ESCORT
                ? role.Get<Escorts>().GetCurrentEscortAward()
                : role.Get<Hostages>().GetCurrentKidnapAward());
        return role.Get<Officials>().AwardOf(quest);
    }

    /// <summary>The bonus is only shown for money and experience, not for items.</summary>
    private static List<PackDataViewBaseItem> WithoutExtraItems(List<PackDataViewBaseItem> award)
    {
        foreach (var item in award.Where(static item => item.itemInfo?.itemType != (int)ItemInfoType.Capital))
            item.ratio = 1;
        return award;
    }

    private static void TurnToEachOther(string npcId)
    {
        if (npcId.Length == 0 || ObjectManager.mRole is not { mDynamicUnit: { } role } player)
            return;
        if (ObjectManager.mObjects.Values.OfType<CNpcObject>()
            .LastOrDefault(npc => npc.mNpcInfo?.ID == npcId && npc.mFBX != null) is not { mDynamicUnit: { } npcUnit } npc)
            return;
        npcUnit.LookAt(player.Position);
        role.LookAt(npc.Position);
    }

    private void ShowQuest(Task quest, TaskStages stage, string npcId)
    {
        SetEscortButton(true);
        Describe(TaskManager.GetString(quest.Title),
            stage == TaskStages.TASK_STAGE_SUBMIT ? TaskManager.SubmitText(quest) : TaskManager.GetString(quest.Desc));
        TurnToEachOther(npcId);
        AwardCells.Show(Need("Awards"), AwardOf(quest));
        Need("Mid").Active = Need("Awards").ChildCount > 0;
        SetButton("AcceptBtn", stage == TaskStages.TASK_STAGE_LOCK, () => ObjectManager.mRole?.Get<QuestRoad>().Accept(quest.ID));
        SetButton("CompleteBtn", stage == TaskStages.TASK_STAGE_SUBMIT, () => HandIn(quest));
        SetButton("EscortBtn", false, static () => { });
    }

    private void OfferEscort(string npcId)
    {
        _escortNpc = npcId;
        SetEscortButton(false);
        Describe(TextManager.GetString("TaskStagePanel_EscortTitle"), TextManager.GetString("TaskStagePanel_EscortDesc"));
        Need("Mid").Active = false;
        SetButton("AcceptBtn", false, static () => { });
        SetButton("CompleteBtn", false, static () => { });
        SetButton("EscortBtn", true, static () => UIManager.CreatePanel<EscortPanel>());
    }

    private static void HandIn(Task quest)
    {
        // The hostage is gone after the quest.
        var award = quest.Type == TaskType.Type.QUEST_TYPE_KIDNAP ? ObjectManager.mRole?.Get<Hostages>().GetCurrentKidnapAward() : null;
        QuestLog.OnLogicSubmitTask(quest.ID);
        if (award != null)
            TaskAwardPanel.Show(award, TaskAwardPanel.AwardType.Kidnap);
    }

    private void Describe(string? title, string? text) =>
        (Need<Text>("TaskTitle").Content, Need<Text>("DescText").Content) = (title ?? "", text ?? "");

    private void SetButton([NodeName(typeof(Button))] string button, bool isShown, Action action)
    {
        Need(button).Active = isShown;
        BindButton(Need<Button>(button), () =>
        {
            if (_isLeaving)
                return;
            action();
            SlideOut();
        });
    }

    /// <summary>Hides the main window's button for the escort cart while this window offers the same.</summary>
    private void SetEscortButton(bool isShown)
    {
        if (_escortNpc.Length == 0)
            return;
        MainView.PlayerMainPanel.Get<NpcButtons>()?.UpdateNpcBtnsTemp("CallEscort", isShown);
        if (isShown)
            _escortNpc = "";
    }

    private void SlideIn()
    {
        _isLeaving = false;
        Slide(Need("BG").Area!.Width, null);
    }

    /// <summary>Slides out and closes the window.</summary>
    internal void SlideOut()
    {
        if (_isLeaving)
            return;
        _isLeaving = true;
        Slide(0, HideSelf);
    }

    /// <summary>The buttons can't be clicked until the end.</summary>
    private void Slide(float x, Action? onEnd)
    {
        var buttons = Need<OpacityGroup>("BG");
        buttons.Touchable = false;
        Tween.Stop(Need("BG").Area!);
        Need("BG").Area!.TweenAnchoredX(x, SlideSeconds).OnEnd(() =>
        {
            buttons.Touchable = true;
            onEnd?.Invoke();
        });
    }
}
