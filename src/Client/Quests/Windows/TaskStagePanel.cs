using Orrin.Client.Features;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Nations;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Quests;

/// <summary>
/// Comes in from the side with what a quest is about and brings, and lets the player take it or hand it in. It also
/// invites to call an escort cart.
/// </summary>
public sealed class TaskStagePanel : PanelLogic
{
    private const double SlideSeconds = 0.4;

    private string _escortNpc = "";
    private bool _isLeaving;

    /// <param name="stage">Locked to take it, submit to hand it in.</param>
    /// <param name="npcId">With whom the role speaks; they turn to each other.</param>
    public static void Show(int taskId, TaskStages stage, string npcId = "")
    {
        if (TemplateManager.GetTemplateData<TaskData>()?.Find(taskId) is { } quest)
            UIManager.CreatePanel<TaskStagePanel>(window => window.ShowQuest(quest, stage, npcId));
        else
            LogSystem.LogError($"{taskId}Is Error");
    }

    /// <summary>Invites to call an escort cart.</summary>
    public static void ShowEscort(string npcId) => UIManager.CreatePanel<TaskStagePanel>(window => window.InviteToEscort(npcId));

    /// <summary>The talk before it went on with this key, too.</summary>
    private readonly GameKey _onward = GameKey.Named("Leap")!;

    protected override void OnInit()
    {
        BindButton("AMCloseBtn", SlideOut);
        foreach (string button in (string[])["AcceptBtn", "CompleteBtn", "EscortBtn"])
            BindKey(_onward, Need<Button>(button));
    }

    protected override void OnOpen(params object?[] showParams) => SlideIn();

    /// <summary>The next quest may come while the window leaves with the last one.</summary>
    protected override void OnRefresh(params object?[] showParams)
    {
        if (_isLeaving)
            SlideIn();
    }

    protected override void OnClose(bool forceClose)
    {
        AwardCells.TakeBack(Need("Awards"));
        SetEscortButton(true);
    }

    protected override Button? FindEnterButton() =>
        new[] { Need<Button>("AcceptBtn"), Need<Button>("CompleteBtn"), Need<Button>("EscortBtn") }
            .FirstOrDefault(static button => button.Node.Active);

    /// <summary>Whoever presses on through the talk is early for the card, and would open the chat or the settings over it.</summary>
    private bool IsOnItsWay => !Need<OpacityGroup>("BG").Touchable;

    internal override bool TryClickEnter() => base.TryClickEnter() || IsOnItsWay;

    internal override bool TryClickClose() => base.TryClickClose() || IsOnItsWay;

    private static IEnumerable<PackDataViewBaseItem> AwardOf(Task quest)
    {
        if (ObjectManager.mRole is not { } role)
            return [];
        if (quest.Type is TaskType.Type.QUEST_TYPE_ESCORT or TaskType.Type.QUEST_TYPE_KIDNAP)
            return OnlyMoneyGrows(quest.Type == TaskType.Type.QUEST_TYPE_ESCORT
                ? role.Get<Escorts>().GetCurrentEscortAward()
                : role.Get<Hostages>().GetCurrentKidnapAward());
        return role.Get<Officials>().AwardOf(quest);
    }

    /// <summary>What comes in a better time is more money, but not more things.</summary>
    private static List<PackDataViewBaseItem> OnlyMoneyGrows(List<PackDataViewBaseItem> award)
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
            .LastOrDefault(npc => npc.mNpcInfo?.ID == npcId && npc.mFBX != null) is not { mDynamicUnit: { } other } npc)
            return;
        other.LookAt(player.Position);
        role.LookAt(npc.Position);
    }

    private void ShowQuest(Task quest, TaskStages stage, string npcId)
    {
        SetEscortButton(true);
        Describe(TaskManager.GetString(quest.Title),
            stage == TaskStages.TASK_STAGE_SUBMIT ? TaskManager.ThanksFor(quest) : TaskManager.GetString(quest.Desc));
        TurnToEachOther(npcId);
        AwardCells.Show(Need("Awards"), AwardOf(quest));
        Need("Mid").Active = Need("Awards").ChildCount > 0;
        Offer("AcceptBtn", stage == TaskStages.TASK_STAGE_LOCK, () => ObjectManager.mRole?.Get<QuestRoad>().Accept(quest.ID));
        Offer("CompleteBtn", stage == TaskStages.TASK_STAGE_SUBMIT, () => HandIn(quest));
        Offer("EscortBtn", false, static () => { });
    }

    private void InviteToEscort(string npcId)
    {
        _escortNpc = npcId;
        SetEscortButton(false);
        Describe(TextManager.GetString("TaskStagePanel_EscortTitle"), TextManager.GetString("TaskStagePanel_EscortDesc"));
        Need("Mid").Active = false;
        Offer("AcceptBtn", false, static () => { });
        Offer("CompleteBtn", false, static () => { });
        Offer("EscortBtn", true, static () => UIManager.CreatePanel<EscortPanel>());
    }

    private static void HandIn(Task quest)
    {
        // The hostage is gone once the quest is.
        var award = quest.Type == TaskType.Type.QUEST_TYPE_KIDNAP ? ObjectManager.mRole?.Get<Hostages>().GetCurrentKidnapAward() : null;
        QuestLog.OnLogicSubmitTask(quest.ID);
        if (award != null)
            TaskAwardPanel.Show(award, TaskAwardPanel.AwardType.Kidnap);
    }

    private void Describe(string? title, string? text) =>
        (Need<Text>("TaskTitle").Content, Need<Text>("DescText").Content) = (title ?? "", text ?? "");

    private void Offer([NodeName(typeof(Button))] string button, bool isOffered, Action action)
    {
        Need(button).Active = isOffered;
        BindButton(Need<Button>(button), () =>
        {
            if (_isLeaving)
                return;
            action();
            SlideOut();
        });
    }

    /// <summary>The main window's own button for the cart would only repeat the invitation.</summary>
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

    /// <summary>Leaves by the side where it came from.</summary>
    internal void SlideOut()
    {
        if (_isLeaving)
            return;
        _isLeaving = true;
        Slide(0, HideSelf);
    }

    /// <summary>Until it has arrived, nothing can be pressed.</summary>
    private void Slide(float place, Action? then)
    {
        var buttons = Need<OpacityGroup>("BG");
        buttons.Touchable = false;
        Tween.Stop(Need("BG").Area!);
        Need("BG").Area!.TweenAnchoredX(place, SlideSeconds).OnEnd(() =>
        {
            buttons.Touchable = true;
            then?.Invoke();
        });
    }
}
