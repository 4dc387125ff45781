/*
 * Looks for objects, timers and listeners that pile up when the role changes scenes or reconnects.
 * A Footprint counts them after a first round and again after several more, with other characters
 * removed from the valley. Growth is only reported if it recurs in a further round, and at the end
 * deliberate leaks show that the count would notice them. Every count is taken in the valley, so
 * each series of travels ends there.
 */
using System.Linq;
using Orrin.Client.Features.Team;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Records;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Engine.Windows;
using Orrin.Framework.Events;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;

namespace Orrin.Desktop.Tests;

public sealed class LeakTests : GameFixture
{
    private const int ValleyScene = 11;
    private const int TownScene = 12;
    private const int MountainScene = 13;

    public LeakTests() : base("leaks")
    {
    }

    [Fact]
    public void ScenesAndConnectionsDoNotIncreaseAnyCount()
    {
        _player.Click<LoginPanel>("LoginInBtn");
        _player.Click<LoginPanel>("GuideLoginBtn");
        // The name is filled in some time after the panel appears, and the role can't be created
        // without one.
        _player.WaitUntil(
            () => UIManager.GetPanelScript<CreateRolePanel>()?.Node.GetComponentBelow<InputField>()?.Text.Length > 0, "a name");
        _player.Click<CreateRolePanel>("BtnCreateRole");
        WaitForRole();

        // Creates the list of questions, which a slow connection may otherwise create later. After one round, everything else exists that
        // is created on first use.
        Assert.False(SystemPrompt.IsAsking);
        Travel(TownScene, MountainScene, ValleyScene);
        Reconnect();
        Footprint early = CountWithoutOthers();

        // The town comes twice in a row, so a transfer into the current scene is covered as well.
        Travel(MountainScene, TownScene, TownScene, ValleyScene);
        Reconnect();
        Travel(TownScene, MountainScene);
        Reconnect();
        Travel(ValleyScene, TownScene, MountainScene, ValleyScene);
        Reconnect();
        Footprint late = CountWithoutOthers();
        string[] changes = [.. late.ChangesSince(early)];
        if (changes.Length > 0)
        {
            // A leak grows once more. Data that the server has sent for the first time doesn't.
            Travel(MountainScene, TownScene, ValleyScene);
            Reconnect();
            string[] again = [.. CountWithoutOthers().ChangesSince(late)
                .Where(static change => change.Contains(" grows: ", StringComparison.Ordinal))];
            // Keeps the growth that was already seen in the first comparison. The names include
            // the word "grows", so an entry that shrank at first and grows now doesn't match.
            changes = [.. again.IntersectBy(changes.Select(NameOf), NameOf)];
        }
        Assert.True(changes.Length == 0, string.Join('\n', changes));

        AssertLeaksAreFound();
    }

    /// <summary>
    /// Takes the part before the first colon. The numbers after it differ between two comparisons,
    /// so only this part can match.
    /// </summary>
    private static string NameOf(string change) => change[..change.IndexOf(':')];

    /// <summary>
    /// Leaves one listener or timer behind at a time and expects its name in the changes. Without
    /// this, a Footprint that counts nothing would pass the test above.
    /// </summary>
    private static void AssertLeaksAreFound()
    {
        var core = Instance.Get<Game>()!.GetCore();
        var role = ObjectManager.mRole!;
        const int team = CallbackDefine.SERVER_CUSTOMMSG_TEAM;
        AssertIsFound("NetInfo.Customer", () => core.SetMainCustomListener(team, Read), () => core.RemoveMainCustomListener(team, Read));
        AssertIsFound("RecordData", () => role.Get<Teams>().teamMemberRecordData.Changed.Add(Watch),
            () => role.Get<Teams>().teamMemberRecordData.Changed.Remove(Watch));
        AssertIsFound("TimerManager", () => TimerManager.AddDelayTimer("left over", 1000, null), () => TimerManager.Destroy("left over"));
        AssertIsFound("Moving", () => Events<SysEventServerMoving>.AddListener(Hear),
            () => Events<SysEventServerMoving>.RemoveListener(Hear));

        static void Watch(RecordChange<string, TeamMemeberRecordItem> change) { }

        static void Read(int id, ValueList args, object? context) { }

        static void Hear(object? change) { }

        // The leak is undone before the assertion, so a failure doesn't leave it behind. The
        // footprints are taken directly around it, with no frames in between.
        static void AssertIsFound(string name, Action leak, Action undo)
        {
            var before = new Footprint();
            leak();
            string changes = string.Join('\n', new Footprint().ChangesSince(before));
            undo();
            Assert.Contains(name, changes);
        }
    }

    private void Travel(params int[] scenes)
    {
        foreach (int scene in scenes)
        {
            _services.Game.Change(world => world.Players.Single().GoTo(world.Scene(scene)!));
            WaitForRole();
        }
    }

    /// <summary>
    /// The client is expected to log in again by itself once the server has cut its connection.
    /// </summary>
    private void Reconnect()
    {
        _services.Game.CloseConnections();
        WaitForRole();
    }

    /// <summary>Waits until the new role is ready and has others around it.</summary>
    private void WaitForRole()
    {
        _player.WaitForRole(ObjectManager.mRole);
        // The role is itself one of the objects, so more than one means that others have arrived.
        _player.WaitUntil(() => ObjectManager.mObjects.Count > 1 && UtilTools.SynTimer, "the others and the server's time");
        _player.Wait(2);
    }

    /// <summary>Other characters and their talk differ from moment to moment, so they are removed while the objects are counted.</summary>
    private Footprint CountWithoutOthers()
    {
        // The same entities are put back at the end, so the array must be filled before they are
        // removed.
        Entity[] others = _services.Game.Read(world => world.Scene(ValleyScene)!.Entities.Except(world.Players).ToArray());
        _services.Game.Change(world => Array.ForEach(others, world.Scene(ValleyScene)!.Remove));
        // The server's removal takes effect in the client later; only the role remains then.
        _player.WaitUntil(() => ObjectManager.mObjects.Count == 1, "an empty valley");

        // Some timers come and go as long as the game runs, such as that of the frame rate.
        var footprint = new Footprint();
        // Six further counts, 7 s apart, cover 42 s. The lowest value of each is kept, so a timer
        // that is missing in just one of them doesn't count as growth.
        for (int check = 0; check < 6; check++)
        {
            _player.Wait(7);
            footprint.KeepLowerCounts(new());
        }
        _services.Game.Change(world => Array.ForEach(others, other => world.Scene(ValleyScene)!.Add(other, other.Position)));
        return footprint;
    }
}
