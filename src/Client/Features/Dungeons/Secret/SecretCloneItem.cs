/*
 * Draws the cell of one dungeon in an unfolded chapter and reacts to its buttons. Show can run
 * again on the same cell whenever the records change, and it binds the buttons to the row and
 * record it was given. The enter button opens the dungeon's window, or explains through Condition
 * why it is closed. Condition names the unlocking quest if there is one, else the preceding
 * dungeon if the role's level suffices, else the level required.
 */
using Orrin.Client.Resources;

namespace Orrin.Client.Features.Dungeons;

/// <summary>A dungeon in its chapter.</summary>
[Layout("SecretCloneSelectPanel/SecretCloneItem")]
public sealed class SecretCloneItem : SubPanelLogic
{
    /// <summary>Dungeons above this level aren't released yet.</summary>
    private const int MaxReleasedLevel = 1000;

    /// <param name="record">Null while it is closed to the player.</param>
    public void Show(SecretItemTpl row, CloneSceneRecordItem? record, SecretScenes scenes)
    {
        Open();
        string story = GetStoryKey(row);
        BindText("labTitle", TextManager.GetUIString(story + "1"));
        BindText("labDesc", TextManager.GetUIString(story + "2"));
        BindImage(Need<Image>("Image"), $"{ResourceDefine.UITexPath}Secret/{row.Photo}");
        Need("BGLock").Active = record == null;
        BindText("labTimes", record == null ? ""
            : UtilTools.FormatWith(TextManager.GetUIString("SectetCloneSelectPanel_Num"), record.lastTimes, record.maxTimes));
        // A comparison with a missing record is false, so a closed dungeon has three empty stars.
        // With a maxScore of 2, Star1 and Star2 are lit and Star3 is empty.
        for (int star = 1; star <= CloneSceneRecordItem.MaxStars; star++)
            Need<UISprite>($"Star{star}").spriteName = star <= record?.maxScore ? "star" : "star-empty";
        ShowAward(row, record);
        BindButton(Need<Button>("BtnEnter"), () => Enter(row, record, scenes), ButtonAniType.none);
        if (record == null)
            BindText("Limit", Condition(row, scenes, "SecretPanel_LevelLimit"));
    }

    /// <summary>
    /// The suffix 1 gives the title and 2 the description: chapter 2 and scene 205 lead to
    /// SecretStory_2_205_1 for the title.
    /// </summary>
    private static string GetStoryKey(SecretItemTpl row) => $"SecretStory_{row.MixedCloneChapter}_{row.SceneID}_";

    private void ShowAward(SecretItemTpl row, CloneSceneRecordItem? record)
    {
        // The button is there from the time the dungeon opens until the award is taken, so that
        // players can look at the award in advance. The red dot needs all stars as well.
        Need("BtnFirstPassAward").Active = record is { IsFirstPass: false };
        Need("BtnFirstPassAward/RedPoint").Active = record is { HasFirstAward: true };
        // The record can't be null in the click, since the button is active only with a record.
        BindButton(Need<Button>("BtnFirstPassAward"),
            () => UIManager.CreatePanel<SecretCloneFirstAwardPanel>(window => window.ShowAward(row, record!)), ButtonAniType.none);
    }

    private static void Enter(SecretItemTpl row, CloneSceneRecordItem? record, SecretScenes scenes)
    {
        // Checked before the record, so a click on such a dungeon does nothing at all, not even
        // show a tip.
        if (row.MinLevel > MaxReleasedLevel)
            return;
        if (record == null)
            SystemText.ShowMsgTips(Condition(row, scenes, "SecretCloneSelectPanel_ItemIntro"), PromptType.Style.FAILED);
        else
            UIManager.CreatePanel<SecretCloneEnterPanel>(window => window.ShowDungeon(row, record));
    }

    /// <summary>Tells the player how to unlock the dungeon.</summary>
    internal static string Condition(SecretItemTpl row, SecretScenes scenes, string key) =>
        scenes.GetUnlockingQuest(row) is { Length: > 0 } task
        ? UtilTools.FormatWith(TextManager.GetUIString(key), task, row.MinLevel)
        : ObjectManager.mRole?.mLevel >= row.MinLevel
            && TemplateManager.GetTemplateData<SecretItemData>()?.Find(row.NeedScene) is { } previous
        ? UtilTools.FormatWith(TextManager.GetUIString("Secret_OpenAfter"), TextManager.GetUIString(GetStoryKey(previous) + "1"))
        : UtilTools.FormatWith(TextManager.GetUIString("Secret_Open"), row.MinLevel);
}
