using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Social;
using Orrin.Client.Quests;

namespace Orrin.Client.Features.Friends;

/// <summary>Offers players as friends, one by one or all at once.</summary>
public sealed class FastAddFriendPanel : PanelLogic
{
    /// <summary>For so many seconds everybody knows who was meant.</summary>
    private const double Fresh = 90;

    private readonly HashSet<string> _asked = [];
    private List<FastAddFriendUnit> _people = [];

    /// <param name="content">Stands above the list.</param>
    public static void Show(List<FastAddFriendUnit> list, string content = "")
    {
        double until = World.Current.Clock.RealTime + Fresh;
        Interruptions.Open<FastAddFriendPanel>(Speech.Company, window => window.Offer(list, content),
            () => World.Current.Clock.RealTime < until || UIManager.HasPanel<FastAddFriendPanel>());
    }

    [OpenWith]
    public void Offer(List<FastAddFriendUnit> list, string content)
    {
        _people = list;
        _asked.Clear();
        Need<Text>("Root/BG/Content").Content = content;
        ShowPeople();
    }

    protected override void OnInit()
    {
        BindButton("Root/CloseBtn", HideSelf);
        BindButton("Root/OneKeyAddBtn", () =>
        {
            Friendships.OnLogicOneKeAdd(_people.Select(static one => one.roleName));
            HideSelf();
        });
        PoolRows<PersonRow>(Need("Item"));
    }

    private void ShowPeople() =>
        StartRows<PersonRow>(Need<RecyclingList>("People"), _people.Count, (row, index) => Fill(row, _people[index]));

    private void Fill(PersonRow row, FastAddFriendUnit one)
    {
        bool isAsked = _asked.Contains(one.roleName);
        row.Show(one.Card, isAsked ? TextManager.GetUIString("FriendPanel_Asked") : one.extraInfo,
            isAsked ? [] : [new(TextManager.GetUIString("FriendPanel_Befriend"), () =>
            {
                ObjectManager.mRole?.Get<Friendships>().AddFriend(one.roleName);
                _asked.Add(one.roleName);
                Fill(row, one);
            })]);
        row.SetMenu(one.Card, () =>
        [
            new(TextManager.GetUIString("GuildInfoPanel_MemberSee"), () => ThirdRolePanel.Show(one.roleName)),
            new(TextManager.GetUIString("GuildInfoPanel_MemberChat"), () => ChatModule.OpenChatForPrivate(one.roleName)),
        ]);
    }
}
