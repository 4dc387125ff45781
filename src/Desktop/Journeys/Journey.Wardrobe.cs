/*
 * Opens the wardrobe, tries on and obtains items, and then leaves it by button, key, combat,
 * death, cutscene, covering page, scene change, lost connection and logout. What counts is the
 * view afterwards: _viewBefore holds the state to return to, and ViewState.Now is compared with
 * it. CloseBy and CheckView serve the exits within a scene, while LeaveWithScene compares across
 * scenes and then takes the new view as the measure. The item steps need one open wardrobe and
 * must keep their order.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Features;
using Orrin.Client.Features.Fashion;
using Orrin.Client.Login;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Objects;
using Orrin.Client.Quests;
using Orrin.Client.Ui;
using Orrin.Client.Units;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;
using static Orrin.Desktop.Journeys.Autopilot;

namespace Orrin.Desktop.Journeys;

/// <summary>
/// A role tries clothes, weapons and a mount in the wardrobe, buys a robe, borrows a weapon, and leaves the wardrobe in many ways.
/// Afterwards, the player must have a free view again.
/// </summary>
public sealed partial class Journey
{
    /// <summary>
    /// The robe and the weapon that the server puts into the bag. BuyRobe and Borrow then choose
    /// the cells at index 0 and 1 of their lists.
    /// </summary>
    private const string Silk = "Item9190001";
    private const string BorrowedStar = "Item9190006";

    /// <summary>The level from which on a role can buy clothes.</summary>
    private const int BuyerLevel = 10;

    /// <summary>
    /// Set before the wardrobe first opens and replaced after each change of scene. CheckView and
    /// LeaveWithScene need it to be set.
    /// </summary>
    private ViewState _viewBefore;

    /// <summary>
    /// The wardrobe stays open from its first step to "closed". Later steps open it themselves if
    /// they find it shut, except "market", which opens it for "line".
    /// </summary>
    private Step[] TryOn =>
    [
        new("login", ReachLogin),
        new("guest", SignIn),
        new("valley", CreateRole),
        new("wardrobe", OpenWardrobe),
        .. TryOnItems("ClothBtn", "festival", "moonlit", "ferryman", "banners"),
        .. TryOnItems("WeaponBtn", "heron", "star"),
        new("saddle", TrySaddle),
        new("rare", AskForCrane),
        new("own", BuyRobe),
        new("worn", Wear),
        new("bare", TakeOff),
        new("borrowed", Borrow),
        new("strength", ShowStrength),
        new("closed", () => CloseBy(() => _pilot.Click<FashionPanel>("Root/ClosedBtn"))),
        new("escaped", () => CloseBy(() => Run(() => Hand.PressKey(Key.Escape)))),
        new("fight", () => CloseBy(() => Run(() => SetProperty(ObjPropDefine.PropFightState)))),
        new("death", () => CloseBy(() => Run(() => SetProperty(ObjPropDefine.PropDead)))),
        new("cutscene", LeaveForCutscene),
        new("covered", LeaveBehindPage),
        new("rider", SeeOthersRide),
        new("town", () => LeaveWithScene(() => Transfer(TownScene))),
        new("market", Enter),
        new("line", () => LeaveWithScene(LoseConnectionThere)),
        new("roles", LeaveForRoles),
        new("again", () => LeaveWithScene(() => PlayOn(TownScene))),
        new("login-again", LeaveForLogin),
    ];

    /// <summary>
    /// For use only while the panel exists.
    /// </summary>
    private static FashionPanel Wardrobe => UIManager.GetPanelScript<FashionPanel>()!;

    /// <summary>The parts of the player's view that the wardrobe changes.</summary>
    private readonly record struct ViewState(
        int Mask, float FogStart, float FogEnd, float FieldOfView, bool Follows, bool Names, bool IsPhoto, bool Rides, bool HasStick)
    {
        /// <summary>
        /// Reads everything at one moment into a record, so two views can be compared by value.
        /// Names is true only if the role's own name and those of others are both switched on.
        /// </summary>
        public static ViewState Now
        {
            get
            {
                var (camera, air) = (Client.Scene.GameSceneManager.scene!.mainCamera!, World.Current.Atmosphere);
                var plates = UIManager.GetPanelScript<PlayerHeadPanel>()!;
                return new(
                    camera.Mask, air.FogStart, air.FogEnd,
                    camera.FieldOfView, Camera.Enabled, plates.GetHIShowActive(PlayerHeadPanel.HeadInfoType.MainRole)
                        && plates.GetHIShowActive(PlayerHeadPanel.HeadInfoType.Other),
                    PhotoMode.bStartPhotoing, Role.isOnMount, UIManager.GetJoyStickState());
            }
        }
    }

    /// <summary>
    /// Makes two steps from each name: one that chooses the item at the name's position in the
    /// list, and one that looks at it from the side. "heron" gives index 0 and "star" index 1, each
    /// kept by its own lambda.
    /// </summary>
    private IEnumerable<Step> TryOnItems(string slot, params string[] names) => names.SelectMany((name, i) => new Step[]
    {
        new(name, () => Choose(slot, i)),
        new($"{name}-beside", Circle),
    });

    private IEnumerator<Wait?> OpenWardrobe()
    {
        // The introduction to the activities could open at any time and cover a button.
        Config.SetFirstInMainCity(Role.Name);
        yield return StartRoutine(AwaitOffers());
        // The horse is part of the test: the view before has Rides true, and the wardrobe must
        // take the role off and allow it back on.
        yield return StartRoutine(GetHorse());
        yield return Until(() => UIManager.GetJoyStickState() && !UIManager.IsWorldCovered, "the world to be seen");
        yield return Wait.Seconds(1);
        // Taken only once the stick is back and nothing covers the world. An earlier view would be
        // a wrong measure for all the exits.
        _viewBefore = ViewState.Now;
        yield return StartRoutine(Enter());
        var now = ViewState.Now;
        // The fog from 50 to 400 belongs to the wardrobe. LeaveWithScene uses the 400 to recognise
        // fog that was left behind.
        Expect(now is { Follows: false, Names: false, IsPhoto: true, Rides: false, FogStart: 50, FogEnd: 400 },
            $"the wardrobe to have the view for itself, not {now}");
        // Neither of the two layers may be left in the camera's mask, so the bits in common must
        // be 0.
        Expect((now.Mask & (Client.Scene.GameLayer.Mask_NPC | Client.Scene.GameLayer.Mask_Monster)) == 0, "nobody else in the picture");
    }

    /// <summary>Opens the wardrobe by its button in the drawer, as players do.</summary>
    private IEnumerator<Wait?> Enter()
    {
        // Only on the client: if the server unlocked the functions, each would be announced.
        foreach (var function in Role.Get<Functions>().allFuncActivityMap.Values)
            function.bUnlock = true;
        // A window that opens just before the click can take it.
        for (int presses = 0; presses < 5 && Shown<PlayerMainPanel>("FunctionPanel/Mid/Yourself/fashion") == null; presses++)
        {
            yield return _pilot.Click<PlayerMainPanel>("headbg");
            yield return Wait.Seconds(1);
        }

        // The drawer may still be moving.
        yield return Wait.Seconds(1);
        yield return _pilot.Click<PlayerMainPanel>("FunctionPanel/Mid/Yourself/fashion");
        yield return Until(() => Shown<FashionPanel>("Root/ClosedBtn") != null, "the wardrobe");
        yield return Wait.Seconds(1.5);
    }

    private IEnumerator<Wait?> Choose(string slot, int index)
    {
        yield return _pilot.Click<FashionPanel>("Root/Left/FuncBtns/" + slot);
        // Undoes what was tried on before, so each picture shows one item alone.
        yield return _pilot.Click<FashionPanel>("Root/Left/FuncBtns/RevertBtn");
        yield return Wait.Seconds(0.4);
        // The cells have no path of their own, so the icon is found through the list. The index
        // counts from 0 and must lie within the list's cells.
        Hand.Click(Shown<FashionPanel>("Root/Right/ScrollView")!.GetComponent<RecyclingList>()!.Cells[index].FindChild("Icon")!);
        yield return Until(() => Wardrobe.Chosen != null, "the choice");
        yield return Wait.Seconds(2.2);
    }

    private IEnumerator<Wait?> Circle()
    {
        var view = Camera.Node.Forward;
        yield return _pilot.Drag(new(160, 0), 0.8);
        // The product falls below 0.8 once the view has turned by about 37 degrees.
        yield return Until(() => Vector3.Dot(view, Camera.Node.Forward) < 0.8f, "the camera to circle the role");
    }

    private IEnumerator<Wait?> TrySaddle()
    {
        yield return StartRoutine(Choose("MountBtn", 0));
        // In the saddle, the role's model is raised above its node. BuyRobe later uses the same
        // height to see that the role has come down.
        yield return Until(() => Role.mFBX!.LocalPosition.Y > 0.5f, "the role in the saddle");
        yield return Wait.Seconds(1);
    }

    private IEnumerator<Wait?> AskForCrane()
    {
        yield return _pilot.Click<FashionPanel>("Root/Right/MountTabs/TabAdvance");
        yield return Wait.Seconds(0.5);
        Hand.Click(Shown<FashionPanel>("Root/Right/ScrollView")!.GetComponent<RecyclingList>()!.Cells[0].FindChild("Icon")!);
        yield return Wait.Seconds(2);
        yield return _pilot.Click<FashionPanel>("Root/Right/DetailPart/Button/UnLockBtn");
        // Leaves the price open for the picture. BuyRobe has to close it before it can choose
        // anything.
        yield return Until(() => Shown<FashionPanel>("MountGetPanel/Root/CanelBtn") != null, "its price");
        yield return Wait.Seconds(0.5);
    }

    private IEnumerator<Wait?> BuyRobe()
    {
        yield return _pilot.Click<FashionPanel>("MountGetPanel/Root/CanelBtn");
        yield return Wait.Seconds(0.5);
        // Level and robe are granted on the server before the choice, since the purchase depends
        // on both.
        _server.Change(static world =>
        {
            var player = world.Players.Single();
            player.Set(ObjPropDefine.PropLevel, BuyerLevel);
            LocalServer.Features.Shared.Bag.Give(player, Silk, 1);
        });
        yield return StartRoutine(Choose("ClothBtn", 0));
        // Choosing clothes must also end the trial of the mount, so the height is back near 0.
        Expect(Role.mFBX!.LocalPosition.Y < 0.1f, "the role on its feet again");
        yield return _pilot.Click<FashionPanel>("Root/Right/DetailPart/Button/UnLockBtn");
        // The button for wearing takes the place of the one for buying, which shows that the robe
        // is owned now.
        yield return Until(() => Shown<FashionPanel>("Root/Right/DetailPart/Button/EquipBtn") != null, "the robe to be the player's");
        yield return Wait.Seconds(0.3);
    }

    private IEnumerator<Wait?> Wear()
    {
        yield return Wait.Seconds(1);
        yield return _pilot.Click<FashionPanel>("Root/Right/DetailPart/Button/EquipBtn");
        // Reads the property that others see and not the model in the wardrobe, which would show
        // the robe even when it is only tried on. TakeOff tests the opposite.
        yield return Until(
            () => Role.TextOf(ObjPropDefine.PropCloth).StartsWith("cloth", StringComparison.Ordinal), "everybody to see the robe");
        yield return Wait.Seconds(0.5);
    }

    private IEnumerator<Wait?> TakeOff()
    {
        yield return Wait.Seconds(1);
        yield return _pilot.Click<FashionPanel>("Root/Right/DetailPart/Button/FuncBtn");
        yield return Until(
            () => !Role.TextOf(ObjPropDefine.PropCloth).StartsWith("cloth", StringComparison.Ordinal), "the robe to be taken off");
        yield return Wait.Seconds(0.5);
    }

    private IEnumerator<Wait?> Borrow()
    {
        _server.Change(static world => LocalServer.Features.Shared.Bag.Give(world.Players.Single(), BorrowedStar, 1));
        yield return StartRoutine(Choose("WeaponBtn", 1));
        // Picks the term before the click on the button. The remaining time appears only when the
        // loan has been granted.
        yield return _pilot.Click<FashionPanel>("Root/Right/DetailPart/FashionType/Seven");
        yield return Wait.Seconds(0.5);
        yield return _pilot.Click<FashionPanel>("Root/Right/DetailPart/Button/UnLockBtn");
        yield return Until(() => Shown<FashionPanel>("Root/Right/DetailPart/Time") != null, "the time that is left");
        yield return Wait.Seconds(0.5);
    }

    private IEnumerator<Wait?> ShowStrength()
    {
        yield return _pilot.Click<FashionPanel>("Root/Left/FuncBtns/Fight/DetailBtn");
        // This page stays open, and the next step, CloseBy, hides it before it closes the
        // wardrobe.
        yield return Until(() => Shown<FashionPanel>("PropPanel/ClosedBtn") != null, "what it all gives");
        yield return Wait.Seconds(0.5);
    }

    /// <summary>
    /// Takes a function and not a finished wait, so that the closing act happens only after the
    /// wardrobe is known to be open.
    /// </summary>
    private IEnumerator<Wait?> CloseBy(Func<Wait?> close)
    {
        if (Shown<FashionPanel>("PropPanel/ClosedBtn") != null)
            UIManager.GetPanelScript<FashionPanel>()!.Node.FindChild("PropPanel")!.GetComponent<SubFashionProp>()!.Hide();
        if (!UIManager.HasPanel<FashionPanel>())
            yield return StartRoutine(Enter());
        yield return close();
        yield return Until(() => !UIManager.HasPanel<FashionPanel>(), "the end of the wardrobe");
        yield return StartRoutine(CheckView());
    }

    private IEnumerator<Wait?> CheckView()
    {
        // The steps "fight" and "death" set these to 1. They must be 0 again before the role can
        // mount; after the other exits this changes nothing.
        SetProperty(ObjPropDefine.PropFightState, 0);
        SetProperty(ObjPropDefine.PropDead, 0);
        yield return Wait.Seconds(1);
        // The view before was that of a rider, so the role has to be in the saddle before the two
        // are compared.
        if (!Role.isOnMount)
            Role.Get<Mounts>().UpMount();
        yield return Until(() => Role.isOnMount && !Role.mReadyRide, "the saddle");
        // Each part must be equal, the fog and the field of view to the last digit. Some settle
        // later than others, hence a wait and not a single check.
        yield return Until(() => ViewState.Now == _viewBefore, $"the view to be as before: {_viewBefore}, not {ViewState.Now}");
        Expect(Role.TextOf(ObjPropDefine.PropCloth) == Role.bodyIdForFashion && !Role.inFashionEditMode, "the role to wear its own");
    }

    private IEnumerator<Wait?> LeaveForCutscene()
    {
        yield return StartRoutine(Enter());
        UIManager.VisibleCG(true);
        // Besides the panel's end, the camera must follow the role again, which a cutscene could
        // prevent.
        yield return Until(() => !UIManager.HasPanel<FashionPanel>() && Camera.Enabled, "a cutscene to end the wardrobe");
        // The cutscene's state is ended before the check, because it hides the windows that the
        // check needs.
        UIManager.VisibleCG(false);
        yield return StartRoutine(CheckView());
    }

    private IEnumerator<Wait?> LeaveBehindPage()
    {
        yield return StartRoutine(Enter());
        // Opens the panel a second time while it is open, on another page. Its entry state must
        // not be saved twice, or the wardrobe's own view would come back at the end.
        UIManager.CreatePanel<FashionPanel>(true, (int)FashionType.FASHION_TYPE_WEAPON);
        yield return Until(() => FashionPanel.curSelectType == FashionType.FASHION_TYPE_WEAPON, "the second opening to show the weapons");
        UIManager.HideAllPanelAboveNormal(true);
        // Hiding twice in a row is intended: the second call finds the wardrobe already covered
        // and must not disturb the restored view.
        UIManager.HideAllPanelAboveNormal(true);
        yield return StartRoutine(CheckView());
    }

    /// <summary>Each scene has its own fog, which only has to differ from that of the wardrobe.</summary>
    private IEnumerator<Wait?> LeaveWithScene(Func<IEnumerator<Wait?>> leave)
    {
        // After LeaveForRoles there is no role and so no wardrobe to enter. In that case only the
        // arrival and the view are tested.
        if (ObjectManager.mRole is not null && !UIManager.HasPanel<FashionPanel>())
            yield return StartRoutine(Enter());
        yield return StartRoutine(leave());
        var now = ViewState.Now;
        // Fog, field of view and riding may differ in the new scene, so they are copied from the
        // present view. Mask, camera, names, photo mode and stick must still match.
        Expect(now == _viewBefore with { FogStart = now.FogStart, FogEnd = now.FogEnd, FieldOfView = now.FieldOfView, Rides = now.Rides }
            && now.FogEnd != 400,
            $"a free view in the new scene, not {now}");
        // The next comparison starts from this scene's view. Rides is set to true because
        // CheckView mounts the horse before it compares.
        _viewBefore = now with { Rides = true };
    }

    private IEnumerator<Wait?> LoseConnectionThere()
    {
        // Runs when LeaveWithScene calls it, with the wardrobe still open. The role is kept before
        // the line is cut, so Arrive can wait for its successor.
        var previousRole = Role;
        _server.CloseConnections();
        return Arrive(TownScene, previousRole);
    }

    /// <summary>Another player mounts a horse while the wardrobe is open.</summary>
    private IEnumerator<Wait?> SeeOthersRide()
    {
        yield return StartRoutine(Enter());
        // The nearest player with a model who isn't riding yet, since only a change to riding can
        // be observed.
        var otherPlayer = ObjectManager.mObjects.Values.OfType<CPlayerObject>()
            .Where(static one => one.mFBX != null && !one.isOnMount).MinBy(static one => Vector3.Distance(one.Position, Role.Position))!;
        // The client's object and the server's entity are matched by their identity as text.
        _server.Change(world => world.Players.Single().Scene!.Entities
            .First(entity => entity.Id.ToString() == otherPlayer.mstrIdent).Set(ObjPropDefine.PropActivatedRide, "MountSkin001"));
        yield return Until(() => otherPlayer.isOnMount, "him to ride");
        // The ordinary exit follows, so a mount that appeared meanwhile is covered by the same
        // check of the view.
        yield return StartRoutine(CloseBy(() => _pilot.Click<FashionPanel>("Root/ClosedBtn")));
    }

    /// <summary>Returns to the choice of a role directly from the wardrobe.</summary>
    private IEnumerator<Wait?> LeaveForRoles()
    {
        if (!UIManager.HasPanel<FashionPanel>())
            yield return StartRoutine(Enter());
        Instance.Get<Game>()!.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!.ExitRole();
        yield return Until(() => Shown<ChooseRolePanel>("EnterGameBtn") != null, "the choice of a role");
        // There is no role whose view could be compared here, so the panel and the photo mode are
        // checked instead.
        Expect(!UIManager.HasPanel<FashionPanel>() && !PhotoMode.bStartPhotoing, "the wardrobe to be over");
        yield return Wait.Seconds(2);
    }

    private IEnumerator<Wait?> PlayOn(int scene)
    {
        // Follows LeaveForRoles, which ends at the choice of a role. No previous role is passed,
        // as that one was left.
        yield return _pilot.Click<ChooseRolePanel>("EnterGameBtn");
        yield return StartRoutine(Arrive(scene, previousRole: null));
    }

    private IEnumerator<Wait?> LeaveForLogin()
    {
        yield return StartRoutine(Enter());
        // Ends the whole game session from within the wardrobe, and the login window must then
        // come up as at the start.
        Instance.Get<Game>()!.TerminateGame();
        yield return StartRoutine(ReachLogin());
        Expect(!UIManager.HasPanel<FashionPanel>() && !PhotoMode.bStartPhotoing, "the wardrobe to be over");
    }

    /// <summary>
    /// Turns a plain action into the form that CloseBy expects. There is nothing particular to wait
    /// for, so it returns null, and CloseBy itself waits for the panel's end.
    /// </summary>
    private static Wait? Run(Action act)
    {
        act();
        return null;
    }

    /// <summary>
    /// Changes the property on the server, so the client learns of it as in a real game. The
    /// default of 1 switches a state on, and CheckView passes 0 to switch it off.
    /// </summary>
    private void SetProperty(string property, int value = 1) => _server.Change(world => world.Players.Single().Set(property, value));
}
