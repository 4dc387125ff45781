using System.Diagnostics;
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

/// <summary>What a scene, a role or a connection takes, the next one must find free again.</summary>
public sealed class LeakTests : PlayedGame
{
    private const int Valley = 11;
    private const int Town = 12;
    private const int Mountain = 13;

    public LeakTests() : base("leaks")
    {
    }

    [Fact]
    public void Ten_scenes_and_three_connections_leave_every_count_where_it_was()
    {
        _player.Press<LoginPanel>("LoginInBtn");
        _player.Press<LoginPanel>("GuideLoginBtn");
        _player.WaitUntil(
            () => UIManager.GetPanelScript<CreateRolePanel>()?.Node.GetComponentBelow<InputField>()?.Text.Length > 0, "a name");
        _player.Press<CreateRolePanel>("BtnCreateRole");
        WaitForRole();

        // Whatever is made on first use is there after one round. Whether a prompt is looked for depends on how long a connection takes.
        Assert.False(SystemPrompt.IsAsking);
        Travel(Town, Mountain, Valley);
        Reconnect();
        Footprint early = AtRest();

        Travel(Mountain, Town, Town, Valley);
        Reconnect();
        Travel(Town, Mountain);
        Reconnect();
        Travel(Valley, Town, Mountain, Valley);
        Reconnect();
        Footprint late = AtRest();
        string[] changes = [.. late.ChangesSince(early)];
        if (changes.Length > 0)
        {
            // What the server has told for the first time meanwhile stays as it is, and what came by chance is
            // gone; a leak grows once more.
            Travel(Mountain, Town, Valley);
            Reconnect();
            string[] again = [.. AtRest().ChangesSince(late).Where(static change => change.Contains(" grows: ", StringComparison.Ordinal))];
            changes = [.. again.IntersectBy(changes.Select(NameOf), NameOf)];
        }
        Assert.True(changes.Length == 0, string.Join('\n', changes));

        SingleLeaksAreFound();
    }

    private static string NameOf(string change) => change[..change.IndexOf(':')];

    private static void SingleLeaksAreFound()
    {
        var core = Instance.Get<Game>()!.GetCore();
        var role = ObjectManager.mRole!;
        const int team = CallbackDefine.SERVER_CUSTOMMSG_TEAM;
        Finds("NetInfo.Customer", () => core.SetMainCustomListener(team, Read), () => core.RemoveMainCustomListener(team, Read));
        Finds("RecordData", () => role.Get<Teams>().teamMemberRecordData.Changed.Add(Watch),
            () => role.Get<Teams>().teamMemberRecordData.Changed.Remove(Watch));
        Finds("TimerManager", () => TimerManager.AddDelayTimer("left over", 1000, null), () => TimerManager.Destroy("left over"));
        Finds("Moving", () => Events<SysEventServerMoving>.AddListener(Hear), () => Events<SysEventServerMoving>.RemoveListener(Hear));

        static void Watch(RecordChange<string, TeamMemeberRecordItem> news) { }

        static void Read(int id, ValueList args, object? context) { }

        static void Hear(object? news) { }

        static void Finds(string name, Action leak, Action undo)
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

    private void Reconnect()
    {
        _services.Game.CloseConnections();
        WaitForRole();

        // Who is thrown out again within a second of real time is asked whether to go on.
        var ready = Stopwatch.StartNew();
        _player.WaitUntil(() => ready.Elapsed.TotalSeconds > 1, "nothing");
    }

    /// <summary>Until a new role is ready, and those around it have come and got their models.</summary>
    private void WaitForRole()
    {
        _player.WaitForRole(ObjectManager.mRole);
        _player.WaitUntil(() => ObjectManager.mObjects.Count > 1 && UtilTools.SynTimer, "the others and the server's time");
        _player.Watch(2);
    }

    /// <summary>
    /// Who is near, and what he is about to say, differs from moment to moment: the others leave, and come back afterwards.
    /// </summary>
    private Footprint AtRest()
    {
        Entity[] others = _services.Game.Read(world => world.Scene(Valley)!.Entities.Except(world.Players).ToArray());
        _services.Game.Change(world => Array.ForEach(others, world.Scene(Valley)!.Remove));
        _player.WaitUntil(() => ObjectManager.mObjects.Count == 1, "an empty valley");

        // Some timers come and go as long as the game runs, such as that of the frame rate.
        var footprint = new Footprint();
        for (int look = 0; look < 6; look++)
        {
            _player.Watch(7);
            footprint.KeepWhatLasts(new());
        }
        _services.Game.Change(world => Array.ForEach(others, other => world.Scene(Valley)!.Add(other, other.Position)));
        return footprint;
    }
}
