/*
 * Shows one dungeon, either open with its story, star conditions and drops, or closed with the way
 * to unlock it. ShowDungeon fills the window and stores the record; the buttons, bound once in
 * OnInit, read that record when they are clicked. Entering goes straight to SecretScenes, while a
 * sweep is handed to its OnClickSweepBtn together with this window.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Quests.Links;

namespace Orrin.Client.Features.Dungeons;

/// <summary>A dungeon's story and drops, with buttons to enter or sweep it.</summary>
public sealed class SecretCloneEnterPanel : PanelLogic
{
    /// <summary>
    /// The link's number is a scene id, not a dungeon id. The last function gives the reason why
    /// the link can't be followed, or null if there is a record; without a role, the dungeon counts
    /// as closed.
    /// </summary>
    public static readonly LinkTarget Links = new(
        nameof(SecretCloneEnterPanel),
        static link => Scenes?.OpenSecretPanel(link.Number),
        static link => Scenes?.cloneSceneRecordData.QueryCloneSceneDataBySceneID(link.Number) == null
            ? TextManager.GetUIString("SecretCloneEnterPanel_Closed")
            : null);

    private CloneSceneRecordItem? _selectItemData;

    private static SecretScenes? Scenes => ObjectManager.mRole?.Get<SecretScenes>();

    /// <param name="record">Null while it is closed to the player.</param>
    [OpenWith]
    public void ShowDungeon(SecretItemTpl row, CloneSceneRecordItem? record)
    {
        _selectItemData = record;
        BindText("labDesc", TextManager.GetString($"Clone{row.SceneID}"));
        Need("BtnEntry").Active = record != null;
        // A sweep requires a best run with all stars, whereas entering just needs the record.
        Need("BtnSweep").Active = record is { HasAllStars: true };
        BindText("labStoryContent", record == null && Scenes is { } scenes
            ? SecretCloneItem.Condition(row, scenes, "SecretPanel_LevelLimit")
            : TextManager.GetUIString($"SecretStory_{row.SceneID}"));
        Need("labStars").Active = record != null && row.StarTime > 0;
        // StarHp is a fraction and is shown as a whole percentage: 0.5 becomes 50.
        BindTextFormat(Need<Text>("labStars"), "SecretCloneEnterPanel_Stars",
            UtilTools.TimeFormatWithoutHour(row.StarTime), MathF.Round(row.StarHp * 100));
        AwardCells.Show(Need("Items"), record == null ? [] : AwardManager.ConvertToList(row.dropItems, bSort: false));
    }

    protected override void OnInit()
    {
        BindButton("ClosedBtn", HideSelf);
        BindButton("MaskImg", HideSelf);
        BindButton(Need<Button>("BtnEntry"), () =>
        {
            // The pattern fails for a missing record as well as for 0 runs left, so both end in
            // the same message. The count is read on the click, not when the window opens.
            if (_selectItemData is { lastTimes: > 0 } record)
                SecretScenes.OnLogicRequestSecretSceneEnter(record.id);
            else
                ShowFailureText("SecretCloneEnterPanel_NoTimes");
        }, coolTime: 2);
        BindButton("BtnSweep", () =>
        {
            if (_selectItemData is { lastTimes: > 0 } record)
                Scenes?.OnClickSweepBtn(this, record.id);
            else
                ShowFailureText("SecretCloneEnterPanel_NoTimes");
        }, coolTime: 0.5f);
    }

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("Items"));
}
