using System.Diagnostics;
using System.Linq;
using Orrin.Client.Login;
using Orrin.Client.MainView;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Ui;
using Orrin.Engine;
using Orrin.Engine.Stages;
using Orrin.LocalServer.Developer;

namespace Orrin.Desktop.Journeys;

/// <summary>Enters the world with a new role on a local server, and can open a window there.</summary>
public sealed class WorldStage : Stage
{
    private Visit? _visit;

    /// <summary>The class of the window to open; null opens none.</summary>
    public string? Window { get; init; }

    /// <summary>Commands for the server's console that run before the window opens, such as "set Level 30".</summary>
    public IReadOnlyList<string> ConsoleLines { get; init; } = [];

    /// <summary>The nodes that are clicked afterwards, in this order.</summary>
    public IReadOnlyList<string> ClickedNodes { get; init; } = [];

    /// <summary>Whether the role is in the world, and everything that was asked for has been done.</summary>
    internal bool HasArrived => _visit != null && _visit.HasArrived;

    public override void Build()
    {
        _visit = FreshGame.Launch().Node.AddComponent<Visit>();
        _visit.StartRoutine(_visit.Enter(this));
    }

    private sealed class Visit : Component
    {
        private static readonly TimeSpan s_timeout = TimeSpan.FromMinutes(2);

        private readonly Stopwatch _sinceStart = Stopwatch.StartNew();

        public bool HasArrived { get; private set; }

        public IEnumerator<Wait?> Enter(WorldStage stage)
        {
            var pilot = new Autopilot(World);
            yield return pilot.Click<LoginPanel>("LoginInBtn");
            yield return pilot.Click<LoginPanel>("GuideLoginBtn");
            yield return pilot.Click<CreateRolePanel>("BtnCreateRole");
            yield return Autopilot.Until(() => ObjectManager.mRole is { IsRoleReady: true }, "the role");
            SequenceControl.StopAllCG(resetCam: false);
            yield return Autopilot.Until(
                () => Autopilot.Shown<PlayerMainPanel>("stick") != null && Autopilot.Role.mDynamicUnit!.fbx != null,
                "the role in the world");

            var console = new DeveloperConsole(Node.GetComponent<FreshGame>()!.Server);
            foreach (string line in stage.ConsoleLines)
                Console.WriteLine($"{line}: {console.Execute(line)}");
            if (stage.Window != null)
                Node.GetComponent<FreshGame>()!.Server.Change(
                    static world => LocalServer.Features.Mounts.GiveHorse(world.Players.Single()));
            yield return Wait.Seconds(1);
            if (stage.Window != null)
            {
                OpenFunctions(Autopilot.Role);
                UIManager.CreatePanel(stage.Window);
                yield return Autopilot.Until(() => UIManager.GetPanelScript(stage.Window).OrNull()?.IsShow() == true, stage.Window);
                yield return Wait.Seconds(0.5);
            }

            foreach (string name in stage.ClickedNodes)
            {
                yield return pilot.Click(stage.Window ?? nameof(PlayerMainPanel), name);
                yield return Wait.Seconds(1);
            }

            HasArrived = true;
        }

        protected override void OnFrame()
        {
            if (HasArrived || _sinceStart.Elapsed < s_timeout)
                return;
            Console.Error.WriteLine("orrin: the way into the world failed");
            Environment.ExitCode = 1;
            World.Quit();
        }

        /// <summary>Unlocks all functions, only on the client and without notices.</summary>
        private static void OpenFunctions(CRoleObject role)
        {
            foreach (var function in role.Get<Functions>().allFuncActivityMap.Values)
                function.bUnlock = true;
        }
    }
}
