using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Dungeons;

/// <summary>How a dungeon has ended: stars and what it brought, or where the player can grow stronger.</summary>
public sealed class SecretCloneOverPanel : PanelLogic
{
    private const double BeforeStars = 1.2;
    private const double Star = 0.3;
    private const double BeforeNumbers = 2.5;

    private double _opened;
    private long _money;
    private long _exp;
    private List<PackDataViewBaseItem> _award = [];

    /// <param name="args">As the server tells it, with the number of the message first.</param>
    [OpenWith]
    public void ShowResult(ValueList args)
    {
        var (isWon, stars, money, exp, awards) = Read(new MessageValues(args, start: 1));
        bool isDaily = GameSceneManager.bInDailyZone();
        (_opened, _money, _exp) = (World.Clock.RealTime, money, exp);
        Need("WinFrame").Active = isWon;
        Need("FailFrame").Active = !isWon;
        Need("Stars").Active = !isDaily;
        Need("AgainBtn").Active = NextRun() != null;
        Need("Coin").Active = Need("LabMoney").Active = money > 0;
        Need("Learnt").Active = Need("LabExp").Active = exp > 0;
        _award = AwardManager.GetPackList(awards, haveCapital: false, containCapital: false, containItem: true);
        Paint();
        for (int star = 0; star < CloneSceneRecordItem.AllStars; star++)
            ShowStar(Need($"Star{star}"), star, star < stars);
        if (isDaily)
            UIManager.ResetSnapShotPanel(nameof(DailyZonePanel), [], force: true);
    }

    /// <param name="args">The same result.</param>
    public static bool IsVictory(ValueList args) => Read(new MessageValues(args, start: 1)).IsWon;

    protected override void OnInit()
    {
        BindButton(Need<Button>("BtnQuitWin"), SecretScenes.OnLogicRequestSecretQuit, ButtonAniType.none, coolTime: 10);
        BindButton(Need<Button>("BtnQuitFail"), SecretScenes.OnLogicRequestSecretQuit, ButtonAniType.none, coolTime: 10);
        BindButton("AgainBtn", Again);
        Need("Grid").GetOrAddComponent<GrowthWays>().Offer(SecretScenes.OnLogicRequestSecretQuit);
    }

    public override void Paint() => VictoryAward.Show(Need("Great"), Need("Items"), _award);

    /// <summary>The last things are still on their way.</summary>
    protected override void OnRole(CRoleObject role) => role.Get<Gains>().DropAdded.Add(this, Repaint);

    protected override void OnClose(bool forceClose) => VictoryAward.TakeBack(Need("Great"), Need("Items"));

    protected override Button? FindEnterButton() => Need<Button>(Need("WinFrame").Active ? "BtnQuitWin" : "BtnQuitFail");

    protected override Button? FindEscapeButton() => FindEnterButton();

    /// <summary>Money and experience count up.</summary>
    protected override void OnFrame()
    {
        double share = Math.Pow(Math.Clamp(World.Clock.RealTime - _opened - BeforeNumbers, 0, 1), 3);
        BindTextFormat(Need<Text>("LabMoney"), "SecretOverPanel_Value", $"{(long)(_money * share):N0}");
        BindTextFormat(Need<Text>("LabExp"), "SecretOverPanel_Value", $"{(long)(_exp * share):N0}");
    }

    private static (bool IsWon, int Stars, long Money, long Exp, string Awards) Read(MessageValues read)
    {
        switch (GameSceneManager.GetSceneMode())
        {
            // Trials tell only what they have brought: nothing to who has beaten nobody.
            case SceneMode.MoneySecret:
                var (coins, things) = (read.Skip().Long(), read.Text());
                return (coins > 0 || things.Length > 0, CloneSceneRecordItem.AllStars, coins, 0, things);
            case SceneMode.AwardSecret or SceneMode.ItemSecret or SceneMode.Swordsman or SceneMode.Meridian:
                string brought = read.Skip().Skip().Text();
                return (brought.Length > 0, CloneSceneRecordItem.AllStars, 0, 0, brought);
            case SceneMode.ScreenSecret or SceneMode.GuardSecret or SceneMode.SneakOnSecretScene:
                // Of a defeat the window needs no more, and a server may tell no more.
                if (read.Int() == 0)
                    return (false, 0, 0, 0, "");
                int stars = read.Int();
                for (int unused = 0; unused < 6; unused++)
                    read.Skip();
                return (true, stars, read.Long(), read.Long(), read.Skip().Text());
            default:
                return (false, 0, 0, 0, read.Text());
        }
    }

    private static void ShowStar(Node star, int place, bool isWon)
    {
        star.GetComponent<UISprite>()!.spriteName = isWon ? "star" : "star-empty";
        star.LocalScale = System.Numerics.Vector3.One;
        if (!isWon)
            return;
        star.LocalScale = System.Numerics.Vector3.Zero;
        star.TweenScale(1, Star).WithDelay(BeforeStars + (place * Star)).WithEase(Ease.BackOut);
    }

    /// <summary>The same kind, on the level that fits now; null when today has no more of it.</summary>
    private static SecretItemTpl? NextRun() =>
        ObjectManager.mRole?.Get<SecretScenes>() is { } scenes
        && SecretScenes.m_dailyZones.TryGetValue(GameSceneManager.GetSceneMode(), out var levels)
        && scenes.TierOf(levels) is { } row && scenes.cloneSceneRecordData.QueryCloneSceneDataByID(row.ID) is { lastTimes: > 0 }
            ? row
            : null;

    private static void Again()
    {
        if (NextRun() is { } row)
            SecretScenes.OnLogicRestartSecret(row.ID);
        else
            SecretScenes.OnLogicRequestSecretQuit();
    }
}
