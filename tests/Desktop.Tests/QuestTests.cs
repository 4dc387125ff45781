using System.Linq;
using System.Numerics;
using Orrin.Client.Login;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Objects;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Scene;
using Orrin.Client.Ui;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using ServerPlayer = Orrin.LocalServer.World.Player;

namespace Orrin.Desktop.Tests;

/// <summary>The first hour, played through by somebody who only presses the first entry of the tracker and reads what he is told.</summary>
public sealed class QuestTests : IDisposable
{
    private readonly Services _services = new();
    private readonly Player _player;

    public QuestTests()
    {
        _player = new(_services.Profile, "quests");
        _player.Press<LoginPanel>("LoginInBtn");
        _player.Press<LoginPanel>("GuideLoginBtn");
        _player.Press<CreateRolePanel>("BtnCreateRole");
        _player.WaitUntil(() => ObjectManager.mRole is { IsRoleReady: true } && UIManager.GetPanelScript<PlayerMainPanel>() != null, "his role");
    }

    public void Dispose()
    {
        _player.Dispose();
        _services.Dispose();
    }

    [Fact]
    public void The_story_leads_from_the_ford_to_the_temple()
    {
        _player.Watch(2);
        for (int quest = 0; quest < 11; quest++)
            DoQuest();
    }

    private static QuestLog Log => ObjectManager.mRole!.Get<QuestLog>();

    private static TaskRecordItem Main => Log.taskRecordData.GetMainTask();

    private static bool Talks => UIManager.GetPanelScript<TaskDialoguePanel>()?.IsShow() == true;

    /// <summary>Presses the tracker's first entry until the next quest waits there.</summary>
    private void DoQuest()
    {
        int quest = Main.taskNo;
        while (Main.taskNo == quest)
        {
            var (stage, progress) = (Main.taskStage, Main.curProgress);
            _player.Press<PlayerMainPanel>("MainTask");
            _player.WaitUntil(() => Talks || HasChanged(), $"a step of quest {quest} at stage {stage}");
            if (Talks)
                Listen($"{quest}-{stage}");
            _player.WaitUntil(() => !Talks, "the talk's end");

            bool HasChanged() => Main.taskNo != quest || Main.taskStage != stage || Main.curProgress != progress;
        }
    }

    private void Listen(string picture)
    {
        _player.Watch(1.5);
        _player.Photograph(picture);
        while (Talks)
        {
            _player.Press<TaskDialoguePanel>("SkipBtn");
            _player.Watch(0.5);
        }
    }
}
