/*
 * Follows letters from the server to the client's list and the friend window: reading, taking
 * attachments, deleting, and the dots for requests. Actions on the client only send a message, so
 * the tests wait until the answer has changed the letter or the list before they check anything.
 * The newest letter comes first in mMailsData.
 */
using System.Linq;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Social;
using Orrin.Client.Messages;
using Orrin.Client.Reddot;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Features.Shared;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;
using MailMsg = Orrin.Data.Protocol.MessageDefine.MailMsg;
using Post = Orrin.LocalServer.Features.Social.Letters;

namespace Orrin.Client.Tests.Social;

public sealed class LetterTests : RoleFixture
{
    private static Mails Letters => Role.Get<Mails>();

    [Fact]
    public void AttachmentsAreTakenOnceAndTheOpenLetterKeepsItsText()
    {
        MakeRoleReady();
        ChangePlayer(static player => Post.Send(player, "letter_name", $"letter_name_text,{player.Name}",
            "Item1010003:2,CapitalCopper:70", "Quill"));
        WaitUntil(static () => Letters.mMailsData.Count == 1);
        MailData letter = Letters.mMailsData[0];
        Assert.True(letter is { IsUnread: true, HasItemsLeft: true, sender: "Quill" });

        // The list arrives without the text, which is only filled in after the letter has been
        // read.
        Mails.Read(letter);
        WaitUntil(() => letter.text.Length > 0);
        // Sorted from high to low, so the order of the attachments in the letter doesn't matter.
        Assert.Equal([70, 2], letter.GetAttachments().Select(static item => item.stackNumber).Order().Reverse());
        long copper = ReadPlayer(static player => Purse.BalanceOf(player, Currency.Copper));
        Mails.Take(letter);
        // The second request leaves before the first is answered, and the balance must still grow
        // by 70 only once.
        Mails.Take(letter);
        WaitUntil(() => !letter.HasItemsLeft);
        Assert.Equal(copper + 70, ReadPlayer(static player => Purse.BalanceOf(player, Currency.Copper)));

        // The open letter keeps its text when another one arrives.
        ChangePlayer(static player => Post.Send(player, "letter_gossip"));
        WaitUntil(static () => Letters.mMailsData.Count == 2);
        // The new letter takes index 0 and moves this one to 1. It has to be the same object,
        // because a replacement would have lost the loaded text.
        Assert.Same(letter, Letters.mMailsData[1]);
        Assert.NotEqual("", letter.text);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, MailMsg.MAIL_SUB_MSG_DELETE_ALL);
        // Deleting all removes the letter that was read and emptied, and spares the unread one.
        WaitUntil(static () => Letters.mMailsData is [{ IsUnread: true }]);
    }

    [Fact]
    public void DeletingALetterSelectsTheNextOne()
    {
        ChangePlayer(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 12);
            Post.Send(player, "letter_name", "letter_name_text,Wei");
            Post.Send(player, "letter_gossip");
        });
        MakeRoleReady();
        WaitUntil(static () => Letters.mMailsData.Count > 1);
        // Counted here instead of assuming two, so that other letters which the player may have
        // received do no harm.
        int count = Letters.mMailsData.Count;
        FriendPanel.ShowMail();
        FinishLoading();
        RecyclingList list = UIManager.GetPanelScript<FriendPanel>()!.Pages!.Get<LettersPage>()!.Node
            .FindBelow("ScrollView")!.GetComponent<RecyclingList>()!;
        Assert.Equal(count, list.Cells.Count);
        Mails.Delete(Letters.mMailsData[0]);
        WaitUntil(() => Letters.mMailsData.Count == count - 1);
        // The list on the page is rebuilt after the data changes, so its cells are counted only
        // once loading has finished.
        FinishLoading();
        Assert.Equal(count - 1, list.Cells.Count);
        // The deleted letter was the first, so the one that moves up into cell 0 has to become the
        // chosen one.
        Assert.True(list.Cells[0].GetComponent<Button>()!.IsChosen);
    }

    [Fact]
    public void FriendRequestsHaveADotUntilAnswered()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 12));
        MakeRoleReady();
        Execute("ask Quill befriend");
        WaitUntil(static () => Role.Get<Friendships>().applyRecord.GetAllData().Count == 1);
        UpdateRedDots();
        // The request also lights the dot of the mail kind, which stands above it.
        Assert.True(HasDot(Kind.FriendRequestPointTipper) && HasDot(Kind.MailRedPointTipper));
        Friendships.Answer(Role.Get<Friendships>().applyRecord.GetAllData().Values.First(), isAccepted: true);
        WaitUntil(static () => Role.Get<Friendships>().IsInFriendList("Quill"));
        UpdateRedDots();
        // Accepting clears the request's dot, and the new friendship lights the one for intimacy.
        Assert.Equal((false, true), (HasDot(Kind.FriendRequestPointTipper), HasDot(Kind.FriendIntimacyRedPointTipper)));
    }

    /// <summary>
    /// Only reads the last result, so UpdateRedDots has to run before it.
    /// </summary>
    private static bool HasDot(Kind dot) => RedPointTiperManager.GetRedPointTipper(dot)!.ShowRed;
}
