/*
 * Shows how a run has ended: victory or defeat, stars, awards, and money and experience that count
 * up. ShowResult decodes the server's message with Read, whose layout depends on the current scene
 * mode, and stores the amounts and the opening time. OnFrame derives the rising numbers from
 * these, and Paint draws the stored awards. IsVictory decodes the same message for callers that
 * need the outcome before the window opens. In daily dungeons, FindNextRun decides whether another
 * run is offered.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The result of a dungeon. After a defeat, it has buttons to windows in which the role gets stronger.</summary>
public sealed class SecretCloneOverPanel : PanelLogic
{
    /// <summary>
    /// The stars start at 1.2, 1.5 and 1.8 seconds and are done at 2.1, before the numbers begin to
    /// count at 2.5.
    /// </summary>
    private const double StarDelaySeconds = 1.2;
    private const double StarSeconds = 0.3;
    private const double NumberDelaySeconds = 2.5;

    private double _openTime;
    private long _money;
    private long _exp;
    /// <summary>
    /// Empty until ShowResult fills it, so Paint can run earlier and then has no awards to show.
    /// </summary>
    private List<PackDataViewBaseItem> _award = [];

    /// <param name="args">The server's message, starting with the sub-message.</param>
    [OpenWith]
    public void ShowResult(ValueList args)
    {
        var (isWon, stars, money, exp, awards) = Read(new MessageValues(args, start: 1));
        bool isDaily = GameSceneManager.bInDailyZone();
        (_openTime, _money, _exp) = (World.Clock.RealTime, money, exp);
        Need("WinFrame").Active = isWon;
        Need("FailFrame").Active = !isWon;
        Need("Stars").Active = !isDaily;
        // Restart looks for the run again on the click, as the records can change while the window
        // is open.
        Need("AgainBtn").Active = FindNextRun() != null;
        Need("Coin").Active = Need("LabMoney").Active = money > 0;
        Need("Learnt").Active = Need("LabExp").Active = exp > 0;
        _award = AwardManager.GetPackList(awards, haveCapital: false, containCapital: false, containItem: true);
        Paint();
        for (int star = 0; star < CloneSceneRecordItem.MaxStars; star++)
            ShowStar(Need($"Star{star}"), star, star < stars);
        if (isDaily)
            UIManager.ResetSnapShotPanel(nameof(DailyZonePanel), [], force: true);
    }

    /// <param name="args">The message that <see cref="ShowResult"/> gets.</param>
    public static bool IsVictory(ValueList args) => Read(new MessageValues(args, start: 1)).IsWon;

    protected override void OnInit()
    {
        BindButton(Need<Button>("BtnQuitWin"), SecretScenes.OnLogicRequestSecretQuit, ButtonAniType.none, coolTime: 10);
        BindButton(Need<Button>("BtnQuitFail"), SecretScenes.OnLogicRequestSecretQuit, ButtonAniType.none, coolTime: 10);
        BindButton("AgainBtn", Restart);
        Need("Grid").GetOrAddComponent<GrowthWays>().BindButtons(SecretScenes.OnLogicRequestSecretQuit);
    }

    public override void Paint() => VictoryAward.Show(Need("Great"), Need("Items"), _award);

    /// <summary>The last drops may arrive after the window has opened.</summary>
    protected override void OnRole(CRoleObject role) => role.Get<Gains>().DropAdded.Add(this, Repaint);

    protected override void OnClose(bool forceClose) => VictoryAward.Recycle(Need("Great"), Need("Items"));

    /// <summary>
    /// Picks the button of the visible frame, so the key works after a victory and after a defeat.
    /// </summary>
    protected override Button? FindEnterButton() => Need<Button>(Need("WinFrame").Active ? "BtnQuitWin" : "BtnQuitFail");

    /// <summary>
    /// Escape leaves the dungeon too, instead of merely closing the window.
    /// </summary>
    protected override Button? FindEscapeButton() => FindEnterButton();

    /// <summary>Money and experience count up.</summary>
    protected override void OnFrame()
    {
        // The numbers stay at 0 for 2.5 seconds, then rise for one second along a cubic curve.
        // Halfway, at 3.0 seconds, progress is 0.5 cubed or 0.125, so 1000 coins show as 125. The
        // clamp holds them at the full amount afterwards.
        double progress = Math.Pow(Math.Clamp(World.Clock.RealTime - _openTime - NumberDelaySeconds, 0, 1), 3);
        BindTextFormat(Need<Text>("LabMoney"), "SecretOverPanel_Value", $"{(long)(_money * progress):N0}");
        BindTextFormat(Need<Text>("LabExp"), "SecretOverPanel_Value", $"{(long)(_exp * progress):N0}");
    }

    /// <summary>
    /// Each read moves on in the message, so the order of the calls is the layout of the message.
    /// Both callers start with a fresh reader after the sub-message, which lets the same list be
    /// decoded twice.
    /// </summary>
    private static (bool IsWon, int Stars, long Money, long Exp, string Awards) Read(MessageValues message)
    {
        switch (GameSceneManager.GetSceneMode())
        {
            // A daily dungeon counts as won if there are awards.
            case SceneMode.MoneySecret:
                // One value is skipped, then come the coins and the items; the tuple is evaluated
                // from left to right. Either of the two is enough for a victory.
                var (coins, items) = (message.Skip().Long(), message.Text());
                return (coins > 0 || items.Length > 0, CloneSceneRecordItem.MaxStars, coins, 0, items);
            case SceneMode.AwardSecret or SceneMode.ItemSecret or SceneMode.Swordsman or SceneMode.Meridian:
                string awards = message.Skip().Skip().Text();
                return (awards.Length > 0, CloneSceneRecordItem.MaxStars, 0, 0, awards);
            case SceneMode.ScreenSecret or SceneMode.GuardSecret or SceneMode.SneakOnSecretScene:
                // After a defeat, the message may end here.
                if (message.Int() == 0)
                    return (false, 0, 0, 0, "");
                int stars = message.Int();
                // Six values between the stars and the money aren't used here, but must be passed
                // over to reach the money.
                for (int unused = 0; unused < 6; unused++)
                    message.Skip();
                // The arguments are read in this order: money, experience, one skipped value,
                // awards. Swapping them would assign the wrong values.
                return (true, stars, message.Long(), message.Long(), message.Skip().Text());
            default:
                return (false, 0, 0, 0, message.Text());
        }
    }

    private static void ShowStar(Node star, int index, bool isWon)
    {
        star.GetComponent<UISprite>()!.spriteName = isWon ? "star" : "star-empty";
        star.LocalScale = System.Numerics.Vector3.One;
        if (!isWon)
            return;
        // A star that was won starts at size zero and pops up after its predecessor: index 2 waits
        // 1.2 + 2 * 0.3 = 1.8 seconds.
        star.LocalScale = System.Numerics.Vector3.Zero;
        star.TweenScale(1, StarSeconds).WithDelay(StarDelaySeconds + (index * StarSeconds)).WithEase(Ease.BackOut);
    }

    /// <summary>
    /// The daily dungeon of the same kind for the role's current level. Null if no runs are left today, or if this one isn't daily.
    /// </summary>
    private static SecretItemTpl? FindNextRun() =>
        ObjectManager.mRole?.Get<SecretScenes>() is { } scenes
        && SecretScenes.m_dailyZones.TryGetValue(GameSceneManager.GetSceneMode(), out var levels)
        && scenes.FindTier(levels) is { } row && scenes.cloneSceneRecordData.QueryCloneSceneDataByID(row.ID) is { lastTimes: > 0 }
            ? row
            : null;

    private static void Restart()
    {
        // If the last run has been used up in the meantime, the button leaves the dungeon.
        if (FindNextRun() is { } row)
            SecretScenes.OnLogicRestartSecret(row.ID);
        else
            SecretScenes.OnLogicRequestSecretQuit();
    }
}
