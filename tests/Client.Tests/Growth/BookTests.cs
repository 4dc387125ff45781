/*
 * Tests the window in which the pages of a book are unlocked and their attributes are exchanged. A
 * book's level is the number of its unlocked pages, and each unlocked page has one attribute. The
 * client keeps two records: the attributes in effect, read by Attributes, and new ones that the
 * player hasn't saved yet, read by NewAttributes. The tests prepare the server's player, click in
 * the window and wait for these records. Texts are loaded first, as the tests compare what the
 * window displays.
 */
using System.Linq;
using Orrin.Client.Features.Books;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Engine;
using Orrin.Engine.Drawing.Effects;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Features.Shared;

namespace Orrin.Client.Tests.Growth;

/// <summary>The mystical books, with a role of the local server.</summary>
public sealed class BookTests : RoleFixture
{
    private const int StillWaterBook = 2;
    private const string Window = nameof(MysticalBookPanel);

    private static MysticalBooks Books => Role.Get<MysticalBooks>();

    private static int Level => Books.mysticalBookRecordData.GetMysticalBookLevel(StillWaterBook);

    /// <summary>
    /// Searches by name below the window's root, so the window must be open.
    /// </summary>
    private static Node Find(string name) => NodeOf(Window)!.FindBelow(name)!;

    private static string TextOf(string name) => Find(name).GetComponent<Text>()!.Content;

    [Fact]
    public void AllPagesOfABookAreUnlocked()
    {
        LoadTexts();
        Assert.Equal(0, Level);
        ChangePlayer(player =>
        {
            player.Set("Level", 8);
            Bag.Add(player, "Item8070001", 50);
        });
        // The first page needs no click: it is unlocked when the role reaches level 8.
        // ChangePlayer returns after the client has received the change, so there is no wait.
        Assert.Equal(1, Level);
        // Measured with the first page already unlocked, so the 850 checked at the end must come
        // from what follows.
        long health = ReadPlayer(static player => player.MaxHP);
        UIManager.CreatePanel<MysticalBookPanel>(static window => window.Show(StillWaterBook));
        FinishLoading();
        WaitUntil(() => Books.mysticalBookRecordData.IsLook(StillWaterBook));
        Assert.Contains("bucket", TextOf("bookDes"), StringComparison.Ordinal);

        // The second page needs level 9.
        Click(Window, "bookIcon02");
        // A refusal changes nothing on the client, so the test waits for the server before it
        // checks that the level has stayed at 1.
        WaitForServer();
        Assert.Equal(1, Level);
        ChangePlayer(static player => player.Set("Level", 16));
        // Page 3 is left out: a click on page 4 raises the level from 2 to 4 and brings two
        // attributes, so the page between is unlocked with it.
        foreach (int page in (int[])[2, 4, 5])
        {
            FinishLoading();
            Assert.True(Find($"bookIcon0{page}").GetComponentBelow<ParticleSystem>()!.Order > 0, "a glow in front of the window");
            Click(Window, $"bookIcon0{page}");
            // The level and the attributes are separate records, so the wait covers both.
            WaitUntil(() => Level == page && Attributes().Length == page);
        }
        FinishLoading();
        Assert.Contains("this page empty", TextOf("bookDes"), StringComparison.Ordinal);
        Assert.False(Find("unLockCondition").Active);
        Click(Window, "bookIcon01");
        Assert.Contains("bucket", TextOf("bookDes"), StringComparison.Ordinal);
        // Going back to the first page only changes what is displayed. All five attributes stay in
        // effect.
        Assert.Equal(5, Attributes().Length);
        Assert.InRange(ReadPlayer(static player => player.MaxHP), health + 850, long.MaxValue);
    }

    [Fact]
    public void NewAttributesMustBeSaved()
    {
        LoadTexts();
        ChangePlayer(player =>
        {
            player.Set("Level", 12);
            Bag.Add(player, "Item8070001", 3);
        });
        UIManager.CreatePanel<MysticalBookPanel>(static window => window.Show(StillWaterBook));
        FinishLoading();
        int[] oldAttributes = Attributes();

        Click(Window, "baptiseBtn");
        // Only the first page is unlocked, so there is one new attribute.
        WaitUntil(() => NewAttributes().Length == 1);
        FinishLoading();
        Assert.True(Find("saveBtn").Active);
        // The new attribute waits in its own record. Until it is saved, the old one stays in
        // effect.
        Assert.Equal(oldAttributes, Attributes());

        // The next page would discard the new attributes, so the window asks first.
        Click(Window, "bookIcon02");
        FinishLoading();
        Assert.True(UIManager.HasPanel(nameof(SystemPrompt)));
        UIManager.HidePanel<SystemPrompt>();
        // Read before saving, which empties this record. Hiding the question without an answer
        // hasn't discarded the attributes.
        int[] newAttributes = NewAttributes();
        Click(Window, "saveBtn");
        WaitUntil(() => NewAttributes().Length == 0 && Attributes().SequenceEqual(newAttributes));
        FinishLoading();
        Assert.False(Find("saveBtn").Active);

        // The change of scene closes the window. It opens again with a new role.
        ChangePlayer(static player => player.GoTo(player.Scene!));
        UIManager.CreatePanel<MysticalBookPanel>(static window => window.Show(StillWaterBook));
        FinishLoading();
        Click(Window, "bookIcon02");
        // Nothing is waiting to be saved any more, so this time the click unlocks the page without
        // a question.
        WaitUntil(() => Level == 2 && Attributes().Length == 2);
    }

    [Fact]
    public void AnAnswerForAnotherBookDoesNotChangeTheWindow()
    {
        const int fallingLeavesBook = 1;
        LoadTexts();
        ChangePlayer(static player =>
        {
            player.Set("Level", 8);
            player.Set("BattleAbility", 2000);
            Bag.Add(player, "Item8070001", 3);
        });
        UIManager.CreatePanel<MysticalBookPanel>(static window => window.Show(StillWaterBook));
        FinishLoading();
        Click(Window, "baptiseBtn");
        // The window changes to the other book before the answer to the click is awaited.
        // NewAttributes still reads the first book's record, so the wait below notices the answer
        // although the window shows another book.
        UIManager.CreatePanel<MysticalBookPanel>(static window => window.Show(fallingLeavesBook));
        WaitUntil(() => NewAttributes().Length == 1);
        FinishLoading();
        Assert.False(Find("saveBtn").Active);
        Assert.Contains("maple", TextOf("bookDes"), StringComparison.Ordinal);

        UIManager.CreatePanel<MysticalBookPanel>(static window => window.Show(StillWaterBook));
        FinishLoading();
        // The answer was kept in the record, so the window offers to save it once its book is
        // shown again.
        Assert.True(Find("saveBtn").Active);
    }

    private static int[] Attributes() =>
        [.. Books.mysticalBookBaptiseData.GetMysticalBookBaptiseData(StillWaterBook).Select(static attribute => attribute.packageID)];

    private static int[] NewAttributes() =>
        [.. Books.mysticalBookResultBaptiseData.GetMysticalBookBaptiseData(StillWaterBook).Select(static attribute => attribute.packageID)];
}
