/*
 * Draws a point for each chapter and leads to IntimacyOfferLevelPanel. ShowMapInfo works out the
 * current chapter from the role's level and rebuilds the map, at the start and whenever the level
 * property changes; AddChapter then marks each point relative to that chapter. The toggle for
 * continuing is filled in from the role's property and afterwards sends the player's changes.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Team.Offers;

/// <summary>The chapters of the friendship quests, and how far the player has come.</summary>
public sealed class IntimacyOfferPanel : PanelLogic
{
    protected override void OnInit()
    {
        BindButton("ClosedBtn", HideSelf);
        BindButton("HelpBtn",
            static () => UIManager.CreatePanel<HelpPromotePanel>(static help => help.ShowHelp("IntimacyOfferLevelPanel_Help")));
        BindButton("OffLineBtn", static () => UIManager.CreatePanel<IntimacyOfferOffLinePanel>());
    }

    protected override void OnRole(CRoleObject role)
    {
        Toggle continues = Need<Toggle>("Continue");
        // Set before the handler is bound, so that filling in the value isn't sent as a choice.
        continues.IsOn = role.IntOf(ObjPropDefine.IntimacyOfferContinue, 0) == 1;
        BindToggle(continues, IntimacyOffers.OnLogicIntimacyOfferContinue);
        role.Changes(ObjPropDefine.IntimacyOfferLevel).Add(this, _ => ShowMapInfo(role));
        ShowMapInfo(role);
    }

    private void ShowMapInfo(CRoleObject role)
    {
        if (TemplateManager.GetTemplateData<IntimacyOfferData>() is not { } table)
            return;
        IntimacyOffers offers = role.Get<IntimacyOffers>();
        int chapters = table.GetTotalChapters();
        // One past the last chapter makes all of them count as finished. With 5 chapters, current
        // is then 6 and GoBtn disappears.
        int current = offers.IsMaxIntimacyOfferLevel ? chapters + 1 : table.GetChapterByLevel(offers.IntimacyOfferLevel + 1);
        Node map = Need("Map01");
        foreach (Node old in map.Children)
            old.Destroy();
        Need("GoBtn").Active = current <= chapters;
        // ShowMapInfo runs repeatedly, and isClear keeps handlers for earlier chapters from piling
        // up.
        BindButton("GoBtn", () => OpenChapter(current), isClear: true);
        // The CurHangup mark needs an OffLineLevel above 0 and goes to the chapter that holds this
        // level.
        for (int chapter = 1; chapter <= chapters; chapter++)
            AddChapter(map, chapter, current, isHangup: offers.OffLineLevel > 0 && chapter == table.GetChapterByLevel(offers.OffLineLevel));
    }

    /// <summary>The number, enemies and recommended power of the next quest.</summary>
    private static string DescribeNext()
    {
        int level = (ObjectManager.mRole?.Get<IntimacyOffers>().IntimacyOfferLevel ?? 0) + 1;
        return TemplateManager.GetTemplateData<IntimacyOfferData>()?.Find(level) is { } next
            ? $"{UtilTools.FormatWith(TextManager.GetUIString("IntimacyOfferLevelPanel_LevelId"), next.Level)}\n"
                + UtilTools.FormatWith(TextManager.GetUIString("IntimacyOfferLevelPanel_MonsterDetail"),
                    next.MonsterLevel, next.RecommendPower)
            : "";
    }

    private void AddChapter(Node map, int chapter, int current, bool isHangup)
    {
        Node point = Need("PointItem").Copy(map);
        point.Active = true;
        // Exactly one of these three marks is on. With current 3, chapter 2 is finished, 3 is
        // unlocked and 4 is locked.
        point.FindBelow("Finished")!.Active = chapter < current;
        point.FindBelow("Unlock")!.Active = chapter == current;
        point.FindBelow("Lock")!.Active = chapter > current;
        point.FindBelow("CurHangup")!.Active = isHangup;
        // The table can't be missing here, because ShowMapInfo returns early without it.
        point.FindBelow("Desc")!.GetComponent<Text>()!.Content =
            TextManager.GetUIString(
                Array.Find(TemplateManager.GetTemplateData<IntimacyOfferData>()!.data, row => row.Chapter == chapter)?.Title ?? "");
        point.FindBelow("Next")!.GetComponent<Text>()!.Content = chapter == current ? DescribeNext() : "";
        BindButton(point.GetComponent<Button>(), () =>
        {
            // Finished chapters can be opened again; only later ones give a notice instead.
            if (chapter > current)
                SystemText.ShowNoneSystemText(TextManager.GetUIString("IntimacyOfferPanel_ChapterUnlock_Tips"));
            else
                OpenChapter(chapter);
        });
    }

    private static void OpenChapter(int chapter) => UIManager.CreatePanel<IntimacyOfferLevelPanel>(window => window.ShowLevelInfo(chapter));
}
