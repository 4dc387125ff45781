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

/// <summary>What a new player is shown, and does with mouse and keys.</summary>
public sealed class GuideTests : PlayedGame
{
    private const int FirstSteps = 1;
    private const int View = 6;

    private readonly Hand _hand;

    public GuideTests() : base("guides")
    {
        _player.EnterWorld();
        _player.WaitFor<PlayerMainPanel>();
        _hand = new(World.Current);
    }

    [Fact]
    public void The_first_guide_is_followed_to_its_end()
    {
        WaitForStep(1);
        _player.Photograph("walk");
        _hand.HoldKey(Key.W);
        _player.Watch(1);
        _hand.ReleaseKey(Key.W);

        WaitForStep(2);
        _player.Photograph("wei");
        WalkTo(new(125, 90));
        _player.WaitUntil(static () => !Steps.HasKey(FirstSteps), "the end of the guide");

        new DeveloperConsole(_services.Game).Execute("quest 102");
        _player.WaitUntil(static () => Steps.HasKey(View) && UIManager.GetPanelScript<GuidePanel>() is { } hint && hint.IsShow(),
            "the hint about the view");
        _player.Watch(2.5);
        _player.Photograph("look");
        _hand.MoveTo(new Vector2(640, 400));
        _hand.Press(button: 1);
        for (int i = 0; i < 20; i++)
        {
            _hand.MoveBy(8, 0);
            _player.Watch(0.02);
        }
        _hand.Release(button: 1);
        _player.WaitUntil(static () => !Steps.HasKey(View), "its end");
    }

    [Fact]
    public void What_the_server_gives_is_shown_and_taken()
    {
        _services.Game.Change(static world => world.Players.Single().Send(CallbackDefine.SERVER_CUSTOMMSG_GET_ITEM, 0, 4,
            "Item1010003", 5, "Item1010001", 2));
        _player.WaitFor<TaskAwardPanel>();
        _player.Watch(1);
        _player.Photograph("award");
        _player.Press<TaskAwardPanel>("ConfirmBtn");
        _player.WaitUntil(static () => !UIManager.HasPanel<TaskAwardPanel>(), "the window to close");
        _player.Watch(0.3);
        _player.Photograph("award-taken");
    }

    /// <summary>A full bag leaves a treasure where it is, with its button.</summary>
    [Fact]
    public void A_treasure_waits_for_room_in_the_bag()
    {
        const int bag = 17;
        Fill("Item2040001");
        _services.Game.Change(static world =>
        {
            var hero = world.Players.Single();

            // Money needs no room.
            world.Rules.Get<Treasures>().Find(hero.Scene!.Number)!.Awards = ["Item2010001:4"];
            world.Spawn("treasure_box", hero.Scene, hero.Position);
        });
        _player.WaitUntil(static () => IsOffered, "the box");
        _player.Press<PlayerMainPanel>("SceneBoxBtn");
        _player.WaitUntil(static () => UIManager.GetPanelScript<SystemText>() is { } remarks
            && TextsOf(remarks).Contains(TextManager.GetSysString("sys_bag_full")), "the word about the bag");
        _player.Photograph("treasure");
        Assert.True(IsOffered);

        Fill("");
        _player.Press<PlayerMainPanel>("SceneBoxBtn");
        _player.WaitUntil(static () => !IsOffered, "the treasure");

        void Fill(string item) => _services.Game.Change(world =>
        {
            foreach (Container one in world.Players.Single().Containers
                .Where(static one => one.View is bag or DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX))
            {
                one.Clear();
                for (int slot = 1; slot <= one.Capacity && item.Length > 0; slot++)
                    one.Put(slot, Bag.NewItemProperties(item, 999, 0));
            }
        });
    }

    private static bool IsOffered => PlayerMainPanel.Get<NpcButtons>()!.npcBtns["SceneBox"].Active;

    private static string[] TextsOf(PanelLogic panel)
    {
        List<Text> texts = [];
        panel.Node.GetComponentsBelow(texts);
        return [.. texts.Where(static text => text.IsLive).Select(static text => text.Content)];
    }

    private static GuideRecordData Steps => ObjectManager.mRole!.Get<Guide>().guideRecordData;

    /// <summary>The hint shows, and not only the record of it.</summary>
    private void WaitForStep(int step)
    {
        _player.WaitUntil(() => Steps.HasKey(FirstSteps) && Steps.GetValue(FirstSteps).guideStep == step
            && UIManager.GetPanelScript<GuidePanel>() is { } hint && hint.IsShow(), $"step {step}");
        _player.Watch(2.5);
    }

    /// <summary>By the keys, whichever leads nearer.</summary>
    private void WalkTo(Vector2 place)
    {
        Key? held = null;
        _player.WaitUntil(
            () =>
            {
                var here = ObjectManager.mRole!.Position;
                var way = place - new Vector2(here.X, here.Z);
                var view = Instance.Get<FirstPersonCameraControl>()!.Node;
                float ahead = Vector2.Dot(way, new(view.Forward.X, view.Forward.Z)),
                    right = Vector2.Dot(way, new(view.Right.X, view.Right.Z));
                Key? key = way.Length() < 1.5f ? null
                    : Math.Abs(ahead) > Math.Abs(right) ? (ahead > 0 ? Key.W : Key.S)
                    : right > 0 ? Key.D
                    : Key.A;
                if (key != held && held is { } last)
                    _hand.ReleaseKey(last);
                if (key != held && key is { } next)
                    _hand.HoldKey(next);
                held = key;
                return key is null;
            },
            $"his role at {place}");
    }
}
