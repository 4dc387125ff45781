/*
 * Shows the awards of an escort with a title for its outcome and the number of escorts left. Show
 * stores the type and items, because the confirm button and OnClose need them later. Confirm
 * displays the items as picked up and then hides the window, whereas cancel only hides it. The
 * follow-up sits in OnClose, so it does not depend on which button was used.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using static Orrin.Client.Quests.TaskAwardPanel.AwardType;

namespace Orrin.Client.Features;

/// <summary>The awards of an escort. After a success, the window may offer the next one.</summary>
public sealed class EscortAwardPanel : PanelLogic
{
    private static readonly Dictionary<TaskAwardPanel.AwardType, string> s_titles = new()
    {
        [escortSuccess] = "AwardPanel_EscortSuccess",
        [escortOverTime] = "AwardPanel_EscortOverTime",
        [escortBeDestory] = "AwardPanel_EscortBeDestory",
        [escortRub] = "AwardPanel_EscortRub",
        [escortFree] = "AwardPanel_EscortFree",
        [ZhuZhenSuccess] = "EscortAwardPanel_Success",
    };

    private List<PackDataViewBaseItem> _awardItems = [];
    private TaskAwardPanel.AwardType _awardType;

    /// <param name="left">The escorts left today; for a helper, those that still bring the full award.</param>
    public void Show(TaskAwardPanel.AwardType type, List<PackDataViewBaseItem> items, int left)
    {
        (_awardType, _awardItems) = (type, items);
        // A type without an entry leaves the title as it is.
        if (s_titles.TryGetValue(type, out string? title))
            BindText(Need<Text>("Title"), TextManager.GetString(title), translate: false);
        BindText(Need<Text>("LeftChance"),
            UtilTools.FormatWith(TextManager.GetString(type == ZhuZhenSuccess ? "EscortAwardPanel_Left2" : "EscortAwardPanel_Left1"), left),
            translate: false);
        AwardCells.Show(Need("Awards"), items);
    }

    protected override void OnInit()
    {
        BindButton("CancelBtn", HideSelf);
        BindButton("ConfirmBtn", () =>
        {
            // Currency is left out of the display of items picked up, though it does appear among
            // the awards.
            Gains.ShowPickedUp(_awardItems.Where(static item => item.itemInfo?.itemType != (int)ItemInfoType.Capital));
            HideSelf();
        });
    }

    protected override void OnOpen(params object?[] showParams) => PlayerMainPanel.Get<SkillBar>()?.SetPressState(false);

    protected override void OnClose(bool forceClose)
    {
        // Comes before the role check, so that the cells are given back even when there is no
        // role.
        AwardCells.Recycle(Need("Awards"));
        if (ObjectManager.mRole is not { } role)
            return;
        Escorts.RequestChoice();
        int left = role.Get<Escorts>().leftEscortChance;
        // Uses the count the role holds now, not the one passed to Show. After a success with 2
        // left the player is asked whether to go on; with 0 left, or after any other outcome, the
        // window just closes.
        if (_awardType == escortSuccess && left > 0)
            SystemPrompt.ShowMsgBox("", UtilTools.FormatWith(TextManager.GetString("EscortSuccess_Goon"), left), PromptType.Style.CANCEL_OK,
                static _ =>
                    ObjectManager.mRole?.Get<DailyActivities>().OnActivityPathFinding(TaskType.SubType.CRITERIA_TYPE_ESCORT,
                        ObjectManager.mRole.Nation, static () => UIManager.CreatePanel<EscortPanel>()));
    }

    protected override Button FindEnterButton() => Need<Button>("ConfirmBtn");
}
