/*
 * Joins a folding index on the left to the pages in the middle. An entry's id is the page's
 * number, a FriendPanelTab value, so a click can open the page directly and an opened page can
 * mark its entry. The index is built when the role arrives, because the role decides which pages
 * are available, and its dots are refreshed on each frame.
 */
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using static Orrin.Client.Features.Friends.FriendPanel.FriendPanelTab;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Friends;

/// <summary>The lists of players and the other pages about friends. The left column is their index.</summary>
[Page(typeof(FriendPanel), FriendPanel.SocialTab.Friend, "FriendPanel_People", TabName = "FriendModuleTab", NodePath = "FriendModule",
    RedDot = Kind.FriendRedPointTipper)]
public sealed class FriendModule : Page
{
    /// <summary>
    /// Pages listed under the friends heading. Other available pages get an entry of their own
    /// beside it.
    /// </summary>
    private static readonly int[] s_friendGroup = [(int)friend, (int)friendApply, (int)friendRecommond, (int)ancounter];

    /// <summary>
    /// These dots share the friend entry. The one for requests is left out because it has its own
    /// entry.
    /// </summary>
    private static readonly Kind[] s_friendDots =
        [Kind.FriendGiftRedPointTipper, Kind.FriendIntimacyRedPointTipper, Kind.FriendBlessRedPointTipper];

    private FoldingList<int> _entries = null!;

    protected internal override bool IsAvailable(CRoleObject role) => role.Get<Functions>().CheckFuncActivity(FuncType.Friends, false);

    protected override void OnInit()
    {
        Pages = new(this, Need("Middle"));
        _entries = new(this, Need<ScrollView>("Left"), Choose);
        // Marks the entry when a page is opened by other means, such as a link. It's done silently
        // because Choose would open the page again.
        Pages.Opened.Add(entry => _entries.ChooseSilently(entry));
    }

    protected override void OnFrame()
    {
        _entries.SetDot((int)friend, s_friendDots.Any(IsDotShown));
        _entries.SetDot((int)friendApply, IsDotShown(Kind.FriendRequestPointTipper));
        _entries.SetDot((int)apprentice, IsDotShown(Kind.MATestingRedPointTipper));
    }

    /// <summary>A click on the open list of nearby or recommended players reloads it.</summary>
    private void Choose(int entry)
    {
        // With nearby (2) open, a click on 2 requests the players again, while a click on enemy
        // (1) just opens that page.
        if (Pages!.Get<PeoplePage>() is { IsOpened: true } shown && shown.Number == entry)
            shown.RequestPlayers();
        Pages.Open(entry);
    }

    /// <summary>
    /// A dot that isn't found counts as not shown.
    /// </summary>
    private static bool IsDotShown(Kind dot) => RedPointTiperManager.GetRedPointTipper(dot)?.ShowRed == true;

    protected override void OnRole(CRoleObject role)
    {
        FoldingEntry<int>[] entries =
            [.. Pages!.AvailablePages.Select(static page => new FoldingEntry<int>(page.Number, TextManager.GetUIString(page.Title) ?? ""))];
        // The heading's id is -1, which no page number uses.
        _entries.Show([
            new(-1, TextManager.GetUIString("FriendPanel_Friend") ?? "",
                [.. entries.Where(static entry => s_friendGroup.Contains(entry.Id))]),
            .. entries.Where(static entry => !s_friendGroup.Contains(entry.Id)),
        ]);
    }
}
