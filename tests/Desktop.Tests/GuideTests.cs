/*
 * Plays the first guides, an award window and a treasure box in the running client, and changes
 * the server's world directly where a test needs a certain state. The constructor enters the world
 * and waits for the main window, so a test can begin with a role and a working hand. Input goes
 * through _hand or _player.Click, and WaitUntil then polls the client's own state, because the
 * server's answer takes some frames to arrive. WaitForStep and WalkTo carry the first guide, while
 * IsOffered and TextsOf tell what the player sees of the treasure.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Objects;
using Orrin.Client.Quests;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;

namespace Orrin.Desktop.Tests;

/// <summary>Guides, awards and treasures in the whole game.</summary>
public sealed class GuideTests : GameFixture
{
    private const int FirstGuide = 1;
    private const int CameraGuide = 6;

    private readonly Hand _hand;

    public GuideTests() : base("guides")
    {
        _player.EnterWorld();
        _player.WaitFor<PlayerMainPanel>();
        // The hand acts on World.Current, so it is made only after the world has been entered.
        _hand = new(World.Current);
    }

    [Fact]
    public void TheFirstGuidesCanBeCompleted()
    {
        WaitForStep(1);
        _player.TakeScreenshot("walk");
        _hand.HoldKey(Key.W);
        _player.Wait(1);
        _hand.ReleaseKey(Key.W);

        WaitForStep(2);
        _player.TakeScreenshot("wei");
        WalkTo(new(125, 90));
        // A guide that is over loses its key in the record, so a missing key means completed here.
        // WaitForStep has seen the key before, which rules out a guide that had not begun.
        _player.WaitUntil(static () => !Steps.HasKey(FirstGuide), "the end of the guide");

        new DeveloperConsole(_services.Game).Execute("quest 102");
        _player.WaitUntil(static () => Steps.HasKey(CameraGuide) && UIManager.GetPanelScript<GuidePanel>() is { } hint && hint.IsShow(),
            "the hint about the view");
        _player.Wait(2.5);
        _player.TakeScreenshot("look");
        _hand.MoveTo(new Vector2(640, 400));
        _hand.Press(button: 1);
        // Twenty moves of 8 make a drag of 160 to the right, spread over about 0.4 seconds so that
        // the game sees a movement in many frames and not one jump.
        for (int i = 0; i < 20; i++)
        {
            _hand.MoveBy(8, 0);
            _player.Wait(0.02);
        }
        _hand.Release(button: 1);
        _player.WaitUntil(static () => !Steps.HasKey(CameraGuide), "its end");
    }

    [Fact]
    public void ItemsOfTheServerAreShownAndConfirmed()
    {
        _services.Game.Change(static world => world.Players.Single().Send(CallbackDefine.SERVER_CUSTOMMSG_GET_ITEM, 0, 4,
            "Item1010003", 5, "Item1010001", 2));
        _player.WaitFor<TaskAwardPanel>();
        _player.Wait(1);
        _player.TakeScreenshot("award");
        _player.Click<TaskAwardPanel>("ConfirmBtn");
        _player.WaitUntil(static () => !UIManager.HasPanel<TaskAwardPanel>(), "the window to close");
        _player.Wait(0.3);
        _player.TakeScreenshot("award-taken");
    }

    [Fact]
    public void ATreasureWaitsForSpaceInTheBag()
    {
        FillBag("Item2040001");
        _services.Game.Change(static world =>
        {
            var hero = world.Players.Single();

            // The box must hold an item: money would fit into a full bag.
            world.Rules.Get<Treasures>().Find(hero.Scene!.Number)!.Awards = ["Item2010001:4"];
            world.Spawn("treasure_box", hero.Scene, hero.Position);
        });
        _player.WaitUntil(static () => IsOffered, "the box");
        _player.Click<PlayerMainPanel>("SceneBoxBtn");
        _player.WaitUntil(static () => UIManager.GetPanelScript<SystemText>() is { } tips
            && TextsOf(tips).Contains(TextManager.GetSysString("sys_bag_full")), "the word about the bag");
        _player.TakeScreenshot("treasure");
        // The refused click must leave the box on offer, or the second click below would have
        // nothing to take.
        Assert.True(IsOffered);

        // An empty name only clears the containers, which makes room for the award.
        FillBag("");
        _player.Click<PlayerMainPanel>("SceneBoxBtn");
        _player.WaitUntil(static () => !IsOffered, "the treasure");

        void FillBag(string item) => _services.Game.Change(world =>
        {
            foreach (Container container in world.Players.Single().Containers
                .Where(static container =>
                    container.View is DataViewRecordNameDefine.VIEWPORT_ITEM_BOX or DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX))
            {
                container.Clear();
                // Slots count from 1 up to and including Capacity. With an empty item the
                // condition fails at once, and the container stays cleared.
                for (int slot = 1; slot <= container.Capacity && item.Length > 0; slot++)
                    container.Put(slot, Bag.NewItemProperties(item, 999, 0));
            }
        });
    }

    private static bool IsOffered => PlayerMainPanel.Get<NpcButtons>()!.npcBtns["SceneBox"].Active;

    private static string[] TextsOf(PanelLogic panel)
    {
        // GetComponentsBelow fills the list it is given. Texts that aren't live are dropped, so a
        // hidden message doesn't count as shown.
        List<Text> texts = [];
        panel.Node.GetComponentsBelow(texts);
        return [.. texts.Where(static text => text.IsLive).Select(static text => text.Content)];
    }

    private static GuideRecordData Steps => ObjectManager.mRole!.Get<Guide>().guideRecordData;

    /// <summary>Waits until the step is shown, and not only recorded.</summary>
    private void WaitForStep(int step)
    {
        _player.WaitUntil(() => Steps.HasKey(FirstGuide) && Steps.GetValue(FirstGuide).guideStep == step
            && UIManager.GetPanelScript<GuidePanel>() is { } hint && hint.IsShow(), $"step {step}");
        _player.Wait(2.5);
    }

    /// <summary>Holds the key that leads closest to the destination.</summary>
    private void WalkTo(Vector2 destination)
    {
        // The key that is down now, kept between the polls of the condition below.
        Key? held = null;
        _player.WaitUntil(
            () =>
            {
                var position = ObjectManager.mRole!.Position;
                var offset = destination - new Vector2(position.X, position.Z);
                var camera = Instance.Get<FirstPersonCameraControl>()!.Node;
                // Projects the way to go onto the camera's axes on the ground. With an offset of
                // (5, 2), a camera that looks along (0, 1) and a right side of (1, 0), forward is
                // 2 and right is 5, so the role goes right with D.
                float forward = Vector2.Dot(offset, new(camera.Forward.X, camera.Forward.Z)),
                    right = Vector2.Dot(offset, new(camera.Right.X, camera.Right.Z));
                Key? key = offset.Length() < 1.5f ? null
                    : Math.Abs(forward) > Math.Abs(right) ? (forward > 0 ? Key.W : Key.S)
                    : right > 0 ? Key.D
                    : Key.A;
                // The old key goes up before the new one goes down, so two directions aren't held
                // together. On arrival key is null, which releases the last key and ends the wait.
                if (key != held && held is { } last)
                    _hand.ReleaseKey(last);
                if (key != held && key is { } next)
                    _hand.HoldKey(next);
                held = key;
                return key is null;
            },
            $"the role at {destination}");
    }
}
