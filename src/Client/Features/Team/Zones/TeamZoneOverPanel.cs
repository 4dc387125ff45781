/*
 * Shows how a team zone ended. ShowTeamZoneResult starts the role's animation and a delayed
 * routine, which then opens the win or fail frame; on a win it also reads the fighters and awards
 * from the rest of the message. The awards stay in _award so that Paint can draw them again when a
 * late drop arrives. Closing gives the award cells back, and the quit buttons also leave the zone.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Friends;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team.Zones;

/// <summary>The result of a team zone: each member's share of the damage, and the awards.</summary>
public sealed class TeamZoneOverPanel : PanelLogic
{
    private const int Won = 1;
    private const double BarSeconds = 1.5;

    /// <summary>The role's animation for a victory or defeat comes first.</summary>
    private const double ResultDelaySeconds = 2;

    private List<PackDataViewBaseItem> _award = [];

    /// <param name="args">The server's message, beginning with the sub-message.</param>
    [OpenWith]
    public void ShowTeamZoneResult(ValueList args)
    {
        // Reading starts after the sub-message. The values are taken in sequence: the outcome
        // here, then the fighters and the awards in Show.
        var message = new MessageValues(args, start: 1);
        int outcome = message.Int();
        HangUpManager.CloseHangup();
        PlayerMainPanel.Get<ResultView>()?.SetMainCameraPosition(result: this);
        ObjectManager.mRole?.DoAction(outcome == Won ? ActionName.AC_WIN : ActionName.AC_Defeat, 1);
        // Both frames stay hidden during the delay, which also keeps Paint from drawing awards too
        // early.
        Need("WinFrame").Active = Need("FailFrame").Active = false;
        // Stops a delay that is still running, so that an earlier result can't appear over this
        // one.
        StopRoutines();
        StartRoutine(ShowAfterDelay(outcome, message));
    }

    protected override void OnInit()
    {
        BindButton("BtnQuitWin", Leave);
        BindButton("BtnQuitFail", Leave);
        Need("Growth").GetOrAddComponent<GrowthWays>().BindButtons(Leave);
    }

    public override void Paint()
    {
        if (Need("WinFrame").Active)
            VictoryAward.Show(Need("Great"), Need("itemContainer"), _award);
    }

    /// <summary>The last drops can arrive after the window has opened.</summary>
    protected override void OnRole(CRoleObject role) => role.Get<Gains>().DropAdded.Add(this, Repaint);

    protected override void OnClose(bool forceClose) => VictoryAward.Recycle(Need("Great"), Need("itemContainer"));

    /// <summary>
    /// The frame that is visible decides which quit button the key presses. Before either is shown,
    /// it is the fail button.
    /// </summary>
    protected override Button? FindEnterButton() => Need<Button>(Need("WinFrame").Active ? "BtnQuitWin" : "BtnQuitFail");

    protected override Button? FindEscapeButton() => FindEnterButton();

    private IEnumerator<Wait?> ShowAfterDelay(int outcome, MessageValues message)
    {
        yield return Wait.Seconds(ResultDelaySeconds);
        Show(outcome, message);
    }

    private void Show(int outcome, MessageValues message)
    {
        Need("WinFrame").Active = outcome != 0;
        Need("FailFrame").Active = outcome == 0;
        // A defeat shows no fighters or awards, so the rest of the message is left unread.
        if (outcome == 0)
            return;
        // The fighters must be read before the awards, because both advance the same message.
        ShowFighters(message.List(() => (message.WideText(), message.Long())));
        _award = Teams.ReadAwards(message);
        Paint();
    }

    private void Leave()
    {
        TeamZones.Leave();
        HideSelf();
    }

    private void ShowFighters(List<(string Name, long Damage)> fighters)
    {
        Node list = Need("TeamMemberContainer");
        foreach (Node old in list.Children)
            old.Destroy();
        // Negative damage counts as 0, and the minimum of 1 prevents a division by zero when
        // nobody did damage. Damages of 300, 100 and -50 give a total of 400 and shares of 0.75,
        // 0.25 and, after clamping, 0.
        long totalDamage = Math.Max(1, fighters.Sum(static fighter => Math.Max(0, fighter.Damage)));
        // With equal damage the first in the message wins, because the sort is stable. An empty
        // list gives a null name, but then no row is added either.
        string bestName = fighters.OrderByDescending(static fighter => fighter.Damage).FirstOrDefault().Name;
        foreach (var (name, damage) in fighters)
            AddFighter(list, name, Math.Clamp((float)damage / totalDamage, 0, 1), isBest: name == bestName);
    }

    private void AddFighter(Node list, string name, float share, bool isBest)
    {
        Node row = Need("TeamMemberInfo").Copy(list);
        row.Active = true;
        bool isSelf = name == ObjectManager.mRole?.Name;
        // The player's own row uses the live role instead of this record. Someone who isn't in the
        // record is shown with level 0 and the picture for job 0 and sex 0.
        TeamMemeberRecordItem? member = ObjectManager.mRole?.Get<Teams>().teamMemberRecordData.QueryMemByName(name);
        (int career, int sex, int level) = isSelf
            ? (ObjectManager.mRole!.job, ObjectManager.mRole.sex, ObjectManager.mRole.mLevel)
            : (member?.job ?? 0, member?.sex ?? 0, member?.level ?? 0);
        row.FindBelow("playerIcon")!.GetComponent<UISprite>()!.spriteName = UtilTools.GetSpriteName(career, sex);
        row.FindBelow("playerName")!.GetComponent<Text>()!.Content = Text.Escape(name);
        row.FindBelow("Level")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(TextManager.GetUIString("TeamPanel_Level"), level);
        row.FindBelow("MemberDPS")!.GetComponent<Text>()!.Content = $"{share * 100:0}%";
        row.FindBelow("TeamZoneBest")!.Active = isBest;
        BindSliderAni(row.FindBelow("Slider")!.GetComponent<Slider>(), share, (float)BarSeconds);
        Friendships? friends = ObjectManager.mRole?.Get<Friendships>();
        // Comparing with false hides the button when the friend list is unavailable, not only when
        // the name is already in it.
        row.FindBelow("AddFriendBtn")!.Active = !isSelf && friends?.IsInFriendList(name) == false;
        BindButton(row.FindBelow("AddFriendBtn")!.GetComponent<Button>(), () => friends?.AddFriend(name), coolTime: 10);
    }
}
