/*
 * Shows a list of players with a button to befriend each and one to befriend all. Show hands the
 * window to Interruptions, which passes the list to Offer once it opens. Offer resets the state
 * and draws the rows, and a click on a row's button sends the request and redraws just that row.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Social;
using Orrin.Client.Quests;

namespace Orrin.Client.Features.Friends;

/// <summary>Offers players as friends, one by one or all at once.</summary>
public sealed class FastAddFriendPanel : PanelLogic
{
    /// <summary>If the window can't open within this time, the offer is dropped.</summary>
    private const double OfferSeconds = 90;

    /// <summary>
    /// Names asked one by one in the current offer. Rows come from a pool, so this can't be kept in
    /// a row.
    /// </summary>
    private readonly HashSet<string> _asked = [];
    private List<FastAddFriendUnit> _players = [];

    /// <param name="content">The text above the list.</param>
    public static void Show(List<FastAddFriendUnit> list, string content = "")
    {
        // A call at RealTime 100 gives 190. From then on the condition below holds only while the
        // panel exists.
        double until = World.Current.Clock.RealTime + OfferSeconds;
        Interruptions.Open<FastAddFriendPanel>(Speech.Company, window => window.Offer(list, content),
            () => World.Current.Clock.RealTime < until || UIManager.HasPanel<FastAddFriendPanel>());
    }

    /// <summary>
    /// Starts a new offer. The asked names must be cleared before the rows are drawn, since Fill
    /// reads them.
    /// </summary>
    [OpenWith]
    public void Offer(List<FastAddFriendUnit> list, string content)
    {
        _players = list;
        _asked.Clear();
        Need<Text>("Root/BG/Content").Content = content;
        ShowPlayers();
    }

    protected override void OnInit()
    {
        BindButton("Root/CloseBtn", HideSelf);
        BindButton("Root/OneKeyAddBtn", () =>
        {
            // The names are copied into an array during this call, so the window can be hidden
            // right after it.
            Friendships.OnLogicOneKeAdd(_players.Select(static player => player.roleName));
            HideSelf();
        });
        CreateRowPool<PersonRow>(Need("Item"));
    }

    private void ShowPlayers() =>
        ShowRowsFromStart<PersonRow>(Need<RecyclingList>("People"), _players.Count, (row, index) => Fill(row, _players[index]));

    private void Fill(PersonRow row, FastAddFriendUnit player)
    {
        bool isAsked = _asked.Contains(player.roleName);
        row.Show(player.Card, isAsked ? TextManager.GetUIString("FriendPanel_Asked") : player.extraInfo,
            isAsked ? [] : [new(TextManager.GetUIString("FriendPanel_Befriend"), () =>
            {
                ObjectManager.mRole?.Get<Friendships>().AddFriend(player.roleName);
                // Comes before the refill, which then finds the name, shows the asked text and
                // leaves out the button.
                _asked.Add(player.roleName);
                Fill(row, player);
            })]);
        row.SetMenu(player.Card, () =>
        [
            new(TextManager.GetUIString("GuildInfoPanel_MemberSee"), () => ThirdRolePanel.Show(player.roleName)),
            new(TextManager.GetUIString("GuildInfoPanel_MemberChat"), () => ChatModule.OpenChatForPrivate(player.roleName)),
        ]);
    }
}
